#include "InstanceDungeon.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Instances/InstanceDungeonEnterPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/World/PlayerIndicator.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Time/GameTime.h"
#include "Rules/Instances.h"
#include "Utils/TavroTime.h"

using namespace Tavro::GameData;

namespace Tavro {

using namespace std::chrono_literals;
using Stage = InstanceDungeonStage;

void ChapterNode::Describe(Description &d)
{
	using Self = ChapterNode;
	MapNode::Describe(d);
	FOR_EACH(DESCRIBE_MEMBER, ActiveSection, InactiveSection, ReadySection, UnveiledSection, PartyClearedMark, UnavailableMark,
	         RemainTime, OpenTime, DungeonName, ReadyDungeonName, UnveiledDungeonName, AnimationController, OnDungeonClicked)
}
DESCRIBE(InstanceDungeon, ChapterNode, Portrait, Frames, PlusTier, DustEffect1, DustEffect2, DustEffect3, DustEffect4,
         ClearedState, ClearedRemainTime)
DESCRIBE(MythrilDungeon, ChapterNode, ClearMark)

void ShowGradeFrame(const std::vector<Ref<TavroImage>> &frames, const Ref<TavroImage> &plus, int grade)
{
	for(size_t i = 0; i < frames.size(); ++i)
		SetEnabled(frames[i], i == GetGradeFrame(grade, frames.size()));
	SetEnabled(plus, grade > 0 && grade % 2 == 0);
}

// ---- Both kinds

std::string ChapterNode::ShortCut() const
{
	const auto shortCut = Owner().Get<TavroShortCut>();
	return shortCut ? shortCut->ShortcutTag : "";
}

void ChapterNode::InitState(const ChapterInfoSpec *spec, Stage state)
{
	_chapterSpec = spec;
	_state = state;
	_index = spec ? int(GetPlace<ChapterInfoSpec>(spec->Uid())) - 1 : 0;
	for(const auto &label : {DungeonName, ReadyDungeonName, UnveiledDungeonName})
		SetText(label, spec ? GetChapterTitle(*spec) : "");
	ShowState();
}

template <class Setting> void ChapterNode::ShowRecord(const Setting &info, int index)
{
	const UserManager &user = *UserManager::Instance();
	switch(GetState(info, user.GetDungeonProcess(info.Dbid()).get(), user.CharacterId)) {
	case InstanceState::Ended:
		_state = Stage::Ready;
		break;
	case InstanceState::Unavailable:
		_state = Stage::Unavailable;
		break;
	case InstanceState::ClearedByAll:
		_state = Stage::Closed;
		break;
	case InstanceState::Cleared:
		_state = Stage::Clear;
		break;
	default:
		_state = Stage::Open;
	}
	_index = index;
	_endTimestamp = info.EndTimestamp();
	_clearedCount = info.ClearMembers().size();
	ShowState();
	if(_state == Stage::Open)
		Wake();
}

void ChapterNode::ShowState()
{
	const bool isRunning = _state == Stage::Open || _state == Stage::Clear || _state == Stage::Unavailable;
	SetActive(ActiveSection, isRunning);
	SetActive(InactiveSection, _state == Stage::Closed);
	SetActive(ReadySection, _state == Stage::Ready);
	SetActive(UnveiledSection, _state == Stage::Unveiled);
	SetActive(UnavailableMark, _state == Stage::Unavailable);
	// Somebody other than the player.
	SetActive(PartyClearedMark, (_state == Stage::Open && _clearedCount > 0) || (_state == Stage::Clear && _clearedCount > 1));
	_checkExpire = false;
	if(isRunning || _state == Stage::Closed)
		UpdateTime();
}

void ChapterNode::Wake()
{
	AnimationController.If([](Animator &animator) { animator.SetTrigger("Active"); });
}

void ChapterNode::ShowTime(const std::string &text)
{
	SetText(RemainTime, text);
	SetText(OpenTime, text);
}

/// In one unit, rounded up.
static std::string GetRespawnText(TimeSpan left)
{
	const auto count = [=](TimeSpan whole, TimeSpan smaller) { return left / whole + (left % whole >= smaller); };
	return left >= 24h  ? Lang("lang.instance.dungeon.respawn.time.day", count(24h, 1h))
	       : left >= 1h ? Lang("lang.instance.dungeon.respawn.time.hr", count(1h, 1min))
	                    : Lang("lang.instance.dungeon.respawn.time.min", count(1min, 1s));
}

void ChapterNode::UpdateTime()
{
	const TimeSpan left = std::chrono::milliseconds(ElapsedMs(_endTimestamp, TavroTime::UtcNowULong()));
	_checkExpire = left > 0s;
	if(_state == Stage::Closed)
		ShowTime(_checkExpire ? GetRespawnText(left) : Lang("lang.instance.dungeon.respawn.time.now"));
	else
		ShowTime(_checkExpire ? Lang("lang.instance.dungeon.lefttime", TextDataManager::SimpleLeftTime(_endTimestamp))
		                      : Lang("lang.mission.season.end"));
}

void ChapterNode::OnFixedStep()
{
	if(!_checkExpire)
		return;
	if(TavroTime::UtcNowULong() > _endTimestamp) {
		UpdateTime();
		CheckInstances();
	}
	else if((_elapseSecond += GameTime::FixedStep) >= 10) {
		_elapseSecond -= 10;
		UpdateTime();
	}
}

void ChapterNode::OnDungeonClicked()
{
	if(!TakeClick(BlockTime()))
		return;
	UserManager::Instance()->LastChapter = _index;
	switch(_state) {
	case Stage::Clear:
		return Toast("lang.toast.instance.clear.already");
	case Stage::Ready:
		return OpenDungeon();
	case Stage::Closed:
		return;
	case Stage::Unavailable:
		return Toast("lang.toast.instance.party.open.condition");
	default:
		return Enter();
	}
}

// ---- A dungeon

void InstanceDungeon::Invalidate(const Record<DBInstanceChapter> &info, int index, OnEnter callback)
{
	_callback = std::move(callback);
	if(!(_dungeonInfo = info))
		return;
	const auto run = UserManager::Instance()->GetDungeonProcess(info->Dbid());
	const auto *spec = GameDataManager::GetData<InstanceChapterInfoSpec>(GetStageUid(*info, run.get()));
	ShowRecord(*info, index);
	if(spec && !spec->BossUids().empty())
		Fill(Portrait, spec->BossUids()[0]);
}

void InstanceDungeon::ShowState()
{
	ChapterNode::ShowState();
	SetActive(ClearedState, _state == Stage::Clear);
	const int grade = _dungeonInfo ? _dungeonInfo->Grade() : 1;
	ShowGradeFrame(Frames, PlusTier, grade);
	for(int tier = 0; const auto &dust : {DustEffect1, DustEffect2, DustEffect3, DustEffect4})
		SetActive(dust, ++tier == (grade + 1) / 2 && _state == Stage::Open);
}

void InstanceDungeon::ShowTime(const std::string &text)
{
	ChapterNode::ShowTime(text);
	SetText(ClearedRemainTime, text);
}

void InstanceDungeon::OpenDungeon()
{
	PopUp<InstanceDungeonEnterPopup>(_chapterSpec,
	                                 OnEnter{this, [this](const Record<DBInstanceChapter> &res) { OnOpenDungeon(res); }});
}

void InstanceDungeon::OnOpenDungeon(const Record<DBInstanceChapter> &res)
{
	if(res)
		Invalidate(res, _index, _callback);
}

void InstanceDungeon::Enter()
{
	if(_dungeonInfo)
		_callback(_dungeonInfo);
}

// ---- A mine

void MythrilDungeon::Invalidate(const Record<DBInstanceMine> &info, int index, OnEnter callback)
{
	_callback = std::move(callback);
	if((_dungeonInfo = info))
		ShowRecord(*info, index);
}

void MythrilDungeon::ShowState()
{
	ChapterNode::ShowState();
	SetActive(ClearMark, _state == Stage::Clear);
}

void MythrilDungeon::OpenDungeon()
{
	PopUp<InstanceDungeonEnterPopup>(_chapterSpec,
	                                 OnEnter{this, [this](const Record<DBInstanceMine> &res) { OnOpenDungeon(res); }});
}

void MythrilDungeon::OnOpenDungeon(const Record<DBInstanceMine> &res)
{
	if(!res)
		return;
	Invalidate(res, _index, _callback);
	if(CharacterSetting *settings = SettingManager::Instance().CharacterData()) {
		settings->SetValue(NewMineKey(res->ChapterUid()), true);
		settings->Flush();
	}
}

void MythrilDungeon::Enter()
{
	if(_state == Stage::Unveiled)
		Toast("lang.toast.dungeon.mithril.info");
	else if(_dungeonInfo)
		_callback(_dungeonInfo);
}

} // namespace Tavro
