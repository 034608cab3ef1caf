#pragma once

#include "DevServer/GameServer.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/RecordHost.h"
#include "SocketConnection/PacketFields.h"

namespace Tavro::StandIn {

/// Knows the members of a party as the game server does, and gives them to its fights.
class PartyHost : public RecordHost {
protected:
	PartyHost(GameServer &game, std::string partyId) : _game(game) { RoomId = std::move(partyId); }
	/// True when they are not as they were.
	bool TakeMembers();
	/// None when the party is no more.
	const Hero *AnyMember() const;

	GameServer &_game;

private:
	std::string _memberBytes;
};

/// Where a party goes along its road. The game server settles what came of each stage.
class Room : public PartyHost {
public:
	Room(GameServer &game, std::string partyId);

	/// Everything since the last time.
	LogNodes Update();
	DungeonAdventure &Adventure() { return *_adventure; }
	std::shared_ptr<SharedDungeon> Snapshot() const;
	/// The party has gone on to another chapter since this was last asked.
	bool IsOnNewRoad() { return std::exchange(_isOnNewRoad, false); }

	/// Who has taken whose place in the fight since this was last asked.
	struct Relief {
		SharedCharacter Joined;
		std::string LeftObjectId;
	};
	std::vector<Relief> TakeReliefs() { return std::exchange(_reliefs, {}); }

	/// What the members see of each other.
	Tavro::PartyStatus Status;
	Tavro::PartyLog Log;
	Tavro::ChattingChannel Chat;
	/// When somebody was here last.
	uint64_t LastVisit = 0;

	void UpdateUnitList(Dungeon &dungeon) override;

protected:
	void OnReport(Dungeon &dungeon, const FightReport &report) override;

private:
	void Enter();
	/// Tells the dungeon where it goes on, when that time has come.
	void Answer();

	std::unique_ptr<DungeonAdventure> _adventure;
	/// The first step of a road, until somebody takes it.
	std::shared_ptr<DungeonLogNode> _firstStep;
	struct NextStage {
		uint64_t Time, StageUid;
		bool IsChallenge;
	};
	std::optional<NextStage> _answer;
	std::vector<Relief> _reliefs;
	bool _isOnNewRoad = false;
};

/// The party cheers, or lies there, for so long after a stage. The dungeon waits a second longer at most.
constexpr uint64_t CheerTime = 4000;

} // namespace Tavro::StandIn
