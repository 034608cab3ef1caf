#include "UnitEffectGroup.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(UnitEffect, Component, EffectIcon, EffectFrameImage, UnremovableIcon, DurationClock, StackText, EffectAnimator)
DESCRIBE(UnitEffectGroup, Aligner, DangerUnitEffect)

// ---- One effect

void UnitEffect::Init()
{
	SetUnremovableIcon(false);
	SetCooltimeClock(0);
}

void UnitEffect::SetUnremovableIcon(bool isShown)
{
	UnremovableIcon.If([=](TavroImage &icon) { icon.Show(isShown); });
}

void UnitEffect::SetCooltimeClock(float ratio)
{
	DurationClock.If([=](TavroImage &clock) { clock.Amount = std::clamp(ratio, 0.f, 1.f); });
}

void UnitEffect::SetStackCount(uint32_t count)
{
	StackText.If([=](TavroNumberText &label) { label.SetText(count >= 2 ? std::to_string(count) : ""); });
}

void UnitEffect::SetEffect(const std::string &iconName, const std::string &effectBenefitType, uint64_t durationRemain,
                           uint64_t duration, bool isDispel, uint32_t stackCount)
{
	const bool isBuff = NamesOf<ContinuousBenefitType>().Parse(effectBenefitType, true) == int(ContinuousBenefitType::Buff);
	EffectFrameImage.If([=](TavroImage &frame) { frame.SetCommonSprite(isBuff ? "ui_slot_buff" : "ui_slot_debuff"); });
	EffectIcon.If([&](TavroImage &icon) { icon.SetIcon(iconName); });
	SetCooltimeClock(durationRemain && duration ? 1 - float(durationRemain) / float(duration) : 0);
	SetUnremovableIcon(!isDispel);
	SetStackCount(stackCount);
}

// ---- All of a unit

void UnitEffectGroup::OnInitComplete()
{
	Aligner::OnInitComplete();
	DangerUnitEffect.If([](UnitEffect &slot) {
		slot.Init();
		slot.Hide();
	});
}

void UnitEffectGroup::InitAlignee(int, Object &item)
{
	item.SetActive(false);
	item.Get<UnitEffect>().If([this](UnitEffect &slot) {
		slot.Init();
		_unitEffects.push_back(slot);
	});
}

bool UnitEffectGroup::BindUnit(const ObjectId &unitId)
{
	if(!UnitReference::IsValid(unitId))
		return false;
	_unitId = unitId;
	Invalidate();
	return true;
}

bool UnitEffectGroup::UnbindUnit()
{
	_unitId = {};
	HideAll();
	return true;
}

void UnitEffectGroup::HideAll()
{
	_numActiveUnitEffect = 0;
	DangerUnitEffect.If([](UnitEffect &slot) { slot.Hide(); });
	for(const auto &slot : _unitEffects)
		slot.If([](UnitEffect &present) { present.Hide(); });
}

void UnitEffectGroup::OnFrame(float seconds)
{
	if(_numActiveUnitEffect > 0 && (_deltaTime += seconds) > .2f)
		InvalidateNow();
}

void UnitEffectGroup::InvalidateNow()
{
	Aligner::InvalidateNow();
	_deltaTime = 0;
	if(const SharedUnit *unit = UnitReference::GetUnit(_unitId))
		SetUnitEffects(unit->ContinuousList);
}

void UnitEffectGroup::SetUnitEffects(const TavroList<SharedSkillEffectInst> &effects)
{
	DangerUnitEffect.If([](UnitEffect &slot) { slot.Hide(); });
	int index = 0;
	for(const auto &effect : effects)
		if(effect.DurationRemain)
			index += SetUnitEffect(index, effect);
	_numActiveUnitEffect = index;
	for(; index < int(_unitEffects.size()); ++index)
		_unitEffects[size_t(index)].If([](UnitEffect &slot) { slot.Hide(); });
}

bool UnitEffectGroup::SetUnitEffect(const Ref<UnitEffect> &slot, const SharedSkillEffectInst &effect)
{
	if(!slot)
		return false;
	const auto *spec = GameDataManager::GetData<GameData::SkillContinuousInfoSpec>(effect.uid);
	if(!spec) {
		TavroLog::LogError("Can't find a SkillContinuousInfoSpec <{0}>", effect.uid);
		return false;
	}
	if(!spec->Visible())
		return false;
	slot->SetEffect(spec->IconName(), spec->BenefitType(), effect.DurationRemain, spec->Duration(), spec->IsDispel(), 1);
	slot->Show();
	return true;
}

} // namespace Tavro
