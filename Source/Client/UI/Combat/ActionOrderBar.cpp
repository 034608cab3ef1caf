/*
 * Keeps the portraits of the turn order row and hands them out by index.
 */
#include "ActionOrderBar.h"

namespace Tavro {

DESCRIBE(ActionOrderUnitPortrait, UnitBaseView, TurnText)
DESCRIBE(ActionOrderBar, LayoutAligner)

void ActionOrderUnitPortrait::HideTurn()
{
	TurnText.If([](Label &label) { label.SetEnabled(false); });
}

void ActionOrderUnitPortrait::ShowTurn(int turn)
{
	if(!TurnText)
		return;
	SetPortrait("Turn");
	TurnText->SetEnabled(true);
	TurnText->SetText(std::to_string(turn));
}

void ActionOrderBar::Init(int count)
{
	// Set before Init() runs, so that it works with the new count.
	Count = count;
	Init();
}

void ActionOrderBar::OnInitComplete()
{
	LayoutAligner::OnInitComplete();
	// Until this point the list is empty and GetUnitPortrait returns null for every index.
	_unitPortraits = GetAlignees<ActionOrderUnitPortrait>();
}

Ref<ActionOrderUnitPortrait> ActionOrderBar::GetUnitPortrait(int index) const
{
	return index >= 0 && index < int(_unitPortraits.size()) ? _unitPortraits[size_t(index)] : nullptr;
}

} // namespace Tavro
