/*
 * Sends the store requests of the IAP family and has the answers turned into shops, receipts,
 * market lists or balances. Every request takes a listener, and the names after it pick the
 * answer's fields in the order of its parameters.
 */
#include "IAP.h"

namespace Tavro::Qorn {

// Appends the markets it knows in the order given and does not clear the list first.
void Read(const Json &from, std::vector<IAPType> &to)
{
	for(Text name : Value<std::vector<std::string>>(from))
		if(const auto market = Member<IAPType>(name))
			to.push_back(*market);
}

std::string toString(const IAPShop &shop)
{
	return "IAPShop {\n" + ListFields(shop, {"locationCode", "shopId", "shopType", "originalJson"});
}

void IAP::initialize(Answer<std::vector<IAPType>> listener)
{
	Api.Ask("initialize", {}, listener, "iapTypeList");
}

void IAP::showMarketSelection(Answer<std::vector<IAPType>> listener)
{
	Api.Ask("showMarketSelection", {}, listener, "iapTypeList");
}

void IAP::getShopInfo(Text locationCode, Answer<IAPShop, int32_t> listener)
{
	// Two fields answer this: iapShop fills the shop and balance the number after it.
	Api.Ask("getShopInfo", {{"locationCode", locationCode}}, listener, "iapShop", "balance");
}

void IAP::purchase(Text gamePid, Text info, Answer<IAPReceipt> listener)
{
	// The native method is purchaseReceipt, not purchase; restore likewise calls restoreReceipt.
	Api.Ask("purchaseReceipt", {{"pid", gamePid}, {"additionalInfo", info}}, listener, "iapReceipt");
}

void IAP::restore(Answer<std::vector<IAPReceipt>> listener)
{
	Api.Ask("restoreReceipt", {}, listener, "receiptList");
}

void IAP::getBalanceInfo(Answer<int32_t> listener)
{
	Api.Ask("getBalanceInfo", {}, listener, "balance");
}

void IAP::showCharge(Answer<int32_t> listener)
{
	Api.Ask("showCharge", {}, listener, "balance");
}

void IAP::checkPromotePurchase(Answer<std::string> listener)
{
	Api.Ask("checkPromotePurchase", {}, listener, "gamePid");
}

} // namespace Tavro::Qorn
