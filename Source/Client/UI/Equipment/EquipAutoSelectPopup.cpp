/*
 * Asks for a grade limit and whether to leave out enhanced pieces, then passes both to the
 * callback and closes. Invalidate has to run first, as it stores the callback and fills the list.
 */
#include "EquipAutoSelectPopup.h"

#include "Engine/UI/DropDown.h"
#include "Engine/UI/Toggle.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(EquipAutoSelectPopup, TavroPopup, GradeOption, ExcludeEnhancedEquip, OnOk)

void EquipAutoSelectPopup::Invalidate(Callback<uint32_t, bool> callback)
{
	_callback = std::move(callback);
	ExcludeEnhancedEquip.If([](Toggle &toggle) { toggle.SetIsOn(true); });
	std::vector<std::string> grades;
	// The texts keep the order of the table, because OnOk reports the position in this list and
	// not the grade itself.
	for(const auto *grade : GameDataManager::GetDataList<GameData::EquipGradeSpec>())
		if(grade->EquipGrade() <= GameData::EGT_EpicPlus)
			grades.push_back(GetGradeTextWithColor(grade->EquipGrade()));
	GradeOption.If([&](DropDown &list) { list.SetTexts(grades); });
}

void EquipAutoSelectPopup::OnOk()
{
	// Without the widgets the answer falls back to the first entry and to excluding enhanced
	// pieces.
	std::exchange(_callback, {})(GradeOption ? uint32_t(GradeOption->Value()) : 0,
	                             !ExcludeEnhancedEquip || ExcludeEnhancedEquip->IsOn());
	Close();
}

std::string EquipAutoSelectPopup::GetGradeTextWithColor(uint32_t grade)
{
	return TavroString::Format("<color={0}>{1}</color>", TextDataManager::GetGradeColorString(grade),
	                           TextDataManager::GetGradeText(grade));
}

} // namespace Tavro
