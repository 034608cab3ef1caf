#pragma once

#include "Client/qorn/QornPlugin.h"

/// Purchases at the store that the platform has picked for this device.
namespace Tavro::Qorn::StoreV2 {

inline constexpr Family Api{"StoreV2"};

using onStoreV2MarketInfo = Answer<std::vector<StoreV2Type>>;
/// With the balance.
using onStoreV2ProductInfo = Answer<std::vector<StoreV2Product>, int32_t>;
using onStoreV2Purchase = Answer<std::optional<StoreV2Receipt>>;
using onStoreV2Restore = Answer<std::vector<std::optional<StoreV2Receipt>>>;
using onStoreV2TransactionMultiFinish = std::function<void(const std::vector<ResultAPI> &, const std::vector<std::string> &)>;

/// Each product has a result of its own, and the answer has none.
inline void transactionMultiFinish(const std::vector<std::string> &marketPids, onStoreV2TransactionMultiFinish listener)
{
	const QornPlugin::Handler tell = [=](const Json &answer) {
		listener(Value<std::vector<ResultAPI>>(At(answer, "resultList")),
		         Value<std::vector<std::string>>(At(answer, "marketPidList")));
	};
	Api.Send("transactionMultiFinish", {{"marketPidList", TextList(marketPids)}}, listener ? tell : nullptr);
}

// clang-format off
inline auto getStoreV2Type(Text name) { return Value<StoreV2Type>(name); }
inline auto getSelectedMarket() { return Value<StoreV2Type>(At(Api.Send("getSelectedMarket"), "storev2Type")); }
inline void marketConnect(onStoreV2MarketInfo listener) { Api.Ask("marketConnect", {}, listener, "storeV2TypeList"); }
inline void showMarketSelection(onStoreV2MarketInfo listener) { Api.Ask("showMarketSelection", {}, listener, "storeV2TypeList"); }
inline void getProductInfo(onStoreV2ProductInfo listener) { Api.Ask("getProductInfo", {}, listener, "storeV2ProductList", "balance"); }
inline void getSubscriptionProductInfo(onStoreV2ProductInfo listener) { Api.Ask("getSubscriptionProductInfo", {}, listener, "storeV2ProductList", "balance"); }
inline void purchase(Text pid, Text info, onStoreV2Purchase listener) { Api.Ask("purchase", {{"marketPid", pid}, {"additionalInfo", info}}, listener, "storeV2Receipt"); }
inline void purchaseSubscriptionUpdate(Text pid, Text oldPid, Text info, onStoreV2Purchase listener) { Api.Ask("purchaseSubscriptionUpdate", {{"marketPid", pid}, {"oldMarketPid", oldPid}, {"additionalInfo", info}}, listener, "storeV2Receipt"); }
inline void restore(onStoreV2Restore listener) { Api.Ask("restore", {}, listener, "storev2ReceiptList"); }
inline void restoreSubscription(onStoreV2Restore listener) { Api.Ask("restoreSubscription", {}, listener, "storev2ReceiptList"); }
inline void transactionFinish(Text pid, Answer<std::string> listener) { Api.Ask("transactionFinish", {{"marketPid", pid}}, listener, "marketPid"); }
inline void getBalanceInfo(Answer<int32_t> listener) { Api.Ask("getBalanceInfo", {}, listener, "balance"); }
inline void showCharge(Answer<int32_t> listener) { Api.Ask("showCharge", {}, listener, "balance"); }
inline void checkPromotePurchase(Answer<std::string> listener) { Api.Ask("checkPromotePurchase", {}, listener, "marketPid"); }
// clang-format on

} // namespace Tavro::Qorn::StoreV2
