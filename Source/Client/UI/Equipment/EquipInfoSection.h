#pragma once

#include "Client/UI/Equipment/Wardrobe.h"
#include "Engine/Objects/Component.h"

namespace Tavro {

class CombatPointWidget;
class EquipDetailInfoSection;
class TavroText;

/// The details of one equipment slot: the selected piece, the alternatives, and the actions.
class EquipInfoSection : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	/// `equipId`: the worn piece. The callback runs after every change.
	void Invalidate(std::string equipId, GameData::EquipType type, Callback<> callback);
	void EquipSelected(const std::string &equipId);
	void OnEquip();
	void OnUnEquip();
	void OnEnhanceButton();
	void OnSynthesisButton() { OnEnhanceButton(); }

	Ref<Object> SelectedEquipPanel, NothingSelected, NoEquipMessage;
	Ref<TavroText> PlaceName;
	Ref<EquipDetailInfoSection> SelectedEquipItem;
	Ref<EquipGridView> GridView;
	Ref<CombatPointWidget> CombatPoint;
	Ref<Object> EquipButton, EquippedButton, EnhanceButton, SynthesisButton;

private:
	void Refresh();
	void OnEquipUpdate();
	void ShowSelection();
	void OnChanged();

	Wardrobe _wardrobe;
	GameData::EquipType _type{};
	Callback<> _callback;
	std::string _currentEquipId, _selectedEquipId;
	/// Set once the refinery was opened: it may have changed the equipment.
	bool _dirty = false;
};

} // namespace Tavro
