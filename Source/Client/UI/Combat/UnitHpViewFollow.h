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
	/// Looks for the model anew: it may be another one.
	void Refresh() override;
	virtual void Follow(Ref<Object> targetTransform);
	/// Out of sight.
	void UnFollow();
	void Disappear();

	void SetOffset(Vec3 offset) { Offset = offset; }
	/// What the offset was at first, whatever the bar's size is now.
	Vec3 InitialOffset();
	Ref<StageCamera> MainCamera();
	Ref<Object> TargetTransform() { return FindBarAnchor(UnitId(), _targetTransform); }

	bool FollowingModel = false;
	/// From the upper end of the model.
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
