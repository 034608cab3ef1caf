#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Engine/Objects/Ref.h"

namespace Tavro {

class EquipGridView;
class EquipCellData;

/// Shared by the equipment screens: lists the pieces for a slot, and equips and unequips them. Make it a member of the screen.
class Wardrobe {
public:
	/// Both call `done` when the server has confirmed.
	void Equip(GameData::EquipType type, const std::string &equipId, std::function<void()> done);
	void Unequip(GameData::EquipType type, std::function<void()> done);

	/// Fills a grid with the unworn pieces of a slot type. False when there are none.
	bool ShowSpares(const Ref<EquipGridView> &grid, GameData::EquipType type, const Callback<const std::string &, bool> &onPick);
	/// Selects this piece in the grid, and no other.
	void Mark(const std::string &equipId);
	/// 0 for a piece that is not in the grid.
	int IndexOf(const std::string &equipId) const;
	/// The piece with this id. Null while the server works on it, which a toast explains.
	static Record<DBEquip> Pick(const std::string &equipId);
	/// Opens the refinery for the piece's next upgrade. The callback receives whether anything was changed there.
	static void Refine(const std::string &equipId, Callback<bool> onRefineryResult);

private:
	Errand _errand;
	std::vector<std::shared_ptr<EquipCellData>> _equipList;
};

} // namespace Tavro
