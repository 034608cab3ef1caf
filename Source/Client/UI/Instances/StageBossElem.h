#pragma once

#include "Client/UI/Models/MonsterPortrait.h"

namespace Tavro {

/// A row of a list of stages, as far as it is about the boss.
class StageBossElem : public Component {
public:
	void Describe(Description &d) override;

	Ref<MonsterPortraitWithLevel> Portrait;
	Ref<FitToChildText> BossName;
	Ref<TavroImage> MainElement, SubElement;

protected:
	void ShowBoss(uint64_t uid, uint32_t level);
};

} // namespace Tavro
