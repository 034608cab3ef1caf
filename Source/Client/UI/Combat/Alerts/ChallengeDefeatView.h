/*
 * Declares the banner for a lost challenge; its text comes only through SetStageName, as
 * Invalidate does nothing.
 */
#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

class ChallengeDefeatView : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate() override {}
	void SetStageName(const std::string &name);

	Ref<TavroText> StageText;
};

} // namespace Tavro
