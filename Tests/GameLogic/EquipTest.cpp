/*
 * Checks how an equipment item gets its stat lines, skills and maximum level from game data and a
 * saved record. Each test fills its own TestWorld with text records, which the Equip functions
 * then find by uid. LinesOf turns the resulting stat lines into one string, so that a single
 * comparison covers type, base value, growth and final value.
 */
#include "GameLogic/TestWorld.h"

#include "GameLogic/Log/Members.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

/// "type value final" for each line with a stat.
std::string LinesOf(const EquipInfo &info)
{
	std::string text;
	const auto add = [&text](const StatStruct &line) {
		// Slots without a stat type are skipped, so the text shows just the filled ones, main
		// stats before sub stats.
		if(line.StatType)
			text += TavroString::Format("{0}:{1}+{2}={3} ", line.StatType, line.StatValue, line.StatPerLevel, line.StatFinal);
	};
	std::for_each(info.MainStats.begin(), info.MainStats.end(), add);
	std::for_each(info.SubStats.begin(), info.SubStats.end(), add);
	return text;
}

TEST(Equip, GrowsByTwoFormulas)
{
	TestWorld world;
	world.Add<GameData::CharacterInfoSpec>("character.pc.3", "statAttackPowerFactor: 1.2 statHPFactor: 1");
	const StatStruct line = {0, GameData::ST_AttackPower, 340, 17};
	EXPECT_EQ(Equip::CalcStatValue(line, GameData::CT_Mage, 25), 1060);
	// This result fits linear growth: 340 + 17 * 24 * 1.2 is 829.6, and the fraction is dropped.
	// Level 25 counts as 24 levels of growth.
	EXPECT_EQ(Equip::CalcStatValue2(line, GameData::CT_Mage, 25), 829);
	EXPECT_EQ(Equip::CalcStatValue({0, GameData::ST_MaxHP, 100, 10}, GameData::CT_Mage, 11), 209);
	for(const auto calc : {Equip::CalcStatValue, Equip::CalcStatValue2})
		EXPECT_EQ(calc(line, GameData::CT_Mage, 0), calc(line, GameData::CT_Mage, 1));
}

TEST(Equip, TakesItsLinesFromTheRecordOrFromSouls)
{
	TestWorld world;
	world.Add<GameData::ConfigInfoSpec>("config.equip.synthesis.valueIncrease", "value { type: VT_FLOAT float_value: 0.5 }");
	world.Add<GameData::ConfigInfoSpec>("config.equip.synthesis.modIncreasePlus", "value { type: VT_FLOAT float_value: 1 }");
	for(const auto &[grade, level] : {std::pair{7, 20}, {8, 30}})
		world.Add<GameData::EquipGradeSpec>("equip_grade." + std::to_string(grade), "maxLevel: " + std::to_string(level));
	const std::string boots = "bootsMainStat1Type: ST_MaxHP bootsMainStat1Value: 100 bootsMainStat2Type: ST_Evasion "
	                          "bootsMainStat2Value: 7 bootsSubStatType: ST_Hit bootsSubStatValue: 10 bootsSubStatPerLevel: 3 ";
	world.Add<GameData::EquipDragonSoulSpec>("soul.1", boots);
	world.Add<GameData::EquipDragonSoulSpec>(
	    "soul.2", boots + "baseUid: @soul.1 mainSkillUid: 1 subSkillUid: 2 mainSkill2Uid: 3 subSkill2Uid: 4");
	const std::string spec = "type: ET_Boots soulUid: @soul.2 ";
	world.Add<GameData::EquipSpec>("rolled", spec + "equipSoulType: EquipSoulType_Soul equipGrade: EGT_LegendaryPlus");
	world.Add<GameData::EquipSpec>("grown", spec + "equipSoulType: EquipSoulType_InGameSoul equipGrade: EGT_Legendary");
	world.Add<GameData::EquipSpec>("grown.plus", spec + "equipSoulType: EquipSoulType_InGameSoul equipGrade: EGT_LegendaryPlus");
	world.Add<GameData::EquipSpec>("plain", "equipGrade: EGT_Legendary");

	DBSchema::DBEquip record;
	record.set_dbid("item");
	record.set_level(20);
	record.set_souluidmain(UidOf("soul.2"));
	record.set_souluid2(UidOf("soul.2"));
	record.set_mainstat1("ST_AttackPower");
	record.set_mainstat1value(5);
	record.set_substat4("ST_Crit");
	record.set_substat4value(6);
	record.set_substat4perlevel(2);

	// Just the uid of the shared record changes between calls, so differences between the items
	// come from their specs.
	const auto equip = [&record](std::string_view key) {
		record.set_uid(UidOf(key));
		return Equip::Create(record);
	};
	const auto rolled = equip("rolled"), grown = equip("grown"), plus = equip("grown.plus");
	ASSERT_TRUE(rolled && grown && plus);
	// This item uses the lines saved in the record: 6 + 2 * 19 gives 44 at level 20. Its plus
	// grade selects the second pair of skills and allows level 30, so level 20 isn't the maximum.
	EXPECT_EQ(LinesOf(rolled->Info), "StAttackPower:5+0=5 StCrit:6+2=44 ");
	EXPECT_EQ(rolled->Info.MainSkillUid, 3u);
	EXPECT_FALSE(rolled->IsMaxLevel());
	// A growth of 0 to the power of anything adds nothing.
	EXPECT_EQ(LinesOf(grown->Info), "StMaxHp:150+0=150 StEvasion:10+0=10 StHit:10+3=76 ");
	EXPECT_EQ(grown->Info.SubSkillUid, 2u);
	EXPECT_TRUE(grown->IsMaxLevel());
	// The legendary item above had its main values raised by half, 7 to 10.5 and so 10. The plus
	// grade doubles the growth of the sub stat instead, 3 to 6.
	EXPECT_EQ(LinesOf(plus->Info), "StMaxHp:100+0=100 StEvasion:7+0=7 StHit:10+6=146 ");
	EXPECT_EQ(plus->Info.SubSkillUid, 4u);
	// The souls in the record don't make up for a spec that has nothing but a grade.
	EXPECT_FALSE(equip("plain"));
	EXPECT_FALSE(equip("unknown"));
	// By uid alone only the item's own soul counts, and its first pair of skills.
	EXPECT_EQ(Equip::LoadSouls(UidOf("rolled"), 1)->MainSkillUid, 1u);
}

} // namespace
} // namespace Tavro
