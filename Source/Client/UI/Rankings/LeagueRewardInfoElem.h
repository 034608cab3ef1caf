#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Rules/Ranks.h"

namespace Tavro {

namespace Protocol {
class ArenaRank;
class ResRankList;
} // namespace Protocol
class RewardSlot;

/// What one grade of a ranking gets, with a mark on the player's own. On the main server the reward is taken right here.
class LeagueRewardInfoElem : public Component {
public:
	void Describe(Description &d) override;

	/// What a league pays at its end.
	void Invalidate(const GameData::LeagueRewardInfoSpec &spec);
	/// One of a league's three payments; `currentIndex` is the next to be made, 3 after the last.
	void Invalidate(const GameData::LeagueRewardInfoSpec &spec, int selectIndex, int currentIndex,
	                const Protocol::ResRankList &rank);
	/// `maxGrade`: the best that the player has reached, which earns all below it too.
	void Invalidate(const GameData::RankingInfoSpec &spec, Record<DBRankReward> reward, GameData::RankGradeType maxGrade);
	void Invalidate(const GameData::WorldBossRankRewardInfoSpec &spec, const Protocol::ResRankList &rank);
	void Invalidate(const GameData::ArenaRankRewardInfoSpec &spec, const Protocol::ArenaRank *myRank, uint32_t totalRanker);
	void OnReward();

	static GameData::RankGradeType MyRankGrade(uint32_t rank, uint32_t max) { return GetLeagueRankGrade(rank, max); }
	static GameData::BossRankGradeType WorldBossRankGrade(uint32_t rank, uint32_t max) { return GetBossRankGrade(rank, max); }
	static GameData::BossRankGradeType ArenaRankGrade(uint32_t rank, uint32_t max) { return GetBossRankGrade(rank, max); }

	Ref<TavroImage> Emblem;
	Ref<TavroText> Title, Ranking;
	Ref<RewardSlot> Reward;
	Ref<Image> SelectCover, DimmedCover;
	Ref<Object> MeTag;

private:
	void ShowGrade(const std::string &name, const std::string &rankIcon, const std::string &band);
	void ShowScoreGrade(const auto &spec, bool isMine);
	void MarkAsMine(bool withCover);

	const GameData::RankingInfoSpec *_rankingInfoSpec = nullptr;
	Record<DBRankReward> _rankReward;
	GameData::RankGradeType _maxGrade = GameData::RankGrade_None;
	Errand _claim;
};

} // namespace Tavro
