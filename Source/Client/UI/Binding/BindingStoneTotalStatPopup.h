#pragma once

#include "Client/UI/Screens/Rows.h"

namespace Tavro {

class FitToChildText;
class StatValueUI;

/// The summed stats of all binding stones, and the passive skill of each.
class BindingStoneTotalStatPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate();

	std::vector<Ref<StatValueUI>> Stats;
	/// The template of one passive description.
	Ref<FitToChildText> PassiveDesc;
	/// Shown when no stone has a passive skill.
	Ref<Object> NoPassiveMessage;

private:
	/// Adds the lines one by one, a moment apart.
	Routine CreatePassiveProc(std::vector<std::string> passives);

	Rows<FitToChildText> _passives;
	RoutineHandle _inflate;
};

} // namespace Tavro
