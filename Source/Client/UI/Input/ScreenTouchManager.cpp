#include "ScreenTouchManager.h"

#include "Client/Managers/UIManager.h"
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
		HandleTouch(touches[0]);
}

void ScreenTouchManager::HandleTouch(const Touch &touch)
{
	switch(touch.Phase) {
	case TouchPhase::Began:
		_tabTriggered = true, _moveTriggered = false;
		_touchedPosition = touch.Position;
		OnTouchEvent(touch.Id, touch.Position, touch.Phase);
		break;
	case TouchPhase::Moved:
		if(!_moveTriggered && (touch.Position - _touchedPosition).Length() <= MoveThreshold)
			break;
		_tabTriggered = false, _moveTriggered = true;
		OnTouchEvent(touch.Id, touch.Position, touch.Phase);
		break;
	case TouchPhase::Ended:
		OnTouchEvent(touch.Id, touch.Position, touch.Phase);
		if(_tabTriggered)
			OnSingleTabEvent(touch.Id, touch.Position);
		[[fallthrough]];
	case TouchPhase::Canceled:
		_tabTriggered = _moveTriggered = false;
		break;
	case TouchPhase::Stationary:
		break;
	}
}

} // namespace Tavro
