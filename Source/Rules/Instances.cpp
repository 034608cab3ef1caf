/*
 * Derives what a player can do in instance dungeons, boss fights, rifts and mines from the
 * server's records, the data tables and the current UTC time. Nothing is cached or written, so a
 * state holds for the moment of the call. The tests run in order of precedence: the first that
 * matches decides, and moving one changes what the player is told. Two templates hold the rules
 * shared by party dungeons and by bosses. For mines, the best cleared stage determines both the
 * stage that is shown first and the list to choose from.
 */
#include "Rules/Instances.h"

#include "Utils/TavroString.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;
using namespace std::chrono_literals;

InstanceState GetState(const DBInstanceLabyrinth &, const DBInstanceProcess *run)
{
	return run && run->Complete() ? InstanceState::Cleared : InstanceState::Open;
}

InstanceState GetState(const DBInstanceBastion &setting, const DBInstanceProcess *run)
{
	// The stage comes from the run when there is one, otherwise from the setting. A stage that the
	// data doesn't know does not count as closed.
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
	// The end time itself is still within the period. This test precedes the one for membership,
	// so an outsider sees an expired dungeon as Ended and not as Unavailable.
	if(TavroTime::UtcNowULong() > setting.EndTimestamp())
		return InstanceState::Ended;
	if(std::find(members.begin(), members.end(), characterId) == members.end())
		return InstanceState::Unavailable;
	// Compares counts, not ids. The member list can't be empty here, because the character was
	// just found in it; otherwise 0 >= 0 would report a clear.
	if(setting.ClearMembers().size() >= members.size())
		return InstanceState::ClearedByAll;
	return run && run->Complete() ? InstanceState::Cleared : InstanceState::Open;
}

template <class T> InstanceState GetBossState(const T &setting)
{
	const uint64_t now = TavroTime::UtcNowULong();
	// Defeat outranks time, so a beaten boss stays Defeated after its end. Ended also covers the
	// time before the start; both limits belong to the period.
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

InstanceState GetState(const DBInstanceRift &setting, std::string_view characterId)
{
	const InstanceState state = GetBossState(setting);
	// Tests whether there is a count, not its value: a member with 0 attempts is admitted. A
	// defeated or ended rift looks the same to everybody.
	return state == InstanceState::Open && !GetTryCount(setting, characterId) ? InstanceState::Unavailable : state;
}

WorldBossState GetWorldBossState(const DBInstanceWorldBoss &boss)
{
	// GetBossState returns just three states, so whatever is neither open nor defeated becomes
	// Expired. The remaining values of WorldBossState don't arise here.
	const InstanceState state = GetBossState(boss);
	return state == InstanceState::Open       ? WorldBossState::Active
	       : state == InstanceState::Defeated ? WorldBossState::Dead
	                                          : WorldBossState::Expired;
}

bool HasNewcomer(const DBParty &party, const DBInstanceWorldBoss &boss)
{
	// Both limits are exclusive. A join time of 0 never counts, since it can't be later than the
	// start.
	for(const uint64_t joined :
	    {party.User0JoinTimestamp(), party.User1JoinTimestamp(), party.User2JoinTimestamp(), party.User3JoinTimestamp()})
		if(joined > boss.StartTimestamp() && joined < boss.EndTimestamp())
			return true;
	return false;
}

float GetHealthShare(int64_t current, int64_t max)
{
	// The guard prevents a division by zero, and the clamp keeps negative or excess HP within the
	// range.
	return max > 0 ? std::clamp(float(current) / float(max), 0.f, 1.f) : 0;
}

std::string GetWorldBossHealthText(const DBInstanceWorldBoss &boss)
{
	const float percent = GetHealthShare(boss.CurrentHp(), boss.MaxHp()) * 100;
	// Death is judged by the HP itself, because a tiny share would look like zero: 1 of 100000 HP
	// is 0.001% and is shown as "0.1%".
	return boss.CurrentHp() <= 0 ? "0.0%" : percent < .1f ? "0.1%" : TavroString::Format("{0:f1}%", percent);
}

int GetWorldBossChances(const DBInstanceProcess *run)
{
	const int used = run ? run->WorldBossTryCount() : 0;
	// More attempts than the setting allows give 0: with the default of 2 and 3 used, the result
	// is not -1.
	return std::max(GameDataManager::GetConfigNumber("config.worldboss.challenge.count", 2) - used, 0);
}

int64_t GetRankingDay(const DBInstanceWorldBoss &boss)
{
	// The division drops the started day: 30 hours elapsed give 1 + 1 = day 2.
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
	// Ordered by grade from 1 to 5; the numbers are the defaults for the settings.
	static constexpr struct {
		Key Setting;
		int Count;
	} bars[] = {
	    {"config.rift.hp.bar.uncommon.count", 5},       {"config.rift.hp.bar.rare.count", 7},
	    {"config.rift.hp.bar.epic.count", 10},          {"config.rift.hp.bar.legendary.count", 15},
	    {"config.rift.hp.bar.transcendence.count", 20},
	};
	// A grade outside 1 to 5 uses the first entry, which keeps the index in range. Grade 4 reads
	// index 3.
	const auto &[key, count] = bars[rift.Grade() >= 1 && rift.Grade() <= 5 ? rift.Grade() - 1 : 0];
	return GameDataManager::GetConfigNumber(key, count);
}

int GetRiftPenalty(int characterLevel, int riftLevel)
{
	// With the default, the first 15 levels above the rift cost nothing.
	const int beyond = characterLevel - riftLevel - GameDataManager::GetConfigNumber("config.rift.reward_penalty.level.diff", 15);
	// With the defaults, level 40 in a rift of level 22 is 3 levels beyond and loses 30 percent;
	// from 8 levels on, the limit of 80 applies.
	return beyond <= 0 ? 0
	                   : std::min(GameDataManager::GetConfigNumber("config.rift.reward_penalty.reward.max.percent", 80),
	                              GameDataManager::GetConfigNumber("config.rift.reward_penalty.reward.percent", 10) * beyond);
}

StackedHealth StackHealth(int64_t current, int64_t max, int bars)
{
	bars = std::max(bars, 1);
	current = std::max<int64_t>(current, 0);
	// A bar holds at least 1 HP, so the divisions are valid even when there are more bars than HP.
	// For 600 of 1000 HP in 4 bars, each holds 250: 2 are full and the front one is filled to 100
	// / 250 = 0.4. The upper limit matters when the division leaves a remainder: 7 HP in 4 bars
	// would otherwise count as 7 full ones.
	const int64_t perBar = std::max<int64_t>(max / bars, 1), full = std::min<int64_t>(current / perBar, bars);
	return {int(full), GetHealthShare(current - perBar * full, perBar)};
}

size_t GetGradeFrame(int grade, size_t frameCount)
{
	// Grades 1 and 2 give tier 1, 3 and 4 give tier 2. The wider type keeps the addition from
	// overflowing for the largest int.
	const int64_t tier = (int64_t{grade} + 1) / 2;
	return tier >= 1 && size_t(tier) < frameCount ? size_t(tier - 1) : 0;
}

uint32_t GetMithrilYield(const InstanceMineInfoSpec &stage, int bonus)
{
	// Only the first reward counts. Without one, or with one of another type, the yield is 0.
	const auto *reward =
	    stage.RewardItemUids().empty() ? nullptr : GameDataManager::GetData<RewardItemInfoSpec>(stage.RewardItemUids()[0]);
	if(!reward || reward->rewardtype() != Reward_Mithril)
		return 0;
	const auto amount = uint32_t(reward->RewardValue());
	// The bonus is rounded down: 15 percent of 50 is 7.5, so the result is 57. A bonus of zero or
	// less changes nothing.
	return bonus >= 1 ? amount + uint32_t(float(bonus) * float(amount) / 100) : amount;
}

const InstanceMineInfoSpec *GetCurrentMineStage(const InstanceDungeonInfoSpec &mine, const DBPartyInstance *party)
{
	const auto *cleared = party ? GetClearedMineStage(mine, *party) : nullptr;
	return cleared ? cleared : GameDataManager::GetData<InstanceMineInfoSpec>(UidOf(mine.StagePrefix(), ".", 1));
}

const InstanceMineInfoSpec *GetClearedMineStage(const InstanceDungeonInfoSpec &mine, const DBPartyInstance &party)
{
	const auto &cleared = party.ClearMineStageUids();
	const InstanceMineInfoSpec *best = nullptr;
	// Each match replaces the one before, so the order of the chain decides what is best, not a
	// comparison of grades. Gaps don't matter: with the first and fourth stages cleared, the
	// fourth is returned.
	for(const auto *stage : GetChain<InstanceMineInfoSpec>(mine.StagePrefix()))
		if(std::find(cleared.begin(), cleared.end(), stage->Uid()) != cleared.end())
			best = stage;
	return best;
}

std::vector<const InstanceMineInfoSpec *> GetMineStages(const InstanceDungeonInfoSpec &mine, const DBPartyInstance &party)
{
	const auto *cleared = GetClearedMineStage(mine, party);
	// With grade 3 cleared, stages up to grade 4 remain; with nothing cleared, those up to grade
	// 1.
	const int64_t highest = cleared ? int64_t{cleared->Grade()} + 1 : 1;
	auto stages = GetChain<InstanceMineInfoSpec>(mine.StagePrefix());
	std::erase_if(stages, [highest](const InstanceMineInfoSpec *stage) { return stage->Grade() > highest; });
	return stages;
}

} // namespace Tavro
