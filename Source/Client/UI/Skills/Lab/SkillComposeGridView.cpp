/*
 * Keeps the selection for a composition and draws it in the grid's cells. The cells and the page
 * share one ContextSkillCompose: the page changes it through UpdateSelection and refreshes the
 * grid, and each cell then asks it whether its entry is the target, a material or unusable. What
 * fits as a material depends on the compose type of the target's grade.
 */
#include "SkillComposeGridView.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/GenericItemSlot.h"
#include "Rules/Growth.h"
#include "Utils/TavroColor.h"

using namespace Tavro::GameData;

namespace Tavro {

using Helper = TavroSkillHelper;

DESCRIBE(SkillComposeGridCell, Component, Slot, CheckImage)
DESCRIBE(SkillComposeGridView, RecyclingList)

void ContextSkillCompose::Clear()
{
	_targetSelection.clear();
	_materialSelections.clear();
}

bool ContextSkillCompose::IsMaterialSelection(const std::string &dbId) const
{
	return std::ranges::find(_materialSelections, dbId) != _materialSelections.end();
}

void ContextSkillCompose::UpdateSelection(const std::string &dbId)
{
	if(IsTargetSelection(dbId))
		Clear();
	else if(_targetSelection.empty())
		_targetSelection = dbId;
	else if(!std::erase(_materialSelections, dbId) && MaxMaterialSelection) {
		// Reached when the id was no material yet, since erase then returns 0. With a maximum of
		// 2, [a, b] is cut to [a] and becomes [a, c]. The test for a nonzero maximum above keeps
		// the subtraction from wrapping around.
		_materialSelections.resize(std::min(_materialSelections.size(), MaxMaterialSelection - 1));
		_materialSelections.push_back(dbId);
	}
}

bool ContextSkillCompose::Matches(const GenericItemData &itemData) const
{
	const auto target = CombatSettingManager::Instance().GetSkill(_targetSelection);
	const auto *grade = Helper::GetSkillGradeSpec(target.get());
	// The target is used below without a check of its own, so a missing target has to end here, by
	// having no grade.
	if(!grade)
		return false;
	const auto skill = itemData.Skill();
	// An entry without a skill record can match here as the chromatic scroll of the target's
	// grade. For SCT_SameAttribute a record is required, so scrolls never match there.
	if(grade->ComposeType() == SCT_SameSkill)
		return skill ? skill->Uid() == target->Uid() : itemData.Uid == GetChromaticScrollUid(grade->SkillGrade());
	return grade->ComposeType() == SCT_SameAttribute && skill && skill->Grade() == target->Grade() &&
	       Helper::GetAttribute(skill.get()) == Helper::GetAttribute(target.get());
}

bool ContextSkillCompose::CanBeComposeMaterial(const GenericItemData &itemData) const
{
	// The best copy of a skill is refused although it matches. IsBaseSkillMaterial singles out
	// that case, so that the cover can give its reason.
	return itemData.IsTutorialSkill() || (Matches(itemData) && !Helper::IsTopBaseUidSkill(itemData.Skill().get()));
}

bool ContextSkillCompose::IsBaseSkillMaterial(const GenericItemData &itemData) const
{
	return Matches(itemData) && Helper::IsTopBaseUidSkill(itemData.Skill().get());
}

// ---- Cells

void SkillComposeGridCell::Initialize()
{
	HearClicks(Slot);
}

void SkillComposeGridCell::Trigger()
{
	TellClick(Slot);
}

void SkillComposeGridCell::UpdateContent(const std::shared_ptr<GenericItemData> &itemData)
{
	if(!Slot || !itemData)
		return;
	const auto skill = itemData->Skill();
	Slot->SetItem(itemData);
	Slot->SetSelected(Shared->IsTargetSelection(itemData->Dbid));
	Slot->SetEquipped(Helper::IsEquipped(skill.get()));
	Slot->ShowUpgradeStatus(Helper::CanComposeNow(skill.get(), true));
	Slot->ShowManaGroup(false);
	Tavro::SetEnabled(CheckImage, Shared->IsMaterialSelection(itemData->Dbid));
	if(itemData->DataType == SlotDataType::Item)
		itemData->Check();
	UpdateCover(*itemData);
	Tag(itemData->ShortCutKey, itemData->SortIndex, 2);
}

void SkillComposeGridCell::UpdateCover(const GenericItemData &itemData)
{
	const auto cover = [this](Color color, const char *reason) {
		Slot->SetCovered(true);
		Slot->SetCoverText("", color);
		Slot->SetCoverToastPopupKey(reason);
	};
	const auto skill = itemData.Skill();
	const bool hasTarget = !Shared->TargetId().empty();
	// A reused cell may still carry the cover of its last entry, so it is removed first and the
	// branches below only add one.
	Slot->SetCovered(false);
	if(!skill) {
		// A chromatic scroll, or a skill of the tutorial, which only the guide's short cut may select.
		if(!hasTarget || itemData.IsTutorialSkill() || !Shared->CanBeComposeMaterial(itemData))
			cover(TavroColor::LightBlue, "lang.toast.cannot.select.chromatic.scroll");
	}
	else if(!hasTarget) {
		if(Helper::IsMaxGrade(skill.get()))
			cover(TavroColor::Scarlet, "lang.toast.compose.skill.grade.max");
	}
	else if(!Shared->IsTargetSelection(itemData.Dbid) && !Shared->CanBeComposeMaterial(itemData))
		cover(TavroColor::LightBlue, Shared->IsBaseSkillMaterial(itemData) ? "lang.toast.skill.baseuid.best" : "");
}

std::shared_ptr<GenericItemData> SkillComposeGridView::GetItemData(const std::string &dbId) const
{
	// The projection reads Dbid through the shared pointers, so the list must not contain a null
	// entry.
	const auto found = std::ranges::find(Entries(), dbId, &GenericItemData::Dbid);
	return found == Entries().end() ? nullptr : *found;
}

} // namespace Tavro
