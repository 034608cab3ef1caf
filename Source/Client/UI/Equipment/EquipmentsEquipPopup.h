#pragma once

#include "Client/UI/Equipment/EquipDetailInfoSection.h"
#include "Client/UI/Equipment/Wardrobe.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class TavroToggleGroup;

/// The equipment manager: a tab for each slot type, with the worn piece, a picked piece to compare it with, and a grid of the
/// others. The grid shrinks while two pieces are compared.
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
	/// The tabs are in the order of `EquipType`.
	void OnTab(int index);
	void OnBack() { Close(); }
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	Ref<EquipDiffSection> CurrentEquip, SelectedEquip;
	Ref<Object> CurrentNone, SelectNone, NoEquip, GridTransform;
	Ref<TavroToggleGroup> Tabs;
	Ref<EquipGridView> GridView;
	float ShrinkDuration = .15f, ExpandDuration = .15f;

private:
	/// `changed`: the worn piece was replaced. `inflateImmediate`: the grid grows back without an animation.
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
