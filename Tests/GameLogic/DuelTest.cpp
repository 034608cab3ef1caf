/*
 * Plays one seeded fight of a level 10 character against a level 10 monster and compares the blows
 * with numbers reckoned beforehand. Fight steps the dungeon, which gets its monster from
 * CreateNewStage, and gathers the hits from the combat log into Blows. The fixture fills the game
 * tables before a Duel enters, since hero and foe are looked up there by uid.
 */
#include "GameLogic/TestWorld.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Character.h"
#include "GameLogic/Units/Monster.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

/// One character against one monster, both with only their basic attacks.
class Duel : public Dungeon {
public:
	explicit Duel(TestHost &host) : Dungeon(host, DungeonType::Dummy, ObjectClass::DungeonDummy) {}

	/// Runs the fight to its end, and fills Blows with "step:damage" for the hits of each side.
	void Fight(int seed)
	{
		auto player = std::make_shared<Character>(*this);
		player->Level = 10;
		ASSERT_TRUE(player->Load(UidOf("hero")));
		EnterDungeon({player}, 1);
		uint64_t now = 1'000'000;
		UpdateState(now);
		int step = 0;
		// Seeding at EnterCombat makes the fight's draws independent of what came before. The
		// limit counts steps in combat, so it ends a fight that nobody wins.
		while(State() != DungeonState::FinishStage && step < 100) {
			if(State() == DungeonState::EnterCombat)
				Random.SetSeed(seed);
			// A step is due once more than StepTime has passed, so the extra millisecond gives one
			// step a round.
			now += StepTime;
			for(const auto &record : UpdateState(now + 1))
				if(record->DungeonState == DungeonState::InCombat) {
					++step;
					std::vector<DamageSkillCompLogNode *> hits;
					record->CombatLogNode->GetCombatLogNodesInChildren(hits);
					for(const DamageSkillCompLogNode *hit : hits)
						Blows[hit->CasterId == player->ObjectId ? 0 : 1] +=
						    TavroString::Format("{0}:{1}{2} ", step, hit->FinalDamage(), hit->IsCritical ? "!" : "");
				}
		}
		PlayerHP = player->CurHP;
		MonsterHP = CurStage()->MonsterList[0]->CurHP;
	}

	std::string Blows[2];
	int64_t PlayerHP = 0, MonsterHP = 0;

protected:
	std::shared_ptr<Stage> CreateNewStage(uint64_t) override
	{
		auto stage = std::make_shared<Stage>(*this);
		auto monster = std::make_shared<Monster>(*this);
		if(monster->Load(UidOf("foe")))
			monster->SetLevel(10);
		monster->InitStartPosition({0, 5.2f, 0, -1});
		stage->MonsterList.push_back(monster);
		return stage;
	}
	void SetCharPositions(const std::vector<UnitPtr> &units) override { units[0]->InitStartPosition({0, -5, 0, 1}); }
};

struct DuelTest : testing::Test {
	DuelTest()
	{
		World.Add<GameData::SkillActiveInfoSpec>("blow", "onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1");
		World.Add<GameData::SkillInfoSpec>("attack", "skillType: 'Attack' onActive { targetType: 'Target' skillCompUid: @blow }");
		World.Add<GameData::LevelInfoSpec>("level.10", "maxHP: 3000 attackSpeed: 1000 attackPower: 500 defence: 150");
		World.Add<GameData::CharacterInfoSpec>("hero",
		                                       "classType: CT_Warrior levelPrefix: 'level' attackRange: 1 attackUid: @attack");
		World.Add<GameData::MonsterInfoSpec>("foe", "monsterGrade: 'minion' attackRange: 1 attackUid: @attack maxHP: 2500 "
		                                            "attackSpeed: 1600 attackPower: 300 defence: 200");
	}
	TestWorld World;
	TestHost Host;
};

TEST_F(DuelTest, GoesAsReckonedByHand)
{
	Duel duel(Host);
	duel.Fight(1);
	// The monster's 2500 HP stop at 0 though the blows add up to 2627. The six blows on the player
	// make 1703, which leaves 1297 of 3000.
	EXPECT_EQ(duel.Blows[0], "10:0 15:455 20:443 25:437 30:434 35:438 40:420 ");
	EXPECT_EQ(duel.Blows[1], "10:280 16:287 22:288 28:283 34:278 40:287 ");
	EXPECT_EQ(duel.MonsterHP, 0);
	EXPECT_EQ(duel.PlayerHP, 1297);
	EXPECT_TRUE(duel.IsWin);
	// A fresh generator with the same seed must agree after 38 draws, so a draw added to the fight
	// shows up even where the damage stays the same.
	CombatRandom random;
	random.SetSeed(1);
	for(int draws = 0; draws < 38; ++draws)
		random.Prob();
	EXPECT_EQ(duel.Random.Prob(), random.Prob());

	Duel lucky(Host);
	lucky.Fight(6);
	EXPECT_THAT(lucky.Blows[0], testing::HasSubstr(" 15:674! "));
}

} // namespace
} // namespace Tavro
