#pragma once

#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Engine/UI/CellList.h"

namespace Tavro {

class BaseSlot;
enum class CombatSettingType : int32_t;

/// Where in the view an entry comes to rest.
enum class Alignment { Upper = 0, Middle = 1, Lower = 2 };

/// The context that a grid's cells share: the selected entry and the click callback.
class ContextItemSingleSelection {
public:
	/// Empty while nothing is chosen.
	std::string SelectedId() const { return _selectedIds.empty() ? "" : _selectedIds.front(); }
	bool IsSelected(std::string_view id) const { return std::ranges::find(_selectedIds, id) != _selectedIds.end(); }
	// Both return whether anything changed.
	bool AddSelection(const std::string &id);
	/// Selects an entry; deselects it if it is selected and `CanDeselect` is set.
	bool UpdateSelection(const std::string &id);
	void ClearSelection() { _selectedIds.clear(); }
	void Clear() { ClearSelection(); }

	/// Receives the index of the entry and the slot that shows it.
	Callback<int, BaseSlot &> OnCellClicked;
	bool CanDeselect = false;

protected:
	std::vector<std::string> _selectedIds;
	size_t _maxSelection = 1;
	bool _canOverwrite = true;
};

/// Also holds whose loadout the grid belongs to.
class ContextSingleSelection : public ContextItemSingleSelection {
public:
	bool CoverMaxLevelSkill = false;
	Tavro::CombatSettingType CombatSettingType{};
	std::string CharacterId;
};

class ContextMultiSelection : public ContextSingleSelection {
public:
	const std::vector<std::string> &SelectedIds() const { return _selectedIds; }
	size_t &MaxSelection() { return _maxSelection; }
	/// When the selection is full, a new entry replaces the last one.
	bool &CanOverwrite() { return _canOverwrite; }
};

/// Gives a cell a short-cut tag for guides and links: its key and its place. An empty key removes the tag, since cells are
/// reused for other entries.
void TagCell(Object &cell, const std::string &key, int place);

/// Shows one entry of a grid in a slot.
template <class Data, class Context = CellContext>
class SlotGridCell : public Cell<std::shared_ptr<Data>, Context>, public IShortCutTrigger {
public:
	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override { _interactable = interactable; }
	/// A recycled cell gives up its tag, or it would take it from another cell when it is reused.
	void OnDisable() override
	{
		if(!this->Owner().IsActiveSelf())
			TagCell(this->Owner(), "", 0);
	}

protected:
	/// Tags the cell if its entry is among the first `count`.
	void Tag(const std::string &key, int place, int count = 1)
	{
		TagCell(this->Owner(), place >= 0 && place < count ? key : "", place);
	}
	void TellClick(const auto &slot)
	{
		if(slot && this->Shared)
			this->Shared->OnCellClicked(this->Index, *slot);
	}
	void HearClicks(const auto &slot)
	{
		if(slot)
			slot->OnClickListeners.Add({this, [this](BaseSlot &clicked) { this->Shared->OnCellClicked(this->Index, clicked); }});
	}

private:
	bool _interactable = true;
};

/// One of the player's collections, as rows of slots. Its screen makes the entries, in their order, and hands them to
/// `UpdateContents`; the grid neither filters nor sorts.
template <class Data, class Context = CellContext> class SlotGridView : public CellList<std::shared_ptr<Data>, Context> {
public:
	/// Hides the template of the cells, also before the grid was first seen.
	void Init() { RecyclingList::OnCreate(); }

	using RecyclingList::JumpTo;
	static float GetAlignment(Alignment alignment)
	{
		return alignment == Alignment::Upper ? 0 : alignment == Alignment::Lower ? 1 : .5f;
	}
	void ScrollTo(int index, float duration, Ease easing, Alignment alignment = Alignment::Middle)
	{
		RecyclingList::ScrollTo(index, duration, easing, GetAlignment(alignment));
	}
	void ScrollTo(int index) { ScrollTo(index, .2f, Ease::Linear); }
	void ScrollToTop() { JumpTo(0); }
	void JumpTo(int index, Alignment alignment) { JumpTo(index, GetAlignment(alignment)); }

	int StartAxisCellCount() const { return this->Columns; }
	void SetPaddingTop(float padding) { this->Owner().Padding.top = padding; }
	void SetPaddingBottom(float padding) { this->Owner().Padding.bottom = padding; }
	void SetSpacingX(float spacing) { this->ColumnGap = spacing; }
	void SetSpacingY(float spacing)
	{
		this->Gap = spacing;
		this->Relayout();
	}

	/// The first child, unless the template names another.
	Ref<Object> GridCellTemplate;

protected:
	Ref<Object> Template() const override { return GridCellTemplate ? GridCellTemplate : RecyclingList::Template(); }
};

/// A grid in which one entry is chosen, by its id. The choice outlives the entries, until it is cleared.
template <class Data, class Context, std::string Data::*Id> class SelectionGridView : public SlotGridView<Data, Context> {
public:
	using Entry = std::shared_ptr<Data>;

	void OnCellClicked(Callback<int, BaseSlot &> callback) { this->Shared.OnCellClicked = std::move(callback); }
	void SetCanDeselect(bool canDeselect) { this->Shared.CanDeselect = canDeselect; }
	// These two do not redraw the cells.
	void ClearSelection() { this->Shared.ClearSelection(); }
	void Clear() { ClearSelection(); }

	std::string SelectedId() const { return this->Shared.SelectedId(); }
	bool IsSelected(std::string_view id) const { return this->Shared.IsSelected(id); }
	/// Returns whether the entry is selected now.
	bool AddSelection(const std::string &id) { return IsSelected(id) || RefreshIf(this->Shared.AddSelection(id)); }
	/// Returns whether the selection changed.
	bool UpdateSelection(const std::string &id) { return RefreshIf(this->Shared.UpdateSelection(id)); }

	using SlotGridView<Data, Context>::GetData;
	Entry GetData(std::string_view id) const
	{
		for(const Entry &entry : this->Entries())
			if(entry && (*entry).*Id == id)
				return entry;
		return nullptr;
	}
	Entry SelectedData() const { return GetData(SelectedId()); }
	/// 0 for an entry that is not in the grid.
	int IndexOf(const Entry &entry) const
	{
		const auto found = std::ranges::find(this->Entries(), entry);
		return found == this->Entries().end() ? 0 : int(found - this->Entries().begin());
	}

private:
	bool RefreshIf(bool hasChanged)
	{
		if(hasChanged)
			this->Refresh();
		return hasChanged;
	}
};

} // namespace Tavro
