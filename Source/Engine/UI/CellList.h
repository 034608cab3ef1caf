#pragma once

#include "Engine/UI/RecyclingList.h"

namespace Tavro {

/// The default context that a list's cells share: the selection and the click callback.
struct CellContext {
	int SelectedIndex = -1;
	Callback<int> OnCellClicked;
};

/// A recycled cell that shows one entry of a list at a time. Keep lasting state in the entry or in the context.
template <class Entry, class Context = CellContext> class Cell : public Component {
public:
	/// Once, when the list has made the cell.
	virtual void Initialize() {}
	virtual void UpdateContent(const Entry &entry) = 0;
	/// Called in every frame with the normalized position of the cell's centre in the view, from the top.
	virtual void UpdatePosition(float) {}

	int Index = -1;
	Tavro::Ref<RecyclingList> List;
	/// The context, owned by the list.
	Context *Shared = nullptr;
};

/// A recycling list of records, each shown by a cell: the component of that kind on the template.
///   class FriendScrollView : public CellList<std::shared_ptr<FriendData>, FriendContext> ...
///   DESCRIBE(FriendScrollView, RecyclingList)
template <class EntryType, class ContextType = CellContext> class CellList : public RecyclingList {
public:
	using Entry = EntryType;
	using Context = ContextType;

	/// Replaces all entries and keeps the scroll position.
	void UpdateContents(std::vector<Entry> entries)
	{
		_entries = std::move(entries);
		Show(int(_entries.size()));
	}
	const std::vector<Entry> &Entries() const { return _entries; }
	int DataCount() const { return int(_entries.size()); }
	/// A default entry for an index out of range.
	Entry GetData(int index) const { return index >= 0 && index < DataCount() ? _entries[index] : Entry(); }

	ContextType Shared;

protected:
	void Fill(int index, Object &row) override
	{
		if(auto cell = row.Get<Cell<Entry, Context>>()) {
			cell->Index = index;
			if(!cell->Shared) {
				cell->List = *this;
				cell->Shared = &Shared;
				cell->Initialize();
			}
			cell->UpdateContent(_entries[index]);
		}
	}
	void Place(Object &row, float middle) override
	{
		if(auto cell = row.Get<Cell<Entry, Context>>())
			cell->UpdatePosition(middle);
	}

private:
	std::vector<Entry> _entries;
};

} // namespace Tavro
