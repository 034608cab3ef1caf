#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "HttpConnection/NetworkManager.h"

// From the sign-in to a selected character.

using namespace Tavro::Protocol;

namespace Tavro {

namespace {

/// Sends a request that needs no sign-in.
template <class Request> void AskStranger(const Request &request, Reply<typename Request::Answer> callback, Callback<bool> ended)
{
	NetworkManager::Instance().SendRequest(request, std::move(callback), {.NeedAuth = false, .OnEnded = std::move(ended)});
}

} // namespace

/// A player who has just signed in is in no league yet, whatever the answer says.
template <class T> Reply<T> UserManager::OutsideLeague(OnAnswer<T> callback)
{
	const auto leave = [this, callback](const T &answer) {
		CurrentLeague = nullptr;
		callback(answer);
	};
	return {Callback<const T &>(this, leave), callback.OnEnded};
}

void UserManager::SignUp(std::string_view nickname, OnAnswer<ResUserSignUp> callback, Callback<bool> ended)
{
	ReqUserSignUp request;
	request.SetNickname(nickname);
	AskStranger(request, std::move(callback), std::move(ended));
}

void UserManager::SignIn(std::string_view nickname, OnAnswer<ResUserSignIn> callback, Callback<bool> ended)
{
	ReqUserSignIn request;
	request.SetNickname(nickname);
	request.SetLang(SettingManager::Instance().CurrentLanguage());
	AskStranger(request, OutsideLeague(std::move(callback)), std::move(ended));
}

void UserManager::CheckUserExists(int64_t playerId, OnAnswer<ResUserExists> callback, Callback<bool> ended)
{
	ReqUserExists request;
	request.SetPlayerId(playerId);
	AskStranger(request, std::move(callback), std::move(ended));
}

void UserManager::SignUpQorn(int64_t playerId, std::string_view token, OnAnswer<ResUserQornSignUp> callback, Callback<bool> ended)
{
	ReqUserQornSignUp request;
	request.SetPlayerId(playerId);
	request.SetQornToken(token);
	AskStranger(request, std::move(callback), std::move(ended));
}

void UserManager::SignInQorn(int64_t playerId, std::string_view token, std::string_view did, OnAnswer<ResUserQornSignIn> callback,
                             Callback<bool> ended)
{
	ReqUserQornSignIn request;
	request.SetPlayerId(playerId);
	request.SetQornToken(token);
	request.SetDid(did);
	// The game server expects these two from every device.
	request.SetCountry("TH");
	request.SetDevice("android");
	request.SetLang(SettingManager::Instance().CurrentLanguage());
	AskStranger(request, OutsideLeague(std::move(callback)), std::move(ended));
}

void UserManager::CharacterNew(uint64_t characterUid, std::string_view leagueId, std::string_view nickName, bool skipTutorial,
                               OnAnswer<ResCharacterNew> callback, Callback<bool> ended)
{
	ReqCharacterNew request;
	request.SetUid(characterUid);
	request.SetLeagueId(leagueId);
	request.SetNickname(nickName);
	request.SetSkipTutorial(skipTutorial);
	NetworkManager::Instance().SendRequest(request, std::move(callback), {.OnEnded = std::move(ended)});
}

void UserManager::CharacterSelect(std::string_view characterId, OnAnswer<ResCharacterSelect> callback, Callback<bool> ended)
{
	// A new manager asks for this character's letters and friends. The old one may have asked for another's, and asks only once.
	IsCharacterSelected = false;
	RedDotManager::Reload();
	RedDotManager::Load();
	ReqCharacterSelect request;
	request.SetCharacterId(characterId);
	const auto select = [this, id = std::string(characterId), callback](const ResCharacterSelect &answer) {
		CharacterId = id;
		OnSelected(answer);
		callback(answer);
	};
	NetworkManager::Instance().SendRequest(request, OnAnswer<ResCharacterSelect>({this, select}, callback.OnEnded),
	                                       {.OnEnded = std::move(ended)});
}

void UserManager::OnSelected(const ResCharacterSelect &answer)
{
	IsCharacterSelected = true;
	IsTodayNewConnect = answer.IsTodayNewConnect();
	IdleAdventure = answer.HasAdventure() ? std::make_shared<DBAdventure>(answer.Adventure()) : nullptr;
	IdleScrolls = GetItemCountDelta(UidOf("item.scroll.normal"));
	IdleIron = GetItemCountDelta(UidOf("item.stone.iron"));
	// From the next answer on, all skills count as seen.
	IdleSkills = uint64_t(std::ranges::count(answer.Skills(), false, &DBSkill::Check));
	Attendance = answer.HasAttendance() ? std::make_shared<DBAttendance>(answer.Attendance()) : nullptr;
	AttendanceSelectRewardInfoUid = answer.AttendanceSelectRewardInfoUid();
	AutoHuntingBuff = {answer.BuffEndTimestamp(), UidOf("skill.common.haste.1")};

	// Beside the player's party stands the one that it has overtaken, or that has overtaken it.
	const int64_t rank = answer.LeagueRankNew(), before = answer.LeagueRankOld();
	RankDelta = static_cast<int32_t>(rank - before);
	const int64_t next = rank + (RankDelta < 0) - (RankDelta > 0);
	for(const RankerParty &party : answer.LeagueRankParties())
		if(party.Rank() == rank)
			MyRankParty = std::make_shared<RankerParty>(party);
		else if(party.Rank() == next)
			OthersRankParty = std::make_shared<RankerParty>(party);

	IsBanned = answer.Banned();
	BanEndTimestamp = answer.BanEndTimestamp();
	SetLastOnlineCharacterId(CharacterId);
	InflateConditionalPackageInfo();
}

} // namespace Tavro
