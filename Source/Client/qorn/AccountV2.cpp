/*
 * Passes account requests to the native side as a method name with JSON fields, and hands the
 * answers back as typed values. Calls with a listener go through Ask, which names the answer's
 * fields in the order of the listener's parameters, or through AskFor where the answer needs its
 * own reading. Calls without one use Send or Get and take the answer from the return value. The
 * Helper namespace repeats many of the method names but has its own Api, which hides the outer
 * one, so its calls go to a different family.
 */
#include "AccountV2.h"

#include "Utils/PlatformLog.h"
#include "Utils/TavroString.h"

namespace Tavro::Qorn::AccountV2 {

// The fields shared by the calls that concern one provider. The provider goes out by its
// enumerator's name, not its number, so renaming an enumerator changes the message.
static Json Provider(ProviderType type)
{
	Json fields;
	QornExtention::AddField(fields, "providerType", type);
	return fields;
}

/// The answer to this dialog has no result.
static void ShowCancelDialog(const Family &api, onAccountV2DialogDismiss listener)
{
	// The listener is captured by copy, so the handler does not depend on this function's
	// parameter staying alive.
	const QornPlugin::Handler tell = [=](const Json &answer) { listener(answer.contains("isDismiss")); };
	// Without a listener no handler is passed, because calling an empty std::function would throw.
	api.Send("showGameCenterLoginCancelDialog", {}, listener ? tell : nullptr);
}

ProviderType getProviderType(std::string_view name)
{
	return Member<ProviderType>(name).value_or(ProviderType::GUEST);
}

void setup(onAccountV2Setup listener)
{
	// The field names follow the parameters of onAccountV2Setup: isAutoSignIn fills the bool, did
	// the string and providerTypeList the vector. Changing the order on one side only would put
	// values in the wrong places.
	Api.Ask("setup", {}, listener, "isAutoSignIn", "did", "providerTypeList");
}

void reset()
{
	Api.Send("reset");
}

bool isAutoSignIn()
{
	return Api.Get("isAutoSignIn", false);
}

bool getAgeGateU13()
{
	// The field in the answer is ageGateU13, without the "get" of the method's name, so it is
	// picked out by hand.
	return Value<bool>(At(Api.Send("getAgeGateU13"), "ageGateU13"));
}

PlayerInfo getPlayerInfo()
{
	return Api.Get<PlayerInfo>("getPlayerInfo");
}

void signIn(ProviderType type, onAccountV2SignIn listener)
{
	Api.Ask("signIn", Provider(type), listener, "playerInfo");
}

void signInWithAuthKey(Text authKey, onAccountV2SignIn listener)
{
	Api.Ask("signInWithAuthKey", {{"authKey", authKey}}, listener, "playerInfo");
}

void showSignIn(onAccountV2SignIn listener)
{
	Api.Ask("showSignIn", {}, listener, "playerInfo");
}

void signOut(Answer<> listener)
{
	Api.Ask("signOut", {}, listener);
}

void connect(ProviderType type, onAccountV2Connect listener)
{
	// Reads conflictPlayer, where the sign-in calls read playerInfo: the listener gets the other
	// owner of the account, not the player now signed in.
	Api.Ask("connect", Provider(type), listener, "conflictPlayer");
}

void disconnect(ProviderType type, Answer<> listener)
{
	Api.Ask("disconnect", Provider(type), listener);
}

void selectConflict(int64_t playerId, onAccountV2SignIn listener)
{
	// The key here is selectedPlayerId, while showProfile sends its id as playerId.
	Api.Ask("selectConflict", {{"selectedPlayerId", playerId}}, listener, "playerInfo");
}

void showConflictSelection(const Json &current, const Json &conflict, onAccountV2SignIn listener)
{
	Api.Ask("showConflictSelection", {{"currentPlayerData", current}, {"conflictPlayerData", conflict}}, listener, "playerInfo");
}

void resolveConflict(Answer<> listener)
{
	Api.Ask("resolveConflict", {}, listener);
}

void checkProvider(ProviderType type, onDeviceProviderInfo listener)
{
	Api.Ask("checkProvider", Provider(type), listener, "providerInfo");
}

void setProviderChangedListener(onDeviceProviderInfo listener)
{
	// Uses the same answer field as checkProvider, so one listener type serves the single question
	// and the lasting subscription.
	Api.Ask("setProviderChangedListener", {}, listener, "providerInfo");
}

void checkMaintenance(bool isShow, onAccountV2Maintenance listener)
{
	// This and checkBlacklist read their answers from the same field and share a listener type;
	// only the method name tells them apart.
	Api.Ask("checkMaintenance", {{"isShow", isShow}}, listener, "AccountV2MaintenanceInfoList");
}

void checkBlacklist(bool isShow, onAccountV2Maintenance listener)
{
	Api.Ask("checkBlacklist", {{"isShow", isShow}}, listener, "AccountV2MaintenanceInfoList");
}

void getProfile(const std::vector<int64_t> &playerIds, Answer<std::vector<ProfileInfo>> listener)
{
	// The ids are converted by TextList first, unlike showProfile, which sends its id as a number.
	Api.Ask("getProfile", {{"playerIdList", TextList(playerIds)}}, listener, "profileInfoList");
}

void getProviderFriendsList(ProviderType type, Answer<ProviderType, std::map<std::string, int64_t>> listener)
{
	// Two fields answer this call: the provider comes first, then the map of its friends.
	Api.Ask("getProviderFriendsList", Provider(type), listener, "providerType", "providerUserIdList");
}

void requestPermissionViewData(Answer<std::optional<PermissionViewData>> listener)
{
	Api.AskFor("requestPermissionViewData", {}, listener, [=](const ResultAPI &result, const Json &answer) {
		// Tests for the key before reading, so that an answer without data reaches the listener as
		// nullopt and not as a notice with empty fields.
		listener(result, answer.contains("data") ? std::optional(Value<PermissionViewData>(At(answer, "data"))) : std::nullopt);
	});
}

void showProfile(int64_t playerId, Answer<> listener)
{
	Api.Ask("showProfile", {{"playerId", playerId}}, listener);
}

void showInquiry(Answer<> listener)
{
	Api.Ask("showInquiry", {}, listener);
}

void showMyInquiry(Answer<> listener)
{
	Api.Ask("showMyInquiry", {}, listener);
}

void showChatbotInquiry(Text additionalInfo, Answer<> listener)
{
	Api.Ask("showChatbotInquiry", {{"additionalInfo", additionalInfo}}, listener);
}

void showTerms(Answer<> listener)
{
	Api.Ask("showTerms", {}, listener);
}

void showAdultConfirm(Answer<> listener)
{
	Api.Ask("showAdultConfirm", {}, listener);
}

void showDeviceManagement(Answer<> listener)
{
	Api.Ask("showDeviceManagement", {}, listener);
}

void showGameCenterLoginCancelDialog(onAccountV2DialogDismiss listener)
{
	ShowCancelDialog(Api, listener);
}

void getQornMurmurixLoginToken(Answer<std::string> listener)
{
	Api.AskFor("getQornMurmurixLoginToken", {}, listener, [=](const ResultAPI &result, const Json &answer) {
		// Backslashes are taken out of the token before the listener sees it, so a\/b arrives as
		// a/b.
		listener(result, Without('\\', Value<std::string>(At(answer, "loginToken"))));
	});
}

namespace Helper {

void ConflictSingleViewInfo::setValue(Text label, double value)
{
	// Formats the number and passes it to the Text overload, so a double ends up in playerData as
	// text, just as integers do.
	setValue(label, TavroString::Format("{0}", value));
}

// Shared ending of the Helper flows: each has its player read from playerInfo. Api is the Helper's
// own here, so "signIn" sent from this place is a different call from the outer signIn.
static void Run(std::string_view flow, const Json &fields, onAccountV2Helper listener)
{
	Api.Ask(flow, fields, listener, "playerInfo");
}

void syncAccount(ProviderType type, onAccountV2Helper listener)
{
	Run("syncAccount", Provider(type), listener);
}

void signIn(onAccountV2Helper listener)
{
	Run("signIn", {}, listener);
}

void signOut(onAccountV2Helper listener)
{
	Run("signOut", {}, listener);
}

void connect(ProviderType type, onAccountV2Helper listener)
{
	Run("connect", Provider(type), listener);
}

void disconnect(ProviderType type, onAccountV2Helper listener)
{
	Run("disconnect", Provider(type), listener);
}

void showConflict(onAccountV2Helper listener)
{
	Run("showConflict", {}, listener);
}

void showConflict(const ConflictSingleViewInfo &info, onAccountV2Helper listener)
{
	// Does by hand what Run does for the others, reading the optional player from playerInfo,
	// because this call is put together without Ask.
	const QornPlugin::Handler tell = Family::WithResult([=](const ResultAPI &result, const Json &answer) {
		listener(result, Value<std::optional<PlayerInfo>>(At(answer, "playerInfo")));
	});
	Json call = QornPlugin::createParam(Api.ClassName, "showConflict", listener ? tell : nullptr);
	// The player data has to be in the call before the next two lines, so that the log and the
	// native side get the same message.
	call["playerData"] = info.ToJSONObject();
	WritePlatformLog(LogChannel::Info, Print(call));
	QornPlugin::callNative(call);
}

void switchAccount(onAccountV2Helper listener)
{
	Run("switchAccount", {}, listener);
}

void resolveConflict(onAccountV2Helper listener)
{
	Run("resolveConflict", {}, listener);
}

std::vector<ProviderType> getIDPList()
{
	// Answered at once: the list is read from idpList in the returned JSON, with no listener
	// involved.
	return Value<std::vector<ProviderType>>(At(Api.Send("getIDPList"), "idpList"));
}

void showGameCenterLoginCancelDialog(onAccountV2DialogDismiss listener)
{
	// The same dialog as the outer function of this name, but sent through the Helper's Api.
	ShowCancelDialog(Api, listener);
}

void showLeaderboard(onAccountV2Helper listener)
{
	Run("showLeaderboard", {}, listener);
}

void leaderboardsSubmitScore(Text id, int64_t score, onAccountV2Helper listener)
{
	Run("leaderboardsSubmitScore", {{"leaderboardId", id}, {"score", score}}, listener);
}

void showAchievements(onAccountV2Helper listener)
{
	Run("showAchievements", {}, listener);
}

void achievementsReveal(Text id, onAccountV2Helper listener)
{
	Run("achievementsReveal", {{"achievementId", id}}, listener);
}

void achievementsUnlock(Text id, onAccountV2Helper listener)
{
	Run("achievementsUnlock", {{"achievementId", id}}, listener);
}

void achievementsIncrement(Text id, int value, onAccountV2Helper listener)
{
	// The native side expects another key when the call has a listener.
	const char *key = listener ? "incrementalAchievementId" : "achievementId";
	Run("achievementsIncrement", {{key, id}, {"value", value}}, listener);
}

} // namespace Helper

} // namespace Tavro::Qorn::AccountV2
