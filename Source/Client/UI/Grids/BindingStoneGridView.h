/*
 * Declares the entry, cell and grid for binding stones. The entry wraps a record and adds derived
 * values; the cell shows one entry at a time, and the grid tracks the selection by DbId, so that
 * key identifies an entry even after its record is replaced.
 */
#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Grids/SlotGridView.h"

namespace Tavro {

class BindingStoneSlot;
class TavroText;

/// A binding stone of the player, and what its next level takes.
class BindingStoneData : public std::enable_shared_from_this<BindingStoneData> {
public:
	using OnPick = Callback<const std::shared_ptr<BindingStoneData> &>;
	BindingStoneData(int index, const Record<DBBindingStone> &stone, OnPick callback);
	/// Takes a newer record. Null changes nothing.
	void UpdateData(const Record<DBBindingStone> &stone);

	// This and the getters below read the current record and give 0 without one.
	uint32_t Grade() const { return BindingStone ? BindingStone->Grade() : 0; }
	int Level() const { return BindingStone ? BindingStone->Level() : 0; }
	uint64_t Uid() const { return BindingStone ? BindingStone->Uid() : 0; }
	int64_t Count() const { return BindingStone ? BindingStone->Count() : 0; }
	uint32_t GoldCount() const { return _gradeSpec ? _gradeSpec->EnhanceGoldCount() : 0; }
	// Grows linearly with the level: a grade value of 5 at level 3 gives 15.
	int64_t Domination() const { return _gradeSpec ? _gradeSpec->DominationValue() * Level() : 0; }
	bool CheckUpgradable() const;
	static bool IsNew(const DBBindingStone *stone);
	void DeleteNew();
	// The entry must be owned by a shared_ptr, or shared_from_this throws.
	void Trigger() { _callback(shared_from_this()); }

	int Index;
	std::string DbId;
	Record<DBBindingStone> BindingStone;
	std::string ShortCutKey;
	// Computed by UpdateData, so they keep their values until it runs again with a record.
	bool Upgradable = false, LevelMax = false;

private:
	// Looked up by the grade of the record in UpdateData. While it is null, GoldCount and
	// Domination give 0.
	const GameData::BindingStoneGradeInfoSpec *_gradeSpec = nullptr;
	OnPick _callback;
};

class BindingStoneGridCell : public SlotGridCell<BindingStoneData, ContextSingleSelection> {
public:
	void Describe(Description &d) override;
	void Initialize() override;
	void UpdateContent(const std::shared_ptr<BindingStoneData> &entry) override;
	void Trigger() override;
	void Clear();

	Ref<BindingStoneSlot> Slot;
	Ref<TavroText> Name;

private:
	std::shared_ptr<BindingStoneData> _data;
};

class BindingStoneGridView : public SelectionGridView<BindingStoneData, ContextSingleSelection, &BindingStoneData::DbId> {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
