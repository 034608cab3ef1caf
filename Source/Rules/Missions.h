#pragma once

#include "Rules/Chains.h"

namespace Tavro {

/// The missions that one tab of a season lists.
std::vector<const GameData::MissionInfoSpec *> GetMissions(const GameData::MissionScheduleInfoSpec &season,
                                                           GameData::MissionType type);
/// The steps of a season's medal track.
std::vector<const GameData::MissionRewardInfoSpec *> GetMedalTrack(const GameData::MissionScheduleInfoSpec &season);
/// An achievement's text with the goal of one of its steps, counted from 0.
std::string GetAchievementText(const GameData::AchievementInfoSpec &achievement, uint32_t step);

} // namespace Tavro
