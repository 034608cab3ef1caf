#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/qorn/StoreV2.h"
#include "Engine/Device/Device.h"
#include "HttpConnection/AppVersionInfo.h"

// The platform's store, and what the player is told when it fails.

using namespace Tavro::Qorn;

namespace Tavro {

using enum ResultCode;

namespace {

constexpr std::string_view Unknown = "lang.purchase.error.desc.unknown";

/// The key of a message, by the code that it explains. Other codes get `Unknown`.
using Excuses = std::map<ResultCode, std::string_view>;

const Excuses ForMarket = {{StoreV2ServerResponseError, "lang.qorn.error.desc.server.abnormal"},
                           {StoreV2ResponseError, "lang.qorn.error.desc.server.abnormal"},
                           {StoreV2RequestMarketJsonException, Unknown},
                           {StoreV2AppStoreError, "lang.error.link.desc.appstore"},
                           {StoreV2FailMarketConnect, "lang.error.link.desc.google"},
                           {StoreV2NetworkError, "lang.purchase.error.network"}};
const Excuses ForProducts = {{StoreV2ServerResponseError, "lang.qorn.error.desc.server.abnormal"},
                             {StoreV2ResponseError, "lang.qorn.error.desc.server.abnormal"},
                             {StoreV2CancelMarketSelect, "lang.error.desc.purchase.market.choice"},
                             {StoreV2EmptyMarketURL, "lang.error.desc.no.selectable.market"},
                             {StoreV2ProductInfoJsonException, "lang.qorn.error.desc.server.missing.info"},
                             {StoreV2RequestProductJsonException, "lang.qorn.error.desc.server.missing.info"},
                             {StoreV2NetworkError, "lang.purchase.error.network"}};
const Excuses ForPurchase = {
    // These sentences are their own keys.
    {StoreV2VaxiCancel, "Vaxi 잔액 충전을 취소하였습니다. 잔액이 부족하여 구매가 취소됩니다."},
    {StoreV2VaxiInternalRequestException, "Vaxi Market에서 전달받은 구매 완료 정보 처리 중 문제가 발생하였습니다."},
    {StoreV2VaxiPurchaseJsonException, "Vaxi Market에서 전달받은 구매 완료 정보 처리 중 문제가 발생하였습니다."},
    {StoreV2VaxiPurchaseNetworkError, "Vaxi Market에 구매 처리 중 문제가 발생하였습니다."},
    {StoreV2FailPayment, "lang.error.desc.google.processing.purchase"},
    {StoreV2CancelPayment, "lang.purchase.error.desc.cancel"},
    {StoreV2PlayStorePending, "lang.purchase.error.desc.pending"},
    {StoreV2PurchaseParamJsonException, "lang.qorn.error.desc.server.missing.info"},
    {StoreV2AppStoreError, "lang.error.desc.appstore.processing.purchase"},
    {IAPPlayStoreLaunchPurchaseFlowException, "lang.error.desc.google.while.purchase.complete"}};
const Excuses ForFinish = {{StoreV2PlayStoreFinishFail, "lang.error.desc.check.abnormal.purchase.path.or.contact.qorn"},
                           {StoreV2RestrictPayments, Unknown}};
const Excuses ForRestore = {{StoreV2FailToRestore, "lang.error.desc.google.while.purchase.restore"}};

/// True on success; otherwise shows the error to the player.
bool Check(const ResultAPI &result, const Excuses &excuses)
{
	if(result.isSuccess())
		return true;
	const bool isListed = excuses.contains(result.code);
	std::string_view key = isListed ? excuses.at(result.code) : Unknown;
	if(result.code == StoreV2NeedMarketConnect) {
		// These builds are played without a store.
		if(AppVersionInfo::GetMode() == ServerMode::Zuz || AppVersionInfo::GetMode() == ServerMode::Xarn)
			return false;
		key = "lang.error.desc.google.login.please";
	}
	const auto text = [isBuiltIn = isListed && &excuses == &ForMarket](std::string_view key) {
		const std::string builtIn = TextDataManager::GetStaticText(key, key);
		return isBuiltIn ? builtIn : TextDataManager::GetText(key, builtIn);
	};
	const std::string message =
	    key == Unknown ? TavroString::Format(text(key), result.errorMessage + "[" + Name(result.code) + "]") : text(key);
	UIManager::Instance()->ShowDialogPopup(text("lang.common.info.name"), message);
	return false;
}

/// The goods are delivered already, so most errors are not shown to the player.
bool CheckFinish(const ResultAPI &result)
{
	const bool isWorthTelling = ForFinish.contains(result.code) || result.code == StoreV2NeedMarketConnect;
	return isWorthTelling && TextDataManager::Instance().LangDataReady ? Check(result, ForFinish) : result.isSuccess();
}

void ShowWaiting(bool show)
{
	UIManager::Instance()->ShowWaitIndicator(show);
}

std::string Rewrite(std::string pid, std::string_view fromSetting, std::string_view toSetting)
{
	if(!Device::Get().IsPhone() || AppVersionInfo::GetMode() != ServerMode::Xarn)
		return pid;
	const std::string from = QornSDKManager::Setting(fromSetting), to = QornSDKManager::Setting(toSetting);
	for(size_t at = 0; !from.empty() && (at = pid.find(from, at)) != pid.npos; at += to.size())
		pid.replace(at, from.size(), to);
	return pid;
}

} // namespace

std::string QornSDKManager::ToMarketPid(const std::string &pid)
{
	return Rewrite(pid, "AppId", "XarnAppId");
}

std::string QornSDKManager::ToTablePid(const std::string &marketPid)
{
	return Rewrite(marketPid, "XarnAppId", "AppId");
}

Routine QornSDKManager::ConnectMarket()
{
	if(!Device::Get().IsPhone())
		co_return;
	const auto hasWorked = std::make_shared<std::optional<bool>>();
	StoreV2::marketConnect([hasWorked](const ResultAPI &result, const auto &) { *hasWorked = Check(result, ForMarket); });
	while(!*hasWorked)
		co_await NextFixedStep();
	if(!**hasWorked)
		co_return;

	hasWorked->reset();
	_session.Products.clear();
	StoreV2::getProductInfo([hasWorked](const ResultAPI &result, const std::vector<StoreV2Product> &products, int32_t) {
		if(hasWorked->emplace(Check(result, ForProducts)))
			for(const StoreV2Product &product : products)
				_session.Products[product.marketPid] = {product.marketPid, product.currency, product.price, product.displayPrice};
	});
	while(!*hasWorked)
		co_await NextFixedStep();
}

const ProductInfo *QornSDKManager::GetProductInfo(const std::string &pid)
{
	const auto product = _session.Products.find(_session.Products.contains(pid) ? pid : ToMarketPid(pid));
	return product == _session.Products.end() ? nullptr : &product->second;
}

void QornSDKManager::Purchase(const std::string &pid, Callback<const StoreV2Receipt *> callback)
{
	ShowWaiting(true);
	StoreV2::purchase(ToMarketPid(pid), "", [=](const ResultAPI &result, const std::optional<StoreV2Receipt> &receipt) {
		ShowWaiting(false);
		if(!result.isSuccess() && result.code == StoreV2NeedRestore)
			UIManager::Instance()->ShowToastPopupWithLangKey("lang.purchase.restore.desc.need.pre.product.restore");
		else
			Check(result, ForPurchase);
		callback(result.isSuccess() && receipt ? &*receipt : nullptr);
		if(result.isSuccess())
			UserManager::Instance()->SendAnalyticEvent(AnalyticEvent::FirstPurchase);
	});
}

void QornSDKManager::PurchaseFinished(const std::string &pid, Callback<bool> callback)
{
	ShowWaiting(true);
	StoreV2::transactionFinish(ToMarketPid(pid), [=](const ResultAPI &result, const std::string &) {
		ShowWaiting(false);
		callback(CheckFinish(result));
	});
}

void QornSDKManager::MultiPurchaseFinished(const std::vector<std::string> &marketPids, Callback<bool> callback)
{
	ShowWaiting(true);
	StoreV2::transactionMultiFinish(marketPids, [=](const std::vector<ResultAPI> &results, const auto &) {
		ShowWaiting(false);
		callback(std::ranges::count_if(results, CheckFinish) == std::ssize(results));
	});
}

void QornSDKManager::Restore(Callback<const std::vector<StoreV2Receipt> &> callback)
{
	if(!Device::Get().IsPhone())
		return;
	ShowWaiting(true);
	StoreV2::restore([=](const ResultAPI &result, const std::vector<std::optional<StoreV2Receipt>> &found) {
		ShowWaiting(false);
		std::vector<StoreV2Receipt> receipts;
		if(Check(result, ForRestore))
			for(const auto &receipt : found)
				if(receipt)
					receipts.push_back(*receipt);
		callback(receipts);
	});
}

} // namespace Tavro
