/*
 * Connects the request handling of the base class to the game's UI: wait notifications and errors
 * go to whichever UI handler is alive at that moment. The single instance is created on first use.
 * It builds its address from the URL that NetworkSystem holds right then, so RefreshServerUrl must
 * be called again whenever that URL changes.
 */
#include "HttpConnection/NetworkManager.h"

#include "HttpConnection/NetworkSystem.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

NetworkManager &NetworkManager::Instance()
{
	// Never destroyed: an answer may still arrive while the program exits.
	static NetworkManager *instance;
	if(!instance) {
		instance = new NetworkManager;
		// Runs after the pointer is set, so that a call to Instance() from within Init finds this
		// object instead of creating a second one.
		instance->Init();
	}
	return *instance;
}

INetworkUIHandler &NetworkManager::UIHandler()
{
	// The shared flag outlives the handler, so it is tested before the raw pointer is used.
	return _uiHandlerPresence && *_uiHandlerPresence ? *_uiHandler : _noScreen;
}

void NetworkManager::Init()
{
	HttpConnectionHandler::Init();
	// Builds an error handler that looks up the UI when the error occurs, not at registration. An
	// empty word means no platform log line.
	const auto tell = [this](const char *word, auto operation) {
		return [this, word, operation](const PacketInfo &info, ErrorCode code) {
			if(*word)
				WritePlatformLog(LogChannel::Info, std::string(word) + " : " + std::to_string(info.SeqNo));
			(UIHandler().*operation)(info, code);
		};
	};
	RegisterDefaultErrorHandler(tell("Accept", &INetworkUIHandler::OnTavroError));
	RegisterErrorHandler(Protocol::ResponseInfo::ER_NO_AUTH, tell("", &INetworkUIHandler::OnTavroError));
	RegisterErrorHandler(Protocol::ResponseInfo::ER_SERVER_ERROR, tell("", &INetworkUIHandler::OnServerError));
	RegisterErrorHandler(Protocol::ResponseInfo::ER_NETWORK_ERROR, tell("Retry", &INetworkUIHandler::OnNetworkError));
	RefreshServerUrl();
}

void NetworkManager::RefreshServerUrl()
{
	NetworkSystem &system = NetworkSystem::Instance();
	InitServerInfo(system.ServerUrl() + "/api", system.ServerConnection());
}

void NetworkManager::RequestRevisionInfo(OnResponseDelegate<Protocol::ResRevisionInfo> callback, Callback<bool> onEnded)
{
	SendRequest(Protocol::ReqRevisionInfo(), std::move(callback), {.NeedAuth = false, .OnEnded = std::move(onEnded)});
}

void NetworkManager::OnStartConnection()
{
	// Set before the UI is told, so that its handler already sees the new state.
	Busy = true;
	UIHandler().OnStartConnection();
}

void NetworkManager::OnEndConnection()
{
	Busy = false;
	UIHandler().OnEndConnection();
}

} // namespace Tavro
