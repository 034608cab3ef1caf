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

/// What developers put beside the program, in Settings/server_setting.json: their servers, and an account to try the
/// sign-in with. Builds for players come without it.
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
