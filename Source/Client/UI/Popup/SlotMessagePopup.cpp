#include "SlotMessagePopup.h"

#include "Client/UI/Slots/GenericItemSlot.h"

namespace Tavro {

DESCRIBE(SlotMessagePopup, MessagePopup, Slot)

void SlotMessagePopup::InvalidateSingle(const std::string &title, const std::string &subTitle, const PriceList *currencies,
                                        const std::string &message, const std::shared_ptr<GenericItemData> &slotData,
                                        MessagePopupCallback callback)
{
	MessagePopup::InvalidateSingle(title, subTitle, currencies, message, std::move(callback), false);
	Slot.If([&](GenericItemSlot &slot) { slot.SetItem(slotData); });
}

void SlotMessagePopup::InvalidateDual(const std::string &title, const std::string &subTitle, const PriceList *currencies,
                                      const std::string &message, const std::shared_ptr<GenericItemData> &slotData,
                                      MessagePopupCallback callback)
{
	MessagePopup::InvalidateDual(title, subTitle, currencies, message, std::move(callback), false);
	Slot.If([&](GenericItemSlot &slot) { slot.SetItem(slotData); });
}

} // namespace Tavro
