/*
 * Builds small sets of skill data in a TestWorld and checks what Definitions makes of them. Specs
 * are added under short names, refer to each other as @name, and are looked up through UidOf after
 * Definitions::Current() is called. The first test expects a connected set to resolve with no
 * complaints. The second mixes broken entries with sound ones and expects the damage to stay
 * local: a bad definition or list entry disappears while its sound neighbours remain. Complaints
 * is static on TestWorld, so it is read after Current() in both tests.
 */
#include "GameLogic/TestWorld.h"

#include "GameLogic/Definitions.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

TEST(Definitions, ResolveWhatTheDataNames)
{
	TestWorld world;
	world.Add<GameData::SkillActiveInfoSpec>("burn.tick",
	                                         "onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1 stackable: true");
	world.Add<GameData::SkillActiveInfoSpec>("call", "onActiveType: 'Summon' params: '[\"monster.imp\", \"\"]'");
	world.Add<GameData::SkillPassiveInfoSpec>("weak",
	                                          "passiveType: 'Stat' passiveSubType: 'ST_Defence' basePercent: -0.2 params: '{}'");
	world.Add<GameData::SkillPassiveInfoSpec>(
	    "deaf", "passiveType: 'enhance' passiveSubType: 'HitProb' params: '{\"statType\": \"StHit\"}'");
	world.Add<GameData::SkillContinuousInfoSpec>(
	    "burn",
	    "name: 'Burn' benefitType: 'debuff' groupType: 'Dot' duration: 3000 tick: 1000 initStack: 1 maxStack: 3 stackable: true "
	    "onEvent { eventType: 'OnSkillEffectTick' targetType: 'Target' skillCompUid: @burn.tick } onPassive: @weak onPassive: "
	    "@deaf "
	    // An effect may refer to itself.
	    "onEvent { eventType: 'OnDead' targetType: 'EnemyAll' skillCompUid: @burn }");
	// An array component bundles actives and effects under one uid, so a skill can name all of
	// them in a single onActive.
	world.Add<GameData::SkillArrayCompInfoSpec>("both", "activeUids: @burn.tick activeUids: @call continuousUids: @burn");
	world.Add<GameData::SkillConditionInfoSpec>(
	    "isMage", "conditionType: 'ClassType' criteriaType: 'Target' params: '{\"classType\": \"CT_Mage\"}'");
	world.Add<GameData::SkillConditionInfoSpec>(
	    "isLow", "conditionType: 'CurHPPercent' criteriaType: 'Self' params: '{\"percent\": 0.5, \"compareType\": \"Under\"}'");
	// Two conditions take one case, because the case joins the second to the first. The group
	// "odd" in the next test breaks this count with one condition and one case.
	world.Add<GameData::SkillConditionGroupInfoSpec>("lowMage",
	                                                 "conditionUids: @isMage conditionUids: @isLow conditionCaseTypes: Case_And");
	world.Add<GameData::SkillInfoSpec>(
	    "blaze", "skillType: 'Casting' castingTime: 1200 manaCost: 4 skillAttribute: SAT_Fire "
	             "onActive { targetType: 'EnemyAll' skillCompUid: @burn.tick conditionCompUid: @lowMage } "
	             "onActive { targetType: 'Self' skillCompUid: @both } onActive { targetType: 'Target' skillCompUid: @burn }");

	const auto defs = Definitions::Current();
	EXPECT_THAT(TestWorld::Complaints, testing::IsEmpty());
	const SkillDef &blaze = *defs->GetSkill(UidOf("blaze"));
	EXPECT_EQ(blaze.Type, SkillType::Casting);
	EXPECT_EQ(blaze.BaseUid, UidOf("blaze"));
	EXPECT_TRUE(blaze.IsAreaEffect);
	EXPECT_EQ(blaze.ActionTime, 1000u);
	// The three onActive entries are sorted by the kind of component they name: burn.tick goes to
	// ActiveList, both to ArrayList and burn to EffectList. The ASSERTs stop the test before an
	// empty list is indexed.
	ASSERT_EQ(blaze.ActiveList.size(), 1u);
	ASSERT_EQ(blaze.ArrayList.size(), 1u);
	ASSERT_EQ(blaze.EffectList.size(), 1u);
	EXPECT_EQ(blaze.ArrayList[0].Actives.size(), 2u);
	const ConditionDefs &conditions = blaze.ActiveList[0].Conditions;
	// The group is flattened into its conditions in the order of conditionUids, so isMage is at 0
	// and isLow at 1, and the single case lands on the later one.
	ASSERT_EQ(conditions.size(), 2u);
	EXPECT_EQ(conditions[0].Value, GameData::CT_Mage);
	EXPECT_EQ(conditions[1].CaseType, GameData::Case_And);
	EXPECT_EQ(conditions[1].Compare, CompareCriteriaType::Under);
	// The params also list an empty name, which yields no uid.
	EXPECT_EQ(blaze.ArrayList[0].Actives[1]->MonsterUids, std::vector{UidOf("monster.imp")});

	const EffectDef &burn = *defs->GetEffect(UidOf("burn"));
	// Comparing addresses shows that references share one EffectDef, including burn's own OnDead
	// event, which points back to burn.
	EXPECT_EQ(blaze.EffectList[0].Effects[0], &burn);
	EXPECT_EQ(burn.OnEventList[1].Info.Effects[0], &burn);
	EXPECT_TRUE(burn.Handles(CombatEventType::OnSkillEffectTick));
	// No onEvent of burn names this event, yet the effect reports handling it.
	EXPECT_TRUE(burn.Handles(CombatEventType::OnSkillEffectEnter));
	EXPECT_FALSE(burn.Handles(CombatEventType::OnBeingHit));
	EXPECT_EQ(burn.Passives[0]->StatType, GameData::ST_Defence);
	EXPECT_TRUE(burn.Passives[1]->IsProb);
	// EnhanceKinds is a bit mask, so it is tested one kind at a time. The HitProb bit matches the
	// sub type of the passive "deaf".
	EXPECT_TRUE(burn.EnhanceKinds & EnhanceBit(EnhanceType::HitProb));
	EXPECT_FALSE(burn.EnhanceKinds & EnhanceBit(EnhanceType::Damage));
}

TEST(Definitions, LeaveOutWhatIsBroken)
{
	TestWorld world;
	world.Add<GameData::SkillActiveInfoSpec>("typo", "onActiveType: 'DamageAtkFactr'");
	world.Add<GameData::SkillActiveInfoSpec>("drain", "name: 'drain' onActiveType: 'DrainDamageHPPercent'");
	// Both features are added after the active that names them, so the order of Add calls does not
	// matter to a reference.
	world.Add<GameData::SkillActiveInfoSpec>(
	    "hit", "onActiveType: 'DamageAtkFactor' onFeature { featureCompUid: @whole } onFeature { featureCompUid: @sound }");
	// A factor is written with a fraction.
	world.Add<GameData::SkillFeatureInfoSpec>("whole", "featureType: 'AmplifyingOutput' params: '{\"factor\": 1}'");
	world.Add<GameData::SkillFeatureInfoSpec>("sound", "featureType: 'AmplifyingOutput' params: '{\"factor\": 1.0}'");
	world.Add<GameData::SkillPassiveInfoSpec>("dot", "passiveType: 'Dot'");
	world.Add<GameData::SkillPassiveInfoSpec>("grouped", "passiveType: 'Taunt' conditionUid: @odd");
	world.Add<GameData::SkillConditionGroupInfoSpec>("odd", "conditionUids: 1 conditionCaseTypes: Case_And");
	// Each entry here fails separately: a passive of type Dot, a passive whose condition group is
	// malformed, and an event with an unknown type. The effect itself must survive with both lists
	// empty.
	world.Add<GameData::SkillContinuousInfoSpec>("aura", "initStack: 1 onPassive: @dot onPassive: @grouped onEvent { eventType: "
	                                                     "'OnNothing' targetType: 'Self' skillCompUid: @hit }");
	// One string can declare several specs, each led by its kind and name. Enum values must be
	// given by name, so '77' as a sub type drops the whole passive, while "77" as a statType only
	// costs "scaled" its factor stat.
	world.Add(R"(effect heap: initStack: 2147483647
	             passive boundless: passiveType: 'Vampiric' basePercent: inf
	             passive numbered: passiveType: 'Stat' passiveSubType: '77'
	             passive scaled: passiveType: 'Stat' passiveSubType: 'ST_Hit' params: '{"statType": "77", "absorbFactorType": "StHit"}'
	             passive sized: passiveType: 'BarrierDamage' params: '{"statType": "StHit", "absorbFactorType": "StMaxHp", "absorbFactor": 0.1}')");
	// With 500 of casting time and a tick of 1000, not even one tick fits, so the skill is left
	// out.
	world.Add<GameData::SkillInfoSpec>("endless", "skillType: 'Channeling' castingTime: 500 channelingTick: 1000");
	world.Add<GameData::SkillInfoSpec>("unknown", "skillType: 'Dance'");
	// Only the third entry holds up: the first names the rejected "typo", and the second has a
	// target type that is not accepted although "hit" is valid.
	world.Add<GameData::SkillInfoSpec>(
	    "rest", "skillType: 'Active' onActive { targetType: 'Target' skillCompUid: @typo } "
	            "onActive { targetType: 'Attacker' skillCompUid: @hit } onActive { targetType: 'Target' skillCompUid: @hit }");
	world.Add<GameData::ArtFormationInfoSpec>("formation", "charPositions: '[[1.0, 2.5], [1, 2]]' monsterPositions: 'none'");

	const auto defs = Definitions::Current();
	EXPECT_FALSE(defs->GetActive(UidOf("typo")));
	EXPECT_FALSE(defs->GetActive(UidOf("drain")));
	EXPECT_EQ(defs->GetActive(UidOf("hit"))->FeatureList.size(), 1u);
	EXPECT_TRUE(defs->GetEffect(UidOf("aura"))->Passives.empty());
	EXPECT_TRUE(defs->GetEffect(UidOf("aura"))->OnEventList.empty());
	EXPECT_FALSE(defs->GetEffect(UidOf("heap")));
	EXPECT_FALSE(defs->GetPassive(UidOf("boundless")));
	EXPECT_FALSE(defs->GetPassive(UidOf("numbered")));
	EXPECT_EQ(defs->GetPassive(UidOf("scaled"))->StatFactorType, GameData::ST_None);
	// The factor stat comes from absorbFactorType here, not from the statType StHit beside it.
	EXPECT_EQ(defs->GetPassive(UidOf("sized"))->StatFactorType, GameData::ST_MaxHP);
	EXPECT_FALSE(defs->GetSkill(UidOf("endless")));
	EXPECT_FALSE(defs->GetSkill(UidOf("unknown")));
	EXPECT_EQ(defs->GetSkill(UidOf("rest"))->ActiveList.size(), 1u);
	const FormationDef &formation = *defs->GetFormation(UidOf("formation"));
	EXPECT_TRUE(formation.CharPositions[0]);
	// A position written with whole numbers is rejected but keeps its empty slot, so the index of
	// a position still matches the data.
	EXPECT_FALSE(formation.CharPositions[1]);
	EXPECT_TRUE(formation.MonsterPositions.empty());

	GameData::SkillPassiveInfoSpec shell;
	EXPECT_EQ(GetStatFactorType(shell), GameData::ST_None);
	shell.set_params(R"({"absorbFactorType": "StMaxHp"})");
	EXPECT_EQ(GetStatFactorType(shell), GameData::ST_MaxHP);
	// Contains is used because the other broken specs may add complaints of their own.
	EXPECT_THAT(TestWorld::Complaints, testing::Contains("invalid parameter drain"));
	EXPECT_THAT(TestWorld::Complaints, testing::Contains("invalid Condition GroupCount uids1, case1"));
}

} // namespace
} // namespace Tavro
