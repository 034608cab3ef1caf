#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Grids/SlotGridView.h"

namespace Tavro {

class Image;
class ItemSlot;

/// A stack in the player's bag, by its id.
class ItemData {
public:
	ItemData(int index, std::string itemId, uint64_t itemUid);

	Record<DBItem> Item() const;
	int64_t Count() const;
	GameData::ItemType ItemType() const;
	/// True for a stack of fragments that is large enough to be combined.
	bool CanCombine() const;

	// Comparisons: negative when x comes first.
	static int SortingIsItemType(const ItemData &x, const ItemData &y, GameData::ItemType itemType);
	static int SortingIsNotItemType(const ItemData &x, const ItemData &y, GameData::ItemType itemType)
	{
		return SortingIsItemType(y, x, itemType);
	}
	static int CompareItemBase(const ItemData &x, const ItemData &y) { return x.ItemId.compare(y.ItemId); }

	int Index;
	std::string ItemId, ShortCutKey;
	/// The screen sets it to 0 for the first entry in its order; that entry gets a short-cut.
	int SortIndex = -1;

private:
	const GameData::ItemSpec *_spec;
};

class ItemGridCell : public SlotGridCell<ItemData, ContextItemSingleSelection> {
public:
	void Describe(Description &d) override;
	void Initialize() override;
	void UpdateContent(const std::shared_ptr<ItemData> &entry) override;
	/// Shows the dot once for new copies, and always for fragments that can be combined.
	void UpdateRedDot(const ItemData &entry);
	void Trigger() override;
	void Clear();

	Ref<Tavro::ItemSlot> ItemSlot;
	Ref<Image> RedDot;
};

class ItemGridView : public SelectionGridView<ItemData, ContextItemSingleSelection, &ItemData::ItemId> {
public:
	void Describe(Description &d) override;

	Entry GetItemData(int index) const { return GetData(index); }
	Entry GetItemData(std::string_view id) const { return GetData(id); }
	Entry SelectedItemData() const { return SelectedData(); }
};

} // namespace Tavro
