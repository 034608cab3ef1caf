#pragma once

#include "Client/qorn/Configuration.h"

/// Signing in to the platform, step by step.
namespace Tavro::Qorn::AccountV2 {

inline constexpr Family Api{"AccountV2"};

/// With a player, when the answer names one: he who has signed in, or he who is in the way.
using onPlayer = Answer<std::optional<PlayerInfo>>;
using onMaintenance = Answer<std::vector<AccountV2MaintenanceInfo>>;
using onAccountV2DialogDismiss = std::function<void(bool isDismiss)>;

/// What names none is a guest.
inline ProviderType getProviderType(std::string_view name)
{
	return Member<ProviderType>(name).value_or(ProviderType::GUEST);
}

inline Json Provider(ProviderType type)
{
	return {{"providerType", Name(type)}};
}

/// Its answer has no result.
inline void ShowCancelDialog(const Family &api, onAccountV2DialogDismiss listener)
{
	const QornPlugin::Handler tell = [=](const Json &answer) { listener(answer.contains("isDismiss")); };
	api.Send("showGameCenterLoginCancelDialog", {}, listener ? tell : nullptr);
}

inline void getQornMurmurixLoginToken(Answer<std::string> listener)
{
	Api.AskFor("getQornMurmurixLoginToken", {}, listener, [=](const ResultAPI &result, const Json &answer) {
		listener(result, Without('\\', Value<std::string>(At(answer, "loginToken"))));
	});
}

// clang-format off
inline void setup(Answer<bool, std::string, std::vector<ProviderType>> listener) { Api.Ask("setup", {}, listener, "isAutoSignIn", "did", "providerTypeList"); }
inline void reset() { Api.Send("reset"); }
inline bool isAutoSignIn() { return Api.Get("isAutoSignIn", false); }
inline bool getAgeGateU13() { return Value<bool>(At(Api.Send("getAgeGateU13"), "ageGateU13")); }
inline auto getPlayerInfo() { return Api.Get<PlayerInfo>("getPlayerInfo"); }

inline void signIn(ProviderType type, onPlayer listener) { Api.Ask("signIn", Provider(type), listener, "playerInfo"); }
inline void signInWithAuthKey(Text authKey, onPlayer listener) { Api.Ask("signInWithAuthKey", {{"authKey", authKey}}, listener, "playerInfo"); }
inline void showSignIn(onPlayer listener) { Api.Ask("showSignIn", {}, listener, "playerInfo"); }
inline void signOut(Answer<> listener) { Api.Ask("signOut", {}, listener); }
inline void connect(ProviderType type, onPlayer listener) { Api.Ask("connect", Provider(type), listener, "conflictPlayer"); }
inline void disconnect(ProviderType type, Answer<> listener) { Api.Ask("disconnect", Provider(type), listener); }
inline void selectConflict(int64_t playerId, onPlayer listener) { Api.Ask("selectConflict", {{"selectedPlayerId", playerId}}, listener, "playerInfo"); }
inline void showConflictSelection(const Json &current, const Json &conflict, onPlayer listener) { Api.Ask("showConflictSelection", {{"currentPlayerData", current}, {"conflictPlayerData", conflict}}, listener, "playerInfo"); }
inline void resolveConflict(Answer<> listener) { Api.Ask("resolveConflict", {}, listener); }

inline void checkProvider(ProviderType type, Answer<ProviderInfo> listener) { Api.Ask("checkProvider", Provider(type), listener, "providerInfo"); }
inline void setProviderChangedListener(Answer<ProviderInfo> listener) { Api.Ask("setProviderChangedListener", {}, listener, "providerInfo"); }
inline void checkMaintenance(bool isShow, onMaintenance listener) { Api.Ask("checkMaintenance", {{"isShow", isShow}}, listener, "AccountV2MaintenanceInfoList"); }
inline void checkBlacklist(bool isShow, onMaintenance listener) { Api.Ask("checkBlacklist", {{"isShow", isShow}}, listener, "AccountV2MaintenanceInfoList"); }
inline void getProfile(const std::vector<int64_t> &playerIds, Answer<std::vector<ProfileInfo>> listener) { Api.Ask("getProfile", {{"playerIdList", TextList(playerIds)}}, listener, "profileInfoList"); }
inline void getProviderFriendsList(ProviderType type, Answer<ProviderType, std::map<std::string, int64_t>> listener) { Api.Ask("getProviderFriendsList", Provider(type), listener, "providerType", "providerUserIdList"); }
inline void requestPermissionViewData(Answer<std::optional<PermissionViewData>> listener) { Api.Ask("requestPermissionViewData", {}, listener, "data"); }

inline void showProfile(int64_t playerId, Answer<> listener) { Api.Ask("showProfile", {{"playerId", playerId}}, listener); }
inline void showInquiry(Answer<> listener) { Api.Ask("showInquiry", {}, listener); }
inline void showMyInquiry(Answer<> listener) { Api.Ask("showMyInquiry", {}, listener); }
inline void showChatbotInquiry(Text additionalInfo, Answer<> listener) { Api.Ask("showChatbotInquiry", {{"additionalInfo", additionalInfo}}, listener); }
inline void showTerms(Answer<> listener) { Api.Ask("showTerms", {}, listener); }
inline void showAdultConfirm(Answer<> listener) { Api.Ask("showAdultConfirm", {}, listener); }
inline void showDeviceManagement(Answer<> listener) { Api.Ask("showDeviceManagement", {}, listener); }
inline void showGameCenterLoginCancelDialog(onAccountV2DialogDismiss listener) { ShowCancelDialog(Api, listener); }
// clang-format on

/// The same in whole flows, which the native side runs by itself.
namespace Helper {

inline constexpr Family Api{"AccountV2Helper"};

/// What the player is shown of an account when he must choose between two.
struct ConflictSingleViewInfo {
	explicit ConflictSingleViewInfo(int64_t playerId) : playerId(playerId) {}

	void setValue(Text label, Text value) { playerData[label] = value; }
	void setValue(Text label, int64_t value) { setValue(label, std::to_string(value)); }
	Json ToJSONObject() const { return {{"player_id", playerId}, {"game_data", playerData}}; }

	int64_t playerId;
	Json playerData = Json::object();
};

inline void Run(std::string_view flow, const Json &fields, onPlayer listener)
{
	Api.Ask(flow, fields, listener, "playerInfo");
}

// clang-format off
inline void syncAccount(ProviderType type, onPlayer listener) { Run("syncAccount", Provider(type), listener); }
inline void signIn(onPlayer listener) { Run("signIn", {}, listener); }
inline void signOut(onPlayer listener) { Run("signOut", {}, listener); }
inline void connect(ProviderType type, onPlayer listener) { Run("connect", Provider(type), listener); }
inline void disconnect(ProviderType type, onPlayer listener) { Run("disconnect", Provider(type), listener); }
inline void showConflict(onPlayer listener) { Run("showConflict", {}, listener); }
inline void showConflict(const ConflictSingleViewInfo &info, onPlayer listener) { Run("showConflict", {{"playerData", info.ToJSONObject()}}, listener); }
inline void switchAccount(onPlayer listener) { Run("switchAccount", {}, listener); }
inline void resolveConflict(onPlayer listener) { Run("resolveConflict", {}, listener); }
inline auto getIDPList() { return Value<std::vector<ProviderType>>(At(Api.Send("getIDPList"), "idpList")); }
inline void showGameCenterLoginCancelDialog(onAccountV2DialogDismiss listener) { ShowCancelDialog(Api, listener); }

inline void showLeaderboard(onPlayer listener) { Run("showLeaderboard", {}, listener); }
inline void leaderboardsSubmitScore(Text id, int64_t score, onPlayer listener = {}) { Run("leaderboardsSubmitScore", {{"leaderboardId", id}, {"score", score}}, listener); }
inline void showAchievements(onPlayer listener) { Run("showAchievements", {}, listener); }
inline void achievementsReveal(Text id, onPlayer listener = {}) { Run("achievementsReveal", {{"achievementId", id}}, listener); }
inline void achievementsUnlock(Text id, onPlayer listener = {}) { Run("achievementsUnlock", {{"achievementId", id}}, listener); }
inline void achievementsIncrement(Text id, int value, onPlayer listener = {}) { Run("achievementsIncrement", {{listener ? "incrementalAchievementId" : "achievementId", id}, {"value", value}}, listener); }
// clang-format on

} // namespace Helper

} // namespace Tavro::Qorn::AccountV2
