#pragma once

#include "Utils/EnumNames.h"

#include <string>

namespace Tavro {

/// For whom a build is made: it decides which game servers it may see.
NAMED_ENUM(ServerMode, Development = 0, Release = 1, Zuz = 2, Xarn = 3, ReleaseDev = 4, Test = 5)

/// What this build is. It stands in Settings/version_info.json, which is written with each build.
struct AppVersionInfo {
	static constexpr const char *VersionInfoFile = "version_info.json";

	ServerMode Mode = ServerMode::Development;
	/// As in the store: "1.4.2".
	std::string MarketVersion;
	std::string BuildVersion, BuildType;
	bool Enterprise = false;
	/// Where the lists of versions and servers are.
	std::string ContentServer;

	/// Read once.
	static AppVersionInfo &Instance();
	static ServerMode GetMode() { return Instance().Mode; }
	static const std::string &GetMarketVersion() { return Instance().MarketVersion; }
	static const std::string &GetBuildVersion() { return Instance().BuildVersion; }
	static const std::string &GetBuildType() { return Instance().BuildType; }
	static bool GetEnterprise() { return Instance().Enterprise; }
	/// "7" of "1.2.3.7".
	static std::string GetBuildNumber();

private:
	static AppVersionInfo Load();
};

} // namespace Tavro
