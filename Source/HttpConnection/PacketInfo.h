#pragma once

#include "Utils/Callback.h"

#include <google/protobuf/message.h>

// The whole protocol takes seconds to read, and most who ask the server know their few messages by name.
namespace Tavro::Protocol {
enum ResponseInfo_ErrorCode : int;
class Response;
class ResMultiItems;
} // namespace Tavro::Protocol

namespace Tavro {

/// What the game server thinks of a request. Codes without a name travel as well.
using ErrorCode = Protocol::ResponseInfo_ErrorCode;
/// "ER_SERVER_ERROR"; the bare number for a code without a name.
std::string NameOf(ErrorCode code);

using OnUpdateDBDataDelegate = Callback<>;
using OnErrorDelegate = Callback<ErrorCode>;

/// How a request is to be made; most need nothing of it.
struct RequestOptions {
	/// Only those who have signed in may ask.
	bool NeedAuth = true;
	/// The player goes on playing; no wait indicator.
	bool WithoutBlock = false;
	/// Hears the code when the server refuses; not of an exchange that failed on the way.
	OnErrorDelegate OnError = {};
	/// Runs exactly once, last, on every road: the request was answered (true), or refused, lost or never sent.
	/// Whoever locked a button for the time of a request unlocks it here.
	Callback<bool> OnEnded = {};
};

/// One request, from its queuing to its end.
struct PacketInfo {
	/// "/user/signin" for ReqUserSignIn.
	std::string Api;
	uint32_t SeqNo = 0;
	std::unique_ptr<google::protobuf::Message> Packet;
	/// None when the protocol has no answer to this request.
	const google::protobuf::Descriptor *ExpectedPacketType = nullptr;
	/// After everything that the server sent along was applied.
	OnUpdateDBDataDelegate Callback;
	/// With the answer itself.
	std::function<void(const google::protobuf::Message &)> OnResponseCallback;
	RequestOptions Options;
};

} // namespace Tavro
