#pragma once

#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/Input.h"

namespace Tavro {

/// Tells taps from drags, for what stands in the world: the first finger or the mouse, as long as it touches nothing of the
/// interface.
class TavroTouchHandler : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFrame(float) override;

	void HandleTouch(int touchId, Vec3 touchPosition, TouchPhase phase);
	/// The phase of the touch, except that a held mouse counts as moved in every frame.
	static TouchPhase PhaseOf(const Touch &touch);

	/// Raised when a touch begins, moves beyond the threshold, or ends.
	Event<int, Vec3, TouchPhase> TouchEvent;
	/// Raised for a touch that ends without having moved.
	Event<int, Vec3> SingleTabEvent;
	float MoveThreshold = 1;
	/// Without one, the main camera.
	Ref<StageCamera> SceneCamera;

private:
	bool _moveTriggered = false;
	Vec3 _touchedPosition;
};

} // namespace Tavro
