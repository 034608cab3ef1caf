#pragma once

#include "Rules/Records.h"

namespace Tavro {

/// The missions that one tab of a season lists.
std::vector<const GameData::MissionInfoSpec *> GetMissions(const GameData::MissionScheduleInfoSpec &season,
                                                           GameData::MissionType type);
/// The steps of a season's medal track.
std::vector<const GameData::MissionRewardInfoSpec *> GetMedalTrack(const GameData::MissionScheduleInfoSpec &season);
/// An achievement's text with the goal of one of its steps, counted from 0.
std::string GetAchievementDesc(const GameData::AchievementInfoSpec &achievement, uint32_t step);

enum class AchievementState { None, InProgress, Reward, Complete };
/// An achievement's current step and its goal; the last step once all are done.
struct AchievementStep {
	AchievementState State = AchievementState::None;
	uint32_t Index = 0, Goal = 0, RewardGems = 0;
};
/// Logs an error and returns no step for an unknown achievement.
AchievementStep GetStep(const DBSchema::DBAchievement &achievement);

/// Whether the mission's medals can be claimed.
bool HasReward(const DBSchema::DBMission &mission);
/// The day or week that these missions run in now; null between two. Of several, the last counts.
const GameData::MissionTimeInfo *GetPeriod(const DBSchema::DBMissionReward &season, GameData::MissionType type);

/// The player's state of one step of the medal track.
struct MedalStep {
	bool IsReached = false, CanClaim = false, CanClaimSpecial = false;
};
/// The special rewards come with a pass.
MedalStep GetStep(const GameData::MissionRewardInfoSpec &step, const DBSchema::DBMissionReward &season, bool hasPass);

} // namespace Tavro
