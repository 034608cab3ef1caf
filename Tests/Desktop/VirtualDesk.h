#pragma once

#include "Desktop/Process.h"
#include "Engine/Rendering/Pixels.h"

#include <functional>

struct _XDisplay;

namespace Tavro {

/// Asks again and again; throws when `what` has not come in a time that is long even for a loaded machine.
void WaitUntil(const std::string &what, const std::function<bool()> &hasCome);

/// An X server of its own with a mouse and a keyboard, for one window at a time. Places are the window's pixels, y down.
class VirtualDesk {
public:
	VirtualDesk(int width, int height, const std::filesystem::path &log);
	~VirtualDesk();

	/// For a program's environment: "DISPLAY=:3".
	std::string DisplaySetting() const { return "DISPLAY=" + _name; }
	/// Also gives it the keyboard, as a window manager would.
	void WaitForWindow();
	/// Empty when the window is gone, or not wholly on the display.
	Pixels Look();
	void Click(Vec2 place);
	/// Small Latin letters, and '\b' for the backspace key.
	void Type(const std::string &letters);
	/// As the button of the title bar does.
	void CloseWindow();

private:
	Process _server;
	std::string _name;
	_XDisplay *_display;
	unsigned long _window = 0;
};

} // namespace Tavro
