#pragma once

#include "DevServer/Room.h"
#include "GameLogic/Dungeons/DungeonArena.h"
#include "GameLogic/Dungeons/DungeonInstance.h"
#include "GameLogic/Dungeons/Rift.h"

namespace Tavro::StandIn {

/// The hero's member info as an arena opponent. It has another id, so that a hero can fight a copy of itself.
Protocol::MemberInfo DescribeRival(GameServer &game, const Hero &hero);

/// One character's fight outside the adventure: a dungeon, the world boss, a rift or the arena. The party's adventure keeps
/// running meanwhile.
class SideFight : public PartyHost {
public:
	/// The key is that of the hero's try.
	SideFight(GameServer &game, const Hero &hero, std::string key);
	~SideFight() override;

	const std::string CharacterId, Key;

	// Call one of the `Enter` functions first. Each returns false when the dungeon does not exist.
	/// The dungeon must be loaded already.
	bool EnterInstance(std::unique_ptr<DungeonInstance> dungeon);
	/// The key names the shared world boss record.
	bool EnterWorldBoss(const std::string &dungeonKey);
	/// Members of a party share their rift.
	bool EnterRift(std::shared_ptr<Rift> rift, const std::string &dungeonKey);

	/// Against the target's party, or against a copy of one's own when there is no other player.
	bool EnterArena(const Hero &target, const std::string &dungeonKey);

	std::shared_ptr<SharedDungeon> Snapshot() const;
	std::shared_ptr<SharedArena> ArenaSnapshot() const;
	/// The next steps as a packet; empty when there are none.
	std::string Update();
	bool IsOver() const { return _dungeon->State() == DungeonState::Destroy; }
	/// Reports the result so far, unless the fight has ended already. A rift's fight is stopped by its rift.
	void Stop();
	/// Null outside of rifts.
	Rift *SharedRift() const { return _rift.get(); }

protected:
	void OnReport(Dungeon &dungeon, const FightReport &report) override;

private:
	bool Enter(std::shared_ptr<SoloDungeon> dungeon, uint64_t stageUid);

	std::shared_ptr<SoloDungeon> _dungeon;
	std::shared_ptr<Rift> _rift;
	uint64_t _stageUid = 0;
	/// When the result was reported; 0 once it is answered.
	uint64_t _reportTime = 0;
	std::shared_ptr<DungeonLogNode> _firstStep;
	bool _hasResult = false;
};

} // namespace Tavro::StandIn
