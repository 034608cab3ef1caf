#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Grids/SlotGridView.h"

namespace Tavro {

class EquipGridCell;
class EquipItemSlot;

/// A piece of equipment in a grid, with the marks that its screen gave it. A mark is seen as soon as it is set.
class EquipCellData {
public:
	/// Receives the clicked piece's id, and whether it is at its highest level.
	using OnPick = Tavro::Callback<const std::string &, bool>;
	EquipCellData(Record<DBEquip> equip, OnPick callback) : Equip(std::move(equip)), Callback(std::move(callback)) {}
	/// A fake piece for a guide, at the highest level of its grade.
	EquipCellData(uint64_t uid, std::string tutorialId, OnPick callback);

	bool IsTutorialEquip() const { return _tutorialEquipUid; }
	const std::string &Dbid() const { return Equip ? Equip->Dbid() : _tutorialEquipDbid; }
	uint64_t Uid() const { return Equip ? Equip->Uid() : _tutorialEquipUid; }
	uint32_t Level() const;
	uint32_t Grade() const;

	bool IsSelected() const { return _isSelected; }
	void SetSelected(bool selected) { Mark(_isSelected, selected); }
	bool IsChecked() const { return _isChecked; }
	void SetChecked(bool checked) { Mark(_isChecked, checked); }
	/// Only affects the look: clicks are still reported.
	bool Disabled() const { return _disabled; }
	void SetDisabled(bool disabled) { Mark(_disabled, disabled); }
	bool ShowUpgradeStatus() const { return _showUpgradeStatus; }
	void SetShowUpgradeStatus(bool show) { Mark(_showUpgradeStatus, show); }

	Record<DBEquip> Equip;
	OnPick Callback;
	/// The cell that currently shows this entry, if any.
	Ref<EquipGridCell> Cell;
	int Index = 0;
	std::string ShortCutKey;
	/// The index of the first entry that gets a short-cut.
	int ShortCutStart = 0;

private:
	void Mark(bool &mark, bool set);

	bool _isSelected = false, _isChecked = false, _disabled = false, _showUpgradeStatus = false;
	uint64_t _tutorialEquipUid = 0;
	std::string _tutorialEquipDbid;
};

class EquipGridCell : public SlotGridCell<EquipCellData> {
public:
	void Describe(Description &d) override;
	void UpdateContent(const std::shared_ptr<EquipCellData> &entry) override;
	void ShowMarks();
	void Trigger() override;

	Ref<EquipItemSlot> EquipSlot;

private:
	std::shared_ptr<EquipCellData> _data;
};

class EquipGridView : public SlotGridView<EquipCellData> {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
