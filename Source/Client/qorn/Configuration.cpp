#include "Configuration.h"

#include "Utils/PlatformLog.h"

namespace Tavro::Qorn {

void Read(const Json &from, PermissionViewUnitData &to)
{
	if(ReadFields(from, to) && !from.contains("permissionCategory"))
		to.permissionCategory = PermissionViewPermissionCategory::Other;
}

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
	return QornThemeType(NamesOf<QornThemeType>().Parse(name, true).value());
}

PermissionViewData Configuration::getPermissionViewData(QORNLanguage language)
{
	static constexpr const char *codes[] = {"ar", "de", "en", "es", "fr", "id", "it",      "ja",
	                                        "ko", "pt", "ru", "th", "tr", "vi", "zh-hans", "zh-hant"};
	WritePlatformLog(LogChannel::Info, "Enum To String = " + Name(language));
	const char *code = size_t(language) < std::size(codes) ? codes[size_t(language)] : "";
	return Value<PermissionViewData>(At(Api.Send("getPermissionViewData", {{"language", code}}), "data"));
}

} // namespace Tavro::Qorn
