#pragma once

#include "Client/UI/Models/MonsterPortrait.h"

namespace Tavro {

/// One stage of a dungeon, with its boss.
class StageElement : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(int stageIndex, const GameData::InstanceStageInfoSpec *stageSpec);
	void Select();
	void DeSelect();

	Ref<Image> Selected;
	Ref<TavroText> Stage;
	Ref<MonsterCard> MonsterInfo;
};

} // namespace Tavro
