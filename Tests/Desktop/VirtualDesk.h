#pragma once

#include "Desktop/Process.h"
#include "Engine/Rendering/Pixels.h"

#include <functional>

struct _XDisplay;

namespace Tavro {

/// Polls a condition, and throws on a timeout that is long even for a loaded machine. `what` describes it in the message.
void WaitUntil(const std::string &what, const std::function<bool()> &hasCome);

/// A private X server with a mouse and a keyboard, for one window at a time. Positions are in the window's pixels, y down.
class VirtualDesk {
public:
	VirtualDesk(int width, int height, const std::filesystem::path &log);
	~VirtualDesk();

	/// For a program's environment: "DISPLAY=:3".
	std::string DisplaySetting() const { return "DISPLAY=" + _name; }
	/// Waits for the program's window, and gives it the keyboard focus, as a window manager would.
	void WaitForWindow();
	/// A screenshot of the window; empty when it is gone, or not wholly on the display.
	Pixels Look();
	void Click(Vec2 place);
	/// Small Latin letters, and '\b' for the backspace key.
	void Type(const std::string &letters);
	/// Closes the window like the button of its title bar.
	void CloseWindow();

private:
	Process _server;
	std::string _name;
	_XDisplay *_display;
	unsigned long _window = 0;
};

} // namespace Tavro
