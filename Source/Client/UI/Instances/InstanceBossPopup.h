#pragma once

#include "Client/UI/Combat/BossInfoUI.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// The boss of the running dungeon, with a way out of it.
class InstanceBossPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void InvalidateStageDetail() {}
	void OnExitButton();
	void OnGuideButton() {}
	void OnInvestigationButton() {}
	void OnInstanceStop();

	Ref<BossInfoUI> BossInfo;
};

} // namespace Tavro
