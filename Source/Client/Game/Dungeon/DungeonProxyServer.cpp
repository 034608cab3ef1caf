#include "Client/Game/Dungeon/DungeonProxyServer.h"

#include "Client/Game/User/User.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "SocketConnection/TavroClientConnection.h"
#include "Utils/TavroException.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

namespace Tavro {

TavroClientConnection *DungeonProxyServer::Conn() const
{
	return _conn && _conn->IsConnected() ? _conn.get() : nullptr;
}

TavroClientConnection &DungeonProxyServer::Need() const
{
	if(!_conn)
		throw TavroException("no connection to the combat server");
	return *_conn;
}

// Connecting

void DungeonProxyServer::JoinAdventure(const std::string &roomId, const std::string &characterId, bool joinExistRoom)
{
	RoomId = roomId;
	_characterId = characterId;
	_joinExistRoom = joinExistRoom;
	_isConnecting = true;
	_conn = TavroClientConnection::Make();
	_conn->Connect(_url == "localhost" ? "127.0.0.1" : _url, int(_port),
	               {this, [this](bool isConnected) { OnConnectToServer(isConnected); }});
}

void DungeonProxyServer::OnConnectToServer(bool isConnected)
{
	if(_isLeft)
		return;
	// Cleared before the listeners run: after a failure they try to connect again.
	_isConnecting = false;
	_waited = 0;
	if(isConnected) {
		BindCallbacks();
		_conn->CS_JOIN_ADVENTURE(RoomId, _characterId, 1, _joinExistRoom);
	}
	UserManager::Instance()->OnCombatServerConnected(isConnected);
}

void DungeonProxyServer::ExitAdventure()
{
	_isLeft = true;
	_isConnecting = false;
	if(_conn)
		_conn->Disconnect();
}

void DungeonProxyServer::BindCallbacks()
{
	using Text = TavroClientConnection::Text;
	using LogNodes = TavroClientConnection::LogNodes;
	TavroClientConnection &conn = *_conn;

	// Raised even by an abandoned connection, whose proxy is destroyed.
	conn.OnEventClose = [] { UserManager::Instance().If([](UserManager &user) { user.OnCombatServerClosed(); }); };
	conn.OnPing = {this, [this](int32_t reqId, Text) { OnPing(reqId); }};
	conn.OnCheckConnection = {this, [this](int64_t, Text) { --_pendingChecks; }};

	conn.OnJoinAdventure = {this, [this](TavroErrorCode errorCode, Text, Text, const std::shared_ptr<PartyStatus> &partyStatus,
	                                     const std::shared_ptr<PartyLog> &partyLog,
	                                     const std::shared_ptr<ChattingChannel> &partyChatting,
	                                     const std::shared_ptr<SharedDungeon> &dungeon) {
		                        _isJoinAnswered = true;
		                        if(errorCode != TavroErrorCode::Success)
			                        return User().OnJoinAdventure(nullptr);
		                        if(partyStatus)
			                        User().OnLoadPartyStatus(*partyStatus);
		                        if(partyLog)
			                        User().OnLoadPartyLog(*partyLog);
		                        User().OnLoadChattingMessage(partyChatting.get());
		                        // A join leads to the first channel, and the chat still shows the chosen one.
		                        if(const int32_t channel = User().ChannelIndex())
			                        ChangeChattingChannel(channel);
		                        if(dungeon)
			                        Feed(DungeonType::Adventure)->Snapshot = dungeon;
		                        User().OnJoinAdventure(dungeon.get());
	                        }};
	conn.OnJoinInstance = {this, [this](TavroErrorCode errorCode, Text, Text, const std::shared_ptr<SharedDungeon> &dungeon) {
		                       OnJoin(DungeonType::Instance, errorCode, dungeon);
	                       }};
	conn.OnJoinWorldBoss = {this,
	                        [this](TavroErrorCode errorCode, Text, Text, Text, const std::shared_ptr<SharedDungeon> &dungeon) {
		                        OnJoin(DungeonType::WorldBoss, errorCode, dungeon);
	                        }};
	conn.OnJoinRift = {this, [this](TavroErrorCode errorCode, Text, Text, Text, const std::shared_ptr<SharedDungeon> &dungeon) {
		                   OnJoin(DungeonType::Rift, errorCode, dungeon);
	                   }};
	conn.OnJoinArena = {this, [this](TavroErrorCode errorCode, Text, Text, Text, const std::shared_ptr<SharedArena> &arena) {
		                    OnJoin(DungeonType::Arena, errorCode, arena);
	                    }};

	const auto push = [this](DungeonType kind, const LogNodes &steps) {
		for(const Step &step : steps)
			step->SetRoot();
		Feed(kind)->Push(steps);
	};
	conn.OnAdventureCombatLog = {this, [=, this](Text, const LogNodes &steps) {
		                             push(DungeonType::Adventure, steps);
		                             // While the player fights elsewhere, nobody shows the road's steps, and they would pile
		                             // up: 3 MB in a minute. Once he is back, all stages but the last are skipped anyway.
		                             constexpr int mostUnseen = 1000;
		                             while(Feed(DungeonType::Adventure)->Count() > mostUnseen &&
		                                   UpdateState(DungeonType::Adventure))
			                             ;
	                             }};
	conn.OnInstanceCombatLog = {this,
	                            [=](Text, uint64_t, uint64_t, const LogNodes &steps) { push(DungeonType::Instance, steps); }};
	conn.OnWorldBossCombatLog = {this, [=](Text, Text, const LogNodes &steps) { push(DungeonType::WorldBoss, steps); }};
	conn.OnRiftCombatLog = {this, [=](Text, Text, const LogNodes &steps) { push(DungeonType::Rift, steps); }};
	conn.OnArenaCombatLog = {this, [=](Text, Text, const LogNodes &steps) { push(DungeonType::Arena, steps); }};

	conn.OnUpdatePartyMember = [](Text) { User().OnUpdatePartyMember(); };
	conn.OnUpdatePartyMemberStatus = [](Text, const PartyMemberStatus &status) { User().OnUpdatePartyMemberStatus(status); };
	conn.OnUpdatePartyLog = [](Text, const PartyLogMessage &message) { User().OnUpdatePartyLog(message); };
	conn.OnUpdatePartyUnit = [](const SharedCharacter &joinUnit, Text leaveUnitObjectId) {
		User().OnUpdatePartyUnit(joinUnit.objectId ? &joinUnit : nullptr, leaveUnitObjectId);
	};
	conn.OnAutoHuntingStart = {this, [this](Text roomId, Text characterId, uint32_t challengeCount, uint64_t buffEndTimestamp) {
		                           if(const auto adventure =
		                                  std::dynamic_pointer_cast<SharedDungeon>(Feed(DungeonType::Adventure)->Snapshot))
			                           adventure->ChallengeCount = challengeCount;
		                           User().OnAutoHuntingStart(roomId, characterId, buffEndTimestamp);
	                           }};
	conn.OnRecvChattingMessage = [](const ChattingMessage &message) { User().OnUpdateChattingMessage(message); };
	conn.OnChangeChattingChannel = [](int32_t channel) {
		// After a rejoin there is nothing to tell.
		if(channel != User().ChannelIndex())
			User().OnChangeChattingChannel(channel);
	};
	conn.OnChattingChannelList = [](int32_t ownChannel, const ChattingChannelList &list) {
		User().OnChattingChannelList(ownChannel, list);
	};
	conn.OnUpdateDungeonInfo = {
	    this, [this](const std::shared_ptr<SharedDungeon> &dungeon) { Feed(DungeonType::Adventure)->Snapshot = dungeon; }};
	conn.OnUpdateRiftInfo = [](const std::shared_ptr<SharedRift> &rift) { User().OnUpdateRiftInfo(rift); };
}

void DungeonProxyServer::OnJoin(DungeonType kind, TavroErrorCode errorCode, const std::shared_ptr<SharedInstance> &snapshot)
{
	IsJoinRefused = !snapshot;
	if(IsJoinRefused)
		TavroLog::LogError("The combat server refused a fight of the kind {0}: {1}", kind, errorCode);
	Feed(kind)->Clear();
	Feed(kind)->Snapshot = snapshot;
}

// Other fights, over the same connection

void DungeonProxyServer::BeginJoin(DungeonType kind)
{
	IsJoinRefused = false;
	BeginFeed(kind, nullptr);
}

void DungeonProxyServer::JoinInstance(const std::string &roomId, const std::string &characterId,
                                      const nlohmann::json &dungeonInfo)
{
	BeginJoin(DungeonType::Instance);
	Need().CS_JOIN_INSTANCE(roomId, characterId, dungeonInfo.dump(2));
}

void DungeonProxyServer::JoinInstance2(const std::string &roomId, const std::string &characterId,
                                       const InstanceSettings &settings)
{
	BeginJoin(DungeonType::Instance);
	const auto &affixes = settings.Affixes;
	Need().CS_JOIN_INSTANCE2(roomId, characterId, settings.DungeonId, settings.DungeonUid, settings.StageUid,
	                         settings.DungeonType, settings.Grade, settings.Level, affixes[0], affixes[1], affixes[2],
	                         affixes[3]);
}

void DungeonProxyServer::JoinWorldBoss(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey)
{
	BeginJoin(DungeonType::WorldBoss);
	Need().CS_JOIN_WORLD_BOSS(roomId, characterId, dungeonKey);
}

void DungeonProxyServer::JoinRift(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey)
{
	BeginJoin(DungeonType::Rift);
	Need().CS_JOIN_RIFT(roomId, characterId, dungeonKey);
}

void DungeonProxyServer::JoinArena(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
                                   const std::string &targetId)
{
	BeginJoin(DungeonType::Arena);
	Need().CS_JOIN_ARENA(roomId, characterId, dungeonKey, targetId);
	LoadFightScene(SceneType::Arena);
}

void DungeonProxyServer::StopInstance(const std::string &characterId, const std::string &processId, OnInstanceStop callback)
{
	User().InstanceStop(characterId, processId, std::move(callback));
}

// The connection

void DungeonProxyServer::CheckConnection()
{
	Need().CS_CHECK_CONNECTION(_reqId, TAVRO_SERVICE_WORD);
	++_reqId;
	++_pendingChecks;
}

void DungeonProxyServer::WatchConnection(float seconds, bool isFightWaiting)
{
	static constexpr float JoinLimit = 30, SilenceLimit = 60, FightSilenceLimit = 10;
	if(!_isConnecting && !Conn())
		return;
	if(_conn->HasHeard() && _isJoinAnswered) {
		_waited = 0;
		_checks = 0;
	}
	_waited += seconds;
	const float limit = !_isJoinAnswered ? JoinLimit : isFightWaiting ? FightSilenceLimit : SilenceLimit;
	if(_waited >= limit) {
		TavroLog::LogError("The combat server did not answer in time.");
		_conn->Disconnect();
		// An established connection tells of its end itself.
		if(_isConnecting)
			OnConnectToServer(false);
	}
	// The playback sends checks, too, but only while the fight goes on.
	else if(_isJoinAnswered && _waited >= limit / 3 * float(_checks + 1)) {
		++_checks;
		CheckConnection();
	}
}

void DungeonProxyServer::OnPing(int32_t reqId)
{
	static constexpr int32_t LastRound = 10000;
	static constexpr int Repeats = 11;
	if(reqId > LastRound) {
		_pingCount = 0;
		return;
	}
	std::string payload;
	for(int i = 0; i < Repeats; ++i)
		payload += "abcdefghijklmnopqrstuvwxyz";
	if(TavroClientConnection *conn = Conn())
		conn->CS_PING(_pingCount, payload);
	++_pingCount;
}

void DungeonProxyServer::SendChattingMessage(ChattingType chattingType, const std::string &message)
{
	if(TavroClientConnection *conn = Conn())
		conn->CS_SEND_CHATTING_MESSAGE(chattingType == ChattingType::None ? ChattingType::Party : chattingType, message);
}

void DungeonProxyServer::ChangeChattingChannel(int32_t channel)
{
	if(TavroClientConnection *conn = Conn())
		conn->CS_CHANGE_CHATTING_CHANNEL(channel);
}

void DungeonProxyServer::GetChattingChannelList()
{
	if(TavroClientConnection *conn = Conn())
		conn->CS_CHATTING_CHANNEL_LIST();
}

void DungeonProxyServer::UpdatePartyMemberStatus(const std::string &characterId, UserAction userAction)
{
	PartyMemberStatus status;
	status.CharacterId = characterId;
	status.Connected = true;
	status.UserAction = userAction;
	if(TavroClientConnection *conn = Conn())
		conn->CS_UPDATE_PARTY_MEMEBER_STATUS(status);
}

} // namespace Tavro
