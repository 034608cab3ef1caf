#include "ConditionalPurchasePopup.h"

#include "Client/Managers/QornSDKManager.h"
#include "Client/UI/Packages/PackageShopSection.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(ConditionalPurchasePopup, TavroPopup, Background, Npc, Desc, Bonus, ConditionalRemainTime, Price, BonusTag, Context,
         Policy, Prefab, PurchaseButton, OnPurchase, OnPolicy)

void ConditionalPurchasePopup::Invalidate(uint64_t uid)
{
	_spec = GameDataManager::GetData<GameData::ShopPackageInfoSpec>(uid);
	if(!_spec) {
		TavroLog::LogError("Fail to get ShopPackageInfoSpec for uid {0}", uid);
		return Close();
	}
	const std::string &background = _spec->PopupBgName(), &figure = _spec->PopupBannerName();
	SetSprite(Background, TavroSpriteAtlasType::ShopNpc, background.empty() ? "ConditionalPurchasePopupBG01" : background);
	SetSprite(Npc, TavroSpriteAtlasType::ShopNpc, figure.empty() ? "shopDecoNPC01" : figure);
	SetTitleText(_spec->Name());
	SetLang(Desc, "lang." + GameDataManager::GetStringByUid(uid) + ".popup");
	SetActive(BonusTag, _spec->BonusRate() > 0);
	SetLang(Bonus, "lang.shop.bonus", TavroString::Format("{0:f0}", _spec->BonusRate() * 100));
	const auto fill = [](PurchaseRewardSlot &slot, uint64_t reward) { slot.Invalidate(reward, true); };
	_list.Rebuild(Prefab, _spec->RewardItemUids(), fill, Context);

	const auto price = PurchaseFlow::PriceText(*_spec);
	SetText(Price, price.value_or(""));
	SetActive(PurchaseButton, bool(price));
	SetInteractable(PurchaseButton, true);
	SetActive(Policy, PurchaseFlow::HasRefundPolicy());
	CancelInvoke(&ConditionalPurchasePopup::ShowConditionalRemainTime);
	ShowConditionalRemainTime();
}

void ConditionalPurchasePopup::ShowConditionalRemainTime()
{
	const auto clock = GetOfferClock(GetOfferEnd(_spec->Uid()));
	SetText(ConditionalRemainTime, clock.value_or("00:00:00"));
	if(clock)
		InvokeAfter(&ConditionalPurchasePopup::ShowConditionalRemainTime, 1);
	else
		Close();
}

void ConditionalPurchasePopup::OnPurchase()
{
	if(!_spec)
		return;
	SetInteractable(PurchaseButton, false);
	const auto bought = [this](const Protocol::ResPackageBuy &) {
		AnnouncePackage(*_spec);
		if(IsPresent())
			Close();
	};
	const auto failed = [this](bool isGranted) {
		if(isGranted)
			Close();
		else
			SetInteractable(PurchaseButton, true);
	};
	PurchaseFlow::Start(*_spec, {Keep(this), bought}, {this, failed});
}

void ConditionalPurchasePopup::OnPolicy()
{
	if(PurchaseFlow::HasRefundPolicy())
		QornSDKManager::ShowPolicy();
}

} // namespace Tavro
