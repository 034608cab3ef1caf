#pragma once

#include "Client/UI/Combat/UnitHpView.h"

namespace Tavro {

/// An HP bar that follows its unit's model.
class UnitHpViewFollow : public UnitHpView {
public:
	void Describe(Description &d) override;

	void Init() override;
	bool BindUnit(const ObjectId &unitId) override;
	bool UnbindUnit() override;
	using UnitHpView::Show;
	void Show() override;
	void Hide() override;
	/// Looks up the model again, in case it was replaced.
	void Refresh() override;
	virtual void Follow(Ref<Object> targetTransform);
	/// Stops following and moves the bar off the screen.
	void UnFollow();
	void Disappear();

	void SetOffset(Vec3 offset) { Offset = offset; }
	/// The unscaled offset.
	Vec3 InitialOffset();
	Ref<StageCamera> MainCamera();
	Ref<Object> TargetTransform() { return FindBarAnchor(UnitId(), _targetTransform); }

	bool FollowingModel = false;
	/// The distance from the model's upper end, in screen units.
	Vec3 Offset{0, 8, 0};

private:
	Routine CrtFollow();
	void StopFollowing();

	Ref<Object> _targetTransform;
	Ref<StageCamera> _mainCamera;
	RoutineHandle _followRoutine;
	Vec3 _initialOffset;
	bool _offsetStored = false;
};

} // namespace Tavro
