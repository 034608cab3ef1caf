#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Grids/SlotGridView.h"

namespace Tavro {

class RiftStoneGridCell;
class RiftStoneSlot;

/// A stack of rift stones in a grid, with what its screen sorts by.
class RiftStoneCellData {
public:
	/// Receives the clicked stack's id, and whether it was selected.
	using OnPick = Tavro::Callback<const std::string &, bool>;
	RiftStoneCellData(Record<DBRiftStone> stone, OnPick callback);

	bool IsSelected() const { return _isSelected; }
	void SetSelected(bool selected);

	Record<DBRiftStone> RiftStone;
	OnPick Callback;
	/// The cell that currently shows this entry, if any.
	Ref<RiftStoneGridCell> Cell;
	int Grade = 0;
	int64_t Count = 0;
	uint64_t Timestamp = 0;
	int Index = 0;
	std::string ShortCutKey;

private:
	bool _isSelected = false;
};

class RiftStoneGridCell : public SlotGridCell<RiftStoneCellData> {
public:
	void Describe(Description &d) override;
	void UpdateContent(const std::shared_ptr<RiftStoneCellData> &entry) override;
	void Trigger() override;

	Ref<Tavro::RiftStoneSlot> RiftStoneSlot;

private:
	std::shared_ptr<RiftStoneCellData> _data;
};

class RiftStoneGridView : public SlotGridView<RiftStoneCellData> {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
