#pragma once

#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/Input.h"

namespace Tavro {

/// Turns touches on the world behind the interface into drags and taps, for the scene that has it.
class ScreenTouchManager : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
	void HandleTouch(int touchId, Vec2 touchPosition, TouchPhase phase);

	/// Raised when a touch begins, moves beyond the threshold, or ends.
	Event<int, Vec2, TouchPhase> OnTouchEvent;
	/// Raised for a touch that ends without having moved.
	Event<int, Vec2> OnSingleTabEvent;
	/// How far a touch must go to count as moved, in units of the screen.
	float MoveThreshold = 1;
	/// Touches are ignored while a tween moves this camera. Without one, the main camera.
	Ref<StageCamera> SceneCamera;

private:
	bool _tabTriggered = false, _moveTriggered = false;
	Vec2 _touchedPosition;
};

} // namespace Tavro
