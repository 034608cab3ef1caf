#pragma once

#include "Client/UI/Packages/PurchaseFlow.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

namespace GameData {
class ShopGemInfoSpec;
class ShopPackageInfoSpec;
class ShopSubscriptionInfoSpec;
} // namespace GameData
class FitToChildText;
class RewardSlot;

/// One reward that the goods contain.
class PurchaseRewardSlot : public Component {
public:
	void Describe(Description &d) override;

	/// `first`: with the bonus of a first purchase.
	void Invalidate(const GameData::ShopGemInfoSpec &spec, bool first);
	void Invalidate(const GameData::ShopGrowthPackageInfoSpec &spec);
	void Invalidate(uint64_t rewardUid, bool showName);
	/// Of a subscription.
	void InvalidateOnce(uint64_t rewardUid);
	void InvalidateDaily(uint64_t rewardUid);

	Ref<RewardSlot> RewardItem;
	Ref<Object> RecommendTag;
	Ref<FitToChildText> BonusTag, FirstTag;

private:
	/// Shows the tag with this text; hides it for an empty one.
	void ShowFirstTag(const std::string &text);
};

/// The confirmation before a real-money purchase. The callback receives yes or no; it does not run when the popup is just closed.
class PurchaseConfirmPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const GameData::ShopGemInfoSpec &spec, bool firstBonus, Callback<bool> callback);
	void Invalidate(const GameData::ShopPackageInfoSpec &spec, Callback<bool> callback);
	void Invalidate(const GameData::ShopSubscriptionInfoSpec &spec, Callback<bool> callback);
	void InvalidateSpecialMission(const GameData::ShopGrowthPackageInfoSpec &spec, Callback<bool> callback);
	void InvalidateSpecialGrowth(const GameData::ShopGrowthPackageInfoSpec &spec, Callback<bool> callback);
	void OnYes() { Answer(true); }
	void OnNo() { Answer(false); }

	Ref<TavroText> Bonus, PurchaseConfirmMessage, PolicyMessage;
	/// Shown only for the season's pass.
	Ref<Object> NotiMessage;
	Ref<PurchaseRewardSlot> Prefab;
	Ref<Object> Context;

private:
	/// Sets the texts and the callback, and clears the rewards.
	void Ask(const PurchaseFlow::Goods &goods, const std::string &title, const std::string &policy, Callback<bool> callback);
	Ref<PurchaseRewardSlot> AddSlot() { return _list.Add(Prefab, Context); }
	void Answer(bool isAgreed);

	Rows<PurchaseRewardSlot> _list;
	Callback<bool> _callback;
};

/// The display name of a growth package.
std::string GetGrowthPackageName(uint32_t index);

} // namespace Tavro
