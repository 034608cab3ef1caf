#include "UnitModelResource.h"

#include "Client/Game/Combat/TavroGameExtensions.h"
#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/SoundManager.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/Time/Tween.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(UnitModelResource, Component, UnitRenderCameraAnchors, PlayAnimationSound)

void UnitModelResource::OnStart()
{
	SettingManager::Instance().OnChangeGraphicQuality.Add({this, [this] { UpdateShadowThreshold(); }});
	UpdateShadowThreshold();
}

void UnitModelResource::Init(const ObjectId &unitId)
{
	UnitId = unitId;
	if(!std::exchange(_init, true)) {
		_bodies = Owner().AllBelow<FigureBody>(true);
		_unitAnchors = Owner().AllBelow<VfxAnchor>(true);
		UnitAnimator().If([](Animator &animator) { animator.SetFloat(AnimAnimationSpeed, 1); });
		// Anchors are given in fractions of the model's height, and effects on them scale with it.
		const Ref<BoxCollider> box = GetUnitCollider();
		const Ref<Object> places = Owner().Child("Anchors");
		if(box && places)
			places->SetLocalScale(Vec3{1, 1, 1} * box->Size.y);
	}
	ShowModel(true);
	StopHitEffect();
	EnableDissolve(false, {});
}

void UnitModelResource::Dispose()
{
	_bodies.clear();
	_unitAnchors.clear();
	_init = false;
}

// ---- Movement

Ref<Animator> UnitModelResource::UnitAnimator() const
{
	return Owner().Get<Animator>();
}

Tavro::ActionType UnitModelResource::ActionType() const
{
	const Ref<Animator> animator = UnitAnimator();
	return animator ? Tavro::ActionType(animator->GetInteger(AnimActionType)) : Tavro::ActionType::None;
}

int UnitModelResource::DeadAnimationState() const
{
	const Ref<Animator> animator = UnitAnimator();
	return animator ? animator->GetInteger(AnimDeadState) : int(NoDeath);
}

void UnitModelResource::SetDeadState(DeadState state)
{
	UnitAnimator().If([=](Animator &animator) { animator.SetInteger(AnimDeadState, state); });
}

void UnitModelResource::InitUnitAnimation(Tavro::ActionType actionType, float animOffset)
{
	Tween::Cancel(Owner());
	const Ref<Animator> animator = UnitAnimator();
	if(!animator)
		return;
	for(const ParameterName name : {AnimAttackType, AnimHitType, AnimMezType, AnimDeadState})
		animator->SetInteger(name, -1);
	animator->SetFloat(AnimOffset, std::fmod(animator->GetFloat(AnimOffset) + animOffset + 1, 1.f));
	PlayActionAnimation(actionType);
}

void UnitModelResource::PlayActionAnimation(Tavro::ActionType actionType)
{
	if(actionType != Tavro::ActionType::None)
		UnitAnimator().If([=](Animator &animator) {
			animator.SetInteger(AnimActionType, int(actionType));
			animator.SetTrigger(AnimActionTrigger);
		});
}

void UnitModelResource::SetAttackTypeParameter(int value)
{
	UnitAnimator().If([=](Animator &animator) { animator.SetInteger(AnimAttackType, value); });
}

float UnitModelResource::JumpHeight() const
{
	const Ref<FigureBody> body = Owner().Get<FigureBody>();
	return body ? body->Look.Posture.Lift * body->Standing().Height : 0;
}

void UnitModelResource::PlayAnimationSound(std::string soundKey)
{
	if(soundKey.starts_with("Snd_"))
		SoundManager::Instance().PlayOneShot(soundKey);
}

void UnitModelResource::OnFrame(float seconds)
{
	const Ref<StageCamera> camera = StageBody::SpaceOf(Owner()) ? nullptr : StageCamera::Main();
	if(!camera)
		return;
	const float side = (Owner().Rotation() * Vec3(0, 0, 1)).Dot(camera->Owner().Rotation() * Vec3(1, 0, 0));
	for(const Ref<FigureBody> &body : _bodies)
		// A unit that faces the camera, or away from it, keeps its facing.
		if(body && std::abs(side) > .12f)
			body->Look.Facing = std::clamp(body->Look.Facing + (side > 0 ? 9.f : -9.f) * seconds, -1.f, 1.f);
}

// ---- Looks

void UnitModelResource::ShowModel(bool show)
{
	for(const Ref<FigureBody> &body : _bodies)
		body.If([=](FigureBody &present) { present.SetEnabled(show); });
	ShowAnchors(show);
}

void UnitModelResource::ShowAnchors(bool show)
{
	for(const Ref<VfxAnchor> &anchor : _unitAnchors)
		if(anchor)
			anchor->AnchorTransform()->SetActive(show);
		else
			TavroLog::LogError("VfxAnchor is null. : " + Owner().Name);
}

void UnitModelResource::SetModelLayer(const std::string &layerName)
{
	TavroGameExtensions::SetLayer(Owner(), layerName, true);
}

void UnitModelResource::UpdateShadowThreshold()
{
	const bool isFlat = Device::Get().QualityLevel == 0 && Owner().Get<LobbyCharacterController>();
	for(const Ref<FigureBody> &body : Owner().AllBelow<FigureBody>(true))
		body->Look.ShadowThreshold = isFlat ? 0 : Figure::UsualShadowThreshold;
}

void UnitModelResource::SetTeam(Color ring, Color outline)
{
	for(const Ref<FigureBody> &body : _bodies)
		if(body) {
			body->Look.Ring = ring;
			body->Look.Outline = outline;
		}
}

void UnitModelResource::Flash(Color color, float time, bool goesBack)
{
	constexpr float from = MinHitEffectPower, to = MaxHitEffectPower;
	Tween::Cancel(Owner());
	Tween::Value(Owner(), from, to, time,
	             [this, color](float power) {
		             for(const Ref<FigureBody> &body : _bodies)
			             if(body)
				             body->Look.Flash = color.Fade((from - power) / (from - to));
	             })
	    .SetLoops(goesBack ? 2 : 1, goesBack)
	    .OnComplete({this, [this] { StopHitEffect(); }});
}

void UnitModelResource::StopHitEffect()
{
	for(const Ref<FigureBody> &body : _bodies)
		body.If([](FigureBody &present) { present.Look.Flash = {0, 0, 0, 0}; });
}

void UnitModelResource::PlayFreezeEffect()
{
	UnitAnimator().If([](Animator &animator) { animator.SetEnabled(false); });
	InvokeAfter(&UnitModelResource::StopFreezeEffect, .5f);
}

void UnitModelResource::StopFreezeEffect()
{
	CancelInvoke(&UnitModelResource::StopFreezeEffect);
	UnitAnimator().If([](Animator &animator) { animator.SetEnabled(true); });
}

void UnitModelResource::EnableDissolve(bool enable, Color dissolveColor)
{
	for(const Ref<FigureBody> &body : _bodies)
		if(body) {
			body->Look.HasShadow = !enable;
			body->Look.Dissolve = 0;
			body->Look.DissolveColor = dissolveColor;
		}
}

void UnitModelResource::PlayDissolveEffect(Color dissolveColor, float time)
{
	SetDeadState(Dissolving);
	SetModelLayer("Outline");
	StopHitEffect();
	EnableDissolve(true, dissolveColor);
	Tween::Cancel(Owner());
	Tween::Value(Owner(), MinDissolveEffectAmount, MaxDissolveEffectAmount, time, [this](float amount) {
		for(const Ref<FigureBody> &body : _bodies)
			body.If([=](FigureBody &present) { present.Look.Dissolve = std::min(amount, 1.f); });
	}).OnComplete({this, [this] { OnDissolved(); }});
}

void UnitModelResource::OnDissolved()
{
	SetDeadState(Dissolved);
	// The model stays dissolved until it is bound to another unit.
	const ObjectId unitId = UnitId;
	UnitReference::GetUnitModelView(unitId).If([&](UnitModelView &view) { view.CheckUnbindUnit(unitId); });
}

void UnitModelResource::DisableDissolve()
{
	Tween::Cancel(Owner());
	EnableDissolve(false, {});
}

// ---- Places

Ref<VfxAnchor> UnitModelResource::GetAnchor(VfxAnchorType vfxAnchorType, const std::string &anchorName)
{
	const bool byType = vfxAnchorType != VfxAnchorType::None;
	if(byType || !anchorName.empty())
		for(const Ref<VfxAnchor> &anchor : _unitAnchors)
			if(anchor && (byType ? anchor->AnchorType() == vfxAnchorType : anchor->CustomName == anchorName))
				return anchor;
	return {};
}

Ref<Object> UnitModelResource::GetAnchorTransform(VfxAnchorType vfxAnchorType, const std::string &anchorName)
{
	const Ref<VfxAnchor> anchor = GetAnchor(vfxAnchorType, anchorName);
	return anchor ? anchor->AnchorTransform() : nullptr;
}

Ref<Object> UnitModelResource::GetRenderCameraAnchorTransform(RenderCameraAnchorType anchorType) const
{
	return size_t(anchorType) < UnitRenderCameraAnchors.size() ? UnitRenderCameraAnchors[size_t(anchorType)] : nullptr;
}

Ref<Object> UnitModelResource::FindTransform(const std::string &boneName, Object &rootGo)
{
	for(const Ref<Object> &object : rootGo.AllBelow<Object>(true))
		if(object->Name == boneName)
			return object;
	return {};
}

} // namespace Tavro
