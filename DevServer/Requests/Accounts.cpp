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

DBSchema::DBUser &SignUp(Context &context, const std::string &nickname)
{
	const std::string id = context.Ledger.NewId("U");
	DBSchema::DBUser &user = *context.Ledger.Accounts[id].State.MutableUser();
	user.SetProc("load");
	user.SetDbid(id);
	user.SetNickname(nickname);
	user.SetRegion("TH");
	user.SetPushDungeon(true);
	user.SetPushMail(true);
	return user;
}

/// Fills the answer, which has the same fields for both kinds of sign-in.
template <class Answer> void SignIn(Context &context, Account *account, const std::string &lang, Answer &answer)
{
	if(!account)
		throw Refusal{ResponseInfo::ER_USER_NOT_EXISTS};
	ResUserSignIn &state = account->State;
	state.SetToken(TavroSecurity::SecureRandomString());
	state.MutableUser()->SetLang(lang);
	answer.SetToken(state.Token());
	*answer.MutableUser() = state.User();
	*answer.MutableUserSettingItems() = state.UserSettingItems();
	ListLeagues(context, *account, *answer.MutableLeagues());
	for(const Hero *hero : context.Ledger.HeroesOf(*account)) {
		*answer.AddCharacters() = hero->State.Character();
		*answer.AddParties() = hero->State.Party();
	}
}

Account *FindPlayer(Context &context, int64_t playerId)
{
	return context.Ledger.FindAccount([=](const DBSchema::DBUser &user) { return playerId && user.PlayerId() == playerId; });
}

} // namespace

void AddAccountRequests(GameServer &server)
{
	using Asker = GameServer::Asker;
	server.On<ReqRevisionInfo>([](Context &context, const auto &, ResRevisionInfo &answer) { answer = context.Server.Revisions; },
	                           Asker::Anybody);
	server.On<ReqUserSignUp>(
	    [](Context &context, const ReqUserSignUp &request, ResUserSignUp &answer) {
		    if(request.Nickname().empty())
			    throw Refusal{ResponseInfo::ER_WRONG_LEN_CHAR_NAME};
		    if(context.Ledger.FindAccount([&](const DBSchema::DBUser &user) { return user.Nickname() == request.Nickname(); }))
			    throw Refusal{ResponseInfo::ER_DUPLICATE_NICKNAME};
		    DBSchema::DBUser &user = SignUp(context, request.Nickname());
		    user.SetTimeZone(request.TimeZone());
		    *answer.MutableUser() = user;
	    },
	    Asker::Anybody);
	server.On<ReqUserSignIn>(
	    [](Context &context, const ReqUserSignIn &request, ResUserSignIn &answer) {
		    const auto isMeant = [&](const DBSchema::DBUser &user) {
			    return !request.Nickname().empty() && user.Nickname() == request.Nickname();
		    };
		    SignIn(context, context.Ledger.FindAccount(isMeant), request.Lang(), answer);
	    },
	    Asker::Anybody);

	// Sign-in with the publisher's platform. Any token is accepted, since there is no platform to verify it.
	server.On<ReqUserExists>([](Context &context, const ReqUserExists &request,
	                            ResUserExists &answer) { answer.SetExists(FindPlayer(context, request.PlayerId())); },
	                         Asker::Anybody);
	server.On<ReqUserQornSignUp>(
	    [](Context &context, const ReqUserQornSignUp &request, ResUserQornSignUp &answer) {
		    if(FindPlayer(context, request.PlayerId()))
			    throw Refusal{ResponseInfo::ER_DUPLICATE_PLAYER_ID};
		    DBSchema::DBUser &user = SignUp(context, "Player " + std::to_string(request.PlayerId()));
		    user.SetPlayerId(request.PlayerId());
		    user.SetTimeZone(request.TimeZone());
		    *answer.MutableUser() = user;
	    },
	    Asker::Anybody);
	server.On<ReqUserQornSignIn>(
	    [](Context &context, const ReqUserQornSignIn &request, ResUserQornSignIn &answer) {
		    Account *account = FindPlayer(context, request.PlayerId());
		    if(account) {
			    account->State.MutableUser()->SetDid(request.Did());
			    account->State.MutableUser()->SetDevice(request.Device());
		    }
		    SignIn(context, account, request.Lang(), answer);
	    },
	    Asker::Anybody);
	server.On<ReqUserCheck>(
	    [](Context &context, const ReqUserCheck &request, ResUserCheck &answer) {
		    if(const Account *account = FindPlayer(context, request.PlayerId()))
			    for(const Hero *hero : context.Ledger.HeroesOf(*account))
				    *answer.AddCharacters() = hero->State.Character();
	    },
	    Asker::Anybody);

	server.On<ReqUserSaveSettingItem>(
	    [](Context &context, const ReqUserSaveSettingItem &request, ResUserSaveSettingItem &answer) {
		    Put(*context.Account->State.MutableUserSettingItems(), request.UserSettingItem());
		    *answer.MutableUserSettingItems() = context.Account->State.UserSettingItems();
	    },
	    Asker::Account);
	server.On<ReqUserSaveGameSetting>(
	    [](Context &context, const ReqUserSaveGameSetting &request, ResUserSaveGameSetting &answer) {
		    DBSchema::DBUser &user = *context.Account->State.MutableUser();
		    user.SetPushMail(request.PushMail());
		    user.SetPushDungeon(request.PushDungeon());
		    *answer.MutableUser() = user;
	    },
	    Asker::Account);
	server.On<ReqUserDelete>(
	    [](Context &context, const auto &, auto &) {
		    for(Hero *hero : context.Ledger.HeroesOf(*context.Account)) {
			    Leave(context.Server, *hero);
			    context.Ledger.Heroes.erase(std::string(hero->Id()));
		    }
		    context.Ledger.Accounts.erase(std::string(context.Account->Id()));
		    context.Account = nullptr;
	    },
	    Asker::Account);
}

} // namespace Tavro::StandIn
