#pragma once

#include "Client/UI/Equipment/EquipDetailInfoSection.h"
#include "Client/UI/Equipment/Wardrobe.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class TavroToggleGroup;

/// All of the player's equipment, place by place: what the hero wears stands beside what the player picks from the list.
/// The list gives way while there is something to compare.
class EquipmentsEquipPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override { _around.HideTopBar().HideNavigation(); }
	void OnDisable() override { _around.Restore(); }

	using TavroPopup::Invalidate;
	/// On closing, the callback receives whether anything has changed.
	void Invalidate(Callback<bool> callback) { Invalidate(GameData::ET_Weapon, std::move(callback)); }
	void Invalidate(GameData::EquipType slotType, Callback<bool> callback);
	void EquipSelected(const std::string &equipId);
	/// The tabs are in the order of the places.
	void OnTab(int index);
	void OnBack() { Close(); }
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	Ref<EquipDiffSection> CurrentEquip, SelectedEquip;
	Ref<Object> CurrentNone, SelectNone, NoEquip, GridTransform;
	Ref<TavroToggleGroup> Tabs;
	Ref<EquipGridView> GridView;
	float ShrinkDuration = .15f, ExpandDuration = .15f;

private:
	/// `changed`: the hero wears another piece. `inflateImmediate`: the list doesn't take its time to grow.
	void Invalidate(bool changed, bool inflateImmediate);
	void ShowPanel(const Ref<EquipDiffSection> &panel, const Ref<Object> &none, const std::string &equipId, bool changed);
	void InflateGrid();
	void OnEquipDiff(EquipDiffEvent event, const std::string &equipId);

	float GridHeight(bool isLarge) const;
	void SetGridHeight(float height);
	Routine ResizeGrid(bool toLarge, float duration);
	Routine ExpandGrid();
	Routine ShrinkGrid(int index);

	Wardrobe _wardrobe;
	Surroundings _around;
	GameData::EquipType _equipSlot{};
	std::string _selectedEquipId;
	bool _dirty = false;
	Callback<bool> _callback;
};

} // namespace Tavro
