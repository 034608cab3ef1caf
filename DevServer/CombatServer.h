#pragma once

#include "DevServer/GameServer.h"
#include "Engine/Net/TcpSocket.h"
#include "GameLogic/Log/PartyLog.h"
#include "SocketConnection/TavroPacketId.h"
#include "Utils/PacketReader.h"

namespace Tavro {
class Rift;
struct SharedRift;
struct ChattingMessage;
} // namespace Tavro

namespace Tavro::StandIn {

class Room;
class SideFight;

/// The stand-in combat server: runs the game's own simulation and sends each step to the party's members. Each party has one
/// `Room` for its adventure; a client that joins gets the fight's current state.
class CombatServer {
public:
	explicit CombatServer(GameServer &game);
	~CombatServer();

	TcpHandlers Accept(std::shared_ptr<TcpSocket> socket);
	/// Advances all fights to the current time.
	void Update();

	// Called by the game server.
	bool HasRoom(const std::string &partyId) const { return _rooms.contains(partyId); }
	/// Whether the character has a connection of its own. Its party may fight on without it.
	bool IsOnline(const std::string &characterId) const;
	/// False when the party has no room, or a challenge is already running.
	bool StartChallenge(const Hero &hero, uint64_t stageUid);
	void StartHunting(const Hero &hero, bool serialBoss, uint64_t buffEndTimestamp);
	/// Call when a member joined or left, or the party was renamed.
	void UpdateParty(const std::string &partyId);
	/// Adds a line to the party's log.
	void Log(const std::string &partyId, const PartyLogMessage &message);
	void Log(const Hero &hero, PartyLogType what, uint64_t uid = 0, uint32_t grade = 0);
	/// Logs the equipment and skills of epic grade or better that the hero did not have `before`.
	void LogFinds(const Hero &hero, const Protocol::ResCharacterSelect &before);
	/// Sends a chat message on every channel, for a character without a connection.
	void Say(const Hero &hero, const std::string &text);
	/// Fake user count of each chat channel, added to the connected clients.
	std::vector<int> Crowds;

	/// Ends the hero's fight outside the adventure (dungeon, world boss, rift or arena), if there is one with this key.
	void StopSideFight(const Hero &hero, const std::string &key);

	// Fault injection for tests.
	/// Closes all connections, as if the server had crashed.
	void HangUp();
	/// Unless it is Success, every request to join a fight is refused with this code.
	TavroErrorCode Refuses = TavroErrorCode::Success;
	/// Number of successful joins to an adventure.
	int Arrivals = 0;

private:
	struct Guest;
	/// Parses a client's packets. A malformed one closes the connection.
	void Receive(const std::shared_ptr<Guest> &guest, std::string_view bytes);
	void Handle(const std::shared_ptr<Guest> &guest, int32_t id, PacketReader &in);
	void JoinAdventure(const std::shared_ptr<Guest> &guest, const std::string &roomId, const std::string &characterId);
	/// Answers with what `enter` has prepared.
	void JoinSideFight(Guest &guest, TavroPacketId id, const std::string &dungeonKey,
	                   const std::function<bool(SideFight &)> &enter);
	void Leave(Guest &guest);
	/// To those who have this rift. A client knows only one, and a newcomer may have brought his own.
	void TellRift(const std::string &roomId, const std::shared_ptr<SharedRift> &rift);
	/// Steps the room and sends its guests what has happened.
	void UpdateRoom(Room &room);
	/// Drops the room and disconnects its guests; the other rooms go on.
	void CloseRoom(const std::string &roomId);
	/// Broadcasts a packet to the room.
	template <class... A> void Tell(const std::string &roomId, const A &...fields);

	GameServer &_game;
	std::map<std::string, std::unique_ptr<Room>> _rooms;
	std::vector<std::shared_ptr<Guest>> _guests;
	/// They are fought to their end, also without their player: he may only have lost his connection.
	std::vector<std::shared_ptr<SideFight>> _sideFights;
	/// Keyed by the id of the rift's record.
	std::map<std::string, std::shared_ptr<Rift>> _rifts;
};

} // namespace Tavro::StandIn
