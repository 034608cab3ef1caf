#include "Rules/Instances.h"

#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;
using namespace std::chrono_literals;

const DBInstanceProcess *FindRun(const Records<DBInstanceProcess> &runs, std::string_view settingId)
{
	for(const DBInstanceProcess *run : runs)
		if(run->DungeonSettingId() == settingId)
			return run;
	return nullptr;
}

InstanceState GetState(const DBInstanceLabyrinth &, const DBInstanceProcess *run)
{
	return run && run->Complete() ? InstanceState::Cleared : InstanceState::Open;
}

InstanceState GetState(const DBInstanceBastion &setting, const DBInstanceProcess *run)
{
	const auto *stage = GameDataManager::GetData<InstanceBastionInfoSpec>(GetStageUid(setting, run));
	if(stage && !stage->IsOpen())
		return InstanceState::Closed;
	return run && run->Complete() ? InstanceState::Cleared : InstanceState::Open;
}

namespace {

/// A party opens the dungeons of a chapter for those who are in it then.
template <class T> InstanceState GetPartyState(const T &setting, const DBInstanceProcess *run, std::string_view characterId)
{
	const auto &members = setting.JoinMembers();
	if(TavroTime::UtcNowULong() > setting.EndTimestamp())
		return InstanceState::Ended;
	if(std::find(members.begin(), members.end(), characterId) == members.end())
		return InstanceState::Unavailable;
	if(setting.ClearMembers().size() >= members.size())
		return InstanceState::ClearedByAll;
	return run && run->Complete() ? InstanceState::Cleared : InstanceState::Open;
}

template <class T> InstanceState GetBossState(const T &setting)
{
	const uint64_t now = TavroTime::UtcNowULong();
	return setting.Complete()                                               ? InstanceState::Defeated
	       : now < setting.StartTimestamp() || now > setting.EndTimestamp() ? InstanceState::Ended
	                                                                        : InstanceState::Open;
}

} // namespace

InstanceState GetState(const DBInstanceChapter &setting, const DBInstanceProcess *run, std::string_view characterId)
{
	return GetPartyState(setting, run, characterId);
}

InstanceState GetState(const DBInstanceMine &setting, const DBInstanceProcess *run, std::string_view characterId)
{
	return GetPartyState(setting, run, characterId);
}

InstanceState GetState(const DBInstanceWorldBoss &setting)
{
	return GetBossState(setting);
}

InstanceState GetState(const DBInstanceRift &setting, std::string_view characterId)
{
	const InstanceState state = GetBossState(setting);
	return state == InstanceState::Open && !GetTryCount(setting, characterId) ? InstanceState::Unavailable : state;
}

int GetWorldBossChances(const DBInstanceProcess *run)
{
	const int used = run ? run->WorldBossTryCount() : 0;
	return std::max(GameDataManager::GetConfigNumber("config.worldboss.challenge.count", 2) - used, 0);
}

int64_t GetRankingDay(const DBInstanceWorldBoss &boss)
{
	return std::chrono::milliseconds(ElapsedMs(TavroTime::UtcNowULong(), boss.RankStartTimestamp())) / 24h + 1;
}

std::optional<uint32_t> GetTryCount(const DBInstanceRift &rift, std::string_view characterId)
{
	for(const RiftMemberInfo &member : rift.MemberInfo())
		if(member.CharacterId() == characterId)
			return member.TryCount();
	return std::nullopt;
}

int GetBarCount(const DBInstanceRift &rift)
{
	static constexpr struct {
		Key Setting;
		int Count;
	} bars[] = {
	    {"config.rift.hp.bar.uncommon.count", 5},       {"config.rift.hp.bar.rare.count", 7},
	    {"config.rift.hp.bar.epic.count", 10},          {"config.rift.hp.bar.legendary.count", 15},
	    {"config.rift.hp.bar.transcendence.count", 20},
	};
	const auto &[key, count] = bars[rift.Grade() >= 1 && rift.Grade() <= 5 ? rift.Grade() - 1 : 0];
	return GameDataManager::GetConfigNumber(key, count);
}

const InstanceMineInfoSpec *GetClearedMineStage(const InstanceDungeonInfoSpec &mine, const DBPartyInstance &party)
{
	const auto &cleared = party.ClearMineStageUids();
	const InstanceMineInfoSpec *best = nullptr;
	for(const auto *stage : GetChain<InstanceMineInfoSpec>(mine.StagePrefix()))
		if(std::find(cleared.begin(), cleared.end(), stage->Uid()) != cleared.end())
			best = stage;
	return best;
}

std::vector<const InstanceMineInfoSpec *> GetMineStages(const InstanceDungeonInfoSpec &mine, const DBPartyInstance &party)
{
	const auto *cleared = GetClearedMineStage(mine, party);
	const int64_t highest = cleared ? int64_t{cleared->Grade()} + 1 : 1;
	auto stages = GetChain<InstanceMineInfoSpec>(mine.StagePrefix());
	std::erase_if(stages, [highest](const InstanceMineInfoSpec *stage) { return stage->Grade() > highest; });
	return stages;
}

} // namespace Tavro
