/*
 * Tests how characters, companions and monsters get their stats and skills from game data, and how
 * they behave in and around a fight. The fixture loads a small set of records that the tests
 * extend, and Armoury hands skills, equipment and stones to the units. Most tests put units into a
 * Place, whose time, stage and state they set by hand, and compare the results with sums worked
 * out from the records. Where a whole fight is needed, they use a Ring instead. Records and stones
 * have to be set before the unit that uses them is loaded.
 */
#include "GameLogic/Ring.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Log/Members.h"
#include "GameLogic/Units/Character.h"
#include "GameLogic/Units/Monster.h"
#include "GameLogic/Units/Npc.h"
#include "Utils/TavroException.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

using testing::ElementsAre;

/// A dungeon without a fight. The test may set its state.
struct Place : Dungeon {
	explicit Place(ICombatBridge &host, Tavro::DungeonType type = DungeonType::Adventure)
	    : Dungeon(host, type, ObjectClass::DungeonDummy)
	{
	}
	float GetMonsterMod() const override { return 0.5f; }
	// Seen in the ogre below: 107 HP * 1.5 = 160.5 becomes 160, and fire power 11 * 1.5 = 16.5
	// becomes 16.
	float GetAttributeModifier() const override { return 1.5f; }
	PauseTargetType GetPauseTargetType() const override { return PauseTarget; }

	// May change between two calls, as in the tutorial test. The lines after it make members of
	// Dungeon public, so that a test can set them without running a dungeon.
	PauseTargetType PauseTarget = PauseTargetType::PauseTarget_None;
	using Dungeon::_curCombatTick;
	using Dungeon::_curStage;
	using Dungeon::_state;
};

/// A host that provides skills, equipment and binding stones.
struct Armoury : TestHost {
	// Handed out as it is at the time of the call, so fill it before loading a character.
	std::vector<std::shared_ptr<BindingStone>> Stones;

	std::shared_ptr<Skill> CreateSkill(Character &owner, uint64_t uid) override { return Skill::Create(uid, owner); }
	std::vector<std::shared_ptr<BindingStone>> GetBindingStones(Character &) override { return Stones; }
	std::shared_ptr<SharedAlmanacStat> GetAlmanacStat(Character &) override
	{
		auto stats = std::make_shared<SharedAlmanacStat>();
		// This is the "+ 1" at the end of the expected max HP, attack power and hit.
		stats->Stats.fill(1);
		return stats;
	}
	std::shared_ptr<Equip> CreateEquip(Character &, const std::string &id) override
	{
		// Whatever the id, the item is at level 5. That is the maximum for "sword" and one level
		// short of it for the rest, which decides whether the sub skill counts.
		auto equip = std::make_shared<Equip>(Equip{.DbId = id, .Level = 5, .MaxLevel = id == "sword" ? 5u : 6u, .Info = {}});
		equip->Info.MainStats[0] = {0, GameData::ST_AttackPower, 0, 0, 100};
		equip->Info.MainSkillUid = UidOf("passive");
		equip->Info.SubSkillUid = UidOf("passive");
		return equip;
	}
};

// The framework builds a new fixture for each test, so the records and stones of one test do not
// reach the next.
struct Units : testing::Test {
	Units()
	{
		World.Add<GameData::SkillInfoSpec>("attack", "skillType: 'Attack'");
		World.Add<GameData::SkillInfoSpec>("passive", "skillType: 'Passive'");
		// The mana costs differ, so a cost in a result tells which skill it came from.
		for(const auto &[name, fields] : {std::pair{"fire", "skillGrade: EGT_Rare skillAttribute: SAT_Fire manaCost: 3"},
		                                  {"ice", "skillGrade: EGT_Rare skillAttribute: SAT_Ice manaCost: 4"},
		                                  {"plain", "skillGrade: EGT_Rare manaCost: 5"},
		                                  {"skill.common.crazy", "manaCost: 6"}})
			World.Add<GameData::SkillInfoSpec>(name, std::string("skillType: 'Active' ") + fields);
		World.Add<GameData::SkillInfoSpec>("relic", "skillType: 'Relic' manaCost: 1");
		// Gives each rare skill with an attribute 20 power: one "fire" makes 20, four make 80.
		World.Add<GameData::SkillGradeSpec>("skill_grade.3", "attributeValue: 20");
		World.Add<GameData::LevelInfoSpec>("pc.10", "maxHP: 1000 attackSpeed: 1500 attackPower: 50");
		World.Add<GameData::LevelInfoSpec>("pc.12", "maxHP: 1200 attackSpeed: 1500 attackPower: 60");
		// The highest level on record. The test with level 250 expects these values.
		World.Add<GameData::LevelInfoSpec>("pc.200", "maxHP: 9000");
		World.Add<GameData::CharacterInfoSpec>(
		    "mage", "name: 'Mage' classType: CT_Mage levelPrefix: 'pc' gradePrefix: 'rank' attackUid: @attack");
		// There is no "rank.2" on purpose: the tests rely on the gap between the two ranks.
		World.Add<GameData::CharacterGradeInfoSpec>("rank.1", "passiveSkillUid: @passive");
		World.Add<GameData::CharacterGradeInfoSpec>("rank.3", "passiveSkillUid: @passive");
		// The one talent stat on record. Of the three StatPoints of 7 in the first test, just the
		// first therefore adds something: 7 * 10 HP.
		World.Add<GameData::CommonTalentStatInfoSpec>("common_talent_stat.1", "statType: ST_MaxHP statValue: 10");
		World.Add<GameData::RelicInfoSpec>("ring", "mainStatType: ST_MaxHP mainStatValue: 500");
	}
	// Declared before Host and so destroyed after it.
	TestWorld World;
	Armoury Host;
};

// Follows one mage through loading, decks, fights and a change of level. The steps build on each
// other: the max HP of 1071 found first is part of the later sums.
TEST_F(Units, CharactersAddUpWhatTheyOwn)
{
	World.Add<GameData::BindingStoneInfoSpec>("stone", "statType: ST_Hit statValue: 30 statPerLevel: 5");
	SharedBindingStone stone;
	stone.uid = UidOf("stone");
	stone.level = 5;
	Host.Stones = {BindingStone::Create(stone)};

	Place place(Host);
	Character mage(place);
	SharedCharInfo record;
	record.uid = UidOf("mage");
	record.dbId = "me";
	record.level = 10;
	record.grade = 3;
	record.StatPoints = {7, 7, 7};
	record.expertTalents = {UidOf("passive"), UidOf("passive"), UidOf("passive")};
	record.weaponId = "sword";
	record.bootsId = "boots";
	ASSERT_TRUE(mage.Load(record));
	EXPECT_EQ(mage.MaxHP(), 1000 + 7 * 10 + 1);
	EXPECT_EQ(mage.CurHP, mage.MaxHP());
	EXPECT_EQ(mage.AttackSpeed(), 1500);
	// Sword and boots bring 100 each, the level 50 and the almanac 1.
	EXPECT_EQ(mage.AttackPower(), 50 + 2 * 100 + 1);
	// The first level of the stone gives the 30, so level 5 adds four steps of 5.
	EXPECT_EQ(mage.Hit(), 30 + 4 * 5 + 1);
	// The same talent three times makes one skill of level 3, not three skills.
	ASSERT_EQ(mage.TalentSkills.size(), 1u);
	EXPECT_EQ(mage.TalentSkills[0]->Level(), 3u);
	// Both items bring their main skill, but the boots are at level 5 of 6 and so bring no sub
	// skill.
	EXPECT_EQ(mage.EquipMainSkills.size(), 2u);
	EXPECT_EQ(mage.EquipSubSkills.size(), 1u);
	// The second rank is missing.
	EXPECT_EQ(mage.PassiveSkills.size(), 2u);
	EXPECT_THAT(TestWorld::Complaints, ElementsAre("invalid grade info rank.2"));
	// A grade far above the known ranks still yields just the passives of the two ranks on record.
	record.grade = 2'000'000'000;
	Character braggart(place);
	ASSERT_TRUE(braggart.Load(record));
	EXPECT_EQ(braggart.PassiveSkills.size(), 2u);

	Deck deck;
	deck.CharacterId = "me";
	// The empty slot is dropped before relics are matched by position. The relic in slot 1
	// therefore goes to "ice", which moves up to index 1, and "ice" then costs 4 + 1.
	deck.ActiveSkills = {Skill::Create(UidOf("fire"), mage), nullptr, Skill::Create(UidOf("ice"), mage),
	                     Skill::Create(UidOf("plain"), mage)};
	deck.RelicSkills = {nullptr, Skill::Create(UidOf("relic"), mage), nullptr, nullptr};
	// A 0 is an empty slot. The same ring twice counts twice.
	deck.Relics = {UidOf("ring"), 0, UidOf("ring")};
	// The deck is loaded before each stage, but its relics count only once.
	for(int stages = 0; stages < 3; ++stages)
		EXPECT_TRUE(mage.LoadCombatSetting(&deck));
	EXPECT_EQ(mage.MaxHP(), 1071 + 2 * 500);
	EXPECT_EQ(mage.GetAttributePower(GameData::SAT_Fire), 20u);
	// "plain" has a grade but no attribute, so its 20 must not turn up here.
	EXPECT_EQ(mage.GetAttributePower(GameData::SAT_None), 0u);
	ASSERT_EQ(mage.ActiveSkills.size(), 3u);
	EXPECT_FALSE(mage.ActiveSkills[0]->Relic);
	EXPECT_TRUE(mage.ActiveSkills[1]->Relic);
	// The cost of a relic is added to that of its skill only once.
	DungeonLogNode step;
	for(int fights = 0; fights < 2; ++fights)
		mage.OnEnterCombatForSkill(step.Make<TickLogNode>());
	EXPECT_EQ(mage.ActiveSkills[0]->GetManaCost(), 3);
	EXPECT_EQ(mage.ActiveSkills[1]->GetManaCost(), 4 + 1);

	Deck foreign;
	foreign.CharacterId = "you";
	// The deck belongs to "you" and the mage is "me". A refused deck, like a null one, leaves the
	// skills of the last deck in place.
	EXPECT_FALSE(mage.LoadCombatSetting(&foreign));
	EXPECT_FALSE(mage.LoadCombatSetting(nullptr));
	EXPECT_EQ(mage.ActiveSkills.size(), 3u);
	// Reloading changes the base stats and keeps the bonuses.
	mage.Level = 12;
	ASSERT_TRUE(mage.Load(mage.Uid));
	// The base goes from 1000 to 1200, while the 71 from points and almanac and the two rings
	// stay.
	EXPECT_EQ(mage.MaxHP(), 1271 + 2 * 500);

	mage.Level = 250;
	ASSERT_TRUE(mage.Load(mage.Uid));
	// OrigStat is the base without the bonuses, so the 9000 shows which level record was used.
	EXPECT_EQ(mage.StatMap[GameData::ST_MaxHP].OrigStat, 9000);
}

TEST_F(Units, StonesWorkWhereTheirConditionsSay)
{
	World.Add<GameData::MonsterInfoSpec>("wolf", "attackUid: @attack groupUid: 77");
	// This condition is not valid JSON and counts as no condition. The uid 5 names no loaded
	// skill, as the test asks only whether the passive uid is nonzero.
	World.Add<GameData::BindingStoneInfoSpec>("anywhere", "passiveSkillUid: 5 passiveConditions: 'broken'");
	World.Add<GameData::BindingStoneInfoSpec>("arena", "passiveSkillUid: 5 passiveConditions: '{\"dungeonType\": \"arena\"}'");
	World.Add<GameData::BindingStoneInfoSpec>("wolves", "passiveSkillUid: 5 passiveConditions: '{\"monsterUid\": \"wolf\"}'");
	World.Add<GameData::BindingStoneInfoSpec>("bears", "passiveSkillUid: 5 passiveConditions: '{\"monsterUid\": \"bear\"}'");

	Place forest(Host), arena(Host, DungeonType::Arena);
	// Returns the names of the stones that work in the dungeon, each followed by a space.
	const auto works = [](Dungeon &dungeon) {
		std::string names;
		for(const std::string name : {"anywhere", "arena", "wolves", "bears"}) {
			SharedBindingStone record;
			record.uid = UidOf(name);
			if(BindingStone::Create(record)->GetPassiveUid(dungeon))
				names += name + " ";
		}
		return names;
	};
	EXPECT_EQ(works(arena), "anywhere arena wolves bears ");
	EXPECT_EQ(works(forest), "anywhere wolves bears ");
	// A monster condition holds while there is no monster to compare with, be it for want of a
	// stage or because the stage is empty. Once the wolf is there, "bears" drops out.
	forest._curStage = std::make_shared<Stage>(forest);
	EXPECT_EQ(works(forest), "anywhere wolves bears ");
	forest._curStage->MonsterList.push_back(std::make_shared<Monster>(forest));
	ASSERT_TRUE(static_cast<Monster &>(*forest._curStage->MonsterList[0]).Load(UidOf("wolf")));
	EXPECT_EQ(works(forest), "anywhere wolves ");
}

TEST_F(Units, CompanionsMirrorSkillsAndReloadAnew)
{
	std::string items;
	// Eight items, four with "fire" and then four with "ice". The companion takes the first four,
	// so "ice" does not show at first.
	for(int i = 0; i < 8; ++i) {
		const std::string item = "item." + std::to_string(i);
		World.Add<GameData::SkillItemSpec>(item, i < 4 ? "skillUid: @fire" : "skillUid: @ice");
		items += "initialSkillUids: @" + item + " ";
	}
	World.Add<GameData::CharacterInfoSpec>("npc", "levelPrefix: 'pc' attackUid: @attack " + items);
	Place place(Host);
	Npc npc(place);
	npc.Level = 10;
	const auto skills = [&npc] {
		std::string names;
		for(const auto &skill : npc.ActiveSkills)
			names += GameDataManager::GetStrByUid(skill->Def.Uid) + " ";
		return names;
	};
	// The second load must replace the skills and their power, not add to them, or the power would
	// be 160.
	for(int times = 0; times < 2; ++times) {
		ASSERT_TRUE(npc.Load(UidOf("npc")));
		EXPECT_EQ(skills(), "fire fire fire fire ");
		EXPECT_EQ(npc.GetAttributePower(GameData::SAT_Fire), 80u);
	}
	EXPECT_EQ(npc.CritDmg(), 50);
	// Order and duplicates are kept. "plain", which is in none of the companion's items, is left
	// out.
	npc.SetSkills({UidOf("ice"), UidOf("plain"), UidOf("ice"), UidOf("fire")});
	EXPECT_EQ(skills(), "ice ice fire ");
	npc.UpdateLevel(12);
	EXPECT_EQ(npc.MaxHP(), 1200);
}

TEST_F(Units, MonstersGrowAndKeepTheirTime)
{
	// The 0 is skipped, and "skill.common.crazy" takes no start time. The times go by position to
	// the others: "ice" at 30 seconds, not instant, and "fire" at 20 seconds, instant. "plain" has
	// no time left and stays an ordinary active skill.
	World.Add<GameData::MonsterInfoSpec>(
	    "ogre", "monsterGrade: 'boss' attackUid: @attack maxHP: 100 maxHPMod: 1 attackSpeed: 2000 fireValue: 11 "
	            "skills: 0 skills: @ice skills: @skill.common.crazy skills: @fire skills: @plain "
	            "skillStartSecs: 30 skillStartSecs: 20 skillStartInstant: false skillStartInstant: true");
	Place place(Host);
	Monster ogre(place);
	ASSERT_TRUE(ogre.Load(UidOf("ogre")));
	// Unlike a character, a monster can be loaded just once.
	EXPECT_THROW(ogre.Load(UidOf("ogre")), TavroException);
	ogre.SetLevel(10);
	EXPECT_EQ(ogre.CurHP, 160); // 107, half as strong again
	EXPECT_EQ(ogre.AttackSpeed(), 2000);
	EXPECT_EQ(ogre.GetAttributePower(GameData::SAT_Fire), 16u);
	ASSERT_EQ(ogre.ActiveSkills.size(), 1u);

	// Ticks are milliseconds. A skill is handed out once, so the order of the calls below matters:
	// "fire" is gone at 35 seconds because it was taken at 25.
	const auto due = [&](uint64_t sec, bool isInstant) {
		place._curCombatTick = sec * 1000;
		const auto skill = ogre.GetInstantSkill(isInstant);
		return skill ? GameDataManager::GetStrByUid(skill->Def.Uid) : "";
	};
	EXPECT_EQ(due(19, true), "");
	EXPECT_EQ(due(25, true), "fire");
	EXPECT_EQ(due(35, true), "");
	EXPECT_EQ(due(35, false), "ice");
	EXPECT_EQ(due(60, true), "skill.common.crazy");
	EXPECT_EQ(due(99, false), "");

	Place rift(Host, DungeonType::Rift);
	Monster summoned(rift), boss(rift, ObjectClass::MonsterRift);
	// Set before loading, these values must survive Load and SetLevel, which would otherwise
	// compute the HP from the record. The summoned monster shows that result, here without the
	// factor of 1.5.
	boss.InitBossHP(1'000'000, 400'000);
	for(Monster *monster : {&summoned, &boss}) {
		ASSERT_TRUE(monster->Load(UidOf("ogre")));
		monster->SetLevel(10);
	}
	EXPECT_EQ(summoned.MaxHP(), 107);
	EXPECT_EQ(boss.MaxHP(), 1'000'000);
	EXPECT_EQ(boss.CurHP, 400'000);
}

/// A monster that dies from its own action.
struct Martyr : Monster {
	using Monster::Monster;
	// There is an action to do whenever the unit asks, so a tick gets to DoSkill.
	std::shared_ptr<Skill> GetInstantSkill(bool) override { return Attack; }
	// Dies in the middle of its own action and still reports success, so the caller goes on with a
	// unit that is already dead.
	SkillActionLogNode *DoSkill(std::shared_ptr<Skill>, Unit &, CombatLogNode &at) override
	{
		CurHP = 0;
		OnEvent(CombatEventType::OnDeadCompletely, EventParam::OfUnit(*this), at);
		return &at.Make<SkillActionLogNode>();
	}
};

TEST_F(Units, TheDeadStayDead)
{
	World.Add<GameData::MonsterInfoSpec>("wolf", "attackUid: @attack maxHP: 100");
	Place place(Host);
	place._state = DungeonState::InCombat;
	place._curStage = std::make_shared<Stage>(place);
	const auto martyr = std::make_shared<Martyr>(place), other = std::make_shared<Martyr>(place);
	// The two must be on different sides, or the martyr would have no enemy to act on.
	other->CombatSideType = CombatSideType::Player;
	place._curStage->MonsterList = {martyr};
	place.CharList = {other};
	ASSERT_TRUE(martyr->Load(UidOf("wolf")));
	martyr->SetLevel(1);

	auto step = std::make_shared<DungeonLogNode>();
	auto &tick = step->Make<TickLogNode>();
	martyr->OnEnterCombat(tick);
	// What a tick does after the action must not overwrite the state Dead, nor may later ticks
	// revive the unit.
	for(int steps = 0; steps < 5; ++steps)
		martyr->Tick(300, tick);
	EXPECT_EQ(martyr->UnitState(), UnitState::Dead);
	EXPECT_EQ(martyr->CurHP, 0);
}

TEST_F(Units, HPStaysWithinItsBounds)
{
	World.Add<GameData::MonsterInfoSpec>("titan", "attackUid: @attack defence: 2000000000");
	Place place(Host, DungeonType::Rift);
	Monster titan(place, ObjectClass::MonsterRift);
	// Ten billion does not fit into 32 bits, so a narrowed value anywhere on the way would show in
	// the results.
	titan.InitBossHP(10'000'000'000, 10'000'000'000);
	ASSERT_TRUE(titan.Load(UidOf("titan")));
	titan.SetLevel(0);
	auto step = std::make_shared<DungeonLogNode>();
	auto &hit = step->Make<DamageSkillCompLogNode>();

	titan.ApplyDamage(5'500'000'000);
	EXPECT_EQ(titan.CurHP, 4'500'000'000);
	// 5.5 of 10 billion are lost, which is 55 percent and holds five whole steps of 10 percent.
	EXPECT_EQ(titan.IsDamageHPPercent(1, 0.1f), 5);
	// The HP is exactly at 45 percent, and the bound itself counts.
	EXPECT_TRUE(titan.IsNearDeath(0.45f));
	// The result is what was really healed: 9 billion were offered, but just 5.5 billion were
	// missing.
	EXPECT_EQ(titan.ApplyHeal(9'000'000'000), 5'500'000'000);
	EXPECT_EQ(titan.ApplyHeal(1), 0);
	EXPECT_EQ(titan.ResetHP(-1), 10'000'000'000);
	// Consuming stops at the last HP, whereas the damage after it can kill. That damage of 2 on 1
	// HP ends at 0, not at -1, and healing does not bring the dead back.
	EXPECT_EQ(titan.ConsumeHP(1, hit), 9'999'999'999);
	EXPECT_EQ(titan.CurHP, 1);
	titan.ApplyDamage(2);
	EXPECT_EQ(titan.CurHP, 0);
	EXPECT_EQ(titan.ApplyHeal(5), 0);
	EXPECT_EQ(titan.CurHP, 0);

	// Together with the 2 billion of the record this exceeds a signed 32-bit number. Floats of
	// about 5e9 are 512 apart, hence the wide tolerance.
	titan.StatMap[GameData::ST_Defence].Add(2'000'000'000);
	EXPECT_NEAR(double(titan.ApplyDefence(&titan, hit)), 5e9, 1000);
}

TEST_F(Units, UnknownStatsAndAttributesCountAsNone)
{
	// Enum values without a name are written as numbers. They must add nothing when the data is
	// applied and read as 0 when asked for.
	World.Add<GameData::SkillInfoSpec>("odd", "skillType: 'Active' skillGrade: EGT_Rare skillAttribute: 8");
	World.Add<GameData::RelicInfoSpec>("odd.ring", "mainStatType: 12 mainStatValue: 500");
	World.Add<GameData::BindingStoneInfoSpec>("odd.stone", "statType: 10 statValue: 30");
	SharedBindingStone stone;
	stone.uid = UidOf("odd.stone");
	Host.Stones = {BindingStone::Create(stone)};
	Place place(Host);
	Character mage(place);
	SharedCharInfo record;
	record.uid = UidOf("mage");
	record.level = 10;
	ASSERT_TRUE(mage.Load(record));
	Deck deck;
	// Neither the deck nor the record names a character, so the deck is accepted.
	deck.ActiveSkills = {Skill::Create(UidOf("odd"), mage)};
	deck.Relics = {UidOf("odd.ring")};
	ASSERT_TRUE(mage.LoadCombatSetting(&deck));
	// The level gives 1000 and the almanac 1. The 500 of the ring must not end up here.
	EXPECT_EQ(mage.CurHP, 1001);
	EXPECT_THAT(mage.AttributePowerMap, testing::Each(0u));
	EXPECT_EQ(mage.GetStat(GameData::StatType(12)), 0);
	EXPECT_EQ(mage.GetAttributePower(GameData::SkillAttributeType(8)), 0u);
}

TEST_F(Units, AnswerSmallQuestions)
{
	using Category = CombatEventCategory;
	// The values probe the edges of the ranges: 199 is still a rule, 200 belongs to nothing.
	for(const auto &[value, category] : {std::pair{0, Category::None},
	                                     {199, Category::Rule},
	                                     {200, Category::None},
	                                     {265, Category::Unit},
	                                     {375, Category::Action},
	                                     {3010, Category::Effect}})
		EXPECT_EQ(GetCombatEventCategory(CombatEventType(value)), category) << value;

	World.Add<GameData::MonsterInfoSpec>("wyrm", "attackUid: @attack skills: @fire");
	Place place(Host);
	TargetList dead;
	for(const ObjectClass kind : {ObjectClass::MonsterWorldBoss, ObjectClass::MonsterRift}) {
		Monster boss(place, kind);
		boss.InitBossHP(100, 80);
		ASSERT_TRUE(boss.Load(UidOf("wyrm")));
		boss.SetLevel(1);
		// The world boss takes over the 0, while the rift boss keeps its 80 HP. So one of the two
		// ends up among the dead.
		boss.OnUpdateCurHP(0);
		EXPECT_EQ(boss.CurHP, kind == ObjectClass::MonsterRift ? 80 : 0);
		Unit::AddTarget(ActivateTargetState::Dead, boss, dead);
		// The lookup goes by the id of a skill. The id of the monster itself finds nothing.
		EXPECT_TRUE(boss.GetAvailableTarget(boss.ActiveSkills[0]->ObjectId));
		EXPECT_FALSE(boss.GetAvailableTarget(boss.ObjectId));
	}
	EXPECT_EQ(dead.size(), 1u);
}

TEST_F(Units, AStonesPassiveActsAtTheStonesLevel)
{
	// The passive and the effect share the key "might" and so the uid, which is made from the key
	// alone. The stone leads to the skill "might.passive", whose entry goes to onPassive because
	// of the suffix.
	World.Add(R"(passive might: passiveType: 'Stat' passiveSubType: 'ST_AttackPower' basePercent: 0.5
	             effect might: onPassive: @might
	             skill might.passive: -> Self might)");
	World.Add<GameData::BindingStoneInfoSpec>("stone", "passiveSkillUid: @might.passive");
	Ring::AddRecords(World);
	SharedBindingStone stone;
	stone.uid = UidOf("stone");
	stone.level = 3;
	Host.Stones = {BindingStone::Create(stone)};
	Ring ring(Host);
	ring.Fight(3);
	const auto &ann = static_cast<Character &>(ring.Find("Ann"));
	EXPECT_EQ(ann.AttackPower(), 150);
	// The level is that of the stone, not that of Ann. Without a binding skill, at() throws
	// instead of reading past the end.
	EXPECT_EQ(ann.BindingSkills.at(0)->Level(), 3u);
}

TEST_F(Units, TheArenaMultipliesTheBaseHP)
{
	World.Add<GameData::ConfigInfoSpec>("config.arena.factor.stat.maxHP", "value { type: VT_FLOAT float_value: 2.5 }");
	Place place(Host);
	// Both mages are in the same adventure dungeon, so it is the kind of the object that brings
	// the factor: 1000 * 2.5 = 2500. The second load must not apply it again, which would give
	// 6250.
	for(const auto &[kind, maxHP] : {std::pair{ObjectClass::Character, 1000}, {ObjectClass::CharacterArena, 2500}}) {
		Character mage(place, kind);
		mage.Level = 10;
		for(int loads = 0; loads < 2; ++loads)
			ASSERT_TRUE(mage.Load(UidOf("mage")));
		EXPECT_EQ(mage.MaxHP(), maxHP);
	}
}

TEST_F(Units, TheTutorialDecidesOnSkillsAndMana)
{
	World.Add("monster pup: monsterGrade: 'minion' maxHP: 10 attackUid: @attack skills: @ice");
	Place place(Host);
	place._curStage = std::make_shared<Stage>(place);
	GameData::TutorialStageInfoSpec lesson;
	// The stage keeps a pointer, so the changes made to the lesson in the loop count at the next
	// OnEnterCombat.
	place._curStage->TutorialSpec = &lesson;
	Character mage(place, ObjectClass::CharacterTutorial);
	mage.Level = 10;
	ASSERT_TRUE(mage.Load(UidOf("mage")));
	for(const char *key : {"fire", "ice", "plain"})
		mage.AddSkill(Skill::Create(UidOf(key), mage));
	DungeonLogNode step;
	auto &tick = step.Make<TickLogNode>();

	// IsNextSkill, IsManaMax, and the resulting first skill and mana. The last stage ended with the third skill.
	const std::tuple<bool, bool, const char *, int> cases[] = {
	    {false, false, "fire", 0}, {false, true, "fire", 3}, {true, false, "plain", 0}, {true, true, "plain", 5}};
	for(const auto &[isNextSkill, isManaMax, first, mana] : cases) {
		lesson.SetIsNextSkill(isNextSkill);
		lesson.SetIsManaMax(isManaMax);
		// Set anew for each case, since OnEnterCombat may go back to the first skill. Index 2 is
		// "plain"; full mana means the cost of the chosen skill, 3 for "fire" and 5 for "plain".
		mage.CurSkillIndex = 2;
		mage.OnEnterCombat(tick);
		EXPECT_EQ(GameDataManager::GetStrByUid(mage.CurActiveSkill->Def.Uid), first);
		EXPECT_EQ(int(mage.CurMana), mana) << first;
	}

	Monster pup(place);
	ASSERT_TRUE(pup.Load(UidOf("pup")));
	// With a summoner the pup is not a monster of the stage. It starts without mana, although
	// IsManaMax is still set from the last case.
	pup.Summoner = mage.ObjectId;
	pup.OnEnterCombat(tick);
	EXPECT_EQ(pup.CurMana, 0);

	using enum PauseTargetType;
	// The character is a mage, so a pause meant for the knight stops its skill, and DoSkill
	// returns null.
	for(const auto &[target, mayUse] :
	    {std::pair{PauseTarget_Knight, false}, {PauseTarget_Mage, true}, {PauseTarget_Player, true}}) {
		place.PauseTarget = target;
		EXPECT_EQ(mage.DoSkill(Skill::Create(UidOf("fire"), mage), mage, tick) != nullptr, mayUse) << int(target);
		// Only the monsters of the stage itself follow the lesson.
		EXPECT_TRUE(pup.DoSkill(Skill::Create(UidOf("fire"), pup), mage, tick));
	}
}

TEST_F(Units, WhoComesSecondStopsBesideTheFirst)
{
	Ring::AddRecords(World);
	Ring ring(Host);
	ring.Begin();
	Unit &ann = ring.Find("Ann"), &bob = ring.Find("Bob");
	// Ann starts closer than Bob, so she takes her place first and he has to stop next to her.
	ann.Position.SetPos(0, -6);
	bob.Position.SetPos(0.5f, -8);
	ann.AttackRange = bob.AttackRange = 1;
	ring.Run(1);
	// She stops 0.1 inside her range, not right at its edge.
	EXPECT_NEAR(TavroPosition::Distance(ann.ArrivalPosition, ring.Find("Orc").Position), ann.GetRange(ring.Find("Orc")) - 0.1f,
	            1e-4);
	// The distance is the sum of both sizes: they touch but do not overlap.
	EXPECT_NEAR(TavroPosition::Distance(ann.ArrivalPosition, bob.ArrivalPosition), ann.UnitSize + bob.UnitSize, 1e-4);
}

TEST_F(Units, EachKindOfDungeonHasItsAttributeModifier)
{
	using namespace GameData;
	World.Add<InstanceLabyrinthInfoSpec>("floor", "attributeModifier: 0.5");
	World.Add<InstanceGradeInfoSpec>("instance_grade.1", "attributeModifier: 1");
	World.Add<InstanceGradeInfoSpec>("rift_grade.1", "attributeModifier: 2");
	// The modifier on record is added to 1. The labyrinth takes it from the record "floor", 1 +
	// 0.5, the chapter and the rift from the record of their grade, 1 + 1 and 1 + 2. Without a
	// record, as for rift grade 9 or the mine, it stays 1.
	const std::tuple<DungeonCriteriaType, uint32_t, float> cases[] = {
	    {DCT_Labyrinth, 1, 1.5f}, {DCT_Chapter, 1, 2}, {DCT_Rift, 1, 3}, {DCT_Rift, 9, 1}, {DCT_Mine, 1, 1}};
	for(const auto &[type, grade, modifier] : cases)
		EXPECT_EQ(Monster::GetAttributeModifier(type, UidOf("floor"), grade), modifier) << type;
}

} // namespace
} // namespace Tavro
