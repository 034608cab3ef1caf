#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace Protocol {
class ArenaRank;
}
class UidCharacterView;

/// Shows a player of the arena: the hero, the rank with its title, and the points.
class ArenaRankingElem : public Component {
public:
	void Describe(Description &d) override;

	/// `total`: how many players are ranked; 0 when that is unknown.
	void Invalidate(const DBArenaInfo &info, const DBCharacter *character, uint32_t total);
	/// An opponent, whose party can be looked at.
	void Invalidate(Record<Protocol::ArenaTarget> target);
	void Invalidate(const Protocol::ArenaRank &rank, uint32_t total, bool isBetaSeason);
	void Invalidate(const DBArenaHistory &history, const DBCharacter &character);
	void Clear();
	void ShowRankingGroup(bool show);
	void OnClickDetailInfoButton();

	Ref<UidCharacterView> CharacterView;
	Ref<TavroText> NickName, CombatPoint, RankingTitleLabel, RankingLabel, RankingPointLabel, RankingRatioLabel;
	Ref<TavroImage> RankingIcon;
	/// Shown for ranked players only.
	Ref<Object> RankingGroup;
	/// The first three have medals in place of numbers.
	bool UseRankingIcon = false;
	std::string RankingLabelFormat;

private:
	void InvalidateInner(int64_t rank, int64_t rankingPoint, const DBCharacter *character, uint32_t total);
	void SetRanking(uint32_t rank, uint32_t total);

	Record<Protocol::ArenaTarget> _arenaTarget;
	std::string _characterId;
};

} // namespace Tavro
