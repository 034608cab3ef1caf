#pragma once

#include "Client/Game/User/Records.h"
#include "Rules/Missions.h"

namespace Tavro {

/// An achievement as the screens show it: the player's record, its place in the data, and what the current step wants.
struct AchievementInfo {
	explicit AchievementInfo(Record<DBAchievement> achievement);

	/// The text with the goal of the current step.
	std::string GetDesc() const;
	/// With the goal of the first step.
	static std::string GetDesc(const GameData::AchievementInfoSpec &spec);

	Record<DBAchievement> Achievement;
	/// None for an achievement that the data doesn't know.
	const GameData::AchievementInfoSpec *Spec;
	AchievementState State;
	/// The goal of the current step; 0 when all steps are done.
	uint32_t AchieveCount;
};

} // namespace Tavro
