#pragma once

#include "HttpConnection/PacketInfo.h"

namespace Tavro {

/// The UI side of requests: the wait indicator and the error dialogs. This base class only logs failures; the game's UI registers
/// itself in its place.
class INetworkUIHandler {
public:
	virtual ~INetworkUIHandler() = default;
	/// The server was unreachable or its answer malformed. This is fatal.
	virtual void OnServerError(const PacketInfo &packetInfo, ErrorCode errorCode);
	virtual void OnNetworkError(const PacketInfo &packetInfo, ErrorCode errorCode);
	/// The server refused the request. The player is told and play continues, unless the sign-in has expired.
	virtual void OnTavroError(const PacketInfo &packetInfo, ErrorCode errorCode);
	virtual void OnStartConnection() {}
	/// May come more than once for one request.
	virtual void OnEndConnection() {}
};

} // namespace Tavro
