#pragma once

#include "DevServer/Room.h"
#include "GameLogic/Dungeons/DungeonArena.h"
#include "GameLogic/Dungeons/DungeonInstance.h"
#include "GameLogic/Dungeons/Rift.h"

namespace Tavro::StandIn {

/// Under another id: a likeness may stand on the other side of its own original.
Protocol::MemberInfo DescribeRival(GameServer &game, const Hero &hero);

/// One character's fight off the road: in a dungeon, against the world boss, in a rift. The party's road goes on meanwhile.
class SideFight : public PartyHost {
public:
	SideFight(GameServer &game, const Hero &hero);
	~SideFight() override;

	// One of these comes first. False when there is no such place.
	/// With its settings filled in.
	bool EnterInstance(std::unique_ptr<DungeonInstance> dungeon);
	/// The key names the record of the boss that all fight.
	bool EnterWorldBoss(const std::string &dungeonKey);
	/// Members of a party share their rift.
	bool EnterRift(std::shared_ptr<Rift> rift, const std::string &dungeonKey);

	/// Against the party of another, or against one's own likeness when there is nobody else.
	bool EnterArena(const Hero &target, const std::string &dungeonKey);

	std::shared_ptr<SharedDungeon> Snapshot() const;
	std::shared_ptr<SharedArena> ArenaSnapshot() const;
	/// The next steps as a packet; empty when there are none.
	std::string Update();
	bool IsOver() const { return _dungeon->State() == DungeonState::Destroy; }
	void Stop() { _dungeon->Stop(); }
	/// Null outside of rifts.
	Rift *SharedRift() const { return _rift.get(); }

protected:
	void OnReport(Dungeon &dungeon, const FightReport &report) override;

private:
	bool Enter(std::shared_ptr<SoloDungeon> dungeon, uint64_t stageUid);

	const std::string _characterId;
	std::shared_ptr<SoloDungeon> _dungeon;
	std::shared_ptr<Rift> _rift;
	uint64_t _stageUid = 0, _answerTime = 0;
	std::shared_ptr<DungeonLogNode> _firstStep;
};

} // namespace Tavro::StandIn
