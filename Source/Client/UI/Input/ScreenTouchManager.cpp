/*
 * Follows the first touch from frame to frame with two flags: whether it can still become a tap,
 * and whether it has moved. The interface, a camera tween or an open modal blocks the reading and
 * drops a pending tap.
 */
#include "ScreenTouchManager.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Input/TavroTouchHandler.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/EventSystem.h"

namespace Tavro {

DESCRIBE(ScreenTouchManager, Component, MoveThreshold, SceneCamera)

void ScreenTouchManager::OnFrame(float)
{
	const Ref<StageCamera> camera = SceneCamera ? SceneCamera : StageCamera::Main();
	const EventSystem &interface = EventSystem::Get();
	if(interface.IsPointerOverUI() || interface.Selected() || (camera && Tween::IsRunning(camera->Owner())) ||
	   UIManager::Instance()->ModalOpened())
		_tabTriggered = false;
	else if(const std::vector<Touch> &touches = Input::Get().Touches(); !touches.empty())
		HandleTouch(touches[0].Id, touches[0].Position, TavroTouchHandler::PhaseOf(touches[0]));
}

void ScreenTouchManager::HandleTouch(int touchId, Vec2 touchPosition, TouchPhase phase)
{
	switch(phase) {
	case TouchPhase::Began:
		_tabTriggered = true;
		_moveTriggered = false;
		_touchedPosition = touchPosition;
		OnTouchEvent(touchId, touchPosition, phase);
		break;
	case TouchPhase::Moved:
		// With a threshold of 1, a way of exactly 1 is still a tap and 1.5 is a move. After that
		// every move is reported, even back near the start.
		if(!_moveTriggered && (touchPosition - _touchedPosition).Length() <= MoveThreshold)
			break;
		_tabTriggered = false;
		_moveTriggered = true;
		OnTouchEvent(touchId, touchPosition, phase);
		break;
	case TouchPhase::Ended:
		OnTouchEvent(touchId, touchPosition, phase);
		if(_tabTriggered)
			OnSingleTabEvent(touchId, touchPosition);
		// The tap has been raised by now, so both flags can be reset for the next touch.
		[[fallthrough]];
	case TouchPhase::Canceled:
		_tabTriggered = _moveTriggered = false;
		break;
	case TouchPhase::Stationary:
		break;
	}
}

} // namespace Tavro
