/*
 * Works through the player's unpaid league rewards one at a time. Invalidate picks the first
 * record without a reward and shows it, and a successful answer to the claim calls Invalidate
 * again, which moves on to the next or closes the popup. _reward is the payment on show; the
 * button and the request both do nothing while it is null. The choices in CharacterList and the
 * records in _friendList are filled side by side, since the choice comes back as a bare index.
 */
#include "LeagueRewardReceivePopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/UI/DropDown.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(LeagueRewardReceivePopup, TavroPopup, RewardIcon, Description, SubGuideText, TransferSection, CharacterList,
         OnReceiveButton)

bool LeagueRewardReceivePopup::IsTransferable() const
{
	// Sequences count from 0, so 2 is the third payment, made on day 2 * 5 + 5 = 15.
	return _reward->Sequence() == 2;
}

void LeagueRewardReceivePopup::Invalidate()
{
	const UserManager &user = *UserManager::Instance();
	const auto waiting = std::ranges::find_if(user.LeagueRewards, [](const auto &reward) { return !reward->Reward(); });
	_reward = waiting == user.LeagueRewards.end() ? nullptr : *waiting;
	const auto *league = _reward ? user.LeagueScheduleFromSerial(_reward->LeagueSerial()) : nullptr;
	// Closes both when no payment is waiting and when the schedule of its league cannot be found.
	if(!league)
		return Close();
	const int day = SequenceToDate(_reward->Sequence()), rank = _reward->Rank(), total = _reward->TotalCount();
	SetTitleText(Lang("lang.league.reward", day));
	Fill(RewardIcon, _reward->RewardItemUid());
	// The first ten see their place, all others a percentage: rank 30 of 200 gives 15. A total of
	// zero gives 0 instead of a division by zero.
	if(rank <= 10)
		SetLang(Description, "lang.league.desc.my_progress.rank_in", day, league->Desc(), rank);
	else
		SetLang(Description, "lang.league.desc.my_progress.rank_out", day, league->Desc(),
		        total ? float(rank) / float(total) * 100 : 0);
	SetActive(SubGuideText, IsTransferable());
	SetActive(TransferSection, IsTransferable());
	if(IsTransferable())
		ListCharacters(league->Desc());
}

void LeagueRewardReceivePopup::ListCharacters(const std::string &leagueName)
{
	const UserManager &user = *UserManager::Instance();
	std::vector<std::string> choices;
	// Must be emptied together with the choices, or the indices of the two lists would no longer
	// match.
	_friendList.clear();
	const auto add = [&](const Record<DBCharacter> &character, const std::string &place) {
		choices.push_back(TavroString::Format("{0} {1}{2} <color=#888888>[{3}]</color>", Letters::Plain(character->Nickname()),
		                                      Lang("lang.common.level.eng"), character->Level(), place));
		_friendList.push_back(character);
	};
	// The current character goes first, so that the preset choice 0 is the player's own whenever
	// there is one.
	if(const Record<DBCharacter> own = user.CurrentCharacter())
		add(own, leagueName);
	// Another character is offered only if it has no league, or if its league id no longer finds
	// one.
	for(const Record<DBCharacter> &other : user.Characters)
		if(!user.IsMe(other->Dbid()) && (other->LeagueId().empty() || !user.GetLeague(other->LeagueId())))
			add(other, Lang("lang.league.server.main"));
	CharacterList.If([&](DropDown &list) {
		list.SetTexts(choices);
		list.SetValueWithoutNotify(0);
	});
}

void LeagueRewardReceivePopup::OnReceiveButton()
{
	if(!_reward)
		return;
	if(!IsTransferable())
		return SendRequest("");
	// Without a drop-down the first character is taken. With an empty list no index is valid and
	// nothing is sent.
	const size_t index = CharacterList ? size_t(CharacterList->Value()) : 0;
	// The id is copied into the callback, so the confirmed receiver does not depend on _friendList
	// staying unchanged while the question is open.
	if(index < _friendList.size())
		Confirm("", Lang("lang.league.desc.reward.send.ask", Letters::Plain(_friendList[index]->Nickname())),
		        {this, [this, id = _friendList[index]->Dbid()] { SendRequest(id); }});
}

void LeagueRewardReceivePopup::SendRequest(const std::string &passCharacterId)
{
	if(!_reward)
		return;
	// An empty passCharacterId is what the payments that cannot be transferred send.
	auto request = OwnRequest<Protocol::ReqRankRewardLeague>();
	request.SetLeagueRewardId(_reward->Dbid());
	request.SetPassCharacterId(passCharacterId);
	_receipt.Send(request, [this](const Protocol::ResRankRewardLeague &) {
		Toast("lang.toast.league.reward.get");
		Invalidate();
	});
}

} // namespace Tavro
