#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Engine/Objects/Ref.h"

namespace Tavro {

class EquipGridView;
class EquipCellData;

/// What all screens have in common on which the hero is dressed: the pieces that he could wear in one place, and putting
/// them on and off. A member of its screen.
class Wardrobe {
public:
	/// Both tell when the server has done it.
	void Equip(GameData::EquipType type, const std::string &equipId, std::function<void()> done);
	void Unequip(GameData::EquipType type, std::function<void()> done);

	/// Fills a grid with the pieces of a place that the hero doesn't wear. False when there are none.
	bool ShowSpares(const Ref<EquipGridView> &grid, GameData::EquipType type, const Callback<const std::string &, bool> &onPick);
	/// This one of them and no other; none without an id.
	void Mark(const std::string &equipId);
	/// 0 for one that isn't among them.
	int IndexOf(const std::string &equipId) const;
	/// The player's piece, unless it is needed elsewhere, which he is told.
	static Record<DBEquip> Pick(const std::string &equipId);
	/// Takes a piece to the refinery, to the anvil for its next step. The callback hears whether anything was done there.
	static void Refine(const std::string &equipId, Callback<bool> onRefineryResult);

private:
	Errand _errand;
	std::vector<std::shared_ptr<EquipCellData>> _equipList;
};

} // namespace Tavro
