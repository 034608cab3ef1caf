#include "MonthlyShopSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/RedDot/RedDotWidget.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Shops.h"

namespace Tavro {

using GameData::ShopSubscriptionInfoSpec;

DESCRIBE(MonthlyRewardSlot, Component, Icon, Caption)
DESCRIBE(MonthlyGoodsItem, Component, Title, Desc, RemainTime, Price, OnceReward, DailyReward, PurchaseButton, CompleteButton,
         Npc, Npc2, RedDot, OnPurchase)
DESCRIBE(MonthlyShopSection, Component, Content, NoItemAlert, Prefab)

void MonthlyRewardSlot::Invalidate(uint64_t rewardUid, Key caption)
{
	const auto *reward = GameDataManager::GetData<GameData::RewardItemInfoSpec>(rewardUid);
	Owner().SetActive(reward);
	if(reward) {
		Fill(Icon, reward);
		SetLang(Caption, caption, reward->RewardValue());
	}
	else if(rewardUid)
		TavroLog::LogError("Fail to get RewardInfoSpec for uid {0}", rewardUid);
}

void MonthlyGoodsItem::OnCreate()
{
	// A new day leaves one day less while the shop is open.
	UserManager::Instance()->OnPackageShopInfoUpdate.Add({this, [this] {
		                                                      if(_spec)
			                                                      Invalidate(*_spec);
	                                                      }});
}

void MonthlyGoodsItem::Invalidate(const ShopSubscriptionInfoSpec &spec)
{
	_spec = &spec;
	SetText(Title, spec.Name());
	SetLang(Desc, "lang.shop.desc.monthly.redgem");
	Tavro::SetEnabled(Npc, false);
	SetSprite(Npc2, TavroSpriteAtlasType::ShopNpc, spec.BannerName());
	const auto first = [](const auto &uids) { return uids.empty() ? 0 : uids[0]; };
	if(OnceReward)
		OnceReward->InvalidateOnce(first(spec.RewardItemUids()));
	if(DailyReward)
		DailyReward->InvalidateDaily(first(spec.DailyRewardItemUids()));

	const auto &record = UserManager::Instance()->SubscriptionInfo;
	const DBPackageSubscriptionInfo &running = record ? *record : DBPackageSubscriptionInfo::default_instance();
	const std::optional<int64_t> days = GetDaysLeft(running, spec.Uid());
	_remainOverOneMonth = !CanSubscribe(spec, running);
	SetText(RemainTime, days >= 1 ? Lang("lang.instance.dungeon.left.time.day", *days) : Lang("lang.shop.buy.not_yet"));
	if(RedDot)
		RedDot->ShowRedDot(days && !_remainOverOneMonth);

	const auto price = PurchaseFlow::PriceText(spec);
	SetActive(PurchaseButton, bool(price));
	SetActive(CompleteButton, bool(price));
	// While it runs, the button turns transparent and the red price stands on the receipt behind it.
	if(PurchaseButton)
		SetColor(PurchaseButton->Get<Image>(), _remainOverOneMonth ? Color{255, 255, 255, 0} : Color());
	Price.If([this](Label &label) { label.Style = _remainOverOneMonth ? "body" : "button"; });
	if(price)
		SetText(Price, _remainOverOneMonth ? "<color=#ff0000>" + *price + "</color>" : *price);
}

void MonthlyGoodsItem::OnPurchase()
{
	if(_remainOverOneMonth)
		return Toast("lang.error.desc.already.accumulate.purchase");
	const auto buy = [this](bool isAgreed) {
		if(isAgreed)
			PurchaseFlow::Start(*_spec, {Keep(this), [this](const Protocol::ResPackageBuy &) { OnBought(); }});
	};
	if(_spec)
		PopUp<PurchaseConfirmPopup>(*_spec, Callback<bool>(this, buy));
}

void MonthlyGoodsItem::OnBought()
{
	Toast("lang.toast.shop.package.buy.mailbox", _spec->Name());
	RedDotManager::Instance()->ForceCheckMail();
	Invalidate(*_spec);
}

void MonthlyShopSection::Invalidate()
{
	const auto passes = GameDataManager::GetDataList<ShopSubscriptionInfoSpec>([](const auto &spec) { return spec.IsActive(); });
	_list.Rebuild(
	    Prefab, passes, [](MonthlyGoodsItem &item, const auto *spec) { item.Invalidate(*spec); }, Content);
	SetActive(NoItemAlert, _list.empty());
}

} // namespace Tavro
