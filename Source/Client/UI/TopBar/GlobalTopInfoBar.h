#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Character/DbCharacterView.h"
#include "Client/UI/Rewards/RewardVfxInfo.h"
#include "Client/UI/Tooltip/TooltipSmall.h"
#include "Client/UI/TopBar/EventBuffSection.h"

namespace Tavro {

/// Which currencies the top bar shows.
NAMED_ENUM(GnbCurrencyType, Normal = 0, ShopNormal = 1, ShopBlackMarket = 2, ShopAncient = 3, ShopDimension = 4, ShopArena = 5,
           BlackSmith = 6, Refinery = 7, AncientTower = 8, SkillLab = 9, SkillLabReset = 10, HallOfBinding = 11,
           HallOfBindingBox = 12)

/// The bar at the top of the fight and the lobby: the player's portrait, his experience, and the currencies that the current
/// screen deals with.
class GlobalTopInfoBar : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnPause(bool isPaused) override;

	void Invalidate();
	void SetCurrency(GnbCurrencyType type);
	/// Restores the default currencies, unless another screen has changed them since.
	void ResetCurrency(GnbCurrencyType type);
	void SetupCurrencies();
	/// Hides the portrait until every push has been popped.
	void PushPortrait();
	void PopPortrait();

	/// Lets rewards fly from the fight to their counters in this bar. Does nothing outside the combat scene.
	void ShowRewardVfx(const std::vector<RewardVfxInfo> &infos);
	/// Absent for a reward that has no counter here.
	Ref<Object> GetRewardVfxTarget(const RewardVfxInfo &info) const;

	// These explain the currencies.
	void OnGoldTooltip();
	void OnCoinTooltip();
	void OnIronTooltip() { ExplainItem("item.stone.iron"); }
	void OnMythrilTooltip();
	void OnSoulStoneTooltip();
	void OnRedGemTooltip();
	void OnBlueGemTooltip();
	void OnEquipTicketTooltip() { ExplainItem("item.ticket.ancient_equip"); }
	void OnTicketTooltip() { ExplainItem("item.ticket.ancient_book"); }
	void OnBindingStoneTicketTooltip() { ExplainItem("item.ticket.binding_stone"); }
	void OnScrollTooltip() { ExplainItem("item.scroll.normal"); }
	void OnArenaTokenTooltip() { ExplainItem("item.token.arena"); }
	/// Both kinds of gems at once.
	void OnGemTooltip();
	void OnClickGemChargeButton();
	/// Gold is not for sale: it only logs the press.
	void OnClickGoldChargeButton();
	/// Estimates how long the next level takes at the party's current stage.
	void OnClickExpButton();

	Ref<DbCharacterView> CharacterView;
	Ref<TooltipSmall> ExpTooltip;
	Ref<TooltipGem> GemTooltip;
	Ref<Tavro::EventBuffSection> EventBuffSection;
	/// Rewards fly to the last two.
	Ref<Object> PortraitSection, GoldRect, PortraitRect;
	/// Only one of them is shown: the red gems, if the player has any.
	Ref<Object> RedGem, BlueGem;

	// The currencies, each with its amount.
	Ref<Object> GoldSection, CoinSection, IronStoneSection, MythrilSection, SoulStoneSection, GemSection, EquipTicketSection,
	    TicketSection, BindingStoneTicketSection, ScrollSection, ArenaTokenSection;
	Ref<TavroText> GoldText, CoinText, IronStoneText, MythrilText, SoulStoneText, RedGemText, BlueGemText, EquipTicketText,
	    TicketText, BindingStoneTicketText, ScrollText, ArenaTokenText;

private:
	void Explain(SlotDataType currency, int64_t (DBCharacter::*amount)() const) const;
	void ExplainItem(const char *key) const;
	void Write(const Ref<TavroText> &label, int64_t amount);
	void ShowBuff(const PartyBuff &buff);

	GnbCurrencyType _currencyType = GnbCurrencyType::Normal;
	int _pushCount = 0;
	/// The character whose amounts are shown: switching to another one does not flash them.
	std::string _shownId;
	bool _isSameCharacter = false;
};

} // namespace Tavro
