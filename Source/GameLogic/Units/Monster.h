#pragma once

#include "GameLogic/Units/Unit.h"

namespace Tavro {

/// An enemy from the monster table. Besides its rotation it has timed skills, each used once after some seconds of combat.
/// Every boss has one that enrages it after a minute.
class Monster : public Unit {
public:
	/// `kind` is Monster, MonsterTutorial, MonsterRift, MonsterWorldBoss or MonsterTest.
	explicit Monster(Tavro::Dungeon &dungeon, ObjectClass kind = ObjectClass::Monster) : Unit(dungeon, kind) {}

	/// Sets the hit points of a boss that many players fight at once. Call it before loading.
	void InitBossHP(int64_t maxHP, int64_t curHP)
	{
		_initMaxHP = maxHP;
		_initCurHP = curHP;
	}
	/// Throws when the monster is loaded already.
	bool Load(uint64_t uid);
	void SetLevel(uint32_t level);
	/// Sets a world boss's HP to the value that the host reports. Other monsters ignore it.
	void OnUpdateCurHP(int64_t curHP);
	/// The key of a boss's enrage skill.
	std::string_view GetCrazySkillUidStr() const;

	const GameData::MonsterInfoSpec *Spec = nullptr;
	MonsterGrade Grade = MonsterGrade::None;
	bool IsBoss() const { return Grade == MonsterGrade::boss; }
	uint64_t GroupUid() const;

	struct InstantSkill {
		std::shared_ptr<Tavro::Skill> Skill;
		int32_t StartSec = 0;
		/// It is used in place of the unit's next action, without waiting for mana.
		bool IsInstant = false;
	};
	std::vector<InstantSkill> InstantSkills;
	void AddInstantSkill(std::shared_ptr<Skill> skill, int32_t startSec, bool isInstant);

	std::string Name() const override;
	std::string CharName() const override { return Name(); }
	float MoveSpeed() const override;
	std::shared_ptr<Skill> GetNextActiveSkill() override;
	std::shared_ptr<Skill> GetInstantSkill(bool isInstant) override;
	void OnEnterCombat(CombatLogNode &logNode) override;
	bool OnDeadCompletely(const EventParam &param, CombatLogNode &logNode) override;
	/// Two monsters of the tutorial die from the first skill that hits them.
	void OnBeingHit(const EventParam &param, CombatLogNode &logNode) override;

	using Unit::GetStat;
	/// A stat of a monster record at a level.
	static int64_t GetStat(GameData::StatType type, const GameData::MonsterInfoSpec &monster, uint32_t level, int32_t constValue);
	/// As above, in a dungeon that multiplies every stat but the attack speed by `strength`.
	static int64_t GetStat(GameData::StatType type, const GameData::MonsterInfoSpec &monster, uint32_t level, int32_t constValue,
	                       float strength);
	/// Its model; none when the data has no such monster or no model for it.
	static const GameData::ArtModelInfoSpec *GetModelSpec(uint64_t uid);
	static std::string GetModelName(uint64_t uid);
	/// The factor for the attribute powers of a dungeon's monsters.
	static float GetAttributeModifier(GameData::DungeonCriteriaType dungeonType, uint64_t stageUid, uint32_t grade);

private:
	static constexpr CombatErrorLog<CombatLogCategory::Monster> LogError{};

	int64_t _initMaxHP = 0, _initCurHP = 0;
};

} // namespace Tavro
