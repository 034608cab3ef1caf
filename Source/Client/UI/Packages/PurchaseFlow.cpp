#include "PurchaseFlow.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Packages/PurchaseConfirmPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "HttpConnection/NetworkManager.h"

namespace Tavro {

using Protocol::ResPackageBuy;

PurchaseFlow::PurchaseFlow(Goods goods, OnBought onBought, Callback<bool> onFailure)
    : _goods(std::move(goods)), _onBought(std::move(onBought)), _onFailure(std::move(onFailure))
{
}

void PurchaseFlow::Start(const Goods &goods, OnBought onBought, Callback<bool> onFailure)
{
	if(!_underWay.expired())
		return onFailure(false);
	const std::shared_ptr<PurchaseFlow> flow(new PurchaseFlow(goods, std::move(onBought), std::move(onFailure)));
	_underWay = flow;
	if(flow->UsesStore())
		QornSDKManager::Purchase(goods.Pid,
		                         {flow, [=](const StoreV2Receipt *receipt) { flow->OnQornPurchaseComplete(receipt); }});
	else
		flow->Redeem("");
}

/// The confirmation's callback: starts the purchase on yes, and announces it when it is done.
static Callback<bool> BuyOnYes(const PurchaseFlow::Goods &goods, const std::string &name, Callback<> onBought)
{
	const auto kept = std::make_shared<Callback<>>(std::move(onBought));
	const auto bought = [=](const ResPackageBuy &) {
		Toast("lang.toast.shop.package.buy", name);
		(*kept)();
	};
	return {kept, [=](bool isAgreed) {
		        if(isAgreed)
			        PurchaseFlow::Start(goods, {kept, bought});
	        }};
}

void PurchaseFlow::BuyGrowthPackage(const GameData::ShopGrowthPackageInfoSpec &package, Callback<> onBought)
{
	if(const auto popup = UIManager::Instance()->OpenPopup<PurchaseConfirmPopup>())
		popup->InvalidateSpecialGrowth(package, BuyOnYes(package, GetGrowthPackageName(package.Index()), std::move(onBought)));
}

void PurchaseFlow::BuyMissionPass(const GameData::ShopGrowthPackageInfoSpec &pass, Callback<> onBought)
{
	if(const auto popup = UIManager::Instance()->OpenPopup<PurchaseConfirmPopup>())
		popup->InvalidateSpecialMission(pass, BuyOnYes(pass, Lang("lang.mission.special.payment"), std::move(onBought)));
}

std::optional<std::string> PurchaseFlow::PriceText(const Goods &goods)
{
	if(!Device::Get().IsPhone())
		return WonText(goods);
	const ProductInfo *product = QornSDKManager::GetProductInfo(goods.Pid);
	return product ? std::optional(product->DisplayPrice) : std::nullopt;
}

bool PurchaseFlow::HasRefundPolicy()
{
	return SettingManager::Instance().CurrentLanguage() == "ko";
}

bool PurchaseFlow::UsesStore() const
{
	return !_goods.IsFree && Device::Get().IsPhone();
}

void PurchaseFlow::OnQornPurchaseComplete(const StoreV2Receipt *receipt)
{
	if(receipt)
		Redeem(receipt->bypassInfo);
	else
		PurchaseFinished(false);
}

void PurchaseFlow::Redeem(const std::string &proof)
{
	auto request = OwnRequest<Protocol::ReqPackageBuy>();
	request.SetUid(_goods.Uid);
	request.SetDevice(_goods.IsFree || UsesStore() ? "android" : "win32");
	request.SetIsEmulator(QornSDKManager::IsEmulator());
	request.SetPurchaseBypassInfo(proof);
	RequestOptions options;
	options.OnError = {shared_from_this(), [this](ErrorCode code) {
		                   // An earlier answer was lost, but not the goods.
		                   if(code == Protocol::ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_DUPLICATE)
			                   OnDelivered();
	                   }};
	options.OnEnded = {shared_from_this(), [this](bool) {
		                   if(!_isDelivered)
			                   PurchaseFinished(false);
	                   }};
	const auto answered = [this](const ResPackageBuy &answer) { OnPurchaseComplete(answer); };
	// No errand: the purchase outlives its screen.
	NetworkManager::Instance().SendRequest(request, OnBought(shared_from_this(), answered), options);
}

void PurchaseFlow::OnPurchaseComplete(const ResPackageBuy &answer)
{
	_answer = std::make_shared<ResPackageBuy>(answer);
	OnDelivered();
}

void PurchaseFlow::OnDelivered()
{
	_isDelivered = true;
	if(UsesStore())
		QornSDKManager::PurchaseFinished(_goods.Pid, {shared_from_this(), [this](bool success) { PurchaseFinished(success); }});
	else
		PurchaseFinished(true);
}

void PurchaseFlow::PurchaseFinished(bool success)
{
	_underWay.reset();
	// Taps until the answer choose nothing else to buy.
	UIManager::Instance()->GetModalOpened<PackageShopPopup>().If([](PackageShopPopup &shop) { shop.Modal()->AwaitSight(); });
	if(success && _answer)
		_onBought(*_answer);
	else
		_onFailure(_isDelivered);
}

} // namespace Tavro
