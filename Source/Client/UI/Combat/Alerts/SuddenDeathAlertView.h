#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Announces sudden death in a duel, with its damage bonus.
class SuddenDeathAlertView : public TavroView {
public:
	void Describe(Tavro::Description &d) override;
	void Invalidate(int additionalDamagePercent);

	Ref<TavroText> Title, Description;
};

} // namespace Tavro
