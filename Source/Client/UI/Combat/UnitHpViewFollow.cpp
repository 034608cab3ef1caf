/*
 * Keeps a unit's HP bar over its model by placing it again on each frame from a coroutine. Binding
 * places it once; Show starts the coroutine and Hide stops it. The model's anchor is cached in
 * _targetTransform, which is dropped on binding, unbinding, hiding and refreshing.
 */
#include "UnitHpViewFollow.h"

#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Combat/UnitModelView.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"

namespace Tavro {

DESCRIBE(UnitHpViewFollow, UnitHpView, FollowingModel, Offset)

void UnitHpViewFollow::Init()
{
	UnitHpView::Init();
	_targetTransform = nullptr;
}

bool UnitHpViewFollow::BindUnit(const ObjectId &unitId)
{
	// FindBarAnchor returns a cached anchor whatever the unit id, so the former unit's must go
	// first.
	_targetTransform = nullptr;
	if(!UnitHpView::BindUnit(unitId))
		return false;
	Follow(TargetTransform());
	return true;
}

bool UnitHpViewFollow::UnbindUnit()
{
	_targetTransform = nullptr;
	return UnitHpView::UnbindUnit();
}

void UnitHpViewFollow::Show()
{
	UnitHpView::Show();
	// An inactive owner starts nothing, and a running routine is kept, so repeated calls don't
	// stack up.
	if(FollowingModel && !_followRoutine && Owner().IsActive())
		_followRoutine = StartRoutine(CrtFollow());
}

void UnitHpViewFollow::Hide()
{
	UnitHpView::Hide();
	StopFollowing();
}

void UnitHpViewFollow::StopFollowing()
{
	_followRoutine.Stop();
	_targetTransform = nullptr;
}

void UnitHpViewFollow::Refresh()
{
	if(!Owner().IsActive())
		return;
	StopFollowing();
	_followRoutine = StartRoutine(CrtFollow());
}

Routine UnitHpViewFollow::CrtFollow()
{
	// Clearing FollowingModel ends the routine at its next step; an invalid unit only skips the
	// placement.
	for(; FollowingModel; co_await NextFrame())
		if(IsValid())
			Follow(TargetTransform());
}

void UnitHpViewFollow::Follow(Ref<Object> targetTransform)
{
	if(!targetTransform || !MainCamera())
		return;
	Vec3 top = targetTransform->Position();
	// A cheering hero would jump through his bar.
	if(const Ref<UnitModelView> view = UnitReference::GetUnitModelView(UnitId()); view && view->Resource())
		top.y += view->Resource()->JumpHeight();
	PlaceOver(Owner(), *_mainCamera, top, Offset);
}

void UnitHpViewFollow::UnFollow()
{
	StopFollowing();
	Owner().SetLocalPosition({-2000, -2000, -2000});
}

void UnitHpViewFollow::Disappear()
{
	if(!IsValid())
		UnFollow();
}

Vec3 UnitHpViewFollow::InitialOffset()
{
	// Only the first call captures Offset, so it has to come before SetOffset changes it.
	if(!std::exchange(_offsetStored, true))
		_initialOffset = Offset;
	return _initialOffset;
}

Ref<StageCamera> UnitHpViewFollow::MainCamera()
{
	if(!_mainCamera && CombatSceneRoot::Instance)
		_mainCamera = CombatSceneRoot::Instance->MainCamera();
	return _mainCamera;
}

} // namespace Tavro
