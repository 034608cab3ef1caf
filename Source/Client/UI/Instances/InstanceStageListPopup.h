#pragma once

#include "Client/UI/Instances/StageElement.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

/// All stages of a dungeon, and at which of them the player is.
class InstanceStageListPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const GameData::InstanceStageInfoSpec *currentStageSpec,
	                const GameData::InstanceDungeonInfoSpec *dungeonSpec);

	Ref<TavroText> Title, NoStageMessage;
	Ref<Object> Content;
	Ref<StageElement> StageElem;

private:
	Rows<StageElement> _slots;
};

} // namespace Tavro
