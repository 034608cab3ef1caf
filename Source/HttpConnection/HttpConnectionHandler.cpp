/*
 * Sends requests to the game server one at a time and hands the answers out to registered
 * listeners. A request waits in a queue until no other is under way, gets its header when it is
 * sent, and stays in _sentPacketInfo until an answer or error with its sequence number comes. An
 * answer is an envelope of responses: for each, the records go out first, then the handlers of its
 * type run, then the request's own response callback. Errors go to the handler of their code or
 * the default one, and some also drop waiting requests.
 */
#include "HttpConnection/HttpConnectionHandler.h"

#include "HttpConnection/MessageTexts.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroSecurity.h"
#include "Utils/TavroTime.h"

#include <cxxabi.h>

namespace Tavro {

using google::protobuf::Descriptor, google::protobuf::FieldDescriptor, google::protobuf::Message;
using Protocol::ResponseInfo;

namespace {

/// Catches a listener's exception, so that the other listeners still run.
void Guard(const auto &call, std::string_view before = "[OnHttpResponse] ")
{
	try {
		call();
	}
	catch(const std::exception &error) {
		TavroLog::LogError("{0}{1}", before, error.what());
	}
}

bool BlocksPlayer(const PacketInfo &info)
{
	return !info.Options.WithoutBlock;
}

} // namespace

std::string NameOf(ErrorCode code)
{
	const std::string &name = ResponseInfo::ErrorCode_Name(code);
	return name.empty() ? std::to_string(int(code)) : name;
}

// Splits after the first word only, at a capital next to a small letter, so that a run of capitals
// stays together: "ReqUserSignIn" gives "/user/signin" and "ReqPVPStart" gives "/pvp/start". A
// single word gets a slash at its end: "ReqPing" gives "/ping/".
std::string HttpConnectionHandler::ApiFromPacketName(std::string_view name)
{
	name.remove_prefix(std::min<size_t>(3, name.size()));
	const auto isUpper = [&](size_t i) { return i < name.size() && 'A' <= name[i] && name[i] <= 'Z'; };
	const auto isLower = [&](size_t i) { return i < name.size() && 'a' <= name[i] && name[i] <= 'z'; };
	std::string api = "/";
	bool isFirstWord = true;
	for(size_t i = 0; i < name.size(); ++i) {
		if(isFirstWord && i && isUpper(i) && (isLower(i + 1) || isLower(i - 1))) {
			api += '/';
			isFirstWord = false;
		}
		api += isUpper(i) ? char(name[i] + 'a' - 'A') : name[i];
	}
	return isFirstWord ? api + '/' : api;
}

PacketInfo HttpConnectionHandler::Describe(const Message &request, RequestOptions options)
{
	PacketInfo info;
	const std::string &name = request.GetDescriptor()->name();
	info.Api = ApiFromPacketName(name);
	// A copy, so that the caller's message may change or go while this one waits, and the header
	// can be written into it.
	info.Packet.reset(request.New());
	info.Packet->CopyFrom(request);
	// "ReqShopReset" expects "ResShopReset", declared in the same .proto file. Without such a type
	// this is null, and OnHttpResponse treats the answer as a server error. The request's name
	// must have its three-letter prefix.
	info.ExpectedPacketType = request.GetDescriptor()->file()->FindMessageTypeByName("Res" + name.substr(3));
	info.Options = std::move(options);
	return info;
}

Callback<bool> HttpConnectionHandler::Both(Callback<bool> first, Callback<bool> second)
{
	if(!first || !second)
		return first ? first : second;
	// The returned callback owns the pair, since the lambda holds just a pointer to it.
	const auto both = std::make_shared<std::pair<Callback<bool>, Callback<bool>>>(std::move(first), std::move(second));
	const auto call = [calls = both.get()](bool isAnswered) {
		calls->first(isAnswered);
		calls->second(isAnswered);
	};
	return {both, call};
}

uint32_t HttpConnectionHandler::SendRequest(PacketInfo info)
{
	if(!_isAvailable) {
		WritePlatformLog(LogChannel::Info, "ServerConnection lost, please reconnect and retry.");
		Guard([&] { info.Options.OnEnded(false); });
		return 0;
	}
	const uint32_t seqNo = info.SeqNo = GetReqSeqNo();
	// Block input now, even behind a non-blocking request: a second tap would send this one again.
	if(BlocksPlayer(info))
		Guard([&] { OnStartConnection(); });
	_waitingQueue.push_back(std::move(info));
	Work();
	return seqNo;
}

bool HttpConnectionHandler::IsPlayerWaitingInQueue() const
{
	return std::ranges::any_of(_waitingQueue, BlocksPlayer);
}

void HttpConnectionHandler::EndWait(const PacketInfo &ended)
{
	// The ended request must be out of the queue already, or it would count as still waiting.
	if(BlocksPlayer(ended) && !IsPlayerWaitingInQueue())
		Guard([&] { OnEndConnection(); });
}

void HttpConnectionHandler::Work()
{
	if(_waitingQueue.empty() || _sentPacketInfo)
		return;
	// Set before Post, so that an answer or error reported from within Post would find its
	// request.
	const auto info = _sentPacketInfo = std::make_shared<PacketInfo>(std::move(_waitingQueue.front()));
	_waitingQueue.pop_front();
	SetupAuthHeader(*info);
	_connection->Post(info->SeqNo, _serverUrl + info->Api, info->Packet->SerializeAsString(), *this);
}

// Runs when the request is sent, not when it is queued, so a request that waited behind a sign-in
// carries the new token. A missing token is logged, and the request goes out all the same.
void HttpConnectionHandler::SetupAuthHeader(PacketInfo &info)
{
	if(info.Options.NeedAuth && _authToken.empty())
		TavroLog::LogError("There is no auth token.");
	Protocol::RequestInfo header;
	if(info.Options.NeedAuth)
		header.SetToken(_authToken);
	header.SetProtocolVersion(1);
	header.SetTransactionId(TavroSecurity::SecureRandomString());
	header.SetReqTimestamp(TavroTime::UtcNowULong());
	header.SetReqSequence(info.SeqNo);
	WritePlatformLog(LogChannel::Info, "TransactionId : " + header.TransactionId());
	Message &packet = *info.Packet;
	// Found by name, as the request types share no base that has it. A type without the field is
	// sent without a header.
	const FieldDescriptor *field = packet.GetDescriptor()->FindFieldByName("reqInfo");
	if(!field)
		return TavroLog::LogError("Cannot file _reqInfo property in {0}", packet.GetDescriptor()->name());
	packet.GetReflection()->MutableMessage(&packet, field)->CopyFrom(header);
}

void HttpConnectionHandler::OnHttpResponse(uint32_t seqNo, std::string_view bytes)
{
	if(!_sentPacketInfo || _sentPacketInfo->SeqNo != seqNo)
		return TavroLog::LogError("[OnHttpResponse] Unknown request");
	const auto info = _sentPacketInfo;
	EndWait(*info);
	Protocol::ResMultiItems envelope;
	if(!info->ExpectedPacketType) {
		TavroLog::LogError("[OnHttpResponse] Cannot specify response type");
		// OnError looks the request up in _sentPacketInfo, so that must still be set here.
		return OnError(seqNo, ResponseInfo::ER_SERVER_ERROR);
	}
	if(!ParseMendingTexts(envelope, bytes) || !envelope.HasResInfo()) {
		TavroLog::LogError("[OnHttpResponse] no envelope in {0} bytes", bytes.size());
		return OnError(seqNo, ResponseInfo::ER_SERVER_ERROR);
	}
	// A time outside the calendar throws: the clock then stays as it was, and the answer counts all the same.
	Guard([&] { TavroTime::TuneUpTimestamp(envelope.ResInfo().ResTimestamp()); });
	if(const ErrorCode code = envelope.ResInfo().errorcode(); code != ResponseInfo::ER_OK) {
		// The request's own error callback runs after the code's handler, and only when the server itself refused.
		const auto onEnded = std::exchange(info->Options.OnEnded, {});
		// OnError finishes with OnEnded, which was taken out above so that it runs after the
		// request's own error callback.
		OnError(seqNo, code);
		Guard([&] { info->Options.OnError(code); });
		return Guard([&] { onEnded(false); });
	}
	// Cleared first, so that requests made by the listeners are sent at once.
	_sentPacketInfo = nullptr;
	for(const auto &response : envelope.Responses())
		ProcessResponse(response, *info);
	// Comes before the request's own callbacks, so that requests already waiting go ahead of those
	// made there.
	Work();
	Guard([&] { info->Callback(); });
	Guard([&] { info->Options.OnEnded(true); });
}

void HttpConnectionHandler::ProcessResponse(const Protocol::Response &response, const PacketInfo &info)
{
	// Declaration order, which is not the order of the numbers: a character is only taken over after its account.
	const Descriptor &fields = *response.GetDescriptor();
	for(int i = 0; i < fields.field_count(); ++i) {
		if(!response.GetReflection()->HasField(response, fields.field(i)))
			continue;
		// GetMessage needs a single message field, so the fields of Response must be of that kind.
		const Message &answer = response.GetReflection()->GetMessage(response, fields.field(i));
		const Descriptor *type = answer.GetDescriptor();
		// Store the token first, so that requests made by the listeners carry it.
		if(type == Protocol::ResUserSignIn::descriptor())
			StoreToken(&response.UserSignIn());
		else if(type == Protocol::ResUserQornSignIn::descriptor())
			StoreToken(static_cast<const Protocol::ResUserQornSignIn &>(answer).Token());
		// Records come before handlers, so that a handler finds the player's data up to date.
		HandleRecords(answer);
		// The loop walks a copy of the list, as a handler may register or remove handlers while it
		// runs.
		if(const auto handlers = _protocolPacketHandlers.find(type); handlers != _protocolPacketHandlers.end())
			for(const auto &handler : std::vector(handlers->second))
				Guard([&] { handler.Invoke(answer); });
		if(type == info.ExpectedPacketType && info.OnResponseCallback)
			Guard([&] { info.OnResponseCallback(answer); });
	}
}

void HttpConnectionHandler::HandleRecords(const Message &answer)
{
	// A lone T is looked up as {T, false} and a list of T as {T, true}. For the answer itself the
	// field is null. Only the answer's direct fields are searched, not messages nested deeper.
	const auto handle = [&](const Descriptor *type, const FieldDescriptor *field) {
		const auto found = _dbDataHandlers.find({type, field && field->is_repeated()});
		// The lambda keeps its own copy of the handler, which stays valid if the call registers
		// another for this type.
		if(found != _dbDataHandlers.end())
			Guard([&, handler = found->second] { handler(answer, field); },
			      "Fail to process " + (field ? field->name() : type->name()) + "\n");
	};
	const Descriptor &fields = *answer.GetDescriptor();
	handle(&fields, nullptr);
	for(int i = 0; i < fields.field_count(); ++i) {
		const FieldDescriptor *field = fields.field(i);
		// A list is always there, even when it is empty.
		if(field->message_type() && (field->is_repeated() || answer.GetReflection()->HasField(answer, field)))
			handle(field->message_type(), field);
	}
}

void HttpConnectionHandler::OnError(uint32_t seqNo, ErrorCode code)
{
	if(!_sentPacketInfo || _sentPacketInfo->SeqNo != seqNo)
		return TavroLog::LogError("[OnError] Unknown request. seqNo:{0}, resCode:{1}", seqNo, NameOf(code));
	// Taken out first: a request made by a handler below can then be sent at once, and a second
	// error for this one is refused.
	const auto info = std::exchange(_sentPacketInfo, nullptr);
	EndWait(*info);
	if(code == ResponseInfo::ER_OK) {
		WritePlatformLog(LogChannel::Warning, "invalid error handler in OnError()");
		Work();
		return Guard([&] { info->Options.OnEnded(false); });
	}
	// The sign-in is invalid: every queued request would fail and show the error again.
	if(code == ResponseInfo::ER_NO_AUTH || code == ResponseInfo::ER_AUTH_NOT_MATCH)
		DropWaiting([](const PacketInfo &waiting) { return waiting.Options.NeedAuth; });
	// The server is unreachable: report it once, not for each queued request.
	else if(code == ResponseInfo::ER_NETWORK_ERROR || code == ResponseInfo::ER_SERVER_ERROR)
		DropWaiting(BlocksPlayer);
	if(info->ExpectedPacketType) {
		const auto found = _errorHandlers.find(code);
		// Copied, so that the handler may itself register handlers. Without one for the code the
		// default is used, which may be empty.
		const OnErrorCallback handler = found == _errorHandlers.end() ? _defaultErrorHandler : found->second;
		if(handler)
			Guard([&] { handler(*info, code); }, "[OnError] ");
	}
	// After an error the queue pauses until the next request, unless a blocking request is queued.
	if(IsPlayerWaitingInQueue())
		Work();
	// Already taken out when the server refused the request, as OnHttpResponse then calls it
	// itself.
	Guard([&] { info->Options.OnEnded(false); });
}

void HttpConnectionHandler::DropWaiting(const std::function<bool(const PacketInfo &)> &isUnwanted)
{
	// Done in three passes: EndWait needs a queue that is free of all dropped requests, and
	// OnEnded may run code that queues new ones. If A and C are unwanted, the queue A, B, C
	// becomes B, and A ends before C.
	std::deque<PacketInfo> dropped;
	for(auto &info : std::exchange(_waitingQueue, {}))
		(isUnwanted(info) ? dropped : _waitingQueue).push_back(std::move(info));
	for(const auto &info : dropped)
		EndWait(info);
	for(const auto &info : dropped)
		Guard([&] { info.Options.OnEnded(false); });
}

void HttpConnectionHandler::DropRequests()
{
	// The connection is not told, so an answer may still come and then meets the sequence number
	// check in OnHttpResponse.
	DropWaiting([](const PacketInfo &) { return true; });
	if(const auto info = std::exchange(_sentPacketInfo, nullptr)) {
		EndWait(*info);
		Guard([&] { info->Options.OnEnded(false); });
	}
}

void HttpConnectionHandler::InitServerInfo(std::string serverUrl, IHttpConnection &connection)
{
	_serverUrl = std::move(serverUrl);
	// Not owned, so the connection must outlive its use here. It is null until this call, which
	// must therefore come before the first request. Waiting requests and the token are kept.
	_connection = &connection;
	_reqSeqNo = 0;
	_isAvailable = true;
}

void HttpConnectionHandler::StoreToken(std::string token)
{
	if(!_authToken.empty())
		WritePlatformLog(LogChannel::Warning, "Update auth token (prev) : ");
	_authToken = std::move(token);
	WritePlatformLog(LogChannel::Info, "Store new auth token : ");
}

void HttpConnectionHandler::StoreToken(const Protocol::ResUserSignIn *answer)
{
	if(!answer)
		return TavroLog::LogError("signin response data is null");
	StoreToken(answer->Token());
}

std::string HttpConnectionHandler::ProtocolHandler::Describe(const Descriptor &answerType) const
{
	// __cxa_demangle allocates with malloc, hence free. On failure it gives null, and the raw type
	// name is used.
	const std::unique_ptr<char, void (*)(void *)> typeName(abi::__cxa_demangle(TargetType->name(), nullptr, nullptr, nullptr),
	                                                       free);
	return MethodName + " for type " + answerType.name() + " from " + (typeName ? typeName.get() : TargetType->name());
}

void HttpConnectionHandler::AddProtocolHandler(const Descriptor &answerType, ProtocolHandler handler)
{
	WritePlatformLog(LogChannel::Info, "Add packet handler " + handler.Describe(answerType));
	ProtocolHandlerSet &handlers = _protocolPacketHandlers[&answerType];
	// A new object may lie at the address of one that is gone.
	const auto isSame = [&](const ProtocolHandler &one) {
		return one.Target == handler.Target && one.MethodName == handler.MethodName && !one.Invoke.IsDropped();
	};
	if(std::ranges::any_of(handlers, isSame))
		return;
	// The place is before the first handler of lower priority, so equals keep their order of
	// registration: 3 added to 5, 0, 0 gives 5, 3, 0, 0.
	const auto place =
	    std::ranges::find_if(handlers, [&](const ProtocolHandler &one) { return one.Priority < handler.Priority; });
	handlers.insert(place, std::move(handler));
}

void HttpConnectionHandler::UnregisterPacketHandler(const Mortal *target)
{
	// Only the address is compared, and the log text uses the type stored at registration, so the
	// target is not accessed and may be in its destructor.
	const auto isOfTarget = [target](const ProtocolHandler &one) { return one.Target == target; };
	for(auto &[type, handlers] : _protocolPacketHandlers) {
		for(const ProtocolHandler &handler : handlers)
			if(isOfTarget(handler))
				WritePlatformLog(LogChannel::Info, "Remove packet handler " + handler.Describe(*type));
		std::erase_if(handlers, isOfTarget);
	}
}

void HttpConnectionHandler::RegisterErrorHandler(ErrorCode code, OnErrorCallback handler)
{
	if(!_errorHandlers.emplace(code, std::move(handler)).second)
		TavroLog::LogError("duplicated error callback with errorcode {0}", NameOf(code));
}

void HttpConnectionHandler::RegisterDefaultErrorHandler(OnErrorCallback handler)
{
	// Unlike the handlers by code, a second default handler replaces the first.
	if(_defaultErrorHandler)
		TavroLog::LogError("duplicated error default callback");
	_defaultErrorHandler = std::move(handler);
}

} // namespace Tavro
