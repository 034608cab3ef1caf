#pragma once

#include "Client/Game/Dungeon/DungeonProxy.h"
#include "SocketConnection/TavroPacketId.h"

namespace Tavro {

class TavroClientConnection;

/// The proxy of normal play: fights run on the combat server, and this class stores what it sends. One proxy serves one
/// connection; reconnecting creates a new one. A proxy that was left reports only that its connection has closed.
class DungeonProxyServer : public DungeonProxy {
public:
	DungeonProxyServer(std::string url, uint32_t port) : _url(std::move(url)), _port(port) {}
	~DungeonProxyServer() override { OnDestroy(); }

	/// The connection; null unless it is established.
	TavroClientConnection *Conn() const;
	bool IsConnected() const override { return Conn(); }
	/// True until the connection attempt has succeeded or failed.
	bool IsConnecting() const { return _isConnecting; }

	void JoinAdventure(const std::string &roomId, const std::string &characterId, bool joinExistRoom) override;
	void JoinInstance(const std::string &roomId, const std::string &characterId, const nlohmann::json &dungeonInfo) override;
	void JoinInstance2(const std::string &roomId, const std::string &characterId, const InstanceSettings &settings) override;
	void JoinWorldBoss(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey) override;
	void JoinRift(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey) override;
	void JoinArena(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
	               const std::string &targetId) override;
	void StopInstance(const std::string &characterId, const std::string &processId, OnInstanceStop callback) override;
	void ExitAdventure() override;
	void OnDestroy() override { ExitAdventure(); }

	void CheckConnection() override;
	/// The server has not answered the last check yet.
	bool IsCheckPending() const { return _pendingChecks > 0; }
	/// Once a frame, with the real seconds since the last one. Gives up a connection attempt, a join or a server that takes too
	/// long; a silent server sooner while a paid fight waits. What follows is the same as after a failed or lost connection.
	void WatchConnection(float seconds, bool isFightWaiting);
	void SendChattingMessage(ChattingType chattingType, const std::string &message) override;
	void ChangeChattingChannel(int32_t channel) override;
	void GetChattingChannelList() override;
	void UpdatePartyMemberStatus(const std::string &characterId, UserAction userAction) override;

private:
	void OnConnectToServer(bool isConnected);
	void BindCallbacks();
	void OnPing(int32_t reqId);
	/// Throws when there never was a connection.
	TavroClientConnection &Need() const;
	/// Clears the previous fight, since the new fight's scene may load before the join is answered.
	void BeginJoin(DungeonType kind);
	/// The answer of the other joins. One without a snapshot is a refusal, whatever else it says.
	void OnJoin(DungeonType kind, TavroErrorCode errorCode, const std::shared_ptr<SharedInstance> &snapshot);

	std::string _url;
	uint32_t _port;
	std::string _characterId;
	bool _joinExistRoom = false, _isConnecting = false, _isJoinAnswered = false, _isLeft = false;
	int _pendingChecks = 0;
	/// The seconds that the connection or the join has taken; after the join, since the server was last heard.
	float _waited = 0;
	/// Keep-alive checks sent in that time by the watch.
	int _checks = 0;
	std::shared_ptr<TavroClientConnection> _conn;
	int64_t _reqId = 1000;
	int32_t _pingCount = 0;
};

} // namespace Tavro
