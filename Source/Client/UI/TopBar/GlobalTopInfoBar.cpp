#include "GlobalTopInfoBar.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Rewards/RewardVfxPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "Engine/Time/Tween.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Rules/Growth.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroUtil.h"

#include <messages.h>

#include <cmath>

using namespace std::chrono_literals;

namespace Tavro {

DESCRIBE(GlobalTopInfoBar, Component, CharacterView, ExpTooltip, GemTooltip, EventBuffSection, PortraitSection, GoldRect,
         PortraitRect, RedGem, BlueGem, GoldSection, CoinSection, IronStoneSection, MythrilSection, SoulStoneSection, GemSection,
         EquipTicketSection, TicketSection, BindingStoneTicketSection, ScrollSection, ArenaTokenSection, GoldText, CoinText,
         IronStoneText, MythrilText, SoulStoneText, RedGemText, BlueGemText, EquipTicketText, TicketText, BindingStoneTicketText,
         ScrollText, ArenaTokenText, OnGoldTooltip, OnCoinTooltip, OnIronTooltip, OnMythrilTooltip, OnSoulStoneTooltip,
         OnRedGemTooltip, OnBlueGemTooltip, OnEquipTicketTooltip, OnTicketTooltip, OnBindingStoneTicketTooltip, OnScrollTooltip,
         OnArenaTokenTooltip, OnGemTooltip, OnClickGemChargeButton, OnClickGoldChargeButton, OnClickExpButton)

void GlobalTopInfoBar::OnCreate()
{
	if(!UserManager::IsLoaded())
		return;
	UserManager &user = *UserManager::Instance();
	user.OnCharacterUpdate.Add({this, [this](const auto &) { Invalidate(); }});
	user.OnResourceChanged.Add({this, [this](const auto &) { Invalidate(); }});
	user.OnItemUpdate.Add({this, [this](const auto &) { Invalidate(); }});
	user.OnPartyBuffChanged.Add({this, [this](const PartyBuff &buff) { ShowBuff(buff); }});
}

void GlobalTopInfoBar::OnPause(bool isPaused)
{
	if(!isPaused && UserManager::IsLoaded())
		ShowBuff(UserManager::Instance()->AutoHuntingBuff);
}

void GlobalTopInfoBar::ShowBuff(const PartyBuff &buff)
{
	EventBuffSection.If([&](Tavro::EventBuffSection &section) { section.Invalidate(buff); });
}

void GlobalTopInfoBar::Write(const Ref<TavroText> &label, int64_t amount)
{
	label.If([=, this](TavroText &text) {
		std::string written = TavroString::ConvertBigNumber(amount);
		if(written == text.Text())
			return;
		text.SetText(std::move(written));
		if(!_isSameCharacter)
			return;
		Tween::Cancel(text.Owner());
		text.Owner().Scale = {1.3f, 1.3f};
		Tween::Scale(text.Owner(), 1, .35f).SetEase(Ease::OutBack);
	});
}

void GlobalTopInfoBar::Invalidate()
{
	const UserManager &user = *UserManager::Instance();
	const auto character = user.CurrentCharacter();
	if(!user.User || !character)
		return;
	_isSameCharacter = _shownId == character->Dbid();
	_shownId = character->Dbid();
	Write(GoldText, character->Gold());
	Write(RedGemText, character->RedGem());
	Write(BlueGemText, character->BlueGem());
	Write(CoinText, character->AncientCoin());
	Write(MythrilText, character->Mithril());
	Write(SoulStoneText, character->SoulStone());
	const std::pair<const Ref<TavroText> &, const char *> items[] = {{IronStoneText, "item.stone.iron"},
	                                                                 {ScrollText, "item.scroll.normal"},
	                                                                 {TicketText, "item.ticket.ancient_book"},
	                                                                 {EquipTicketText, "item.ticket.ancient_equip"},
	                                                                 {BindingStoneTicketText, "item.ticket.binding_stone"},
	                                                                 {ArenaTokenText, "item.token.arena"}};
	for(const auto &[label, key] : items)
		Write(label, int64_t(user.GetItemCount(GameDataManager::GetUidByString(key))));

	const bool hasRedGems = character->RedGem() > 0;
	SetActive(RedGem, hasRedGems);
	SetActive(BlueGem, !hasRedGems);
	CharacterView.If([&](DbCharacterView &view) {
		if(view.Dbid == character->Dbid())
			view.Invalidate();
		else
			view.BindUnit(character->Dbid());
	});
	ShowBuff(user.AutoHuntingBuff);
	SetupCurrencies();
}

void GlobalTopInfoBar::SetCurrency(GnbCurrencyType type)
{
	_currencyType = type;
	SetupCurrencies();
}

void GlobalTopInfoBar::ResetCurrency(GnbCurrencyType type)
{
	if(type == GnbCurrencyType::Normal || type == _currencyType)
		SetCurrency(GnbCurrencyType::Normal);
}

void GlobalTopInfoBar::SetupCurrencies()
{
	using Section = Ref<Object> GlobalTopInfoBar::*;
	using enum GnbCurrencyType;
	using Bar = GlobalTopInfoBar;
	static constexpr Section all[] = {&Bar::GoldSection,        &Bar::CoinSection,      &Bar::IronStoneSection,
	                                  &Bar::MythrilSection,     &Bar::SoulStoneSection, &Bar::GemSection,
	                                  &Bar::EquipTicketSection, &Bar::TicketSection,    &Bar::BindingStoneTicketSection,
	                                  &Bar::ScrollSection,      &Bar::ArenaTokenSection};
	static const std::map<GnbCurrencyType, std::vector<Section>> sets = {
	    {ShopBlackMarket, {&Bar::MythrilSection, &Bar::GemSection, &Bar::SoulStoneSection}},
	    {ShopAncient, {&Bar::CoinSection, &Bar::GemSection}},
	    {ShopDimension, {&Bar::MythrilSection, &Bar::SoulStoneSection}},
	    {ShopArena, {&Bar::ArenaTokenSection}},
	    {BlackSmith, {&Bar::EquipTicketSection, &Bar::GemSection}},
	    {Refinery, {&Bar::GoldSection, &Bar::IronStoneSection, &Bar::MythrilSection}},
	    {AncientTower, {&Bar::TicketSection, &Bar::GemSection}},
	    {SkillLab, {&Bar::GoldSection, &Bar::ScrollSection}},
	    {SkillLabReset, {&Bar::ScrollSection, &Bar::GemSection}},
	    {HallOfBinding, {&Bar::GemSection, &Bar::BindingStoneTicketSection}},
	    {HallOfBindingBox, {&Bar::GoldSection}},
	};
	static const std::vector<Section> normal = {&Bar::GoldSection, &Bar::GemSection};
	const auto set = sets.find(_currencyType);
	const std::vector<Section> &shown = set == sets.end() ? normal : set->second;
	for(const Section section : all)
		SetActive(this->*section, std::ranges::find(shown, section) != shown.end());
}

void GlobalTopInfoBar::PushPortrait()
{
	if(_pushCount++ == 0)
		SetActive(PortraitSection, false);
}

void GlobalTopInfoBar::PopPortrait()
{
	if(_pushCount > 0 && --_pushCount == 0)
		SetActive(PortraitSection, true);
}

void GlobalTopInfoBar::ShowRewardVfx(const std::vector<RewardVfxInfo> &infos)
{
	if(infos.empty() || TavroSceneManager::Instance().CurrentSceneType != SceneType::Combat)
		return;
	UIManager::Instance()->OpenPopup<RewardVfxPopup>(UILayer::TopModalLayer, SceneType::Combat).If([&](RewardVfxPopup &popup) {
		popup.Init();
		for(const RewardVfxInfo &info : infos)
			popup.AddRewardVfxInfo(info, GetRewardVfxTarget(info));
		popup.Invalidate();
	});
}

Ref<Object> GlobalTopInfoBar::GetRewardVfxTarget(const RewardVfxInfo &info) const
{
	if(!info.StartAnchor)
		return {};
	switch(info.RewardType) {
	case SlotDataType::Gold:
		return GoldRect;
	case SlotDataType::Item:
	case SlotDataType::Exp:
		return PortraitRect;
	default:
		return {};
	}
}

void GlobalTopInfoBar::Explain(SlotDataType currency, int64_t (DBCharacter::*amount)() const) const
{
	if(const auto character = UserManager::Instance()->CurrentCharacter())
		ItemTooltip::Open({currency, 0, (*character.*amount)()});
}

void GlobalTopInfoBar::ExplainItem(const char *key) const
{
	const uint64_t uid = GameDataManager::GetUidByString(key);
	ItemTooltip::Open({SlotDataType::Item, uid, int64_t(UserManager::Instance()->GetItemCount(uid))});
}

void GlobalTopInfoBar::OnGoldTooltip()
{
	Explain(SlotDataType::Gold, &DBCharacter::Gold);
}
void GlobalTopInfoBar::OnCoinTooltip()
{
	Explain(SlotDataType::AncientCoin, &DBCharacter::AncientCoin);
}
void GlobalTopInfoBar::OnMythrilTooltip()
{
	Explain(SlotDataType::Mythril, &DBCharacter::Mithril);
}
void GlobalTopInfoBar::OnSoulStoneTooltip()
{
	Explain(SlotDataType::SoulStone, &DBCharacter::SoulStone);
}
void GlobalTopInfoBar::OnRedGemTooltip()
{
	Explain(SlotDataType::RedGem, &DBCharacter::RedGem);
}
void GlobalTopInfoBar::OnBlueGemTooltip()
{
	Explain(SlotDataType::BlueGem, &DBCharacter::BlueGem);
}

void GlobalTopInfoBar::OnGemTooltip()
{
	GemTooltip.If([](TooltipGem &tooltip) { tooltip.Toggle(); });
}

void GlobalTopInfoBar::OnClickGemChargeButton()
{
	if(AppVersionInfo::GetMode() == ServerMode::Xarn)
		return;
	WritePlatformLog(LogChannel::Warning, "OnClickGemChargeButton");
	UIManager::Instance()->OpenGemShop();
}

void GlobalTopInfoBar::OnClickGoldChargeButton()
{
	WritePlatformLog(LogChannel::Warning, "OnClickGoldChargeButton");
}

void GlobalTopInfoBar::OnClickExpButton()
{
	WritePlatformLog(LogChannel::Warning, "OnClickExpButton");
	if(!ExpTooltip)
		return;
	const UserManager &user = *UserManager::Instance();
	std::string message;
	int64_t remaining = 0;
	if(const auto character = user.CurrentCharacter()) {
		if(user.IsMaxLevelCharacter()) {
			ExpTooltip->Invalidate(TextDataManager::GetFormattedText("lang.expbar.level", character->Level()));
			return ExpTooltip->Show();
		}
		const int64_t start = GetExpBefore(uint32_t(character->Level())), end = GetExpBefore(uint32_t(character->Level() + 1));
		if(end) {
			remaining = std::max<int64_t>(end - character->Exp(), 0);
			const auto number = [](int64_t value) { return TavroUtil::GetNumberText(value, true, false, 0); };
			message = TextDataManager::GetFormattedText("lang.expbar.level", character->Level()) + ". Exp " +
			          number(character->Exp() - start) + " / " + number(end - start) + "\n";
		}
	}
	const auto *stage = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(user.AdventureStageUid);
	const auto *drop = stage ? GameDataManager::GetData<GameData::RewardDropInfoSpec>(stage->RewardUid()) : nullptr;
	if(!drop || !drop->RewardExp())
		return;
	// A stage takes about fifteen seconds.
	const std::chrono::minutes time(std::llrint(float(remaining) / float(drop->RewardExp()) * .25f));
	std::string span;
	if(time >= 24h)
		span = TextDataManager::GetFormattedText("lang.common.day", time / 24h) + " ";
	span += TextDataManager::GetFormattedText("lang.common.hour", time % 24h / 1h) + " " +
	        TextDataManager::GetFormattedText("lang.common.minute", time % 1h / 1min);
	ExpTooltip->Invalidate(message + TextDataManager::GetFormattedText("lang.expbar.leveluptime", span));
	ExpTooltip->Show();
}

} // namespace Tavro
