#include "SkillReorderItem.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Skills/Loadout/SkillSlotMasteryElem.h"
#include "Client/UI/Skills/SkillTypeTag.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Engine/Animation/Animator.h"
#include "Engine/UI/Slider.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(SkillReorderItem, Component, SkillSlot, PlaceText, SkillName, SkillDesc, SkillMainStat, SkillMainStatName, GradeText,
         GuideText, GradeTextBg, SlotMasterySliderBar, SkillTypeTag, SelectedFrame, BindingAnimator, SlotMasterySlider,
         SkillSlotMasteryElem, Details, OnSkillChangeButton)

void SkillReorderItem::Invalidate(int index, Callback<int> onTouch)
{
	_onSkillSelect = std::move(onTouch);
	_hasMastery = false;
	ShowDefaultIcon();
	SetActive(SkillTypeTag, false);
	SetActive(SlotMasterySlider, false);
	SetSlotMasteryMode(0);
	SetIndex(index);
}

void SkillReorderItem::Invalidate(const Record<DBSkill> &skill, const Record<DBSkillSlot> &skillSlot, int index,
                                  Callback<int> onTouch, CombatSettingType type)
{
	Invalidate(index, std::move(onTouch));
	if(!skill)
		return;
	if(!GameDataManager::GetData<GameData::SkillItemSpec>(skill->Uid()))
		return TavroLog::LogError("[SkillScrollItem] Cannot find SkillItemSpec for {0}", skill->Uid());
	const auto *info = TavroSkillHelper::GetSkillInfo(skill.get());
	if(!info)
		return TavroLog::LogError("[SkillScrollItem] Cannot find SkillSpec for {0}", skill->Uid());
	Show(skill->Dbid(), info->Name(), skill->Grade(), TavroSkillHelper::GetSkillShortDesc(skill.get()));
	SkillSlot.If([&](UI::SkillSlot &slot) {
		slot.SetDbSkill(skill, false);
		slot.SetSlotInfo(skillSlot);
	});
	SetActive(SkillTypeTag, true);
	Fill(SkillTypeTag, info->SkillType());
	if(!skillSlot)
		return;
	_hasMastery = true;
	SetActive(SlotMasterySlider, true);
	SlotMasterySlider.If([&](Slider &gauge) { gauge.SetValue(SkillSlotMasteryElem::ShareOf(*skillSlot)); });
	SetColor(SlotMasterySliderBar, TextDataManager::GetMasteryGradeColor(skillSlot->Grade()));
	Fill(SkillSlotMasteryElem, skillSlot, skill, type);
}

void SkillReorderItem::Invalidate(const Record<DBRelic> &relic, int index, Callback<int> onTouch)
{
	Invalidate(index, std::move(onTouch));
	if(!relic)
		return;
	const auto *info = GameDataManager::GetData<GameData::RelicInfoSpec>(relic->Uid());
	if(!info)
		return TavroLog::LogError("[SkillScrollItem] Cannot find RelicInfoSpec for {0}", relic->Uid());
	Show(relic->Dbid(), info->Name(), info->RelicGrade(), TavroSkillHelper::GetRelicDesc(info->Uid()));
	SkillSlot.If([&](UI::SkillSlot &slot) { slot.SetDbRelic(relic, false); });
	SetText(SkillMainStatName, TextDataManager::StatToString(info->MainStatType()));
	SetText(SkillMainStat, "+" + TavroString::NumberFormat(info->MainStatValue()));
}

void SkillReorderItem::Show(const std::string &id, const std::string &name, uint32_t grade, const std::string &description)
{
	SkillId = id;
	SetActive(Details, true);
	SetText(SkillName, name);
	SetText(SkillDesc, description);
	SetText(GuideText, "");
	SetText(GradeText, TextDataManager::GetGradeText(grade));
	SetColor(GradeTextBg, TextDataManager::GetGradeColor(grade));
}

void SkillReorderItem::SetIndex(int index)
{
	_index = index;
	SetNumber(PlaceText, index + 1);
	if(SkillId.empty())
		SetLang(GuideText, "lang.relic.desc.setting.default.message", index + 1);
}

void SkillReorderItem::InvalidateOrder(int from, int to)
{
	if(_index == from)
		SetIndex(to);
	else if(_index >= std::min(from, to) && _index <= std::max(from, to))
		SetIndex(_index + (to < from ? 1 : -1));
}

void SkillReorderItem::ShowSelectFrame(bool show)
{
	Tavro::SetEnabled(SelectedFrame, show);
}

void SkillReorderItem::ShowDefaultIcon()
{
	SkillId.clear();
	SetActive(Details, false);
	ShowSelectFrame(false);
	EmptySlot("");
}

void SkillReorderItem::EmptySlot(const std::string &sprite)
{
	SkillSlot.If([&](UI::SkillSlot &slot) { slot.EmptySlot(sprite); });
}

void SkillReorderItem::ActiveBinding()
{
	BindingAnimator.If([](Animator &animator) { animator.SetTrigger("active"); });
}

void SkillReorderItem::SetSlotMasteryMode(int mode)
{
	const bool isShown = mode > 0 && _hasMastery && SkillSlotMasteryElem;
	SetActive(Details, !isShown && !SkillId.empty());
	SetActive(SkillSlotMasteryElem, isShown);
	if(isShown)
		SkillSlotMasteryElem->SetSlotMasteryMode(mode);
}

} // namespace Tavro
