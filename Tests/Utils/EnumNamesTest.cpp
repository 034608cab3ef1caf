#include "Utils/TavroEnum.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

namespace Tavro {

NAMED_ENUM(PauseTarget, None = 0, PauseTarget_Self = 1, PauseTarget_Mage = 8, All = 4000)

TEST(EnumNames, ReadsWhatDataWrites)
{
	const struct {
		std::string_view text;
		int value;
	} cases[] = {
	    {"PauseTarget_Mage", 8},
	    {" pausetarget_mage ", 8},
	    {"PauseTarget_Self, PauseTarget_Mage", 9},
	    {" 3 ", 3},
	    {"-2", -2},
	    {"ALL", 4000},
	    {"", 0},
	    {"PauseTarget", 0},
	    {"PauseTarget_Self, Nobody", 0},
	    {"99999999999", 0},
	};
	for(const auto &[text, value] : cases)
		EXPECT_EQ(static_cast<int>(TavroEnum::ParseEnum<PauseTarget>(text)), value) << text;
	EXPECT_FALSE(NamesOf<PauseTarget>().Parse("all", false));
}

TEST(EnumNames, WritesTheNumberWhereThereIsNoName)
{
	EXPECT_EQ(TavroString::Format("{0} {1} {0:d}", PauseTarget::All, PauseTarget(5)), "All 5 4000");
}

TEST(EnumNames, SpellMembersOfTheSchemaAsTheDataDo)
{
	const struct {
		std::string enumeration, member, name;
	} cases[] = {
	    {"ClassType", "CT_Warrior", "CtWarrior"},
	    {"StatType", "ST_MaxHP", "StMaxHp"},
	    {"InstanceRewardType", "InstanceReward_Gold", "InstanceRewardGold"},
	    {"RankGradeType", "RankGrade_1st", "RankGrade1St"},
	    {"PackageProcessType", "PProcessT_Pvp", "PprocessTPvp"},
	    {"ResetType", "ResetType_Daily", "Daily"},
	    {"EquipSoulType", "EquipSoulType_InGameSoul", "InGameSoul"},
	};
	google::protobuf::FileDescriptorProto file;
	file.set_name("names.proto");
	for(const auto &[enumeration, member, name] : cases) {
		auto &type = *file.add_enum_type();
		type.set_name(enumeration);
		auto &value = *type.add_value();
		value.set_name(member);
		value.set_number(7);
	}
	google::protobuf::DescriptorPool pool;
	const auto *schema = pool.BuildFile(file);
	ASSERT_TRUE(schema);
	for(const auto &[enumeration, member, name] : cases)
		EXPECT_EQ(EnumNames(*schema->FindEnumTypeByName(enumeration)).NameOf(7), name);

	using Field = google::protobuf::FieldDescriptorProto;
	EXPECT_EQ(TavroString::Format("{0} {1}", Field::TYPE_BOOL, Field::Type(99)), "Bool 99");
	EXPECT_EQ(TavroEnum::ParseEnum<Field::Type>("bool"), Field::TYPE_BOOL);
}

} // namespace Tavro
