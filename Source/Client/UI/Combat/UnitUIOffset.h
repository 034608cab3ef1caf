#pragma once

#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

/// Keeps its object over the upper end of something on the battlefield.
class UnitUIOffset : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override { SetOffset(); }

	/// The component does nothing before this call.
	void Init(Ref<StageCamera> targetCamera, Ref<Object> targetObject);
	void SetActive(bool active) { Owner().SetActive(active); }
	void SetOffset();

	/// Added to the target's upper end, in world units.
	Vec3 Offset;

private:
	Ref<Object> _targetObject;
	Ref<StageCamera> _targetCamera;
	bool _init = false;
};

} // namespace Tavro
