/*
 * Fills a slot from an item entry and sends its clicks to the context that the grid's cells share.
 */
#include "GenericItemGridView.h"

#include "Client/UI/Slots/GenericItemSlot.h"

namespace Tavro {

DESCRIBE(GenericItemGridCell, Component, ItemSlot)
DESCRIBE(GenericItemGridView, RecyclingList, GridCellTemplate)

void GenericItemGridCell::Initialize()
{
	HearClicks(ItemSlot);
}

void GenericItemGridCell::UpdateContent(const std::shared_ptr<GenericItemData> &entry)
{
	// `Clear` is also reached without a slot, so it has to check `ItemSlot` itself.
	if(!entry || !ItemSlot)
		return Clear();
	ItemSlot->Show();
	ItemSlot->SetItem(entry);
	ItemSlot->SetSelected(Shared->IsSelected(entry->Dbid));
	UpdateCover(*entry);
	entry->Check();
}

// Uncovers at each update, since a reused slot may still be covered for its former entry.
void GenericItemGridCell::UpdateCover(const GenericItemData &)
{
	ItemSlot->SetCovered(false);
}

void GenericItemGridCell::Trigger()
{
	TellClick(ItemSlot);
}

void GenericItemGridCell::Clear()
{
	ItemSlot.If([](BaseSlot &slot) { slot.Clear(); });
}

} // namespace Tavro
