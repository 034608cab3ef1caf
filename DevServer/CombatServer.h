#pragma once

#include "DevServer/GameServer.h"
#include "Engine/Net/TcpSocket.h"
#include "GameLogic/Log/PartyLog.h"
#include "SocketConnection/TavroPacketId.h"
#include "Utils/PacketReader.h"

namespace Tavro {
class Rift;
struct ChattingMessage;
} // namespace Tavro

namespace Tavro::StandIn {

class Room;
class SideFight;

/// Fights for the parties, with the game's own simulation, and tells the members step by step. Each party has one room,
/// where it goes along its road; whoever joins sees the fight as it stands.
class CombatServer {
public:
	explicit CombatServer(GameServer &game);
	~CombatServer();

	TcpHandlers Accept(std::shared_ptr<TcpSocket> socket);
	/// Moves all fights on to the present time.
	void Update();

	// What the game server tells.
	bool HasRoom(const std::string &partyId) const { return _rooms.contains(partyId); }
	/// False when nobody fights there, or a challenge is under way.
	bool StartChallenge(const Hero &hero, uint64_t stageUid);
	void StartHunting(const Hero &hero, bool serialBoss, uint64_t buffEndTimestamp);
	/// Somebody came or went, or the party is called otherwise.
	void UpdateParty(const std::string &partyId);
	/// A line for the party's history.
	void Log(const std::string &partyId, const PartyLogMessage &message);
	void Log(const Hero &hero, PartyLogType what, uint64_t uid = 0, uint32_t grade = 0);
	/// Lines for the epic or better equipment and skills that the hero did not have `before`.
	void LogFinds(const Hero &hero, const Protocol::ResCharacterSelect &before);
	/// What somebody says who has no connection: it is heard on every channel.
	void Say(const Hero &hero, const std::string &text);
	/// So many are said to be on each channel beside the guests.
	std::vector<int> Crowds;

	/// Ends the character's fight off the road.
	void StopSideFight(const std::string &characterId);

	// What a test lets go wrong.
	/// Ends all connections, as a server does that goes down.
	void HangUp();
	/// What everybody hears who wants to join a fight, unless it is Success.
	TavroErrorCode Refuses = TavroErrorCode::Success;
	/// How many have been let into a road.
	int Arrivals = 0;

private:
	struct Guest;
	/// Reads the packets of a guest. What makes no sense ends the connection.
	void Receive(const std::shared_ptr<Guest> &guest, std::string_view bytes);
	void Handle(const std::shared_ptr<Guest> &guest, int32_t id, PacketReader &in);
	void JoinAdventure(const std::shared_ptr<Guest> &guest, const std::string &roomId, const std::string &characterId);
	/// Answers with what `enter` has prepared.
	void JoinSideFight(Guest &guest, TavroPacketId id, const std::string &key, const std::function<bool(SideFight &)> &enter);
	void Leave(Guest &guest);
	/// Steps the room and sends its guests what has happened.
	void UpdateRoom(Room &room);
	/// Drops the room and disconnects its guests; the other rooms go on.
	void CloseRoom(const std::string &roomId);
	/// To everybody in the room.
	template <class... A> void Tell(const std::string &roomId, const A &...fields);

	GameServer &_game;
	std::map<std::string, std::unique_ptr<Room>> _rooms;
	std::vector<std::shared_ptr<Guest>> _guests;
	/// By the id of their record.
	std::map<std::string, std::shared_ptr<Rift>> _rifts;
};

} // namespace Tavro::StandIn
