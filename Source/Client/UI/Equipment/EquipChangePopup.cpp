/*
 * Shows the worn piece of one equipment type above a list of the owned ones, and equips the one
 * the player picks. Each row reports its selection to OnEquipSelected, which keeps at most one row
 * selected and enables the OK button. OnClickOk then sends the choice through _wardrobe.
 */
#include "EquipChangePopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Equipment/EquipDetailInfoSection.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(EquipChangePopup, TavroPopup, CurrentEquipItem, InventoryElem, NoEquipMessage, InventoryRoot, OkButton, OnClickOk)

void EquipChangePopup::Invalidate(GameData::EquipType type, Callback<> callback)
{
	UserManager &user = *UserManager::Instance();
	_type = type;
	_callback = std::move(callback);
	_selectedEquip.clear();
	SetInteractable(OkButton, false);
	CurrentEquipItem.If([&](EquipDetailInfoSection &block) {
		if(const Record<DBEquip> worn = user.GetCurrentEquipForSlot(type))
			block.Invalidate(worn, {}, true);
		else
			block.ShowDefaultIcon(type);
	});
	const auto fill = [this](EquipDetailInfoSection &block, const Record<DBEquip> &equip) {
		block.Invalidate(equip, {this, [this, &block](const std::string &id, bool on) { OnEquipSelected(block, id, on); }}, true);
	};
	const auto owned = user.EquipInventory.find(type);
	// A type without an entry in the inventory gives an empty list, which brings up NoEquipMessage
	// below.
	_slots.Rebuild(InventoryElem, owned == user.EquipInventory.end() ? RecordList<DBEquip>() : owned->second, fill,
	               InventoryRoot);
	SetActive(NoEquipMessage, _slots.empty());
}

void EquipChangePopup::OnEquipSelected(EquipDetailInfoSection &block, const std::string &equipId, bool selected)
{
	// DeSelect calls back into this method with false, which clears the selection and disables the
	// button. The former row must therefore go first; done later, it would wipe out the new
	// choice.
	if(selected)
		_selectedBlock.If([](EquipDetailInfoSection &former) { former.DeSelect(); });
	_selectedBlock = selected ? &block : nullptr;
	_selectedEquip = selected ? equipId : "";
	SetInteractable(OkButton, selected);
}

void EquipChangePopup::OnClickOk()
{
	if(_selectedEquip.empty())
		return;
	if(UserManager::Instance()->IsEquipped(_selectedEquip))
		return Toast("lang.toast.equip.equipped");
	// The caller's callback and the delayed close wait for the completion handler, so the popup
	// stays open until then.
	_wardrobe.Equip(_type, _selectedEquip, [this] {
		_callback();
		CloseAfter(.1f);
	});
}

} // namespace Tavro
