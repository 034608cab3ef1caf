#pragma once

#include "Utils/EnumNames.h"

#include <string>

namespace Tavro {

/// The build's audience, which decides the game servers that it may see.
NAMED_ENUM(ServerMode, Development = 0, Release = 1, Zuz = 2, Xarn = 3, ReleaseDev = 4, Test = 5)

/// The build's version and settings, read from Settings/version_info.json, which each build writes.
struct AppVersionInfo {
	static constexpr const char *VersionInfoFile = "version_info.json";

	ServerMode Mode = ServerMode::Development;
	/// As in the store: "1.4.2".
	std::string MarketVersion;
	std::string BuildVersion, BuildType;
	bool Enterprise = false;
	/// The URL of the content server, which has the lists of versions and servers.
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
