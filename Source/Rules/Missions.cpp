#include "Rules/Missions.h"

#include "Utils/TavroLog.h"

namespace Tavro {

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
	std::erase_if(missions, [type](const MissionInfoSpec *mission) { return mission->MissionType() != type; });
	return missions;
}

std::vector<const MissionRewardInfoSpec *> GetMedalTrack(const MissionScheduleInfoSpec &season)
{
	return GetChain<MissionRewardInfoSpec>(season.MissionRewardUidPrefix());
}

std::string GetAchievementText(const AchievementInfoSpec &achievement, uint32_t step)
{
	if(step >= static_cast<uint32_t>(achievement.AchieveCounts().size()) || achievement.Desc().find("{0}") == std::string::npos)
		return achievement.Desc();
	if(auto text = TavroString::TryFormat(achievement.Desc(), achievement.AchieveCounts()[static_cast<int>(step)]))
		return *text;
	TavroLog::LogError("[Mission] Invalid Desc : {0}", achievement.Uid());
	return achievement.Desc();
}

} // namespace Tavro
