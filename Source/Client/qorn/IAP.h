#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

NAMED_ENUM(IAPType, APPLE_APPSTORE = 1, GOOGLE_PLAYSTORE = 2, QORN_VAXI = 3, ONESTORE = 4)

/// Without the markets that nobody knows.
inline void Read(const Json &from, std::vector<IAPType> &to)
{
	for(Text name : Value<std::vector<std::string>>(from))
		if(const auto market = Member<IAPType>(name))
			to.push_back(*market);
}

struct IAPProduct {
	std::string gamePid, marketPid, currency;
	double price = 0;
	std::string displayPrice, originalJson;
	QORN_FIELDS(gamePid, marketPid, currency, price, displayPrice, originalJson)
};

struct IAPShop {
	std::string locationCode;
	int32_t shopId = 0;
	std::string shopType, originalJson;
	std::vector<IAPProduct> productList;
	QORN_FIELDS(locationCode, shopId, shopType, originalJson, productList)
};

struct IAPReceipt {
	IAPProduct product;
	std::string iapTransactionId, additionalInfo, originalJson;
	QORN_FIELDS(product, iapTransactionId, additionalInfo)
};

/// The platform's first store. The game buys through `StoreV2`.
namespace IAP {

inline constexpr Family Api{"IAP"};

// clang-format off
inline void initialize(Answer<std::vector<IAPType>> listener) { Api.Ask("initialize", {}, listener, "iapTypeList"); }
inline void showMarketSelection(Answer<std::vector<IAPType>> listener) { Api.Ask("showMarketSelection", {}, listener, "iapTypeList"); }
inline void getShopInfo(Text locationCode, Answer<IAPShop, int32_t> listener) { Api.Ask("getShopInfo", {{"locationCode", locationCode}}, listener, "iapShop", "balance"); }
inline void purchase(Text gamePid, Text info, Answer<IAPReceipt> listener) { Api.Ask("purchaseReceipt", {{"pid", gamePid}, {"additionalInfo", info}}, listener, "iapReceipt"); }
inline void restore(Answer<std::vector<IAPReceipt>> listener) { Api.Ask("restoreReceipt", {}, listener, "receiptList"); }
inline void getBalanceInfo(Answer<int32_t> listener) { Api.Ask("getBalanceInfo", {}, listener, "balance"); }
inline void showCharge(Answer<int32_t> listener) { Api.Ask("showCharge", {}, listener, "balance"); }
inline void checkPromotePurchase(Answer<std::string> listener) { Api.Ask("checkPromotePurchase", {}, listener, "gamePid"); }
// clang-format on

} // namespace IAP

} // namespace Tavro::Qorn
