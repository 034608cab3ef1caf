#pragma once

#include "HttpConnection/WebRequestConnection.h"
#include "Utils/Singleton.h"

namespace Tavro {

/// Holds the chosen game server's URL and the HTTP connection to it.
class NetworkSystem : public Singleton<NetworkSystem> {
public:
	/// Without "/api"; empty until a server is chosen.
	const std::string &ServerUrl() const { return _serverUrl; }
	void RefreshServerUrl(std::string serverUrl) { _serverUrl = std::move(serverUrl); }
	IHttpConnection &ServerConnection() { return _httpConnection; }

private:
	std::string _serverUrl;
	WebRequestConnection _httpConnection;
};

} // namespace Tavro
