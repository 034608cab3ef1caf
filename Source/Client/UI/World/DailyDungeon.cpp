#include "DailyDungeon.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Instances.h"

using namespace Tavro::GameData;

namespace Tavro {

using Stage = InstanceDungeonStage;

void DailyDungeon::Describe(Description &d)
{
	using Self = DailyDungeon;
	MapNode::Describe(d);
	FOR_EACH(DESCRIBE_MEMBER, Title, BannerInactive, ExpireTime, OnClick, OnDisabledClick)
}
DESCRIBE(InstanceBastionDungeon, DailyDungeon, Banner01, Banner02, Banner03, Banner04, Banner05, Banner06, Banner07, Banner08,
         Banner09)
DESCRIBE(InstanceLabyrinthDungeon, DailyDungeon, Banner01)

static constexpr float BlockTime = .3f;

void DailyDungeon::ShowState(Stage state, const std::string &title, uint64_t endTimestamp)
{
	_state = state;
	SetText(Title, title);
	SetActive(BannerInactive, true);
	SetActive(ExpireTime, state != Stage::Unveiled);
	if(ExpireTime) {
		if(state == Stage::Ready)
			ExpireTime->InvalidateLeft(endTimestamp);
		else
			ExpireTime->InvalidateRespawn(endTimestamp);
	}
}

// ---- The bastion

void InstanceBastionDungeon::Invalidate(const Record<DBInstanceBastion> &info, OnEnter callback)
{
	_dbInstance = info;
	_callback = std::move(callback);
	_closedToday = false;
	if(!info || IsLocked()) {
		ShowBanner({});
		return ShowState(Stage::Unveiled, Lang("lang.instance.bastion"));
	}
	const auto run = UserManager::Instance()->GetDungeonProcess(info->Dbid());
	const auto *spec = GameDataManager::GetData<InstanceBastionInfoSpec>(GetStageUid(*info, run.get()));
	const InstanceState state = GetState(*info, run.get());
	const bool isReady = spec && state == InstanceState::Open;
	_closedToday = state == InstanceState::Closed;
	// A banner that stays is not hidden in between: its animation would begin anew.
	ShowBanner(isReady ? spec->bastiontype() : BastionType());
	if(isReady)
		ShowState(Stage::Ready, spec->Name(), info->EndTimestamp());
	else
		ShowState(Stage::Clear, Lang("lang.instance.bastion"), info->EndTimestamp());
}

void InstanceBastionDungeon::ShowBanner(BastionType type)
{
	// In the order of the types, from fire on.
	for(int number = 0; const auto &banner : {Banner01, Banner02, Banner04, Banner03, Banner05, Banner07, Banner08, Banner09})
		SetActive(banner, ++number == type);
	SetActive(Banner06, false);
}

void InstanceBastionDungeon::OnClick()
{
	if(!IsInteractable())
		return OnDisabledClick();
	// It may have been unlocked since it was drawn.
	Invalidate(_dbInstance, _callback);
	if(HasSuccessor(_dbInstance))
		return CheckInstances();
	if(_closedToday)
		return Toast("lang.toast.bastion.saturday");
	if(_state != Stage::Ready)
		return Toast(_dbInstance ? Key("lang.toast.bastion.clear.already") : Key("lang.toast.error.bastion.not_yet"));
	if(TakeClick(BlockTime))
		_callback(_dbInstance);
}

void InstanceBastionDungeon::OnDisabledClick()
{
	Toast("lang.bastion.desc.button.block");
}

// ---- The labyrinth

void InstanceLabyrinthDungeon::Invalidate(const Record<DBInstanceLabyrinth> &info, OnEnter callback)
{
	_dbInstance = info;
	_callback = std::move(callback);
	SetActive(Banner01, info && !IsLocked());
	if(!info || IsLocked())
		return ShowState(Stage::Unveiled, Lang("lang.instance.labyrinth"));
	const auto run = UserManager::Instance()->GetDungeonProcess(info->Dbid());
	const auto *spec = GameDataManager::GetData<InstanceLabyrinthInfoSpec>(GetStageUid(*info, run.get()));
	if(spec && GetState(*info, run.get()) == InstanceState::Open)
		ShowState(Stage::Ready, Lang("lang.lang.instance.labyrinth.level.name", run ? run->DungeonFloor() : 1),
		          info->EndTimestamp());
	else
		ShowState(Stage::Clear, Lang("lang.instance.labyrinth"), info->EndTimestamp());
}

void InstanceLabyrinthDungeon::OnClick()
{
	if(!IsInteractable())
		return OnDisabledClick();
	// It may have been unlocked since it was drawn.
	Invalidate(_dbInstance, _callback);
	if(HasSuccessor(_dbInstance))
		return CheckInstances();
	if(_state != Stage::Ready)
		return Toast(_dbInstance ? Key("lang.toast.labyrinth.clear.all") : Key("lang.toast.error.labyrinth.not_yet"));
	if(TakeClick(BlockTime))
		_callback(_dbInstance);
}

void InstanceLabyrinthDungeon::OnDisabledClick()
{
	Toast("lang.labyrinth.desc.button.block");
}

} // namespace Tavro
