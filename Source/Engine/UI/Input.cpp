#include "Input.h"

#include <algorithm>
#include <utility>

namespace Tavro {

void Input::SetWindow(float pointsPerUnit, int width, int height)
{
	_pointsPerUnit = pointsPerUnit;
	_width = width;
	_height = height;
}

SDL_Rect Input::ToWindow(Rect area) const
{
	return {int(area.x * _pointsPerUnit), int(_height - area.Top() * _pointsPerUnit), int(area.w * _pointsPerUnit),
	        int(area.h * _pointsPerUnit)};
}

void Input::Handle(const SDL_Event &event)
{
	auto finger = [&](TouchPhase phase) {
		// SDL gives finger positions as fractions of the window, y down.
		Put({int(event.tfinger.fingerId), ToScreen(event.tfinger.x * _width, event.tfinger.y * _height), phase});
	};
	switch(event.type) {
	case SDL_FINGERDOWN:
		return finger(TouchPhase::Began);
	case SDL_FINGERMOTION:
		return finger(TouchPhase::Moved);
	case SDL_FINGERUP:
		return finger(TouchPhase::Ended);
	case SDL_MOUSEBUTTONDOWN:
	case SDL_MOUSEBUTTONUP:
		// SDL also reports each finger as a mouse event; ignore that copy.
		if(event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
			Put({Touch::Mouse, ToScreen(event.button.x, event.button.y),
			     event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended});
		return;
	case SDL_MOUSEMOTION:
		if(event.motion.which == SDL_TOUCH_MOUSEID)
			return;
		if(event.motion.state & SDL_BUTTON_LMASK)
			Put({Touch::Mouse, ToScreen(event.motion.x, event.motion.y), TouchPhase::Moved});
		else
			_pointer = ToScreen(event.motion.x, event.motion.y);
		return;
	case SDL_MOUSEWHEEL:
		_nextWheel += event.wheel.preciseY;
		return;
	case SDL_KEYDOWN:
		_nextTyping.push_back({Typed::Key, {}, event.key.keysym, bool(event.key.repeat)});
		_nextHeld.insert(event.key.keysym.sym);
		return;
	case SDL_KEYUP:
		_nextHeld.erase(event.key.keysym.sym);
		return;
	case SDL_TEXTINPUT:
		_nextTyping.push_back({Typed::Text, event.text.text});
		return;
	case SDL_TEXTEDITING:
		_nextTyping.push_back({Typed::Composition, event.edit.text});
		return;
	case SDL_TEXTEDITING_EXT:
		_nextTyping.push_back({Typed::Composition, event.editExt.text});
		SDL_free(event.editExt.text);
		return;
	case SDL_WINDOWEVENT:
		if(event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
			Reset();
		return;
	}
}

void Input::Frame()
{
	std::erase_if(_touches, [](const Touch &touch) { return touch.Phase >= TouchPhase::Ended; });
	for(Touch &touch : _touches)
		touch.Phase = TouchPhase::Stationary;

	std::set<int> settled;
	while(!_touchQueue.empty()) {
		const Touch &next = _touchQueue.front();
		auto touch = std::ranges::find(_touches, next.Id, &Touch::Id);
		bool known = touch != _touches.end();
		// One that begins or ends keeps its phase for this frame; what comes after it waits for the next.
		if(settled.contains(next.Id))
			break;
		if(known && next.Phase == TouchPhase::Began) {
			// The previous touch with this id never got its end event.
			touch->Phase = TouchPhase::Canceled;
			break;
		}
		if(next.Phase != TouchPhase::Moved)
			settled.insert(next.Id);
		if(known)
			*touch = next;
		else if(next.Phase == TouchPhase::Began)
			_touches.push_back(next);
		_touchQueue.pop_front();
	}
	if(!_touches.empty())
		_pointer = _touches[0].Position;

	_wheel = std::exchange(_nextWheel, 0);
	_typing = std::exchange(_nextTyping, {});
	_held = _nextHeld;
}

void Input::Reset()
{
	_touchQueue.clear();
	for(const Touch &touch : _touches)
		if(touch.Phase < TouchPhase::Ended)
			_touchQueue.push_back({touch.Id, touch.Position, TouchPhase::Canceled});
	_held.clear();
	_nextHeld.clear();
	_nextTyping.clear();
}

bool Input::DidKeyGoDown(SDL_Keycode key) const
{
	return std::ranges::any_of(
	    _typing, [key](const Typed &typed) { return typed.Kind == Typed::Key && typed.Pressed.sym == key && !typed.Repeat; });
}

} // namespace Tavro
