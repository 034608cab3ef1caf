/*
 * Lists the stages of a dungeon in ascending order, marks the current one and puts the progress
 * into the title.
 */
#include "InstanceStageListPopup.h"

#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(InstanceStageListPopup, Component, Title, NoStageMessage, Content, StageElem)

void InstanceStageListPopup::Invalidate(const InstanceStageInfoSpec *currentStageSpec, const InstanceDungeonInfoSpec *dungeonSpec)
{
	// Without both specs the list stays as it was.
	if(!currentStageSpec || !dungeonSpec)
		return;
	_slots.Clear(StageElem);
	// Stages count from 1, so 0 means that the current one wasn't found, and the title is then
	// left alone.
	int current = 0;
	for(int index = 1; index <= int(dungeonSpec->StageCount()); ++index) {
		const auto *stage = GameDataManager::GetData<InstanceStageInfoSpec>(UidOf(dungeonSpec->StagePrefix(), ".", index));
		const Ref<StageElement> row = stage ? _slots.Add(StageElem, Content) : nullptr;
		// Numbers without stage data get no row.
		if(!row)
			continue;
		row->Invalidate(index, stage);
		if(stage->Uid() == currentStageSpec->Uid()) {
			current = index;
			row->Select();
		}
	}
	SetActive(NoStageMessage, _slots.empty());
	if(current)
		SetText(Title, TavroString::Format("던전 진행 {0}/{1}", current, _slots.size()));
}

} // namespace Tavro
