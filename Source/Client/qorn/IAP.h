/*
 * Declares the records and requests of the platform's first store. Each request returns nothing
 * and reports through its listener; a shop carries its products, and a receipt carries the product
 * it is for.
 */
#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

// Answers are matched to these members by name, so the spelling must agree with the native side.
NAMED_ENUM(IAPType, APPLE_APPSTORE = 1, GOOGLE_PLAYSTORE = 2, QORN_VAXI = 3, ONESTORE = 4)

/// Skips the names of unknown markets.
void Read(const Json &from, std::vector<IAPType> &to);

struct IAPProduct {
	std::string gamePid, marketPid, currency;
	// The bare amount; displayPrice holds the price as text.
	double price = 0;
	std::string displayPrice, originalJson;
	QORN_RECORD(IAPProduct, gamePid, marketPid, currency, price, displayPrice, originalJson)
};

struct IAPShop {
	std::string locationCode;
	int32_t shopId = 0;
	std::string shopType, originalJson;
	std::vector<IAPProduct> productList;
	// A field must be listed here as well as declared to be part of the record's reading.
	QORN_RECORD(IAPShop, locationCode, shopId, shopType, originalJson, productList)
};
/// Without its products.
std::string toString(const IAPShop &shop);

struct IAPReceipt {
	IAPProduct product;
	std::string iapTransactionId, additionalInfo, originalJson;
	QORN_RECORD(IAPReceipt, product, iapTransactionId, additionalInfo)
};

/// The platform's first store. The game buys through `StoreV2`.
namespace IAP {

inline constexpr Family Api{"IAP"};

void initialize(Answer<std::vector<IAPType>> listener);
void showMarketSelection(Answer<std::vector<IAPType>> listener);
// The second value is the balance.
void getShopInfo(Text locationCode, Answer<IAPShop, int32_t> listener);
void purchase(Text gamePid, Text info, Answer<IAPReceipt> listener);
void restore(Answer<std::vector<IAPReceipt>> listener);
void getBalanceInfo(Answer<int32_t> listener);
void showCharge(Answer<int32_t> listener);
void checkPromotePurchase(Answer<std::string> listener);

} // namespace IAP

} // namespace Tavro::Qorn
