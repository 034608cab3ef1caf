#include "PlayerTest.h"

#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Character.h"
#include "Utils/TavroException.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace Tavro {
namespace {

/// A warrior and a mage in a party, in the packed world.
class FightsOnTheDevice : public PlayerTest {
protected:
	FightsOnTheDevice()
	{
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(TAVRO_WORLD "/GameData", 1);
		SignIn([](Protocol::ResCharacterSelect &answer) {
			for(const auto &[id, uid] : {std::pair{"C1", "character.pc.1"}, {"C2", "character.pc.3"}}) {
				DBCharacter &character = *answer.AddMemberInfo()->MutableCharacter();
				character.SetDbid(id);
				character.SetUid(UidOf(uid));
				character.SetLevel(10);
			}
			for(const char *line : {"cleave", "bash", "wall"}) {
				DBSkill &skill = *answer.AddSkills();
				skill.SetDbid(line);
				skill.SetCharacterId("C1");
				skill.SetUid(Item(line));
				skill.SetBaseUid(Item(line));
			}
			*answer.MutableMemberInfo()->at(0).MutableSkills() = answer.Skills();
			answer.MutableCharacterSetting()->SetSkill0Uid(Item("cleave"));
			answer.MutableCharacterSoloPartySetting()->SetCharacter1Id("C1");
			answer.MutableCharacterSoloPartySetting()->SetCharacter1Skill0Uid(Item("bash"));
			answer.MutableCharacterCoPartySetting()->SetCharacter0Id("C1");
			answer.MutableCharacterCoPartySetting()->SetCharacter0Skill0Uid(Item("wall"));
		});
	}
	static uint64_t Item(const char *line) { return UidOf("skill_item.warrior.", line, ".fire.1"); }

	struct : DungeonProxyLocal {
		using DungeonProxyLocal::FindDungeon;
	} Proxy;
};

TEST_F(FightsOnTheDevice, TakeTheSavedLoadoutsAndTheStones)
{
	const nlohmann::json settings = {{"characterId", "C1"},
	                                 {"dungeonId", ""},
	                                 {"dungeonUid", UidOf("instance_dungeon.test.1")},
	                                 {"stageUid", UidOf("instance_chapter.chapter2.1")},
	                                 {"dungeonType", 5},
	                                 {"grade", 1},
	                                 {"level", 1},
	                                 {"affix", nullptr}};
	const auto join = [&]() -> Character & {
		Proxy.JoinInstance("", "C1", settings);
		return dynamic_cast<Character &>(*Proxy.FindDungeon(DungeonType::Instance)->CharList.at(0));
	};
	Character &warrior = join();
	ASSERT_EQ(warrior.ActiveSkills.size(), 1u);
	EXPECT_EQ(warrior.ActiveSkills[0]->DbId, "bash");
	EXPECT_EQ(Proxy.GetPersonalDeck(warrior)->ActiveSkills[0]->DbId, "cleave");
	EXPECT_EQ(Proxy.GetCoPartyDeck(warrior)->ActiveSkills[0]->DbId, "wall");
	EXPECT_EQ(Proxy.GetUnitName(DungeonType::Instance, "C1"), warrior.Name());
	// The mage is in no loadout of the player's, and gets none of the warrior's skills.
	for(const UnitPtr &unit : warrior.Dungeon.CharList)
		if(unit->DbId == "C2") {
			EXPECT_TRUE(unit->ActiveSkills.empty());
		}

	const auto *spec = *GameDataManager::GetDataList<GameData::BindingStoneInfoSpec>().begin();
	const int64_t without = warrior.GetStat(spec->StatType());
	const auto stone = std::make_shared<DBBindingStone>();
	stone->SetUid(spec->Uid());
	stone->SetLevel(1);
	User().BindingStones = {stone};
	EXPECT_EQ(join().GetStat(spec->StatType()), without + int64_t(spec->StatValue()));

	EXPECT_THROW(Proxy.UpdateState(DungeonType::Rift), TavroException);
}

TEST_F(FightsOnTheDevice, AStepIsShownASecondAfterItWasMade)
{
	for(const auto &[age, isDue] : {std::pair{999, false}, {1000, true}, {-5000, true}}) {
		const auto step = std::make_shared<DungeonLogNode>();
		step->CurTick = TavroTime::UtcNowULong() - uint64_t(int64_t(age));
		step->SharedInstance = std::make_shared<SharedArena>();
		FightFeed &feed = *Proxy.Feed(DungeonType::Adventure);
		feed.Clear();
		feed.Snapshot = std::make_shared<SharedDungeon>();
		feed.Push({step});
		EXPECT_EQ(Proxy.UpdateState(DungeonType::Adventure) == step, isDue) << age;
		EXPECT_EQ(feed.Snapshot == nullptr, isDue) << "the snapshot of an arena is none for an adventure";
	}
}

} // namespace
} // namespace Tavro
