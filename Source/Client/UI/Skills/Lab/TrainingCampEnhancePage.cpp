#include "TrainingCampEnhancePage.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Grids/SkillGridView.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/ItemSlot.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Growth.h"
#include "Utils/TavroTime.h"

using namespace Tavro::GameData;

namespace Tavro {

using Helper = TavroSkillHelper;

DESCRIBE(TrainingCampEnhancePage, SingleSkillLabPage, Requirements, Materials, EnhanceButton, EnhanceAnimator, OnRepeatButton,
         OnRepeatEnd, OnRepeatCanceled)

void TrainingCampEnhancePage::OnCreate()
{
	_hold.TryStep = [this] { return QueueLevel(); };
	_hold.Send = [this](uint32_t levels) { Request(levels); };
	_hold.Restore = [this] { SetEnhanceSection(); };
	if(EnhanceButton)
		EnhanceButton->ToastPopupPosY = ToastPopupPosY;
}

void TrainingCampEnhancePage::OnEnable()
{
	// The party goes on finding pages and gaining levels.
	const auto follow = [this](const auto &...) {
		if(!_hold.Steps() && !_raising.IsUnderWay())
			SetEnhanceSection();
	};
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), follow});
	UserManager::Instance()->OnItemUpdate.Add({WhileEnabled(), follow});
	follow();
}

bool TrainingCampEnhancePage::IsTutorialFirstAction()
{
	return UserManager::Instance()->IsTutorialFirstAction("skillEnhance");
}

void TrainingCampEnhancePage::GenerateCells()
{
	List(ListSkills(Helper::SortingRuleSkillEnhance), "trainingcamp_enhance_slot");
	if(GridView)
		GridView->ScrollToTop();
}

// ---- The next step

void TrainingCampEnhancePage::ClearSection()
{
	_hold.Reset();
	SetActive(SelectedSkill, false);
	SetActive(GuideText, true);
	SetActive(Requirements, false);
	EnhanceButton.If([](CurrencyButton &button) { button.CancelTouch(); });
	SetActive(EnhanceButton, false);
}

void TrainingCampEnhancePage::OnChosen(const Record<DBSkill> &)
{
	RedDotManager::Instance()->UpdateTag(RedDotTag::SkillLabEnhance, TagStatus(false));
	if(SetEnhanceSection())
		Play(EnhanceAnimator, "enhanceTarget");
}

const SkillEnhanceSpec *TrainingCampEnhancePage::GetStep(const DBSkill &skill, uint32_t level)
{
	return level < Helper::GetMaxLevel(&skill) ? GameDataManager::GetData<SkillEnhanceSpec>(UidOf("skill_enhance.", level))
	                                           : nullptr;
}

TrainingCampEnhancePage::Cost TrainingCampEnhancePage::GetCost(const DBSkill &skill, uint32_t level, const SkillEnhanceSpec &step)
{
	Cost cost;
	for(const Material &material : GetSkillMaterials(Helper::GetAttribute(&skill), level, level + 1))
		cost.push_back({Currency_Uid, material.Uid, int64_t(material.Count)});
	if(const Currency *price = ChoosePrice(step.ConsumeValue().Currencies(), PriceView::GetOwned(Currency_BlueGem)))
		cost.push_back({price->Type(), price->Uid(), price->Value()});
	return cost;
}

bool TrainingCampEnhancePage::SetEnhanceSection()
{
	const auto skill = Chosen();
	if(!skill)
		return false;
	const uint32_t level = skill->Level() + _hold.Steps();
	ShowOwned(SelectedSkill, skill);
	SelectedSkill.If([&](UI::SkillSlot &slot) { slot.SetLevel(skill->Uid(), level); });
	SetActive(GuideText, false);
	const auto *step = GetStep(*skill, level);
	if(!step || !EnhanceButton)
		return false;

	const bool isFree = IsTutorialFirstAction(), hasMaterials = SetEnhanceMaterials(*skill, level);
	SetActive(EnhanceButton, true);
	EnhanceButton->Invalidate(
	    Lang("lang.skill.skillenhance"), isFree ? std::nullopt : std::optional(step->ConsumeValue().Currencies()),
	    {this, [this](bool use) { OnClickEnhanceButton(use); }}, {this, [this] { OnClickDisabledEnhanceButton(); }});
	const bool hasCaughtUp = Helper::IsGeCharacterLevel(level);
	if(!hasMaterials || hasCaughtUp)
		EnhanceButton->DisableButton(hasMaterials ? "lang.toast.level.enhance.max" : "lang.toast.enhance.scroll.lack");
	return hasMaterials && !hasCaughtUp;
}

bool TrainingCampEnhancePage::SetEnhanceMaterials(const DBSkill &skill, uint32_t level)
{
	SetActive(Requirements, true);
	for(const auto &slot : Materials)
		SetActive(slot, false);
	bool isEnough = true;
	for(size_t i = 0; const Material &material : GetSkillMaterials(Helper::GetAttribute(&skill), level, level + 1)) {
		const uint64_t owned = uint64_t(std::max<int64_t>(_hold.Left(Currency_Uid, material.Uid), 0));
		const uint64_t required = IsTutorialFirstAction() ? 0 : material.Count;
		isEnough &= owned >= required;
		if(i < Materials.size())
			Materials[i++].If([&](ItemSlot &slot) {
				slot.Show();
				slot.SetRequirement(material.Uid, required, owned);
				slot.EnableDefaultTooltip = true;
			});
	}
	return isEnough;
}

// ---- Enhancing

void TrainingCampEnhancePage::OnClickEnhanceButton(bool use)
{
	if(!use || _hold.Steps() || _raising.IsUnderWay())
		return;
	Request(1);
	Celebrate();
	const uint64_t now = TavroTime::UtcNowULong();
	if(now - std::exchange(_lastClickTimestamp, now) <=
	   uint64_t(GameDataManager::GetConfigNumber("config.auto.enhance.toast.time", 2000)))
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.toast.enhance.continuous", 2, ToastPopupPosY);
}

void TrainingCampEnhancePage::OnClickDisabledEnhanceButton()
{
	if(_hold.Steps())
		return _hold.Release();
	// The button shows its own reason.
	EnhanceButton->OnButton();
}

void TrainingCampEnhancePage::OnRepeatButton()
{
	if(IsTutorialFirstAction())
		OnClickEnhanceButton(true);
	else if(!_raising.IsUnderWay())
		_hold.Repeat(EnhanceButton);
}

bool TrainingCampEnhancePage::QueueLevel()
{
	const auto skill = Chosen();
	const uint32_t level = skill ? skill->Level() + _hold.Steps() : 0;
	const auto *step = skill && !Helper::IsGeCharacterLevel(level) ? GetStep(*skill, level) : nullptr;
	if(!step || !_hold.Add(GetCost(*skill, level, *step)))
		return false;
	Celebrate();
	return SetEnhanceSection() && _hold.CanPay(GetCost(*skill, level + 1, *GetStep(*skill, level + 1)));
}

void TrainingCampEnhancePage::Celebrate()
{
	Play(EnhanceAnimator, "enhanceButton");
	SoundManager::Instance().PlaySound("Snd_UI_Skill_Reinforce");
}

void TrainingCampEnhancePage::Request(uint32_t levels)
{
	const auto skill = Chosen();
	if(!skill)
		return Invalidate();
	const auto ended = [this, id = skill->Dbid()](const auto &...) { OnSkillEnhance(id); };
	UserManager &user = *UserManager::Instance();
	if(const auto reply = _raising.Begin<Protocol::ResSkillEnhance>(ended, ended))
		user.SkillEnhance(user.CharacterId, skill->Dbid(), skill->Level() + levels, IsTutorialFirstAction(), *reply);
}

void TrainingCampEnhancePage::OnSkillEnhance(const std::string &skillId)
{
	Invalidate();
	const auto skill = CombatSettingManager::Instance().GetSkill(skillId);
	if(Helper::IsMaxLevel(skill.get())) {
		ShowResult(*skill, "lang.common.max.enhance").If([](auto &popup) { popup.SetGuideText(Lang("lang.toast.level.max")); });
		LogMaxLevel(*skill);
	}
	else if(const auto entry = GridView->GetSkillData(skillId); entry && GridView->AddSelection(skillId)) {
		GridView->JumpTo(entry->Index);
		SetEnhanceSection();
	}
}

} // namespace Tavro
