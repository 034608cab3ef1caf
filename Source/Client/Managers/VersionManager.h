#pragma once

#include "Engine/Time/Routine.h"
#include "HttpConnection/ServerSetting.h"
#include "Utils/Mortal.h"
#include "Utils/Singleton.h"

#include <array>
#include <map>

namespace Tavro {

/// Determines at start which game servers this build may use, or whether it is too old for any. The start-up screen runs the
/// routine and shows its progress.
class VersionManager : public Singleton<VersionManager>, public Mortal {
public:
	/// Major, minor, patch, build.
	using Version = std::array<int32_t, 4>;

	VersionManager();

	Routine LoadVersionProc();
	/// The progress, from 10 to 100.
	int Process = 0;
	bool IsDone = false;
	/// "live", "review", "qa"... or "update": the player must install a newer build.
	std::string ConnectMode = "qa";
	/// The store's page with the newer build.
	std::string UpdateUrl;
	std::vector<ServerName> ServerList;
	/// A short tag for the kind of servers: "[q]"; empty for the live ones.
	std::string ConnectModeSimple() const;

	/// Missing or invalid parts are 0.
	static Version StringToVersionArray(std::string_view text);
	/// -1 when `a` is the newer one, 1 when `b` is. The fourth number never counts.
	static int Compare3(const Version &a, const Version &b);
	static int Compare(const Version &a, const Version &b);

	/// The address of the content server, which has the lists.
	std::string CdnRoot;

private:
	/// The versions for one kind of device.
	struct VersionXmlInfo {
		std::string Cur, Min, Review, Review2, Download;
	};

	Routine Download(std::string folder, std::string filename, void (VersionManager::*load)(const std::string &), int limit);
	void LoadVersionXml(const std::string &text);
	void LoadConnectXml(const std::string &text);
	/// Returns the file name of the server list for this build.
	std::string ChooseServers(const VersionXmlInfo *info);

	Version _versions{};
	/// By device: "android", "win32".
	std::map<std::string, VersionXmlInfo> _versionXml;
	bool _isDownloaded = false;
};

} // namespace Tavro
