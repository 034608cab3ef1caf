/*
 * Sends requests to the combat server and turns the frames it sends into callbacks. Connect gives
 * the socket handlers for the network thread; they split the bytes into frames and queue a task
 * for each frame that has a handler. On the main thread ProcessPacket picks the handler by id,
 * which reads the fields by the argument types of its callback and then calls it. Queued tasks
 * hold the connection weakly, and Disconnect sets a flag that makes waiting frames do nothing.
 * Connect has to come before the sends, which are dropped while there is no socket.
 */
#include "SocketConnection/TavroClientConnection.h"

#include "Engine/Net/Network.h"
#include "SocketConnection/BinaryPacketTranslator.h"
#include "SocketConnection/MainThreadDispatcher.h"
#include "Utils/TavroLog.h"

namespace Tavro {

namespace {

using Connection = TavroClientConnection;

/// The fields of a packet are the arguments of its callback, in their order.
template <class... A> auto ReadArguments(PacketReader &in, const Callback<A...> &)
{
	// Reference arguments become values that the tuple owns: for OnPing it holds an int32_t and a
	// std::string.
	std::tuple<std::decay_t<A>...> values;
	// The comma fold reads from left to right, so a callback's argument order is the packet's
	// field order. Changing a callback's signature changes what is read.
	std::apply([&](auto &...value) { (FieldReader{in}(value), ...); }, values);
	return values;
}

template <auto callback> void Deliver(Connection &to, PacketReader &in)
{
	// All fields are read before the call, so a packet that throws midway never reaches the
	// callback.
	std::apply(to.*callback, ReadArguments(in, to.*callback));
}

template <class T, auto callback> void DeliverRecord(Connection &to, PacketReader &in)
{
	// Made before reading, so the pointer is never null, and shared, so the callback may keep the
	// record.
	const auto record = std::make_shared<T>();
	DeSerialize(*record, in);
	(to.*callback)(record);
}

void DeliverAutoHunting(Connection &to, PacketReader &in)
{
	const auto [room, character, challenges, buffEnd] = ReadArguments(in, to.OnAutoHuntingStart);
	// An answer without a room or a character is dropped silently.
	if(!room.empty() && !character.empty())
		to.OnAutoHuntingStart(room, character, challenges, buffEnd);
}

/// A caller waits for the answer to a join, so an unreadable one is reported as a refusal.
template <class... A> void TellJoin(PacketReader &in, const Callback<TavroErrorCode, A...> &callback, bool isRefusalShort)
{
	std::tuple<TavroErrorCode, std::decay_t<A>...> values;
	FieldReader read{in};
	const auto readAll = [&](auto &code, auto &room, auto &character, auto &...rest) {
		read(code);
		read(room);
		read(character);
		// With a short refusal the remaining values keep their defaults, so the pointers among
		// them are null. The other joins read all their fields whatever the code is.
		if(code == TavroErrorCode::Success || !isRefusalShort)
			(read(rest), ...);
	};
	try {
		std::apply(readAll, values);
	}
	catch(const PacketError &error) {
		TavroLog::LogError("The answer to a join: {0}", error.what());
		// Drops what was read before the error. This also sets the code to 0, which is Success, so
		// the failure code must be set afterwards.
		values = {};
		std::get<0>(values) = TavroErrorCode::DungeonLoadFailed;
	}
	// Called outside the try block, so an exception from the callback itself is not taken for an
	// unreadable answer.
	std::apply(callback, values);
}

/// `isRefusalShort`: a refusal ends after the character's id.
template <auto callback, bool isRefusalShort = false> void DeliverJoin(Connection &to, PacketReader &in)
{
	TellJoin(in, to.*callback, isRefusalShort);
}

} // namespace

TavroClientConnection::HandlerDeleage TavroClientConnection::GetRecvPacketHandler(int32_t packetId)
{
	// Uses no state of a connection, which lets the network thread call it too. A new packet id
	// needs a case here, or its frames are ignored.
	switch(TavroPacketId(packetId)) {
	case TavroPacketId::Ping:
		return Deliver<&Connection::OnPing>;
	case TavroPacketId::CheckConnection:
		return Deliver<&Connection::OnCheckConnection>;
	case TavroPacketId::JoinAdventure:
		return DeliverJoin<&Connection::OnJoinAdventure, true>;
	case TavroPacketId::JoinInstance:
		return DeliverJoin<&Connection::OnJoinInstance>;
	case TavroPacketId::JoinWorldBoss:
		return DeliverJoin<&Connection::OnJoinWorldBoss>;
	case TavroPacketId::JoinRift:
		return DeliverJoin<&Connection::OnJoinRift>;
	case TavroPacketId::JoinArena:
		return DeliverJoin<&Connection::OnJoinArena>;
	case TavroPacketId::UpdatePartyMember:
		return Deliver<&Connection::OnUpdatePartyMember>;
	case TavroPacketId::UpdatePartyMemberStatus:
		return Deliver<&Connection::OnUpdatePartyMemberStatus>;
	case TavroPacketId::UpdatePartyLog:
		return Deliver<&Connection::OnUpdatePartyLog>;
	case TavroPacketId::UpdatePartyUnit:
		return Deliver<&Connection::OnUpdatePartyUnit>;
	case TavroPacketId::RecvChattingMessage:
		return Deliver<&Connection::OnRecvChattingMessage>;
	case TavroPacketId::ChangeChattingChannel:
		return Deliver<&Connection::OnChangeChattingChannel>;
	case TavroPacketId::ChattingChannelList:
		return Deliver<&Connection::OnChattingChannelList>;
	case TavroPacketId::AutoHuntingStart:
		return DeliverAutoHunting;
	case TavroPacketId::AdventureCombatLog:
		return Deliver<&Connection::OnAdventureCombatLog>;
	case TavroPacketId::InstanceCombatLog:
		return Deliver<&Connection::OnInstanceCombatLog>;
	case TavroPacketId::WorldBossCombatLog:
		return Deliver<&Connection::OnWorldBossCombatLog>;
	case TavroPacketId::RiftCombatLog:
		return Deliver<&Connection::OnRiftCombatLog>;
	case TavroPacketId::ArenaCombatLog:
		return Deliver<&Connection::OnArenaCombatLog>;
	case TavroPacketId::UpdateDungeonInfo:
		return DeliverRecord<SharedDungeon, &Connection::OnUpdateDungeonInfo>;
	case TavroPacketId::UpdateRiftInfo:
		return DeliverRecord<SharedRift, &Connection::OnUpdateRiftInfo>;
	// The client only sends these two; a frame with such an id gets no handler.
	case TavroPacketId::SendChattingMessage:
	case TavroPacketId::JoinInstance2:
		break;
	}
	return nullptr;
}

void TavroClientConnection::ProcessPacket(int32_t packetId, PacketReader &in)
{
	if(const HandlerDeleage handler = GetRecvPacketHandler(packetId))
		handler(*this, in);
}

std::shared_ptr<TavroClientConnection> TavroClientConnection::Make()
{
	// Create the dispatcher now, or the network thread might be the first to use it.
	MainThreadDispatcher::Instance();
	// The constructor is private, so std::make_shared can't reach it. Connect needs the shared
	// owner for weak_from_this.
	return std::shared_ptr<TavroClientConnection>(new TavroClientConnection);
}

void TavroClientConnection::Connect(const std::string &host, int port, Callback<bool> onConnected)
{
	_onConnected = std::move(onConnected);
	// The network thread only splits frames and queues calls; the connection is looked up on the main thread.
	const auto later = [weak = weak_from_this()](auto call) {
		MainThreadDispatcher::Instance().Push([weak, call = std::move(call)]() mutable {
			if(const auto self = weak.lock())
				call(*self);
		});
	};
	// Frames without a handler are dropped here already and cost the main thread nothing.
	const auto queueFrame = [=](int32_t id, PacketReader reader) {
		if(!GetRecvPacketHandler(id))
			return;
		later([id, reader = std::move(reader)](TavroClientConnection &self) mutable {
			// Tested when the task runs, not when it is queued, so a Disconnect in between still
			// drops the frame.
			if(!self._isLeft)
				self.ProcessPacket(id, reader);
		});
	};
	// The network thread's own state.
	struct Line {
		BinaryPacketTranslator Translator;
		// Weak, because the socket owns the handlers and these own the Line: a shared pointer
		// would be a cycle that keeps the socket alive.
		std::weak_ptr<TcpSocket> Socket;
		/// Bytes received since the main thread last caught up.
		size_t Ahead = 0;
	};
	const auto line = std::make_shared<Line>();
	TcpHandlers handlers;
	handlers.Connected = [=](const std::string &error) {
		if(!error.empty())
			TavroLog::LogError("No connection to the combat server: {0}", error);
		// The callback gets the state at the moment the task runs, so a connection that was lost
		// meanwhile is reported as false.
		later([](TavroClientConnection &self) {
			if(!self._isLeft)
				self._onConnected(self.IsConnected());
		});
	};
	handlers.Received = [=, hasHeard = _hasHeard](std::string_view bytes) {
		*hasHeard = true;
		const auto socket = line->Socket.lock();
		if(!socket)
			return;
		// Only the splitting into frames is covered here. The fields are read later, in
		// ProcessPacket on the main thread.
		try {
			line->Translator.OnReceive(bytes, queueFrame);
		}
		catch(const PacketError &error) {
			TavroLog::LogError("The combat server makes no sense: {0}", error.what());
			return socket->Close();
		}
		// A server that sends faster than the frames are handled has to wait: this task comes behind all of them.
		line->Ahead += bytes.size();
		// MaxAhead is 65536: after 40000 bytes reading goes on, and another 30000 make 70000 and
		// pause it.
		if(line->Ahead < MaxAhead)
			return;
		line->Ahead = 0;
		// The pause comes before the task is queued; otherwise the main thread could call Receive
		// first and the socket would stay paused.
		socket->Pause();
		later([weak = line->Socket](TavroClientConnection &) {
			if(const auto socket = weak.lock())
				socket->Receive();
		});
	};
	// Unlike the frames, this task doesn't test _isLeft, so the event also follows a Disconnect of
	// our own.
	handlers.Closed = [=] { later([](TavroClientConnection &self) { self.OnEventClose(); }); };
	_socket = Network::Get().MakeSocket(std::move(handlers));
	// Set before Connect, since the Received handler ignores bytes while it finds no socket here.
	line->Socket = _socket;
	_socket->Connect(host, port);
}

void TavroClientConnection::Disconnect()
{
	// Set even without a socket, and before closing, so IsConnected is false at once.
	_isLeft = true;
	if(_socket)
		_socket->Close();
}

bool TavroClientConnection::IsConnected() const
{
	// The machine's sockets close a moment later, on their own thread.
	return !_isLeft && _socket && _socket->IsConnected();
}

template <class... A> void TavroClientConnection::Send(TavroPacketId id, const A &...fields)
{
	if(!_socket)
		return;
	// The fields go into the packet in the order of the arguments, so the calls below must keep
	// theirs.
	_socket->Send(MakePacket(id, fields...));
	_socket->Receive();
}

void TavroClientConnection::CS_PING(int32_t requestId, const std::string &message)
{
	Send(TavroPacketId::Ping, requestId, message);
}

void TavroClientConnection::CS_CHECK_CONNECTION(int64_t requestId, const std::string &token)
{
	Send(TavroPacketId::CheckConnection, requestId, token);
}

void TavroClientConnection::CS_JOIN_ADVENTURE(const std::string &roomId, const std::string &characterId, int32_t channel,
                                              bool joinExistRoom)
{
	Send(TavroPacketId::JoinAdventure, roomId, characterId, channel, joinExistRoom);
}

void TavroClientConnection::CS_JOIN_INSTANCE(const std::string &roomId, const std::string &characterId,
                                             const std::string &dungeonInfoJson)
{
	Send(TavroPacketId::JoinInstance, roomId, characterId, dungeonInfoJson);
}

void TavroClientConnection::CS_JOIN_INSTANCE2(const std::string &roomId, const std::string &characterId,
                                              const std::string &dungeonId, uint64_t dungeonUid, uint64_t stageUid,
                                              int32_t dungeonType, int32_t grade, int32_t level, uint64_t affix1, uint64_t affix2,
                                              uint64_t affix3, uint64_t affix4)
{
	// Passes the dungeon as separate fields, where CS_JOIN_INSTANCE passes one JSON text.
	Send(TavroPacketId::JoinInstance2, roomId, characterId, dungeonId, dungeonUid, stageUid, dungeonType, grade, level, affix1,
	     affix2, affix3, affix4);
}

void TavroClientConnection::CS_JOIN_WORLD_BOSS(const std::string &roomId, const std::string &characterId,
                                               const std::string &dungeonKey)
{
	Send(TavroPacketId::JoinWorldBoss, roomId, characterId, dungeonKey);
}

void TavroClientConnection::CS_JOIN_RIFT(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey)
{
	Send(TavroPacketId::JoinRift, roomId, characterId, dungeonKey);
}

void TavroClientConnection::CS_JOIN_ARENA(const std::string &roomId, const std::string &characterId,
                                          const std::string &dungeonKey, const std::string &targetId)
{
	Send(TavroPacketId::JoinArena, roomId, characterId, dungeonKey, targetId);
}

void TavroClientConnection::CS_SEND_CHATTING_MESSAGE(ChattingType type, const std::string &message)
{
	// Messages to show come in under another id, RecvChattingMessage.
	Send(TavroPacketId::SendChattingMessage, type, message);
}

void TavroClientConnection::CS_CHANGE_CHATTING_CHANNEL(int32_t channel)
{
	Send(TavroPacketId::ChangeChattingChannel, channel);
}

void TavroClientConnection::CS_CHATTING_CHANNEL_LIST()
{
	Send(TavroPacketId::ChattingChannelList);
}

void TavroClientConnection::CS_UPDATE_PARTY_MEMEBER_STATUS(const PartyMemberStatus &status)
{
	// Carries the status alone, while the incoming packet of the same id starts with the room id.
	Send(TavroPacketId::UpdatePartyMemberStatus, status);
}

} // namespace Tavro
