#pragma once

#include "HttpConnection/PacketInfo.h"

namespace Tavro {

/// What the player sees of the game server's client: the wait indicator, and what became of requests that failed.
/// This one has no screen and only writes down the failures; the interface of the game puts itself in its place.
class INetworkUIHandler {
public:
	virtual ~INetworkUIHandler() = default;
	/// The server could not be reached, or made no sense: the game cannot go on from here.
	virtual void OnServerError(const PacketInfo &packetInfo, ErrorCode errorCode);
	virtual void OnNetworkError(const PacketInfo &packetInfo, ErrorCode errorCode);
	/// The server refused: told to the player, and play goes on, unless the sign-in is no longer valid.
	virtual void OnTavroError(const PacketInfo &packetInfo, ErrorCode errorCode);
	virtual void OnStartConnection() {}
	/// May come more than once for one request.
	virtual void OnEndConnection() {}
};

} // namespace Tavro
