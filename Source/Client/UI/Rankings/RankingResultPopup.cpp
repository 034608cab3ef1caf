/*
 * Shows how the party's league place has moved, using one of three groups. The sign of
 * UserManager's RankDelta picks the group and its message, and the group then fills one row for
 * the player's party and one for the rival. Without a current league the popup closes.
 */
#include "RankingResultPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Rankings/RankingElem.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(RankingResultGroup, TavroView, MyRanking, OthersRanking, Message)
DESCRIBE(RankingResultPopup, TavroPopup, RankUp, RankDown, RankNoChange, OnClickOkButton)

void RankingResultGroup::Invalidate(Protocol::RankerParty *my, Protocol::RankerParty *other)
{
	// A null rival hides the whole row; filling it with null would leave its old content.
	SetActive(OthersRanking, other);
	Fill(MyRanking, my, 1, true);
	Fill(OthersRanking, other, 1, false);
}

void RankingResultGroup::SetMessage(const std::string &text)
{
	SetText(Message, text);
}

void RankingResultPopup::Invalidate()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.CurrentLeague)
		return Close();
	const auto *schedule = GameDataManager::GetData<GameData::LeagueScheduleInfoSpec>(user.CurrentLeague->Uid());
	SetTitleText(schedule ? schedule->Desc() : "");
	// A group that is not bound in the layout is skipped. With a delta of 0 nobody was passed, so
	// the rival is withheld even if a record of one is still kept.
	const auto show = [&](const Ref<RankingResultGroup> &group, Key message) {
		if(!group)
			return;
		group->Show();
		group->Invalidate(user.MyRankParty.get(), user.RankDelta ? user.OthersRankParty.get() : nullptr);
		group->SetMessage(Lang(message));
	};
	// A smaller number is a better place, so a negative delta is a rise: from 5 to 3 is -2.
	if(user.RankDelta < 0)
		show(RankUp, "lang.league.desc.ranking.up");
	else if(user.RankDelta > 0)
		show(RankDown, "lang.league.desc.down");
	else
		show(RankNoChange, "lang.league.desc.ranking.normal");
}

} // namespace Tavro
