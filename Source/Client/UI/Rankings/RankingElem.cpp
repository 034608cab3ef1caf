/*
 * Fills one ranking row from either a party or a single character. Both Invalidate overloads set
 * the highlight and the rank first, then pass the texts to ShowPlayer, which overwrites portrait,
 * title, points and percentage together so that a reused row keeps nothing old. _rankerParty
 * decides what a click does: it holds a copy of the party for the detail popup, and is null for
 * characters and empty rows, where a click does nothing.
 */
#include "RankingElem.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Party/PartyDetailPopup.h"
#include "Client/UI/Party/PartyMemberPortrait.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(RankingElem, Component, SelectCover, Emblem, Ranking, Title, Point, Percentage, Portrait, OnClick)

std::string GetRankIconName(int64_t rank)
{
	static constexpr const char *medals[] = {"icon_rank1st", "icon_rank2nd", "icon_rank3rd"};
	// The range check keeps the index within 0 to 2; rank 0, which stands for no rank, gets no
	// medal.
	return rank >= 1 && rank <= 3 ? medals[rank - 1] : "";
}

std::string GetTopPercentText(uint32_t rank, uint32_t total)
{
	// The missing rank is tested first, so rank 0 gives 100 even when the total is 0 as well. A
	// rank without a total gives 0 and avoids the division. Rank 5 of 120 gives 4.2.
	return Lang("lang.league.top.percent", !rank    ? "100"
	                                       : !total ? "0"
	                                                : TavroString::Format("{0:f1}", float(rank) * 100 / float(total)));
}

static std::string ProgressOf(const DBParty &party)
{
	const UserManager &user = *UserManager::Instance();
	const auto *chapter = GameDataManager::GetData<GameData::ChapterInfoSpec>(party.ChapterUid());
	// Without a chapter there is no name to show, so the whole progress text stays empty.
	return !chapter ? ""
	                : TavroString::Format("{0} {1}-{2}", chapter->Name(), user.AdventureDungeonIndex(party.DungeonUid()),
	                                      user.AdventureStageIndex(party.StageUid()));
}

void RankingElem::Invalidate(Protocol::RankerParty *ranker, uint32_t total, bool me)
{
	if(!ranker)
		return;
	// The row's own copy, so that OnClick does not depend on the caller's record still being
	// there.
	_rankerParty = std::make_shared<Protocol::RankerParty>(*ranker);
	Tavro::SetEnabled(SelectCover, me);
	ShowRank(ranker->Rank());
	DBParty &party = *ranker->MutableParty();
	const DBCharacter *leader = GetLeader(*ranker);
	// The rank stays visible and a click still opens the party; only the details of the player are
	// blanked.
	if(!leader) {
		TavroLog::LogError("Cannot find captain in party {0}", party.Name());
		return ShowPlayer(nullptr, "", "", "");
	}
	// `party` refers into the caller's record, so the new name lands there. _rankerParty was
	// copied before that and has to be copied again, or the detail popup would open without the
	// name.
	if(party.Name().empty()) {
		party.SetName(TavroString::Format(TextDataManager::GetText("lang.party.partyname", "{0}의 파티"), leader->Nickname()));
		*_rankerParty = *ranker;
	}
	ShowPlayer(leader, party.Name(), ProgressOf(party), GetTopPercentText(ranker->Rank(), total));
}

void RankingElem::Invalidate(const Protocol::RankerCharacter *ranker, uint32_t total, bool me)
{
	if(!ranker)
		return Clear();
	// A reused row would otherwise still open the party it showed before.
	_rankerParty = nullptr;
	Tavro::SetEnabled(SelectCover, me);
	ShowRank(ranker->Rank());
	ShowPlayer(&ranker->Character(), ranker->Character().Nickname(),
	           Lang("lang.league.point", TavroString::NumberFormat(ranker->Score())), GetTopPercentText(ranker->Rank(), total));
}

void RankingElem::Clear()
{
	_rankerParty = nullptr;
	Tavro::SetEnabled(SelectCover, false);
	SetActive(Emblem, false);
	SetText(Ranking, "-");
	// An earlier medal may have switched the text off, and the dash needs it on.
	Tavro::SetEnabled(Ranking, true);
	ShowPlayer(nullptr, "", "", "");
}

void RankingElem::ShowPlayer(const DBCharacter *character, const std::string &title, const std::string &point,
                             const std::string &percentage)
{
	Fill(Portrait, character);
	SetText(Title, title);
	SetText(Point, point);
	SetText(Percentage, percentage);
}

void RankingElem::ShowRank(uint32_t rank)
{
	// Medal and number exclude each other: ranks 1 to 3 show the emblem and hide the text, from 4
	// on it is the reverse. Both are set each time because rows are reused.
	const std::string medal = GetRankIconName(rank);
	SetActive(Emblem, !medal.empty());
	Tavro::SetEnabled(Ranking, medal.empty());
	if(medal.empty())
		SetText(Ranking, std::to_string(rank));
	else
		SetIcon(Emblem, medal);
}

// The result points into `ranker` and must not outlive it or a change of its member list.
const DBCharacter *RankingElem::GetLeader(const Protocol::RankerParty &ranker)
{
	for(const DBCharacter &member : ranker.Members())
		if(member.Dbid() == ranker.Party().CaptainCharacterId())
			return &member;
	return nullptr;
}

void RankingElem::OnClick()
{
	if(_rankerParty)
		PopUp<PartyDetailPopup>(*_rankerParty);
}

} // namespace Tavro
