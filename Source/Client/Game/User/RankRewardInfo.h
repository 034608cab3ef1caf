#pragma once

#include "Client/Game/User/Records.h"

namespace Tavro {

/// Whether one of the main server's rankings has a reward waiting for the best place that the player has reached.
struct RankRewardInfo {
	explicit RankRewardInfo(Record<DBRankReward> reward);

	static GameData::RankType TypeOf(const DBRankReward &reward);
	/// Takes the schema's own words, such as "RankGrade_in10".
	static GameData::RankGradeType RankGradeToEnum(const std::string &text);

	Record<DBRankReward> Reward;
	/// The smaller, the better.
	GameData::RankGradeType MaxGrade;
	bool HasReward = false;
};

} // namespace Tavro
