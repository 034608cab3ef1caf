#include "PackageShopSection.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/RedDot/RedDotWidget.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Engine/UI/RecyclingList.h"
#include "Rules/Shops.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using GameData::ShopPackageInfoSpec;

DESCRIBE(PackageGoodsItem, Component, Title, Desc, PurchaseCount, ConditionalRemainTime, Price, Bonus, RemainTime, TimeTag,
         ConditionalTimeTag, PurchaseButton, CompleteButton, Context, Icon, RedDot, Prefab, OnPurchase, OnAlreadyPurchase)
DESCRIBE(PackageShopSection, Component, ScrollController, NoItemAlert)

static const DBPackageInfo &Purchases()
{
	const auto &info = UserManager::Instance()->PackageInfo;
	return info ? *info : DBPackageInfo::default_instance();
}

static bool IsConditional(const ShopPackageInfoSpec &package)
{
	return package.OpenType() == GameData::PackageOpenType_Condition;
}

std::optional<std::string> GetOfferClock(uint64_t closeTime)
{
	const uint64_t now = TavroTime::UtcNowULong(), seconds = ElapsedMs(closeTime, now) / 1000;
	if(now > closeTime)
		return std::nullopt;
	return TavroString::Format("{0:d2}:{1:d2}:{2:d2}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

uint64_t GetOfferEnd(uint64_t packageUid)
{
	const ConditionalPackageInfo *offer = UserManager::Instance()->GetConditionalPackage(packageUid);
	return offer ? offer->CloseTime : 0;
}

void AnnouncePackage(const ShopPackageInfoSpec &package)
{
	SoundManager::Instance().PlaySound("Snd_UI_Item_Purchase");
	Toast("lang.toast.shop.package.buy.mailbox", package.Name());
	RedDotManager::Instance()->ForceCheckMail();
}

// A row

void PackageGoodsItem::Invalidate(const ShopPackageInfoSpec &spec, Callback<> callback)
{
	_spec = &spec;
	_callback = std::move(callback);
	SetText(Title, spec.Name());
	SetText(Desc, spec.Desc());
	SetIcon(Icon, spec.IconName());
	SetActive(Bonus, spec.BonusRate() > 0);
	SetLang(Bonus, "lang.shop.bonus", TavroString::Format("{0:f0}", spec.BonusRate() * 100));
	const auto fill = [](PurchaseRewardSlot &slot, uint64_t uid) { slot.Invalidate(uid, false); };
	_list.Rebuild(Prefab, spec.RewardItemUids(), fill, Context);
	ShowPurchaseState();

	const uint64_t reset = GetResetTimestamp(Purchases(), spec.Uid());
	SetActive(TimeTag, reset && !IsConditional(spec));
	SetText(RemainTime, TextDataManager::SimpleLeftTime(reset));
	SetActive(ConditionalTimeTag, IsConditional(spec));
	CancelInvoke();
	if(IsConditional(spec))
		ShowConditionalRemainTime();
}

void PackageGoodsItem::ShowPurchaseState()
{
	const uint32_t count = GetPurchaseCount(Purchases(), _spec->Uid());
	const bool isSoldOut = IsSoldOut(*_spec, Purchases());
	const auto price = _spec->IsFree() ? Lang("lang.shop.free") : PurchaseFlow::PriceText(*_spec);
	SetActive(PurchaseCount, _spec->LimitCount() > 0);
	SetLang(PurchaseCount, "lang.shop.limit.count.left", count, _spec->LimitCount());
	SetText(Price, price.value_or(""));
	SetActive(PurchaseButton, price && !isSoldOut);
	SetActive(CompleteButton, price && isSoldOut);
	if(RedDot) {
		RedDot->ClickToClear = !_spec->IsFree();
		RedDot->ShowRedDot(_spec->IsFree() ? !count : _spec->IsNew() && !isSoldOut);
	}
}

void PackageGoodsItem::ShowConditionalRemainTime()
{
	const auto clock = GetOfferClock(GetOfferEnd(_spec->Uid()));
	SetText(ConditionalRemainTime, clock.value_or("00:00:00"));
	if(clock)
		return InvokeAfter(&PackageGoodsItem::ShowConditionalRemainTime, 1);
	SetActive(PurchaseButton, false);
	SetActive(CompleteButton, false);
}

void PackageGoodsItem::OnPurchase()
{
	if(!_spec)
		return;
	const auto bought = [spec = _spec, callback = _callback](const Protocol::ResPackageBuy &answer) {
		spec->IsFree() ? ShowAcquired(answer) : AnnouncePackage(*spec);
		callback();
	};
	const auto buy = [spec = _spec, onBought = PurchaseFlow::OnBought(Keep(this), bought)](bool isAgreed) {
		if(isAgreed)
			PurchaseFlow::Start(*spec, onBought);
	};
	if(_spec->IsFree())
		buy(true);
	else
		Open<PurchaseConfirmPopup>(*_spec, Callback<bool>(Keep(this), buy));
}

void PackageGoodsItem::OnAlreadyPurchase()
{
	Toast(_spec && _spec->IsFree() ? Key("lang.toast.shop.package.already.get") : Key("lang.toast.shop.soldout"));
}

// The list

void PackageShopSection::Invalidate()
{
	if(_packageList.empty())
		_packageList = GetPackagesOnSale(Purchases(), [](uint64_t uid) {
			const ConditionalPackageInfo *offer = UserManager::Instance()->GetConditionalPackage(uid);
			return offer && offer->IsOpened() && offer->CountAvailable();
		});
	SetActive(NoItemAlert, _packageList.empty());
	if(!ScrollController)
		return;
	ScrollController->FillRow = {this, [this](int index, Object &row) {
		                             if(size_t(index) < _packageList.size())
			                             Fill(row.Get<PackageGoodsItem>(), *_packageList[index],
			                                  Callback<>(this, [this] { Invalidate(); }));
	                             }};
	ScrollController->Show(int(_packageList.size()));
}

} // namespace Tavro
