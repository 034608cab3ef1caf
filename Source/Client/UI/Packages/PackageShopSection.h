#pragma once

#include "Client/UI/Packages/PurchaseConfirmPopup.h"

namespace Tavro {

class RecyclingList;
class RedDotWidget;

/// How long an offer still stands, as "30:02:03"; nothing once it is over.
std::optional<std::string> GetOfferClock(uint64_t closeTime);
/// The time at which a package's offer ends; 0 if it is not on offer.
uint64_t GetOfferEnd(uint64_t packageUid);
/// Tells the player that the package was sent to the mailbox.
void AnnouncePackage(const GameData::ShopPackageInfoSpec &package);

/// A package in the shop: what is in it, how often and how long it can still be had, and what it costs.
class PackageGoodsItem : public Component {
public:
	void Describe(Description &d) override;

	/// The callback runs after a purchase, when this row may show another package.
	void Invalidate(const GameData::ShopPackageInfoSpec &spec, Callback<> callback);
	void OnPurchase();
	void OnAlreadyPurchase();

	Ref<TavroText> Title, Desc, PurchaseCount, ConditionalRemainTime, Price;
	Ref<FitToChildText> Bonus, RemainTime;
	Ref<Object> TimeTag, ConditionalTimeTag, PurchaseButton, CompleteButton, Context;
	Ref<TavroImage> Icon;
	Ref<RedDotWidget> RedDot;
	Ref<PurchaseRewardSlot> Prefab;

private:
	void ShowPurchaseState();
	/// Until the purchase count is reset.
	void ShowRemainTime();
	void ShowConditionalRemainTime();

	const GameData::ShopPackageInfoSpec *_spec = nullptr;
	Rows<PurchaseRewardSlot> _list;
	Callback<> _callback;
};

/// The packages of the shop. What sells out while the player looks at it keeps its place.
class PackageShopSection : public Component {
public:
	void Describe(Description &d) override;

	/// `init`: rebuilds the list of packages on sale, too.
	void Invalidate(bool init);

	Ref<RecyclingList> ScrollController;
	Ref<Object> NoItemAlert;

private:
	void FillRow(int index, Object &row);

	std::vector<const GameData::ShopPackageInfoSpec *> _packageList;
};

} // namespace Tavro
