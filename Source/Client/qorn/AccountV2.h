#pragma once

#include "Client/qorn/Configuration.h"

namespace Tavro::Qorn::QornExtention {

/// Adds an enumeration value to a call, by its name.
template <class E> void AddField(Json &json, const char *name, E member)
{
	json[name] = Name(member);
}

} // namespace Tavro::Qorn::QornExtention

/// Signing in to the platform, step by step.
namespace Tavro::Qorn::AccountV2 {

inline constexpr Family Api{"AccountV2"};

/// Whether the player can be signed in without a prompt, the device's id, and the providers on offer.
using onAccountV2Setup = Answer<bool, std::string, std::vector<ProviderType>>;
/// The player who has signed in, when the answer names one.
using onAccountV2SignIn = Answer<std::optional<PlayerInfo>>;
/// After a conflict, the player whom the provider's account belongs to already.
using onAccountV2Connect = Answer<std::optional<PlayerInfo>>;
using onDeviceProviderInfo = Answer<ProviderInfo>;
using onAccountV2Maintenance = Answer<std::vector<AccountV2MaintenanceInfo>>;
using onAccountV2DialogDismiss = std::function<void(bool isDismiss)>;

/// An unknown name gives GUEST.
ProviderType getProviderType(std::string_view name);

// Setting up, and what the native side answers at once

void setup(onAccountV2Setup listener);
void reset();
bool isAutoSignIn();
bool getAgeGateU13();
/// An empty player while nobody is signed in.
PlayerInfo getPlayerInfo();

// Signing in and out

void signIn(ProviderType type, onAccountV2SignIn listener);
void signInWithAuthKey(Text authKey, onAccountV2SignIn listener);
/// The player picks a provider on the platform's own page.
void showSignIn(onAccountV2SignIn listener);
void signOut(Answer<> listener);

// Linking providers. A provider's account that belongs to another player is a conflict.

void connect(ProviderType type, onAccountV2Connect listener);
void disconnect(ProviderType type, Answer<> listener);
/// Goes on as this player.
void selectConflict(int64_t playerId, onAccountV2SignIn listener);
void showConflictSelection(const Json &current, const Json &conflict, onAccountV2SignIn listener);
void resolveConflict(Answer<> listener);
void checkProvider(ProviderType type, onDeviceProviderInfo listener);
/// The listener is persistent: it runs on every change of the provider's account on this device.
void setProviderChangedListener(onDeviceProviderInfo listener);

// Questions. `isShow`: the platform shows the notice itself.

void checkMaintenance(bool isShow, onAccountV2Maintenance listener);
void checkBlacklist(bool isShow, onAccountV2Maintenance listener);
void getProfile(const std::vector<int64_t> &playerIds, Answer<std::vector<ProfileInfo>> listener);
/// The player ids of the friends, by their ids at the provider.
void getProviderFriendsList(ProviderType type, Answer<ProviderType, std::map<std::string, int64_t>> listener);
void requestPermissionViewData(Answer<std::optional<PermissionViewData>> listener);
void getQornMurmurixLoginToken(Answer<std::string> listener);

// The platform's pages

void showProfile(int64_t playerId, Answer<> listener);
void showInquiry(Answer<> listener);
void showMyInquiry(Answer<> listener);
void showChatbotInquiry(Text additionalInfo, Answer<> listener);
void showTerms(Answer<> listener);
void showAdultConfirm(Answer<> listener);
void showDeviceManagement(Answer<> listener);
void showGameCenterLoginCancelDialog(onAccountV2DialogDismiss listener);

/// Whole flows of the above, which the native side runs by itself.
namespace Helper {

inline constexpr Family Api{"AccountV2Helper"};

/// The player after the flow; after a conflict, the other one.
using onAccountV2Helper = Answer<std::optional<PlayerInfo>>;

/// The data of an account that the player sees when choosing between two.
struct ConflictSingleViewInfo {
	explicit ConflictSingleViewInfo(int64_t playerId) : playerId(playerId) {}

	void setValue(Text label, Text value) { playerData[label] = value; }
	void setValue(Text label, std::integral auto value) { setValue(label, std::to_string(value)); }
	void setValue(Text label, double value);
	Json ToJSONObject() const { return {{"player_id", playerId}, {"game_data", playerData}}; }

	int64_t playerId;
	Json playerData = Json::object();
};

// The account

void signIn(onAccountV2Helper listener);
void signOut(onAccountV2Helper listener);
void syncAccount(ProviderType type, onAccountV2Helper listener);
void connect(ProviderType type, onAccountV2Helper listener);
void disconnect(ProviderType type, onAccountV2Helper listener);
/// The providers on offer.
std::vector<ProviderType> getIDPList();
void showGameCenterLoginCancelDialog(onAccountV2DialogDismiss listener);

// Conflicts

void showConflict(onAccountV2Helper listener);
void showConflict(const ConflictSingleViewInfo &info, onAccountV2Helper listener);
void switchAccount(onAccountV2Helper listener);
void resolveConflict(onAccountV2Helper listener);

// The provider's game service

void showLeaderboard(onAccountV2Helper listener);
void leaderboardsSubmitScore(Text id, int64_t score, onAccountV2Helper listener = {});
void showAchievements(onAccountV2Helper listener);
void achievementsReveal(Text id, onAccountV2Helper listener = {});
void achievementsUnlock(Text id, onAccountV2Helper listener = {});
void achievementsIncrement(Text id, int value, onAccountV2Helper listener = {});

} // namespace Helper

} // namespace Tavro::Qorn::AccountV2
