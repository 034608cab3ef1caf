#include "SocketConnection/TavroClientConnection.h"

#include "Engine/Net/Network.h"
#include "SocketConnection/BinaryPacketTranslator.h"
#include "SocketConnection/MainThreadDispatcher.h"
#include "Utils/TavroLog.h"

namespace Tavro {

namespace {

/// Reads what a callback wants to know, in its order, and calls it.
template <class... A> void Deliver(PacketReader &in, const Callback<A...> &callback, const auto &isMeant)
{
	std::tuple<std::decay_t<A>...> values;
	std::apply([&](auto &...value) { (FieldReader{in}(value), ...); }, values);
	if(std::apply(isMeant, values))
		std::apply(callback, values);
}
template <class... A> void Deliver(PacketReader &in, const Callback<A...> &callback)
{
	Deliver(in, callback, [](auto &...) { return true; });
}

/// Somebody waits for the answer to a join, so one that can't be read is told as a refusal.
template <class... A>
void DeliverJoin(PacketReader &in, const Callback<TavroErrorCode, A...> &callback, bool isRefusalShort = false)
{
	std::tuple<TavroErrorCode, std::decay_t<A>...> values;
	auto &code = std::get<0>(values);
	try {
		std::apply(
		    [&](auto &code, auto &room, auto &character, auto &...rest) {
			    FieldReader{in}(code), FieldReader{in}(room), FieldReader{in}(character);
			    if(code == TavroErrorCode::Success || !isRefusalShort)
				    (FieldReader{in}(rest), ...);
		    },
		    values);
	}
	catch(const PacketError &error) {
		TavroLog::LogError("The answer to a join: {0}", error.what());
		values = {};
		code = TavroErrorCode::DungeonLoadFailed;
	}
	std::apply(callback, values);
}

} // namespace

void TavroClientConnection::Handle(int32_t packetId, PacketReader &in)
{
	switch(TavroPacketId(packetId)) {
	case TavroPacketId::Ping:
		return Deliver(in, OnPing);
	case TavroPacketId::CheckConnection:
		return Deliver(in, OnCheckConnection);
	case TavroPacketId::JoinAdventure:
		return DeliverJoin(in, OnJoinAdventure, true);
	case TavroPacketId::JoinInstance:
		return DeliverJoin(in, OnJoinInstance);
	case TavroPacketId::JoinWorldBoss:
		return DeliverJoin(in, OnJoinWorldBoss);
	case TavroPacketId::JoinRift:
		return DeliverJoin(in, OnJoinRift);
	case TavroPacketId::JoinArena:
		return DeliverJoin(in, OnJoinArena);
	case TavroPacketId::UpdatePartyMember:
		return Deliver(in, OnUpdatePartyMember);
	case TavroPacketId::UpdatePartyMemberStatus:
		return Deliver(in, OnUpdatePartyMemberStatus);
	case TavroPacketId::UpdatePartyLog:
		return Deliver(in, OnUpdatePartyLog);
	case TavroPacketId::UpdatePartyUnit:
		return Deliver(in, OnUpdatePartyUnit);
	case TavroPacketId::RecvChattingMessage:
		return Deliver(in, OnRecvChattingMessage);
	case TavroPacketId::ChangeChattingChannel:
		return Deliver(in, OnChangeChattingChannel);
	case TavroPacketId::ChattingChannelList:
		return Deliver(in, OnChattingChannelList);
	case TavroPacketId::AutoHuntingStart:
		return Deliver(in, OnAutoHuntingStart,
		               [](Text room, Text character, auto...) { return !room.empty() && !character.empty(); });
	case TavroPacketId::AdventureCombatLog:
		return Deliver(in, OnAdventureCombatLog);
	case TavroPacketId::InstanceCombatLog:
		return Deliver(in, OnInstanceCombatLog);
	case TavroPacketId::WorldBossCombatLog:
		return Deliver(in, OnWorldBossCombatLog);
	case TavroPacketId::RiftCombatLog:
		return Deliver(in, OnRiftCombatLog);
	case TavroPacketId::ArenaCombatLog:
		return Deliver(in, OnArenaCombatLog);
	case TavroPacketId::UpdateDungeonInfo:
		return Deliver(in, OnUpdateDungeonInfo);
	case TavroPacketId::UpdateRiftInfo:
		return Deliver(in, OnUpdateRiftInfo);
	case TavroPacketId::SendChattingMessage:
	case TavroPacketId::JoinInstance2:
		break;
	}
}

std::shared_ptr<TavroClientConnection> TavroClientConnection::Make()
{
	// The network's thread may be the first that has something for it.
	MainThreadDispatcher::Instance();
	return std::shared_ptr<TavroClientConnection>(new TavroClientConnection);
}

void TavroClientConnection::Connect(const std::string &host, int port, Callback<bool> onConnected)
{
	_onConnected = std::move(onConnected);
	// The network's thread only cuts frames and queues calls; whose they are is looked up on the main thread.
	const auto later = [weak = weak_from_this()](auto call) {
		MainThreadDispatcher::Instance().Push([weak, call = std::move(call)]() mutable {
			if(const auto self = weak.lock())
				call(*self);
		});
	};
	const auto socket = std::make_shared<std::weak_ptr<TcpSocket>>();
	_socket = Network::Get().MakeSocket({
	    .Connected =
	        [=](const std::string &error) {
		        if(!error.empty())
			        TavroLog::LogError("No connection to the combat server: {0}", error);
		        later([](TavroClientConnection &self) {
			        if(!self._isLeft)
				        self._onConnected(self.IsConnected());
		        });
	        },
	    .Received =
	        [=, translator = std::make_shared<BinaryPacketTranslator>()](std::string_view bytes) {
		        try {
			        translator->OnReceive(bytes, [&](int32_t id, PacketReader reader) {
				        later([id, reader = std::move(reader)](TavroClientConnection &self) mutable {
					        if(!self._isLeft)
						        self.Handle(id, reader);
				        });
			        });
		        }
		        catch(const PacketError &error) {
			        TavroLog::LogError("The combat server makes no sense: {0}", error.what());
			        if(const auto present = socket->lock())
				        present->Close();
		        }
	        },
	    .Closed = [=] { later([](TavroClientConnection &self) { self.OnEventClose(); }); },
	});
	*socket = _socket;
	_socket->Connect(host, port);
}

void TavroClientConnection::Disconnect()
{
	_isLeft = true;
	if(_socket)
		_socket->Close();
}

bool TavroClientConnection::IsConnected() const
{
	return _socket && _socket->IsConnected();
}

template <class... A> void TavroClientConnection::Send(TavroPacketId id, const A &...fields)
{
	if(!_socket)
		return;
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
	Send(TavroPacketId::UpdatePartyMemberStatus, status);
}

} // namespace Tavro
