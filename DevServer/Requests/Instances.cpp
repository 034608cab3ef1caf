#include "DevServer/Requests/Requests.h"

#include "DevServer/Changes.h"
#include "DevServer/CombatServer.h"
#include "DevServer/Deeds.h"
#include "DevServer/Requests/Rankings.h"
#include "DevServer/Requests/Tries.h"
#include "Rules/Instances.h"
#include "Rules/Parties.h"
#include "Rules/Prices.h"
#include "Rules/Rewards.h"
#include "Rules/Stages.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

const InstanceDungeonInfoSpec *GetDungeon(const char *kind, uint32_t number)
{
	return GameDataManager::GetData<InstanceDungeonInfoSpec>(UidOf("instance_dungeon.", kind, ".", number));
}

/// The level of the dungeons that open for the character. Bosses grow faster than heroes: at his own level, a hero of the highest
/// levels could beat none.
int GetDepth(const Context &context)
{
	const auto level = int(context.Character().Level());
	return level - level / 20;
}

/// Creates an instance dungeon for today, unless it exists already.
template <class Setting>
void OpenForToday(Context &context, google::protobuf::RepeatedPtrField<Setting> &settings, const InstanceDungeonInfoSpec *dungeon,
                  uint64_t stageUid)
{
	const uint64_t now = TavroTime::UtcNowULong();
	if(!dungeon || (!settings.empty() && IsUnderWay(settings[0].EndTimestamp(), Day)))
		return;
	settings.Clear();
	Setting &setting = *settings.Add();
	setting.SetProc("load");
	setting.SetDbid(context.Ledger.NewId("D"));
	setting.SetDungeonUid(dungeon->Uid());
	setting.SetStageUid(stageUid);
	setting.SetStartTimestamp(now / Day * Day);
	setting.SetEndTimestamp(setting.StartTimestamp() + Day);
}

/// The chapter's dungeon or mine, which is open to the whole party, whoever has opened it. Null when there is none.
template <class Settings> const auto *FindOpen(const Settings &settings, uint64_t chapterUid)
{
	const auto found = std::ranges::find_if(settings, [=](const auto &setting) {
		return setting.ChapterUid() == chapterUid && setting.EndTimestamp() > TavroTime::UtcNowULong();
	});
	return found == settings.end() ? nullptr : &*found;
}

/// The character's run in a dungeon, created if there is none.
DBSchema::DBInstanceProcess &GetRun(Context &context, const std::string &settingId, DungeonCriteriaType type, uint64_t dungeonUid,
                                    uint64_t stageUid)
{
	ResCharacterSelect &state = context.State();
	for(DBSchema::DBInstanceProcess &run : *state.MutableInstanceProcesses())
		if(run.DungeonSettingId() == settingId)
			return run;
	DBSchema::DBInstanceProcess &run = *state.AddInstanceProcesses();
	run.SetProc("load");
	run.SetDbid(context.Ledger.NewId("R"));
	run.SetUserId(state.Character().UserId());
	run.SetCharacterId(state.Character().Dbid());
	run.SetPartyId(state.Party().Dbid());
	run.SetDungeonType(type);
	run.SetDungeonSettingId(settingId);
	run.SetDungeonUid(dungeonUid);
	run.SetStageUid(stageUid);
	run.SetLevel(state.Character().Level());
	// The gate of a mine shows the plain stats of its boss.
	run.SetGrade(type == DCT_Mine ? 0 : 1);
	run.SetDungeonFloor(1);
	return run;
}

/// Grants the reward of this type for the run's level and grade, less a penalty in percent.
void AddInstanceReward(Context &context, std::string_view kind, const DBSchema::DBInstanceProcess &run, int type, int penalty = 0)
{
	AddInstanceAmount(
	    context, InstanceRewardType(type),
	    GetInstanceReward(kind, uint32_t(run.Level()), uint32_t(run.Grade()), InstanceRewardType(type), penalty).value_or(0));
}

uint64_t GetTicket(const InstanceGradeInfoSpec &grade, InstanceGradeRewardType type)
{
	const std::string &name = InstanceGradeRewardType_Name(type);
	return name.ends_with("Equip")   ? grade.RewardTicketEquipUid()
	       : name.ends_with("Skill") ? grade.RewardTicketSkillUid()
	                                 : grade.RewardTicketRelicUid();
}

/// Adds the character's best scores against the world boss to the answer: of all days, and of this one.
void TellScores(const ResCharacterSelect &state, auto &answer)
{
	for(const DBSchema::DBInstanceProcess &run : state.InstanceProcesses())
		for(const uint64_t score : run.WorldBossDamages()) {
			answer.SetWorldBossBestScore(std::max(answer.WorldBossBestScore(), score));
			if(run.StartTimestamp() / Day == TavroTime::UtcNowULong() / Day)
				answer.SetWorldBossTodayBestScore(std::max(answer.WorldBossTodayBestScore(), score));
		}
}

/// How much more mithril the character mines, in percent: each worn piece with a soul of its own adds to it.
int GetMiningBonus(GameServer &server, const Hero &hero)
{
	const auto equips = server.Describe(hero).Equips();
	return GameDataManager::GetConfigNumber("config.mithril.mining.bonus.percent", 20) *
	       int(std::ranges::count_if(equips, [](const DBSchema::DBEquip &equip) {
		       const auto *spec = GameDataManager::GetData<EquipSpec>(equip.Uid());
		       return spec && spec->EquipSoulType() == EquipSoulType_Soul;
	       }));
}

void GiveAll(Context &context, const google::protobuf::RepeatedField<uint64_t> &rewardItemUids)
{
	for(const uint64_t uid : rewardItemUids)
		context.Server.Gifts.AddReward(*context.Hero, uid);
}

/// Grants the reward of a won stage, and marks the run as complete after its last one.
void WinStage(Context &context, DBSchema::DBInstanceProcess &run)
{
	const auto giveByLevel = [&](const auto &types) {
		for(const int type : types)
			AddInstanceReward(context, "instance", run, type);
	};
	// A dungeon may close during the fight.
	const auto noteClear = [&](auto &settings) {
		for(auto &setting : settings)
			if(setting.Dbid() == run.DungeonSettingId())
				setting.AddClearMembers(context.Hero->Id());
	};
	ResCharacterSelect &state = context.State();
	run.SetComplete(true);
	CountDeed(state, run.DungeonType() == DCT_Rift ? Achieve_RiftSuccess : Achieve_InstanceSuccess);
	if(run.DungeonType() == DCT_Bastion)
		CountDeed(state, Achieve_BastionClear);
	if(const auto *labyrinth = GameDataManager::GetData<InstanceLabyrinthInfoSpec>(run.StageUid())) {
		GiveAll(context, labyrinth->RewardItemUids());
		// Below the last floor of a labyrinth lies the next one.
		const auto floors = GameDataManager::GetDataList<InstanceLabyrinthInfoSpec>();
		if(const auto next = std::ranges::find(floors, labyrinth) + 1; next != floors.end()) {
			run.SetDungeonUid(FindDungeonOfStage<InstanceDungeonInfoSpec>((*next)->Uid())->Uid());
			run.SetStageUid((*next)->Uid());
			run.SetDungeonFloor(int32_t((*next)->Index()));
			run.SetComplete(false);
		}
	}
	else if(const auto *mine = GameDataManager::GetData<InstanceMineInfoSpec>(run.StageUid())) {
		const int64_t before = context.Character().Mithril();
		GiveAll(context, mine->RewardItemUids());
		// Mining has a weekly limit.
		DBSchema::DBCharacter &miner = context.Character();
		const int64_t found = miner.Mithril() - before;
		const int64_t bonus = found * GetMiningBonus(context.Server, *context.Hero) / 100;
		const int64_t room = GameDataManager::GetConfigNumber("config.mithril.weekly.max.count", 10) - miner.MithrilLimitCount();
		const int64_t mined = std::clamp<int64_t>(room, 0, found + bonus);
		miner.SetMithril(before + mined);
		miner.SetMithrilLimitCount(miner.MithrilLimitCount() + mined);
		auto &cleared = *state.MutablePartyInstance()->MutableClearMineStageUids();
		if(std::find(cleared.begin(), cleared.end(), mine->Uid()) == cleared.end())
			cleared.Add(mine->Uid());
		noteClear(*state.MutableInstanceMines());
	}
	else if(const auto *bastion = GameDataManager::GetData<InstanceBastionInfoSpec>(run.StageUid()))
		giveByLevel(bastion->InstancePersonalReward());
	else if(const auto *chapter = GameDataManager::GetData<InstanceChapterInfoSpec>(run.StageUid())) {
		giveByLevel(chapter->InstancePersonalReward());
		giveByLevel(chapter->InstancePartyReward());
		if(const auto *grade = GameDataManager::GetData<InstanceGradeInfoSpec>(UidOf("instance_grade.", run.Grade())))
			for(const int type : chapter->InstancePersonalGradeReward())
				context.Server.Gifts.AddItem(*context.Hero, GetTicket(*grade, InstanceGradeRewardType(type)), 1);
		DBSchema::DBPartyInstance &party = *state.MutablePartyInstance();
		party.SetDangerPoint(party.DangerPoint() + 50);
		party.SetDangerGrade(std::max(party.DangerGrade(), std::min(1 + party.DangerPoint() / 100, 10)));
		noteClear(*state.MutableInstanceChapters());
	}
	else if(const auto *rift = GameDataManager::GetData<InstanceRiftInfoSpec>(run.StageUid())) {
		// The boss is beaten for all, and another rift may have followed this one during the fight.
		for(auto &[id, hero] : context.Ledger.Heroes)
			for(DBSchema::DBInstanceRift &open : *hero.State.MutableInstanceRifts())
				if(open.Dbid() == run.DungeonSettingId())
					open.SetComplete(true);
		for(const int type : rift->InstancePartyReward())
			AddInstanceReward(context, "rift", run, type, GetRiftPenalty(int(context.Character().Level()), run.Level()));
	}
}

DBSchema::DBInstanceProcess &FindRun(Context &context, const std::string &id)
{
	return Find(*context.State().MutableInstanceProcesses(), id, ResponseInfo::ER_DUNGEON_PROCESS_ID_INVALID);
}

/// The character's place among the members of the rift; null when it has none.
RiftMemberInfo *FindRiftMember(Hero &hero, const std::string &riftId)
{
	for(DBSchema::DBInstanceRift &rift : *hero.State.MutableInstanceRifts())
		for(RiftMemberInfo &member : *rift.MutableMemberInfo())
			if(rift.Dbid() == riftId && member.CharacterId() == hero.Id())
				return &member;
	return nullptr;
}

} // namespace

bool HasOpenRift(const Hero &hero)
{
	return std::ranges::any_of(hero.State.InstanceRifts(),
	                           [&](const auto &rift) { return GetState(rift, hero.Id()) == InstanceState::Open; });
}

void FinishRun(Context &context, DBSchema::DBInstanceProcess &run, bool isWin)
{
	const DBSchema::DBCharacter before = context.Character();
	DBSchema::DBPartyInstance &party = *context.State().MutablePartyInstance();
	if(const auto *boss = GameDataManager::GetData<InstanceWorldBossSpec>(run.StageUid())) {
		GiveAll(context, boss->EnterRewardItemUids());
		if(isWin)
			GiveAll(context, boss->VictoryRewardItemUids());
	}
	else if(isWin)
		WinStage(context, run);
	// Or the party would meet the same danger for ever.
	else if(run.DungeonType() == DCT_Chapter && party.DangerGrade() > 1) {
		party.SetDangerPoint(std::max(std::min(party.DangerPoint(), 900) - 50, 0));
		party.SetDangerGrade(std::min(party.DangerGrade(), 1 + party.DangerPoint() / 100));
	}
	NoteGains(run, before, context.Character());
	run.SetEndTimestamp(TavroTime::UtcNowULong());
}

void AddInstanceAmount(Context &context, InstanceRewardType type, int64_t amount)
{
	switch(type) {
	case InstanceReward_Gold:
		return AddMoney(context.Character(), Currency_Gold, amount);
	case InstanceReward_BlueGem:
		return AddMoney(context.Character(), Currency_BlueGem, amount);
	case InstanceReward_AncientCoin:
		return AddMoney(context.Character(), Currency_AncientCoin, amount);
	case InstanceReward_RiftStone:
		if(const auto *stone = context.Server.Gifts.Draw<RiftStoneInfoSpec>([](const auto &one) { return double(one.Weight()); }))
			context.Server.Gifts.AddItem(*context.Hero, stone->Uid(), amount);
		return;
	default:
		return context.Server.Gifts.AddItem(*context.Hero, GameDataManager::RewardTypeToItemUid(type), amount);
	}
}

/// Creates today's boxes on the world map, unless they exist already.
static void FindBoxes(Context &context)
{
	ResCharacterSelect &state = context.State();
	DBSchema::DBMysteryBoxInfo &info = *state.MutableMysteryBoxInfo();
	const uint64_t now = TavroTime::UtcNowULong();
	if(info.GenerateTimestamp() / Day == now / Day)
		return;
	info.SetProc("load");
	info.SetDbid(info.Dbid().empty() ? context.Ledger.NewId("J") : info.Dbid());
	info.SetGenerateTimestamp(now);
	state.MutableMysteryBoxes()->Clear();
	// The first always holds a rift stone, so that there is a rift to open every day.
	const auto weightAt = [](int index) {
		return [=](const MysteryBoxInfoSpec &one) {
			return index || one.rewardtype() == InstanceReward_RiftStone ? double(one.Weight()) : 0;
		};
	};
	for(int index = 0; index < 5; ++index)
		if(const auto *spec = context.Server.Gifts.Draw<MysteryBoxInfoSpec>(weightAt(index))) {
			DBSchema::DBMysteryBox &box = *state.AddMysteryBoxes();
			box.SetProc("load");
			box.SetDbid(context.Ledger.NewId("J"));
			box.SetUid(spec->Uid());
			box.SetIndex(index);
		}
}

void OpenPlaces(Context &context)
{
	ResCharacterSelect &state = context.State();
	const auto first = [](const InstanceDungeonInfoSpec *dungeon) { return dungeon ? UidOf(dungeon->StagePrefix(), ".", 1) : 0; };
	const auto *labyrinth = GetDungeon("labyrinth", 1), *boss = GetDungeon("worldboss", 1);
	// The bastion's days and the end of the week are those of UTC, wherever the server stands.
	const DayOfWeek today = TavroTime::UtcNow().DayOfWeek();
	const uint32_t weekday = uint32_t(today);
	const auto *bastion = GetDungeon("bastion", weekday % 6 + 1);
	OpenForToday(context, *state.MutableInstanceLabyrinths(), labyrinth, first(labyrinth));
	OpenForToday(context, *state.MutableInstanceBastions(), bastion,
	             bastion ? UidOf(bastion->StagePrefix(), ".", TavroTime::SimpleDayOfWeek(today)) : 0);
	for(DBSchema::DBInstanceBastion &open : *state.MutableInstanceBastions())
		if(!open.Level())
			open.SetLevel(GetDepth(context));
	if(const uint64_t now = TavroTime::UtcNowULong();
	   !IsUnderWay(uint64_t(context.Character().MithrilLimitResetTimestamp()), 7 * Day)) {
		context.Character().SetMithrilLimitCount(0);
		context.Character().SetMithrilLimitResetTimestamp(int64_t((now / Day + 7 - weekday) * Day));
	}
	FindBoxes(context);
	// No dungeon is open for more than a day. The world boss's runs hold the scores, and a result that nobody has asked for needs
	// its run.
	RemoveIf(*state.MutableInstanceProcesses(), [&](const DBSchema::DBInstanceProcess &run) {
		return run.DungeonType() != DCT_WorldBoss && ElapsedMs(TavroTime::UtcNowULong(), run.StartTimestamp()) > 2 * Day &&
		       !context.Hero->Tries.contains(run.DungeonSettingId());
	});
	const auto isOver = [](const auto &setting) { return !IsUnderWay(setting.EndTimestamp(), Day); };
	RemoveIf(*state.MutableInstanceChapters(), isOver);
	RemoveIf(*state.MutableInstanceMines(), isOver);
	// A fight that goes on after midnight counts for the day on which it began.
	for(const DBSchema::DBInstanceWorldBoss &boss : state.InstanceWorldBosses())
		if(const auto fight = context.Hero->Tries.find(boss.Dbid());
		   isOver(boss) && fight != context.Hero->Tries.end() && fight->second.State == Hero::Try::Joined)
			return;
	for(const DBSchema::DBInstanceWorldBoss &boss : state.InstanceWorldBosses())
		if(boss.EndTimestamp() <= TavroTime::UtcNowULong())
			RewardBossRank(context, boss);
	RemoveIf(*state.MutableInstanceWorldBosses(), isOver);
	// Everybody meets the same boss.
	for(const auto &[id, other] : context.Ledger.Heroes)
		for(const DBSchema::DBInstanceWorldBoss &running : other.State.InstanceWorldBosses())
			if(state.InstanceWorldBosses().empty() && !isOver(running))
				*state.AddInstanceWorldBosses() = running;
	OpenForToday(context, *state.MutableInstanceWorldBosses(), boss, first(boss));
	for(DBSchema::DBInstanceWorldBoss &open : *state.MutableInstanceWorldBosses())
		if(const DBSchema::DBInstanceWorldBoss *shared = open.MaxHp() ? FindWorldBoss(context.Server, open.Dbid()) : nullptr)
			open = DBSchema::DBInstanceWorldBoss(*shared);
		else if(const auto *spec = GameDataManager::GetData<InstanceWorldBossSpec>(open.StageUid()); spec) {
			open.SetDayNum(int32_t(open.StartTimestamp() / Day));
			open.SetWeekNum(open.DayNum() / 7);
			open.SetRankStartTimestamp(open.StartTimestamp());
			open.SetRankEndTimestamp(open.EndTimestamp());
			open.SetMaxHp(spec->Hp());
			open.SetCurrentHp(spec->Hp());
		}
}

DBSchema::DBInstanceWorldBoss *FindWorldBoss(GameServer &server, std::string_view dungeonKey)
{
	for(auto &[id, hero] : server.Ledger.Heroes)
		for(DBSchema::DBInstanceWorldBoss &boss : *hero.State.MutableInstanceWorldBosses())
			if(boss.Dbid() == dungeonKey)
				return &boss;
	return nullptr;
}

void AddInstanceRequests(GameServer &server)
{
	server.On<ReqInstanceCheck>([](Context &context, const auto &, ResInstanceCheck &answer) {
		SettleTries(context);
		// Until it is tried, the bastion grows with the hero. A newcomer's first one would stay at level 1.
		for(DBSchema::DBInstanceBastion &open : *context.State().MutableInstanceBastions())
			if(!std::ranges::count(context.State().InstanceProcesses(), open.Dbid(),
			                       &DBSchema::DBInstanceProcess::DungeonSettingId))
				open.SetLevel(GetDepth(context));
		// The world map is drawn from the answer itself, so it has everything.
		const ResCharacterSelect &state = context.State(), &told = context.Hero->Told;
		TellAll(*answer.MutableInstanceProcess(), state.InstanceProcesses(), told.InstanceProcesses());
		TellAll(*answer.MutableInstanceBastions(), state.InstanceBastions(), told.InstanceBastions());
		TellAll(*answer.MutableInstanceLabyrinths(), state.InstanceLabyrinths(), told.InstanceLabyrinths());
		TellAll(*answer.MutableInstanceChapters(), state.InstanceChapters(), told.InstanceChapters());
		TellAll(*answer.MutableInstanceMines(), state.InstanceMines(), told.InstanceMines());
		TellAll(*answer.MutableInstanceWorldBosses(), state.InstanceWorldBosses(), told.InstanceWorldBosses());
		TellAll(*answer.MutableInstanceRifts(), state.InstanceRifts(), told.InstanceRifts());
		TellScores(state, answer);
	});
	server.On<ReqInstanceCloseAndOpen>(
	    [](Context &context, const ReqInstanceCloseAndOpen &request, ResInstanceCloseAndOpen &answer) {
		    const uint32_t chapter = GetPlace<ChapterInfoSpec>(request.ChapterUid());
		    const bool isMine = request.instancedungeontype() == DCT_Mine;
		    const auto *dungeon = GetDungeon(isMine ? "mine" : "chapter", chapter);
		    if(!dungeon)
			    throw Refusal{ResponseInfo::ER_CANNOT_FIND_INSTANCE};
		    const auto open = [&](auto &settings) -> auto &
		    {
			    RemoveIf(settings, [&](const auto &old) { return old.ChapterUid() == request.ChapterUid(); });
			    auto &setting = *settings.Add();
			    setting.SetProc("load");
			    setting.SetDbid(context.Ledger.NewId("D"));
			    setting.SetChapterUid(request.ChapterUid());
			    setting.SetDungeonUid(dungeon->Uid());
			    setting.SetStartTimestamp(TavroTime::UtcNowULong());
			    setting.SetEndTimestamp(setting.StartTimestamp() + Day / 2);
			    setting.SetState("open");
			    for(const PartySlot &slot : GetSlots(context.State().Party()))
				    if(!slot.CharacterId.empty())
					    setting.AddJoinMembers(slot.CharacterId);
			    return setting;
		    };
		    if(isMine) {
			    const auto *mine = FindOpen(context.State().InstanceMines(), request.ChapterUid());
			    *answer.MutableInstanceMine() = mine ? *mine : open(*context.State().MutableInstanceMines());
			    return;
		    }
		    if(const auto *other = FindOpen(context.State().InstanceChapters(), request.ChapterUid())) {
			    *answer.MutableInstanceChapter() = *other;
			    return;
		    }
		    DBSchema::DBInstanceChapter &setting = open(*context.State().MutableInstanceChapters());
		    const auto stages = GetChain<InstanceChapterInfoSpec>(dungeon->StagePrefix());
		    if(!stages.empty())
			    setting.SetStageUid(stages[setting.StartTimestamp() / 1000 % stages.size()]->Uid());
		    setting.SetLevel(GetDepth(context));
		    setting.SetGrade(std::max(context.State().PartyInstance().DangerGrade(), 1));
		    const auto affix = [&](int place) -> uint64_t {
			    const auto *group = GameDataManager::GetData<AffixInfoSpec>(UidOf("affix.", place));
			    const int count = group && place <= setting.Grade() ? group->AffixUids().size() : 0;
			    return count ? group->AffixUids()[int(setting.StartTimestamp() / 1000 % uint64_t(count))] : 0;
		    };
		    setting.SetAffix1(affix(1));
		    setting.SetAffix2(affix(2));
		    setting.SetAffix3(affix(3));
		    setting.SetAffix4(affix(4));
		    *answer.MutableInstanceChapter() = setting;
		    context.State().MutablePartyInstance()->SetOpenTotalCount(context.State().PartyInstance().OpenTotalCount() + 1);
	    });

	server.On<ReqInstanceStart>([](Context &context, const ReqInstanceStart &request, auto &) {
		const ResCharacterSelect &state = context.State();
		const std::string &id = request.InstanceSettingId();
		const DungeonCriteriaType type = request.instancedungeontype();
		SettleTries(context, id);
		const auto start = [&](const auto &setting, uint64_t stageUid) -> DBSchema::DBInstanceProcess & {
			DBSchema::DBInstanceProcess &run = GetRun(context, id, type, setting.DungeonUid(), stageUid);
			if(run.Complete())
				throw Refusal{ResponseInfo::ER_DUNGEON_CLOSED};
			run.SetStartTimestamp(TavroTime::UtcNowULong());
			return run;
		};
		switch(type) {
		case DCT_Labyrinth: {
			const auto &setting = Find(state.InstanceLabyrinths(), id, ResponseInfo::ER_DUNGEON_CLOSED);
			start(setting, setting.StageUid());
			break;
		}
		case DCT_Bastion: {
			const auto &setting = Find(state.InstanceBastions(), id, ResponseInfo::ER_DUNGEON_CLOSED);
			if(GetState(setting, nullptr) == InstanceState::Closed)
				throw Refusal{ResponseInfo::ER_DUNGEON_CLOSED};
			start(setting, setting.StageUid()).SetLevel(setting.Level());
			break;
		}
		case DCT_Chapter: {
			const auto &setting = Find(state.InstanceChapters(), id, ResponseInfo::ER_DUNGEON_CLOSED);
			DBSchema::DBInstanceProcess &run = start(setting, setting.StageUid());
			run.SetLevel(setting.Level());
			run.SetGrade(setting.Grade());
			run.SetAffix1(setting.Affix1());
			run.SetAffix2(setting.Affix2());
			run.SetAffix3(setting.Affix3());
			run.SetAffix4(setting.Affix4());
			break;
		}
		case DCT_Mine:
			start(Find(state.InstanceMines(), id, ResponseInfo::ER_DUNGEON_CLOSED), request.StageUid())
			    .SetStageUid(request.StageUid());
			break;
		default:
			throw Refusal{ResponseInfo::ER_CANNOT_FIND_INSTANCE};
		}
		BeginTry(context, id);
	});
	const auto finish = [](Context &context, const auto &request, auto &answer) {
		const DBSchema::DBInstanceProcess &run = FindRun(context, request.InstanceProcessId());
		FinishTry(context, run.DungeonSettingId());
		*answer.MutableInstanceProcess() = run;
	};
	const auto stop = [](Context &context, const auto &request, auto &) {
		DBSchema::DBInstanceProcess &run = FindRun(context, request.InstanceProcessId());
		// Leaving a dungeon counts as a loss.
		if(StopTry(context, run.DungeonSettingId()) && run.DungeonType() == DCT_Chapter)
			FinishRun(context, run, false);
	};
	server.On<ReqInstanceFinish>(finish);
	server.On<ReqInstanceStop>(stop);

	server.On<ReqInstanceWorldBossStart>(
	    [](Context &context, const ReqInstanceWorldBossStart &request, ResInstanceWorldBossStart &answer) {
		    SettleTries(context, request.InstanceSettingId());
		    const auto &boss =
		        Find(context.State().InstanceWorldBosses(), request.InstanceSettingId(), ResponseInfo::ER_DUNGEON_CLOSED);
		    DBSchema::DBInstanceProcess &run = GetRun(context, boss.Dbid(), DCT_WorldBoss, boss.DungeonUid(), boss.StageUid());
		    // Others may have beaten it since the player opened its gate.
		    if(GetWorldBossState(boss) != WorldBossState::Active || !GetWorldBossChances(&run))
			    throw Refusal{ResponseInfo::ER_DUNGEON_CLOSED};
		    run.SetWorldBossTryCount(run.WorldBossTryCount() + 1);
		    run.SetStartTimestamp(TavroTime::UtcNowULong());
		    BeginTry(context, boss.Dbid(), [id = run.Dbid()](Hero &hero) {
			    for(DBSchema::DBInstanceProcess &unfought : *hero.State.MutableInstanceProcesses())
				    if(unfought.Dbid() == id)
					    unfought.SetWorldBossTryCount(unfought.WorldBossTryCount() - 1);
		    });
		    answer.SetDungeonKey(boss.Dbid());
		    TellScores(context.State(), answer);
	    });
	server.On<ReqInstanceWorldBossFinish>(finish);
	server.On<ReqInstanceWorldBossStop>(stop);

	server.On<ReqInstanceRiftOpen>([](Context &context, const ReqInstanceRiftOpen &request, auto &) {
		ResCharacterSelect &state = context.State();
		const auto *stone = GameDataManager::GetData<RiftStoneInfoSpec>(request.RiftStoneUid());
		const auto *dungeon = GetDungeon("rift", 1);
		const auto owned =
		    std::find_if(state.MutableRiftStones()->begin(), state.MutableRiftStones()->end(),
		                 [&](const auto &record) { return record.Uid() == request.RiftStoneUid() && record.Count() > 0; });
		if(!stone || !dungeon || owned == state.MutableRiftStones()->end())
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		for(const DBSchema::DBInstanceRift &rift : state.InstanceRifts())
			if(const InstanceState now = GetState(rift, context.Hero->Id());
			   now == InstanceState::Open || now == InstanceState::Unavailable)
				throw Refusal{ResponseInfo::ER_RIFT_ALREADY_OPEN};
		owned->SetCount(owned->Count() - 1);
		owned->SetCountDelta(-1);
		DBSchema::DBInstanceRift rift;
		rift.SetProc("add");
		rift.SetDbid(context.Ledger.NewId("D"));
		rift.SetDungeonUid(dungeon->Uid());
		rift.SetStageUid(stone->StageUid());
		rift.SetLevel(GetDepth(context));
		rift.SetGrade(stone->riftgrade());
		rift.SetAttribute(stone->riftattribute());
		rift.SetStartTimestamp(TavroTime::UtcNowULong());
		rift.SetEndTimestamp(rift.StartTimestamp() + Day / 6);
		// Whoever has joined with an open rift of his own keeps it.
		std::vector<Hero *> members = context.Ledger.PartyOf(*context.Hero);
		std::erase_if(members, [](const Hero *member) { return HasOpenRift(*member); });
		for(const Hero *member : members) {
			RiftMemberInfo &info = *rift.AddMemberInfo();
			info.SetCharacterId(member->Id());
			info.SetUid(member->State.Character().Uid());
		}
		for(Hero *member : members) {
			member->State.MutableInstanceRifts()->Clear();
			*member->State.AddInstanceRifts() = rift;
		}
		if(context.Server.Combat)
			context.Server.Combat->Log(*context.Hero, PartyLogType::RiftOpen, rift.StageUid(), uint32_t(rift.Grade()));
	});
	server.On<ReqInstanceRiftStart>([](Context &context, const ReqInstanceRiftStart &request, ResInstanceRiftStart &answer) {
		SettleTries(context, request.InstanceSettingId());
		const DBSchema::DBInstanceRift &rift =
		    Find(*context.State().MutableInstanceRifts(), request.InstanceSettingId(), ResponseInfo::ER_RIFT_CLOSED);
		if(GetState(rift, context.Hero->Id()) != InstanceState::Open)
			throw Refusal{ResponseInfo::ER_RIFT_CLOSED};
		RiftMemberInfo &member = *FindRiftMember(*context.Hero, rift.Dbid());
		const int64_t gems = context.Character().BlueGem();
		if(const RiftChallenge challenge = GetRiftChallenge(member.TryCount()); challenge.Price)
			Pay(context, challenge.Price->Currencies());
		member.SetTryCount(member.TryCount() + 1);
		BeginTry(context, rift.Dbid(), [id = rift.Dbid(), price = gems - context.Character().BlueGem()](Hero &hero) {
			AddMoney(*hero.State.MutableCharacter(), Currency_BlueGem, price);
			if(RiftMemberInfo *unfought = FindRiftMember(hero, id))
				unfought->SetTryCount(unfought->TryCount() - 1);
		});
		DBSchema::DBInstanceProcess &run = GetRun(context, rift.Dbid(), DCT_Rift, rift.DungeonUid(), rift.StageUid());
		run.SetLevel(rift.Level());
		run.SetGrade(rift.Grade());
		run.SetStartTimestamp(TavroTime::UtcNowULong());
		answer.SetDungeonKey(rift.Dbid() + ":" + context.Hero->Id());
	});
	server.On<ReqInstanceRiftFinish>(finish);
	server.On<ReqInstanceRiftStop>(stop);
}

} // namespace Tavro::StandIn
