#pragma once

#include "HttpConnection/HttpConnectionHandler.h"
#include "HttpConnection/INetworkUIHandler.h"

namespace Tavro::Protocol {
class ResRevisionInfo;
}

namespace Tavro {

/// The client's one line to the game server. It lives as long as the program and keeps its sign-in through restarts of
/// the game.
class NetworkManager : public HttpConnectionHandler {
public:
	static NetworkManager &Instance();

	/// A request that blocks the player is queued or in flight.
	bool Busy = false;

	/// Shows waits and errors from now on, until it is gone; then they are only logged.
	template <std::derived_from<Mortal> T> void RegisterUIHandler(T *handler)
	{
		_uiHandler = handler;
		_uiHandlerPresence = handler->Presence();
	}
	/// Takes the address that NetworkSystem holds.
	void RefreshServerUrl();
	/// Asks which texts and game data the server has; nobody need have signed in.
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
