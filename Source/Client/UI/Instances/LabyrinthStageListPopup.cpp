/*
 * Shows the labyrinth's levels from last to first and marks how far the player has come.
 * Invalidate builds the reversed table and finds the current row, then the recycling list calls
 * FillRow for the rows it needs. Both rely on the same order, in which a higher index is a lower
 * level.
 */
#include "LabyrinthStageListPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/UI/RecyclingList.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

using GameData::InstanceLabyrinthInfoSpec;

DESCRIBE(LabyrinthStageElem, StageBossElem, CurrentBG, InvalidBG, RewardSlots, Stage)
DESCRIBE(LabyrinthStageListPopup, Component, NoStageAlert, List, OnInfo)

void LabyrinthStageElem::Invalidate(const InstanceLabyrinthInfoSpec &spec, int stage)
{
	// A boss needs both a uid and a level. If either is missing, the error is logged and 0 is
	// shown for both.
	const bool hasBoss = !spec.BossUids().empty() && !spec.BossLevels().empty();
	if(!hasBoss)
		TavroLog::LogError("No boss info for labyrinth stage {0}", stage);
	ShowBoss(hasBoss ? spec.BossUids()[0] : 0, hasBoss ? spec.BossLevels()[0] : 0);
	for(int i = 0; const auto &slot : RewardSlots) {
		SetActive(slot, i < spec.RewardItemUids().size());
		// The index moves on only with a filled slot, so once the rewards run out the remaining
		// slots are hidden.
		if(i < spec.RewardItemUids().size())
			Fill(slot, uint64_t{spec.RewardItemUids()[i++]});
	}
	SetText(Stage, spec.Name());
}

void LabyrinthStageElem::SetCheck(bool set)
{
	for(const auto &slot : RewardSlots)
		slot.If([=](RewardSlot &reward) { reward.SetCheck(set); });
}

void LabyrinthStageListPopup::Invalidate()
{
	const auto &table = GameDataManager::GetDataList<InstanceLabyrinthInfoSpec>();
	_labyrinthList.assign(table.begin(), table.end());
	std::ranges::reverse(_labyrinthList);
	SetActive(NoStageAlert, _labyrinthList.empty());

	const UserManager &user = *UserManager::Instance();
	// Progress comes from the run of the first labyrinth. Without a run, uid 0 is searched for.
	const auto run = user.InstanceLabyrinths.empty() ? nullptr : user.GetDungeonProcess(user.InstanceLabyrinths[0]->Dbid());
	const auto current = std::ranges::find(_labyrinthList, run ? run->StageUid() : 0, &InstanceLabyrinthInfoSpec::Uid);
	const int count = int(_labyrinthList.size());
	// A stage that isn't found gives the list's end, which is cut back to the last row, the lowest
	// level. With 10 levels and the player on the third, the index is 7 and the list opens at row
	// 1. An empty table gives -1.
	_currentStage = std::min(int(current - _labyrinthList.begin()), count - 1);
	if(!List)
		return;
	List->FillRow = {this, [this](int index, Object &row) { FillRow(index, *row.Get<LabyrinthStageElem>()); }};
	List->Show(count, std::max(_currentStage - 6, 0));
}

void LabyrinthStageListPopup::FillRow(int index, LabyrinthStageElem &row)
{
	// Turns the row back into a level number: index 7 of 10 is level 3.
	row.Invalidate(*_labyrinthList[size_t(index)], int(_labyrinthList.size()) - index);
	SetActive(row.CurrentBG, index == _currentStage);
	// Rows below the current one are levels already passed, so they are greyed and their rewards
	// ticked.
	SetActive(row.InvalidBG, index > _currentStage);
	row.SetCheck(index > _currentStage);
}

void LabyrinthStageListPopup::OnInfo()
{
	ShowHelp("lang.labyrinth.desc.list.info");
}

} // namespace Tavro
