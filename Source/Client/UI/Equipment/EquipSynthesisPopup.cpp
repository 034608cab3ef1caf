#include "EquipSynthesisPopup.h"

#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Equipment/EquipDetailInfoSection.h"
#include "Client/UI/Screens/Fill.h"
#include "Rules/Possessions.h"

namespace Tavro {

DESCRIBE(EquipSynthesisPopup, TavroPopup, FromEquip, ToEquip, OkButton)

void EquipSynthesisPopup::InvalidateSet(const Record<DBEquip> &fromEquip, const GameData::EquipGradeSpec *gradeSpec,
                                        Callback<> callback)
{
	InvalidateNonSet(fromEquip, gradeSpec, std::move(callback));
	SetActive(ToEquip, true);
	if(fromEquip)
		Fill(ToEquip, UidOf(KeyPrefix(GameDataManager::GetStrByUid(fromEquip->Uid())), ".", fromEquip->Grade() + 1), 1u);
}

void EquipSynthesisPopup::InvalidateNonSet(const Record<DBEquip> &fromEquip, const GameData::EquipGradeSpec *gradeSpec,
                                           Callback<> callback)
{
	if(!fromEquip || !GetSpec(*fromEquip))
		return Close();
	_callback = std::move(callback);
	Fill(FromEquip, fromEquip);
	SetActive(ToEquip, false);
	SetActive(OkButton, gradeSpec);
	if(gradeSpec && OkButton)
		OkButton->Invalidate(Lang("lang.equip.compose"), gradeSpec->ConsumeValue().Currencies(),
		                     {this, [this](bool ok) { OnOk(ok); }});
}

void EquipSynthesisPopup::OnOk(bool ok)
{
	if(ok)
		std::exchange(_callback, {})();
	Close();
}

} // namespace Tavro
