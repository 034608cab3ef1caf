#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Rules/Prices.h"

namespace Tavro {

namespace Protocol {
class ResShopBuyItem;
}
class CurrencyButton;
class GradeTag;
class RewardSlot;
class SetInfoElem;
class SkillTypeTag;

/// One thing of a shop, with all there is to say about it, and the button that buys it. Gems are spent only after a question.
class ShopItemPopup : public TavroPopup {
public:
	void Describe(Tavro::Description &d) override;

	using TavroPopup::Invalidate;
	/// `callback` runs after the purchase.
	void Invalidate(const DBSchema::DBShopItem &shopItem, Callback<> callback);
	void OnBuy(bool use);
	void DoBuy();
	void OnBuyCanceled() { Close(); }
	/// The confirmation text for paying this price; empty if none is needed.
	static std::string CurrencyString(const PriceList &price);
	bool UseMythril() const;

	Ref<RewardSlot> RewardItem;
	Ref<TavroText> RemainCount, ItemType, Description, StatValue;
	Ref<TavroImage> AttributeIcon;
	Ref<GradeTag> Grade;
	Ref<Tavro::SkillTypeTag> SkillTypeTag;
	Ref<Object> ImmuneTag, StatObject;
	Ref<SetInfoElem> SkillPassiveInfoElem;
	Ref<CurrencyButton> BuyButton;

private:
	void ShowReward(const GameData::RewardItemInfoSpec &reward);
	void ShowSkill(const GameData::SkillInfoSpec *skill);
	void SetSkillContinuousInfos(uint64_t skillUid);
	void OnBought(const Protocol::ResShopBuyItem &answer);

	std::string _shopItemId;
	const GameData::ShopInfoSpec *_shopSpec = nullptr;
	Callback<> _callback;
	Rows<SetInfoElem> _skillPassiveList;
	Errand _purchase;
};

} // namespace Tavro
