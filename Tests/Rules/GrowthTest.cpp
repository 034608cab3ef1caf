/*
 * Checks amounts, next steps and offers that are worked out from table rows for characters,
 * equipment, skills, relics, binding stones and missions. Each test adds just the rows it needs
 * and then asks by grade, level or record, so rows that were left out serve as the cases without a
 * result. Depending on the function, such a case gives null, zero, an empty list or an empty
 * optional, and callers have to tell these apart.
 */
#include "Rules/Growth.h"
#include "Rules/Missions.h"
#include "SampleTables.h"

#include <gmock/gmock.h>

using namespace Tavro;
using namespace Tavro::GameData;
using testing::ElementsAre;

TEST(Growth, OfACharacter)
{
	SampleTables tables;
	// Experience is a running total: level 1 ends at 100 and level 2 at 300.
	tables.Add<LevelInfoSpec>("character_level.warrior.level.1").SetExp(100);
	tables.Add<LevelInfoSpec>("character_level.warrior.level.2").SetExp(300);
	EXPECT_FLOAT_EQ(GetExpProgress(1, 25), 0.25f);
	// Progress counts from the end of the level before: (150 - 100) / (300 - 100) = 0.25. Totals
	// outside the level are held at 0 and 1, and a level without a row gives 0.
	EXPECT_FLOAT_EQ(GetExpProgress(2, 150), 0.25f);
	EXPECT_FLOAT_EQ(GetExpProgress(2, 50), 0);
	EXPECT_FLOAT_EQ(GetExpProgress(2, 999), 1);
	EXPECT_FLOAT_EQ(GetExpProgress(3, 999), 0);

	const auto &first = tables.Add<CommonTalentInfoSpec>("common_talent.druid.1");
	EXPECT_EQ(GetCommonTalentOffer(CT_Druid, 0), &first);
	// 20 leads back to row 1 just as 0 does, while 1 asks for a second row that isn't there.
	EXPECT_EQ(GetCommonTalentOffer(CT_Druid, 20), &first);
	EXPECT_EQ(GetCommonTalentOffer(CT_Druid, 1), nullptr);
	EXPECT_EQ(GetExpertTalentOffer(CT_None, 0), nullptr);
}

TEST(Growth, OfEquipment)
{
	SampleTables tables;
	EquipGradeSpec &grade = tables.Add<EquipGradeSpec>("equip_grade.3");
	grade.SetMaxLevel(8);
	grade.AddFuseMaterialCounts(10);
	grade.SetFuseMithrilCount(1);
	for(const uint32_t level : {7, 8}) {
		EquipEnhanceSpec &step = tables.Add<EquipEnhanceSpec>("equip_enhance.grade3." + std::to_string(level));
		step.AddMaterialUids(77);
		step.AddMaterialCounts(2);
		step.AddFuseMaterialCounts(5);
	}
	EXPECT_NE(GetEquipEnhancement(3, 7), nullptr);
	// Level 8 has a row, but it is the grade's highest level, so nothing can follow. Level 6 fails
	// for the other reason, having no row.
	EXPECT_EQ(GetEquipEnhancement(3, 8), nullptr);
	EXPECT_EQ(GetEquipEnhancement(3, 6), nullptr);
	// The grade gives 10 and the level's row 5 more, so 15 come back. The 2 in the row's ordinary
	// material count play no part.
	EXPECT_EQ(GetDecomposition(3, 8)->Item, (Material{77, 15}));
	EXPECT_EQ(GetDecomposition(3, 8)->Mithril, 1u);
	EXPECT_FALSE(GetDecomposition(3, 6));

	// All pieces share one base uid, so only grade and soul type tell them apart.
	const auto add = [&tables](std::string_view key, EquipGradeType grade, EquipSoulType soul) {
		EquipSpec &equip = tables.Add<EquipSpec>(key);
		equip.SetBaseUid(5);
		equip.SetEquipGrade(grade);
		equip.SetEquipSoulType(soul);
		return &equip;
	};
	const auto *rare = add("equip.a.3", EGT_Rare, EquipSoulType_General);
	// Added before the ordinary piece of the same grade, so a search that ignored the soul type
	// would return this one for the rare piece.
	const auto *dragon = add("equip.a.4s", EGT_RarePlus, EquipSoulType_Soul);
	const auto *next = add("equip.a.4", EGT_RarePlus, EquipSoulType_General);
	add("equip.a.5", EGT_Epic, EquipSoulType_General);
	EXPECT_EQ(GetNextEquip(*rare), next);
	// The one higher grade left is an ordinary piece, which doesn't continue a soul line.
	EXPECT_EQ(GetNextEquip(*dragon), nullptr);

	EXPECT_EQ(GetCrafting(3, 0), nullptr);
	for(const uint32_t index : {1, 2}) {
		EquipCraftingSpec &crafting = tables.Add<EquipCraftingSpec>("crafting." + std::to_string(index));
		crafting.SetEquipGrade(EGT_Rare);
		crafting.SetIndex(index);
	}
	// Index 0 leads to the row with index 1 once there is one.
	EXPECT_EQ(GetCrafting(3, 0)->Index(), 1u);
	EXPECT_EQ(GetCrafting(3, 2)->Index(), 2u);
}

TEST(Growth, OfSkills)
{
	SampleTables tables;
	for(const uint32_t level : {5, 6, 7}) {
		SkillEnhanceSpec &step = tables.Add<SkillEnhanceSpec>("skill_enhance." + std::to_string(level));
		step.AddMaterialUids(1);
		step.AddMaterialCounts(level);
		step.AddHolyMaterialUids(2);
		step.AddHolyMaterialCounts(1);
		// Without its count it takes nothing.
		step.AddEarthMaterialUids(3);
	}
	// The end level is not included: levels 5, 6 and 7 cost 5 + 6 + 7 = 18 of the common material
	// and one holy material each. Amounts of the same material are merged into one entry.
	EXPECT_THAT(GetSkillMaterials(SAT_Holy, 5, 8), ElementsAre(Material{1, 18}, Material{2, 3}));
	EXPECT_THAT(GetSkillMaterials(SAT_Earth, 5, 6), ElementsAre(Material{1, 5}));
	EXPECT_TRUE(GetSkillMaterials(SAT_Holy, 1, 1).empty());
	EXPECT_EQ(GetChromaticScrollUid(EGT_Rare), "item.scroll.chromatic.rare"_uid);
	// A plus grade has no scroll of its own and gives 0, not the scroll of the plain grade.
	EXPECT_EQ(GetChromaticScrollUid(EGT_RarePlus), 0u);
}

TEST(Growth, OfRelicsAndStones)
{
	SampleTables tables;
	RelicGradeInfoSpec &grade = tables.Add<RelicGradeInfoSpec>("relic_grade.5");
	grade.SetUncommonPromote(2);
	grade.SetRarePromote(3);
	grade.SetLegendaryPromote(5);
	// A plus grade at birth uses the count of its plain grade, and MythologyPlus uses the
	// legendary count. No epic count is set in the row, and an Epic birth gives 0.
	const std::pair<EquipGradeType, uint32_t> births[] = {
	    {EGT_None, 0}, {EGT_UncommonPlus, 2}, {EGT_RarePlus, 3}, {EGT_Epic, 0}, {EGT_MythologyPlus, 5}};
	for(const auto &[birth, count] : births) {
		RelicInfoSpec relic;
		relic.SetRelicGrade(EGT_Epic);
		relic.SetBirthGrade(birth);
		EXPECT_EQ(GetPromotionCount(relic), count) << birth;
	}

	// Level 99 gets a row so that its missing result below can't be put down to a missing row, as
	// it can for level 2.
	for(const uint32_t level : {1, 99}) {
		BindingStoneLevelInfoSpec &step = tables.Add<BindingStoneLevelInfoSpec>("binding_stone.level." + std::to_string(level));
		step.SetCountNormal(4);
		step.SetCountEpic(7);
	}
	BindingStoneInfoSpec stone;
	EXPECT_EQ(GetBindingStoneCount(stone, 1), 4u);
	stone.SetGrade(BindingStoneGrade_Epic);
	EXPECT_EQ(GetBindingStoneCount(stone, 1), 7u);
	EXPECT_EQ(GetBindingStoneCount(stone, 2), std::nullopt);
	EXPECT_EQ(GetBindingStoneCount(stone, 99), std::nullopt);
}

TEST(Missions, AreChainedBySeason)
{
	SampleTables tables;
	MissionScheduleInfoSpec season;
	season.SetDailyMissionUidPrefix("daily.1");
	// The chain ends at the missing number 4, so mission 5 doesn't count. The weekly mission is
	// filtered out but doesn't break the chain, which leaves 1 and 3 as daily ones.
	for(const auto &[n, type] :
	    {std::pair(1, Mission_Daily), std::pair(2, Mission_Weekly), std::pair(3, Mission_Daily), std::pair(5, Mission_Daily)})
		tables.Add<MissionInfoSpec>("daily.1." + std::to_string(n)).SetMissionType(type);
	EXPECT_EQ(GetMissions(season, Mission_Daily).size(), 2u);
	EXPECT_EQ(GetMissions(season, Mission_None).size(), 0u);

	AchievementInfoSpec achievement;
	achievement.AddAchieveCounts(50);
	// Number formats inside the braces are accepted. A text with a broken brace is shown as
	// written instead of failing.
	const std::pair<std::string_view, std::string_view> texts[] = {{"Defeat {0} trolls", "Defeat 50 trolls"},
	                                                               {"Earn {0:n0}", "Earn 50"},
	                                                               {"Wake up", "Wake up"},
	                                                               {"Defeat {0} of {", "Defeat {0} of {"}};
	for(const auto &[desc, text] : texts) {
		achievement.SetDesc(desc);
		EXPECT_EQ(GetAchievementDesc(achievement, 0), text);
		// There is no second count to put in, so the description stays untouched.
		EXPECT_EQ(GetAchievementDesc(achievement, 1), desc);
	}
}
