#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace Protocol {
class ArenaRank;
}
class UidCharacterView;

/// A player of the arena, wherever one is shown: who he is, his rank with its title, and his points.
class ArenaRankingElem : public Component {
public:
	void Describe(Description &d) override;

	/// `total`: how many are ranked; 0 where nobody has said.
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
	/// What only a ranked player has.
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
