#pragma once

#include "Client/UI/Equipment/Wardrobe.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

class EquipDetailInfoSection;

/// Lists all pieces for one equipment slot in detail, to choose the one to wear.
class EquipChangePopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(GameData::EquipType type, Callback<> callback);
	void OnClickOk();

	Ref<EquipDetailInfoSection> CurrentEquipItem, InventoryElem;
	Ref<Object> NoEquipMessage, InventoryRoot;
	Ref<TavroButton> OkButton;

private:
	void OnEquipSelected(EquipDetailInfoSection &block, const std::string &equipId, bool selected);

	Wardrobe _wardrobe;
	Rows<EquipDetailInfoSection> _slots;
	Ref<EquipDetailInfoSection> _selectedBlock;
	std::string _selectedEquip;
	GameData::EquipType _type{};
	Callback<> _callback;
};

} // namespace Tavro
