/*
 * Drives a program's window on an X server of its own, so that tests can click, type and take
 * screenshots. The server is a child process whose log tells the display's number; the connection
 * opened with it serves the later calls. WaitForWindow has to come first, since the other actions
 * use the window it found.
 */
#include "Desktop/VirtualDesk.h"

#include <chrono>
#include <regex>
#include <thread>

// Last: their macros have common names.
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>

namespace Tavro {

void WaitUntil(const std::string &what, const std::function<bool()> &hasCome)
{
	using namespace std::chrono;
	for(const auto limit = steady_clock::now() + minutes(2); !hasCome(); std::this_thread::sleep_for(milliseconds(100)))
		if(steady_clock::now() > limit)
			throw std::runtime_error("waited in vain for " + what);
}

VirtualDesk::VirtualDesk(int width, int height, const std::filesystem::path &log)
    : _server({"Xvfb", "-displayfd", "1", "-nolisten", "tcp", "-screen", "0",
               std::to_string(width) + "x" + std::to_string(height) + "x24"},
              log)
{
	// It chooses a free number, and writes it on a line of its own once it is ready.
	WaitUntil("the X server", [this] {
		// The log also holds error messages, so the number must fill a line. The line's end is
		// required too: a half-written "1" of "12" is not taken, and "12" becomes ":12".
		const std::string output = _server.Output();
		std::smatch line;
		if(std::regex_search(output, line, std::regex("(^|\n)([0-9]+)\n")))
			_name = ":" + line.str(2);
		return !_name.empty();
	});
	_display = XOpenDisplay(_name.c_str());
	if(!_display)
		throw std::runtime_error("cannot open the display " + _name);
	// A window may go between two calls.
	XSetErrorHandler([](Display *, XErrorEvent *) { return 0; });
}

VirtualDesk::~VirtualDesk()
{
	XCloseDisplay(_display);
}

void VirtualDesk::WaitForWindow()
{
	_window = 0;
	WaitUntil("a window", [this] {
		Window root, parent, *windows = nullptr;
		unsigned count = 0;
		XQueryTree(_display, DefaultRootWindow(_display), &root, &parent, &windows, &count);
		// Children come from the bottom of the stack to the top, so the topmost visible window
		// wins.
		for(unsigned i = 0; i < count; ++i)
			if(XWindowAttributes window; XGetWindowAttributes(_display, windows[i], &window) && window.map_state == IsViewable)
				_window = windows[i];
		XFree(windows);
		return _window != 0;
	});
	XSetInputFocus(_display, _window, RevertToParent, CurrentTime);
}

Pixels VirtualDesk::Look()
{
	XWindowAttributes window;
	if(!XGetWindowAttributes(_display, _window, &window))
		return {};
	XImage *image = XGetImage(_display, _window, 0, 0, unsigned(window.width), unsigned(window.height), AllPlanes, ZPixmap);
	if(!image)
		return {};
	Pixels seen(window.width, window.height);
	for(int y = 0; y < seen.Height; ++y)
		for(int x = 0; x < seen.Width; ++x) {
			const unsigned long pixel = XGetPixel(image, x, y);
			// The screen has 24 bits of colour: 0x123456 gives 0x12, 0x34 and 0x56.
			seen.At(x, y) = {uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)};
		}
	XDestroyImage(image);
	return seen;
}

void VirtualDesk::Click(Vec2 place)
{
	XWarpPointer(_display, None, _window, 0, 0, 0, 0, int(place.x), int(place.y));
	for(const bool isDown : {true, false})
		XTestFakeButtonEvent(_display, Button1, isDown, CurrentTime);
	// Sends the queued events and waits until the server has processed them.
	XSync(_display, False);
}

void VirtualDesk::Type(const std::string &letters)
{
	// For Latin letters the key symbol equals the character code, so 'a' can be passed on as it
	// is.
	for(const char letter : letters)
		for(const bool isDown : {true, false})
			XTestFakeKeyEvent(_display, XKeysymToKeycode(_display, letter == '\b' ? XK_BackSpace : KeySym(letter)), isDown,
			                  CurrentTime);
	XSync(_display, False);
}

void VirtualDesk::CloseWindow()
{
	XEvent event{};
	event.xclient.type = ClientMessage;
	event.xclient.window = _window;
	event.xclient.message_type = XInternAtom(_display, "WM_PROTOCOLS", False);
	event.xclient.format = 32;
	event.xclient.data.l[0] = long(XInternAtom(_display, "WM_DELETE_WINDOW", False));
	// With an empty event mask the message goes to the client that created the window, which may
	// then close it by itself.
	XSendEvent(_display, _window, False, NoEventMask, &event);
	XSync(_display, False);
}

} // namespace Tavro
