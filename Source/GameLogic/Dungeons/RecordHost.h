#pragma once

#include "GameLogic/Dungeons/CombatBridge.h"
#include "GameLogic/GameDataBridge.h"
#include "GameLogic/Log/Members.h"

namespace Tavro {

struct DungeonLogNode;

/// A result that a dungeon reported to its host during a step.
struct FightReport {
	enum class Kind { Stage, Challenge, Instance, WorldBoss, WorldBossDamage, WorldBossDead, Rift, RiftDead, Arena };

	Kind Type = Kind::Stage;
	/// The character that entered the dungeon or started the challenge; empty for a party's stage.
	std::string CharacterId;
	bool IsWin = false;
	uint64_t DungeonUid = 0, StageUid = 0;
	/// The damage to a boss that many players fight at once: the total, or for WorldBossDamage that since the last report.
	int64_t Damage = 0;
	/// The key and the id under which the host knows the fight.
	std::string DungeonKey, DungeonId;
	/// The winner of an arena fight: the character or its target.
	std::string WinnerId;
};

/// A host for fights whose members are given as records. It creates their characters, decks and equipment from the records, and
/// reads names and texts from the game data. The combat server, fights on the device and tavro-fight all use it:
///
///     RecordHost host;
///     host.Members = members;
///     DungeonAdventure dungeon(host);
///     if(dungeon.Load(dungeonUid))
///         dungeon.EnterDungeon(host.CreateUnitList(dungeon), stageUid);
///     for(const auto &step : host.UpdateState(dungeon)) ...
///
/// By default it answers each result by repeating the stage. A host that handles results itself overrides OnReport and answers
/// the dungeon later.
class RecordHost : public ICombatBridge, public IGameDataBridge {
public:
	std::string RoomId;
	/// The party, in the order in which its members joined.
	std::vector<std::shared_ptr<const SharedMemberInfo>> Members;
	/// The party's shared loadout for challenges. Without one the members use their own.
	std::shared_ptr<const SharedPartyInfo> CoParty;

	const SharedMemberInfo *GetMember(std::string_view characterId) const;
	/// Runs the dungeon's due steps, then answers its reports.
	std::vector<std::shared_ptr<DungeonLogNode>> UpdateState(Dungeon &dungeon);
	std::vector<std::shared_ptr<DungeonLogNode>> UpdateState(Dungeon &dungeon, uint64_t now);
	/// Answers the reports of a dungeon that the caller steps itself.
	void AnswerReports(Dungeon &dungeon);
	/// True once the dungeon has asked to be destroyed.
	bool IsDestroyed = false;

	/// Makes the deck for one place of a loadout. For each skill it uses the best record in `skills` and among the unit's own.
	std::unique_ptr<Deck> MakeDeck(const DeckPlace &place, Unit &unit, const std::vector<SharedSkillInfo> &skills,
	                               const std::vector<SharedRelicInfo> &relics) const;

	// Fights

	std::string Id() override { return RoomId; }
	void DoDestroy(int32_t) override { IsDestroyed = true; }
	/// The members' characters for this kind of dungeon, with their decks.
	std::vector<std::shared_ptr<Unit>> CreateUnitList(Dungeon &dungeon) override;
	std::shared_ptr<Skill> CreateSkill(Character &owner, uint64_t skillUid) override;
	std::shared_ptr<Skill> CreateSkillFromItem(Character &owner, uint64_t skillItemBaseUid) override;
	std::unique_ptr<Deck> GetPersonalDeck(Unit &owner) override;
	std::unique_ptr<Deck> GetCoPartyDeck(Unit &owner) override;
	/// A unit that isn't in the owner's loadout uses its own.
	std::unique_ptr<Deck> GetSoloPartyDeck(const std::string &ownerId, Unit &unit) override;
	std::unique_ptr<Deck> GetSoloOffenseDeck(const std::string &ownerId, Unit &unit) override;
	std::unique_ptr<Deck> GetSoloDefenceDeck(const std::string &ownerId, const std::string &targetId, Unit &unit) override;
	std::shared_ptr<Equip> CreateEquip(Character &owner, const std::string &equipDbId) override;
	std::vector<std::shared_ptr<BindingStone>> GetBindingStones(Character &owner) override;
	std::shared_ptr<SharedAlmanacStat> GetAlmanacStat(Character &owner) override;
	std::shared_ptr<SharedCharInfo> GetCharInfo(const std::string &characterId) override;

	void StageFinish(const std::string &characterId, uint64_t stageUid, bool stageResult) override;
	void ChallengeFinish(const std::string &characterId, uint64_t stageUid, bool stageResult) override;
	void InstanceDungeonFinish(const std::string &characterId, GameData::DungeonCriteriaType dungeonType,
	                           const std::string &dungeonId, uint64_t dungeonUid, uint64_t stageUid, bool stageResult) override;
	void WorldBossFinish(const std::string &bossKey, const std::string &characterId, int64_t totalDamage,
	                     bool stageResult) override;
	void WorldBossDamage(const std::string &dungeonKey, const std::string &characterId, int64_t damage) override;
	void WorldBossDead(const std::string &dayNum) override;
	void RiftFinish(const std::string &dungeonKey, const std::string &dungeonId, const std::string &characterId,
	                int64_t totalDamage, bool stageResult) override;
	void RiftDead(const std::string &dungeonId, const std::string &characterId) override;
	void ArenaFinish(const std::string &dungeonKey, const std::string &characterId, const std::string &targetId,
	                 const std::string &winnerId) override;

	// Names and texts

	std::string GetString(std::string_view key) const override;

protected:
	/// None when the unit isn't in the loadout.
	static const DeckPlace *FindPlace(const SharedPartySettingInfo &setting, const Unit &unit);
	/// Handles a report after the step that made it, when the dungeon accepts an answer.
	virtual void OnReport(Dungeon &dungeon, const FightReport &report);

	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const override;
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const override;

private:
	FightReport &Report(FightReport::Kind type, const std::string &characterId, bool isWin);
	std::unique_ptr<Deck> GetPartyDeck(SharedPartySettingInfo SharedMemberInfo::*setting, const std::string &ownerId, Unit &unit);

	std::vector<FightReport> _reports;
};

} // namespace Tavro
