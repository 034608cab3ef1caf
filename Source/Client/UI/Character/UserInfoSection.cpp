#include "UserInfoSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Character/CharacterStatViewer.h"
#include "Client/UI/Equipment/EquipInfoSection.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Possessions.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(UserInfoSection, TavroView, CharacterBackground, StatViewer, EquipInfoSection, Prefab, EquipLeft, EquipRight,
         OnExitButton)

static Record<DBEquip> GetEquipForSlot(EquipType equipType, const google::protobuf::RepeatedPtrField<DBEquip> &equips)
{
	for(const DBEquip &equip : equips)
		if(const EquipSpec *spec = GetSpec(equip); spec && spec->type() == equipType)
			return std::make_shared<DBEquip>(equip);
	return {};
}

void UserInfoSection::Invalidate(const Protocol::UserCharacterInfo &userCharacterInfo)
{
	if(!userCharacterInfo.HasCharacter())
		return;
	OnExitButton();
	Fill(StatViewer, userCharacterInfo);
	_outfit.Show({Prefab, EquipLeft, EquipRight},
	             [&](EquipType type) { return GetEquipForSlot(type, userCharacterInfo.Equips()); });
	ShowModel(userCharacterInfo.Character());
}

void UserInfoSection::Invalidate()
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!character)
		return;
	OnExitButton();
	UpdateStats();
	SetCharacterEquips();
	ShowModel(*character);
}

void UserInfoSection::SetCharacterEquips()
{
	_outfit.Show(
	    {Prefab, EquipLeft, EquipRight},
	    Tavro::EquipSlot::OnEquip(this, [this](EquipType type, const std::string &equipId) { OnClickEquipSlot(type, equipId); }));
}

void UserInfoSection::ShowModel(const DBCharacter &character)
{
	CharacterBackground.If([&](Tavro::CharacterBackground &stage) {
		stage.LayerName = "OutlineCharacterRenderer2";
		stage.UpdateCharacterModel(character.Uid(), character.Grade());
	});
}

void UserInfoSection::UpdateStats()
{
	Fill(StatViewer, UserManager::Instance()->CurrentCharacter());
}

void UserInfoSection::OnClickEquipSlot(EquipType type, const std::string &equipId)
{
	_outfit.Select(type);
	if(!EquipInfoSection)
		return;
	SetActive(StatViewer, false);
	SetActive(EquipInfoSection, true);
	EquipInfoSection->Invalidate(equipId, type, {this, [this] { OnEquipChanged(); }});
}

void UserInfoSection::OnEquipChanged()
{
	SetCharacterEquips();
	UpdateStats();
	Toast("lang.toast.equip.change");
}

void UserInfoSection::OnExitButton()
{
	SetActive(StatViewer, true);
	SetActive(EquipInfoSection, false);
	_outfit.Select(ET_None);
}

bool UserInfoSection::BindUnit(const std::string &unitId)
{
	if(!unitId.empty())
		UnitId = unitId;
	return !unitId.empty();
}

} // namespace Tavro
