#pragma once

#include "HttpConnection/IHttpConnection.h"
#include "HttpConnection/Reply.h"

#include <deque>
#include <map>
#include <typeinfo>

namespace Tavro::Protocol {
class ResUserSignIn;
}

namespace Tavro {

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations" // the library's newer way hands out no list
template <class T>
const google::protobuf::RepeatedPtrField<T> &GetList(const google::protobuf::Message &owner,
                                                     const google::protobuf::FieldDescriptor *field)
{
	return owner.GetReflection()->GetRepeatedPtrField<T>(owner, field);
}
#pragma GCC diagnostic pop

/// The game server's client: sends one request at a time and queues the rest. Every answer carries the player's changed records;
/// they go to the handlers registered for their types before the request's own callback runs.
///
///   ReqShopReset request;
///   request.SetShopUid(uid);
///   NetworkManager::Instance().SendRequest(request, {this, [this](const ResShopReset &answer) { Show(answer); }});
///
/// Everything happens on the main thread, and each call into other code is guarded on its own: an exception in one listener does
/// not affect the others.
class HttpConnectionHandler : public IHttpConnectionListener {
public:
	template <class T> using OnResponseDelegate = Callback<const T &>;

	/// Queues a request, whose outcome goes to `reply`. Returns its sequence number, or 0 when no server is set.
	template <class Request>
	uint32_t SendRequest(const Request &request, Reply<typename Request::Answer> reply, RequestOptions options = {})
	{
		PacketInfo info = Describe(request, std::move(options));
		info.Options.OnEnded = Both(std::move(info.Options.OnEnded), std::move(reply.OnEnded));
		info.OnResponseCallback = [reply = std::move(reply)](const google::protobuf::Message &answer) {
			reply(static_cast<const typename Request::Answer &>(answer));
		};
		return SendRequest(std::move(info));
	}
	/// Queues a request whose callback takes no answer: it runs once the changed records are applied.
	template <class Request>
	uint32_t SendRequest(const Request &request, OnUpdateDBDataDelegate callback = {}, RequestOptions options = {})
	{
		PacketInfo info = Describe(request, std::move(options));
		info.Callback = std::move(callback);
		return SendRequest(std::move(info));
	}
	uint32_t SendRequest(PacketInfo info);
	/// True while the request is sent and unanswered; false while it is still queued.
	bool IsUnderWay(uint32_t seqNo) const { return _sentPacketInfo && _sentPacketInfo->SeqNo == seqNo; }

	/// Registers for the records of a type, wherever an answer carries them: a lone one, or a list, which also comes
	/// when it is empty. A type has one receiver, the last that registered. It may be an answer's own type.
	///   network.RegisterPacketHandler(this, &UserManager::OnPacketDbUpdateUser);
	template <class T, class Owner, class Record> void RegisterPacketHandler(T *target, void (Owner::*operation)(const Record &))
	{
		RegisterRecordHandler<Record>({target, [target, operation](const Record &record) { (target->*operation)(record); }});
	}
	template <class Record> void RegisterRecordHandler(OnResponseDelegate<Record> handler)
	{
		using google::protobuf::FieldDescriptor, google::protobuf::Message;
		if constexpr(requires { typename Record::value_type; })
			_dbDataHandlers[{Record::value_type::descriptor(), true}] =
			    [handler = std::move(handler)](const Message &owner, const FieldDescriptor *field) {
				    handler(GetList<typename Record::value_type>(owner, field));
			    };
		else
			_dbDataHandlers[{Record::descriptor(), false}] = [handler = std::move(handler)](const Message &owner,
			                                                                                const FieldDescriptor *field) {
				handler(static_cast<const Record &>(field ? owner.GetReflection()->GetMessage(owner, field) : owner));
			};
	}
	/// Registers for the answers of a type, after their records were applied. The highest priority comes first. A target's
	/// operation of one name is registered once.
	///   network.RegisterPacketHandler(this, "OnPacketSignIn", &LoginPanel::OnPacketSignIn);
	template <class T, class Owner, class Answer>
	void RegisterPacketHandler(T *target, std::string methodName, void (Owner::*operation)(ErrorCode, const Answer &),
	                           int priority = 0)
	{
		const auto invoke = [target, operation](const google::protobuf::Message &answer) {
			(target->*operation)(ErrorCode(), static_cast<const Answer &>(answer));
		};
		AddProtocolHandler(*Answer::descriptor(), {target, &typeid(*target), std::move(methodName), priority, {target, invoke}});
	}
	/// Removes the target's answer handlers. Record handlers are dropped with their owner.
	void UnregisterPacketHandler(const Mortal *target);

	using OnErrorCallback = std::function<void(const PacketInfo &, ErrorCode)>;
	/// One handler per error code: the first registered wins.
	void RegisterErrorHandler(ErrorCode code, OnErrorCallback handler);
	/// Handles the error codes without a handler of their own.
	void RegisterDefaultErrorHandler(OnErrorCallback handler);

	/// Sets the server's address and restarts the sequence numbers at 1.
	void InitServerInfo(std::string serverUrl, IHttpConnection &connection);
	void SetAvailable(bool isAvailable) { _isAvailable = isAvailable; }
	/// Ends all pending requests as failed.
	void DropRequests();
	uint32_t GetReqSeqNo() { return ++_reqSeqNo; }
	/// "/user/signin" for "ReqUserSignIn".
	static std::string ApiFromPacketName(std::string_view name);
	/// Stores the auth token, until the next sign-in. It is never logged.
	void StoreToken(std::string token);
	void StoreToken(const Protocol::ResUserSignIn *answer);

	void OnError(uint32_t seqNo, ErrorCode code) override;
	void OnHttpResponse(uint32_t seqNo, std::string_view bytes) override;

protected:
	/// Called when a blocking request is queued.
	virtual void OnStartConnection() {}
	/// Called when the last blocking request has ended; may be called twice.
	virtual void OnEndConnection() {}
	virtual void Init() { DropRequests(); }

private:
	using RecordHandler =
	    std::function<void(const google::protobuf::Message &owner, const google::protobuf::FieldDescriptor *field)>;
	struct ProtocolHandler {
		const Mortal *Target;
		const std::type_info *TargetType;
		std::string MethodName;
		int Priority;
		OnResponseDelegate<google::protobuf::Message> Invoke;

		/// The handler's description, for the log.
		std::string Describe(const google::protobuf::Descriptor &answerType) const;
	};
	/// The highest priority first.
	using ProtocolHandlerSet = std::vector<ProtocolHandler>;

	static PacketInfo Describe(const google::protobuf::Message &request, RequestOptions options);
	void AddProtocolHandler(const google::protobuf::Descriptor &answerType, ProtocolHandler handler);
	static Callback<bool> Both(Callback<bool> first, Callback<bool> second);
	void Work();
	bool IsPlayerWaitingInQueue() const;
	void EndWait(const PacketInfo &ended);
	void SetupAuthHeader(PacketInfo &info);
	void ProcessResponse(const Protocol::Response &response, const PacketInfo &info);
	void HandleRecords(const google::protobuf::Message &answer);
	void DropWaiting(const std::function<bool(const PacketInfo &)> &isUnwanted);

	/// By the type of the record, and whether it is a list of them.
	std::map<std::pair<const google::protobuf::Descriptor *, bool>, RecordHandler> _dbDataHandlers;
	std::map<const google::protobuf::Descriptor *, ProtocolHandlerSet> _protocolPacketHandlers;
	std::map<int, OnErrorCallback> _errorHandlers;
	OnErrorCallback _defaultErrorHandler;
	std::deque<PacketInfo> _waitingQueue;
	std::shared_ptr<PacketInfo> _sentPacketInfo;
	std::string _authToken, _serverUrl;
	IHttpConnection *_connection = nullptr;
	bool _isAvailable = false;
	uint32_t _reqSeqNo = 0;
};

} // namespace Tavro
