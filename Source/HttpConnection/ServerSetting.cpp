/*
 * Reads a developer's servers and test account from a JSON file in the data folder. A missing key
 * falls back to its default, but a syntax error or a value of the wrong type discards the whole
 * file.
 */
#include "HttpConnection/ServerSetting.h"

#include "Engine/Device/Device.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

namespace Tavro {

std::optional<ServerSetting> ServerSetting::Load()
{
	const auto text = TavroFile::ReadFile(Device::Get().DataFolder(), "server_setting.json");
	if(!text)
		return std::nullopt;
	try {
		const auto json = nlohmann::json::parse(*text);
		ServerSetting setting;
		setting.UseLocalGameData = json.value("UseLocalGameData", false);
		for(const auto &server : json.value("ServerList", nlohmann::json::array()))
			setting.ServerList.push_back({server.value("Name", ""), server.value("Url", ""), server.value("ServerId", "")});
		setting.TestQornLogin = json.value("TestQornLogin", false);
		// The default's type decides how the number is read; a plain 0 would cut large ids to int.
		setting.PlayerId = json.value("PlayerId", int64_t{0});
		setting.Did = json.value("Did", "");
		setting.QornToken = json.value("QornToken", "");
		setting.ServerIndex = json.value("ServerIndex", 0);
		return setting;
	}
	catch(const nlohmann::json::exception &error) {
		TavroLog::LogError("server_setting.json: {0}", error.what());
		return std::nullopt;
	}
}

ServerName ServerSetting::Chosen() const
{
	// The index comes unchecked from the file: with two servers, 2 or -1 gives an entry with empty
	// fields.
	return ServerIndex >= 0 && ServerIndex < static_cast<int>(ServerList.size()) ? ServerList[ServerIndex] : Tavro::ServerName();
}

} // namespace Tavro
