#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// The banners for a won and a lost challenge.
class ChallengeVictoryView : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate() override {}
	void SetStageName(const std::string &name);
	void SetTitleKey(const std::string &key);

	Ref<TavroText> TitleText, StageText;
};

} // namespace Tavro
