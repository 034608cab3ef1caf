#pragma once

namespace Tavro {

/// The main loop. A frame runs in this order: external input, touches, world, audio, drawing.
class GameLoop {
public:
	/// Dispatches the window's events. False once the window is closed.
	static bool PumpEvents();
	/// Runs a frame without drawing. The caller gives the time, so that a test can play minutes in a second.
	static void Frame(float realSeconds);
	/// The world as its cameras see it, and the interface over it: between `Painter::Begin` and `End`.
	static void Draw();
};

} // namespace Tavro
