#pragma once

#include "SocketConnection/PacketFields.h"
#include "SocketConnection/PacketIDType.h"
#include "Utils/TavroType.h"

#include <atomic>

namespace Tavro {

class TcpSocket;

/// The client's connection to the combat server: it sends with the `CS_` operations, and incoming packets run the `On` callbacks,
/// on the main thread. One object serves one connection; a new attempt takes a new one.
///
///   _conn = TavroClientConnection::Make();
///   _conn->Connect(host, port, {this, [this](bool isConnected) { ... bind the callbacks, join ... }});
///
/// Reading starts with the first send, so nothing arrives before the callbacks are bound. After a disconnect only the close event
/// is still raised; once the object is gone, nothing is.
class TavroClientConnection : public std::enable_shared_from_this<TavroClientConnection> {
public:
	/// Call it on the main thread.
	static std::shared_ptr<TavroClientConnection> Make();

	/// Resolves the host and connects. `onConnected` gets the result, unless the connection is disconnected first.
	void Connect(const std::string &host, int port, Callback<bool> onConnected);
	void Disconnect();
	bool IsConnected() const;
	/// Whether any bytes have come since the last call.
	bool HasHeard() { return _hasHeard->exchange(false); }

	void CS_PING(int32_t requestId, const std::string &message);
	void CS_CHECK_CONNECTION(int64_t requestId, const std::string &token);
	void CS_JOIN_ADVENTURE(const std::string &roomId, const std::string &characterId, int32_t channel, bool joinExistRoom);
	void CS_JOIN_INSTANCE(const std::string &roomId, const std::string &characterId, const std::string &dungeonInfoJson);
	void CS_JOIN_INSTANCE2(const std::string &roomId, const std::string &characterId, const std::string &dungeonId,
	                       uint64_t dungeonUid, uint64_t stageUid, int32_t dungeonType, int32_t grade, int32_t level,
	                       uint64_t affix1, uint64_t affix2, uint64_t affix3, uint64_t affix4);
	void CS_JOIN_WORLD_BOSS(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey);
	void CS_JOIN_RIFT(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey);
	void CS_JOIN_ARENA(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
	                   const std::string &targetId);
	void CS_SEND_CHATTING_MESSAGE(ChattingType type, const std::string &message);
	void CS_CHANGE_CHATTING_CHANNEL(int32_t channel);
	void CS_CHATTING_CHANNEL_LIST();
	void CS_UPDATE_PARTY_MEMEBER_STATUS(const PartyMemberStatus &status);

	using Text = const std::string &;
	using LogNodes = Tavro::LogNodes;

	/// Raised once when an established connection ends, from either side.
	OnEventCallbackType OnEventClose;
	Callback<int32_t, Text> OnPing;
	Callback<int64_t, Text> OnCheckConnection;
	// Answers to joins: error code, room id, character id, for some the dungeon key, then the joined state. A refusal or an
	// unreadable answer has no state.
	Callback<TavroErrorCode, Text, Text, std::shared_ptr<PartyStatus>, std::shared_ptr<PartyLog>,
	         std::shared_ptr<ChattingChannel>, std::shared_ptr<SharedDungeon>>
	    OnJoinAdventure;
	Callback<TavroErrorCode, Text, Text, std::shared_ptr<SharedDungeon>> OnJoinInstance;
	Callback<TavroErrorCode, Text, Text, Text, std::shared_ptr<SharedDungeon>> OnJoinWorldBoss, OnJoinRift;
	Callback<TavroErrorCode, Text, Text, Text, std::shared_ptr<SharedArena>> OnJoinArena;
	// Party events: the room id, then the new data.
	Callback<Text> OnUpdatePartyMember;
	Callback<Text, const PartyMemberStatus &> OnUpdatePartyMemberStatus;
	Callback<Text, const PartyLogMessage &> OnUpdatePartyLog;
	/// The joining character, and the object id of the unit that leaves.
	Callback<const SharedCharacter &, Text> OnUpdatePartyUnit;
	/// Room, character, challenges made, end of the haste.
	Callback<Text, Text, uint32_t, uint64_t> OnAutoHuntingStart;
	Callback<const ChattingMessage &> OnRecvChattingMessage;
	Callback<int32_t> OnChangeChattingChannel;
	/// With the client's own channel.
	Callback<int32_t, const ChattingChannelList &> OnChattingChannelList;
	// Combat logs: the room id, then what identifies the fight, then its next steps.
	Callback<Text, const LogNodes &> OnAdventureCombatLog;
	Callback<Text, uint64_t, uint64_t, const LogNodes &> OnInstanceCombatLog;
	Callback<Text, Text, const LogNodes &> OnWorldBossCombatLog, OnRiftCombatLog, OnArenaCombatLog;
	// These two always get a record: an empty one where the server sent none.
	Callback<std::shared_ptr<SharedDungeon>> OnUpdateDungeonInfo;
	Callback<std::shared_ptr<SharedRift>> OnUpdateRiftInfo;

	/// Runs the callback that a frame is for, with the fields that follow its id; nothing for an unknown id. Throws a
	/// PacketError when the frame can't be read.
	void ProcessPacket(int32_t packetId, PacketReader &reader);
	/// The id of a packet that begins with its name, as one written as text does. Invalid for an unknown name.
	static PacketIDType GetRecvPacketID(auto &reader)
	{
		std::string name;
		reader.Read(name);
		return PacketIDType::CreatePacketID(
		    int32_t(NamesOf<TavroPacketId>().Parse(name, true).value_or(PacketIDType::INVALID_PACKET_ENUM)));
	}

private:
	using HandlerDeleage = void (*)(TavroClientConnection &, PacketReader &);

	/// So many bytes may come before the main thread has handled the frames in them.
	static constexpr size_t MaxAhead = 64 << 10;

	TavroClientConnection() = default;
	/// Null for an id that the server doesn't send. From any thread.
	static HandlerDeleage GetRecvPacketHandler(int32_t packetId);
	template <class... A> void Send(TavroPacketId id, const A &...fields);

	std::shared_ptr<TcpSocket> _socket;
	Callback<bool> _onConnected;
	bool _isLeft = false;
	/// Set by the network's thread, which may still run when the connection is gone.
	const std::shared_ptr<std::atomic<bool>> _hasHeard = std::make_shared<std::atomic<bool>>(false);
};

} // namespace Tavro
