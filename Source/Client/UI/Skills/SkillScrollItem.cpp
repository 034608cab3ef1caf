/*
 * Fills a list row and tracks its selection. Owned skills and learned talents both pass through
 * Begin, which wipes the row before the new data goes in. Taps and DeSelect meet in Select, which
 * updates the state and the frame and then tells the callback.
 */
#include "SkillScrollItem.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(SkillScrollItem, Component, SkillSlot, SkillName, SkillOption, SkillEquippedBG, SelectedFrame, OnSelect)

void SkillScrollItem::Begin(const std::string &name, const std::string &option, bool isEquipped)
{
	// A reused row must not report the previous skill, so the id and callback go first. Callers
	// set their own values after Begin.
	_skillId.clear();
	_onSkillSelect = {};
	_selected = false;
	_isEquipped = isEquipped;
	SetText(SkillName, name);
	SetText(SkillOption, option);
	Tavro::SetEnabled(SkillEquippedBG, isEquipped);
	ShowSelectFrame(false);
	SkillSlot.If([](UI::SkillSlot &slot) { slot.Clear(); });
}

void SkillScrollItem::Invalidate(const Record<DBSkill> &skill, OnSelected callback)
{
	if(!skill)
		return;
	const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(skill->Uid());
	if(!item)
		return TavroLog::LogError("[SkillScrollItem] Cannot find SkillItemSpec for {0}", skill->Uid());
	if(!TavroSkillHelper::GetSkillInfo(skill.get()))
		return TavroLog::LogError("[SkillScrollItem] Cannot find SkillSpec for {0}", skill->Uid());
	// The lookups above come before Begin, so a failed one leaves the row as it was.
	Begin(item->Name(), TavroSkillHelper::GetSkillDesc(skill.get()), TavroSkillHelper::IsEquipped(skill.get()));
	_skillId = skill->Dbid();
	_onSkillSelect = std::move(callback);
	SkillSlot.If([&](UI::SkillSlot &slot) { slot.SetDbSkill(skill, false); });
}

void SkillScrollItem::ShowLearned(uint64_t skillUid, int count, uint32_t level)
{
	const auto *info = GameDataManager::GetData<GameData::SkillInfoSpec>(skillUid);
	if(!info)
		return TavroLog::LogError("[SkillScrollItem] Cannot find SkillSpec for {0}", skillUid);
	const std::string name = info->Name(), grade = TextDataManager::GetColoredSkillGradeText(info->SkillGrade());
	// A count of 3 gives "Name(3) Grade", a count of 0 just "Name Grade". The description is read
	// at level 1 or higher, while the slot below receives the level unchanged.
	Begin(count >= 1 ? TavroString::Format("{0}({1}) {2}", name, count, grade) : name + " " + grade,
	      TavroSkillHelper::GetSkillDesc(skillUid, std::max(level, 1u)), false);
	SkillSlot.If([=](UI::SkillSlot &slot) { slot.SetSkill(skillUid, level); });
}

void SkillScrollItem::Select(bool selected)
{
	_selected = selected;
	ShowSelectFrame(selected);
	// Runs last, so a callback that calls DeSelect on this row already meets the new state.
	_onSkillSelect(_skillId, selected);
}

void SkillScrollItem::OnSelect()
{
	// Being equipped blocks selecting, not deselecting.
	if(_selected || !_isEquipped)
		Select(!_selected);
}

void SkillScrollItem::DeSelect()
{
	if(_selected)
		Select(false);
}

void SkillScrollItem::ShowSelectFrame(bool show)
{
	Tavro::SetEnabled(SelectedFrame, show);
}

} // namespace Tavro
