#pragma once

#include "Client/Game/Combat/UnitModelView.h"
#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

class CombatModelView;

/// What the camera of a fight looks at.
NAMED_ENUM(CameraFocusType, None = 0, Center = 1, Unit = 2, Battlefield = 3)

/// Steers the combat camera smoothly towards its focus: the centre of all fighters (zooming out as they spread), one party
/// member, or its initial pose.
class CameraRay : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnFrame(float) override;

	CameraFocusType BaseFocusType = CameraFocusType::Battlefield;
	/// The player's choice, which overrides the fight's.
	CameraFocusType UserFocusType = CameraFocusType::None;
	bool FovModification = true;
	/// The range of the field of view, in degrees.
	float MinFov = 15, MaxFov = 22;

	void SetCameraFocusType(CameraFocusType cameraFocusType);
	/// The fight's choice; ignored while the player has chosen a focus.
	void SetCustomCameraFocusType(CameraFocusType cameraFocusType);
	void ApplyUserFocusType();
	void SetFov(float min, float max)
	{
		MinFov = min;
		MaxFov = max;
	}
	void EnableCamera(bool enable);
	/// The positions in the snapshots are relative to this view.
	void SetUnitTransformCache(Ref<CombatModelView> combatModelView);
	/// The index in the party, from 0; it wraps around.
	void SetFocusedUnit(int index) { _focusedUnitIndex = index; }
	Vec3 FocusPosition() const { return _focusPosition; }

private:
	bool CheckRay(Vec3 &hit) const;
	void FocusBattlefield();
	void FocusCenter();
	void FocusUnit();
	Ref<UnitModelView> FocusedUnitView();
	Ref<StageCamera> Camera() const { return Owner().Get<StageCamera>(); }

	/// The initial pose, relative to the parent.
	std::optional<Pose> _default;
	int _focusedUnitIndex = 0;
	/// False once the camera has returned to its initial pose.
	bool _isDirty = true;
	Ref<UnitModelView> _prevUnitView;
	Ref<Object> _unitContainer;
	Vec3 _focusPosition;
};

} // namespace Tavro
