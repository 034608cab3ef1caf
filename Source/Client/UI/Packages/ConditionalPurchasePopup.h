#pragma once

#include "Client/UI/Packages/PurchaseConfirmPopup.h"

namespace Tavro {

/// Offers a package that has just opened for the player. It needs no further confirmation, and closes when the offer ends.
class ConditionalPurchasePopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(uint64_t uid);
	void OnPurchase();
	void OnPolicy();

	Ref<TavroImage> Background, Npc;
	Ref<TavroText> Desc, Bonus, ConditionalRemainTime, Price;
	Ref<Object> BonusTag, Context, Policy;
	Ref<PurchaseRewardSlot> Prefab;
	Ref<TavroButton> PurchaseButton;

private:
	void ShowConditionalRemainTime();

	const GameData::ShopPackageInfoSpec *_spec = nullptr;
	Rows<PurchaseRewardSlot> _list;
};

} // namespace Tavro
