#pragma once

#include "DevServer/GameServer.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/RecordHost.h"
#include "SocketConnection/PacketFields.h"

namespace Tavro::StandIn {

/// Supplies a fight with the party's members, as the game server has them.
class PartyHost : public RecordHost {
protected:
	PartyHost(GameServer &game, std::string partyId) : _game(game) { RoomId = std::move(partyId); }
	/// Reloads the members. True when they have changed.
	bool TakeMembers();
	/// Null when the party no longer exists.
	const Hero *AnyMember() const;
	/// Call it before each step. A machine that has slept missed hours. The fight stood still meanwhile; caught up on, it would
	/// race for many minutes.
	void PassOverSleep(Dungeon &dungeon);

	GameServer &_game;

private:
	std::string _memberBytes;
	uint64_t _lastUpdate = TavroTime::UtcNowULong();
};

/// A combat room: runs one party's adventure. The game server settles the result of each stage.
class Room : public PartyHost {
public:
	Room(GameServer &game, std::string partyId);

	/// Advances the fight, and returns the log nodes since the last call.
	LogNodes Update();
	DungeonAdventure &Adventure() { return *_adventure; }
	std::shared_ptr<SharedDungeon> Snapshot() const;
	/// True once after the party has entered another chapter.
	bool IsOnNewRoad() { return std::exchange(_isOnNewRoad, false); }

	/// A member who has replaced another in the running fight.
	struct Relief {
		SharedCharacter Joined;
		std::string LeftObjectId;
	};
	std::vector<Relief> TakeReliefs() { return std::exchange(_reliefs, {}); }

	/// The members' status, as sent to the party.
	Tavro::PartyStatus Status;
	Tavro::PartyLog Log;
	Tavro::ChattingChannel Chat;
	/// When a client was last in the room.
	uint64_t LastVisit = 0;

	void UpdateUnitList(Dungeon &dungeon) override;

protected:
	void OnReport(Dungeon &dungeon, const FightReport &report) override;

private:
	void Enter();
	/// Gives the dungeon its next stage, once the pause after a stage is over.
	void Answer();

	std::unique_ptr<DungeonAdventure> _adventure;
	/// The adventure's first log step, kept until it is fetched.
	std::shared_ptr<DungeonLogNode> _firstStep;
	struct NextStage {
		uint64_t ReportTime, StageUid;
		bool IsChallenge;
	};
	std::optional<NextStage> _answer;
	std::vector<Relief> _reliefs;
	bool _isOnNewRoad = false;
};

/// The pause after a won or lost stage, in milliseconds. The dungeon waits at most a second longer.
constexpr uint64_t CheerTime = 4000;

} // namespace Tavro::StandIn
