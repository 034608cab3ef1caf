#pragma once

#include "Client/UI/Combat/UnitBaseView.h"
#include "Client/UI/Widgets/Layout/LayoutAligner.h"

namespace Tavro {

/// A unit in the row of those who act next.
class ActionOrderUnitPortrait : public UnitBaseView, public ILayoutAlignee {
public:
	void Describe(Description &d) override;
	void InitAlignee(int) override { HideTurn(); }
	void HideTurn();
	/// Shows a turn number instead of a unit.
	void ShowTurn(int turn);

	Ref<Label> TurnText;
};

class ActionOrderBar : public LayoutAligner {
public:
	void Describe(Description &d) override;
	using LayoutAligner::Init;
	void Init(int count);
	void OnInitComplete() override;
	/// Absent for an index outside the row.
	Ref<ActionOrderUnitPortrait> GetUnitPortrait(int index) const;

private:
	std::vector<Ref<ActionOrderUnitPortrait>> _unitPortraits;
};

} // namespace Tavro
