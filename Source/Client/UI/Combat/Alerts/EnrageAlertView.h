/*
 * Gives the enrage alert a view type of its own, with the behaviour of TavroView.
 */
#pragma once

#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

class EnrageAlertView : public TavroView {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
