/*
 * Plans a batch of skill compositions, prices it and sends it. Invalidate builds one shared entry
 * for each composition and gives them to the scroll view; a click on a cell flips its entry's
 * IsActivated, and the price is summed again over the active ones. The compose button turns the
 * active entries into one request, whose answer opens the acquirement popup and closes this one.
 * Entries hold ids instead of records, so the records are looked up when they are needed.
 */
#include "AutoComposePopup.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Grids/SkillGridView.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/SkillLabPage.h"
#include "Client/UI/Slots/SkillSlot.h"

using namespace Tavro::GameData;

namespace Tavro {

using Helper = TavroSkillHelper;

DESCRIBE(SkillAutoComposeCell, Component, IndexText, TargetSkill, ComposedSkill, MaterialSkills, ActiveImage,
         OnClickActiveToggleButton)
DESCRIBE(SkillAutoComposeScrollView, RecyclingList)
DESCRIBE(AutoComposePopup, TavroPopup, ScrollView, WarningText, ComposeButton, OnCloseButton)
DESCRIBE(AutoComposeSuccessPopup, TavroPopup, GridView, OnCloseButton)

Record<DBSkill> SkillAutoComposeData::Skill() const
{
	return CombatSettingManager::Instance().GetSkill(SkillId);
}

void SkillAutoComposeCell::UpdateContent(const std::shared_ptr<SkillAutoComposeData> &entry)
{
	const auto skill = entry->Skill();
	if(!skill)
		return;
	SetText(IndexText, std::to_string(Index + 1) + ".");
	Tavro::SetEnabled(ActiveImage, entry->IsActivated);
	SkillLabPage::ShowOwned(TargetSkill, skill);
	SkillLabPage::ShowOutcome(ComposedSkill, Helper::GetNextGradeSkillUid(skill.get()), skill->Level());
	ComposedSkill.If([&](UI::SkillSlot &slot) { slot.ActivateBaseSkillIndicator(Helper::IsTopBaseUidSkill(skill.get())); });
	// Cells are reused for other entries, so surplus slots have to be hidden: with three slots and
	// two ids, the third goes off. ShowOwned shows a slot again when a later entry needs it.
	for(size_t i = 0; i < MaterialSkills.size(); ++i)
		if(i < entry->MaterialIds.size())
			SkillLabPage::ShowOwned(MaterialSkills[i], CombatSettingManager::Instance().GetSkill(entry->MaterialIds[i]));
		else
			SetActive(MaterialSkills[i], false);
	skill->SetCheck(true);
}

std::vector<SkillAutoComposeScrollView::Entry> SkillAutoComposeScrollView::GetActiveSkillData() const
{
	// This copies the pointers, so erasing leaves the view's own list whole while the entries stay
	// shared with it.
	std::vector<Entry> active = Entries();
	std::erase_if(active, [](const Entry &entry) { return !entry->IsActivated; });
	return active;
}

// ---- The plan

void AutoComposePopup::Invalidate(SkillComposeType composeType)
{
	if(!ScrollView || !ComposeButton)
		return;
	std::vector<SkillAutoComposeScrollView::Entry> plan;
	// Holds the skills that the plan already uses, as target or as material. If A takes B and C,
	// the loop passes over B and C when it reaches them, so the order of GetOwnSkills decides
	// which skills become targets first.
	std::set<std::string> reserved;
	for(const auto &skill : Helper::GetOwnSkills(Helper::SortingRuleSkillAutoCompose)) {
		if(reserved.contains(skill->Dbid()) || (composeType && Helper::GetSkillComposeType(skill.get()) != composeType))
			continue;
		const auto materials = Helper::GetComposeMaterials(skill.get(), reserved);
		if(!materials || materials->empty())
			continue;
		plan.push_back(std::make_shared<SkillAutoComposeData>(SkillAutoComposeData{skill->Dbid(), *materials}));
		reserved.insert(skill->Dbid());
		reserved.insert(materials->begin(), materials->end());
	}
	SetActive(WarningText, plan.empty());
	ScrollView->Shared.OnCellClicked = {this, [this](int index) { ToggleCell(index); }};
	ScrollView->UpdateContents(std::move(plan));
	UpdateCurrencyButton();
}

void AutoComposePopup::ToggleCell(int index)
{
	if(const auto entry = ScrollView->GetData(index)) {
		// The view holds the same entry, so the flip needs no writing back: Refresh redraws it and
		// GetActiveSkillData sees it.
		entry->IsActivated = !entry->IsActivated;
		ScrollView->Refresh();
		UpdateCurrencyButton();
	}
}

void AutoComposePopup::UpdateCurrencyButton()
{
	const auto active = ScrollView->GetActiveSkillData();
	// Summed in 64 bits because many costs together can exceed the 32 bits of a price. Two costs
	// of 3,000,000,000 make 6,000,000,000, which is capped below at 4,294,967,295 instead of
	// wrapping to a small number.
	std::map<CurrencyType, uint64_t> sums;
	for(const auto &entry : active)
		if(const auto *grade = Helper::GetSkillGradeSpec(entry->Skill().get()))
			for(const Currency &currency : grade->ConsumeValue().Currencies())
				sums[currency.Type()] += currency.Value();
	PriceList price;
	// The fixed list keeps the order of the prices the same for any plan; a currency that no entry
	// costs is added with the value 0.
	for(const CurrencyType type : {Currency_Gold, Currency_BlueGem, Currency_RedGem}) {
		Currency &currency = *price.Add();
		currency.SetType(type);
		currency.SetValue(uint32_t(std::min<uint64_t>(sums[type], std::numeric_limits<uint32_t>::max())));
	}
	ComposeButton->Invalidate(Lang("lang.skill.compose.auto"), price, {this, [this](bool use) { OnClickAutoComposeButton(use); }},
	                          {this, [this] { OnClickDisabledAutoComposeButton(); }});
	// An empty selection adds up to a price of zero, so the button is disabled explicitly and gets
	// its own reason.
	if(active.empty())
		ComposeButton->DisableButton("lang.toast.compose.auto.select.none");
}

void AutoComposePopup::OnClickAutoComposeButton(bool use)
{
	std::vector<Protocol::ComposeSkill> orders;
	for(const auto &entry : ScrollView->GetActiveSkillData()) {
		Protocol::ComposeSkill &order = orders.emplace_back();
		order.SetSkillId(entry->SkillId);
		order.MutableSourceSkillIds()->Assign(entry->MaterialIds.begin(), entry->MaterialIds.end());
	}
	if(!use || orders.empty())
		return;
	const auto onSkillAutoCompose = [this](const Protocol::ResSkillCompose &answer) {
		PopUp<ItemAcquirementPopup>(Gains(answer.Skills()));
		Close();
	};
	const auto reply =
	    _compose.Begin<Protocol::ResSkillCompose>(onSkillAutoCompose, [] { TavroLog::LogError("Fail to OnSkillAutoCompose"); });
	// Without a reply object nothing is sent and no sound is played.
	if(!reply)
		return;
	UserManager &user = *UserManager::Instance();
	user.SkillAutoCompose(user.CharacterId, orders, *reply);
	SoundManager::Instance().PlaySound("Snd_UI_Skill_Compose");
}

void AutoComposePopup::OnClickDisabledAutoComposeButton()
{
	Toast("lang.toast.compose.skill.grade.max");
}

void AutoComposeSuccessPopup::Invalidate(const RecordList<DBSkill> &skills)
{
	SetTitleLangKey("lang.skill.compose.success");
	if(!GridView)
		return;
	// The index is the number of entries so far, not the position in the answer, so it has no gaps
	// where a record marked "delete" is left out.
	std::vector<SkillGridView::Entry> entries;
	for(const auto &skill : skills)
		if(!HasProc(*skill, "delete"))
			entries.push_back(std::make_shared<SkillData>(int(entries.size()), skill->Dbid()));
	GridView->OnCellClicked([](int, BaseSlot &slot) { slot.ShowTooltip(); });
	GridView->UpdateContents(std::move(entries));
}

} // namespace Tavro
