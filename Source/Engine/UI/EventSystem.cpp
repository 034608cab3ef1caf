#include "EventSystem.h"

#include "Engine/Objects/World.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/CanvasGroup.h"
#include "Engine/UI/Interface.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

/// The distance that a finger must move before a drag begins.
static const float DRAG_THRESHOLD = 16;
/// The two presses of a double tap are no farther apart, in seconds and in units.
static const float DOUBLE_TAP_TIME = .3f, DOUBLE_TAP_DISTANCE = 80;

/// Calls every component of the object that listens, unless it is switched off.
template <class Listener, class Call> static void Tell(Ref<Object> object, Call call, bool evenDisabled = false)
{
	if(!object)
		return;
	for(const auto &component : std::vector(object->Components()))
		if(auto *listener = dynamic_cast<Listener *>(component.get()))
			if(component->IsPresent() && (evenDisabled || component->IsEnabled()))
				World::Guard(*component, "a touch", [&] { call(*listener); });
}

/// False inside a non-interactive group.
static bool IsOpen(Ref<Object> object)
{
	for(; object; object = object->Parent())
		if(const Ref<CanvasGroup> group = object->Get<CanvasGroup>(); group && group->IsEnabled() && !group->TakesTouches())
			return false;
	return true;
}

/// The nearest object, from this one up, with a listener that accepts. Absent inside a non-interactive group.
template <class Listener, class Ask> static Ref<Object> Find(Ref<Object> from, Ask ask)
{
	Ref<Object> found;
	if(!IsOpen(from))
		return found;
	for(Ref<Object> object = from; object && !found; object = object->Parent())
		for(const auto &component : object->Components())
			if(auto *listener = component->IsEnabled() ? dynamic_cast<Listener *>(component.get()) : nullptr; listener && !found)
				World::Guard(*component, "a touch", [&] {
					if(ask(*listener))
						found = *object;
				});
	return found;
}

static Ref<Object> Pressable(Ref<Object> over)
{
	return Find<PointerListener>(over, [](PointerListener &) { return true; });
}

bool EventSystem::Reaches(const Object &object, Vec2 point)
{
	const auto hits = Interface::Hits(point);
	return !hits.empty() && (hits[0].Get() == &object || hits[0]->IsBelow(object)) && IsOpen(hits[0]) && !Get().IsLeftOver(point);
}

bool EventSystem::IsLastGone() const
{
	const auto hits = Interface::Hits(_lastPlace);
	return !_lastPress.IsNull() && (hits.empty() || Pressable(hits[0]) != _lastPress);
}

bool EventSystem::IsLeftOver(Vec2 point) const
{
	return _sinceLastPress < DOUBLE_TAP_TIME && (point - _lastPlace).Length() < DOUBLE_TAP_DISTANCE &&
	       (_hasLastGone || IsLastGone());
}

bool EventSystem::IsPointerOverUI() const
{
	return !Interface::Hits(Input::Get().PointerPosition()).empty();
}

void EventSystem::Frame()
{
	Input &input = Input::Get();
	// A long frame shows the player no more than a short one.
	_sinceLastPress += std::min(GameTime::RealStep, .1f);
	if(_sinceLastPress < DOUBLE_TAP_TIME && !_hasLastGone)
		_hasLastGone = IsLastGone();
	if(!IsEnabled)
		return;
	for(const Touch &touch : std::vector(input.Touches())) {
		auto known = std::ranges::find(_fingers, touch.Id, [](const Finger &finger) { return finger.Event.Id; });
		if(known == _fingers.end()) {
			if(touch.Phase != TouchPhase::Began)
				continue;
			known = _fingers.insert(_fingers.end(), Finger());
			known->Event.Id = touch.Id;
			known->Event.Start = known->Event.Position = touch.Position;
		}
		// A copy: the listeners called below may re-enter this function.
		Finger finger = *known;
		finger.Event.Delta = {touch.Position.x - finger.Event.Position.x, touch.Position.y - finger.Event.Position.y};
		finger.Event.Position = touch.Position;
		auto hits = Interface::Hits(touch.Position);
		finger.Event.Over = hits.empty() ? Ref<Object>() : hits[0];
		if(touch.Phase == TouchPhase::Began)
			Begin(finger);
		else
			Move(finger);
		if(touch.Phase >= TouchPhase::Ended)
			End(finger, touch.Phase == TouchPhase::Canceled);

		std::erase_if(_fingers, [&](const Finger &one) { return one.Event.Id == touch.Id; });
		if(touch.Phase < TouchPhase::Ended)
			_fingers.push_back(finger);
	}
	if(float wheel = input.Wheel())
		if(auto hits = Interface::Hits(input.PointerPosition()); !hits.empty())
			Find<DragListener>(hits[0], [&](DragListener &listener) { return listener.OnWheel(wheel); });
}

void EventSystem::Begin(Finger &finger)
{
	finger.Event.Pressed = finger.Event.Over;
	finger.Event.IsLeftOver = IsLeftOver(finger.Event.Position);
	bool caught = finger.Event.IsLeftOver;
	if(!caught) {
		_lastPlace = finger.Event.Position;
		_lastPress = Pressable(finger.Event.Over);
		_hasLastGone = false;
		_sinceLastPress = 0;
	}
	Find<DragListener>(finger.Event.Over, [&](DragListener &listener) {
		caught |= listener.Catch(finger.Event);
		return false;
	});
	Press(finger, caught ? Ref<Object>() : Pressable(finger.Event.Over));
}

void EventSystem::Press(Finger &finger, Ref<Object> control)
{
	finger.Press = control;
	Select(control);
	finger.IsInside = true;
	Tell<PointerListener>(finger.Press, [&](PointerListener &listener) { listener.OnPointerEnter(finger.Event); });
	Tell<PointerListener>(finger.Press, [&](PointerListener &listener) { listener.OnPointerDown(finger.Event); });
}

void EventSystem::Move(Finger &finger)
{
	// Whoever stays on the control that he pressed before wants to hold it.
	if(finger.Event.IsLeftOver && !finger.Press && !finger.Event.IsDragging && _lastPress &&
	   Pressable(finger.Event.Over) == _lastPress && !IsLeftOver(finger.Event.Position))
		Press(finger, _lastPress);
	if(finger.Press && !finger.Press->IsActive()) {
		// Deactivated while pressed: release it, or it would still be pressed when shown again.
		Leave(finger);
		finger.Press = nullptr;
	}
	bool inside = finger.Press && Pressable(finger.Event.Over) == finger.Press;
	if(inside && !finger.IsInside) {
		finger.IsInside = true;
		Tell<PointerListener>(finger.Press, [&](PointerListener &listener) { listener.OnPointerEnter(finger.Event); });
	}
	else if(!inside)
		Leave(finger);

	Vec2 way{finger.Event.Position.x - finger.Event.Start.x, finger.Event.Position.y - finger.Event.Start.y};
	if(!finger.Event.IsDragging && std::hypot(way.x, way.y) > DRAG_THRESHOLD) {
		finger.Drag =
		    Find<DragListener>(finger.Event.Pressed, [&](DragListener &listener) { return listener.WantsDrag(finger.Event); });
		if(!finger.Drag)
			return;
		finger.Event.IsDragging = true;
		if(finger.Press && finger.Press != finger.Drag) {
			Leave(finger);
			Tell<PointerListener>(finger.Press, [&](PointerListener &listener) { listener.OnPointerUp(finger.Event); });
			finger.Press = nullptr;
		}
		Tell<DragListener>(finger.Drag, [&](DragListener &listener) { listener.OnBeginDrag(finger.Event); });
	}
	if(finger.Event.IsDragging)
		Tell<DragListener>(finger.Drag, [&](DragListener &listener) { listener.OnDrag(finger.Event); });
}

void EventSystem::End(Finger &finger, bool canceled)
{
	if(canceled)
		Leave(finger);
	Ref<Object> press = finger.Press;
	Tell<PointerListener>(press, [&](PointerListener &listener) { listener.OnPointerUp(finger.Event); });
	if(press && press->IsActive() && finger.IsInside && !finger.Event.IsDragging && !finger.Event.IsLeftOver)
		Tell<PointerListener>(press, [&](PointerListener &listener) { listener.OnPointerClick(finger.Event); });
	if(finger.Event.IsDragging)
		Tell<DragListener>(finger.Drag, [&](DragListener &listener) { listener.OnEndDrag(finger.Event); });
}

void EventSystem::Leave(Finger &finger)
{
	if(std::exchange(finger.IsInside, false))
		Tell<PointerListener>(
		    finger.Press, [&](PointerListener &listener) { listener.OnPointerExit(finger.Event); }, true);
}

} // namespace Tavro
