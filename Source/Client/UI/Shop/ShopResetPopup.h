#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class CurrencyButton;

/// Confirms a paid restock of a shop; the price rises each time.
class ShopResetPopup : public TavroPopup {
public:
	void Describe(Tavro::Description &d) override;

	using TavroPopup::Invalidate;
	/// Closes at once when no restock is left. `callback` runs after the shop was restocked.
	void Invalidate(GameData::ShopType type, const DBShopInfo *shopInfo, Callback<> callback);
	void OnReset(bool use);

	Ref<Object> Frame;
	Ref<TavroText> Description, RemainCount;
	Ref<CurrencyButton> ResetButton;

private:
	GameData::ShopType _type = GameData::Shop_None;
	Callback<> _callback;
	Errand _reset;
};

} // namespace Tavro
