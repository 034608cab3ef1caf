/*
 * Checks how stages, monsters and characters are resolved from table records, mostly through the
 * text form of their keys. A stage finds its dungeon by the dungeon's stage prefix, and from there
 * its area; a character finds its model by way of a grade record. The tests load the linked
 * records into SampleTables first, since the rules take only uids and look up the rest.
 */
#include "Rules/Stages.h"

#include "Rules/Characters.h"
#include "SampleTables.h"

#include <gmock/gmock.h>

using namespace Tavro;
using namespace Tavro::GameData;

TEST(Stages, KnowTheirPlaceOnTheRoad)
{
	SampleTables tables;
	// The first prefix is also the beginning of every key of chapter 10, so a lookup that stopped
	// at the first match would put adv.chapter10.2 in chapter 1.
	for(const std::string chapter : {"adv.chapter1", "adv.chapter10"}) {
		ArtAreaInfoSpec &area = tables.Add<ArtAreaInfoSpec>("area." + chapter);
		AdventureDungeonInfoSpec &dungeon = tables.Add<AdventureDungeonInfoSpec>("dungeon." + chapter);
		dungeon.SetStagePrefix(chapter);
		dungeon.SetStageCount(12);
		dungeon.SetAreaUid(area.Uid());
	}
	// The index is chapter * 10'000 + stage: adv.chapter10.2 gives 100'002. Stage 13 exceeds the
	// stage count of 12, so its number is 0, yet its index is still 100'013.
	const struct {
		std::string key;
		uint32_t number, index;
		std::string_view area;
	} cases[] = {
	    {"adv.chapter1.2", 2, 10'002, "area.adv.chapter1"},
	    {"adv.chapter10.2", 2, 100'002, "area.adv.chapter10"},
	    {"adv.chapter10.13", 0, 100'013, "area.adv.chapter10"},
	    {"adv.chapter10", 0, 0, "area.adv.chapter1"},
	    {"test.7", 0, 7, ""},
	    {"test", 0, 0, ""},
	};
	for(const auto &[key, number, index, area] : cases) {
		const uint64_t uid = tables.Add<AdventureStageInfoSpec>(key).Uid();
		EXPECT_EQ(GetStageNumber(uid), number) << key;
		EXPECT_EQ(GetWholeStageIndex(uid), index) << key;
		const auto *found = GetStageArea<AdventureDungeonInfoSpec>(uid);
		EXPECT_EQ(found ? GameDataManager::GetStrByUid(found->Uid()) : "", area) << key;
	}
	EXPECT_EQ(GetStageNumber("adv.chapter1.3"_uid), 0u) << "it has no record";
	// Progress is not the whole stage index: the same stage gives 20'002 here and 100'002 above.
	EXPECT_EQ(GetAdventureProgress("dungeon.adv.chapter10"_uid, "adv.chapter10.2"_uid), 20'002u);
	EXPECT_EQ(GetStageArea<AdventureDungeonInfoSpec>(7), nullptr);

	tables.Add<InstanceMineInfoSpec>("mine.1").SetName("Iron Mine");
	EXPECT_EQ(GetStageName("mine.1"_uid), "Iron Mine");
	EXPECT_EQ(GetStageName(7), "unknown stageName 7");
}

TEST(Stages, MonstersShowTheirElements)
{
	// The highest value is the main element and the next one the sub. A tie for main goes to the
	// earlier element (fire before ice), a tie for sub to the later (earth after ice). Shadow 5
	// beside fire -9 shows nothing.
	const struct {
		int fire, ice, earth, shadow;
		SkillAttributeType main, sub;
	} cases[] = {
	    {0, 0, 0, 0, SAT_None, SAT_None},    {5, 0, 0, 0, SAT_Fire, SAT_None},  {5, 5, 0, 0, SAT_Fire, SAT_Ice},
	    {1, 3, 3, 9, SAT_Shadow, SAT_Earth}, {-9, 0, 0, 5, SAT_None, SAT_None},
	};
	for(const auto &[fire, ice, earth, shadow, main, sub] : cases) {
		MonsterInfoSpec monster;
		monster.SetFireValue(fire);
		monster.SetIceValue(ice);
		monster.SetEarthValue(earth);
		monster.SetShadowValue(shadow);
		EXPECT_EQ(GetMonsterAttributes(monster).Main, main);
		EXPECT_EQ(GetMonsterAttributes(monster).Sub, sub);
	}
	MonsterInfoSpec boss;
	for(const uint64_t skill : {uint64_t{1}, "skill.common.crazy"_uid, "skill.adv.crazy.skill1"_uid, uint64_t{2}})
		boss.AddSkills(skill);
	// Both crazy skills are left out, and the others keep their order.
	EXPECT_THAT(GetShownSkills(boss), testing::ElementsAre(1, 2));
}

TEST(Stages, CharactersLookLikeTheirGrade)
{
	SampleTables tables;
	CharacterInfoSpec &mage = tables.Add<CharacterInfoSpec>("character.pc.3");
	mage.SetGradePrefix("character_grade.mage");
	const ArtModelInfoSpec &model = tables.Add<ArtModelInfoSpec>("model.mage");
	tables.Add<CharacterGradeInfoSpec>("character_grade.mage.6").SetModelUid(model.Uid());
	// The grade is appended to the character's prefix: character_grade.mage.6 names the model.
	// Grade 7 has no record, hence no model.
	EXPECT_EQ(GetCharacterModel(mage.Uid(), 6), &model);
	EXPECT_EQ(GetCharacterModel(mage.Uid(), 7), nullptr);
}
