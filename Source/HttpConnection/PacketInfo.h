#pragma once

#include "Utils/Callback.h"

#include <google/protobuf/message.h>

// Forward declarations only: the protocol's header takes seconds to compile.
namespace Tavro::Protocol {
enum ResponseInfo_ErrorCode : int;
class Response;
class ResMultiItems;
} // namespace Tavro::Protocol

namespace Tavro {

/// The game server's result code. Codes without a name may occur too.
using ErrorCode = Protocol::ResponseInfo_ErrorCode;
/// "ER_SERVER_ERROR"; the bare number for a code without a name.
std::string NameOf(ErrorCode code);

using OnUpdateDBDataDelegate = Callback<>;
using OnErrorDelegate = Callback<ErrorCode>;

/// The options of a request; most requests use the defaults.
struct RequestOptions {
	/// The request needs a signed-in user.
	bool NeedAuth = true;
	/// Non-blocking: no wait indicator, and input stays enabled.
	bool WithoutBlock = false;
	/// For a request that the player didn't make: when the server refuses it, the game shows no message.
	bool WithoutMessage = false;
	/// Called with the code when the server refuses; not on a transport failure.
	OnErrorDelegate OnError = {};
	/// Runs exactly once, last, in every case: true when the request was answered; false when it was refused, lost or never sent.
	/// Unlock here whatever was locked for the request.
	Callback<bool> OnEnded = {};
};

/// One request, from its queuing to its end.
struct PacketInfo {
	/// "/user/signin" for ReqUserSignIn.
	std::string Api;
	uint32_t SeqNo = 0;
	std::unique_ptr<google::protobuf::Message> Packet;
	/// Null when the protocol has no answer type for this request.
	const google::protobuf::Descriptor *ExpectedPacketType = nullptr;
	/// Called after the answer's records are applied.
	OnUpdateDBDataDelegate Callback;
	/// Called with the answer message.
	std::function<void(const google::protobuf::Message &)> OnResponseCallback;
	RequestOptions Options;
};

} // namespace Tavro
