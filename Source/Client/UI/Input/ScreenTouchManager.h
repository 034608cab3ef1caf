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

	/// A touch began, went on after it had moved, or ended.
	Event<int, Vec2, TouchPhase> OnTouchEvent;
	/// It ended where it began.
	Event<int, Vec2> OnSingleTabEvent;
	/// How far a touch must go to count as moved.
	float MoveThreshold = 1;
	/// While it moves by itself, nothing is touched. The main one, when the scene names none.
	Ref<StageCamera> SceneCamera;

private:
	bool _tabTriggered = false, _moveTriggered = false;
	Vec2 _touchedPosition;
};

} // namespace Tavro
