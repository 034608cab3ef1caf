#pragma once

#include "Engine/UI/CellList.h"

namespace Tavro {

/// A cell list that selects the entry to which it is scrolled.
template <class Entry, class Context = CellContext> class SelectingList : public CellList<Entry, Context> {
public:
	void ScrollTo(int index, float seconds, Ease ease = Ease::InOutQuint, float place = .5f)
	{
		if(std::exchange(this->Shared.SelectedIndex, index) != index)
			this->Refresh();
		RecyclingList::ScrollTo(index, seconds, ease, place);
	}
	void JumpTo(int index, float place = .5f) { ScrollTo(index, 0, Ease::Linear, place); }
};

} // namespace Tavro
