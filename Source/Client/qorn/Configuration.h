/*
 * Declares the platform's settings, the enumerations they use and the records for the permission
 * notice. The functions are free functions in a namespace and hold no state in this header; they
 * share one Api that names the family on the native side. Most settings come as a getter and a
 * setter of the same type, but some can only be read and others only be written.
 */
#pragma once

#include "Client/qorn/QornPlugin.h"

namespace Tavro::Qorn {

// Names from these enumerations are exchanged with the native side, so renaming a member changes
// the messages. The numbers of QORNLanguage matter too: they index a table of 16 codes in
// getPermissionViewData, so they must run from 0 to 15 without gaps.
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
	// Starts at zero, which is not an enumerator; Read replaces it with Other when the JSON has no
	// category.
	PermissionViewPermissionCategory permissionCategory{};
	QORN_RECORD(PermissionViewUnitData, title, contents, nativePermissionName, permissionCategory)
};
void Read(const Json &from, PermissionViewUnitData &to);

/// The notice that the platform shows before it requests the device's permissions.
struct PermissionViewData {
	std::string contents;
	// Both lists hold the same kind of entry, so each entry in either has its own category.
	std::vector<PermissionViewUnitData> permissions, commons;
	QORN_RECORD(PermissionViewData, contents, permissions, commons)
};

/// The settings of the platform. All but the metadata are answered at once.
namespace Configuration {

inline constexpr Family Api{"Configuration"};

/// These two return JSON.
std::string getConfiguration();
std::string getPermissions();
/// Throws when the platform names none.
QornThemeType getQornTheme();
// A language outside the enumeration is sent as an empty code.
PermissionViewData getPermissionViewData(QORNLanguage language);

std::string getQornSDKVersion();
std::string getReferenceSDKVersion();
std::string getAppId();
std::string getQornCertificationKey();
ZoneType getZone();
std::string getServerId();
bool getUseLog();
std::string getCompany();
std::string getChannel();
// Both timeouts are in seconds, as in their setters.
int getHttpConnectTimeout();
int getHttpReadTimeout();
int getMaxGameLogSize();
std::string getMarket();
std::string getQornCountry();
std::string getQornTimeZone();
uint32_t getAnalyticsSendLimit();
uint32_t getAnalyticsQueueLimit();
float getAnalyticsSendCycleSeconds();
int getSystemUI();
bool getAgeGateU13();
void getMetaData(Text key, bool forceReload, Answer<std::string> listener);

void setAppId(Text appId);
void setQornCertificationKey(Text appKey);
void setZone(ZoneType zone);
void setServerId(Text serverId);
void updateServerId(Text serverId);
// Unlike the other setters, this one and updateGameLanguage return the native side's answer.
std::string setGameLanguage(Text language);
std::string updateGameLanguage(Text language);
void setUseLog(bool useLog);
void setPermissions(const Json &permissions);
void setCompany(Text company);
void setChannel(Text channel);
void setHttpConnectTimeout(int seconds);
void setHttpReadTimeout(int seconds);
void setMaxGameLogSize(int size);
void setMarket(Text market);
void setAnalyticsSendLimit(uint32_t limit);
void setAnalyticsQueueLimit(uint32_t limit);
void setAnalyticsSendCycleSeconds(float seconds);
void setSystemUI(int uiFlags);
void setAgeGateU13(bool ageGateU13);
// Write-only here, as are the orientation, the configuration values and the community address
// below: no getter gives them back.
void setQornPermissionViewOn(bool isOn);
void setQornTheme(QornThemeType theme);
void setQornOrientation(Text orientation);
void setConfigurations(QornConfigType type, Text value);
void setQornCommunityUrl(Text url);

} // namespace Configuration

} // namespace Tavro::Qorn
