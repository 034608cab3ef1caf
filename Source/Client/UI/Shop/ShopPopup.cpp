#include "ShopPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyLabel.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Shop/ShopItemPopup.h"
#include "Client/UI/Shop/ShopResetPopup.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Engine/UI/CanvasGroup.h"
#include "Rules/Shops.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(ShopItem, Component, RecommendTag, DiscountTag, RemainTag, SoldOutTag, DiscountCaption, RemainCount, PriceTag,
         RewardSlot, OnClick)
DESCRIBE(ShopPopup, TavroPopup, ResetTime, RefreshButton, Tabs, NormalMarket, BlackMarket, AncientMarket, DimensionMarket,
         ArenaMarket, Prefab, OnTabNormal, OnBlackMarket, OnTabAncient, OnTabDimension, OnTabArena, OnReset, OnInfoButton,
         OnLevelInfo, OnClose)

void ShopItem::Invalidate(const DBShopItem &shopItem, Callback<> callback)
{
	_shopItem = shopItem;
	_callback = std::move(callback);
	const auto *spec = GameDataManager::GetData<ShopInfoSpec>(shopItem.Uid());
	const auto *reward = spec ? GameDataManager::GetData<RewardItemInfoSpec>(spec->RewardItemUid()) : nullptr;
	const uint32_t left = GetLeft(shopItem);
	SetActive(RecommendTag, spec && spec->IsRecommend());
	SetActive(DiscountTag, spec && spec->DiscountRate());
	SetActive(RemainTag, left);
	SetActive(SoldOutTag, !left);
	SetActive(PriceTag, spec);
	SetActive(RewardSlot, reward);
	SetText(RemainCount, std::to_string(left));
	if(!spec)
		return TavroLog::LogError("Fail to get ShopInfoSpec for uid {0}", shopItem.Uid());
	SetText(DiscountCaption, TavroString::Format("{0}%", spec->DiscountRate()));
	Fill(PriceTag, "", spec->ConsumeValue().Currencies());
	if(!reward)
		return TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", spec->RewardItemUid());
	RewardSlot.If([=, this](Tavro::RewardSlot &slot) {
		slot.SetCallback({this, [this] { OnClick(); }});
		slot.Invalidate(reward, false, false, true);
	});
}

void ShopItem::OnClick()
{
	// The shop may be restocked while the question is open.
	if(GetLeft(_shopItem))
		PopUp<ShopItemPopup>(_shopItem, _callback);
	else
		Toast("lang.shop.desc.buy.already");
}

namespace {

struct ShopKind {
	GnbCurrencyType Currency;
	Ref<Object> ShopPopup::*Front;
	const char *Title, *Restock, *Help;
	bool CanBeRefreshed;
};

/// In the order of their types, and of their tabs.
constexpr ShopKind Kinds[] = {
    {GnbCurrencyType::ShopNormal, &ShopPopup::NormalMarket, "lang.territory.shop.level", "lang.shop.desc.restock",
     "lang.shop.shopmarket.desc.info", true},
    {GnbCurrencyType::ShopBlackMarket, &ShopPopup::BlackMarket, "lang.shop.shopblackmarket.level",
     "lang.shop.shopblackmarket.restock", "lang.shop.shopblackmarket.desc.info", true},
    {GnbCurrencyType::ShopAncient, &ShopPopup::AncientMarket, "lang.shop.shopancientmarket.level",
     "lang.shop.shopancientmarket.restock", "lang.shop.shopancientmarket.desc.info", true},
    {GnbCurrencyType::ShopDimension, &ShopPopup::DimensionMarket, "lang.territory.dimensionmarket.level",
     "lang.shop.desc.restock", "lang.shop.shopdimensionmarket.desc.info", false},
    {GnbCurrencyType::ShopArena, &ShopPopup::ArenaMarket, "lang.arena.shop", "lang.shop.desc.restock",
     "lang.arena.desc.shop.info", false},
};

int PlaceOf(ShopType type)
{
	return type >= Shop_Market && type <= Shop_ArenaMarket ? type - Shop_Market : 0;
}

} // namespace

void ShopPopup::OnCreate()
{
	TavroPopup::OnCreate();
	SoundManager::Instance().PlaySound("Snd_UI_Enter_Shop");
}

void ShopPopup::OnStart()
{
	if(_type == Shop_None)
		Select(Shop_Market);
}

void ShopPopup::OnEnable()
{
	_around.HideNavigation().HidePortrait().ShowCurrency(Kinds[PlaceOf(_type)].Currency);
	if(_shopInfo)
		ShowShelf();
	InvokeRepeating(&ShopPopup::WatchTime, 1, 1);
}

void ShopPopup::OnDisable()
{
	_around.Restore();
	CancelInvoke(&ShopPopup::WatchTime);
}

void ShopPopup::Select(ShopType type)
{
	Tabs.If([=](TavroToggleGroup &tabs) { tabs.SetSelectedIndex(PlaceOf(type)); });
	ShowTab(true, type);
}

uint32_t ShopPopup::ShopLevel()
{
	const Record<DBCharacter> character = UserManager::Instance()->CurrentCharacter();
	return character ? GetShopLevel(character->Level()) : 0;
}

void ShopPopup::ShowTab(bool on, ShopType type)
{
	if(!on || std::exchange(_type, type) == type)
		return;
	const ShopKind &shown = Kinds[PlaceOf(type)];
	_around.ShowCurrency(shown.Currency);
	SetTitleText(Lang(shown.Title, ShopLevel()));
	SetActive(RefreshButton, shown.CanBeRefreshed);
	for(const ShopKind &kind : Kinds)
		SetActive(this->*kind.Front, &kind == &shown);
	_listRoutine.Stop();
	_list.Clear(Prefab);
	SetText(ResetTime, "");
	Invalidate();
}

void ShopPopup::Invalidate()
{
	auto request = OwnRequest<Protocol::ReqShopItemList>();
	// Each answer holds all shops: one that is under way serves a new tab as well.
	_request.Send(
	    request, [this](const Protocol::ResShopItemList &answer) { OnResponse(answer); }, [this] { _isUpToDate = false; });
}

void ShopPopup::OnResponse(const Protocol::ResShopItemList &answer)
{
	RedDotManager::Instance()->OnShopCheck(answer);
	_isUpToDate = true;
	_shopInfo = std::make_shared<DBShopInfo>(answer.ShopInfo());
	_shopItems.assign(answer.ShopItems().begin(), answer.ShopItems().end());
	std::ranges::stable_sort(_shopItems, {}, [](const DBShopItem &item) { return item.Slot(); });
	ShowShelf();
}

void ShopPopup::ShowShelf()
{
	WatchTime();
	_listRoutine.Stop();
	std::vector<DBShopItem> goods = _shopItems;
	std::erase_if(goods, [this](const DBShopItem &item) { return !IsSoldIn(item, _type); });
	// After a purchase the same goods are there, and the shelf stays as the player has scrolled it.
	const auto isOf = [](const Ref<ShopItem> &cell, const DBShopItem &item) { return cell->Item().Uid() == item.Uid(); };
	if(!std::ranges::equal(_list, goods, isOf))
		_list.Clear(Prefab);
	// Taps until the shelf is filled choose nothing on it.
	Prefab.If([](ShopItem &item) { item.Owner().Parent().If(CanvasGroup::AwaitSight); });
	if(Owner().IsActive())
		_listRoutine = StartRoutine(ListItem(std::move(goods)));
}

void ShopPopup::WatchTime()
{
	if(!_shopInfo)
		return;
	const uint64_t restock = GetResetInfo(*_shopInfo, _type).ResetTimestamp();
	// A second later, since the server's clock may differ a little.
	if(restock && restock + 1'000 < TavroTime::UtcNowULong() && std::exchange(_restock, restock) != restock) {
		// An open offer to restock has the price of the day before.
		UIManager::Instance()->GetModalOpened<ShopResetPopup>().If([](ShopResetPopup &popup) { popup.Close(); });
		return Invalidate();
	}
	SetText(ResetTime, restock ? Lang(Kinds[PlaceOf(_type)].Restock, TextDataManager::SimpleLeftTime(restock))
	                           : Lang("lang.shop.desc.restock.time.unknown"));
}

Routine ShopPopup::ListItem(std::vector<DBShopItem> goods)
{
	const Callback<> onItemUpdated{this, [this] { Invalidate(); }};
	co_await NextFrame();
	for(size_t place = 0; place < goods.size(); ++place) {
		const bool isThere = place < _list.size();
		if(const Ref<ShopItem> cell = isThere ? _list[place] : _list.Add(Prefab))
			cell->Invalidate(goods[place], onItemUpdated);
		else
			TavroLog::LogError("Fail to instantiate ShopItem");
		if(!isThere)
			co_await Seconds(.033f);
	}
	if(std::exchange(_firstOpen, false))
		SoundManager::Instance().PlayVoice("Voice_Shop", 1, 3, true);
}

void ShopPopup::OnReset()
{
	// The list of goods was refused, so it is asked for again. The shop may have been restocked since the last answer, which
	// makes the next time dearer.
	if(!_isUpToDate)
		return Invalidate();
	PopUp<ShopResetPopup>(_type, _shopInfo.get(), Callback<>(this, [this] { Invalidate(); }));
}

void ShopPopup::OnInfoButton()
{
	ShowHelp(Kinds[PlaceOf(_type)].Help);
}

void ShopPopup::OnLevelInfo()
{
	Toast("lang.toast.shop.level.info");
}

} // namespace Tavro
