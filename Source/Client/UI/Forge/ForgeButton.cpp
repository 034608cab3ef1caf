#include "ForgeButton.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Rules/Characters.h"
#include "Rules/Growth.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(ForgeButton, Component, ForgeCount, DisableCover, Equip, Grade, Forge, OnClickDisabled)
DESCRIBE(ForgeConfirmPopup, Component, Title, Desc, Equip, OnOk)

static void ShowWeapon(const Ref<EquipSlot> &slot, EquipGradeType grade)
{
	if(!slot)
		return;
	slot->InitSilhouetteSlot(ET_Weapon);
	slot->SetGrade(grade);
}

void ForgeButton::Invalidate(EquipGradeType grade, Callback<const EquipCraftingSpec &> callback)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	const uint32_t done = character ? GetCraftCount(*character, grade) : 0;
	const EquipCraftingSpec *spec = GetCrafting(grade, done);
	ShowWeapon(Equip, grade);
	Fill(Grade, grade);
	SetText(ForgeCount,
	        spec ? Lang("lang.common.soulenergy.num", done, spec->WeeklyCount()) + " " + Lang("lang.common.soulforge") : "");
	SetActive(DisableCover, !spec || done >= spec->WeeklyCount());
	SetActive(Forge, spec);
	if(spec && Forge)
		Forge->Invalidate("", spec->ConsumeValue().Currencies(), {this, [=](bool ok) {
			                                                          if(ok)
				                                                          callback(*spec);
		                                                          }});
}

void ForgeButton::OnClickDisabled()
{
	Toast("lang.toast.crafting.lack");
}

void ForgeConfirmPopup::Invalidate(const EquipCraftingSpec *spec, Callback<const EquipCraftingSpec &> callback)
{
	if(!spec)
		return ClosePopupOf(*this);
	_spec = spec;
	_callback = std::move(callback);
	const EquipGradeType grade = spec->EquipGrade();
	ShowWeapon(Equip, grade);
	if(grade > EGT_MythologyPlus)
		return;
	const std::string kind = grade >= EGT_Epic ? "epic" : grade >= EGT_Rare ? "rare" : "uncommon";
	const PriceList &price = spec->ConsumeValue().Currencies();
	SetLang(Title, Key("lang.equip.crafting." + kind));
	SetLang(Desc, Key("lang.equip.desc.crafting." + kind), price.empty() ? 0 : price[0].Value());
}

void ForgeConfirmPopup::OnOk()
{
	if(_spec)
		std::exchange(_callback, {})(*_spec);
	ClosePopupOf(*this);
}

} // namespace Tavro
