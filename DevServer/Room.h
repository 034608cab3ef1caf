#pragma once

#include "DevServer/GameServer.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/RecordHost.h"
#include "SocketConnection/PacketFields.h"

namespace Tavro::StandIn {

/// Where a party fights. It takes the members as the game server knows them, and has the game server settle what came of
/// each stage.
class Room : public RecordHost {
public:
	Room(GameServer &game, std::string partyId);

	/// Everything since the last time.
	LogNodes Update();
	DungeonAdventure &Adventure() { return *_adventure; }
	std::shared_ptr<SharedDungeon> Snapshot() const;
	/// The party has gone on to another chapter since this was last asked.
	bool IsOnNewRoad() { return std::exchange(_isOnNewRoad, false); }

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
	const Hero *AnyMember() const;
	/// True when they are not as they were.
	bool TakeMembers();
	void Enter();
	/// Tells the dungeon where it goes on, when that time has come.
	void Answer();

	GameServer &_game;
	std::unique_ptr<DungeonAdventure> _adventure;
	/// The first step of a road, until somebody takes it.
	std::shared_ptr<DungeonLogNode> _firstStep;
	struct NextStage {
		uint64_t Time, StageUid;
		bool IsChallenge;
	};
	std::optional<NextStage> _answer;
	std::string _memberBytes;
	bool _isOnNewRoad = false;
};

} // namespace Tavro::StandIn
