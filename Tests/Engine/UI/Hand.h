/*
 * Lets tests act as the player's hand: a template goes onto a canvas, SDL events go into Input,
 * and frames of a sixtieth of a second let the game answer. Positions are given in layout units
 * with y up, and Mouse turns them into window pixels. Press, Move and Release build on it, and Tap
 * and Drag build on those.
 */
#pragma once

#include "Engine/EngineTest.h"

#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

/// Shows a screen from a template in the test, and sends it the window's events: in pixels, y down.
class InterfaceTest : public EngineTest {
protected:
	InterfaceTest()
	{
		// Both are shared by the whole program, so a press or tap left over from the last test
		// would count in this one.
		Input::Drop();
		EventSystem::Drop();
	}

	Object &Show(const std::string &text)
	{
		Template::Define("Test/Screen", text);
		Object &canvas = Object::Make("Canvas");
		canvas.Add<Canvas>();
		Ref<Object> made = Template::Make("Test/Screen", &canvas);
		// Gives the layout time to run, so that Middle can be asked as soon as Show returns.
		Frames(2);
		return *made;
	}
	void Frames(int count)
	{
		for(int i = 0; i < count; ++i)
			GameLoop::Frame(1 / 60.f);
	}
	static Ref<Object> Named(const std::string &name)
	{
		// Also finds inactive objects, which tests look up to switch them on.
		for(const Ref<Object> &object : World::FindAll<Object>(true))
			if(object->Name == name)
				return object;
		ADD_FAILURE() << "nothing is called " << name;
		return {};
	}
	// The name must exist, because the Ref is used without a check.
	static Vec2 Middle(const std::string &name) { return Named(name)->ScreenArea().Center(); }

	void Mouse(Uint32 type, Vec2 at)
	{
		SDL_Event event{};
		event.type = type;
		float scale = Drawing::Get().Painter.Scale();
		// At scale .5 and a height of 1920, the point 300, 1670 becomes pixel 150, 125.
		int x = int(at.x * scale), y = int((Layout::Screen.h - at.y) * scale);
		if(type == SDL_MOUSEMOTION) {
			event.motion.state = SDL_BUTTON_LMASK;
			event.motion.x = x;
			event.motion.y = y;
		}
		else {
			event.button.button = SDL_BUTTON_LEFT;
			event.button.x = x;
			event.button.y = y;
		}
		Input::Get().Handle(event);
	}
	void Press(Vec2 at)
	{
		Mouse(SDL_MOUSEBUTTONDOWN, at);
		Frames(1);
	}
	void Move(Vec2 to)
	{
		Mouse(SDL_MOUSEMOTION, to);
		Frames(1);
	}
	void Release(Vec2 at)
	{
		Mouse(SDL_MOUSEBUTTONUP, at);
		Frames(2);
	}
	void Tap(const std::string &name)
	{
		Vec2 at = Middle(name);
		Press(at);
		Release(at);
	}
	/// Presses and moves in steps, as a finger does, without releasing.
	void Drag(Vec2 from, Vec2 by, int steps = 10)
	{
		Press(from);
		// Counts from 1 to steps, so the last move lands exactly on from + by.
		for(int i = 1; i <= steps; ++i)
			Move(from + by * (float(i) / steps));
	}
	void Type(const std::string &text, Uint32 type = SDL_TEXTINPUT)
	{
		SDL_Event event{};
		event.type = type;
		// Copies at most one byte less than the buffer holds; the event was zeroed, so the text
		// stays terminated. Longer text is cut.
		text.copy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, SDL_TEXTINPUTEVENT_TEXT_SIZE - 1);
		Input::Get().Handle(event);
		Frames(1);
	}
	void Strike(SDL_Keycode key)
	{
		SDL_Event event{};
		event.type = SDL_KEYDOWN;
		event.key.keysym.sym = key;
		Input::Get().Handle(event);
		// No frame passes between down and up, so both arrive in the same one.
		event.type = SDL_KEYUP;
		Input::Get().Handle(event);
		Frames(1);
	}
};

} // namespace Tavro
