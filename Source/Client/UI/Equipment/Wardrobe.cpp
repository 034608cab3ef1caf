#include "Wardrobe.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Screens/Popups.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;
using namespace Tavro::Protocol;

namespace Tavro {

/// The request field of an equipment slot; both requests use the same names. Tells the player and returns null for an invalid
/// type.
static const google::protobuf::FieldDescriptor *FieldOf(const google::protobuf::Message &request, EquipType type)
{
	static constexpr const char *NAMES[] = {"weaponId", "armorId", "helmetId", "cloakId", "gauntletId", "bootsId"};
	if(type >= ET_Weapon && type <= ET_Boots)
		return request.GetDescriptor()->FindFieldByName(NAMES[type - ET_Weapon]);
	UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.error", "lang.toast.equip.slot.wrong");
	return nullptr;
}

void Wardrobe::Equip(EquipType type, const std::string &equipId, std::function<void()> done)
{
	ReqCharacterEquip request;
	const auto *field = FieldOf(request, type);
	if(!field)
		return;
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	request.GetReflection()->SetString(&request, field, equipId);
	UserManager::Instance()->SaveMythrilMiningBonus();
	_errand.Send(request, [done](const auto &) { done(); });
}

void Wardrobe::Unequip(EquipType type, std::function<void()> done)
{
	ReqCharacterUnequip request;
	const auto *field = FieldOf(request, type);
	if(!field)
		return;
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	request.GetReflection()->SetBool(&request, field, true);
	UserManager::Instance()->SaveMythrilMiningBonus();
	_errand.Send(request, [done](const auto &) { done(); });
}

bool Wardrobe::ShowSpares(const Ref<EquipGridView> &grid, EquipType type, const Callback<const std::string &, bool> &onPick)
{
	const UserManager &user = *UserManager::Instance();
	_equipList.clear();
	if(const auto owned = user.EquipInventory.find(type); owned != user.EquipInventory.end())
		for(const Record<DBEquip> &equip : owned->second) {
			if(user.IsEquipped(equip->Dbid()))
				continue;
			const auto cell = std::make_shared<EquipCellData>(equip, onPick);
			cell->SetShowUpgradeStatus(true);
			cell->Index = int(_equipList.size());
			cell->ShortCutKey = "character_equipinfo_slot";
			_equipList.push_back(cell);
		}
	if(grid) {
		grid->UpdateContents(_equipList);
		grid->JumpTo(0);
	}
	return !_equipList.empty();
}

void Wardrobe::Mark(const std::string &equipId)
{
	for(const auto &cell : _equipList)
		cell->SetSelected(cell->Equip->Dbid() == equipId);
}

int Wardrobe::IndexOf(const std::string &equipId) const
{
	for(const auto &cell : _equipList)
		if(cell->Equip->Dbid() == equipId)
			return cell->Index;
	return 0;
}

Record<DBEquip> Wardrobe::Pick(const std::string &equipId)
{
	const Record<DBEquip> equip = UserManager::Instance()->GetEquip(equipId);
	if(!equip || !equip->InTransaction())
		return equip;
	Toast("lang.toast.forge.unable");
	return {};
}

void Wardrobe::Refine(const std::string &equipId, Callback<bool> onRefineryResult)
{
	if(const Record<DBEquip> equip = UserManager::Instance()->GetEquip(equipId))
		PopUp<RefineryPopup, UILayer::LowerLayer>(UserManager::IsMaxLevel(*equip) ? RefineryType::Synthesis
		                                                                          : RefineryType::Enhance,
		                                          equipId, std::move(onRefineryResult));
}

} // namespace Tavro
