#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Company.h"
#include "DevServer/Requests/Rankings.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroSecurity.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

void Put(google::protobuf::RepeatedPtrField<SettingItem> &items, const SettingItem &item)
{
	for(SettingItem &present : items)
		if(present.Key() == item.Key()) {
			present = item;
			return;
		}
	*items.Add() = item;
}

namespace {

DBSchema::DBUser &SignUp(Visit &visit, const std::string &nickname)
{
	const std::string id = visit.Ledger.NewId("U");
	DBSchema::DBUser &user = *visit.Ledger.Accounts[id].State.MutableUser();
	user.SetProc("load");
	user.SetDbid(id);
	user.SetNickname(nickname);
	user.SetRegion("TH");
	user.SetPushDungeon(true);
	user.SetPushMail(true);
	return user;
}

/// Fills the answer, which has the same fields for both kinds of sign-in.
template <class Answer> void SignIn(Visit &visit, Account *account, const std::string &lang, Answer &answer)
{
	if(!account)
		throw Refusal{ResponseInfo::ER_USER_NOT_EXISTS};
	ResUserSignIn &state = account->State;
	state.SetToken(TavroSecurity::SecureRandomString());
	state.MutableUser()->SetLang(lang);
	answer.SetToken(state.Token());
	*answer.MutableUser() = state.User();
	*answer.MutableUserSettingItems() = state.UserSettingItems();
	ListLeagues(visit, *account, *answer.MutableLeagues());
	for(const Hero *hero : visit.Ledger.HeroesOf(*account)) {
		*answer.AddCharacters() = hero->State.Character();
		*answer.AddParties() = hero->State.Party();
	}
}

Account *FindPlayer(Visit &visit, int64_t playerId)
{
	return visit.Ledger.FindAccount([=](const DBSchema::DBUser &user) { return playerId && user.PlayerId() == playerId; });
}

} // namespace

void AddAccountRequests(GameServer &server)
{
	using Asker = GameServer::Asker;
	server.On<ReqRevisionInfo>([](Visit &visit, const auto &, ResRevisionInfo &answer) { answer = visit.Server.Revisions; },
	                           Asker::Anybody);
	server.On<ReqUserSignUp>(
	    [](Visit &visit, const ReqUserSignUp &request, ResUserSignUp &answer) {
		    if(request.Nickname().empty())
			    throw Refusal{ResponseInfo::ER_WRONG_LEN_CHAR_NAME};
		    if(visit.Ledger.FindAccount([&](const DBSchema::DBUser &user) { return user.Nickname() == request.Nickname(); }))
			    throw Refusal{ResponseInfo::ER_DUPLICATE_NICKNAME};
		    DBSchema::DBUser &user = SignUp(visit, request.Nickname());
		    user.SetTimeZone(request.TimeZone());
		    *answer.MutableUser() = user;
	    },
	    Asker::Anybody);
	server.On<ReqUserSignIn>(
	    [](Visit &visit, const ReqUserSignIn &request, ResUserSignIn &answer) {
		    const auto isMeant = [&](const DBSchema::DBUser &user) {
			    return !request.Nickname().empty() && user.Nickname() == request.Nickname();
		    };
		    SignIn(visit, visit.Ledger.FindAccount(isMeant), request.Lang(), answer);
	    },
	    Asker::Anybody);

	// Sign-in with the publisher's platform. Any token is accepted, since there is no platform to verify it.
	server.On<ReqUserExists>([](Visit &visit, const ReqUserExists &request,
	                            ResUserExists &answer) { answer.SetExists(FindPlayer(visit, request.PlayerId())); },
	                         Asker::Anybody);
	server.On<ReqUserQornSignUp>(
	    [](Visit &visit, const ReqUserQornSignUp &request, ResUserQornSignUp &answer) {
		    if(FindPlayer(visit, request.PlayerId()))
			    throw Refusal{ResponseInfo::ER_DUPLICATE_PLAYER_ID};
		    DBSchema::DBUser &user = SignUp(visit, "Player " + std::to_string(request.PlayerId()));
		    user.SetPlayerId(request.PlayerId());
		    user.SetTimeZone(request.TimeZone());
		    *answer.MutableUser() = user;
	    },
	    Asker::Anybody);
	server.On<ReqUserQornSignIn>(
	    [](Visit &visit, const ReqUserQornSignIn &request, ResUserQornSignIn &answer) {
		    Account *account = FindPlayer(visit, request.PlayerId());
		    if(account) {
			    account->State.MutableUser()->SetDid(request.Did());
			    account->State.MutableUser()->SetDevice(request.Device());
		    }
		    SignIn(visit, account, request.Lang(), answer);
	    },
	    Asker::Anybody);
	server.On<ReqUserCheck>(
	    [](Visit &visit, const ReqUserCheck &request, ResUserCheck &answer) {
		    if(const Account *account = FindPlayer(visit, request.PlayerId()))
			    for(const Hero *hero : visit.Ledger.HeroesOf(*account))
				    *answer.AddCharacters() = hero->State.Character();
	    },
	    Asker::Anybody);

	server.On<ReqUserSaveSettingItem>(
	    [](Visit &visit, const ReqUserSaveSettingItem &request, ResUserSaveSettingItem &answer) {
		    Put(*visit.Account->State.MutableUserSettingItems(), request.UserSettingItem());
		    *answer.MutableUserSettingItems() = visit.Account->State.UserSettingItems();
	    },
	    Asker::Account);
	server.On<ReqUserSaveGameSetting>(
	    [](Visit &visit, const ReqUserSaveGameSetting &request, ResUserSaveGameSetting &answer) {
		    DBSchema::DBUser &user = *visit.Account->State.MutableUser();
		    user.SetPushMail(request.PushMail());
		    user.SetPushDungeon(request.PushDungeon());
		    *answer.MutableUser() = user;
	    },
	    Asker::Account);
	server.On<ReqUserDelete>(
	    [](Visit &visit, const auto &, auto &) {
		    for(Hero *hero : visit.Ledger.HeroesOf(*visit.Account)) {
			    Leave(visit.Server, *hero);
			    visit.Ledger.Heroes.erase(std::string(hero->Id()));
		    }
		    visit.Ledger.Accounts.erase(std::string(visit.Account->Id()));
		    visit.Account = nullptr;
	    },
	    Asker::Account);
}

} // namespace Tavro::StandIn
