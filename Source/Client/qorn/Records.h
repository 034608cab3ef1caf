#pragma once

#include "Engine/Objects/Description.h"
#include "Utils/EnumNames.h"

#include <map>

// The platform's records that other parts of the game use. This header doesn't include any JSON.

/// Gives a record its name, and the fields whose JSON keys are their own names: for reading, for writing and for the log.
#define QORN_RECORD(NAME, ...)                                                                                                   \
	static constexpr const char *RecordName = #NAME;                                                                             \
	void Fields(auto &&visit)                                                                                                    \
	{                                                                                                                            \
		FOR_EACH(QORN_FIELD, __VA_ARGS__)                                                                                        \
	}
#define QORN_FIELD(NAME) visit(#NAME, NAME);

namespace Tavro::Qorn {

NAMED_ENUM(ZoneType, SANDBOX = 0, TEST = 1, REAL = 2, DEV = 3)

/// The player's consent to push notifications.
struct RemotePush {
	bool isAgreeNotice = false, isAgreeNight = false;
	QORN_RECORD(RemotePush, isAgreeNotice, isAgreeNight)
};

namespace AccountV2 {

/// APPLE is the Game Center.
NAMED_ENUM(ProviderType, GUEST = 0, QORN = 1, FACEBOOK = 2, GOOGLE = 3, QQ = 4, WEIBO = 5, VK = 6, WECHAT = 7, APPLE = 8,
           SIGNIN_APPLE = 9, LINE = 10, TWITTER = 11, WEVERSE = 12, CUSTOM = 98, AUTO = 99)
NAMED_ENUM(AccountV2MaintenanceActionType, OPEN_URL = 1, EXIT = 2, DONE = 3)

/// A linked account at an identity provider.
struct ProviderInfo {
	ProviderType providerType{};
	std::string providerName, providerUserId;
	QORN_RECORD(ProviderInfo, providerType, providerName, providerUserId)
};

/// A player's public profile.
struct ProfileInfo {
	int64_t playerId = 0;
	std::string playerName, playerImageUrl;
	QORN_RECORD(ProfileInfo, playerId, playerName, playerImageUrl)
};

struct PlayerInfo : ProfileInfo {
	/// The token for the game server's sign-in. It is not among the fields, so that it is never logged.
	std::string playerToken;
	std::string did;
	std::map<ProviderType, ProviderInfo> providerInfoData;
	std::map<std::string, ProviderInfo> customProviderInfoData;
	QORN_RECORD(PlayerInfo, playerId, playerName, playerImageUrl, did, providerInfoData, customProviderInfoData)
};

/// A notice that the game is closed, for everybody or for this player.
struct AccountV2MaintenanceInfo {
	std::string title, message, button;
	AccountV2MaintenanceActionType action{};
	std::string url;
	int32_t remainingTime = 0;
	std::string startDate, endDate;
	QORN_RECORD(AccountV2MaintenanceInfo, title, message, button, action, url, remainingTime, startDate, endDate)
};

} // namespace AccountV2

/// Tests of a player's linked providers. A null player has no links.
namespace QornExtention {

using AccountV2::PlayerInfo, AccountV2::ProviderType;

inline bool Contains(const PlayerInfo *player, ProviderType type)
{
	return player && player->providerInfoData.contains(type);
}
inline bool IsGuest(const PlayerInfo &player)
{
	return player.providerInfoData.empty();
}
inline bool IsSignedInQorn(const PlayerInfo *player)
{
	return Contains(player, ProviderType::QORN);
}
inline bool IsSignedInFacebook(const PlayerInfo *player)
{
	return Contains(player, ProviderType::FACEBOOK);
}
inline bool IsSignedInGoogle(const PlayerInfo *player)
{
	return Contains(player, ProviderType::GOOGLE);
}
inline bool IsSignedInApple(const PlayerInfo *player)
{
	return Contains(player, ProviderType::SIGNIN_APPLE);
}
inline bool IsSignedInGameCenter(const PlayerInfo *player)
{
	return Contains(player, ProviderType::APPLE);
}
inline std::string GetProviderUserId(const PlayerInfo &player, ProviderType type)
{
	return Contains(&player, type) ? player.providerInfoData.at(type).providerUserId : "";
}

} // namespace QornExtention

NAMED_ENUM(StoreV2Type, NOT_SELECTED = 0, APPLE_APPSTORE = 1, GOOGLE_PLAYSTORE = 2, QORN_VAXI = 3, ONESTORE = 4,
           AMAZON_APPSTORE = 5, SAMSUNG_GALAXYSTORE = 6, HUAWEI_APPGALLERY = 7, QORNSTORE = 15, GOOGLEPLAYSTOREPC = 16)

struct StoreV2Product {
	std::string productType, marketPid, currency;
	double price = 0;
	std::string displayPrice, title, productDescription, originalJson, displayOriginalPrice;
	double originalPrice = 0;
	std::string iconURL;
	int32_t coinsReward = 0;
	QORN_RECORD(StoreV2Product, productType, marketPid, currency, price, displayPrice, title, productDescription, originalJson,
	            displayOriginalPrice, originalPrice, iconURL, coinsReward)
};

} // namespace Tavro::Qorn

namespace Tavro {

/// A purchase that the player has paid for at the store of the device. The proofs are not among its fields, so that no
/// log shows them.
struct StoreV2Receipt {
	Qorn::StoreV2Type type = Qorn::StoreV2Type::GOOGLE_PLAYSTORE;
	Qorn::StoreV2Product product;
	std::string additionalInfo, qorniapReceipt;
	/// The proof of purchase for the game server, unchanged.
	std::string bypassInfo;
	/// The fields that only this store has, by their JSON keys: "orderId", "purchaseTime".
	std::map<std::string, std::string, std::less<>> marketFields;
	QORN_RECORD(StoreV2Receipt, type, product, additionalInfo)
};

} // namespace Tavro
