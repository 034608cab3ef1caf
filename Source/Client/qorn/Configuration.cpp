/*
 * Reads and writes the platform's settings through the Configuration family. Getters ask the
 * native side on each call and keep no copy here, so a value reflects what the platform answers at
 * that moment. Some getters pass a fallback of their own. Simple setters use Set with one value,
 * while those whose field has a name of its own spell it out through Send. Enumerations travel as
 * names, apart from the language, which is sent as a code from a table.
 */
#include "Configuration.h"

#include "Utils/PlatformLog.h"

namespace Tavro::Qorn {

void Read(const Json &from, PermissionViewUnitData &to)
{
	// A category left out would stay at zero, which is none of the enumerators, so it becomes
	// Other. A category that is present is left as ReadFields set it.
	if(ReadFields(from, to) && !from.contains("permissionCategory"))
		to.permissionCategory = PermissionViewPermissionCategory::Other;
}

// Fetches a setting that is itself JSON and returns its text. A null becomes an empty string, so
// callers do not see the word "null".
static std::string GetObject(std::string_view method)
{
	const Json object = Configuration::Api.Get<Json>(method);
	return object.is_null() ? "" : RawText(object);
}

std::string Configuration::getConfiguration()
{
	return GetObject("getConfiguration");
}

std::string Configuration::getPermissions()
{
	return GetObject("getPermissions");
}

QornThemeType Configuration::getQornTheme()
{
	const auto name = Value<std::string>(At(Api.Send("getQornTheme"), "qornThemeType"));
	// Parse gives an optional number that is cast to the enumeration; value() throws if the name
	// matched no theme, so callers must be ready for that.
	return QornThemeType(NamesOf<QornThemeType>().Parse(name, true).value());
}

PermissionViewData Configuration::getPermissionViewData(QORNLanguage language)
{
	// Indexed by the numbers of QORNLanguage, so both must keep the same order. QORNLanguageKO is
	// 8 and codes[8] is "ko"; QORNLanguageZHT is 15, the last entry.
	static constexpr const char *codes[] = {"ar", "de", "en", "es", "fr", "id", "it",      "ja",
	                                        "ko", "pt", "ru", "th", "tr", "vi", "zh-hans", "zh-hant"};
	WritePlatformLog(LogChannel::Info, "Enum To String = " + Name(language));
	// The cast to size_t turns a negative number into a huge one, so a single comparison covers
	// both ends. Out of range, an empty code is sent.
	const char *code = size_t(language) < std::size(codes) ? codes[size_t(language)] : "";
	return Value<PermissionViewData>(At(Api.Send("getPermissionViewData", {{"language", code}}), "data"));
}

std::string Configuration::getQornSDKVersion()
{
	return Api.Get<std::string>("getQornSDKVersion");
}

std::string Configuration::getReferenceSDKVersion()
{
	return Api.Get<std::string>("getReferenceSDKVersion");
}

std::string Configuration::getAppId()
{
	return Api.Get<std::string>("getAppId");
}

std::string Configuration::getQornCertificationKey()
{
	return Api.Get<std::string>("getQornCertificationKey");
}

ZoneType Configuration::getZone()
{
	// SANDBOX is the fallback handed to Get, so a missing zone does not count as the live one.
	return Api.Get("getZone", ZoneType::SANDBOX);
}

std::string Configuration::getServerId()
{
	return Api.Get<std::string>("getServerId");
}

bool Configuration::getUseLog()
{
	return Api.Get("getUseLog", false);
}

std::string Configuration::getCompany()
{
	return Api.Get<std::string>("getCompany");
}

std::string Configuration::getChannel()
{
	return Api.Get<std::string>("getChannel");
}

int Configuration::getHttpConnectTimeout()
{
	// This getter and the next two carry fallbacks of their own: 10 and 15 seconds for the
	// timeouts, and 50 for the log size.
	return Api.Get("getHttpConnectTimeout", 10);
}

int Configuration::getHttpReadTimeout()
{
	return Api.Get("getHttpReadTimeout", 15);
}

int Configuration::getMaxGameLogSize()
{
	return Api.Get("getMaxGameLogSize", 50);
}

std::string Configuration::getMarket()
{
	return Api.Get<std::string>("getMarket");
}

std::string Configuration::getQornCountry()
{
	return Api.Get<std::string>("getQornCountry");
}

std::string Configuration::getQornTimeZone()
{
	return Api.Get<std::string>("getQornTimeZone");
}

uint32_t Configuration::getAnalyticsSendLimit()
{
	return Api.Get<uint32_t>("getAnalyticsSendLimit");
}

uint32_t Configuration::getAnalyticsQueueLimit()
{
	return Api.Get<uint32_t>("getAnalyticsQueueLimit");
}

float Configuration::getAnalyticsSendCycleSeconds()
{
	return Api.Get<float>("getAnalyticsSendCycleSeconds");
}

int Configuration::getSystemUI()
{
	return Api.Get("getSystemUI", 0);
}

bool Configuration::getAgeGateU13()
{
	return Api.Get("getAgeGateU13", false);
}

void Configuration::getMetaData(Text key, bool forceReload, Answer<std::string> listener)
{
	// The one setting here that is delivered to a listener; the value does not come back from this
	// function.
	Api.Ask("getMetaData", {{"key", key}, {"forceReload", forceReload}}, listener, "value");
}

void Configuration::setAppId(Text appId)
{
	Api.Set("setAppId", appId);
}

void Configuration::setQornCertificationKey(Text appKey)
{
	// The field is called appKey, so it is written out here instead of going through Set.
	Api.Send("setQornCertificationKey", {{"appKey", appKey}});
}

void Configuration::setZone(ZoneType zone)
{
	// Sent as the enumerator's name, so the names of ZoneType are part of the message.
	Api.Set("setZone", Name(zone));
}

void Configuration::setServerId(Text serverId)
{
	Api.Set("setServerId", serverId);
}

void Configuration::updateServerId(Text serverId)
{
	Api.Set("updateServerId", serverId);
}

std::string Configuration::setGameLanguage(Text language)
{
	// The native side answers with a text under the method's own name, and that text is returned.
	// updateGameLanguage works the same way with its own name.
	return Value<std::string>(At(Api.Set("setGameLanguage", language), "setGameLanguage"));
}

std::string Configuration::updateGameLanguage(Text language)
{
	return Value<std::string>(At(Api.Set("updateGameLanguage", language), "updateGameLanguage"));
}

void Configuration::setUseLog(bool useLog)
{
	Api.Set("setUseLog", useLog);
}

void Configuration::setPermissions(const Json &permissions)
{
	// The JSON goes out as given, with no check of its shape here.
	Api.Set("setPermissions", permissions);
}

void Configuration::setCompany(Text company)
{
	Api.Set("setCompany", company);
}

void Configuration::setChannel(Text channel)
{
	Api.Set("setChannel", channel);
}

void Configuration::setHttpConnectTimeout(int seconds)
{
	Api.Set("setHttpConnectTimeout", seconds);
}

void Configuration::setHttpReadTimeout(int seconds)
{
	Api.Set("setHttpReadTimeout", seconds);
}

void Configuration::setMaxGameLogSize(int size)
{
	Api.Set("setMaxGameLogSize", size);
}

void Configuration::setMarket(Text market)
{
	Api.Set("setMarket", market);
}

void Configuration::setAnalyticsSendLimit(uint32_t limit)
{
	Api.Set("setAnalyticsSendLimit", limit);
}

void Configuration::setAnalyticsQueueLimit(uint32_t limit)
{
	Api.Set("setAnalyticsQueueLimit", limit);
}

void Configuration::setAnalyticsSendCycleSeconds(float seconds)
{
	Api.Set("setAnalyticsSendCycleSeconds", seconds);
}

void Configuration::setSystemUI(int uiFlags)
{
	Api.Set("setSystemUI", uiFlags);
}

void Configuration::setAgeGateU13(bool ageGateU13)
{
	Api.Set("setAgeGateU13", ageGateU13);
}

void Configuration::setQornPermissionViewOn(bool isOn)
{
	Api.Send("setQornPermissionViewOn", {{"isOn", isOn}});
}

void Configuration::setQornTheme(QornThemeType theme)
{
	// Uses the same key, qornThemeType, that getQornTheme reads its answer from.
	Api.Send("setQornTheme", {{"qornThemeType", Name(theme)}});
}

void Configuration::setQornOrientation(Text orientation)
{
	Api.Send("setQornOrientation", {{"qornOrientation", orientation}});
}

void Configuration::setConfigurations(QornConfigType type, Text value)
{
	// The kind of setting goes by name and its value always as text, so one call serves every
	// member of QornConfigType.
	Api.Send("setConfigurations", {{"configType", Name(type)}, {"value", value}});
}

void Configuration::setQornCommunityUrl(Text url)
{
	Api.Send("setQornCommunityUrl", {{"qornCommunityUrl", url}});
}

} // namespace Tavro::Qorn
