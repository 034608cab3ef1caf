#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tavro {

/// An entry of the server list: name, address, and id at the platform service.
struct ServerName {
	std::string Name, Url, ServerId;
};

/// A developer's server_setting.json: custom servers, and a test account for the sign-in. It lies in the data folder, never in
/// the package, because it holds a token.
struct ServerSetting {
	bool UseLocalGameData = false;
	std::vector<Tavro::ServerName> ServerList;
	bool TestQornLogin = false;
	int64_t PlayerId = 0;
	std::string Did, QornToken;
	int ServerIndex = 0;

	/// Empty when the file is missing or malformed.
	static std::optional<ServerSetting> Load();
	// The chosen server's URL; empty when there is none.
	std::string ServerUrl() const { return Chosen().Url; }
	std::string ServerName() const { return Chosen().Name; }

private:
	Tavro::ServerName Chosen() const;
};

} // namespace Tavro
