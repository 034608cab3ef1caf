#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

namespace Protocol {
class ResShopItemList;
}
class CurrencyLabel;
class RewardSlot;
class TavroToggleGroup;

/// One thing on a shelf, with its price and how many are left.
class ShopItem : public Component {
public:
	void Describe(Description &d) override;

	/// `callback` runs after a purchase.
	void Invalidate(const DBShopItem &shopItem, Callback<> callback);
	void OnClick();
	const DBShopItem &Item() const { return _shopItem; }

	Ref<Object> RecommendTag, DiscountTag, RemainTag, SoldOutTag;
	Ref<TavroText> DiscountCaption, RemainCount;
	Ref<CurrencyLabel> PriceTag;
	Ref<Tavro::RewardSlot> RewardSlot;

private:
	DBShopItem _shopItem;
	Callback<> _callback;
};

/// The five shops that take in-game currencies, one at a time. What they offer is the server's choice: it is asked whenever
/// anything may have changed.
class ShopPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnStart() override;
	void OnEnable() override;
	void OnDisable() override;

	/// Shows this shop. Without a call the popup opens on the market.
	void Select(GameData::ShopType type);
	void OnTabNormal(bool on) { ShowTab(on, GameData::Shop_Market); }
	void OnBlackMarket(bool on) { ShowTab(on, GameData::Shop_BlackMarket); }
	void OnTabAncient(bool on) { ShowTab(on, GameData::Shop_AncientCoinMarket); }
	void OnTabDimension(bool on) { ShowTab(on, GameData::Shop_DimensionMarket); }
	void OnTabArena(bool on) { ShowTab(on, GameData::Shop_ArenaMarket); }
	void Invalidate() override;
	void OnReset();
	void OnInfoButton();
	void OnLevelInfo();
	void OnClose() { Close(); }
	static uint32_t ShopLevel();

	Ref<TavroText> ResetTime;
	Ref<Object> RefreshButton;
	Ref<TavroToggleGroup> Tabs;
	/// The front of each shop. They share one shelf.
	Ref<Object> NormalMarket, BlackMarket, AncientMarket, DimensionMarket, ArenaMarket;
	Ref<ShopItem> Prefab;

private:
	void ShowTab(bool on, GameData::ShopType type);
	void OnResponse(const Protocol::ResShopItemList &answer);
	void ShowShelf();
	/// Shows how long the goods are for sale, and asks for the new ones when that time is over.
	void WatchTime();
	Routine ListItem(std::vector<DBShopItem> goods);

	GameData::ShopType _type = GameData::Shop_None;
	/// The state of all shops from the server's last answer.
	Record<DBShopInfo> _shopInfo;
	/// False until there is a list of goods, and after a refused one.
	bool _isUpToDate = false;
	std::vector<DBShopItem> _shopItems;
	/// The last restock whose goods were asked for.
	uint64_t _restock = 0;
	bool _firstOpen = true;
	Rows<ShopItem> _list;
	RoutineHandle _listRoutine;
	Errand _request;
	Surroundings _around;
};

} // namespace Tavro
