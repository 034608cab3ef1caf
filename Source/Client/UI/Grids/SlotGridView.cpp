/*
 * Keeps the selection that a grid's cells share and gives cells their short-cut tags.
 */
#include "SlotGridView.h"

#include "Client/UI/ShortCut/TavroShortCut.h"

namespace Tavro {

bool ContextItemSingleSelection::AddSelection(const std::string &id)
{
	if(IsSelected(id))
		return false;
	// With a maximum of 1, choosing B after A replaces A; with 3, a fourth id replaces the one at
	// index 2.
	if(_selectedIds.size() < _maxSelection)
		_selectedIds.push_back(id);
	else if(_canOverwrite && _maxSelection)
		_selectedIds[_maxSelection - 1] = id;
	else
		return false;
	return true;
}

bool ContextItemSingleSelection::UpdateSelection(const std::string &id)
{
	// A selected id is refused by `AddSelection` and then erased if allowed. An id refused because
	// the selection is full is not in the list, so erasing removes nothing and the result is
	// false.
	return AddSelection(id) || (CanDeselect && std::erase(_selectedIds, id));
}

void TagCell(Object &cell, const std::string &key, int place)
{
	const std::string tag = key.empty() ? "" : key + std::to_string(place);
	// A cell without the component counts as untagged, so an empty tag does not create one.
	if(const Ref<TavroShortCut> former = cell.Get<TavroShortCut>(); former ? former->ShortcutTag == tag : tag.empty())
		return;
	// It gives up its former name while it is off.
	TavroShortCut &shortCut = cell.Require<TavroShortCut>();
	shortCut.SetEnabled(false);
	shortCut.ShortcutTag = tag;
	shortCut.SetEnabled(true);
}

} // namespace Tavro
