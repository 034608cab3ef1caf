#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace Protocol {
class RankerCharacter;
}
class PartyMemberPortrait;

/// The medal of one of the first three; empty for all others.
std::string GetRankIconName(int64_t rank);
/// "Top 4.2%" of `total`; without a rank, "Top 100%".
std::string GetTopPercentText(uint32_t rank, uint32_t total);

/// One row of a ranking: a party and how far it has come, or a character and its score.
class RankingElem : public Component {
public:
	void Describe(Description &d) override;

	/// `me`: it is the player's own. A null party changes nothing; a null character empties the row.
	/// A party without a name is given one, in the record itself.
	void Invalidate(Protocol::RankerParty *ranker, uint32_t total, bool me);
	void Invalidate(const Protocol::RankerCharacter *ranker, uint32_t total, bool me);
	void Clear();
	void ShowRank(uint32_t rank);
	/// The party's captain; null when the list of members lacks that character.
	static const DBCharacter *GetLeader(const Protocol::RankerParty &ranker);
	void OnClick();

	Ref<Image> SelectCover;
	Ref<TavroImage> Emblem;
	Ref<TavroText> Ranking, Title, Point, Percentage;
	Ref<PartyMemberPortrait> Portrait;

private:
	void ShowPlayer(const DBCharacter *character, const std::string &title, const std::string &point,
	                const std::string &percentage);

	Record<Protocol::RankerParty> _rankerParty;
};

} // namespace Tavro
