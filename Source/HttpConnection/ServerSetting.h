#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tavro {

/// One game server of a list: what it is called, where it is, and its id at the platform service.
struct ServerName {
	std::string Name, Url, ServerId;
};

/// A developer's server_setting.json: his servers, and an account to try the sign-in with. It lies in the data folder, never
/// in the package, because it holds a token.
struct ServerSetting {
	bool UseLocalGameData = false;
	std::vector<Tavro::ServerName> ServerList;
	bool TestQornLogin = false;
	int64_t PlayerId = 0;
	std::string Did, QornToken;
	int ServerIndex = 0;

	/// Nothing without such a file, or when it isn't one.
	static std::optional<ServerSetting> Load();
	// Of the chosen server; empty when there is none.
	std::string ServerUrl() const { return Chosen().Url; }
	std::string ServerName() const { return Chosen().Name; }

private:
	Tavro::ServerName Chosen() const;
};

} // namespace Tavro
