#pragma once

#include "Client/UI/Popup/MessagePopup.h"

namespace Tavro {

struct GenericItemData;
class GenericItemSlot;

/// A message box that shows one item above its message.
class SlotMessagePopup : public MessagePopup {
public:
	void Describe(Description &d) override;

	// `currencies` is null when there are no costs to show.
	void InvalidateSingle(const std::string &title, const std::string &subTitle, const PriceList *currencies,
	                      const std::string &message, const std::shared_ptr<GenericItemData> &slotData,
	                      MessagePopupCallback callback);
	void InvalidateDual(const std::string &title, const std::string &subTitle, const PriceList *currencies,
	                    const std::string &message, const std::shared_ptr<GenericItemData> &slotData,
	                    MessagePopupCallback callback);

	Ref<GenericItemSlot> Slot;
};

} // namespace Tavro
