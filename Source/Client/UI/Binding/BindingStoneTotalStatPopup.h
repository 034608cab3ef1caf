#pragma once

#include "Client/UI/Screens/Rows.h"

namespace Tavro {

class FitToChildText;
class StatValueUI;

/// What all binding stones together add to the character's stats, and what each one does besides.
class BindingStoneTotalStatPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate();

	std::vector<Ref<StatValueUI>> Stats;
	/// The template of one line.
	Ref<FitToChildText> PassiveDesc;

private:
	/// The lines come one after the other.
	Routine CreatePassiveProc(std::vector<std::string> passives);

	Rows<FitToChildText> _passives;
	RoutineHandle _inflate;
};

} // namespace Tavro
