#pragma once

#include "GameLogic/Units/BindingStone.h"
#include "GameLogic/Units/Deck.h"
#include "GameLogic/Units/Equip.h"
#include "GameLogic/Units/PartyUnit.h"

namespace Tavro::DBSchema {
class DBCharacter;
}

namespace Tavro {

struct SharedCharInfo;

/// A player's character, built from the player's records: level, talents, equipment, collection book, binding stones and
/// a deck of skills with relics. Characters of the tutorial, the arena and the test dungeon differ only in a few rules, which
/// check the class of the object's id.
class Character : public PartyUnit {
public:
	/// `kind` is Character, CharacterTutorial, CharacterArena or CharacterTest.
	explicit Character(Tavro::Dungeon &dungeon, ObjectClass kind = ObjectClass::Character) : PartyUnit(dungeon, kind) {}

	/// Loads the base stats and the basic attack from the game data. Bonuses that were added to the stats before are kept.
	bool Load(uint64_t uid);
	bool Load(const DBSchema::DBCharacter &record);
	bool Load(const SharedCharInfo &record);
	/// Equips a deck. Returns false and changes nothing when it belongs to another character.
	bool LoadCombatSetting(const Deck *deck);

	int32_t Grade = 0;
	std::vector<std::shared_ptr<Skill>> RelicSkills, TalentSkills, EquipMainSkills, EquipSubSkills, BindingSkills;
	std::vector<std::shared_ptr<Equip>> Equips;

	std::string Name() const override;
	using Unit::GetSkill;
	/// The active skill at a position of the list, 0 to 3.
	Skill *GetSkill(int32_t index) const
	{
		return index >= 0 && index < 4 && size_t(index) < ActiveSkills.size() ? ActiveSkills[index].get() : nullptr;
	}
	/// The relic that is linked to the skill used last.
	Skill *GetCurRelicSkill() const;
	SkillActionLogNode *DoSkill(std::shared_ptr<Skill> skill, Unit &target, CombatLogNode &at) override;
	void ApplySkillEffect(SkillEffectInst &effect, CombatLogNode &logNode) override;
	void OnEnterCombat(CombatLogNode &logNode) override;
	void OnEnterCombatForSkill(CombatLogNode &logNode) override;
	bool OnDeadCompletely(const EventParam &param, CombatLogNode &logNode) override;

	/// What one talent point adds to a stat.
	static uint32_t GetCommonTalentStat(GameData::StatType type);
	/// The model of a character at a grade; none when the data has no such character or grade.
	static const GameData::ArtModelInfoSpec *GetModelSpec(uint64_t uid, int32_t grade);

private:
	static constexpr CombatErrorLog<CombatLogCategory::None> LogError{};

	/// Asks the host for a passive skill. Throws when it returns none.
	std::shared_ptr<Skill> CreatePassive(uint64_t skillUid);
	void LoadEquips(std::initializer_list<std::string_view> equipIds);
	void AddTalentSkill(uint64_t skillUid);
	void OnLoadInternal();
};

} // namespace Tavro
