#include "UnitContinuousGroup.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <algorithm>

namespace Tavro {

using GameData::SkillContinuousInfoSpec;

DESCRIBE(UnitContinuous, Component, Icon, BuffBg, BuffEffect, DebuffBg, DebuffEffect, DangerEffectGo, StackText,
         ContinuousAnimation, OnClickRiftBuff)
DESCRIBE(UnitContinuousGroup, UnitReferenceBehaviour, UnitEffects, DangerUnitEffect)

// ---- One effect

void UnitContinuous::Init()
{
	_closeWarningTime = uint64_t(GameDataManager::GetConfigNumber("config.unit.buff.left.time", 2000));
	Clear();
}

void UnitContinuous::Clear()
{
	Icon.If([](TavroImage &image) { image.SetIcon(""); });
	SetBenefit(false, false);
	SetStackCount(0);
	SetActive(DangerEffectGo, false);
}

void UnitContinuous::Show()
{
	Owner().SetActive(true);
	if(_state < UnitContinuousState::CloseWarning)
		SetAnimatorState(UnitContinuousState::Open);
}

void UnitContinuous::Hide()
{
	if(_state != UnitContinuousState::None && _state != UnitContinuousState::Close)
		return SetAnimatorState(UnitContinuousState::Close);
	_state = UnitContinuousState::None;
	Owner().SetActive(false);
}

void UnitContinuous::SetAnimatorState(UnitContinuousState state)
{
	const bool isNew = std::exchange(_state, state) != state;
	if(!ContinuousAnimation)
		return;
	const char *clip = nullptr;
	switch(state) {
	case UnitContinuousState::None:
		return Owner().SetActive(false);
	case UnitContinuousState::Open:
		clip = "ani_ui_hpGaugeBuffOpen";
		break;
	case UnitContinuousState::Close:
		clip = "ani_ui_hpGaugeBuffClose";
		break;
	case UnitContinuousState::CloseWarning:
		clip = "ani_ui_hpGaugeBuffCloseWarning";
		break;
	case UnitContinuousState::Normal:
		clip = "ani_ui_hpGaugeBuffNormal";
		break;
	}
	// Called ten times a second: a running clip must not restart.
	if(isNew || !ContinuousAnimation->IsPlaying(clip))
		ContinuousAnimation->Play(clip);
}

void UnitContinuous::SetStackCount(uint32_t count)
{
	StackText.If([=](TavroText &label) { label.SetText(count >= 2 ? std::to_string(count) : ""); });
}

void UnitContinuous::SetBenefit(bool isBuff, bool isDebuff)
{
	for(const auto &image : {BuffBg, BuffEffect})
		image.If([=](TavroImage &present) { present.Show(isBuff); });
	for(const auto &image : {DebuffBg, DebuffEffect})
		image.If([=](TavroImage &present) { present.Show(isDebuff); });
}

void UnitContinuous::SetEffect(const std::string &iconName, const std::string &effectBenefitType, uint64_t durationRemain,
                               uint64_t, bool, uint32_t stackCount)
{
	const int benefit = NamesOf<ContinuousBenefitType>().Parse(effectBenefitType, true).value_or(0);
	SetBenefit(benefit == int(ContinuousBenefitType::Buff), benefit == int(ContinuousBenefitType::Debuff));
	Icon.If([&](TavroImage &image) { image.SetIcon(iconName); });
	// Only an active object can move.
	Owner().SetActive(true);
	SetAnimatorState(durationRemain > _closeWarningTime ? UnitContinuousState::Normal : UnitContinuousState::CloseWarning);
	SetStackCount(stackCount);
}

void UnitContinuous::ShowRiftBuff(uint64_t uid)
{
	_riftBuffUid = uid;
	const auto *skill = uid ? GameDataManager::GetData<GameData::SkillInfoSpec>(uid) : nullptr;
	Owner().SetActive(skill);
	if(!skill)
		return;
	Icon.If([=](TavroImage &image) { image.SetIcon(skill->IconName()); });
	ContinuousAnimation.If([](ClipPlayer &clips) { clips.Play(); });
}

void UnitContinuous::OnClickRiftBuff()
{
	if(_riftBuffUid)
		PopUp<SkillTooltip>(_riftBuffUid, 0);
}

// ---- All of a unit

void UnitContinuousGroup::Init()
{
	DangerUnitEffect.If([](UnitContinuous &slot) {
		slot.Init();
		slot.Hide();
	});
	for(const auto &slot : UnitEffects)
		slot.If([](UnitContinuous &present) { present.Init(); });
}

bool UnitContinuousGroup::BindUnit(const ObjectId &unitId)
{
	if(!UnitReferenceBehaviour::BindUnit(unitId))
		return false;
	Invalidate();
	return true;
}

bool UnitContinuousGroup::UnbindUnit()
{
	HideAll();
	_isAnyShown = false;
	return UnitReferenceBehaviour::UnbindUnit();
}

void UnitContinuousGroup::HideAll()
{
	DangerUnitEffect.If([](UnitContinuous &slot) { slot.Hide(); });
	for(const auto &slot : UnitEffects)
		slot.If([](UnitContinuous &present) { present.Hide(); });
}

void UnitContinuousGroup::Invalidate()
{
	if(!IsInvoking(&UnitContinuousGroup::InvalidateNow))
		InvokeAfter(&UnitContinuousGroup::InvalidateNow, 0);
}

void UnitContinuousGroup::InvalidateNow()
{
	_deltaTime = 0;
	// The snapshot keeps the order.
	if(const SharedUnit *unit = Unit())
		SetUnitEffects(const_cast<SharedUnit *>(unit)->ContinuousList);
}

void UnitContinuousGroup::OnFixedStep()
{
	if(_isAnyShown && (_deltaTime += GameTime::FixedStep) > .1f)
		InvalidateNow();
}

static bool CompareUnitEffect(const SharedSkillEffectInst &a, const SharedSkillEffectInst &b)
{
	if(a.VisiblePriority != b.VisiblePriority)
		return a.VisiblePriority < b.VisiblePriority;
	return a.DurationRemain != b.DurationRemain ? a.DurationRemain > b.DurationRemain : a.objectId < b.objectId;
}

void UnitContinuousGroup::SetUnitEffects(TavroList<SharedSkillEffectInst> &effects)
{
	std::ranges::sort(effects, CompareUnitEffect);
	size_t index = 0;
	bool isDangerShown = false;
	for(const auto &effect : effects) {
		const auto *spec = effect.DurationRemain ? GameDataManager::GetData<SkillContinuousInfoSpec>(effect.uid) : nullptr;
		if(!spec)
			continue;
		// Dangers have a place of their own, which takes none of the row.
		if(spec->VisiblePriority() >= 5 && !isDangerShown)
			isDangerShown = SetUnitEffectUi(DangerUnitEffect, effect, *spec);
		else if(index < UnitEffects.size())
			index += SetUnitEffectUi(UnitEffects[index], effect, *spec);
	}
	_isAnyShown = isDangerShown || index > 0;
	for(; index < UnitEffects.size(); ++index)
		UnitEffects[index].If([](UnitContinuous &slot) { slot.Hide(); });
	if(!isDangerShown)
		DangerUnitEffect.If([](UnitContinuous &slot) { slot.Hide(); });
}

bool UnitContinuousGroup::SetUnitEffectUi(const Ref<UnitContinuous> &slot, const SharedSkillEffectInst &effect,
                                          const SkillContinuousInfoSpec &spec)
{
	if(!slot || !spec.Visible())
		return false;
	slot->SetEffect(spec.IconName(), spec.BenefitType(), effect.DurationRemain, 0, false, 1);
	slot->Show();
	return true;
}

} // namespace Tavro
