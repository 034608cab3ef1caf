#pragma once

#include "Client/UI/Combat/BossInfoUI.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// The name of a boss that has just entered. It opens empty.
class BossAppearPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	Ref<BossInfoUI> InfoUi;
	Ref<Object> PopupBody;

	void Init();
	using TavroPopup::Invalidate;
	void Invalidate(const InstanceBossInfo &boss);
	void Invalidate(const GameData::AdventureStageInfoSpec *stageSpec);
};

} // namespace Tavro
