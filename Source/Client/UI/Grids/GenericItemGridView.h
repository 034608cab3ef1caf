/*
 * Declares a grid of items with a single choice, and its cell. The last template argument of the
 * grid makes `Dbid` the id by which entries are found and selected. The cell asks the shared
 * context with the same id, so the two must agree.
 */
#pragma once

#include "Client/UI/Grids/SlotGridView.h"
#include "Client/UI/Slots/GenericItemData.h"

namespace Tavro {

class GenericItemSlot;

class GenericItemGridCell : public SlotGridCell<GenericItemData, ContextItemSingleSelection> {
public:
	void Describe(Description &d) override;
	void Initialize() override;
	void UpdateContent(const std::shared_ptr<GenericItemData> &entry) override;
	// `UpdateContent` calls it only with a slot in place, after the item is set, so an override
	// may use `ItemSlot` unchecked.
	virtual void UpdateCover(const GenericItemData &entry);
	void Trigger() override;
	void Clear();

	Ref<GenericItemSlot> ItemSlot;
};

/// A grid for items, currencies and stones of all kinds.
class GenericItemGridView : public SelectionGridView<GenericItemData, ContextItemSingleSelection, &GenericItemData::Dbid> {
public:
	void Describe(Description &d) override;

	Entry GetGenericItemData(int index) const { return GetData(index); }
	Entry GetGenericItemData(std::string_view id) const { return GetData(id); }
	Entry SelectedGenericItemData() const { return SelectedData(); }
};

} // namespace Tavro
