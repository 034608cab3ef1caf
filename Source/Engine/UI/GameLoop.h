#pragma once

namespace Tavro {

/// The order of a frame: what came in from outside, touches, the world, sound, the picture.
class GameLoop {
public:
	/// Hands on what the window tells. False once the player closes it.
	static bool PumpEvents();
	/// Everything but the picture. The time comes from the caller, so that a test can play minutes in a second.
	static void Frame(float realSeconds);
	/// The world as its cameras see it, and the interface over it: between `Painter::Begin` and `End`.
	static void Draw();
};

} // namespace Tavro
