#pragma once

#include "Client/UI/Combat/Alerts/ChallengeDefeatView.h"
#include "Client/UI/Combat/Alerts/ChallengeVictoryView.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// How a fight has ended: victory or defeat, where it was, and what comes of it. Other kinds of fights build on it.
class AdventureRewardPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	virtual void Invalidate(bool victory);
	void SetStageName(const std::string &name);
	void SetVictoryTitleKey(const std::string &key);
	void SetGuideText(const std::string &text);

	Ref<ChallengeVictoryView> VictoryView;
	Ref<ChallengeDefeatView> DefeatView;
	Ref<TavroText> Guide;
};

} // namespace Tavro
