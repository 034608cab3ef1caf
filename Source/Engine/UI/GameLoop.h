#pragma once

namespace Tavro {

/// The order of a frame: what came in from outside, touches, the world, sound, the picture.
class GameLoop {
public:
	/// Hands on what the window tells. False once the player closes it.
	static bool PumpEvents();
	/// Everything but the picture. The time comes from the caller, so that a test can play minutes in a second.
	static void Frame(float realSeconds);
	/// What lies behind the interface is drawn before this, within the same `Painter::Begin` and `End`.
	static void DrawInterface();
};

} // namespace Tavro
