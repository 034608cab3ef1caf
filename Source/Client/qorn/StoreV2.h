#pragma once

#include "Client/qorn/QornPlugin.h"

/// Purchases at the store that the platform has picked for this device. Products go by their ids at that store.
namespace Tavro::Qorn::StoreV2 {

inline constexpr Family Api{"StoreV2"};

using onStoreV2MarketInfo = Answer<std::vector<StoreV2Type>>;
/// The products, and the player's balance at the store.
using onStoreV2ProductInfo = Answer<std::vector<StoreV2Product>, int32_t>;
using onStoreV2Purchase = Answer<std::optional<StoreV2Receipt>>;
using onStoreV2Restore = Answer<std::vector<std::optional<StoreV2Receipt>>>;
using onStoreV2Balance = Answer<int32_t>;
// These three receive the ids of the products.
using onStoreV2TransactionFinish = Answer<std::string>;
using onStoreV2TransactionMultiFinish = std::function<void(const std::vector<ResultAPI> &, const std::vector<std::string> &)>;
using onStoreV2CheckPromotePurchase = Answer<std::string>;

// The market

/// An unknown name gives GOOGLE_PLAYSTORE.
StoreV2Type getStoreV2Type(Text name);
StoreV2Type getSelectedMarket();
/// Comes before everything below.
void marketConnect(onStoreV2MarketInfo listener);
void showMarketSelection(onStoreV2MarketInfo listener);
void getProductInfo(onStoreV2ProductInfo listener);
void getSubscriptionProductInfo(onStoreV2ProductInfo listener);
void getBalanceInfo(onStoreV2Balance listener);
/// Opens the store's page for topping up the balance.
void showCharge(onStoreV2Balance listener);

// Buying. `info` is a free text that comes back in the receipt.

void purchase(Text pid, Text info, onStoreV2Purchase listener);
void purchaseSubscriptionUpdate(Text pid, Text oldPid, Text info, onStoreV2Purchase listener);
/// Whether the player has begun a purchase on the store's own page.
void checkPromotePurchase(onStoreV2CheckPromotePurchase listener);

// Finishing. The store keeps a receipt until it hears that the goods were given.

/// The receipts that are paid for and not finished.
void restore(onStoreV2Restore listener);
void restoreSubscription(onStoreV2Restore listener);
void transactionFinish(Text pid, onStoreV2TransactionFinish listener);
/// Each product has a result of its own; the answer as a whole has none.
void transactionMultiFinish(const std::vector<std::string> &marketPids, onStoreV2TransactionMultiFinish listener);

} // namespace Tavro::Qorn::StoreV2
