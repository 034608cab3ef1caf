#pragma once

#include "Engine/Device/Facility.h"
#include "Engine/Rendering/Shapes.h"

#include <SDL_events.h>
#include <SDL_rect.h>

#include <deque>
#include <set>
#include <string>
#include <vector>

namespace Tavro {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
	/// The finger id of the mouse, which is treated as one more touch.
	static constexpr int Mouse = 10;

	int Id = 0;
	/// On the virtual screen.
	Vec2 Position;
	TouchPhase Phase = TouchPhase::Began;
};

/// Fingers, mouse and keys as they are in this frame. Window events come in at one place and are turned into the
/// units of the virtual screen there; all others see the same state for the whole frame, and no touch passes
/// through more than one phase in it: a tap faster than a frame is still a press, then a release.
class Input : public Facility<Input> {
public:
	/// Takes an event of the window; it counts from the next frame on.
	void Handle(const SDL_Event &event);
	/// Injects a touch, for tests and automated players.
	void Put(const Touch &touch) { _touchQueue.push_back(touch); }
	/// How many points of the window one unit of the virtual screen takes, and the window's size in points.
	void SetWindow(float pointsPerUnit, int width, int height);
	/// Converts a virtual-screen area to window points, to place an input method's candidate list.
	SDL_Rect ToWindow(Rect area) const;
	/// Moves on to the next frame.
	void Frame();
	/// Releases all held touches and keys: on loss of focus, or at the start of a test.
	void Reset();

	const std::vector<Touch> &Touches() const { return _touches; }
	/// The first finger, or the mouse; where it was last when nothing touches.
	Vec2 PointerPosition() const { return _pointer; }
	bool IsPointerHeld() const { return !_touches.empty() && _touches[0].Phase < TouchPhase::Ended; }
	bool DidPointerGoDown() const { return !_touches.empty() && _touches[0].Phase == TouchPhase::Began; }
	bool DidPointerGoUp() const { return !_touches.empty() && _touches[0].Phase == TouchPhase::Ended; }
	/// Wheel notches in this frame; positive is away from the user.
	float Wheel() const { return _wheel; }

	bool IsKeyHeld(SDL_Keycode key) const { return _held.contains(key); }
	bool DidKeyGoDown(SDL_Keycode key) const;
	/// The phone's back key, or Escape on a desktop.
	bool DidBackKeyGoDown() const { return DidKeyGoDown(SDLK_AC_BACK) || DidKeyGoDown(SDLK_ESCAPE); }

	/// What was typed in this frame, in order: letters, the unfinished syllable of an input method, editing keys.
	struct Typed {
		enum Kind { Text, Composition, Key } Kind = Text;
		std::string Letters;
		SDL_Keysym Pressed{};
		/// True for a key repeat.
		bool Repeat = false;
	};
	const std::vector<Typed> &Typing() const { return _typing; }

private:
	Vec2 ToScreen(float x, float y) const { return {x / _pointsPerUnit, (_height - y) / _pointsPerUnit}; }

	float _pointsPerUnit = 1;
	int _width = 1080, _height = 1920;

	std::deque<Touch> _touchQueue;
	std::vector<Touch> _touches;
	Vec2 _pointer;
	float _wheel = 0, _nextWheel = 0;
	std::set<SDL_Keycode> _held, _nextHeld;
	std::vector<Typed> _typing, _nextTyping;
};

} // namespace Tavro
