#pragma once

#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Popup/MessagePopup.h"

namespace Tavro {

/// A message box whose yes button pays a price.
class CurrencyMessagePopup : public MessagePopup {
public:
	void Describe(Description &d) override;

	void InvalidateCurrencyDual(const std::string &title, const PriceList &currencies, const std::string &message,
	                            MessagePopupCallback callback, bool forceToAnswer);

	Ref<CurrencyButton> YesCurrencyButton;
};

} // namespace Tavro
