#include "PackageShopSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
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

	ShowRemainTime();
	SetActive(ConditionalTimeTag, IsConditional(spec));
	CancelInvoke();
	if(IsConditional(spec))
		ShowConditionalRemainTime();
}

void PackageGoodsItem::ShowRemainTime()
{
	using namespace std::chrono_literals;
	const uint64_t reset = GetResetTimestamp(Purchases(), _spec->Uid());
	const TimeSpan left = std::chrono::milliseconds(ElapsedMs(reset, TavroTime::UtcNowULong()));
	const auto roundedUp = [=](TimeSpan unit, TimeSpan smaller) { return left / unit + (left % unit >= smaller); };
	SetActive(TimeTag, reset && !IsConditional(*_spec));
	SetText(RemainTime, left >= 24h  ? Lang("lang.instance.dungeon.left.time.day", roundedUp(24h, 1h))
	                    : left >= 1h ? Lang("lang.instance.dungeon.left.time.hr", roundedUp(1h, 1min))
	                                 : Lang("lang.instance.dungeon.respawn.time.min", roundedUp(1min, 1s)));
}

void PackageGoodsItem::ShowPurchaseState()
{
	const uint32_t count = GetPurchaseCount(Purchases(), _spec->Uid());
	const bool isSoldOut = IsSoldOut(*_spec, Purchases());
	const auto price = _spec->IsFree() ? Lang("lang.shop.free") : PurchaseFlow::PriceText(*_spec);
	SetActive(PurchaseCount, _spec->LimitCount() > 0);
	SetLang(PurchaseCount, "lang.shop.limit.count.left", count, _spec->LimitCount());
	SetText(Price, price && !_spec->IsFree() ? "<color=#ffffff>" + *price + "</color>" : price.value_or(""));
	SetActive(PurchaseButton, price && !isSoldOut);
	SetActive(CompleteButton, price && isSoldOut);
	if(RedDot) {
		RedDot->ClickToClear = !_spec->IsFree();
		RedDot->ShowRedDot(_spec->IsFree() ? !count : _spec->IsNew() && !HasReachedLimit(*_spec, Purchases()));
	}
}

void PackageGoodsItem::ShowConditionalRemainTime()
{
	const uint64_t end = GetOfferEnd(_spec->Uid());
	if(const auto clock = GetOfferClock(end)) {
		SetText(ConditionalRemainTime, *clock);
		return InvokeAfter(&PackageGoodsItem::ShowConditionalRemainTime, 1);
	}
	if(!end)
		SetText(ConditionalRemainTime, "00:00:00");
	SetActive(PurchaseButton, false);
	SetActive(CompleteButton, false);
}

void PackageGoodsItem::OnPurchase()
{
	if(!_spec)
		return;
	const auto bought = [spec = _spec, callback = _callback](const Protocol::ResPackageBuy &answer) {
		if(spec->IsFree())
			ShowAcquired(answer);
		else
			AnnouncePackage(*spec);
		callback();
	};
	const auto buy = [spec = _spec, onBought = PurchaseFlow::OnBought(Keep(this), bought)](bool isAgreed) {
		if(!isAgreed)
			return;
		// An offer may end during the question. The store would still charge for it.
		if(IsConditional(*spec) && !GetOfferClock(GetOfferEnd(spec->Uid())))
			return Toast("lang.error_code.er_purchase_item_expired");
		PurchaseFlow::Start(*spec, onBought);
	};
	if(_spec->IsFree())
		buy(true);
	else
		PopUp<PurchaseConfirmPopup>(*_spec, Callback<bool>(Keep(this), buy));
}

void PackageGoodsItem::OnAlreadyPurchase()
{
	Toast(_spec && _spec->IsFree() ? Key("lang.toast.shop.package.already.get") : Key("lang.toast.shop.soldout"));
}

// The list

void PackageShopSection::Invalidate(bool init)
{
	if(init || _packageList.empty())
		_packageList = GetPackagesOnSale(Purchases(), [](uint64_t uid) {
			const ConditionalPackageInfo *offer = UserManager::Instance()->GetConditionalPackage(uid);
			return offer && offer->IsOpened() && offer->CountAvailable();
		});
	SetActive(NoItemAlert, _packageList.empty());
	if(!ScrollController)
		return;
	ScrollController->FillRow = {this, [this](int index, Object &row) { FillRow(index, row); }};
	ScrollController->Show(int(_packageList.size()));
}

void PackageShopSection::FillRow(int index, Object &row)
{
	if(size_t(index) >= _packageList.size())
		return TavroLog::LogError("[PackageShop Fill] Invalid index {0}", index);
	const auto item = row.Get<PackageGoodsItem>();
	if(!item)
		return TavroLog::LogError("[PackageShop Fill] Invalid gameobject {0}", row.Name);
	item->Invalidate(*_packageList[index], {this, [this] { Invalidate(false); }});
}

} // namespace Tavro
