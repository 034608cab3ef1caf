#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// A duel has taken too long: all blows are harder from now on.
class SuddenDeathAlertView : public TavroView {
public:
	void Describe(Tavro::Description &d) override;
	void Invalidate(int additionalDamagePercent);

	Ref<TavroText> Title, Description;
};

} // namespace Tavro
