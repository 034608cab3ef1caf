/*
 * Sets up a large, repeatable fight and runs it one simulation step at a time. AddRecords has to
 * come first, since it writes the game data and fills the decks that every Brawl shares. Begin
 * then builds the heroes, enters the dungeon and steps up to the start of combat, and each later
 * Step returns the log of one step. The base class calls back for the stage with its monsters and
 * for the places of the heroes.
 */
#pragma once

#include "GameLogic/TestWorld.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Character.h"
#include "GameLogic/Units/Monster.h"

namespace Tavro {

/// A fight of four characters with relics and full decks against five monsters, with all kinds of skills and effects at once:
/// casts, channels, area damage, damage over time, barriers, auras, crowd control, reflection and heals. It is as busy as fights
/// in the game get, and serves benchmarks and tests of the whole simulation.
class Brawl : public Dungeon {
public:
	/// With `isEndless` all units have so many HP that none dies.
	static void AddRecords(TestWorld &world, bool isEndless)
	{
		// Records refer to each other by name, so a renamed skill has to be changed in the decks,
		// the monsters' skill lists and Begin as well. Together they cover the kinds of work a
		// step can have: stacking effects, effects that tick, conditions, reactions to a hit, and
		// targets on both sides.
		world.Add(R"(
			active blow: onActiveType: 'DamageAtkFactor' baseAmount: 20 levelModifier: 1.5 apFactor: 1
			active bolt: onActiveType: 'DamageAtkFactor' baseAmount: 50 apFactor: 1.6 onFeature { featureCompUid: @keen }
			active storm: onActiveType: 'DamageAtkFactor' baseAmount: 10 apFactor: 0.6
			active bleed: onActiveType: 'DamageAtkFactor' apFactor: 0.2 stackable: true
			active shove: onActiveType: 'DamageDefFactor' baseAmount: 10 apFactor: 0.8
			active mend: onActiveType: 'HealAtkFactor' baseAmount: 100 apFactor: 1.2
			active sip: onActiveType: 'HealMaxHPPercent' apFactor: 0.01
			active stop: onActiveType: 'Interrupt'
			active purge: onActiveType: 'DispelBuff' baseAmount: 1
			active focus: onActiveType: 'RestoreNextMana' baseAmount: 1
			feature keen: featureType: 'Enhance' params: '{"enhanceType": "CritProb", "baseAbsolute": 0, "basePercent": 0.2}'
			condition wounded: conditionType: 'CurHPPercent' criteriaType: 'Target' params: '{"percent": 0.7, "compareType": "Under"}'
			condition rooted: conditionType: 'CheckContinuous' criteriaType: 'Target' params: '{"continuousUid": "wound"}'

			passive rage: passiveType: 'Stat' passiveSubType: 'ST_AttackPower' basePercent: 0.1 stackable: true
			passive zeal: passiveType: 'Enhance' passiveSubType: 'SkillDamage' basePercent: 0.15
			passive soft: passiveType: 'Enhance' passiveSubType: 'IncomingDamage' basePercent: -0.1
			passive hush: passiveType: 'Mez' passiveSubType: 'Stun'
			passive shell: passiveType: 'BarrierDamage' basePercent: 0.5 params: '{"absorbFactorType": "StAttackPower", "absorbFactor": 2.0}'
			passive thorns: passiveType: 'ReflectDamage' basePercent: 0.05
			passive thirst: passiveType: 'Vampiric' basePercent: 0.1

			effect rage: benefitType: 'Buff' duration: 6000 isDispel: true stackable: true initStack: 1 maxStack: 3 onPassive: @rage
			effect wound: benefitType: 'Debuff' groupType: 'Bleed' duration: 5000 tick: 1000 stackable: true initStack: 1 maxStack: 4 -> OnSkillEffectTick Target bleed
			effect hush: benefitType: 'Debuff' duration: 900 onPassive: @hush
			effect shell: benefitType: 'Buff' duration: 4000 onPassive: @shell
			effect lead: benefitType: 'Buff' onPassive: @zeal onPassive: @soft
			effect thorns: benefitType: 'Buff' onPassive: @thorns -> OnBeingHit Self sip wounded
			effect edge: benefitType: 'Buff' onPassive: @thirst

			skill attack: skillType: 'Attack' -> Target blow
			skill skill.common.crazy: -> Self rage
			skill slash: manaCost: 3 skillAttribute: SAT_Fire -> Target bolt, Target wound
			skill roar: manaCost: 2 -> FriendAll rage, EnemyAll storm rooted
			skill guard: manaCost: 3 -> FriendLowestHP shell, Target shove
			skill nova: skillType: 'Casting' castingTime: 900 manaCost: 4 skillAttribute: SAT_Ice -> EnemyAll storm, EnemyAll wound
			skill rain: skillType: 'Channeling' castingTime: 2000 channelingTick: 500 manaCost: 4 -> EnemyAll storm
			skill prayer: skillType: 'Casting' castingTime: 600 manaCost: 3 -> FriendTwoLowestHP mend
			skill kick: manaCost: 2 -> Target stop, Target shove, RandomEnemy hush
			skill spite: manaCost: 3 -> Target purge, Target bolt
			skill relic: skillType: 'Relic' manaCost: 1 onPassive { targetType: 'Self' skillCompUid: @edge } -> Self focus
			skill lead.passive: -> FriendAll lead
			skill thorns.passive: -> Self thorns
		)");
		// One line for each hero, split at the blanks in Begin. Each name needs a skill record
		// above; a name may appear twice, as prayer does.
		constexpr std::string_view decks[] = {"slash guard kick roar", "spite slash kick roar", "nova rain slash spite",
		                                      "prayer nova prayer guard"};
		// With the factor the first hero has 900,000,000 HP and the boss 1,500,000,000, far more
		// than the hits take off.
		const int64_t scale = isEndless ? 100'000 : 1;
		// The heroes go from sturdy to fragile. Hero 0 has 9000 HP, attack 700 and defence 900;
		// hero 3 has 5400 HP, attack 970 and defence 450, but evades more.
		for(int i = 0; i < 4; ++i) {
			const std::string key = "hero." + std::to_string(i);
			// The key is the level prefix followed by the level, such as hero.0.30. Begin sets
			// Level to 30, so both have to be changed together.
			world.Add<GameData::LevelInfoSpec>(
			    key + ".30", TavroString::Format("maxHP: {0} attackSpeed: {1} attackPower: {2} defence: {3} hit: 300 "
			                                     "evasion: {4} crit: 900 resilience: 200",
			                                     (9000 - i * 1200) * scale, 900 + i * 150, 700 + i * 90, 900 - i * 150, i * 200));
			// The ranges are 1, 3, 5 and 7, so some fight up close and some from afar. The classes
			// run from 1 to 4, the roles are 1, 2, 2, 2.
			world.Add<GameData::CharacterInfoSpec>(
			    key, TavroString::Format("name: '{0}' levelPrefix: '{0}' attackRange: {1} attackUid: @attack "
			                             "classType: {2} roleType: {3}",
			                             key, 1 + i * 2, i + 1, i < 2 ? i + 1 : 2));
		}
		// Foe 0 is the boss with slash, guard and the aura. The remainders by 2 and 3 mix the
		// skills of the others: foe 1 gets nova and kick, foe 3 nova and guard, foes 2 and 4 slash
		// and kick.
		for(int i = 0; i < 5; ++i)
			world.Add(TavroString::Format(
			    "monster foe.{0}: monsterGrade: '{1}' attackRange: {2} attackUid: @attack maxHP: {3} attackSpeed: {4} "
			    "attackPower: {5} defence: 700 hit: 200 crit: 500 skills: @{6} skills: @{7} skills: @{8}",
			    i, i ? "minion" : "boss", 1 + i, (i ? 5000 : 15000) * scale, 1100 + i * 130, i ? 500 : 900,
			    i % 2 ? "nova" : "slash", i % 3 ? "kick" : "guard", i ? "thorns.passive" : "lead.passive"));
		// Kept in a static member because there is no Brawl yet when the records are added. A
		// Begin without this would give the heroes empty decks.
		for(int i = 0; i < 4; ++i)
			Decks[i] = decks[i];
	}

	Brawl(TestHost &host, bool isLocal) : Dungeon(host, DungeonType::Dummy, ObjectClass::DungeonDummy) { IsLocal = isLocal; }

	/// Runs the dungeon up to the beginning of combat.
	void Begin(int seed)
	{
		std::vector<UnitPtr> heroes;
		for(int i = 0; i < 4; ++i) {
			auto hero = std::make_shared<Character>(*this);
			hero->Level = 30;
			hero->Load(UidOf("hero." + std::to_string(i)));
			Deck deck;
			// Skills enter the deck in the order of the names.
			std::istringstream names(Decks[i]);
			for(std::string name; names >> name;)
				deck.ActiveSkills.push_back(Skill::Create(UidOf(name), *hero));
			// There are four places for relics, of which only the first is taken.
			deck.RelicSkills = {Skill::Create(UidOf("relic"), *hero), nullptr, nullptr, nullptr};
			hero->LoadCombatSetting(&deck);
			// Heroes 0 and 2 bring the aura for the whole party, heroes 1 and 3 the thorns.
			hero->AddSkill(Skill::Create(UidOf(i % 2 ? "thorns.passive" : "lead.passive"), *hero));
			heroes.push_back(std::move(hero));
		}
		EnterDungeon(std::move(heroes), 1);
		UpdateState(_clock);
		// Each round advances the clock, and nothing but the state ends the loop. A change that
		// keeps the dungeon from reaching EnterCombat makes it run forever.
		while(State() != DungeonState::EnterCombat)
			Step();
		// Seeded only now, so that numbers drawn during the preparations have no influence. From
		// here on the seed decides the fight.
		Random.SetSeed(seed);
		Step();
	}
	std::shared_ptr<DungeonLogNode> Step()
	{
		// The clock moves by exactly one step, and the log of that step is handed to the caller.
		// If the update produced none, at(0) throws instead of returning an empty pointer.
		_clock += StepTime;
		UpdateState(_clock + 1, _steps);
		std::shared_ptr<DungeonLogNode> step = std::move(_steps.at(0));
		_steps.clear();
		return step;
	}

protected:
	// The number of the stage is ignored, so every stage has the same five monsters. They stand in
	// a row at y = 5 with x from -4 to 4.
	std::shared_ptr<Stage> CreateNewStage(uint64_t) override
	{
		auto stage = std::make_shared<Stage>(*this);
		for(int i = 0; i < 5; ++i) {
			auto monster = std::make_shared<Monster>(*this);
			monster->Load(UidOf("foe." + std::to_string(i)));
			monster->SetLevel(28);
			monster->InitStartPosition({float(i * 2 - 4), 5, 0, -1});
			stage->MonsterList.push_back(std::move(monster));
		}
		return stage;
	}
	void SetCharPositions(const std::vector<UnitPtr> &units) override
	{
		// Four heroes stand at x = -3, -1, 1 and 3 with y = -5, ten away from the row of monsters.
		// The last number has the opposite sign of theirs.
		for(size_t i = 0; i < units.size(); ++i)
			units[i]->InitStartPosition({float(i) * 2 - 3, -5, 0, 1});
	}

private:
	// Shared by all instances and replaced by each call of AddRecords.
	static inline std::string Decks[4];
	uint64_t _clock = 1'000'000;
	// Empty between two steps, so that its first entry is the one the current step wrote.
	std::vector<std::shared_ptr<DungeonLogNode>> _steps;
};

} // namespace Tavro
