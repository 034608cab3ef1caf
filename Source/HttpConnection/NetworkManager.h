#pragma once

#include "HttpConnection/HttpConnectionHandler.h"
#include "HttpConnection/INetworkUIHandler.h"

namespace Tavro::Protocol {
class ResRevisionInfo;
}

namespace Tavro {

/// The client's connection to the game server. It lives as long as the program and keeps its sign-in through restarts of the
/// game.
class NetworkManager : public HttpConnectionHandler {
public:
	static NetworkManager &Instance();

	/// True while a blocking request is queued or in flight.
	bool Busy = false;

	/// Sets the handler that shows waits and errors. Once it is destroyed, errors are only logged.
	template <std::derived_from<Mortal> T> void RegisterUIHandler(T *handler)
	{
		_uiHandler = handler;
		_uiHandlerPresence = handler->Presence();
	}
	/// Takes the address that NetworkSystem holds.
	void RefreshServerUrl();
	/// Requests the server's revisions of texts and game data. Needs no sign-in.
	void RequestRevisionInfo(OnResponseDelegate<Protocol::ResRevisionInfo> callback, Callback<bool> onEnded = {});

protected:
	void OnStartConnection() override;
	void OnEndConnection() override;
	void Init() override;

private:
	NetworkManager() = default;

	INetworkUIHandler &UIHandler();

	INetworkUIHandler _noScreen;
	INetworkUIHandler *_uiHandler = nullptr;
	std::shared_ptr<const bool> _uiHandlerPresence;
};

} // namespace Tavro
