#include "AutoHuntingPopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Currency/CurrencyLabel.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Images/TavroImageLabel.h"
#include "Engine/UI/Toggle.h"
#include "Rules/Prices.h"

namespace Tavro {

DESCRIBE(AutoHuntingPopup, TavroPopup, SerialBossToggle, AutoHuntingIcon, ResetText, AutoHuntingButton, NoUseMessage,
         OnClickInfoButton, OnCloseButton)
DESCRIBE(AutoHuntingInfoPopup, TavroPopup, RowConsumeValue, RowMyUse, RowPartyUse, CurrencyBoxSample, InfoBoxSample, InfoText0,
         InfoText1, OnCloseButton)

/// Logs an error and returns null when hunting cannot be priced.
static Record<DBAdventure> GetAdventure()
{
	const Record<DBAdventure> adventure = UserManager::Instance()->CurrentAdventure;
	if(!adventure) {
		TavroLog::LogError("There is no adventure info.");
		return nullptr;
	}
	if(GameDataManager::GetDataList<GameData::AutoHuntingInfoSpec>().empty()) {
		TavroLog::LogError("Cannot get AutoHuntingInfoSpec list.");
		return nullptr;
	}
	return adventure;
}

static uint32_t GetUseCount(const DBAdventure &adventure)
{
	return uint32_t(std::max(adventure.AutoHuntingPersonalUseCount(), 0));
}

// ---- The offer

void AutoHuntingPopup::OnEnable()
{
	ResetTimeUpdate();
	InvokeRepeating(&AutoHuntingPopup::ResetTimeUpdate, .5f, .5f);
}

void AutoHuntingPopup::Init()
{
	SoundManager::Instance().PlaySound("Snd_UI_Popup_SpeedUp");
	SerialBossToggle.If([](Toggle &toggle) { toggle.SetIsOn(true); });
	SetSubTitleText(Lang("lang.autohunting.desc.reward", GameDataManager::GetConfigNumber("config.auto_hunting.reward.time", 0),
	                     GameDataManager::GetConfigNumber("config.auto_hunting.buff.duration", 0)));
	if(const auto *buff = TavroSkillHelper::GetSkillInfo(GameDataManager::GetConfigUid("config.autohunting.buff", 0)))
		SetIcon(AutoHuntingIcon, buff->IconName());
	UpdateCurrencyButton();
}

void AutoHuntingPopup::UpdateCurrencyButton()
{
	const Record<DBAdventure> adventure = GetAdventure();
	const auto *tier = adventure ? GetHuntingTier(GetUseCount(*adventure)) : nullptr;
	SetActive(AutoHuntingButton, tier);
	SetActive(NoUseMessage, adventure && !tier);
	if(tier && AutoHuntingButton)
		AutoHuntingButton->Invalidate(Lang("lang.autohunting.start"), tier->ConsumeValue().Currencies(),
		                              {this, [this](bool use) { OnStartButton(use); }},
		                              {this, [this] { OnDisabledStartButton(); }});
}

void AutoHuntingPopup::ResetTimeUpdate()
{
	const Record<DBAdventure> adventure = UserManager::Instance()->CurrentAdventure;
	const uint64_t left = adventure ? ElapsedMs(adventure->AutoHuntingResetTimestamp(), TavroTime::UtcNowULong()) / 1000 : 0;
	SetLang(ResetText, "lang.autohunting.reset",
	        left ? TavroString::Format("{0:d2}:{1:d2}:{2:d2}", left / 3600, left / 60 % 60, left % 60) : "$--:--:--");
	// The uses may count anew while the offer is open, or the table over it.
	const uint64_t reset = adventure ? adventure->AutoHuntingResetTimestamp() : 0, before = std::exchange(_resetTimestamp, reset);
	if(!before || reset == before)
		return;
	UpdateCurrencyButton();
	Fill(UIManager::Instance()->GetModalOpened<AutoHuntingInfoPopup>());
}

void AutoHuntingPopup::OnStartButton(bool use)
{
	if(!use || !CombatSceneRoot::Instance)
		return;
	CombatSceneRoot::Instance->AdventureAutoHuntingStart(SerialBossToggle && SerialBossToggle->IsOn());
	Close();
}

void AutoHuntingPopup::OnDisabledStartButton()
{
	Toast("lang.toast.autohunting.count.none");
}

void AutoHuntingPopup::OnClickInfoButton()
{
	PopUp<AutoHuntingInfoPopup>();
}

// ---- The table

void AutoHuntingInfoPopup::Invalidate()
{
	SetLang(InfoText0, "lang.autohunting.desc.reward.info");
	SetLang(InfoText1, "lang.autohunting.desc.count.info");
	_prices.Clear(CurrencyBoxSample);
	_uses.Clear(InfoBoxSample);
	const Record<DBAdventure> adventure = GetAdventure();
	if(!adventure)
		return;
	const auto addUses = [this](const Ref<Object> &row, uint32_t left, uint32_t all) {
		_uses.Add(InfoBoxSample, row).If([=](TavroImageLabel &box) {
			box.SetLabelText(TavroString::Format("{0}/{1}", left, all));
			box.Owner().Alpha = left ? 1 : .45f;
		});
	};
	for(const HuntingRow &row : GetHuntingRows(GetUseCount(*adventure), adventure->AutoHuntingPartyUseCountInfo())) {
		Fill(_prices.Add(CurrencyBoxSample, RowConsumeValue), "", row.Tier->ConsumeValue().Currencies());
		addUses(RowMyUse, row.Left, row.Max);
		addUses(RowPartyUse, row.PartyLeft, row.PartyMax);
	}
}

} // namespace Tavro
