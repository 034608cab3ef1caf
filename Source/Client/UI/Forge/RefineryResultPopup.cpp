/*
 * Fills the result popup with a piece and its texts, and hands the choices made in the selection
 * section to the callback given to Show, then hides the section.
 */
#include "RefineryResultPopup.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

DESCRIBE(RefineryResultPopup, Component, Title, Description, SoulDescription, Equip)
DESCRIBE(SmartChoiceSection, Component, GradeOption, ExcludeOption, OneLevel, MaxLevel, OnOk, OnCancel)
DESCRIBE(SmeltPopup, Component)

void RefineryResultPopup::Invalidate(const std::string &title, const std::string &description, const Record<DBEquip> &equip)
{
	SetActive(SoulDescription, false);
	SetText(Title, title);
	SetText(Description, description);
	Equip.If([&](EquipSlot &slot) {
		slot.SetEquip(equip, false);
		slot.EnableDefaultTooltip = true;
	});
}

void SmartChoiceSection::Show(Callback<GameData::EquipGradeType, bool, bool> callback)
{
	_callback = std::move(callback);
	Owner().SetActive(true);
}

void SmartChoiceSection::OnOk()
{
	// The drop-down counts from 0 and the grades from 1, so option 2 yields grade 3. The exchange
	// empties _callback before the call, so one Show yields at most one answer.
	std::exchange(_callback, {})(GameData::EquipGradeType(GradeOption->Value() + 1), ExcludeOption->IsOn(), MaxLevel->IsOn());
	Owner().SetActive(false);
}

} // namespace Tavro
