#include "PurchaseConfirmPopup.h"

#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Rules/Prices.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(PurchaseRewardSlot, Component, RewardItem, RecommendTag, BonusTag, FirstTag)
DESCRIBE(PurchaseConfirmPopup, TavroPopup, Bonus, PurchaseConfirmMessage, PolicyMessage, NotiMessage, Prefab, Context, OnYes,
         OnNo)

std::string GetGrowthPackageName(uint32_t index)
{
	return Lang("lang.shop.growth.package" + (index ? std::to_string(index + 1) : ""));
}

void PurchaseRewardSlot::ShowFirstTag(const std::string &text)
{
	SetActive(RecommendTag, false);
	SetActive(BonusTag, false);
	SetActive(FirstTag, !text.empty());
	SetText(FirstTag, text);
}

void PurchaseRewardSlot::Invalidate(const ShopGemInfoSpec &spec, bool first)
{
	ShowFirstTag("");
	if(RewardItem)
		RewardItem->SetRedGem(GetGemAmount(spec, spec.RedGem() + spec.BonusRedGem(), first));
}

void PurchaseRewardSlot::Invalidate(const ShopGrowthPackageInfoSpec &spec)
{
	ShowFirstTag("");
	if(RewardItem)
		RewardItem->SetIcon(spec.IconName());
}

void PurchaseRewardSlot::Invalidate(uint64_t rewardUid, bool showName)
{
	ShowFirstTag("");
	Fill(RewardItem, rewardUid, false, showName);
}

void PurchaseRewardSlot::InvalidateOnce(uint64_t rewardUid)
{
	Invalidate(rewardUid, false);
	ShowFirstTag(Lang("lang.shop.buy.first"));
}

void PurchaseRewardSlot::InvalidateDaily(uint64_t rewardUid)
{
	Invalidate(rewardUid, false);
	ShowFirstTag(Lang("lang.shop.buy.everyday"));
}

static std::string RefundPolicy()
{
	return PurchaseFlow::HasRefundPolicy() ? Lang("lang.shop.desc.cancellation.info") : "";
}

void PurchaseConfirmPopup::Ask(const PurchaseFlow::Goods &goods, const std::string &title, const std::string &policy,
                               Callback<bool> callback)
{
	_callback = std::move(callback);
	_list.Clear(Prefab);
	SetTitleText(title);
	SetLang(PurchaseConfirmMessage, "lang.shop.desc.buy", PurchaseFlow::PriceText(goods).value_or(PurchaseFlow::WonText(goods)));
	SetActive(PolicyMessage, !policy.empty());
	SetText(PolicyMessage, policy);
	SetActive(Bonus, false);
	SetActive(NotiMessage, false);
}

void PurchaseConfirmPopup::Invalidate(const ShopGemInfoSpec &spec, bool firstBonus, Callback<bool> callback)
{
	Ask(spec, Lang("lang.package.gemshop.redgem", GetGemAmount(spec, spec.RedGem(), firstBonus)), RefundPolicy(), callback);
	const uint32_t bonus = GetGemAmount(spec, spec.BonusRedGem(), firstBonus);
	SetActive(Bonus, bonus > 0);
	SetLang(Bonus, "lang.shop.bonus.redgem.included", bonus);
	Fill(AddSlot(), spec, firstBonus);
}

void PurchaseConfirmPopup::Invalidate(const ShopPackageInfoSpec &spec, Callback<bool> callback)
{
	Ask(spec, spec.Name(), spec.LimitCount() ? Lang("lang.shop.limit.count", spec.LimitCount()) : "", callback);
	for(const uint64_t uid : spec.RewardItemUids())
		Fill(AddSlot(), uid, false);
}

void PurchaseConfirmPopup::Invalidate(const ShopSubscriptionInfoSpec &spec, Callback<bool> callback)
{
	Ask(spec, spec.Name(), RefundPolicy(), callback);
	if(!spec.RewardItemUids().empty())
		AddSlot().If([&](PurchaseRewardSlot &slot) { slot.InvalidateOnce(spec.RewardItemUids()[0]); });
	if(!spec.DailyRewardItemUids().empty())
		AddSlot().If([&](PurchaseRewardSlot &slot) { slot.InvalidateDaily(spec.DailyRewardItemUids()[0]); });
}

void PurchaseConfirmPopup::InvalidateSpecialMission(const ShopGrowthPackageInfoSpec &spec, Callback<bool> callback)
{
	Ask(spec, Lang("lang.mission.special.payment"), "", callback);
	SetActive(NotiMessage, true);
	Fill(AddSlot(), spec);
}

void PurchaseConfirmPopup::InvalidateSpecialGrowth(const ShopGrowthPackageInfoSpec &spec, Callback<bool> callback)
{
	Ask(spec, GetGrowthPackageName(spec.Index()), "", callback);
	Fill(AddSlot(), spec);
}

void PurchaseConfirmPopup::Answer(bool isAgreed)
{
	std::exchange(_callback, {})(isAgreed);
	Close();
}

} // namespace Tavro
