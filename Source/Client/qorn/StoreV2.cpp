/*
 * Turns store requests into calls of the platform's "StoreV2" class. `Ask` reads the values under
 * the given keys of the answer and passes them to the listener after the result.
 * `getSelectedMarket` takes its value from the synchronous reply instead, and
 * `transactionMultiFinish` brings its own handler.
 */
#include "StoreV2.h"

namespace Tavro::Qorn::StoreV2 {

StoreV2Type getStoreV2Type(Text name)
{
	return Value<StoreV2Type>(name);
}

StoreV2Type getSelectedMarket()
{
	// The key has a small "v", unlike "storeV2TypeList" below; JSON keys must match to the letter.
	return Value<StoreV2Type>(At(Api.Send("getSelectedMarket"), "storev2Type"));
}

void marketConnect(onStoreV2MarketInfo listener)
{
	Api.Ask("marketConnect", {}, listener, "storeV2TypeList");
}

void showMarketSelection(onStoreV2MarketInfo listener)
{
	Api.Ask("showMarketSelection", {}, listener, "storeV2TypeList");
}

void getProductInfo(onStoreV2ProductInfo listener)
{
	// The keys pair up with the listener's value types by position: the list first, then the
	// balance as an `int32_t`.
	Api.Ask("getProductInfo", {}, listener, "storeV2ProductList", "balance");
}

void getSubscriptionProductInfo(onStoreV2ProductInfo listener)
{
	Api.Ask("getSubscriptionProductInfo", {}, listener, "storeV2ProductList", "balance");
}

void purchase(Text pid, Text info, onStoreV2Purchase listener)
{
	Api.Ask("purchase", {{"marketPid", pid}, {"additionalInfo", info}}, listener, "storeV2Receipt");
}

void purchaseSubscriptionUpdate(Text pid, Text oldPid, Text info, onStoreV2Purchase listener)
{
	Api.Ask("purchaseSubscriptionUpdate", {{"marketPid", pid}, {"oldMarketPid", oldPid}, {"additionalInfo", info}}, listener,
	        "storeV2Receipt");
}

void restore(onStoreV2Restore listener)
{
	// Again a small "v", where a purchase answers with "storeV2Receipt".
	Api.Ask("restore", {}, listener, "storev2ReceiptList");
}

void restoreSubscription(onStoreV2Restore listener)
{
	Api.Ask("restoreSubscription", {}, listener, "storev2ReceiptList");
}

void transactionFinish(Text pid, onStoreV2TransactionFinish listener)
{
	Api.Ask("transactionFinish", {{"marketPid", pid}}, listener, "marketPid");
}

void getBalanceInfo(onStoreV2Balance listener)
{
	Api.Ask("getBalanceInfo", {}, listener, "balance");
}

void showCharge(onStoreV2Balance listener)
{
	Api.Ask("showCharge", {}, listener, "balance");
}

void checkPromotePurchase(onStoreV2CheckPromotePurchase listener)
{
	Api.Ask("checkPromotePurchase", {}, listener, "marketPid");
}

void transactionMultiFinish(const std::vector<std::string> &marketPids, onStoreV2TransactionMultiFinish listener)
{
	// This goes past `Ask`, which drops an answer without an overall result, and this answer has
	// just the list of results.
	const QornPlugin::Handler tell = [=](const Json &answer) {
		listener(Value<std::vector<ResultAPI>>(At(answer, "resultList")),
		         Value<std::vector<std::string>>(At(answer, "marketPidList")));
	};
	// An empty listener must not be wrapped, since calling it would throw.
	Api.Send("transactionMultiFinish", {{"marketPidList", TextList(marketPids)}}, listener ? tell : nullptr);
}

} // namespace Tavro::Qorn::StoreV2
