#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

NAMED_ENUM(QornThemeType, qornLight = 0, qornDark = 1)
NAMED_ENUM(QornConfigType, googleServerClientId = 0, wechatSecret = 1, wechatPaymentKey = 2, adjustKey = 3, adjustSecretId = 4,
           adjustInfo1 = 5, adjustInfo2 = 6, adjustInfo3 = 7, adjustInfo4 = 8, singularKey = 9, appsflyerKey = 10)
NAMED_ENUM(QORNLanguage, QORNLanguageAR = 0, QORNLanguageDE = 1, QORNLanguageEN = 2, QORNLanguageES = 3, QORNLanguageFR = 4,
           QORNLanguageID = 5, QORNLanguageIT = 6, QORNLanguageJA = 7, QORNLanguageKO = 8, QORNLanguagePT = 9,
           QORNLanguageRU = 10, QORNLanguageTH = 11, QORNLanguageTR = 12, QORNLanguageVI = 13, QORNLanguageZHS = 14,
           QORNLanguageZHT = 15)
NAMED_ENUM(PermissionViewPermissionCategory, Camera = 1, Contacts = 2, Location = 3, Microphone = 4, Phone = 5, Photo = 6,
           Push = 7, Storage = 8, Common = 9, IDFA = 10, Other = 99999)

struct PermissionViewUnitData {
	std::string title, contents, nativePermissionName;
	PermissionViewPermissionCategory permissionCategory{};
	QORN_FIELDS(title, contents, nativePermissionName, permissionCategory)
};
void Read(const Json &from, PermissionViewUnitData &to);

/// What the platform tells before it asks for the device's permissions.
struct PermissionViewData {
	std::string contents;
	std::vector<PermissionViewUnitData> permissions, commons;
	QORN_FIELDS(contents, permissions, commons)
};

/// The settings of the platform. All but the metadata are answered at once.
namespace Configuration {

inline constexpr Family Api{"Configuration"};

/// As JSON texts.
std::string getConfiguration();
std::string getPermissions();
/// Throws when the platform names none.
QornThemeType getQornTheme();
PermissionViewData getPermissionViewData(QORNLanguage language);

// clang-format off
inline auto getQornSDKVersion() { return Api.Get<std::string>("getQornSDKVersion"); }
inline auto getReferenceSDKVersion() { return Api.Get<std::string>("getReferenceSDKVersion"); }
inline auto getAppId() { return Api.Get<std::string>("getAppId"); }
inline auto getQornCertificationKey() { return Api.Get<std::string>("getQornCertificationKey"); }
inline auto getZone() { return Api.Get("getZone", ZoneType::SANDBOX); }
inline auto getServerId() { return Api.Get<std::string>("getServerId"); }
inline auto getUseLog() { return Api.Get("getUseLog", false); }
inline auto getCompany() { return Api.Get<std::string>("getCompany"); }
inline auto getChannel() { return Api.Get<std::string>("getChannel"); }
inline auto getHttpConnectTimeout() { return Api.Get("getHttpConnectTimeout", 10); }
inline auto getHttpReadTimeout() { return Api.Get("getHttpReadTimeout", 15); }
inline auto getMaxGameLogSize() { return Api.Get("getMaxGameLogSize", 50); }
inline auto getMarket() { return Api.Get<std::string>("getMarket"); }
inline auto getQornCountry() { return Api.Get<std::string>("getQornCountry"); }
inline auto getQornTimeZone() { return Api.Get<std::string>("getQornTimeZone"); }
inline auto getAnalyticsSendLimit() { return Api.Get<uint32_t>("getAnalyticsSendLimit"); }
inline auto getAnalyticsQueueLimit() { return Api.Get<uint32_t>("getAnalyticsQueueLimit"); }
inline auto getAnalyticsSendCycleSeconds() { return Api.Get<float>("getAnalyticsSendCycleSeconds"); }
inline auto getSystemUI() { return Api.Get("getSystemUI", 0); }
inline auto getAgeGateU13() { return Api.Get("getAgeGateU13", false); }
inline void getMetaData(Text key, bool forceReload, Answer<std::string> listener) { Api.Ask("getMetaData", {{"key", key}, {"forceReload", forceReload}}, listener, "value"); }

inline void setAppId(Text appId) { Api.Set("setAppId", appId); }
inline void setQornCertificationKey(Text appKey) { Api.Send("setQornCertificationKey", {{"appKey", appKey}}); }
inline void setZone(ZoneType zone) { Api.Set("setZone", Name(zone)); }
inline void setServerId(Text serverId) { Api.Set("setServerId", serverId); }
inline void updateServerId(Text serverId) { Api.Set("updateServerId", serverId); }
inline auto setGameLanguage(Text language) { return Value<std::string>(At(Api.Set("setGameLanguage", language), "setGameLanguage")); }
inline auto updateGameLanguage(Text language) { return Value<std::string>(At(Api.Set("updateGameLanguage", language), "updateGameLanguage")); }
inline void setUseLog(bool useLog) { Api.Set("setUseLog", useLog); }
inline void setPermissions(const Json &permissions) { Api.Set("setPermissions", permissions); }
inline void setCompany(Text company) { Api.Set("setCompany", company); }
inline void setChannel(Text channel) { Api.Set("setChannel", channel); }
inline void setHttpConnectTimeout(int seconds) { Api.Set("setHttpConnectTimeout", seconds); }
inline void setHttpReadTimeout(int seconds) { Api.Set("setHttpReadTimeout", seconds); }
inline void setMaxGameLogSize(int size) { Api.Set("setMaxGameLogSize", size); }
inline void setMarket(Text market) { Api.Set("setMarket", market); }
inline void setAnalyticsSendLimit(uint32_t limit) { Api.Set("setAnalyticsSendLimit", limit); }
inline void setAnalyticsQueueLimit(uint32_t limit) { Api.Set("setAnalyticsQueueLimit", limit); }
inline void setAnalyticsSendCycleSeconds(float seconds) { Api.Set("setAnalyticsSendCycleSeconds", seconds); }
inline void setSystemUI(int uiFlags) { Api.Set("setSystemUI", uiFlags); }
inline void setAgeGateU13(bool ageGateU13) { Api.Set("setAgeGateU13", ageGateU13); }
inline void setQornPermissionViewOn(bool isOn) { Api.Send("setQornPermissionViewOn", {{"isOn", isOn}}); }
inline void setQornTheme(QornThemeType theme) { Api.Send("setQornTheme", {{"qornThemeType", Name(theme)}}); }
inline void setQornOrientation(Text orientation) { Api.Send("setQornOrientation", {{"qornOrientation", orientation}}); }
inline void setConfigurations(QornConfigType type, Text value) { Api.Send("setConfigurations", {{"configType", Name(type)}, {"value", value}}); }
inline void setQornCommunityUrl(Text url) { Api.Send("setQornCommunityUrl", {{"qornCommunityUrl", url}}); }
// clang-format on

} // namespace Configuration

} // namespace Tavro::Qorn
