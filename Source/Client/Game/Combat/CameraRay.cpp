#include "CameraRay.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonManager.h"

namespace Tavro {

DESCRIBE(CameraRay, Component, BaseFocusType, FovModification, MinFov, MaxFov)

void CameraRay::OnStart()
{
	_default = Pose{Owner().LocalPosition(), Owner().LocalRotation()};
	SetCameraFocusType(BaseFocusType);
}

void CameraRay::SetCameraFocusType(CameraFocusType cameraFocusType)
{
	if(cameraFocusType == CameraFocusType::None)
		return;
	BaseFocusType = cameraFocusType;
	_isDirty = true;
}

void CameraRay::SetCustomCameraFocusType(CameraFocusType cameraFocusType)
{
	if(UserFocusType == CameraFocusType::None)
		SetCameraFocusType(cameraFocusType);
}

void CameraRay::ApplyUserFocusType()
{
	if(UserFocusType != BaseFocusType)
		SetCameraFocusType(UserFocusType);
}

void CameraRay::EnableCamera(bool enable)
{
	Camera().If([=](StageCamera &camera) { camera.SetEnabled(enable); });
}

void CameraRay::SetUnitTransformCache(Ref<CombatModelView> combatModelView)
{
	combatModelView.If([this](CombatModelView &view) { _unitContainer = view.Owner(); });
}

void CameraRay::OnFrame(float)
{
	if(!_isDirty)
		return;
	if(BaseFocusType == CameraFocusType::Unit)
		return FocusUnit();
	std::exchange(_prevUnitView, {}).If([](UnitModelView &view) { view.EnableDecal(false); });
	if(BaseFocusType == CameraFocusType::Battlefield)
		FocusBattlefield();
	else
		FocusCenter();
}

/// Where the middle of the picture meets the ground.
bool CameraRay::CheckRay(Vec3 &hit) const
{
	const Vec3 eye = Owner().Position(), ahead = Owner().Rotation() * Vec3(0, 0, 1);
	if(eye.y * ahead.y >= 0)
		return false;
	hit = eye - ahead * (eye.y / ahead.y);
	return true;
}

static std::vector<Vec2> GetFighters()
{
	std::vector<Vec2> places;
	if(const auto *party = DungeonManager::Instance().SharedCharList())
		for(const SharedCharacter &one : *party)
			places.push_back({one.Position.X, one.Position.Y});
	for(const SharedUnit *one : DungeonManager::Instance().SharedMonsterList())
		if(one && one->IsLive())
			places.push_back({one->Position.X, one->Position.Y});
	return places;
}

void CameraRay::FocusBattlefield()
{
	const Ref<StageCamera> camera = Camera();
	Vec3 hit;
	const std::vector<Vec2> places = GetFighters();
	if(!camera || !_unitContainer || places.empty() || !CheckRay(hit))
		return FocusCenter();
	Vec2 low = places[0], high = places[0];
	for(const Vec2 place : places) {
		low = {std::min(low.x, place.x), std::min(low.y, place.y)};
		high = {std::max(high.x, place.x), std::max(high.y, place.y)};
	}
	const Vec2 center = (low + high) / 2;
	if(center.Length() < 1e-5f)
		return FocusCenter();
	if(FovModification) {
		float spread = 0;
		for(const Vec2 place : places)
			spread = std::max(spread, (place - center).Length());
		const float target = std::min(std::max(MinFov + (1.1f * spread - 1.5f) * 2.5f, MinFov), MaxFov);
		camera->FieldOfView += (target - camera->FieldOfView) * .2f;
	}
	_focusPosition = Blend(hit, _unitContainer->ToWorld({center.x, 0, center.y}), .05f);
	Owner().LookAt(_focusPosition);
}

void CameraRay::FocusCenter()
{
	if(!_default)
		return;
	const Vec3 position = Blend(Owner().LocalPosition(), _default->position, .05f);
	const Quat rotation = Owner().LocalRotation().Slerp(_default->rotation, .05f);
	const float closeness = (rotation * Vec3(0, 0, 1)).Dot(_default->rotation * Vec3(0, 0, 1));
	// Close enough, and less than a degree beside it.
	_isDirty = (position - _default->position).Length() > .05f || closeness < .99985f;
	Owner().SetLocalPosition(_isDirty ? position : _default->position);
	Owner().SetLocalRotation(_isDirty ? rotation : _default->rotation);
}

Ref<UnitModelView> CameraRay::FocusedUnitView()
{
	const auto *party = DungeonManager::Instance().SharedCharList();
	const int count = party ? int(party->size()) : 0;
	if(count == 0)
		return {};
	_focusedUnitIndex = (_focusedUnitIndex % count + count) % count;
	return UnitReference::GetUnitModelView((*party)[size_t(_focusedUnitIndex)].objectId);
}

void CameraRay::FocusUnit()
{
	const Ref<UnitModelView> view = FocusedUnitView();
	if(!view)
		return;
	_focusPosition = view->Owner().Position();
	Owner().LookAt(_focusPosition);
	if(_prevUnitView == view)
		return;
	view->EnableDecal(true);
	std::exchange(_prevUnitView, view).If([](UnitModelView &previous) { previous.EnableDecal(false); });
}

} // namespace Tavro
