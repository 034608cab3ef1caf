/*
 * Lists a season's missions and works out what can be claimed, by comparing the counts in the
 * server's records with the goals in the data tables. What was already claimed is recorded in
 * three ways: an index for achievements, a flag for missions and lists of uids for the medal
 * track. These functions only read, so a result is outdated once a record changes.
 */
#include "Rules/Missions.h"

#include "Utils/Find.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;

std::vector<const MissionInfoSpec *> GetMissions(const MissionScheduleInfoSpec &season, MissionType type)
{
	std::vector<const MissionInfoSpec *> missions;
	if(type == Mission_Daily)
		missions = GetChain<MissionInfoSpec>(season.DailyMissionUidPrefix());
	else if(type == Mission_Weekly)
		missions = GetChain<MissionInfoSpec>(season.WeeklyMissionUidPrefix());
	else if(type == Mission_Elite)
		missions = GetChain<MissionInfoSpec>(season.EliteMissionUidPrefix());
	// The prefix alone doesn't decide: missions of another type in the same chain are dropped. For
	// a type without a chain the list is already empty.
	std::erase_if(missions, [type](const MissionInfoSpec *mission) { return mission->MissionType() != type; });
	return missions;
}

std::vector<const MissionRewardInfoSpec *> GetMedalTrack(const MissionScheduleInfoSpec &season)
{
	return GetChain<MissionRewardInfoSpec>(season.MissionRewardUidPrefix());
}

std::string GetAchievementDesc(const AchievementInfoSpec &achievement, uint32_t step)
{
	// The search leaves out the closing brace so that placeholders with a format, such as
	// "{0:n0}", are found too. A step out of range returns the text unformatted.
	if(step >= static_cast<uint32_t>(achievement.AchieveCounts().size()) || achievement.Desc().find("{0") == std::string::npos)
		return achievement.Desc();
	if(auto text = TavroString::TryFormat(achievement.Desc(), achievement.AchieveCounts()[static_cast<int>(step)]))
		return *text;
	TavroLog::LogError("[Mission] Invalid Desc : {0}", achievement.Uid());
	return achievement.Desc();
}

AchievementStep GetStep(const DBAchievement &achievement)
{
	const auto *spec = GameDataManager::GetData<AchievementInfoSpec>(achievement.Uid());
	if(!spec) {
		TavroLog::LogError("Unknown achievement uid {0}", achievement.Uid());
		return {};
	}
	// None is rewarded yet at -1.
	const int64_t next = std::max(int64_t{achievement.RewardIndex()} + 1, int64_t{0}), count = spec->AchieveCounts().size();
	// Once all steps are rewarded, next lies one past the end, and the index stays at the last
	// step. With an empty list, count - 1 is -1 and the index becomes 0.
	const size_t index = static_cast<size_t>(std::max(std::min(next, count - 1), int64_t{0}));
	const uint32_t goal = At(spec->AchieveCounts(), index);
	// Complete must be tested first, or a finished achievement would offer its last reward again.
	// With goals of 10, 50 and 100, reward index 0 and a count of 60, step 1 has the goal 50 and
	// its reward is due.
	const AchievementState state = next >= count                 ? AchievementState::Complete
	                               : achievement.Count() >= goal ? AchievementState::Reward
	                                                             : AchievementState::InProgress;
	return {state, static_cast<uint32_t>(index), goal, At(spec->AchieveRewards(), index)};
}

bool HasReward(const DBMission &mission)
{
	const auto *spec = GameDataManager::GetData<MissionInfoSpec>(mission.Uid());
	// A mission that the data doesn't know has no reward.
	return spec && !mission.Reward() && mission.Count() >= spec->AchieveCount();
}

const MissionTimeInfo *GetPeriod(const DBMissionReward &season, MissionType type)
{
	const uint64_t now = TavroTime::UtcNowULong();
	const MissionTimeInfo *last = nullptr;
	// Both limits belong to the period. The loop goes on after a match so that a later one
	// replaces it.
	for(const MissionTimeInfo &period : season.MissionTimestamps())
		if(period.MissionType() == type && period.StartTimestamp() <= now && now <= period.EndTimestamp())
			last = &period;
	return last;
}

MedalStep GetStep(const MissionRewardInfoSpec &step, const DBMissionReward &season, bool hasPass)
{
	const auto isIn = [&step](const auto &uids) { return std::find(uids.begin(), uids.end(), step.Uid()) != uids.end(); };
	// Below the required medals all three flags stay false, whatever the lists contain.
	if(season.MedalCount() < step.RequireMedalCount())
		return {};
	// The two rewards are claimed separately. The special one also needs the pass and an item on
	// this step.
	return {true, !isIn(season.RewardUids()), hasPass && step.SpecialRewardItemUid() && !isIn(season.RewardSpecialUids())};
}

} // namespace Tavro
