#include "ShopResetPopup.h"

#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Shops.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(ShopResetPopup, TavroPopup, Frame, Description, RemainCount, ResetButton)

void ShopResetPopup::Invalidate(ShopType type, const DBShopInfo *shopInfo, Callback<> callback)
{
	SetActive(Frame, false);
	if(!shopInfo)
		return Close();
	const Restock next = GetRestock(GetResetInfo(*shopInfo, type).ResetCount());
	if(!next.Price || next.Left <= 0) {
		Toast("lang.shop.desc.restock.no_more");
		return Close();
	}
	_type = type;
	_callback = std::move(callback);
	SetActive(Frame, true);
	SetLang(RemainCount, "lang.shop.reset.count", next.Left);
	SetLang(Description, type == Shop_Market        ? "lang.shop.desc.restock.ask"
	                     : type == Shop_BlackMarket ? "lang.shop.desc.black_market.restock.ask"
	                                                : "lang.shop.desc.ancient_market.restock.ask");
	Fill(ResetButton, Lang("lang.shop.restock"), next.Price->Currencies(),
	     TavroType::FunctionBoolParam(this, [this](bool use) { OnReset(use); }));
}

void ShopResetPopup::OnReset(bool use)
{
	if(!use)
		return Close();
	auto request = OwnRequest<Protocol::ReqShopReset>();
	request.SetShopType(_type);
	_reset.Send(request, [this](const auto &) {
		_callback();
		Close();
	});
}

} // namespace Tavro
