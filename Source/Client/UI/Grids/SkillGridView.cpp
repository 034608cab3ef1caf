/*
 * Shows skills of the party, looked up by id, and marks those that are equipped or selected.
 * `UpdateContent` clears the cell if the record is gone; otherwise it fills the slot and lets
 * `UpdateCover` decide on the cover. Clicks go through the shared context to the grid's callback.
 */
#include "SkillGridView.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Utils/TavroColor.h"

namespace Tavro {

DESCRIBE(SkillGridCell, Component, SkillSlot)
DESCRIBE(SkillGridView, RecyclingList, GridCellTemplate)

Record<DBSkill> SkillData::Skill() const
{
	return CombatSettingManager::Instance().GetSkill(SkillId);
}

uint32_t SkillData::Level() const
{
	const auto skill = Skill();
	return skill ? skill->Level() : 0;
}

uint32_t SkillData::MaxLevel() const
{
	return TavroSkillHelper::GetMaxLevel(Skill().get());
}

bool SkillData::IsMaxLevel() const
{
	return TavroSkillHelper::IsMaxLevel(Skill().get());
}

bool SkillData::CanComposeNow() const
{
	const auto skill = Skill();
	return skill && TavroSkillHelper::CanComposeNow(skill.get(), true);
}

void SkillGridCell::Initialize()
{
	// Done here and not in `UpdateContent`, which runs again for each reuse and would add a
	// further listener each time. The handler reads `Index` at the click, so it reports the entry
	// that the cell shows by then.
	HearClicks(SkillSlot);
}

void SkillGridCell::UpdateContent(const std::shared_ptr<SkillData> &entry)
{
	const auto skill = entry ? entry->Skill() : nullptr;
	if(!skill)
		return Clear();
	SkillSlot.If([&](UI::SkillSlot &slot) {
		slot.SetDbSkill(skill, CombatSettingManager::Instance().IsMyOwnEquippedSkill(skill->Dbid()));
		slot.SetSelected(Shared->IsSelected(entry->SkillId));
		slot.ShowManaGroup(entry->ShowManaGroup);
		slot.ShowBaseSkillIndicator(entry->ShowBaseSkillIndicator);
		// Called inside the lambda because `UpdateCover` uses `SkillSlot` unchecked.
		UpdateCover(*entry);
	});
	// Only the entry with index 0 gets the tag, as `Tag` counts one place by default.
	Tag(entry->ShortCutKey, entry->Index);
}

void SkillGridCell::UpdateCover(const SkillData &entry)
{
	if(!Shared->CoverMaxLevelSkill)
		return;
	SkillSlot->SetCovered(entry.IsMaxLevel());
	if(!SkillSlot->IsCovered())
		return;
	SkillSlot->SetCoverText("", TavroColor::Scarlet);
	// The message tells two limits apart: a skill that has also reached the highest grade, and one
	// that is only at the highest level of its present grade.
	SkillSlot->SetCoverToastPopupKey(TavroSkillHelper::IsMaxGrade(entry.Skill().get())
	                                     ? "lang.toast.enhance.skill.level.max"
	                                     : "lang.toast.enhance.skill.level.grade.max");
}

void SkillGridCell::Trigger()
{
	TellClick(SkillSlot);
}

void SkillGridCell::Clear()
{
	SkillSlot.If([](BaseSlot &slot) { slot.Clear(); });
}

void SkillGridView::SetCombatSettingType(CombatSettingType type, const std::string &characterId)
{
	Shared.CombatSettingType = type;
	Shared.CharacterId = characterId;
}

} // namespace Tavro
