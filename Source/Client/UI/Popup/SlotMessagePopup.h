#pragma once

#include "Client/UI/Currency/CurrencyMessagePopup.h"

namespace Tavro {

struct GenericItemData;
class GenericItemSlot;

/// A question about one thing, which it shows. Its yes has a price.
class SlotMessagePopup : public CurrencyMessagePopup {
public:
	void Describe(Description &d) override;

	/// Opens it over everything.
	static void Ask(const std::string &title, const PriceList &currencies, const std::string &message,
	                const std::shared_ptr<GenericItemData> &slotData, MessagePopupCallback handler);

	Ref<GenericItemSlot> Slot;
};

} // namespace Tavro
