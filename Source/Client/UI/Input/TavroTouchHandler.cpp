/*
 * Passes the first touch through a state with one flag, which tells a drag from a tap when the
 * touch ends.
 */
#include "TavroTouchHandler.h"

#include "Engine/UI/EventSystem.h"

namespace Tavro {

DESCRIBE(TavroTouchHandler, Component, MoveThreshold, SceneCamera)

void TavroTouchHandler::OnCreate()
{
	if(!SceneCamera)
		SceneCamera = StageCamera::Main();
}

void TavroTouchHandler::OnFrame(float)
{
	const EventSystem &events = EventSystem::Get();
	const auto &touches = Input::Get().Touches();
	if(touches.empty() || events.IsPointerOverUI() || events.Selected())
		return;
	const Touch &touch = touches[0];
	// With z at 0, the threshold measures only the way across the screen.
	HandleTouch(touch.Id, {touch.Position.x, touch.Position.y, 0}, PhaseOf(touch));
}

TouchPhase TavroTouchHandler::PhaseOf(const Touch &touch)
{
	// Once a drag has passed the threshold, a mouse held still so keeps raising events, while a
	// resting finger raises none.
	return touch.Id == Touch::Mouse && touch.Phase == TouchPhase::Stationary ? TouchPhase::Moved : touch.Phase;
}

void TavroTouchHandler::HandleTouch(int touchId, Vec3 touchPosition, TouchPhase phase)
{
	switch(phase) {
	case TouchPhase::Began:
		_moveTriggered = false;
		_touchedPosition = touchPosition;
		TouchEvent(touchId, touchPosition, phase);
		break;
	case TouchPhase::Moved:
		// The flag stays set: with a threshold of 1, a drag that goes 5 away and returns to 0.5
		// still counts as moved.
		_moveTriggered = _moveTriggered || (touchPosition - _touchedPosition).Length() > MoveThreshold;
		if(_moveTriggered)
			TouchEvent(touchId, touchPosition, phase);
		break;
	case TouchPhase::Ended:
		TouchEvent(touchId, touchPosition, phase);
		if(!std::exchange(_moveTriggered, false))
			SingleTabEvent(touchId, touchPosition);
		break;
	case TouchPhase::Canceled:
		_moveTriggered = false;
		break;
	case TouchPhase::Stationary:
		break;
	}
}

} // namespace Tavro
