#pragma once

#include "Client/UI/Packages/PurchaseConfirmPopup.h"

namespace Tavro {

class RedDotWidget;

/// What a subscription brings at once, or on each of its days.
class MonthlyRewardSlot : public Component {
public:
	void Describe(Description &d) override;

	/// Without a reward it hides.
	void InvalidateOnce(uint64_t rewardUid) { Invalidate(rewardUid, "lang.package.Immediately.redgem"); }
	void InvalidateDaily(uint64_t rewardUid) { Invalidate(rewardUid, "lang.package.daily.redgem"); }

	Ref<RewardSlot> Icon;
	Ref<TavroText> Caption;

private:
	void Invalidate(uint64_t rewardUid, Key caption);
};

/// A subscription. One that has just begun can't be bought again.
class MonthlyGoodsItem : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Invalidate(const GameData::ShopSubscriptionInfoSpec &spec);
	void OnPurchase();

	Ref<TavroText> Title, Desc, RemainTime, Price;
	Ref<MonthlyRewardSlot> OnceReward, DailyReward;
	/// `CompleteButton` lies behind `PurchaseButton`.
	Ref<Object> PurchaseButton, CompleteButton;
	Ref<TavroImage> Npc, Npc2;
	Ref<RedDotWidget> RedDot;

private:
	void OnBought();

	const GameData::ShopSubscriptionInfoSpec *_spec = nullptr;
	bool _remainOverOneMonth = false;
};

class MonthlyShopSection : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate();

	Ref<Object> Content, NoItemAlert;
	Ref<MonthlyGoodsItem> Prefab;

private:
	Rows<MonthlyGoodsItem> _list;
};

} // namespace Tavro
