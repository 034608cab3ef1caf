#include "SkillSlotMasteryElem.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/UI/ReorderableList.h"
#include "Engine/UI/Slider.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SkillSlotMasteryElem, Component, SkillSlotDesc0, SkillSlotDesc1, SlotMasterySliderLabel, LevelDownText, GradeTag,
         SlotMasterySlider, SliderImage, SkillSlotGaugeEffect, EnhanceButton, OnClickEnhanceRepeatButton, OnClickEnhanceRepeatEnd)

void SkillSlotMasteryElem::OnEnable()
{
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), [this](const auto &) { FollowLevel(); }});
	FollowLevel();
	PlaySkillSlotGaugeEffect(_isMax ? GaugeEffect::Max : GaugeEffect::None);
}

/// The party goes on gaining levels, which raise the maximum and the price. The row stays, and a press on it goes on.
void SkillSlotMasteryElem::FollowLevel()
{
	const auto own = CombatSettingManager::Instance().MyPartyMemberInfo();
	const auto slot = own ? own->GetSkillSlot(_skillSlotDbid) : nullptr;
	if(!slot || _practice.IsUnderWay())
		return;
	const bool wasMax = _isMax;
	ShowSlot(slot);
	if(wasMax && !_isMax)
		PlaySkillSlotGaugeEffect(GaugeEffect::None);
}

void SkillSlotMasteryElem::ShowSlot(const Record<DBSkillSlot> &slot)
{
	if(const auto loadout =
	       CombatSettingManager::Instance().GetCombatSetting(_combatSettingType, UserManager::Instance()->CharacterId))
		loadout->SetSkillSlot(loadout->GetSkillSlotIndex(slot->Dbid()), slot);
	// Pass a copy: `Invalidate` starts by clearing `_skill`.
	Invalidate(slot, Record<DBSkill>(_skill), _combatSettingType);
	SetSlotMasteryMode(_masteryMode);
}

float SkillSlotMasteryElem::ShareOf(const DBSkillSlot &skillSlot)
{
	return skillSlot.MaxMastery() ? float(skillSlot.Mastery()) / float(skillSlot.MaxMastery()) : 0;
}

void SkillSlotMasteryElem::Invalidate(const Record<DBSkillSlot> &skillSlot, const Record<DBSkill> &skill, CombatSettingType type)
{
	Clear();
	if(!skillSlot)
		return;
	using Helper = TavroSkillHelper;
	const DBSkillSlot *slot = skillSlot.get();
	_combatSettingType = type;
	_skillSlotDbid = slot->Dbid();
	_skill = skill;
	_isMax = slot->Mastery() >= slot->MaxMastery();

	const bool isLimited = Helper::IsSkillSlotLevelLimit(slot, skill.get());
	SetLevelDownText(Helper::GetSkillSlotLevelDownText(slot, skill.get()));
	SetText(SkillSlotDesc0, Helper::GetSkillSlotSkillFigureText(slot, skill.get()));
	SetText(SkillSlotDesc1, isLimited ? Helper::GetSkillSlotSkillPenaltyText(slot, skill.get()) : "");
	GradeTag.If([=](Tavro::GradeTag &tag) { tag.InvalidateMastery(slot->Grade()); });
	SetColor(SliderImage, TextDataManager::GetMasteryGradeColor(slot->Grade()));
	SlotMasterySlider.If([=](Slider &gauge) { gauge.SetValue(ShareOf(*slot)); });
	SetText(SlotMasterySliderLabel, !slot->MaxMastery() ? ""
	                                : _isMax            ? Lang("lang.common.max")
	                                                    : TavroString::Format("{0} / {1}", slot->Mastery(), slot->MaxMastery()));

	const auto own = CombatSettingManager::Instance().GetMyCombatSetting();
	if(const auto shortCut = own && EnhanceButton ? EnhanceButton->Owner().Get<TavroShortCut>() : nullptr) {
		shortCut->ShortcutTag = "skill_mastery_0" + std::to_string(own->GetSkillSlotIndex(_skillSlotDbid) + 1);
		if(shortCut->IsActiveAndEnabled())
			shortCut->Refresh();
	}
}

void SkillSlotMasteryElem::Clear()
{
	_skillSlotDbid.clear();
	_skill = nullptr;
	SetLevelDownText("");
	SetText(SkillSlotDesc0, "");
	SetText(SkillSlotDesc1, "");
	GradeTag.If([](Tavro::GradeTag &tag) { tag.InvalidateMastery(0); });
}

void SkillSlotMasteryElem::SetLevelDownText(const std::string &text)
{
	SetActive(LevelDownText, !text.empty());
	SetText(LevelDownText, text);
}

const char *SkillSlotMasteryElem::MaxReason()
{
	return UserManager::Instance()->IsMaxLevelCharacter() ? "lang.toast.mastery.max.levelmax" : "lang.toast.mastery.max";
}

void SkillSlotMasteryElem::SetSlotMasteryMode(int mode)
{
	_masteryMode = mode;
	const auto *cost = GameDataManager::GetData<SkillMasteryCostSpec>(
	    UidOf("skill_mastery_cost.level.", UserManager::Instance()->CurrentCharacterLevel()));
	SetActive(EnhanceButton, mode > 0 && cost);
	if(mode <= 0 || !cost || !EnhanceButton)
		return;
	Currency price;
	price.SetType(mode == 1 ? Currency_Mithril : Currency_Gold);
	price.SetValue(mode == 1 ? cost->MithrilCount() : cost->GoldCount());
	EnhanceButton->InvalidateCurrency("", price, {this, [this](bool use) { OnClickEnhanceButton(use); }});
	EnhanceButton->SetDelayGap(float(GameDataManager::GetConfigNumber("config.auto.mastery.toast.time", 1000)) * .001f);
	if(_isMax)
		EnhanceButton->DisableButton(MaxReason());
}

void SkillSlotMasteryElem::OnClickEnhanceButton(bool use)
{
	if(use)
		RequestSkillEnhanceSlot();
}

void SkillSlotMasteryElem::OnClickEnhanceRepeatButton()
{
	SetHolding(true);
	RequestSkillEnhanceSlot();
}

void SkillSlotMasteryElem::SetHolding(bool holding)
{
	if(std::exchange(_isHolding, holding) == holding)
		return;
	// The wait indicator or a drag would end the long press.
	if(UIManager::IsLoaded())
		UIManager::Instance()->BlockWaitIndicator = holding;
	Owner().Above<ReorderableList>().If([=](ReorderableList &list) { list.IsDraggable = !holding; });
}

void SkillSlotMasteryElem::RequestSkillEnhanceSlot()
{
	if(_isMax)
		return Toast(MaxReason());
	if(_skillSlotDbid.empty())
		return;
	auto request = OwnRequest<Protocol::ReqSkillEnhanceSlot>();
	request.SetSkillSlotId(_skillSlotDbid);
	request.SetUseGold(_masteryMode == 2);
	_practice.Send(request, [this](const auto &res) { ShowSkillEnhanceSlotResult(res); }, {}, {.WithoutBlock = true});
}

void SkillSlotMasteryElem::ShowSkillEnhanceSlotResult(const Protocol::ResSkillEnhanceSlot &res)
{
	if(!res.HasSkillSlot())
		return;
	ShowSlot(std::make_shared<DBSkillSlot>(res.SkillSlot()));
	PlaySkillSlotGaugeEffect(GetSkillMasteryQuality(res.Quality()));
}

SkillSlotMasteryElem::GaugeEffect SkillSlotMasteryElem::GetSkillMasteryQuality(uint64_t qualityUid)
{
	static constexpr std::pair<const char *, GaugeEffect> words[] = {
	    {"fail", GaugeEffect::Fail}, {"great", GaugeEffect::Great}, {"excellent", GaugeEffect::Excellent}};
	for(const auto &[word, effect] : words)
		if(GameDataManager::GetStringByUid(qualityUid).find(word) != std::string::npos)
			return effect;
	return GaugeEffect::None;
}

void SkillSlotMasteryElem::PlaySkillSlotGaugeEffect(GaugeEffect effect)
{
	static constexpr const char *names[] = {"default", "Fail", "Excellent", "Great", "Max"};
	if(!SkillSlotGaugeEffect)
		return;
	const std::string name = names[size_t(effect)];
	SkillSlotGaugeEffect->Play("ani_SkillSlotGauge_" + name);
	if(effect == GaugeEffect::None)
		return;
	if(effect != GaugeEffect::Max) {
		SoundManager::Instance().PlaySound("Snd_UI_Skill_Upgrade_" + name);
		if(_isMax)
			SkillSlotGaugeEffect->Queue("ani_SkillSlotGauge_Max");
	}
	if(_isMax)
		SkillSlotGaugeEffect->Queue("ani_SkillSlotGauge_Max_loop");
}

} // namespace Tavro
