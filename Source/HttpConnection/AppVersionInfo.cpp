/*
 * Loads the build's version and settings from a JSON file on first access, which therefore needs a
 * working Device, and fills in a missing version from what the platform reports.
 */
#include "HttpConnection/AppVersionInfo.h"

#include "Engine/Device/Device.h"
#include "Utils/TavroEnum.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

namespace Tavro {

AppVersionInfo &AppVersionInfo::Instance()
{
	static AppVersionInfo instance = Load();
	return instance;
}

AppVersionInfo AppVersionInfo::Load()
{
	AppVersionInfo info;
	const auto text = TavroFile::ReadFile((Device::Get().ContentFolder / "Settings").string(), VersionInfoFile);
	try {
		// A missing file counts as an empty object. A value of the wrong type throws: fields read
		// before it are kept, later ones stay at their defaults.
		const auto json = nlohmann::json::parse(text.value_or("{}"));
		info.Mode = TavroEnum::ParseEnum<ServerMode>(json.value("Mode", ""));
		info.MarketVersion = json.value("MarketVersion", "");
		info.BuildVersion = json.value("BuildVersion", "");
		info.BuildType = json.value("BuildType", "");
		info.Enterprise = json.value("Enterprise", false);
		info.ContentServer = json.value("ContentServer", "");
	}
	catch(const nlohmann::json::exception &error) {
		TavroLog::LogError("{0}: {1}", VersionInfoFile, error.what());
	}
	if(info.MarketVersion.empty()) {
		// As the platform reports the program.
		const auto fact = Device::Get().Facts.find("version");
		info.MarketVersion = fact == Device::Get().Facts.end() ? "1.0.0" : fact->second;
		info.BuildVersion = info.MarketVersion + ".0";
	}
	return info;
}

std::string AppVersionInfo::GetBuildNumber()
{
	const std::string &version = GetBuildVersion();
	// Without a dot, npos + 1 is 0, so the whole version is returned.
	return version.empty() ? "0" : version.substr(version.rfind('.') + 1);
}

} // namespace Tavro
