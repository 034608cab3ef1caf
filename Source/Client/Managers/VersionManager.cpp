#include "Client/Managers/VersionManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Engine/Device/Device.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/DownloadManager.h"
#include "Utils/TavroFile.h"

#include <pugixml.hpp>

#include <charconv>

namespace Tavro {

VersionManager::VersionManager() : CdnRoot(AppVersionInfo::Instance().ContentServer) {}

VersionManager::Version VersionManager::StringToVersionArray(std::string_view text)
{
	Version version{};
	const auto dots = std::count(text.begin(), text.end(), '.');
	if(dots != 2 && dots != 3)
		TavroLog::LogError("Invalid version format {0}", text);
	for(int32_t &part : version) {
		const std::string_view piece = text.substr(0, text.find('.'));
		int32_t number = 0;
		if(const auto end = std::from_chars(piece.data(), piece.data() + piece.size(), number);
		   end.ec == std::errc() && end.ptr == piece.end())
			part = number;
		text.remove_prefix(std::min(piece.size() + 1, text.size()));
	}
	return version;
}

int VersionManager::Compare3(const Version &a, const Version &b)
{
	return Compare({a[0], a[1], a[2]}, {b[0], b[1], b[2]});
}

int VersionManager::Compare(const Version &a, const Version &b)
{
	return a > b ? -1 : a < b;
}

Routine VersionManager::LoadVersionProc()
{
	Process = 10;
	IsDone = false;
	_versions = StringToVersionArray(AppVersionInfo::GetMarketVersion());
	co_await NextFrame();
	Process = 15;
	co_await Download("/version", "version.xml", &VersionManager::LoadVersionXml, 45);
	Process = 50;
	co_await NextFrame();

	const ServerMode mode = AppVersionInfo::GetMode();
	const auto info = _versionXml.find(Device::Get().IsPhone() ? "android" : "win32");
	Process = 55;
	if(mode == ServerMode::Release && info == _versionXml.end()) {
		constexpr const char *complaint = "Fail to get version info from xml file";
		TavroLog::LogError(complaint);
		if(const auto ui = UIManager::Instance())
			ui->ShowMessageBox(
			    "Error", complaint, [](MessagePopupResult) { Device::Get().Quit(); }, true);
		co_return;
	}
	Process = 60;
	const std::string servers = ChooseServers(info == _versionXml.end() ? nullptr : &info->second);
	Process = 65;
	co_await NextFrame();
	co_await Download("/connect", servers, &VersionManager::LoadConnectXml, 95);
	Process = 100;
	IsDone = true;
}

Routine VersionManager::Download(std::string folder, std::string filename, void (VersionManager::*load)(const std::string &),
                                 int limit)
{
	_isDownloaded = false;
	// A list from an earlier start must not be reused: an empty folder means that the download failed.
	const DownloadManager::OnDownloaded onDownloaded = {
	    this, [this, filename, load](const std::string &path) {
		    if(const auto text = path.empty() ? std::nullopt : TavroFile::ReadFile(path, filename))
			    (this->*load)(*text);
		    _isDownloaded = true;
	    }};
	if(const auto downloads = DownloadManager::Instance())
		downloads->DownloadFile(CdnRoot + folder, DownloadManager::DownloadPathRoot(), filename, onDownloaded);
	while(!_isDownloaded) {
		co_await NextFixedStep();
		Process += Process < limit;
	}
}

std::string VersionManager::ChooseServers(const VersionXmlInfo *info)
{
	struct Choice {
		const char *Mode, *File;
	};
	const auto choose = [&]() -> Choice {
		switch(AppVersionInfo::GetMode()) {
		case ServerMode::Zuz:
			return {"zuz", "connect_zuz.xml"};
		case ServerMode::Xarn:
			return {"xarn", "connect_xarn.xml"};
		case ServerMode::ReleaseDev:
			return {"qa2", "connect_qa2.xml"};
		case ServerMode::Test:
			return {"test", "connect_test.xml"};
		case ServerMode::Release: {
			const auto compare = [this](const std::string &version) {
				return Compare3(_versions, StringToVersionArray(version));
			};
			if(compare(info->Review) == 0)
				return {"review", "connect_review.xml"};
			if(compare(info->Review2) == 0)
				return {"review2", "connect_review2.xml"};
			if(compare(info->Min) > 0) {
				UpdateUrl = info->Download;
				return {"update", "connect_live.xml"};
			}
			if(compare(info->Cur) < 0)
				return {"qa", "connect_qa.xml"};
			return {"live", "connect_live.xml"};
		}
		default:
			return {"development", "connect_dev.xml"};
		}
	};
	const Choice choice = choose();
	ConnectMode = choice.Mode;
	return choice.File;
}

void VersionManager::LoadVersionXml(const std::string &text)
{
	pugi::xml_document document;
	if(!document.load_buffer(text.data(), text.size()))
		return TavroLog::LogError("The list of versions can't be read.");
	_versionXml.clear();
	for(const auto &element : document.child("version").children("element"))
		if(const auto device = element.attribute("device")) {
			const auto get = [&](const char *name) { return element.attribute(name).as_string(); };
			_versionXml[device.as_string()] = {get("cur"), get("min"), get("review"), get("review2"), get("download")};
		}
}

void VersionManager::LoadConnectXml(const std::string &text)
{
	pugi::xml_document document;
	if(!document.load_buffer(text.data(), text.size()))
		return TavroLog::LogError("The list of servers can't be read.");
	const auto elements = document.child("connect").children("element");
	if(elements.begin() != elements.end())
		ServerList.clear();
	for(const auto &element : elements) {
		if(!element.first_attribute())
			continue;
		std::string id = element.attribute("server_id").as_string("GLOBAL");
		if(ConnectMode == "live" && id != "GLOBAL") {
			const std::string complaint = "Server id is not GLOBAL : " + id;
			TavroLog::LogError(complaint);
			if(const auto ui = UIManager::Instance())
				ui->ShowToastPopup(complaint);
			id = "GLOBAL";
		}
		const char *name = SettingManager::Instance().CurrentLanguage() == "ko" ? "name_ko" : "name_en";
		ServerList.push_back({element.attribute(name).as_string(), element.attribute("url").as_string(), std::move(id)});
	}
}

std::string VersionManager::ConnectModeSimple() const
{
	if(ConnectMode == "development") {
		const auto index = size_t(SettingManager::Instance().DeviceData().ServerIndex);
		return index < ServerList.size() ? "[" + ServerList[index].Name + "]" : "[d]";
	}
	static const std::map<std::string_view, const char *> tags = {
	    {"review", "[r]"}, {"review2", "[r2]"}, {"qa", "[q]"}, {"qa2", "[q2]"}, {"xarn", "[x]"}, {"test", "[t]"}, {"zuz", "[f]"}};
	const auto tag = tags.find(ConnectMode);
	return tag == tags.end() ? "" : tag->second;
}

} // namespace Tavro
