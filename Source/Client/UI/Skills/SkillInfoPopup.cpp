/*
 * Shows the skills of one fighter at a time. Init ties each tab to a unit id and opens the first
 * usable one; a click then looks the unit up again and refills the views from its current skills.
 * Before a view is filled, WithDbId may add a database id to its copy of the skill.
 */
#include "SkillInfoPopup.h"

#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Log/Snapshots.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(SkillInfoView, Component, SkillSlot, SkillName, SkillGrade, SkillType, SkillDesc)
DESCRIBE(SkillInfoPopup, TavroPopup, CharacterTabs, SkillInfoViews, OnSaveButton, OnCloseButton)

void SkillInfoView::Invalidate(const SharedSkill &skill)
{
	const auto *info = GameDataManager::GetData<GameData::SkillInfoSpec>(skill.uid);
	if(!info)
		return TavroLog::LogError("[SkillScrollItem] Cannot find SkillSpec for {0}", skill.uid);
	SkillSlot.If([&](UI::SkillSlot &slot) {
		slot.SetSharedSkill(&skill);
		// The slot stays empty when the snapshot has no owned skill; the icon is known all the same.
		slot.SetIcon(info->IconName());
	});
	SetText(SkillName, info->Name());
	SetText(SkillGrade, GameData::EquipGradeType_Name(info->SkillGrade()));
	SetText(SkillType, info->SkillType());
	SetText(SkillDesc, TavroSkillHelper::GetSkillDesc(&skill));
}

void SkillInfoPopup::Init(const std::vector<const SharedCharacter *> &characters)
{
	if(characters.empty())
		return Close();
	// Tabs past the end of the list, or with a null character, are hidden. Characters beyond the
	// number of tabs are not shown.
	for(size_t i = 0; i < CharacterTabs.size(); ++i)
		SetActive(CharacterTabs[i], i < characters.size() && characters[i]);
	bool isFirst = true;
	for(size_t i = 0; i < std::min(characters.size(), CharacterTabs.size()); ++i) {
		if(!characters[i] || !CharacterTabs[i])
			continue;
		const ObjectId unitId = characters[i]->objectId;
		CharacterTabs[i]->BindUnit(unitId);
		if(const auto button = CharacterTabs[i]->Owner().Get<TavroButton>()) {
			// Without this, a second Init would leave the handler for the earlier unit on the
			// button.
			button->Click.Clear();
			// The handler keeps the id and not the pointer, so a click on a unit that can no
			// longer be found does nothing.
			button->Click.Add({this, [=, this] { OnClickCharacter(unitId); }});
		}
		if(std::exchange(isFirst, false))
			OnClickCharacter(unitId);
	}
}

/// Skills that a fight loads from a member's record have no database id. This adds that of the owner's best copy, which is the
/// one used in fights.
static SharedSkill WithDbId(SharedSkill skill, const SharedCharacter &owner)
{
	const auto member = CombatSettingManager::Instance().GetPartyInfo(owner.dbId);
	if(!member || !skill.dbId.empty())
		return skill;
	const DBSkill *best = nullptr;
	// An owned skill's uid can differ from the uid of the skill it grants, so the comparison goes
	// through the skill info.
	for(const auto &[id, owned] : member->Skills)
		if(const auto *info = TavroSkillHelper::GetSkillInfo(owned->Uid()); info && info->Uid() == skill.uid)
			if(!best || std::pair(owned->Level(), owned->Grade()) > std::pair(best->Level(), best->Grade()))
				best = owned.get();
	if(best)
		skill.dbId = best->Dbid();
	return skill;
}

void SkillInfoPopup::OnClickCharacter(const ObjectId &unitId)
{
	const auto *character = dynamic_cast<const SharedCharacter *>(UnitReference::GetUnit(unitId));
	if(!character)
		return;
	for(size_t i = 0; i < SkillInfoViews.size(); ++i) {
		SetActive(SkillInfoViews[i], i < character->Skills.size());
		if(i < character->Skills.size())
			Fill(SkillInfoViews[i], WithDbId(character->Skills[i], *character));
	}
}

} // namespace Tavro
