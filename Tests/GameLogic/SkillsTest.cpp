/*
 * Runs small fights to check what skills, effects, passives, features and conditions do. A test
 * writes its records as text, lets Ring::AddRecords add the six units, and runs a Ring for a
 * number of steps. It then compares the log rows and the changes left on the units, or looks at
 * single fields of a unit. The records must be loaded before AddRecords, which looks up the skills
 * that exist for the monsters. Exact damage numbers depend on the seed that Ring::Begin sets, so
 * another order of random draws changes them.
 */
#include "GameLogic/Ring.h"

#include "GameLogic/Skills/FollowingSkillComp.h"
#include "Utils/TavroException.h"

#include <gmock/gmock.h>

#include <map>

namespace Tavro {
namespace {

/// The skills of a fight, and the expected results of `Ring::Happened` and `Ring::Left`.
struct Case {
	std::string Records, Happened, Left;
	// Counted from the beginning of combat. Six are enough for an instant skill, which is applied
	// two steps after its use. Cases with casts, channels or durations need more.
	int Steps = 6;
};

// Plays each case in a world and ring of its own, so no record, unit or log row carries over to
// the next one. The records are printed on failure, because the cases have no names.
void Check(std::initializer_list<Case> cases)
{
	for(const Case &one : cases) {
		TestWorld world;
		world.Add(one.Records);
		// This has to follow the test's own records: a monster gets its skills from the keys found
		// here, so a skill added later would be left out of the monster's record.
		Ring::AddRecords(world);
		TestHost host;
		Ring ring(host);
		ring.Fight(one.Steps);
		EXPECT_EQ(ring.Happened(), one.Happened) << one.Records;
		EXPECT_EQ(ring.Left(), one.Left) << one.Records;
		// Messages that begin with LoadCombatSetting are dropped before the check. Any other
		// complaint fails the case, even when the fight itself went as expected.
		std::erase_if(TestWorld::Complaints, [](const std::string &text) { return text.starts_with("LoadCombatSetting"); });
		EXPECT_THAT(TestWorld::Complaints, testing::IsEmpty()) << one.Records;
	}
}

// Covers damage from attack power, defence, HP shares and other damage. The reasoning for the HP
// shares: those of Orc are taken from Ann's 1000 HP, while Ann's on a monster leave no row at all.
TEST(Skills, Damage)
{
	// Some numbers in order. Half of 1000 HP is 500, and half of the 500 then missing is 250,
	// which leaves 250. The echo deals half of the 98 before it, so Orc ends at 1000 - 98 - 49 =
	// 853. In the drain case Orc first drops to 500 without a log row, takes 0.2 * 1000 = 200 from
	// Ann and gets back half of that, which makes 600.
	Check({
	    // 100 against a defence of 200 at level 10 is 83; five percent up or down.
	    {R"(active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        skill Ann: -> Target hit)",
	     "Ann Damage 98 to Orc", "Orc 902"},
	    {R"(active hit: onActiveType: 'DamageDefFactor' baseAmount: 20 apFactor: 1
	        skill Ann: -> Target hit)",
	     "Ann Damage 177 to Orc", "Orc 823"},
	    // Damage by a percentage of HP has no effect on monsters.
	    {R"(active hit: onActiveType: 'DamageMaxHPPercent' apFactor: 0.1
	        skill Orc: -> Target hit
	        skill Ann: -> Target hit)",
	     "Orc Damage 100 to Ann", "Ann 900"},
	    {R"(active half: onActiveType: 'DamageCurHPPercent' apFactor: 0.5
	        active rest: onActiveType: 'DamageReducedHPPercent' apFactor: 0.5
	        skill Orc: -> Target half, Target rest)",
	     "Orc Damage 500 to Ann; Orc Damage 250 to Ann", "Ann 250"},
	    {R"(active hit: onActiveType: 'DamageMaxHPPercentWorldBoss' apFactor: 0.1
	        skill Orc: -> EnemyAll hit
	        skill Ann: -> Self hit)",
	     "Orc Damage 100 to Ann; Orc Damage 50 to Bob; Orc Damage 80 to Cid", "Ann 900; Bob 450; Cid 720"},
	    {R"(active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        active echo: onActiveType: 'DamageSkillOutput' apFactor: 0.5
	        effect edge: -> OnActiveHit Target echo
	        skill Ann.passive: -> Self edge
	        skill Ann: -> Target hit)",
	     "Ann Damage 98 to Orc; Ann Damage 49 to Orc", "Ann [edge]; Orc 853"},
	    {R"(active half: onActiveType: 'ChangeCurHPPercentSelf' apFactor: 0.5
	        active drain: onActiveType: 'DrainDamageHPPercent' apFactor: 0.2 params: '{"drainFactor": 0.5}'
	        skill Orc: -> Self half, Target drain)",
	     "Orc Damage 200 to Ann; Orc Heal 100 to Orc", "Ann 800; Orc 600"},
	});
}

// Covers heals, mana, interruption and summoning. An amount that can't be applied in full shows in
// the rows as the part that was applied and the part that was asked for, such as 0/3 for Cid, who
// has no skill that costs mana.
TEST(Skills, HealsManaAndTheRest)
{
	// Ann falls to 300, gets 50 + 100 * 1 = 150 and then a tenth of her maximum, so she has 550. A
	// factor of 1.5 for the HP change does nothing. Bob ends with 2 mana because his basic attack
	// adds one to the 3 he is given, before or after Elf takes 2. Orc asks for 5 but gets the 3
	// that Ann has. The row for Elf's cancelled cast appears although Elf is immune, and the
	// damage to Bob shows that the cast went on. Bob's cast gives the Pups time to appear.
	Check({
	    {R"(active low: onActiveType: 'ChangeCurHPPercentSelf' apFactor: 0.3
	        active heal: onActiveType: 'HealAtkFactor' baseAmount: 50 apFactor: 1
	        active share: onActiveType: 'HealMaxHPPercent' apFactor: 0.1
	        skill Ann: -> Self low, Self heal, Self share)",
	     "Ann Heal 150 to Ann; Ann Heal 100 to Ann", "Ann 550"},
	    {R"(active low: onActiveType: 'ChangeCurHPPercentSelf' apFactor: 1.5
	        skill Ann: -> Self low, Target low)",
	     "", ""},
	    {R"(active give: onActiveType: 'RestoreMana' baseAmount: 3
	        active take: onActiveType: 'ConsumeMana' baseAmount: 2
	        skill Ann: -> FriendAllButSelf give
	        skill Bob: manaCost: 9
	        skill Elf: -> Target take)",
	     "Ann RestoreMana(3/3) to Bob; Ann RestoreMana(0/3) to Cid; Elf ConsumeMana(-2/2) to Bob", "Bob mana 2"},
	    {R"(active give: onActiveType: 'RestoreNextMana' baseAmount: 3
	        active take: onActiveType: 'AbsorbMana' baseAmount: 5
	        skill Ann: -> Self give
	        skill Orc: -> Target take)",
	     "Ann RestoreNextMana(3/3) to Ann; Orc Absorbe(-3->3/5) to Ann", "Orc mana 3"},
	    {R"(active cheap: onActiveType: 'DecreaseManaCostSelf' baseAmount: 2
	        skill Ann: -> Self cheap, Target cheap)",
	     "Ann DecreaseManaCost(-2/2) to Ann", ""},
	    {R"(active stop: onActiveType: 'Interrupt'
	        active hit: onActiveType: 'DamageMaxHPPercent' apFactor: 0.1
	        skill Ann: -> Target stop
	        skill Bob: -> Target stop
	        skill Orc: skillType: 'Casting' castingTime: 2000 -> Target hit
	        skill Elf: skillType: 'Casting' castingTime: 2000 isImmune: true -> Target hit)",
	     "Ann Casting Canceled Orc ; Bob Casting Canceled Elf ; Elf Damage 50 to Bob", "Bob 450", 14},
	    {R"(active call: onActiveType: 'Summon' params: '["Pup", "Pup"]'
	        effect mark: benefitType: 'Debuff'
	        monster Pup: monsterGrade: 'minion' attackRange: 100 attackUid: @idle maxHP: 10 attackSpeed: 100000
	        skill Orc: -> Self call
	        skill Ann: -> Self call
	        skill Bob: skillType: 'Casting' castingTime: 600 -> EnemyAll mark)",
	     "Bob AddContinuous mark to Orc; Bob AddContinuous mark to Elf; Bob AddContinuous mark to Imp; "
	     "Bob AddContinuous mark to Pup; Bob AddContinuous mark to Pup",
	     "Orc [mark]; Elf [mark]; Imp [mark]; Pup [mark]; Pup [mark]", 9},
	});
}

// Covers effects that are removed, worn down, stolen or prolonged. The number in a row is the
// count of stacks or effects concerned, and an effect whose last stack goes is also reported with
// RemoveContinuous.
TEST(Skills, DispelsAndStolenEffects)
{
	// Without isDispel an effect stays, as oath does, while rage loses 2 of its 3 stacks. The
	// steal of 3 takes both stacks of Orc and one of Elf, and is logged in a single row. With
	// isEachTarget there is a row for each target instead, even for those with nothing to take. In
	// the last case slow is found by its uid and cut by its group. Weak matches neither, so it is
	// the one that runs out within the seven steps.
	Check({
	    {R"(effect rage: benefitType: 'Buff' isDispel: true stackable: true initStack: 3 maxStack: 3
	        effect oath: benefitType: 'Buff'
	        active calm: onActiveType: 'DispelBuff' baseAmount: 2
	        skill Orc.passive: -> Self oath, Self rage
	        skill Ann: -> Target calm)",
	     "Ann Dispel Count(2) to Orc", "Orc [oath] [rage]"},
	    {R"(effect slow: benefitType: 'Debuff' isDispel: true
	        active cure: onActiveType: 'DispelDebuff' baseAmount: 1
	        skill Ann: -> Target slow
	        skill Orc: -> Self cure)",
	     "Ann AddContinuous slow to Orc; Orc Dispel Count(1) to Orc; Ann RemoveContinuous slow to Orc", ""},
	    {R"(effect guard: benefitType: 'Buff' isDispel: true stackable: true initStack: 3 maxStack: 3 -> OnBeingHit Self wear
	        active wear: onActiveType: 'DispelSelfContinuous' baseAmount: 1
	        active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        skill Orc.passive: -> Self guard
	        skill Ann: -> Target hit)",
	     "Ann Damage 98 to Orc; Orc Dispel Count(1) to Orc", "Orc 902 [guard 2]"},
	    {R"(effect rage: benefitType: 'Buff' isDispel: true stackable: true initStack: 3 maxStack: 5
	        active steal: onActiveType: 'AbsorbBuff' baseAmount: 2 isEachTarget: true
	        skill Orc.passive: -> Self rage
	        skill Ann: -> Target steal)",
	     "Ann Absorb Count(2) to Orc", "Ann [rage 2]; Orc [rage]"},
	    // The limit is for all targets together. The caster gets all stacks in one effect.
	    {R"(effect rage: benefitType: 'Buff' isDispel: true stackable: true initStack: 2 maxStack: 5
	        active steal: onActiveType: 'AbsorbBuff' baseAmount: 3 params: '{"uid": "rage"}'
	        skill Orc.passive: -> Self rage
	        skill Elf.passive: -> Self rage
	        skill Ann: -> EnemyAll steal)",
	     "Ann Absorb Count(3) to Orc; Orc RemoveContinuous rage to Orc", "Ann [rage 3]; Elf [rage]"},
	    {R"(effect slow: benefitType: 'Debuff' isDispel: true
	        active bear: onActiveType: 'AbsorbDebuff' baseAmount: 1 isEachTarget: true
	        skill Orc: -> Target slow
	        skill Elf: -> EnemyAll bear)",
	     "Orc AddContinuous slow to Ann; Elf Absorb Count(1) to Ann; Elf Absorb Count(0) to Bob; Elf Absorb Count(0) to Cid; "
	     "Orc RemoveContinuous slow to Ann",
	     "Elf [slow]"},
	    {R"(effect slow: benefitType: 'Debuff' duration: 900
	        effect weak: benefitType: 'Debuff' duration: 900
	        effect cut: benefitType: 'Debuff' duration: 900 groupType: 'Bleed'
	        active longer: onActiveType: 'ChangeContinuousDuration' baseAmount: 600 params: '{"continuousUid": "slow"}'
	        active deeper: onActiveType: 'ChangeContinuousDuration' baseAmount: 600 params: '{"groupType": "Bleed"}'
	        skill Ann: -> Target slow, Target weak, Target cut
	        skill Bob: -> EnemyAll longer, EnemyAll deeper)",
	     "Ann AddContinuous slow to Orc; Ann AddContinuous weak to Orc; Ann AddContinuous cut to Orc; "
	     "Bob ChangeDuration 600(1) to Orc; Bob ChangeDuration 600(0) to Elf; Bob ChangeDuration 600(0) to Imp; "
	     "Bob ChangeDuration 600(1) to Orc; Bob ChangeDuration 600(0) to Elf; Bob ChangeDuration 600(0) to Imp; "
	     "Ann RemoveContinuous weak to Orc",
	     "Orc [slow] [cut]", 7},
	});
}

// Covers features, which alter a single skill component. The heals use one feature each. The hits
// are played twice, with a plain and with a featured component, to show that the difference comes
// from the feature. The last case looks at the moment at which a feature takes effect.
TEST(Skills, Features)
{
	// The result of a heal of 100 with a feature.
	const std::pair<const char *, int> heals[] = {
	    {R"('AmplifyingOutput' params: '{"factor": 0.5}')", 150},
	    {R"('Enhance' params: '{"enhanceType": "Heal", "baseAbsolute": 0, "basePercent": 0.5}')", 250},
	    {R"('Enhance' params: '{"enhanceType": "Heal", "baseAbsolute": 30, "basePercent": 0.0}')", 30},
	    {R"('Force' params: '{"forceType": "Critical"}')", 150},
	    {R"('Drain' params: '{"factor": 0.5}')", 100}};
	// Ann first drops to 100 HP, so there is room for the largest heal of 250 and her final HP is
	// 100 + heal. The Enhance feature with 0.5 yields 100 * (1 + 1.5) = 250, and with a percentage
	// of 0 just its absolute 30. A critical heal is half as large again, and Drain leaves a heal
	// as it is.
	for(const auto &[feature, heal] : heals)
		Check({{std::string("feature more: featureType: ") + feature + R"(
		         active low: onActiveType: 'ChangeCurHPPercentSelf' apFactor: 0.1
		         active heal: onActiveType: 'HealAtkFactor' baseAmount: 100 onFeature { featureCompUid: @more }
		         skill Ann: -> Self low, Self heal)",
		        TavroString::Format("Ann Heal {0} to Ann", heal), TavroString::Format("Ann {0}", 100 + heal)}});

	// Ann's hit while a unit has an effect, without and with a feature.
	struct {
		// Bearer is the unit that has the passive from the start. Passive and Feature are pasted
		// after "passiveType:" and "featureType:", so they may bring further fields along. Without
		// and With are the expected rows of the two fights.
		const char *Bearer, *Passive, *Feature, *Without, *With;
	} const hits[] = {
	    {"Orc", "'Enhance' passiveSubType: 'EvasionProb' basePercent: 1", R"('Force' params: '{"forceType": "Hit"}')",
	     "Ann Damage 0 to Orc", "Ann Damage 98 to Orc"},
	    {"Orc", "'Immune' passiveSubType: 'Damage'", R"('Ignore' params: '{"ignoreType": "Immune"}')", "Ann Damage Immune to Orc",
	     "Ann Damage 98 to Orc"},
	    {"Orc", R"('BarrierDamage' basePercent: 0.5 params: '{"absorbFactorType": "StMaxHp", "absorbFactor": 0.1}')",
	     R"('Ignore' params: '{"ignoreType": "Barrier"}')", "Ann Damage 49 to Orc", "Ann Damage 98 to Orc"},
	    {"Orc", "'ReflectDamage' basePercent: 0.5", R"('Ignore' params: '{"ignoreType": "Event"}')",
	     "Ann Damage 98 to Orc; Orc ReflectDamage is ACTIVE to Orc; Orc Damage 49 to Ann", "Ann Damage 98 to Orc"},
	    {"Ann", "'Enhance' passiveSubType: 'CritProb' basePercent: 1", R"('Ignore' params: '{"ignoreType": "Critical"}')",
	     "Ann Damage 147 to Orc", "Ann Damage 98 to Orc"},
	    {"Ann", "'Enhance' passiveSubType: 'CritProb' basePercent: 1", R"('Ignore' params: '{"ignoreType": "Enhance"}')",
	     "Ann Damage 147 to Orc", "Ann Damage 98 to Orc"},
	    {"Ann", "'Taunt'", R"('Drain' params: '{"factor": 0.5}')", "Ann Damage 98 to Orc",
	     "Ann Damage 98 to Orc; Ann Heal 49 to Ann"},
	};
	// The usual hit is 98. The barrier of 0.1 * 1000 = 100 takes half of it, the reflection
	// returns 49, and a critical hit makes 147. Taunt on Ann changes nothing here and merely fills
	// the place of the passive. Drain logs its heal of 49 although Ann has lost no HP.
	for(const auto &hit : hits)
		for(const bool isFeatured : {false, true}) {
			TestWorld world;
			// Doubled braces stand for single ones in the formatted text, which the nested
			// onFeature message needs. Both components are defined in either fight, and Ann's
			// skill names the one to use.
			world.Add(TavroString::Format(R"(
				feature more: featureType: {0}
				passive way: passiveType: {1}
				effect way: onPassive: @way
				active plain: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
				active featured: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1 onFeature {{ featureCompUid: @more }}
				skill {2}.passive: -> Self way
				skill Ann: -> Target {3})",
			                              hit.Feature, hit.Passive, hit.Bearer, isFeatured ? "featured" : "plain"));
			Ring::AddRecords(world);
			TestHost host;
			Ring ring(host);
			ring.Fight(6);
			EXPECT_EQ(ring.Happened(), isFeatured ? hit.With : hit.Without) << hit.Passive;
		}

	// The feature runs after the defence is calculated, so it takes effect from the second application on.
	Check({{R"(feature pierce: featureType: 'Ignore' params: '{"ignoreType": "Defence", "ignoreFactor": 0.0}'
	           condition twice: countable: true conditionType: 'CheckContinuousSelf' criteriaType: 'Self'
	           active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1 onFeature { featureCompUid: @pierce }
	           effect two: stackable: true initStack: 2 maxStack: 2
	           skill Ann.passive: -> Self two
	           skill Ann: -> Target hit twice)",
	        "Ann Damage 122 to Orc; Ann Damage 122 to Orc", "Ann [two 2]; Orc 780"}});
}

// Covers passives, which work through the effect that carries them. The first cases are about
// stats and heals, followed by crowd control, immunity, barriers, transferred damage, damage over
// time, converted damage and the rescue from death.
TEST(Skills, Passives)
{
	// With three stacks the stackable passive counts three times, 1000 + 3 * 10, and the other
	// ones once. Defence gains half of the raised maximum HP: 200 + 515 = 715. The heal of 1472
	// equals 1000 * (1 + 0.1 + 1.2) * 0.8 * 0.8. The cast heals 50 + 600 + 100 = 750. Of a
	// transferred 49, a fifth is dropped and the remaining 39 is split between two units, 19 each.
	// Without reduction the two share 49 as barriers of 24. A rescue leaves 0.3 * 1000 = 300 HP.
	Check({
	    {R"(passive might: passiveType: 'Stat' passiveSubType: 'ST_AttackPower' basePercent: 0.5
	        passive tough: passiveType: 'Stat' passiveSubType: 'ST_MaxHP' baseAbsolute: 10 stackable: true
	        passive wall: passiveType: 'Stat' passiveSubType: 'ST_Defence' basePercent: 0.5 params: '{"statType": "StMaxHp"}'
	        effect all: stackable: true initStack: 3 maxStack: 3 onPassive: @might onPassive: @tough onPassive: @wall
	        skill Ann.passive: -> Self all)",
	     "", "Ann MaxHP 1030 AttackPower 150 Defence 715 [all 3]"},
	    // 1000 * 1.2 by the feature, and * (1 + 0.1) * 0.8 * 0.8 by effects, with rounding.
	    {R"(feature fifth: featureType: 'Enhance' params: '{"enhanceType": "Heal", "baseAbsolute": 0, "basePercent": 0.2}'
	        passive tenth: passiveType: 'Enhance' passiveSubType: 'Heal' basePercent: 0.1
	        passive less: passiveType: 'Enhance' passiveSubType: 'Heal' basePercent: -0.2 stackable: true
	        effect both: stackable: true initStack: 2 maxStack: 2 onPassive: @tenth onPassive: @less
	        active heal: onActiveType: 'HealAtkFactor' baseAmount: 1000 onFeature { featureCompUid: @fifth }
	        skill Ann.passive: -> Self both
	        skill Ann: -> Self heal)",
	     "Ann Heal 1472 to Ann", "Ann [both 2]"},
	    // Scaled by the skill's casting time, one point for each millisecond, and by a tenth of the caster's HP.
	    {R"(passive slow: passiveType: 'Enhance' passiveSubType: 'Heal' baseAbsolute: 1 params: '{"skillFactorType": "CastingTime"}'
	        passive large: passiveType: 'Enhance' passiveSubType: 'IncomingHeal' basePercent: 0.1 params: '{"statType": "StMaxHp"}'
	        effect both: onPassive: @slow onPassive: @large
	        active heal: onActiveType: 'HealAtkFactor' baseAmount: 50
	        skill Ann.passive: -> Self both
	        skill Ann: skillType: 'Casting' castingTime: 600 -> Self heal)",
	     "Ann Heal 750 to Ann", "Ann [both]", 8},
	    // Crowd control cancels its target's cast.
	    {R"(passive stun: passiveType: 'Mez' passiveSubType: 'Stun'
	        effect stun: benefitType: 'Debuff' duration: 900 onPassive: @stun
	        active hit: onActiveType: 'DamageMaxHPPercent' apFactor: 0.1
	        skill Ann: -> Target stun
	        skill Orc: skillType: 'Casting' castingTime: 900 -> Target hit)",
	     "Ann AddContinuous stun to Orc; Ann Mez(Stun) is ACTIVE to Orc", "Orc Stun [stun]", 5},
	    {R"(passive sleep: passiveType: 'Mez' passiveSubType: 'Sleep'
	        effect sleep: benefitType: 'Debuff' onPassive: @sleep
	        active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        skill Ann: -> Target sleep
	        skill Cid: -> EnemyAll hit)",
	     "Ann AddContinuous sleep to Orc; Ann Mez(Sleep) is ACTIVE to Orc; Cid Damage 98 to Orc; Ann RemoveContinuous sleep to "
	     "Orc; "
	     "Cid Damage 105 to Elf; Cid Damage 101 to Imp; Ann RemoveContinuous sleep to Orc",
	     "Orc 902; Elf 395; Imp 699"},
	    {R"(passive calm: passiveType: 'Immune' passiveSubType: 'Debuff'
	        passive clear: passiveType: 'Immune' passiveSubType: 'Mez'
	        passive stun: passiveType: 'Mez' passiveSubType: 'Stun'
	        effect calm: onPassive: @calm
	        effect clear: onPassive: @clear
	        effect stun: benefitType: 'Debuff' onPassive: @stun
	        effect slow: benefitType: 'Debuff'
	        skill Orc.passive: -> Self calm
	        skill Elf.passive: -> Self clear
	        skill Ann: -> EnemyAll slow, EnemyAll stun)",
	     "Ann slow Immune to Orc; Ann AddContinuous slow to Elf; Ann AddContinuous slow to Imp; Ann stun Immune to Orc; "
	     "Ann stun Immune to Elf; Ann AddContinuous stun to Imp; Ann Mez(Stun) is ACTIVE to Imp",
	     "Orc [calm]; Elf [clear] [slow]; Imp Stun [slow] [stun]"},
	    // (20 + 1000 * 0.1) * 1.5
	    {R"(passive shell: passiveType: 'BarrierDamage' baseAbsolute: 20 basePercent: 1 params: '{"absorbFactorType": "StMaxHp", "absorbFactor": 0.1}'
	        passive thick: passiveType: 'Enhance' passiveSubType: 'Barrier' basePercent: 0.5
	        effect shell: onPassive: @shell
	        effect thick: onPassive: @thick
	        active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        skill Ann.passive: -> Self thick
	        skill Ann: -> Self shell
	        skill Orc: -> Target hit
	        skill Elf: -> EnemyAll hit)",
	     "Ann AddContinuous shell to Ann; Ann Barrier(180) is ACTIVE to Ann; Orc Damage 0 to Ann; Elf Damage 23 to Ann; "
	     "Ann RemoveContinuous shell to Ann; Elf Damage 101 to Bob; Elf Damage 99 to Cid; Ann RemoveContinuous shell to Ann",
	     "Ann 977 [thick]; Bob 399; Cid 701"},
	    {R"(passive share: passiveType: 'TransferDamage' basePercent: 0.5 params: '{"target": "FriendAllButSelf", "skillCompUid": "bear", "reduceRate": 0.2}'
	        active bear: onActiveType: 'DamageTransfered'
	        effect share: onPassive: @share
	        active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        skill Orc.passive: -> Self share
	        skill Ann: -> Target hit)",
	     "Ann Damage 49 to Orc; Orc TransferDamage(39/49) is ACTIVE to Orc; Orc Damage 19 to Elf; Orc Damage 19 to Imp",
	     "Orc 951 [share]; Elf 481; Imp 781"},
	    {R"(passive share: passiveType: 'TransferDamage' basePercent: 0.5 params: '{"target": "FriendAllButSelf", "skillCompUid": "shell"}'
	        passive shell: passiveType: 'BarrierDamageByTransferDamage' basePercent: 1
	        effect shell: onPassive: @shell
	        effect share: onPassive: @share
	        active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        skill Orc.passive: -> Self share
	        skill Ann: -> Target hit)",
	     "Ann Damage 49 to Orc; Orc TransferDamage(49/49) is ACTIVE to Orc; Orc AddContinuous shell to Elf; "
	     "Orc AddContinuous shell to Imp; Orc Barrier(24) is ACTIVE to Elf; Orc Barrier(24) is ACTIVE to Imp",
	     "Orc 951 [share]; Elf barrier 24 [shell]; Imp barrier 24 [shell]"},
	    {R"(active bleed: onActiveType: 'DamageTransferedDOT' apFactor: 1 baseAmount: 100
	        effect wound: benefitType: 'Debuff' duration: 900 tick: 300 -> OnSkillEffectTick Target bleed
	        skill Ann: -> Target wound)",
	     "Ann AddContinuous wound to Orc; Ann Damage 61 to Orc; Ann Damage 61 to Orc; Ann Damage 61 to Orc; Ann RemoveContinuous "
	     "wound to Orc",
	     "Orc 817", 8},
	    {R"(passive pure: passiveType: 'ConvertToTrueDamage' basePercent: 0.5
	        passive thirst: passiveType: 'Vampiric' basePercent: 0.5
	        effect pure: onPassive: @pure onPassive: @thirst
	        active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
	        skill Ann.passive: -> Self pure
	        skill Ann: -> Target hit)",
	     "Ann Damage 49 to Orc; Ann ConvertToTrueDamge is ACTIVE to Orc; Ann Damage 49 to Orc; Ann Vampiric is ACTIVE to Ann; "
	     "Ann Heal 24 to Ann",
	     "Ann [pure]; Orc 902"},
	    {R"(passive life: passiveType: 'SaveFromDeath' basePercent: 0.3
	        effect life: stackSpend: 1 onPassive: @life
	        active low: onActiveType: 'ChangeCurHPPercentSelf' apFactor: 0.01
	        active hit: onActiveType: 'DamageAtkFactor' baseAmount: 200 apFactor: 1
	        skill Orc.passive: -> Self life
	        skill Elf: -> Self low
	        skill Orc: -> Self low
	        skill Ann: skillType: 'Casting' castingTime: 600 -> EnemyAll hit)",
	     "Ann Damage 270 to Orc; Orc SaveFromDeath(0) is ACTIVE to Orc; Ann Damage 290 to Elf; Ann Damage 279 to Imp; "
	     "Orc RemoveContinuous life to Orc",
	     "Orc 300; Elf 0; Imp 521", 9},
	});
}

// Checks the order and the step of each event in an effect's life, then how repeated applications
// of one effect add up.
TEST(Skills, EffectsLiveAsTheirRecordsSay)
{
	// Each event in the effect's life triggers a heal of another name. The result lists these names with the effect's steps.
	const std::pair<const char *, const char *> lives[] = {
	    {"duration: 900", "apply:1 enter:1 max:1 over:3 exit:3 "},
	    {"duration: 900 tick: 300", "apply:1 enter:1 max:1 tick:1 tick:2 tick:3 over:3 exit:3 "},
	    {"duration: 3000 tick: 1000 maxStack: 2", "apply:1 enter:1 tick:4 tick:7 tick:10 over:10 exit:10 "},
	    // Ticks shorter than a step catch up until their timer wraps around. Without a tick length there is one tick after a
	    // second.
	    {"duration: 1500 tick: 200 maxStack: 2", "apply:1 enter:1 tick:1 tick:2 tick:3 over:5 exit:5 "},
	    {"duration: 1500 maxStack: 2", "apply:1 enter:1 tick:4 over:5 exit:5 "},
	    {"tick: 900 maxStack: 2", "apply:1 enter:1 tick:1 tick:3 tick:6 tick:9 tick:12 "},
	    // Each reaction costs a stack.
	    {"duration: 9000 stackSpend: 1 initStack: 2 maxStack: 3", "apply:1 enter:1 break:1 exit:1 "},
	    {"duration: 9000 initStack: 0", "apply:1 enter:1 break:1 exit:1 "}};
	// Pairs the name of a heal with the last part of its event, so "max" belongs to
	// OnSkillEffectMaxStack. The order here is the order of the entries in the effect, not that of
	// the expected events.
	constexpr const char *marks[][2] = {{"apply", "Apply"}, {"enter", "Enter"},       {"max", "MaxStack"}, {"tick", "Tick"},
	                                    {"break", "Break"}, {"over", "DurationOver"}, {"exit", "Exit"}};
	// The trace in short: an effect with stackSpend 1 and two stacks reacts to Apply and to Enter,
	// which uses up both, so Break and Exit follow in the same step. Where no maxStack is given,
	// the first application already reaches the maximum. With a maxStack of 2 the event "max"
	// stays away.
	for(const auto &[fields, expected] : lives) {
		TestWorld world;
		std::string events;
		for(const auto &[mark, event] : marks) {
			world.Add(TavroString::Format("active {0}: onActiveType: 'HealAtkFactor' baseAmount: 1", mark));
			// The entries are joined by commas, with none before the first.
			events += TavroString::Format("{0} OnSkillEffect{1} Self {2}", events.empty() ? "" : ",", event, mark);
		}
		world.Add(TavroString::Format("effect life: {0} ->{1}\n skill Ann: -> Self life", fields, events));
		Ring::AddRecords(world);
		TestHost host;
		Ring ring(host);
		ring.Fight(16);
		std::string seen;
		// Stays negative until the first heal appears. That step then counts as 1, so the expected
		// numbers don't depend on when Ann uses her skill.
		int begin = -1;
		for(int step = 0; step < int(ring.Records.size()); ++step) {
			int32_t index = 0;
			// Each heal component bears the name of its event, so the name in the log row tells
			// which event was raised. Several events of one step keep the order of the log.
			for(const CombatLogData &row : ring.Records[step]->CombatLogNode->GetLogs(DataBridge(), index))
				if(const auto *heal = row.Node->As<HealSkillCompLogNode>()) {
					begin = begin < 0 ? step : begin;
					seen += TavroString::Format("{0}:{1} ", heal->GetName(), step - begin + 1);
				}
		}
		EXPECT_EQ(seen, expected) << fields;
	}

	// Ann applies the effect to herself four times.
	const std::pair<const char *, const char *> stacks[] = {
	    {"", "Ann [rage]"}, {"stackable: true maxStack: 3", "Ann [rage 3]"}, {"unique: true", "Ann [rage] [rage] [rage] [rage]"}};
	// The cast of one millisecond lets Ann use the skill four times in 24 steps, and the long
	// duration keeps the effect alive meanwhile. A plain effect remains single, a stackable one
	// stops at its maxStack of 3 although four were applied, and a unique one exists four times
	// side by side.
	for(const auto &[fields, left] : stacks)
		Check({{"effect rage: duration: 90000 " + std::string(fields) +
		            "\n skill Ann: skillType: 'Casting' castingTime: 1 -> Self rage",
		        "Ann AddContinuous rage to Ann; Ann AddContinuous rage to Ann; Ann AddContinuous rage to Ann; Ann AddContinuous "
		        "rage to Ann",
		        left, 24}});
}

// Checks single conditions, then groups of conditions, and finally conditions that look at the
// result or the type of a skill. A countable condition yields a number, and the entry it guards is
// applied that many times.
TEST(Skills, Conditions)
{
	// Ann has half of her HP and two stacks of a buff. Her skill adds as many marks to Orc as the condition counts.
	struct {
		// Params holds the inside of a JSON object without its braces. Count is the number of
		// marks that Orc should receive, where 0 means that the condition fails.
		const char *Type, *Criteria, *Params;
		int Count;
	} const cases[] = {
	    {"DungeonType", "", R"("dungeonType": "Dummy")", 1},
	    {"DungeonType", "", R"("dungeonType": "Arena")", 0},
	    {"DungeonTime", "", R"("dungeonTime": 1201)", 1},
	    {"DungeonTime", "", R"("dungeonTime": 1200)", 0},
	    {"DungeonTime", "", "", 0},
	    {"RoleType", "Caster", R"("roleType": "RT_Tanker")", 1},
	    {"RoleType", "Target", R"("roleType": "RT_Tanker")", 0},
	    {"ClassType", "Self", R"("classType": "CT_Warrior")", 1},
	    {"ClassType", "Self", R"("classType": "CT_Mage")", 0},
	    {"ClassType", "Summoner", "", 0},
	    {"CurHPPercent", "Self", R"("percent": 0.5, "compareType": "Under")", 1},
	    {"CurHPPercent", "Self", R"("percent": 0.5, "compareType": "Over")", 1},
	    {"CurHPPercent", "Self", R"("percent": 0.5)", 1},
	    {"CurHPPercent", "Target", R"("percent": 0.5, "compareType": "Under")", 0},
	    {"CurHPPercent", "Target", R"("percent": 1, "compareType": "Under")", 0},
	    {"Immune", "Self", R"("immuneType": "Interrupt")", 1},
	    {"Immune", "Self", R"("immuneType": "Debuff")", 0},
	    {"Mez", "Target", R"("mezType": "All")", 1},
	    {"Mez", "Target", R"("mezType": "Stun")", 0},
	    {"Barrier", "Target", "", 1},
	    {"Barrier", "Self", "", 0},
	    {"CheckContinuous", "Self", R"("benefitType": "Buff", "isDispel": "False", "isOwner": "True", "continuousUid": "past")",
	     2},
	    {"CheckContinuous", "Self", R"("isDispel": "True")", 0},
	    {"CheckContinuous", "Self", R"("groupType": "Bleed")", 0},
	    {"CheckContinuous", "Self", R"("attributeType": "SAT_Fire")", 0},
	    {"CheckContinuousSelf", "Self", "", 2},
	    {"SkillBaseUid", "", R"("skillBaseUid": "Ann")", 1},
	    {"SkillBaseUid", "", R"("skillBaseUid": "Bob")", 0},
	    {"SkillType", "", R"("skillType": "Active")", 1},
	    {"SkillType", "", R"("skillType": "Casting")", 0},
	    {"SkillAttributeType", "", R"("attributeType": "SAT_Ice")", 1},
	    {"SkillAttributeType", "", R"("attributeType": "SAT_Fire")", 0},
	    {"SkillActorType", "", R"("skillActorType": "Skill")", 1},
	    {"SkillActorType", "", "", 0},
	    {"SkillAreaType", "", R"("areaType": "Single")", 1},
	    {"SkillAreaType", "", R"("areaType": "Area")", 0},
	    {"SkillHitCount", "", R"("skillHitCount": 1)", 0},
	    {"SkillResultType", "", "", 0},
	    {"CheckAttributePower", "Self", R"("attributeType": "SAT_Ice", "selectType": "Highest")", 1},
	    {"CheckAttributePower", "Self", R"("attributeType": "SAT_Ice")", 0},
	    // Only valid in effects that react to a skill. Here it logs an error.
	    {"CheckCritical", "", "", 0},
	};
	// At exactly half of her HP Ann passes both "Under" and "Over" with 0.5. A dungeon time of
	// 1201 holds and 1200 doesn't. The checks for effects return 2 for the two stacks of "past",
	// which therefore lead to two marks.
	for(const auto &one : cases) {
		TestWorld world;
		// The setup gives the conditions something to find: "past" is a buff with two stacks and
		// immunity to interruption, and "hush" gives Orc a silence and a barrier of 100. Ann's
		// skill has the attribute SAT_Ice. The mark is unique, so repeated marks stay separate and
		// can be counted.
		world.Add(R"(passive firm: passiveType: 'Immune' passiveSubType: 'Interrupt'
		             passive hush: passiveType: 'Mez' passiveSubType: 'Silence'
		             passive shell: passiveType: 'BarrierDamage' params: '{"absorbFactorType": "StMaxHp", "absorbFactor": 0.1}'
		             effect past: benefitType: 'Buff' stackable: true initStack: 2 maxStack: 2 onPassive: @firm
		             effect hush: onPassive: @hush onPassive: @shell
		             effect mark: unique: true
		             active half: onActiveType: 'ChangeCurHPPercentSelf' apFactor: 0.5
		             skill Ann.passive: -> Self past
		             skill Orc.passive: -> Self hush
		             skill Ann: skillAttribute: SAT_Ice -> Self half, Target mark when)");
		// The three braces on each side become one literal brace around the parameters.
		world.Add(
		    TavroString::Format("condition when: countable: true conditionType: '{0}' criteriaType: '{1}' params: '{{{2}}}'",
		                        one.Type, one.Criteria, one.Params));
		Ring::AddRecords(world);
		TestHost host;
		Ring ring(host);
		ring.Fight(6);
		// The extra 1 is the effect "hush", which Orc has from the beginning.
		EXPECT_EQ(ring.Find("Orc").ContinuousList.size(), size_t(1 + one.Count)) << one.Type << " " << one.Params;
	}

	// Groups of conditions that are joined by "and" or "or".
	const std::pair<const char *, int> groups[] = {{"@yes conditionUids: @two conditionCaseTypes: Case_And", 2},
	                                               {"@two conditionUids: @no conditionCaseTypes: Case_And", 0},
	                                               {"@no conditionUids: @two conditionCaseTypes: Case_Or", 2},
	                                               {"@no conditionUids: @no conditionCaseTypes: Case_Or", 0}};
	// "yes" holds once, "two" yields 2 and "no" fails. Joined by "and", a failing member makes the
	// result 0, and otherwise the 2 survives. Joined by "or", one member that holds is enough.
	for(const auto &[group, count] : groups) {
		TestWorld world;
		world.Add(R"(effect past: stackable: true initStack: 2 maxStack: 2
		             effect mark: unique: true
		             condition yes: conditionType: 'RoleType' criteriaType: 'Self' params: '{}'
		             condition no: conditionType: 'SkillHitCount' params: '{}'
		             condition two: conditionType: 'CheckContinuousSelf' criteriaType: 'Self' countable: true
		             skill Ann.passive: -> Self past
		             skill Ann: -> Target mark when)");
		world.Add(std::string("conditions when: conditionUids: ") + group);
		Ring::AddRecords(world);
		TestHost host;
		Ring ring(host);
		ring.Fight(6);
		// Orc has no passive here, so its list holds nothing but marks.
		EXPECT_EQ(ring.Find("Orc").ContinuousList.size(), size_t(count)) << group;
	}

	// The forced critical hit triggers OnSkill. Its result is damage, so "lucky" holds and
	// "blessed" fails, and Ann gets joy but not bliss. The second case shows that casting and
	// channeling skills count as the type Active too. Bob marks Elf, the monster nearest to him.
	Check({{R"(feature force: featureType: 'Force' params: '{"forceType": "Critical"}'
	           condition lucky: conditionType: 'CheckCritical' params: '{"skillResultType": "SkillResult_Damage"}'
	           condition blessed: conditionType: 'CheckCritical' params: '{"skillResultType": "SkillResult_Heal"}'
	           active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1 onFeature { featureCompUid: @force }
	           effect luck: -> OnSkill Self joy lucky, OnSkill Self bliss blessed
	           effect joy:
	           effect bliss:
	           skill Ann.passive: -> Self luck
	           skill Ann: -> Target hit)",
	        "Ann Damage 147 to Orc; Ann AddContinuous joy to Ann", "Ann [luck] [joy]; Orc 853"},
	       {R"(condition active: conditionType: 'SkillType' params: '{"skillType": "Active"}'
	           effect mark:
	           skill Ann: skillType: 'Casting' castingTime: 300 -> Target mark active
	           skill Bob: skillType: 'Channeling' castingTime: 300 channelingTick: 300 -> Target mark active)",
	        "Ann AddContinuous mark to Orc; Bob AddContinuous mark to Elf", "Orc [mark]; Elf [mark]"}});
}

// Seen from Ann, Orc is at distance 1, Elf at about 2.2 and Imp at about 5.1, and Bob is nearer
// than Cid. No unit has lost HP, so the selectors for the lowest HP go by the amount: Bob with 500
// comes before Cid with 800. RandomEnemy depends on the seed. The selectors without a matching
// unit mark nobody.
TEST(Skills, Targets)
{
	// The units with a mark after Ann's skill.
	const std::pair<const char *, const char *> cases[] = {{"Self", "Ann"},
	                                                       {"Caster", "Ann"},
	                                                       {"Target", "Orc"},
	                                                       {"TargetNearestSecond", "Elf"},
	                                                       {"TargetNearestThird", "Imp"},
	                                                       {"FriendAll", "Ann Bob Cid"},
	                                                       {"FriendTargetNearest", "Bob"},
	                                                       {"FriendAllButSelf", "Bob Cid"},
	                                                       {"enemyAll", "Orc Elf Imp"},
	                                                       {"EnemyAllButTarget", "Elf Imp"},
	                                                       {"FriendLowestHP", "Bob"},
	                                                       {"FriendTwoLowestHP", "Bob Cid"},
	                                                       {"RandomEnemy", "Orc"},
	                                                       {"Summoner", ""},
	                                                       {"Attacker", ""}};
	for(const auto &[selector, marked] : cases) {
		TestWorld world;
		world.Add("effect mark:\n skill Ann: -> " + std::string(selector) + " mark");
		Ring::AddRecords(world);
		TestHost host;
		Ring ring(host);
		ring.Fight(6);
		std::string names;
		// Names follow the order of Ring::Everybody, heroes before monsters, whatever the order in
		// which the marks were applied.
		for(const UnitPtr &unit : ring.Everybody())
			if(!unit->ContinuousList.empty())
				names += (names.empty() ? "" : " ") + unit->Name();
		EXPECT_EQ(names, marked) << selector;
	}
}

// Checks in which steps a skill's phases happen. The components follow two steps after a use, a
// completed cast or a tick. For example, a cast of 1000 completes after 4 steps and fires after 6.
TEST(Skills, TakeTheirTime)
{
	// The steps after the use in which a cast or channel completes, a tick begins, or the components are applied ("fires").
	struct {
		// Steps must not exceed the length of the fight, as the loop below reads that many
		// records. Seen lists the phases, each with its distance in steps from the use.
		const char *Fields;
		int Steps;
		const char *Seen;
	} const cases[] = {{"skillType: 'Active'", 9, "fires 2 "},
	                   {"skillType: 'Casting' castingTime: 1000", 9, "complete 4 fires 6 "},
	                   {"skillType: 'Casting' castingTime: 1", 6, "complete 1 fires 3 "},
	                   {"skillType: 'Channeling' castingTime: 3000 channelingTick: 1000", 20,
	                    "tick 4 fires 6 tick 7 fires 9 tick 10 fires 12 complete 14 "},
	                   {"skillType: 'Channeling' castingTime: 2000 channelingTick: 500", 20,
	                    "tick 2 fires 4 tick 4 fires 6 tick 6 tick 7 fires 8 fires 9 complete 11 "}};
	using Type = CombatLogNodeType;
	// The log node types that stand for a phase. Other actions of Ann count as the use itself and
	// reset the counter.
	const std::map<Type, std::string> names = {{Type::SkillInvokeAction, "fires"},
	                                           {Type::SkillActionChannelingTick, "tick"},
	                                           {Type::SkillActionCompleteCasting, "complete"}};
	for(const auto &one : cases) {
		TestWorld world;
		world.Add(std::string("skill Ann: ") + one.Fields);
		Ring::AddRecords(world);
		TestHost host;
		Ring ring(host);
		ring.Fight(one.Steps);
		std::string seen;
		// The step of Ann's latest use. A new use moves it, so later distances are counted from
		// there.
		int use = 0;
		for(int step = 0; step < one.Steps; ++step)
			for(const CombatLogNode *node : ring.Records[step]->CombatLogNode->Childs)
				if(const auto *action = node->As<SkillActionLogNode>(); action && action->CasterId == ring.Find("Ann").ObjectId) {
					// Only actions cast by Ann come this far. A node without a name in the map
					// begins a new use.
					if(const auto name = names.find(action->GetClassType()); name != names.end())
						seen += TavroString::Format("{0} {1} ", name->second, step - use);
					else
						use = step;
				}
		EXPECT_EQ(seen, one.Seen) << one.Fields;
	}
}

// Puts levels, attributes and amounts beyond 32 bits into one hit. The hit can't miss and can't be
// critical, so the random spread is the one uncertain part of the damage, and the fixed seed
// settles that.
TEST(Skills, ReckonWithLevelsAttributesAndLargeNumbers)
{
	TestWorld world;
	world.Add(R"(feature sure: featureType: 'Force' params: '{"forceType": "Hit"}'
	             feature plain: featureType: 'Ignore' params: '{"ignoreType": "Critical"}'
	             active hit: onActiveType: 'DamageAtkFactor' baseAmount: 300 apFactor: 1.8 onFeature { featureCompUid: @sure } onFeature { featureCompUid: @plain }
	             active third: onActiveType: 'ChangeCurHPPercentSelf' apFactor: 0.3
	             passive shell: passiveType: 'BarrierDamage' baseAbsolute: 100 basePercent: 1 params: '{"absorbFactorType": "StCritDmg", "absorbFactor": 0.0}'
	             effect shell: onPassive: @shell
	             skill Orc.passive: -> Self shell
	             skill Ann: skillAttribute: SAT_Fire -> Target hit
	             skill Elf: -> Self third)");
	Ring::AddRecords(world);
	TestHost host;
	// Plays one hit of Ann on Orc and returns the HP that Orc lost. World and host are shared, but
	// each call makes a ring of its own, so changed levels and stats don't reach the next call.
	const auto fight = [&](uint32_t targetLevel, int64_t attackPower, uint32_t targetIce = 40) {
		Ring ring(host);
		ring.Begin();
		// The units exist only after Begin, which is why the changes are made here rather than in
		// the records.
		Unit &ann = ring.Find("Ann"), &orc = ring.Find("Orc"), &elf = ring.Find("Elf");
		ann.Level = 60;
		ann.StatMap[GameData::ST_AttackPower].SetOrig(attackPower);
		ann.AttributePowerMap[GameData::SAT_Fire] = 120;
		orc.Level = targetLevel;
		orc.StatMap[GameData::ST_Defence].SetOrig(9000);
		orc.AttributePowerMap[GameData::SAT_Lightning] = 80;
		// Varied by the last call alone: raising it from 40 to 900 shows how far an attribute can
		// reduce the damage.
		orc.AttributePowerMap[GameData::SAT_Ice] = targetIce;
		for(Unit *unit : {&orc, &elf}) {
			// The maximum has to change first, because the current HP is taken from it.
			unit->StatMap[GameData::ST_MaxHP].SetOrig(10'000'000'000);
			unit->CurHP = unit->MaxHP();
		}
		// Replaces the seed of Begin, so that the calls draw the same random spread and their
		// results can be compared.
		ring.Random.SetSeed(1);
		ring.Run(6);
		// Elf's skill sets its HP to 0.3 of ten billion. The factor isn't exact in binary, hence
		// the tolerance.
		EXPECT_NEAR(double(elf.CurHP), 3e9, 1000);
		return 10'000'000'000 - orc.CurHP;
	};
	// 18113.5 and 67489.2, plus 3.8 percent at random, minus 100 for the barrier.
	EXPECT_EQ(fight(52, 25'000), 70'079 - 100);
	// Same attack against a target eight levels above Ann instead of eight below: about 18
	// thousand instead of 70 thousand.
	EXPECT_EQ(fight(68, 25'000), 18'808 - 100);
	EXPECT_NEAR(double(fight(60, 2'000'000'000)), 3.5207e9, 1e5);
	// A lead of ten levels protects as well as a larger one, and an element takes off four fifths at most.
	EXPECT_EQ(fight(90, 25'000), 4'833 - 100);
	EXPECT_EQ(fight(60, 25'000, 900), 6'349 - 100);
}

// Checks that effects which trigger themselves are stopped, one by the depth of the calls and the
// other by their number.
TEST(Skills, ThatSetEachOtherOffComeToAnEnd)
{
	// Ann applies "echo" to herself once and the effect's own entries do the rest. It is unique,
	// so each application stays as a separate entry and the size of the list counts them.
	const auto fight = [](const char *entries) {
		TestWorld world;
		world.Add(std::string("effect echo: unique: true -> ") + entries + "\nskill Ann: -> Self echo");
		Ring::AddRecords(world);
		TestHost host;
		Ring ring(host);
		ring.Fight(8);
		return ring.Find("Ann").ContinuousList.size();
	};
	// Each application adds two levels, so the limit of 1000 ends this after 500. The fight goes on.
	EXPECT_EQ(fight("OnSkillEffectApply Self echo"), 500u);
	// Complaints belongs to the class and not to a world, so they can still be read after the
	// world of the fight is gone.
	EXPECT_THAT(TestWorld::Complaints, testing::Contains(testing::StartsWith("StackOverflow")));
	// Here each application triggers two, so the number of applications becomes too large and ends the fight.
	EXPECT_THROW(fight("OnSkillEffectApply Self echo, OnSkillEffectApply Self echo"), TavroException);
}

/// A ring with these records, at the start of its combat.
struct Bout {
	// The order is fixed: the test's records, then those of the units, which depend on them, and
	// then the ring. After this no step of combat has been run and the log is empty, so a test can
	// still change the units.
	explicit Bout(const std::string &records)
	{
		World.Add(records);
		Ring::AddRecords(World);
		Place.emplace(Host).Begin();
	}
	Ring *operator->() { return &*Place; }

	// The members are destroyed in reverse order, so the ring goes first, while its host and the
	// records still exist.
	TestWorld World;
	TestHost Host;
	// Optional because the ring may only be built once the constructor has loaded the records.
	std::optional<Ring> Place;
};

// Half of the damage is held back and paid out by the ticks of "debt". The test compares the HP
// lost soon after the two hits and at the end with a run in which nothing is held back.
TEST(Skills, DamageThatIsPutOffComesLater)
{
	// Two hits: the first applies the effect "debt", the second adds to its damage pool.
	const auto lost = [](const std::string &share, const std::string &named = "debt") {
		Bout ring(R"(passive delay: passiveType: 'TransferDamage' params: '{"target": "Self", "skillCompUid": ")" + named +
		          R"("}' basePercent: )" + share + R"(
		             active pay: onActiveType: 'DamageTransferedDOT'
		             effect debt: duration: 1200 tick: 300 -> OnSkillEffectTick Self pay
		             effect delay: onPassive: @delay
		             feature sure: featureType: 'Force' params: '{"forceType": "Hit"}'
		             active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1 onFeature { featureCompUid: @sure }
		             skill Orc.passive: -> Self delay
		             skill Ann: -> Target hit
		             skill Cid: -> EnemyAll hit)");
		// Long enough for both hits, but too short for the debt to be paid.
		ring->Run(4);
		const int64_t atOnce = 1000 - ring->Find("Orc").CurHP;
		// Eight more steps let the debt run out, so the second number of the pair includes what
		// was put off.
		ring->Run(8);
		return std::pair(atOnce, 1000 - ring->Find("Orc").CurHP);
	};
	// With a share of 0 nothing is transferred, which gives the full damage of the two hits as the
	// measure.
	const int64_t whole = lost("0").second;
	const auto [atOnce, inAll] = lost("0.5");
	// At most part of the debt may have been paid by now, so the loss must be clearly below the
	// whole. The tolerance of 4 in the next check leaves room for fractions dropped when damage is
	// halved and split into ticks.
	EXPECT_LT(atOnce, whole * 3 / 4);
	EXPECT_NEAR(double(inAll), double(whole), 4);
	// A transfer may also name the component itself.
	EXPECT_NEAR(double(lost("0.5", "pay").second), double(whole), 4);
}

// Checks for casts and channels alike that a dead caster applies nothing. The unique mark serves
// as the sign: if the skill had still worked, its name would be in the log.
TEST(Skills, ACastEndsWithItsCaster)
{
	for(const std::string kind : {"'Casting' castingTime: 900", "'Channeling' castingTime: 900 channelingTick: 300"}) {
		SCOPED_TRACE(kind);
		const std::string records = R"(passive thorns: passiveType: 'ReflectDamage' basePercent: 100
		                               effect thorns: onPassive: @thorns
		                               effect mark: unique: true
		                               active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
		                               skill Orc.passive: -> Self thorns
		                               skill relic: skillType: 'Relic' -> Target hit
		                               skill Ann: skillType: )" +
		                            kind + " -> Target mark";
		{
			// Killed by the reflection of her own relic, before the cast begins.
			Bout ring(records);
			Unit &ann = ring->Find("Ann");
			// Relic is set by hand on Ann's first skill. Orc reflects damage a hundredfold, so the
			// relic's own hit is enough to kill her.
			ann.ActiveSkills[0]->Relic = Skill::Create(UidOf("relic"), ann);
			ring->Run(14);
			EXPECT_FALSE(ann.IsLive());
			EXPECT_THAT(ring->Happened(), testing::Not(testing::HasSubstr("mark")));
		}
		Bout ring(records);
		Unit &ann = ring->Find("Ann");
		// Two steps bring Ann into the cast or channel without finishing it. The assertion below
		// makes sure of that, as the test would otherwise pass without showing anything.
		ring->Run(2);
		ASSERT_TRUE(ann.IsCasting() || ann.IsChanneling());
		// Setting the HP tells nobody, so the event for the death is raised by hand. Its log node
		// belongs to the last step that was run.
		ann.CurHP = 0;
		ann.OnEvent(CombatEventType::OnDeadCompletely, EventParam::OfUnit(ann), *ring->Records.back()->CombatLogNode);
		ring->Run(12);
		EXPECT_THAT(ring->Happened(), testing::Not(testing::HasSubstr("mark")));
	}
}

// Checks that the effect a relic gives doesn't pile up over many uses of its skill.
TEST(Skills, RelicEffectsLastForOneUse)
{
	// With -1 the casting time becomes 0, so the skill never starts, but its relic is used at every attempt.
	for(const std::string speed : {"0", "-1"}) {
		Bout ring("passive quick: passiveType: 'Enhance' passiveSubType: 'CastingSpeed' basePercent: " + speed + R"(
		          effect quick: onPassive: @quick
		          effect glow:
		          skill Ann.passive: -> Self quick
		          skill relic.passive: skillType: 'Relic' -> Self glow
		          skill Ann: skillType: 'Casting' castingTime: 300)");
		Unit &ann = ring->Find("Ann");
		// The ring's normal attack speed makes a unit wait for the rest of the fight. With 300 Ann
		// acts again and again within the 40 steps.
		ann.StatMap[GameData::ST_AttackSpeed].SetOrig(300);
		ann.ActiveSkills[0]->Relic = Skill::Create(UidOf("relic.passive"), ann);
		ring->Run(40);
		// One entry remains however often the relic was used, so the effect of an earlier use was
		// removed before the next.
		EXPECT_EQ(ann.RelicPreContinuousList.size(), 1u) << speed;
		EXPECT_TRUE(ann.RelicPostContinuousList.empty()) << speed;
	}
}

// Orc acts in each case, because damage by a share of HP doesn't work on monsters. The listener
// gets one unique mark for each time the event is raised.
TEST(Skills, RaiseTheEventsOfLifeAndDeath)
{
	// Orc's skill, the unit with an effect that reacts, the event, and how often it is raised.
	const std::tuple<const char *, const char *, const char *, size_t> cases[] = {
	    {"Target hurt", "Ann", "OnNearDeath50", 1},   {"Target hurt", "Ann", "OnNearDeath40", 0},
	    {"Target hurt", "Ann", "OnDamagedHP10", 5},   {"Target hurt", "Ann", "OnDamagedHP25", 2},
	    {"Target hurt", "Orc", "OnKill", 0},          {"Target kill", "Orc", "OnKill", 1},
	    {"Self heal", "Orc", "OnHealedSelf", 1},      {"Self heal", "Orc", "OnHealedMaxHp", 1},
	    {"FriendAll heal", "Orc", "OnHeal", 3},       {"FriendAll heal", "Elf", "OnHealed", 1},
	    {"FriendAll heal", "Elf", "OnHealedSelf", 0}, {"EnemyAllButTarget kill", "Ann", "OnFriendDeadAll", 1}};
	// A hit for 55 percent leaves Ann at 45. This passes the threshold of 50 but not that of 40,
	// and contains five whole steps of 10 percent and two of 25. A heal of three friends raises
	// OnHeal three times for Orc, and OnHealed once for Elf. OnFriendDeadAll comes once, after Bob
	// and Cid have both fallen.
	for(const auto &[entry, listener, event, count] : cases) {
		Bout ring(TavroString::Format(R"(active hurt: onActiveType: 'DamageMaxHPPercent' apFactor: 0.55
		                                 active kill: onActiveType: 'DamageMaxHPPercent' apFactor: 1
		                                 active heal: onActiveType: 'HealAtkFactor' baseAmount: 1
		                                 effect mark: unique: true
		                                 effect ear: -> {2} Self mark
		                                 skill {1}.passive: -> Self ear
		                                 skill Orc: -> {0})",
		                              entry, listener, event));
		ring->Run(6);
		// The additional 1 is the effect "ear", which the listener carries throughout.
		EXPECT_EQ(ring->Find(listener).ContinuousList.size(), 1 + count) << entry << " " << event;
	}
}

// Ann's passive skill strengthens her friends but not herself. The test reads the attack power
// before and after Orc kills her.
TEST(Skills, AurasActOnTheirMembersWhileTheOwnerLives)
{
	Bout ring(R"(passive might: passiveType: 'Stat' passiveSubType: 'ST_AttackPower' basePercent: 0.5
	                             effect might: onPassive: @might
	                             skill Ann.passive: -> FriendAllButSelf might
	                             active kill: onActiveType: 'DamageMaxHPPercent' apFactor: 1
	                             skill Orc: -> Target kill)");
	// Updates the stats before reading them, so that the result reflects the auras as they are
	// now. The step only provides a log node for the update and is thrown away.
	const auto power = [&](const char *name) {
		Unit &unit = ring->Find(name);
		DungeonLogNode step;
		unit.OnUpdateStat(step.Make<TickLogNode>());
		return unit.AttackPower();
	};
	EXPECT_EQ(power("Ann"), 100);
	EXPECT_EQ(power("Bob"), 150);
	EXPECT_EQ(power("Orc"), 100);
	ring->Run(8);
	// Bob is back at 100 since Ann is dead, although nothing removed the effect from him by hand.
	EXPECT_EQ(power("Bob"), 100);
}

// Checks the order in which attacks and skills follow each other, first undisturbed and then under
// crowd control.
TEST(Skills, AreUsedInTurnForTheirMana)
{
	// Ann's actions: "a" for an attack, which gives one mana, and "1" and "2" for her skills.
	const auto uses = [](const std::string &control, int steps) {
		// Without crowd control Orc's skill has no entries. The passive is still defined, with
		// "Stun" as a valid type, but nothing applies it.
		Bout ring(TavroString::Format(R"(passive mez: passiveType: 'Mez' passiveSubType: '{0}'
		                                 effect mez: duration: 3000 onPassive: @mez
		                                 skill Ann: manaCost: 2
		                                 skill second: manaCost: 1
		                                 skill Orc: {1})",
		                              control.empty() ? "Stun" : control, control.empty() ? "" : "-> Target mez"));
		Unit &ann = ring->Find("Ann");
		ann.StatMap[GameData::ST_AttackSpeed].SetOrig(300);
		// Added after the skill "Ann", which the ring gave her, so it is the second in turn.
		ann.AddSkill(Skill::Create(UidOf("second"), ann));
		ring->Run(steps);
		std::string seen;
		// Collects Ann's actions across all steps in the order of the log. The node type is tested
		// before the node's fields are read, as the cast yields null for other nodes.
		for(const auto &record : ring->Records)
			for(const CombatLogNode *node : record->CombatLogNode->Childs)
				if(const auto *use = node->As<SkillActionLogNode>();
				   node->GetClassType() == CombatLogNodeType::SkillAction && use->CasterId == ann.ObjectId)
					seen += use->SkillType == SkillType::Attack ? "a" : use->SkillUid == UidOf("Ann") ? "1" : "2";
		return seen;
	};
	// Two attacks give the 2 mana for the first skill, which uses them up. One attack pays for the
	// second skill, and then it is the first one's turn again, which needs two attacks.
	EXPECT_THAT(uses("", 50), testing::StartsWith("aa1a2aa1"));
	// The crowd control lasts from the fourth step to the fourteenth.
	EXPECT_EQ(uses("Stun", 13), "a");
	EXPECT_THAT(uses("Stun", 30), testing::StartsWith("aa1"));
	// Silence blocks the skills but not the attacks, so there is nothing but attacks while it
	// lasts. A stun allows neither.
	EXPECT_THAT(uses("Silence", 13), testing::MatchesRegex("aa+"));
}

// Checks that the detailed lines of the log are written when the ring is local and left out
// otherwise. The fight is the same in both rounds.
TEST(Skills, ExplainThemselvesOnlyOnTheDevice)
{
	for(const bool isLocal : {true, false}) {
		Bout ring(R"(active hit: name: 'Hit' onActiveType: 'DamageCurHPPercent' apFactor: 0.5
		             skill Orc: name: 'Bite' -> Target hit)");
		// Set before the first step of combat, so that it applies to the hit that is examined.
		ring->IsLocal = isLocal;
		// The hit has to fall into the fourth step, because just the last record is searched for
		// it. A change in timing makes the size check below fail.
		ring->Run(4);
		std::vector<DamageSkillCompLogNode *> hits;
		ring->Records.back()->CombatLogNode->GetCombatLogNodesInChildren(hits);
		ASSERT_EQ(hits.size(), 1u);
		// The lines are spread over the hit and its parent node, so both texts are joined. The HP
		// of 1000 is the value from before the hit.
		const std::string details = hits[0]->Parent->GetDetailLog() + hits[0]->GetDetailLog();
		for(const char *line : {"Invoke ActiveSkillComp : hit", "Invoke ActiveSkillComp : Hit",
		                        "SkillComp Hit to Ann invoked by Bite", "CurHP :1000"})
			EXPECT_EQ(details.find(line) != details.npos, isLocal) << line;
	}
}

// Applies the skill's entries through FollowingSkillComp, without running a step. "never" would
// hold back the hit in a normal use, but the three heroes still lose a tenth of their HP each.
TEST(Skills, FollowUpsApplyTheirEntriesWithoutConditions)
{
	Bout ring(R"(condition never: conditionType: 'SkillHitCount' params: '{}'
	             active hit: onActiveType: 'DamageMaxHPPercent' apFactor: 0.1
	             skill Orc: -> EnemyAll hit never)");
	Unit &orc = ring->Find("Orc");
	const Skill &skill = *orc.ActiveSkills[0];
	DungeonLogNode step;
	// The list of active components is passed directly from the skill's definition. The invoke
	// node gives the application its caster, its target and a place in the log.
	FollowingSkillComp{orc, skill.Actor, skill.Def.ActiveList}.DoApplyInner(
	    MakeActorNode<SkillInvokeActionLogNode>(step.Make<TickLogNode>(), orc, &orc, nullptr, &skill.Actor));
	EXPECT_EQ(ring->Left(), "Ann 900; Bob 450; Cid 720");
}

// Checks the limit of eight living summons, and that a place becomes free when its monster dies.
TEST(Skills, SummonsTakeEightPlaces)
{
	Bout ring("monster Pup: monsterGrade: 'minion' attackUid: @idle maxHP: 10");
	// A reference, so the sizes below follow the summons. The ring's own three monsters come first
	// and the summoned ones start at index 3.
	const auto &monsters = ring->CurStage()->MonsterList;
	DungeonLogNode step;
	const auto summon = [&](size_t count) {
		ring->SummonMonster(ring->Find("Orc"), std::vector(count, UidOf("Pup")), step.Make<SummonLogNode>());
	};
	summon(9);
	// Nine were asked for, but the ninth finds no place and is left out.
	ASSERT_EQ(monsters.size(), 3u + 8);
	EXPECT_EQ(monsters[4]->Position.Pos(), (Vector2{-1, 4}));
	// The dead monster stays in the list, so its position can be compared with that of its
	// successor.
	monsters[4]->CurHP = 0;
	summon(2);
	// With seven of eight places taken, one of the two new ones fits: 3 + 8 + 1 entries, the dead
	// one included.
	ASSERT_EQ(monsters.size(), 3u + 9);
	EXPECT_EQ(monsters.back()->Position.Pos(), monsters[4]->Position.Pos());
}

// Here the summoning happens in the middle of a step, as a reaction to a hit. The new monster must
// not act in that same step.
TEST(Skills, SummonedMonstersActFromTheNextStepOn)
{
	Bout ring(R"(monster Pup: monsterGrade: 'minion' attackRange: 100 attackUid: @idle maxHP: 10
	             active call: onActiveType: 'Summon' params: '["Pup"]'
	             effect lair: -> OnBeingHit Self call
	             feature sure: featureType: 'Force' params: '{"forceType": "Hit"}'
	             active hit: onActiveType: 'DamageAtkFactor' apFactor: 1 onFeature { featureCompUid: @sure }
	             skill Orc.passive: -> Self lair
	             skill Ann: -> Target hit)");
	const auto &monsters = ring->CurStage()->MonsterList;
	// Stops right after the step in which the Pup appears, whichever it is. The nine steps are
	// only a limit in case none appears.
	for(int i = 0; i < 9 && monsters.size() == 3; ++i)
		ring->Run(1);
	ASSERT_EQ(monsters.size(), 4u);
	EXPECT_EQ(monsters[3]->UnitState(), UnitState::Moving);
	ring->Run(1);
	EXPECT_EQ(monsters[3]->UnitState(), UnitState::Action);
}

// Ann has level 10. A lead of 50 levels gives the plain tenth, 52 gives twice as much and 60 six
// times. The three rows fit one more tenth for each two levels beyond 50.
TEST(Skills, OfAWorldBossGrowWithALargeLeadInLevels)
{
	for(const auto &[level, left] : {std::pair{60u, 900}, {62u, 800}, {70u, 400}}) {
		Bout ring(R"(active hit: onActiveType: 'DamageMaxHPPercentWorldBoss' apFactor: 0.1
		             skill Orc: -> Target hit)");
		ring->Find("Orc").Level = level;
		ring->Run(6);
		EXPECT_EQ(ring->Find("Ann").CurHP, left) << level;
	}
}

// A unit whose cast is cancelled has to wait as after an attack before it may try again. The cast
// of 9000 is far too long to end by itself during the test.
TEST(Skills, ACancelledCastIsFollowedByTheWaitOfAnAttack)
{
	Bout ring(R"(active stop: onActiveType: 'Interrupt'
	             skill Ann: -> Target stop
	             skill Orc: skillType: 'Casting' castingTime: 9000)");
	Unit &orc = ring->Find("Orc");
	// This makes the wait long enough to be seen but short enough to end within the test. After 12
	// steps Orc is still waiting, and after 17 it casts again.
	orc.StatMap[GameData::ST_AttackSpeed].SetOrig(3000);
	ring->Run(5);
	ASSERT_THAT(ring->Happened(), testing::HasSubstr("Casting Canceled"));
	ring->Run(7);
	EXPECT_EQ(orc.UnitState(), UnitState::Action);
	ring->Run(5);
	EXPECT_TRUE(orc.IsCasting());
}

// An applied effect is first kept aside and joins ContinuousList at the next OnUpdateEffect. The
// test resets the unit between these two moments and checks that the effect is then gone.
TEST(Skills, LeaveNoPendingEffectToTheNextFight)
{
	for(const bool isReset : {false, true}) {
		Bout ring(R"(effect mark: benefitType: 'Debuff'
		             skill Orc: -> EnemyAll mark)");
		Unit &ann = ring->Find("Ann"), &orc = ring->Find("Orc");
		const Skill &skill = *orc.ActiveSkills[0];
		DungeonLogNode step;
		auto &tick = step.Make<TickLogNode>();
		// Applies the effects directly, with an empty list of active components, so that no step
		// runs and the effect is still pending afterwards.
		FollowingSkillComp{orc, skill.Actor, {}, skill.Def.EffectList}.DoApplyInner(
		    MakeActorNode<SkillInvokeActionLogNode>(tick, orc, &orc, nullptr, &skill.Actor));
		ASSERT_TRUE(ann.ContinuousList.empty());
		if(isReset)
			ann.ResetUnitStatus();
		ann.OnUpdateEffect(tick);
		// Without the reset the update must bring the effect into the list. This proves that there
		// was something pending for the reset to remove.
		EXPECT_EQ(ann.ContinuousList.empty(), isReset);
	}
}

// Whether a tutorial monster falls at once depends on its key, the attacker's class and the type
// of the skill. Each row differs from a deadly one in at least one of these, or is deadly itself.
TEST(Skills, FellTheMonstersOfTheTutorialAtOnce)
{
	// Ann is a warrior, Cid a mage.
	const std::tuple<const char *, const char *, const char *, bool> cases[] = {{"tutorial.goblin.1", "Ann", "Active", true},
	                                                                            {"tutorial.goblin.1", "Ann", "Attack", false},
	                                                                            {"tutorial.troll.1", "Ann", "Active", false},
	                                                                            {"tutorial.troll.1", "Cid", "Active", true},
	                                                                            {"tutorial.goblin.2", "Cid", "Active", false}};
	for(const auto &[key, hero, skillType, falls] : cases) {
		Bout ring(TavroString::Format(R"(feature sure: featureType: 'Force' params: '{{"forceType": "Hit"}}'
		                                 active hit: onActiveType: 'DamageAtkFactor' apFactor: 1 onFeature {{ featureCompUid: @sure }}
		                                 monster {0}: monsterGrade: 'minion' attackRange: 100 attackUid: @idle maxHP: 9000
		                                 skill blow: skillType: '{1}' -> EnemyAll hit)",
		                              key, skillType));
		// The ring creates only its own three monsters, so this one is made by hand, with the
		// class for tutorial monsters. It has 9000 HP, far more than a normal hit of Ann or Cid
		// takes.
		const auto monster = std::make_shared<Monster>(*ring.Place, ObjectClass::MonsterTutorial);
		ASSERT_TRUE(monster->Load(UidOf(key)));
		monster->SetLevel(1);
		ring->CurStage()->MonsterList.push_back(monster);
		DungeonLogNode step;
		auto &tick = step.Make<TickLogNode>();
		// The monster joins after combat has begun, so it is told by hand.
		monster->OnEnterCombat(tick);
		Unit &attacker = ring->Find(hero);
		attacker.DoSkill(Skill::Create(UidOf("blow"), attacker), *monster, tick);
		ring->Run(6);
		// Shows that the blow arrived. Without this, a monster that was never hit would look the
		// same as one that withstood the blow.
		EXPECT_LT(monster->CurHP, monster->MaxHP());
		EXPECT_EQ(monster->IsLive(), !falls) << key << " " << hero << " " << skillType;
	}
}

} // namespace
} // namespace Tavro
