#pragma once

#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

/// A dungeon that one character enters for one fight, with a party from its own loadout. After the fight it reports the result
/// to the host and ends. It is the base of instance dungeons, the world boss, the rift and the arena.
class SoloDungeon : public Dungeon {
public:
	using Dungeon::Dungeon;

	/// The character that entered.
	std::string CharacterId;
	/// The host's key for this fight.
	std::string DungeonKey;
	const GameData::InstanceDungeonInfoSpec *GetSpec() const { return _spec; }

	/// Ends the dungeon from any state.
	void Stop();
	std::unique_ptr<Deck> GetCurrentDeck(Unit &unit) override { return Bridge.GetSoloPartyDeck(CharacterId, unit); }

protected:
	bool LoadSpec(uint64_t uid);
	/// The monster stat multiplier of a grade; empty when the data has no such grade.
	static std::optional<float> FindMonsterMod(std::string_view gradePrefix, uint32_t grade, std::string_view message);
	/// Reports the result to the host, or the damage so far if the fight was stopped.
	virtual void TellResult(bool isStopped) = 0;
	std::vector<RequestParam> GetRequireParams() override { return {{RedisRequestType::CharaterInfo, CharacterId}}; }
	void OnFinishStage(CombatLogNode &logNode) override;
	void Tick(uint64_t deltaTime, DungeonLogNode &step) override;

	const GameData::InstanceDungeonInfoSpec *_spec = nullptr;
};

/// The damage and heals of one step that change the shared hit points of a boss. Hits that met an immunity don't count. A node
/// that is in the tree twice counts twice; the nodes of relics are not children and don't count.
struct SharedBossScore {
	SharedBossScore(const Dungeon &dungeon, const CombatLogNode *log, bool onlyOfPlayers);
	int64_t Damage = 0, Heal = 0;
};

} // namespace Tavro
