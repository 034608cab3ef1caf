/*
 * Offers the skills or relics that can replace the one at a place of a loadout, and hands the
 * choice to the owner through a callback. Invalidate stores the place, type and character with
 * Begin, then Show draws the current record with UpdateCurrent and fills the grid with
 * GenerateCells. A click on a cell runs ShowTooltip, whose button leads to OnSkillChange or
 * OnRelicChange. These don't write to the loadout themselves: the owner's callback does, so it
 * must run before the redraw. A callback with -1 and null only asks the owner to refresh, after a
 * visit to a lab.
 */
#include "LoadoutChangeSection.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Archeology/ArcheologyLabPopup.h"
#include "Client/UI/Grids/RelicGridView.h"
#include "Client/UI/Grids/SkillGridView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/AttributeFilterPage.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Skills/SkillTypeTag.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Engine/Animation/Animator.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

using Helper = TavroSkillHelper;

DESCRIBE(LoadoutChangeSection, Component, Title, ItemName, Description, EmptyListDescription, SkillRotationAnimator,
         EnhanceButton, OnLeftButton, OnRightButton, OnTurned, OnExit)
DESCRIBE(SkillChangeSection, LoadoutChangeSection, CurrentSkill, PrevSkill, NextSkill, CurrentSkillGrade, SkillTypeTag,
         SkillAttribute, GridView, AttributeFilter, SkillMasteryDesc, LevelText, LevelLimitObject, OnEnhanceButton,
         OnChangeButton, OnFilterButton)
DESCRIBE(RelicChangeSection, LoadoutChangeSection, CurrentRelic, PrevRelic, NextRelic, CurrentRelicGrade, GridView,
         OnEnhanceButton, OnExitRelicInfo)

void LoadoutChangeSection::Begin(int index, CombatSettingType settingType, const std::string &characterId)
{
	_index = index;
	_combatSettingType = settingType;
	// An empty id means the player's own character.
	_characterId = characterId.empty() ? UserManager::Instance()->CharacterId : characterId;
}

// Never null, so callers read places without a check. A new loadout isn't handed to the manager
// here, so the result is for reading only.
std::shared_ptr<CombatSetting> LoadoutChangeSection::CurrentCombatSetting() const
{
	const auto loadout = CombatSettingManager::Instance().GetCombatSetting(_combatSettingType, _characterId);
	return loadout ? loadout : std::make_shared<CombatSetting>(_combatSettingType, _characterId);
}

std::shared_ptr<Managers::PartyMemberInfo> LoadoutChangeSection::CurrentPartyInfo() const
{
	return CombatSettingManager::Instance().GetPartyInfo(_characterId);
}

// IsCenter is false from the start of a turn until OnTurned sets it again; clicks in between are
// dropped, so the shown place and the animation stay in step. Without an animator each click turns
// at once. The grid is left as it is, because its cells depend on the loadout and the filter but
// not on the place.
void LoadoutChangeSection::Turn(int step, const char *trigger)
{
	if(SkillRotationAnimator) {
		if(!SkillRotationAnimator->GetBool("IsCenter"))
			return;
		SkillRotationAnimator->SetTrigger(trigger);
		SkillRotationAnimator->SetBool("IsCenter", false);
	}
	_index = Beside(step);
	UpdateCurrent();
}

void LoadoutChangeSection::OnTurned()
{
	SkillRotationAnimator.If([](Animator &animator) { animator.SetBool("IsCenter", true); });
}

// The cells are generated last, once the grid knows the loadout and has lost its old selection.
// Without a grid only the current record is drawn, and GenerateCells, which needs the grid, isn't
// reached.
template <class Grid> void LoadoutChangeSection::Show(const Ref<Grid> &grid)
{
	UpdateCurrent();
	if(!grid)
		return;
	grid->Init();
	grid->OnCellClicked({this, [this](int index, BaseSlot &) { ShowTooltip(index); }});
	grid->SetCombatSettingType(_combatSettingType, _characterId);
	grid->ClearSelection();
	GenerateCells();
}

// Returns an empty Ref when the grid refuses the selection; then nothing scrolls and no tooltip
// opens. Otherwise the tooltip is also kept in _tooltip, so that OnExit can close it.
template <class Grid> Ref<SkillTooltip> LoadoutChangeSection::SelectCell(Grid &grid, int index, const std::string &id)
{
	if(!grid.AddSelection(id))
		return {};
	grid.ScrollTo(index, .4f, Ease::InOutQuint);
	return _tooltip = UIManager::Instance()->OpenPopup<SkillTooltip>();
}

void LoadoutChangeSection::OnExit()
{
	Owner().SetActive(false);
	CloseTooltip();
}

void LoadoutChangeSection::CloseTooltip()
{
	std::exchange(_tooltip, {}).If([](SkillTooltip &card) { card.Close(); });
}

/// Sorts the best copies of a member's skills or relics.
template <class T> static RecordList<T> Sorted(const OrderedMap<uint64_t, Record<T>> &best, int (*rule)(const T &, const T &))
{
	// The map holds one record for each base uid, so lower copies don't reach the grid. A negative
	// result of the rule puts x before y.
	RecordList<T> records;
	for(const auto &[baseUid, record] : best)
		records.push_back(record);
	std::ranges::sort(records, [=](const auto &x, const auto &y) { return rule(*x, *y) < 0; });
	return records;
}

// ---- Skills

/// The next operation in the skill lab: enhance, or compose at the maximum level.
static std::string LabCaption(const DBSkill *skill)
{
	return Helper::IsMaxLevel(skill) ? Lang("lang.skill.compose") : Lang("lang.skill.enhance");
}

/// Names the missing record for a skill that is not in the tables.
static std::string DescriptionOf(const DBSkill &skill, const DBSkillSlot *slot)
{
	// The item comes first because its SkillUid is needed to name a missing info.
	const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(skill.Uid());
	if(!item)
		return TavroString::Format("Invalid Skill item uid {0}", skill.Uid());
	if(!Helper::GetSkillInfo(&skill))
		return TavroString::Format("Invalid Skill info uid {0}", item->SkillUid());
	return Helper::GetSkillDesc(&skill, slot);
}

/// Empty when the text lacks a placeholder for one of the values.
static std::string MasteryLine(Key key, const auto &...values)
{
	// Two values need both {0} and {1} in the text; with {0} alone the result is empty, and the
	// caller shows no half-filled line.
	const std::string text = Lang(key);
	for(size_t place = 0; place < sizeof...(values); ++place)
		if(text.find("{" + std::to_string(place) + "}") == text.npos)
			return "";
	return TavroString::Format(text, values...);
}

void SkillChangeSection::Invalidate(int skillIndex, CombatSettingType settingType, const std::string &characterId,
                                    OnChanged callback)
{
	Begin(skillIndex, settingType, characterId);
	_callback = std::move(callback);
	if(AttributeFilter) {
		// The filter page starts hidden. Its handler is assigned, not added, so repeated calls
		// leave just one.
		AttributeFilter->Hide();
		AttributeFilter->OnChanged = {this, [this](int index, TavroToggle &) { OnAttributeChanged(index); }};
	}
	Invalidate();
}

void SkillChangeSection::Invalidate()
{
	Show(GridView);
}

// Draws the place _index with its two neighbours. An empty place gets grade 0, the empty-slot text
// and no enhance button. A skill missing from the tables keeps its slot and grade, while
// DescriptionOf names the missing record.
void SkillChangeSection::UpdateCurrent()
{
	const auto loadout = CurrentCombatSetting();
	const auto skill = loadout->GetSkill(_index);
	const auto slotInfo = loadout->GetSkillSlot(_index);
	const auto *info = Helper::GetSkillInfo(skill.get());
	SetText(Title, TavroString::Format(TextDataManager::GetText("lang.skill.skillset.num", "{0}번 스킬"), _index + 1));
	CurrentSkill.If([&](UI::SkillSlot &slot) {
		slot.EnableDefaultTooltip = true;
		slot.SetDbSkill(skill, Helper::IsEquipped(skill.get()));
		slot.SetSlotInfo(slotInfo);
	});
	PrevSkill.If([&](UI::SkillSlot &slot) { slot.SetDbSkill(loadout->GetSkill(Beside(-1)), false); });
	NextSkill.If([&](UI::SkillSlot &slot) { slot.SetDbSkill(loadout->GetSkill(Beside(1)), false); });

	SetText(ItemName, info ? std::string(info->Name()) : "");
	SetText(Description, skill ? DescriptionOf(*skill, slotInfo.get()) : Lang("lang.debug.empty.slot"));
	Fill(CurrentSkillGrade, skill ? skill->Grade() : 0);
	SetActive(SkillTypeTag, info);
	if(info)
		Fill(SkillTypeTag, info->SkillType());
	SkillAttribute.If([&](TavroImage &image) {
		image.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(Helper::GetAttribute(skill.get())));
	});
	SetActive(EnhanceButton, skill && UserManager::Instance()->IsCurrentCharacter(_characterId));
	EnhanceButton.If([&](TavroButton &button) { button.SetLabelText(LabCaption(skill.get())); });
	UpdateSkillMasteryInfo(slotInfo.get(), skill.get());
}

// The text from GetSkillSlotLevelDownText chooses the line. If it is empty, the limit object is
// hidden and the line has the place and SkillMasterFactor, so _index 2 gives the values 3 and that
// factor. Otherwise the limit is shown and the line has only SkillMasterRealFactor. Without a slot
// or a skill the line is empty.
void SkillChangeSection::UpdateSkillMasteryInfo(const DBSkillSlot *slot, const DBSkill *skill)
{
	const std::string missing = Helper::GetSkillSlotLevelDownText(slot, skill);
	SetActive(LevelLimitObject, !missing.empty());
	SetText(LevelText, missing);
	if(!slot || !skill)
		SetText(SkillMasteryDesc, "");
	else if(missing.empty())
		SetText(SkillMasteryDesc, MasteryLine("lang.toast.mastery.apfactor", _index + 1, Helper::SkillMasterFactor(slot, skill)));
	else
		SetText(SkillMasteryDesc, MasteryLine("lang.toast.mastery.skillevel.down", Helper::SkillMasterRealFactor(slot, skill)));
}

void SkillChangeSection::GenerateCells()
{
	const auto loadout = CurrentCombatSetting();
	std::vector<SkillGridView::Entry> entries;
	if(const auto member = CurrentPartyInfo())
		for(const auto &skill : Sorted(member->SkillMap(), Helper::SortingRuleSkillChange)) {
			// A filter of 0 lets every attribute through.
			if(loadout->IsEquippedSkill(skill->Dbid()) ||
			   (_attributeFilter && Helper::GetAttribute(skill.get()) != _attributeFilter))
				continue;
			// The size is read before the entry is added, so the cells are numbered without gaps:
			// if the first and third of three skills pass, they get 0 and 1.
			SkillData &entry = *entries.emplace_back(std::make_shared<SkillData>(int(entries.size()), skill->Dbid()));
			entry.ShortCutKey = "skillchangesection_cell";
			entry.ShowManaGroup = true;
		}
	SetActive(EmptyListDescription, entries.empty());
	GridView->UpdateContents(std::move(entries));
}

void SkillChangeSection::OnFilterButton()
{
	AttributeFilter.If([](AttributeFilterPage &filter) { filter.Toggle(); });
}

void SkillChangeSection::OnAttributeChanged(int index)
{
	if(std::exchange(_attributeFilter, index) != index && GridView)
		GenerateCells();
}

void SkillChangeSection::ShowTooltip(int index)
{
	const auto entry = GridView->GetSkillData(index);
	const auto skill = entry ? entry->Skill() : nullptr;
	const auto card = skill ? SelectCell(*GridView, index, skill->Dbid()) : nullptr;
	if(!card)
		return;
	card->Invalidate(skill, true);
	card->SetButtonEvent(0, {this, [this](const std::string &id) { OnSkillChange(id); }}, Lang("lang.skill.change"));
	if(UserManager::Instance()->IsCurrentCharacter(_characterId))
		card->SetButtonEvent(1, {this, [this](const std::string &id) { OpenSkillLab(id); }}, LabCaption(skill.get()));
}

void SkillChangeSection::OnSkillChange(const std::string &skillId)
{
	_selectedSkill = skillId;
	// An id that the manager doesn't know ends here, without callback or sound.
	if(!CombatSettingManager::Instance().GetSkill(skillId))
		return;
	OnChangeButton();
	SoundManager::Instance().PlaySound("Snd_UI_Skill_Equip");
}

void SkillChangeSection::OnChangeButton()
{
	const auto skill = CombatSettingManager::Instance().GetSkill(_selectedSkill);
	// The owner writes the skill to the loadout first. Invalidate then reads that loadout, so the
	// chosen skill leaves the grid and shows as the current one.
	_callback(_index, skill);
	if(skill)
		Invalidate();
}

uint64_t SkillChangeSection::GetLearnedBaseUid(int index) const
{
	const auto skill = CurrentCombatSetting()->GetSkill(index);
	return skill ? skill->BaseUid() : 0;
}

void SkillChangeSection::OnEnhanceButton()
{
	if(const auto skill = CurrentCombatSetting()->GetSkill(_index))
		OpenSkillLab(skill->Dbid());
}

void SkillChangeSection::OpenSkillLab(const std::string &skillId)
{
	// At the maximum level the lab opens for composing, otherwise for enhancing, the same choice
	// as LabCaption makes for the button.
	const bool isMax = Helper::IsMaxLevel(CombatSettingManager::Instance().GetSkill(skillId).get());
	const auto lab = PopUp<TrainingCampPopup, UILayer::LowerLayer>(isMax ? TrainingCampPage::Compose : TrainingCampPage::Enhance);
	if(!lab)
		return;
	if(isMax)
		lab->SetComposePageSkill(skillId);
	else
		lab->SetEnhancePageSkill(skillId);
	// Set only once the lab is open, so a popup that didn't open causes no refresh at the next
	// OnEnable.
	_isAtLab = true;
}

// Refreshes the section when it is enabled again after the lab, where records may have changed. On
// other activations the flag is false and nothing happens; that matters because the owner
// activates the section before passing the callback.
void SkillChangeSection::OnEnable()
{
	if(!std::exchange(_isAtLab, false))
		return;
	_callback(-1, nullptr);
	Invalidate();
}

void SkillChangeSection::OnExit()
{
	if(const auto member = CurrentPartyInfo())
		member->SetAllSkillsCheck();
	LoadoutChangeSection::OnExit();
}

// ---- Relics

void RelicChangeSection::OnCreate()
{
	// The neighbouring relics act as turn buttons: left for the previous one, right for the next.
	PrevRelic.If([this](BaseSlot &slot) { slot.SetClickListener({this, [this](BaseSlot &) { OnLeftButton(); }}); });
	NextRelic.If([this](BaseSlot &slot) { slot.SetClickListener({this, [this](BaseSlot &) { OnRightButton(); }}); });
}

void RelicChangeSection::Invalidate(int relicIndex, CombatSettingType settingType, const std::string &characterId,
                                    OnChanged callback)
{
	Begin(relicIndex, settingType, characterId);
	_callback = std::move(callback);
	Invalidate();
}

void RelicChangeSection::Invalidate()
{
	Show(GridView);
}

void RelicChangeSection::UpdateCurrent()
{
	const auto loadout = CurrentCombatSetting();
	const auto relic = loadout->GetRelic(_index);
	const auto *info = relic ? GameDataManager::GetData<GameData::RelicInfoSpec>(relic->Uid()) : nullptr;
	SetText(Title, TavroString::Format(TextDataManager::GetText("lang.skill.relicset.num", "{0}번 성물"), _index + 1));
	CurrentRelic.If([&](UI::SkillSlot &slot) {
		slot.EnableDefaultTooltip = true;
		slot.SetDbRelic(relic, true);
	});
	PrevRelic.If([&](UI::SkillSlot &slot) { slot.SetDbRelic(loadout->GetRelic(Beside(-1)), false); });
	NextRelic.If([&](UI::SkillSlot &slot) { slot.SetDbRelic(loadout->GetRelic(Beside(1)), false); });
	SetText(ItemName, info ? std::string(info->Name()) : "");
	SetText(Description, relic ? Helper::GetRelicDesc(relic->Uid()) : Lang("lang.debug.empty.slot"));
	Fill(CurrentRelicGrade, relic ? relic->Grade() : 0);
	SetActive(EnhanceButton, bool(relic));
}

std::string RelicChangeSection::GetRelicId(uint64_t baseUid) const
{
	const auto member = CurrentPartyInfo();
	const auto relic = member ? member->GetRelicMapRelic(baseUid) : nullptr;
	return relic ? relic->Dbid() : "";
}

// Like the skills, but without a filter: relics already in the loadout are left out, and the cells
// are numbered from 0 without gaps.
void RelicChangeSection::GenerateCells()
{
	const auto loadout = CurrentCombatSetting();
	std::vector<RelicGridView::Entry> entries;
	if(const auto member = CurrentPartyInfo())
		for(const auto &relic : Sorted(member->RelicMap(), Helper::SortingRuleRelicChange))
			if(!loadout->IsEquippedRelic(relic->Dbid()))
				entries.emplace_back(std::make_shared<RelicData>(int(entries.size()), relic->Dbid()))->ShortCutKey =
				    "relicchangesection_cell";
	SetActive(EmptyListDescription, entries.empty());
	GridView->UpdateContents(std::move(entries));
}

void RelicChangeSection::ShowTooltip(int index)
{
	const auto entry = GridView->GetRelicData(index);
	const auto relic = entry ? entry->Relic() : nullptr;
	const auto card = relic ? SelectCell(*GridView, index, relic->Dbid()) : nullptr;
	if(!card)
		return;
	card->InvalidateRelic(relic, true);
	// The caption depends on whether the place is filled or empty when the tooltip opens; the
	// action is the same.
	card->SetButtonEvent(0, {this, [this](const std::string &id) { OnRelicChange(id); }},
	                     CurrentCombatSetting()->GetRelic(_index) ? Lang("lang.relic.change") : Lang("lang.relic.equipped"));
}

void RelicChangeSection::OnRelicChange(const std::string &relicId)
{
	const auto relic = CombatSettingManager::Instance().GetRelic(relicId);
	if(!relic)
		return;
	_callback(_index, relic);
	Invalidate();
	SoundManager::Instance().PlaySound("Snd_UI_Item_Equip_HolyStuff");
}

// Refreshes when the lab closes, and not in OnEnable as the skill section does: the owner first
// renews its loadout, then the section redraws from it.
void RelicChangeSection::OnEnhanceButton()
{
	// A promotion replaces the record of the relic.
	if(const auto lab = PopUp<ArcheologyLabPopup>())
		lab->Owner().Get<ModalPopup>()->OnClosed.Add({this, [this](ModalPopup &) {
			                                              _callback(-1, nullptr);
			                                              Invalidate();
		                                              }});
}

} // namespace Tavro
