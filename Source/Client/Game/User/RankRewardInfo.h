#pragma once

#include "Client/Game/User/Records.h"

namespace Tavro {

/// Whether one of the main server's rankings has a reward waiting for the best place that the player has reached.
struct RankRewardInfo {
	Record<DBRankReward> Reward;
	/// The smaller, the better.
	GameData::RankGradeType MaxGrade = GameData::RankGrade_None;
	bool HasReward = false;
};

} // namespace Tavro
