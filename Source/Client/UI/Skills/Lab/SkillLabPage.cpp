/*
 * Runs what the skill lab's pages have in common. Invalidate rebuilds the page in a fixed order
 * and leaves the grid, its cells and the section to virtual methods; a new attribute filter is
 * stored and leads to another Invalidate, where ListSkills can apply it. SingleSkillLabPage adds a
 * grid with one selected skill, whose clicks pass through ClickCell to OnChosen. The static
 * helpers fill skill slots and open result popups in one style for other screens too.
 */
#include "SkillLabPage.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Grids/SkillGridView.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/AttributeFilterPage.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/Skills/Loadout/ActiveSkillSection.h"
#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

DESCRIBE(SkillLabPage, TavroView, SelectedSkill, AttributeFilter, SkillCountText, GuideText, NoDataGuide, OnFilterButton)
DESCRIBE(SingleSkillLabPage, SkillLabPage, GridView)

void SkillLabPage::Invalidate()
{
	if(AttributeFilter) {
		AttributeFilter->Hide();
		// Assigned instead of added, so repeated calls of Invalidate leave a single handler.
		AttributeFilter->OnChanged = {this, [this](int index, TavroToggle &) { OnAttributeChanged(index); }};
	}
	// The last operation may have changed which copy of a skill is the best, and thus equipped.
	if(const auto loadout = CombatSettingManager::Instance().GetMyCombatSetting())
		ActiveSkillSection::Renew(*loadout);
	// Set before GenerateCells, because a page may blank it there, as the compose page does during
	// the tutorial.
	SetText(SkillCountText, TrainingCampPopup::GetSkillCountText());
	ResetGrid();
	ClearSection();
	GenerateCells();
}

void SkillLabPage::OnFilterButton()
{
	AttributeFilter.If([](AttributeFilterPage &filter) { filter.Toggle(); });
}

void SkillLabPage::OnAttributeChanged(int selectedIndex)
{
	_attributeFilter = selectedIndex;
	Invalidate();
}

RecordList<DBSkill> SkillLabPage::ListSkills(TavroSkillHelper::SortingRule rule) const
{
	auto skills = TavroSkillHelper::GetOwnSkills(rule);
	// Index 0 keeps all skills. Other indices are compared directly with the attribute, so the
	// order of the toggles must follow the enum.
	if(_attributeFilter)
		std::erase_if(skills,
		              [this](const auto &skill) { return TavroSkillHelper::GetAttribute(skill.get()) != _attributeFilter; });
	return skills;
}

static void Present(UI::SkillSlot &slot)
{
	slot.EnableDefaultTooltip = true;
	slot.ShowManaGroup(false);
	slot.Show();
}

void SkillLabPage::ShowOwned(const Ref<UI::SkillSlot> &slot, const Record<DBSkill> &skill)
{
	if(!slot)
		return;
	slot->SetDbSkill(skill, TavroSkillHelper::IsEquipped(skill.get()));
	if(const auto loadout = skill ? CombatSettingManager::Instance().GetMyCombatSetting() : nullptr)
		slot->SetSlotInfo(loadout->GetSkillSlot(loadout->GetSkillIndex(skill->Dbid())));
	Present(*slot);
}

void SkillLabPage::ShowOutcome(const Ref<UI::SkillSlot> &slot, uint64_t uid, uint32_t level)
{
	if(!slot)
		return;
	// Without a uid the slot is emptied but still shown, as Present runs in both cases.
	if(uid)
		slot->SetSkill(uid, level);
	else
		slot->Clear();
	Present(*slot);
}

Ref<ItemAcquirementPopup> SkillLabPage::ShowResult(const Gains &gains, Key title)
{
	const auto popup = PopUp<ItemAcquirementPopup>(gains);
	if(popup) {
		popup->SetTitleText(Lang(title));
		popup->SetOneLineGuideText("");
	}
	return popup;
}

void SkillLabPage::Play(const Ref<Animator> &animator, const char *trigger)
{
	if(animator)
		animator->SetTrigger(trigger);
}

// ---- Pages with a single selection

void SingleSkillLabPage::ResetGrid()
{
	if(!GridView)
		return;
	GridView->Init();
	GridView->SetCanDeselect(true);
	GridView->CoverMaxLevelSkill(CoversMaxLevel());
	GridView->OnCellClicked({this, [this](int index, BaseSlot &) { ClickCell(index); }});
	GridView->ClearSelection();
}

void SingleSkillLabPage::List(const RecordList<DBSkill> &skills, const std::string &shortCutKey)
{
	std::vector<SkillGridView::Entry> entries;
	for(const auto &skill : skills) {
		// The size is read before the entry is added, so the first index is 0 and each index
		// equals the entry's place in the list.
		SkillData &entry = *entries.emplace_back(std::make_shared<SkillData>(int(entries.size()), skill->Dbid()));
		entry.ShortCutKey = shortCutKey;
		entry.ShowBaseSkillIndicator = true;
	}
	SetActive(NoDataGuide, entries.empty());
	if(GridView)
		GridView->UpdateContents(std::move(entries));
}

Record<DBSkill> SingleSkillLabPage::Chosen() const
{
	return GridView ? CombatSettingManager::Instance().GetSkill(GridView->SelectedId()) : nullptr;
}

void SingleSkillLabPage::LogMaxLevel(const DBSkill &skill)
{
	TavroLog::LogError("it's max level : {0}", skill.ShortDebugString());
}

void SingleSkillLabPage::ClickCell(int index)
{
	const auto entry = GridView->GetSkillData(index);
	const auto skill = entry ? entry->Skill() : nullptr;
	// Selection by id comes through here as well, so the maximum level is checked here and not
	// left to the grid's covers.
	if(skill && CoversMaxLevel() && entry->IsMaxLevel())
		return LogMaxLevel(*skill);
	if(!skill || !GridView->UpdateSelection(entry->SkillId))
		return;
	// Cleared whether the click selected or deselected the skill. A deselection ends at the next
	// test, so OnChosen hears only of a skill that is now selected.
	ClearSection();
	if(!GridView->IsSelected(entry->SkillId))
		return;
	GridView->ScrollTo(index, .4f, Ease::InOutQuint);
	OnChosen(skill);
}

void SingleSkillLabPage::ClickCellByDbid(const std::string &dbid)
{
	if(const auto entry = GridView ? GridView->GetSkillData(dbid) : nullptr)
		ClickCell(entry->Index);
}

} // namespace Tavro
