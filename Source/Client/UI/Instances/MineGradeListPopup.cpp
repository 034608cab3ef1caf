/*
 * Lets the player choose a stage of a mine from a list with the deepest on top. Invalidate joins
 * the mine's chain of stages with those open to the party, and the rows report clicks back by
 * index. A click only moves the selection; the opener hears of it when OnEnter confirms. Rows
 * clear each other's selection through a global event, so they needn't know one another.
 */
#include "MineGradeListPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Engine/UI/RecyclingList.h"
#include "Rules/Instances.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(MineGradeElem, StageBossElem, CurrentTag, InvalidBG, SelectFrame, Reward, Grade, StageName, OnClick)
DESCRIBE(MineGradeListPopup, Component, NoStageAlert, List, OnEnter, OnInfo)

void MineGradeElem::OnEnable()
{
	// The row listens only while it is enabled, and the token kept here is what OnDisable needs to
	// stop it.
	_deselectListener =
	    GlobalEventManager::StartListening(ShortEventType::DeselectMineStage, {this, [this] { SetSelect(false); }});
}

void MineGradeElem::OnDisable()
{
	GlobalEventManager::StopListening(ShortEventType::DeselectMineStage, _deselectListener);
}

bool MineGradeElem::Invalidate(const MineStageInfo &info, int index)
{
	const InstanceMineInfoSpec &spec = *info.Spec;
	const bool hasBoss = !spec.BossUids().empty() && !spec.BossLevels().empty();
	if(!hasBoss)
		TavroLog::LogError("No boss info for Mine stage {0}", spec.Name());
	// A stage without boss data can't be chosen even if the party has reached it. It gets an empty
	// callback, which makes OnClick do nothing.
	const bool isAvailable = info.Available && hasBoss, isCurrent = spec.Uid() == info.CurrentUid;
	_index = index;
	_callback = isAvailable ? info.Callback : Callback<int>();
	SetActive(InvalidBG, !isAvailable);
	SetActive(CurrentTag, isCurrent);
	ShowBoss(hasBoss ? spec.BossUids()[0] : 0, hasBoss ? spec.BossLevels()[0] : 0);
	SetActive(Reward, !spec.RewardItemUids().empty());
	if(!spec.RewardItemUids().empty())
		Fill(Reward, uint64_t{spec.RewardItemUids()[0]}, true);
	SetText(StageName, spec.Name());
	Fill(Grade, uint32_t(spec.Grade()));
	return isCurrent;
}

void MineGradeElem::SetSelect(bool selected)
{
	SetActive(SelectFrame, selected);
}

void MineGradeElem::OnClick()
{
	if(!_callback)
		return;
	// The event reaches this row as well, so it has to come before the row selects itself. The
	// other way round, the new selection would be lost at once.
	GlobalEventManager::TriggerEvent(ShortEventType::DeselectMineStage);
	SetSelect(true);
	_callback(_index);
}

void MineGradeListPopup::Invalidate(uint64_t dungeonUid, uint64_t currentStageUid, Callback<uint64_t> callback)
{
	const auto *mine = GameDataManager::GetData<InstanceDungeonInfoSpec>(dungeonUid);
	const auto *current = GameDataManager::GetData<InstanceMineInfoSpec>(currentStageUid);
	// An unknown stage, such as uid 0, is replaced by the one that GetCurrentMineStage gives
	// without a party.
	if(mine && !current)
		current = GetCurrentMineStage(*mine, nullptr);
	if(!mine || !current) {
		if(mine)
			TavroLog::LogError("Invalid MineStageUid {0}", currentStageUid);
		else
			TavroLog::LogError("Invalid DungeonUid {0}", dungeonUid);
		return ClosePopupOf(*this);
	}
	_currentStageUid = current->Uid();
	_callback = std::move(callback);

	const auto &party = UserManager::Instance()->PartyInstance;
	// Without a party an empty default instance stands in, so the rules still work out which
	// stages are open.
	const auto available = GetMineStages(*mine, party ? *party : DBPartyInstance::default_instance());
	_mineList.clear();
	// The whole chain is listed, and stages that aren't open are only marked so.
	for(const auto *stage : GetChain<InstanceMineInfoSpec>(mine->StagePrefix()))
		_mineList.push_back(
		    {currentStageUid, stage, std::ranges::count(available, stage) > 0, {this, [this](int index) { OnSelect(index); }}});
	std::ranges::reverse(_mineList);
	SetActive(NoStageAlert, _mineList.empty());
	const int count = int(_mineList.size());
	// Searched after the reversal, because row indices refer to the reversed list. With 10 stages
	// and the third as current, the index is 7 and the list opens at row 3. For an empty list it
	// is -1.
	_selectedStage = std::min(int(std::ranges::find(_mineList, current, &MineStageInfo::Spec) - _mineList.begin()), count - 1);
	if(!List)
		return;
	List->FillRow = {this, [this](int index, Object &row) {
		                 MineGradeElem &level = *row.Get<MineGradeElem>();
		                 level.Invalidate(_mineList[size_t(index)], index);
		                 // Rows are recycled, so the selection must be set again each time one is
		                 // filled, or a row would bring along the frame of its earlier stage.
		                 level.SetSelect(index == _selectedStage);
	                 }};
	List->Show(count, std::max(_selectedStage - 4, 0));
}

void MineGradeListPopup::OnEnter()
{
	// The cast turns -1 into a huge number, so an empty list fails this test too. Confirming the
	// current stage closes the popup without a call.
	if(size_t(_selectedStage) < _mineList.size())
		if(const uint64_t chosen = _mineList[size_t(_selectedStage)].Spec->Uid(); chosen != _currentStageUid)
			_callback(chosen);
	ClosePopupOf(*this);
}

void MineGradeListPopup::OnInfo()
{
	ShowHelp("lang.mine.desc.list.info");
}

} // namespace Tavro
