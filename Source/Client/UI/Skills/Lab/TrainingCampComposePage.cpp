/*
 * Lets the player compose a skill and its materials into the next grade. Clicks and calls by id
 * end in Select, which changes the grid's shared selection and rebuilds the section from it; the
 * compose button appears when the materials number the grade's ComposeCount. Pressing it builds an
 * order, which waits in the callback of a tooltip until the player confirms, and
 * RequestSkillCompose then sends it and rebuilds the page on the answer. During the tutorial the
 * list holds entries made from the guide's uids instead of the player's skills.
 */
#include "TrainingCampComposePage.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/AutoComposePopup.h"
#include "Client/UI/Skills/Lab/SkillComposeGridView.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Slots/GenericItemSlot.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Growth.h"

using namespace Tavro::GameData;

namespace Tavro {

using Helper = TavroSkillHelper;

DESCRIBE(SkillComposeTooltip, TooltipSmall, SourceSkillTooltip, TargetSkillTooltip, ComposeButton, Close)
DESCRIBE(TrainingCampComposePage, SkillLabPage, Materials, MaterialSamples, MaterialEleImages, MaterialSlotSets, MaterialBg,
         ComposedSkill, AutoComposeButton, GridView, ComposeAnimator, ComposeButton, OnClickAutoComposeButton)

static const SkillGradeSpec *GradeOf(const GenericItemData &skill)
{
	// Goes by the grade of the entry and needs no skill record, so it also works for tutorial
	// entries.
	return GameDataManager::GetData<SkillGradeSpec>(UidOf("skill_grade.", skill.Grade()));
}

/// Empty during the tutorial, which is free.
static std::optional<PriceList> PriceOf(const SkillGradeSpec *grade)
{
	if(!grade || TrainingCampComposePage::IsTutorialFirstAction())
		return {};
	return grade->ConsumeValue().Currencies();
}

void SkillComposeTooltip::Invalidate(const GenericItemData &source, uint64_t targetUid, TavroType::FunctionNoParam callback)
{
	constexpr int plain = 1;
	// A tutorial entry has no record, so its tooltip is filled from the uid and level.
	if(const auto skill = source.Skill())
		Fill(SourceSkillTooltip, skill, false, plain);
	else
		Fill(SourceSkillTooltip, source.Uid, source.Level, plain);
	Fill(TargetSkillTooltip, targetUid, source.Level, plain);
	_callback = std::move(callback);
	if(ComposeButton)
		ComposeButton->Invalidate(Lang("lang.skill.skillcompose"), PriceOf(GradeOf(source)),
		                          {this, [this](bool use) { OnClickComposeButton(use); }});
	Show();
}

void SkillComposeTooltip::OnClickComposeButton(bool use)
{
	if(!use)
		return;
	// The callback is emptied before it runs, so one confirmation passes the order on once, even
	// if this is entered again before the tooltip has closed.
	std::exchange(_callback, {})();
	Close();
}

void SkillComposeTooltip::Close()
{
	ClosePopupOf(*this);
}

// ---- The list

bool TrainingCampComposePage::IsTutorialFirstAction()
{
	return UserManager::Instance()->IsTutorialFirstAction("skillCompose", GuideManager::Instance().SkillComposeGuideUid);
}

bool TrainingCampComposePage::HasAnyComposableSkill(SkillComposeType composeType, bool useChromaticScroll)
{
	const auto own = CombatSettingManager::Instance().MyPartyMemberInfo();
	return own && std::any_of(own->Skills.begin(), own->Skills.end(), [=](const auto &entry) {
		       // SCT_None is zero and so lets skills of every compose type through.
		       const DBSkill *skill = entry.second.get();
		       return (!composeType || Helper::GetSkillComposeType(skill) == composeType) &&
		              Helper::CanComposeNow(skill, useChromaticScroll);
	       });
}

SkillComposeType TrainingCampComposePage::GetAutoComposeType()
{
	// The order is the priority: when both kinds are possible, same-skill wins, and the button's
	// label and the popup's plan follow it. Scrolls don't count, since the orders of an
	// auto-compose carry only skill ids.
	for(const SkillComposeType type : {SCT_SameSkill, SCT_SameAttribute})
		if(HasAnyComposableSkill(type, false))
			return type;
	return SCT_None;
}

void TrainingCampComposePage::Invalidate()
{
	// Has to come before the base call, which runs ResetGrid, ClearSection and GenerateCells; they
	// use GridView without a check.
	if(!GridView)
		return;
	RedDotManager::Instance()->UpdateTag(RedDotTag::SkillLabCompound, TagStatus(false));
	SkillLabPage::Invalidate();
	const SkillComposeType type = GetAutoComposeType();
	SetActive(AutoComposeButton, type != SCT_None);
	if(AutoComposeButton)
		AutoComposeButton->SetLabelText(type == SCT_SameSkill ? Lang("lang.skill.compose.auto")
		                                                      : Lang("lang.skill.compose.recommend"));
}

void TrainingCampComposePage::OnFixedStep()
{
	// The tutorial was skipped: list the player's own skills again.
	if(!_showsTutorial || IsTutorialFirstAction())
		return;
	// An open card still holds an order made of tutorial entries, so it closes before the list is
	// replaced. GenerateCells then resets _showsTutorial, which keeps this from running at every
	// step.
	UIManager::Instance()->GetModalOpened<SkillComposeTooltip>().If([](SkillComposeTooltip &card) { card.Close(); });
	Invalidate();
}

void TrainingCampComposePage::ResetGrid()
{
	GridView->Init();
	GridView->Shared.OnCellClicked = {this, [this](int index, BaseSlot &) { ClickCell(index); }};
	GridView->Shared.Clear();
}

void TrainingCampComposePage::GenerateCells()
{
	std::vector<std::shared_ptr<GenericItemData>> entries;
	const auto add = [&](SlotDataType type, const std::string &dbid, uint64_t uid, int64_t count, uint32_t level) {
		auto &entry =
		    *entries.emplace_back(std::make_shared<GenericItemData>(int(entries.size()), type, dbid, uid, count, level));
		entry.ShortCutKey = "trainingcamp_compose_slot";
		entry.SortIndex = entry.Index;
	};
	_showsTutorial = IsTutorialFirstAction();
	if(_showsTutorial) {
		SetText(SkillCountText, "");
		// A uid of 0 is skipped. The number in the id is the count of entries so far, so the ids
		// run from tutorialComposeSkill0 without gaps, which guides can rely on when they select
		// by id.
		for(const uint64_t uid : GuideManager::GetSkillComposeTutorialSkillUids())
			if(uid)
				add(SlotDataType::Skill, "tutorialComposeSkill" + std::to_string(entries.size()), uid, 1, 1);
	}
	else {
		// Scrolls are listed before the skills, with one entry for each grade that shows how many
		// are left. Skills are listed singly, with a count of 1.
		for(int grade = EGT_Uncommon; grade <= EGT_MythologyPlus; ++grade)
			if(const auto scroll = UserManager::Instance()->GetItem(GetChromaticScrollUid(EquipGradeType(grade)));
			   scroll && scroll->Count() > 0)
				add(SlotDataType::Item, scroll->Dbid(), scroll->Uid(), scroll->Count(), 1);
		for(const auto &skill : ListSkills(Helper::SortingRuleSkillCompose))
			add(SlotDataType::Skill, skill->Dbid(), skill->Uid(), 1, skill->Level());
	}
	SetActive(NoDataGuide, entries.empty());
	GridView->UpdateContents(std::move(entries));
}

void TrainingCampComposePage::ClickCellByDbid(const std::string &itemDbid)
{
	const auto entry = GridView ? GridView->GetItemData(itemDbid) : nullptr;
	if(entry && !Select(*entry))
		Toast("lang.toast.compose.skill.grade.max");
}

void TrainingCampComposePage::ClickCell(int index)
{
	static constexpr const char *triggers[] = {"composeTarget0", "composeTarget1", "composeTarget2"};
	const ContextSkillCompose &chosen = GridView->Shared;
	// Select has to run before the selection is read, so that the trigger fits the new state: a
	// target alone plays composeTarget0, a target with two materials composeTarget2. Deselecting
	// the target leaves its id empty and plays nothing.
	if(const auto entry = GridView->GetData(index); entry && Select(*entry) && !chosen.TargetId().empty())
		Play(ComposeAnimator, triggers[std::min<size_t>(chosen.MaterialIds().size(), 2)]);
}

bool TrainingCampComposePage::Select(const GenericItemData &entry)
{
	// Guides and the loadout screen select entries without a tap, so the covers don't stop them.
	ContextSkillCompose &chosen = GridView->Shared;
	// The first entry becomes the target and must be a skill below the highest grade. A later one
	// must fit as a material, unless it is already selected, because it then has to pass to be
	// deselected. A refusal returns before anything has changed.
	if(chosen.TargetId().empty()) {
		if(entry.DataType != SlotDataType::Skill || Helper::IsMaxGrade(entry.Skill().get()))
			return false;
	}
	else if(!chosen.IsSelected(entry.Dbid) && !chosen.CanBeComposeMaterial(entry)) {
		TavroLog::LogError("Can't be a material : {0} / {1}", entry.Dbid, chosen.TargetId());
		return false;
	}
	chosen.UpdateSelection(entry.Dbid);
	GridView->Refresh();
	if(chosen.IsTargetSelection(entry.Dbid))
		GridView->ScrollTo(entry.Index, .4f, Ease::InOutQuint);
	// The section is rebuilt from nothing after each change. When the target was deselected, its
	// empty id finds no entry and the section stays cleared.
	ClearSection();
	if(const auto target = GridView->GetItemData(chosen.TargetId()))
		SetComposeSection(*target);
	return true;
}

// ---- The section

void TrainingCampComposePage::ClearSection()
{
	SetActive(SelectedSkill, false);
	SetActive(ComposedSkill, false);
	SetActive(ComposeButton, false);
	SetActive(GuideText, true);
	SetLang(GuideText, "lang.skill.desc.compose.select");
	for(const auto &slot : Materials)
		SetActive(slot, false);
	for(const auto &sample : MaterialSamples)
		SetActive(sample, false);
	for(const auto &image : MaterialEleImages)
		Tavro::SetEnabled(image, false);
	// Two places are the default while there is no target; SetComposeSection replaces it by the
	// count of the target's grade.
	SetMaterialCount(2);
}

void TrainingCampComposePage::SetMaterialCount(size_t count)
{
	// The limit of the selection changes together with the visible places, so no more materials
	// can be chosen than there are places for.
	GridView->Shared.MaxMaterialSelection = count;
	// The comparison includes the count, so one set more than the count is active: sets 0 and 1
	// for one material, sets 0 to 2 for two.
	for(size_t i = 0; i < MaterialSlotSets.size(); ++i)
		SetActive(MaterialSlotSets[i], i <= count);
	if(MaterialBg)
		MaterialBg->Width = count < 2 ? 720.f : 900.f;
}

void TrainingCampComposePage::SetComposeSection(const GenericItemData &target)
{
	if(const auto skill = target.Skill())
		ShowOwned(SelectedSkill, skill);
	else
		ShowOutcome(SelectedSkill, target.Uid, target.Level);
	const auto *grade = GradeOf(target);
	// A grade without a compose count leaves the target shown alone, under the guide text that
	// ClearSection has set.
	if(!grade || !grade->ComposeCount())
		return;
	SetLang(GuideText, "lang.equip.desc.compose.select.material");
	ShowOutcome(ComposedSkill, Helper::GetNextGradeSkillUid(target.Uid), target.Level);
	SetMaterialCount(grade->ComposeCount());
	for(size_t place = 0; place < grade->ComposeCount(); ++place)
		SetMaterial(place, target, *grade);
	// All places must be filled. With a ComposeCount of 2, a single material leaves the button
	// hidden and the guide text visible.
	if(GridView->Shared.MaterialIds().size() != grade->ComposeCount() || !ComposeButton)
		return;
	SetActive(GuideText, false);
	SetActive(ComposeButton, true);
	ComposeButton->Invalidate(Lang("lang.skill.skillcompose"), PriceOf(grade),
	                          {this, [this](bool use) { OnClickComposeButton(use); }});
}

void TrainingCampComposePage::SetMaterial(size_t place, const GenericItemData &target, const SkillGradeSpec &gradeSpec)
{
	// A template may have fewer widgets than the grade has places; those beyond the end give null
	// and are skipped.
	const auto at = [=](const auto &widgets) { return place < widgets.size() ? widgets[place] : nullptr; };
	const SkillAttributeType attribute = Helper::GetAttribute(target.Uid);
	at(MaterialEleImages).If([=](TavroImage &image) {
		image.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(attribute));
	});
	// A filled place shows the chosen entry and returns. An empty one goes on to the sample, which
	// hints at what belongs there.
	if(const auto &ids = GridView->Shared.MaterialIds(); place < ids.size())
		return at(Materials).If([&](GenericItemSlot &slot) {
			slot.Show();
			slot.SetItem(GridView->GetItemData(ids[place]));
			slot.ShowManaGroup(false);
			slot.EnableDefaultTooltip = true;
		});
	at(MaterialSamples).If([&](UI::SkillSlot &sample) {
		ShowOutcome(sample, target.Uid, 0);
		// Must follow ShowOutcome, which turns the default tooltip on for the slots it shows.
		sample.EnableDefaultTooltip = false;
		// Here different skills of the attribute will do, so the sample shows the attribute's
		// category instead of the target's own picture.
		if(gradeSpec.ComposeType() == SCT_SameAttribute)
			sample.SetSprite(TavroSpriteHelper::GetSkillElementCategorySpriteInfo(attribute));
	});
}

// ---- Composing

void TrainingCampComposePage::OnClickComposeButton(bool use)
{
	// Without a target the lookup gives null and the uid becomes 0, so the test below covers a
	// missing target as well as a missing next grade.
	const auto target = GridView->GetItemData(GridView->Shared.TargetId());
	const uint64_t targetUid = target ? Helper::GetNextGradeSkillUid(target->Uid) : 0;
	if(!use || !targetUid)
		return;
	Protocol::ComposeSkill order;
	order.SetSkillId(target->Dbid);
	// The selection mixes both kinds of ids. One that is found among the player's items is a
	// scroll and is sent by its uid; any other is sent as a skill id.
	for(const std::string &id : GridView->Shared.MaterialIds())
		if(const auto scroll = UserManager::Instance()->GetItem(id))
			order.SetSourceItemUid(scroll->Uid());
		else
			order.AddSourceSkillIds(id);
	// A chromatic scroll replaces all materials.
	if(order.SourceItemUid())
		order.MutableSourceSkillIds()->Clear();
	// The lambda holds a copy of the order, so what the player confirms is what was selected at
	// the press, even if the selection changes in between.
	PopUp<SkillComposeTooltip>(*target, targetUid, Callback<>{this, [=, this] { RequestSkillCompose(order); }});
	SoundManager::Instance().PlaySound("Snd_UI_Skill_Compose");
}

void TrainingCampComposePage::RequestSkillCompose(const Protocol::ComposeSkill &composeSkill)
{
	const auto onSkillCompose = [this](const Protocol::ResSkillCompose &res) {
		if(!res.Skills().empty())
			ShowResult(res.Skills()[0], "lang.skill.compose.success");
		// Runs for an answer without skills too, so the list and the selection don't stay as they
		// were before the request.
		Invalidate();
	};
	const auto reply =
	    _compose.Begin<Protocol::ResSkillCompose>(onSkillCompose, [] { TavroLog::LogError("Fail to OnSkillCompose"); });
	// Without a reply object the request is dropped before the animation starts.
	if(!reply)
		return;
	Play(ComposeAnimator, "composeButton");
	UserManager &user = *UserManager::Instance();
	user.SkillCompose(user.CharacterId, composeSkill, IsTutorialFirstAction(), *reply);
}

void TrainingCampComposePage::OnClickAutoComposeButton()
{
	const SkillComposeType type = GetAutoComposeType();
	// No popup opens when nothing can be composed. Closing it rebuilds this page, because its
	// request may have used up skills that are still listed here.
	if(const auto popup = type ? PopUp<AutoComposePopup>(type) : nullptr)
		popup->SetCloseCallback({this, [this] { Invalidate(); }});
}

} // namespace Tavro
