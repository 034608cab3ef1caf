/*
 * Puts a price on the yes button of a message box. The button reports whether the price was paid,
 * and that alone decides between the yes and the close of the box.
 */
#include "CurrencyMessagePopup.h"

namespace Tavro {

DESCRIBE(CurrencyMessagePopup, MessagePopup, YesCurrencyButton)

void CurrencyMessagePopup::InvalidateCurrencyDual(const std::string &title, const PriceList &currencies,
                                                  const std::string &message, MessagePopupCallback callback, bool forceToAnswer)
{
	// Going to the gem shop does not count as a yes.
	YesCurrencyButton.If([&](CurrencyButton &button) {
		button.Invalidate(TextDataManager::GetText("lang.common.check"), currencies, {this, [this](bool isPaid) {
			                                                                              if(isPaid)
				                                                                              OnYes();
			                                                                              else
				                                                                              OnClose();
		                                                                              }});
	});
	// The base box takes over `callback` here; the button reaches the box only through `OnYes` and
	// `OnClose`.
	InvalidateDual(title, "", &currencies, message, std::move(callback), forceToAnswer);
}

} // namespace Tavro
