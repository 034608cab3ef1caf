#include "StageElement.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(StageElement, Component, Selected, Stage, MonsterInfo)

void StageElement::Invalidate(int stageIndex, const GameData::InstanceStageInfoSpec *stageSpec)
{
	SetText(Stage, TavroString::Format("Stage {0}", stageIndex));
	Fill(MonsterInfo, stageSpec);
	DeSelect();
}

void StageElement::Select()
{
	SetActive(Selected, true);
}

void StageElement::DeSelect()
{
	SetActive(Selected, false);
}

} // namespace Tavro
