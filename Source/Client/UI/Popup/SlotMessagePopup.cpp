#include "SlotMessagePopup.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Slots/GenericItemSlot.h"

namespace Tavro {

DESCRIBE(SlotMessagePopup, CurrencyMessagePopup, Slot)

void SlotMessagePopup::Ask(const std::string &title, const PriceList &currencies, const std::string &message,
                           const std::shared_ptr<GenericItemData> &slotData, MessagePopupCallback handler)
{
	const auto box = UIManager::Instance()->OpenPopup<SlotMessagePopup>(UILayer::TopModalLayer);
	if(!box)
		return TavroLog::LogError("Failed to ShowSlotMessageBox : {0} / {1}", title, message);
	box->InvalidateCurrencyDual(title, currencies, message, std::move(handler), false);
	box->Slot.If([&](GenericItemSlot &slot) { slot.SetItem(slotData); });
}

} // namespace Tavro
