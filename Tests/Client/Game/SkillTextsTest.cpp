/*
 * Checks the numbers shown in skill descriptions, the order of skill lists, the combat figures of
 * a player and the rating of a loadout against a monster. Each test adds the table rows it needs,
 * linked by uids made from their names, and then calls TavroSkillHelper or UnitCombat. Figures
 * that depend on a character also need a signed-in user or an entry in MemberInfos, and the level
 * row has to match the character's class and level.
 */
#include "PlayerTest.h"

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/Game/User/Skills/SkillDescType.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/Skills/UnitCombat.h"

namespace Tavro {

using namespace GameData;

class SkillTexts : public PlayerTest {
protected:
	/// A skill whose first part is an effect that strikes, and whose second part strikes by itself.
	SkillInfoSpec &MakeSkill()
	{
		SkillInfoSpec &skill = Tables.Add<SkillInfoSpec>("skill.test");
		skill.SetSkillType("Active");
		skill.SetCastingTime(1500);
		skill.AddOnActive()->SetSkillCompUid("effect"_uid);
		skill.AddOnActive()->SetSkillCompUid("second"_uid);
		auto &effect = Tables.Add<SkillContinuousInfoSpec>("effect");
		effect.SetDuration(2500);
		effect.AddOnEvent()->SetSkillCompUid("first"_uid);
		// The effect names itself as one of its own parts, so a search through the parts must not
		// follow it forever.
		effect.AddOnEvent()->SetSkillCompUid("effect"_uid);
		Tables.Add<SkillActiveInfoSpec>("first").SetApFactor(.12345f);
		Tables.Add<SkillActiveInfoSpec>("second").SetApFactor(1.23456f);
		return skill;
	}
	static std::string ValueOf(const SkillInfoSpec &skill, SkillDescType type, int index, uint32_t level = 1)
	{
		// A parameter that can't be filled shows as "-", which sets it apart from a real value
		// such as "0".
		return TavroSkillHelper::GetDynamicParam({"", index, int(type)}, skill, level, 0).value_or("-");
	}
};

TEST_F(SkillTexts, CountTheirPartsFromTheInside)
{
	SkillInfoSpec &skill = MakeSkill();
	// Parts count from 1, and those inside an effect come before the next part of the skill. Index
	// 1 is therefore "first", with .12345 shown as 12.3. Index 7 is past the end and falls to the
	// last, "second", with 1.23456 shown as 123. Index 0 names no part.
	EXPECT_EQ(ValueOf(skill, SkillDescType::Active_ApFactor, 1), "12.3");
	EXPECT_EQ(ValueOf(skill, SkillDescType::Active_ApFactor, 7), "123");
	EXPECT_EQ(ValueOf(skill, SkillDescType::Active_ApFactor, 0), "-");
	// Times are cut to whole seconds and not rounded: 2500 gives 2 and 1500 gives 1. The casting
	// time belongs to the skill itself, so index 0 works for it.
	EXPECT_EQ(ValueOf(skill, SkillDescType::Continuous_Duration, 1), "2");
	EXPECT_EQ(ValueOf(skill, SkillDescType::Skill_CastingTime, 0), "1");
	EXPECT_EQ(ValueOf(skill, SkillDescType::None, 1), "-");

	// A passive skill grows with each level.
	skill.SetSkillType("Passive");
	skill.clear_onactive();
	skill.AddOnPassive()->SetSkillCompUid("third"_uid);
	// At level 10 this makes .015 * 10 = .15, shown as 15.
	Tables.Add<SkillPassiveInfoSpec>("third").SetBasePercent(.015f);
	EXPECT_EQ(ValueOf(skill, SkillDescType::Passive_BasePercent, 1, 10), "15");
}

TEST_F(SkillTexts, AreFilledForALevelAMasteryAndTheCharacter)
{
	SampleTexts texts{{"lang.none", ""}};
	SkillInfoSpec &skill = MakeSkill();
	skill.AddOnPassive()->SetSkillCompUid("barrier"_uid);
	auto &barrier = Tables.Add<SkillPassiveInfoSpec>("barrier");
	barrier.SetBaseAbsolute(40);
	barrier.SetParams(R"({"absorbFactor": 0.5, "absorbFactorType": "ST_Defence", "statType": "ST_AttackPower"})");
	Tables.Add<CharacterInfoSpec>("character.pc.1").SetClassType(CT_Warrior);
	// The name has to fit the class set above and the level 10 that SignIn gives.
	auto &level = Tables.Add<LevelInfoSpec>("character_level.warrior.level.10");
	level.SetAttackPower(1000);
	level.SetDefence(300);
	// Asked before SignIn, while there is no character to take the defence from.
	EXPECT_THROW(ValueOf(skill, SkillDescType::Stat_Defence, 1), std::exception);

	SignIn([](Protocol::ResCharacterSelect &answer) { answer.MutableCharacter()->SetUid("character.pc.1"_uid); });
	const auto member = std::make_shared<Protocol::MemberInfo>();
	*member->MutableCharacter() = *User().CurrentCharacter();
	// The member holds a copy of the signed-in character, so both have the same id and level.
	User().MemberInfos = {member};
	using enum SkillDescType;
	// The skill amount is .12345 * 1000 = 123.45, shown as 123. The barrier takes its share from
	// the defence, as its params say: 40 + 0.5 * 300 = 190.
	const std::pair<SkillDescType, const char *> values[] = {
	    {Stat_AttackPower, "1,000"},         {Stat_Defence, "300"},        {Active_BaseAmount, "0"},
	    {Active_SkillAmount, "123"},         {Passive_BaseAbsolute, "40"}, {Passive_Barrier_Params_AbsorbFactor, "50"},
	    {Passive_Barrier_SkillAmount, "190"}};
	for(const auto &[type, value] : values)
		EXPECT_EQ(ValueOf(skill, type, 1), value) << int(type);
	// Of the mastery a skill of level 10 uses 1000 points.
	EXPECT_EQ(TavroSkillHelper::GetDynamicParam({"", 1, int(Passive_Barrier_Params_AbsorbFactor)}, skill, 10, 5000), "55");
}

TEST_F(SkillTexts, SayWhatCantBeFilledAsItStands)
{
	SampleTexts texts{{"lang.mastery.desc.apfactor", "+{1}%"}};
	// With no skill to take a figure from, the placeholder stays in the text.
	EXPECT_EQ(TavroSkillHelper::GetSkillSlotSkillFigureText(nullptr, nullptr), "+{1}%");
}

TEST_F(SkillTexts, AreOrderedByTheFirstStepThatDiffers)
{
	using Helper = TavroSkillHelper;
	for(const auto &[name, attribute] : {std::pair("fire", SAT_Fire), std::pair("ice", SAT_Ice)}) {
		Tables.Add<SkillInfoSpec>(std::string("skill.") + name).SetSkillAttribute(attribute);
		// Joins both pieces to the name of the row added above. No such book is made for
		// "unknown", so skill d tests a uid without a row.
		Tables.Add<SkillItemSpec>(name).SetSkillUid(UidOf("skill.", name));
	}
	std::vector<DBSkill> skills;
	for(const auto &[id, book, grade, level] :
	    {std::tuple("a", "ice", 1, 9), std::tuple("b", "ice", 3, 2), std::tuple("c", "fire", 3, 1),
	     std::tuple("d", "unknown", 3, 2), std::tuple("e", "fire", 3, 2)}) {
		DBSkill &skill = skills.emplace_back();
		skill.SetDbid(id);
		skill.SetUid(UidOf(book));
		skill.SetGrade(grade);
		skill.SetLevel(level);
	}
	// Compose puts the low grade first, then the higher level, so a leads and c, at level 1, ends.
	// Change puts the high grade first and then the higher level, which moves a to the end.
	// Succession also starts with the high grade, but has c at level 1 before e at level 2.
	const std::pair<Helper::SortingRule, const char *> orders[] = {{Helper::SortingRuleSkillCompose, "aebdc"},
	                                                               {Helper::SortingRuleSkillChange, "bdeca"},
	                                                               {Helper::SortingRuleSkillSuccession, "cebda"}};
	for(const auto &order : orders) {
		// The rules return a number that is negative when x goes first. The sort isn't stable and
		// starts from the order the previous rule left, so a rule must never call two of these
		// skills equal.
		std::ranges::sort(skills, [&](const DBSkill &x, const DBSkill &y) { return order.first(x, y) < 0; });
		std::string ids;
		for(const DBSkill &skill : skills)
			ids += skill.Dbid();
		EXPECT_EQ(ids, order.second);
	}
	DBRelic plain, rare;
	rare.SetGrade(3);
	rare.SetBaseUid(9);
	// The higher grade goes first, although its base uid is higher too.
	EXPECT_LT(Helper::SortingRuleRelicChange(rare, plain), 0);
}

TEST_F(SkillTexts, RatePlayersAsTheServerDoes)
{
	SampleTexts texts{{"lang.none", ""}};
	SignIn([](Protocol::ResCharacterSelect &answer) { answer.MutableCharacter()->SetUid("character.pc.1"_uid); });
	Tables.Add<CharacterInfoSpec>("character.pc.1").SetClassType(CT_Warrior);
	auto &level = Tables.Add<LevelInfoSpec>("character_level.warrior.level.10");
	level.SetAttackPower(200);
	auto &talent = Tables.Add<CommonTalentStatInfoSpec>("talent.attack");
	talent.SetStatType(ST_AttackPower);
	talent.SetStatValue(7);

	auto member = std::make_shared<Protocol::MemberInfo>();
	DBCharacter &character = *member->MutableCharacter();
	character.SetDbid("C3");
	character.SetUid("character.pc.1"_uid);
	character.SetLevel(10);
	// The slot names the skill by its base uid, the same 5 that addSkill sets.
	member->MutableCharacterSetting()->SetSkill0Uid(5);
	const auto addSkill = [&](uint32_t level, uint32_t grade) {
		DBSkill &skill = *member->AddSkills();
		skill.SetBaseUid(5);
		skill.SetLevel(level);
		skill.SetGrade(grade);
	};
	addSkill(1, 1);
	DBEquip &equip = *member->AddEquips();
	equip.SetLevel(5);
	equip.SetGrade(3);
	User().MemberInfos = {member};

	UnitCombat sums;
	// Load looks for the player by character id. No member has C2, so it reports failure.
	EXPECT_FALSE(UnitCombat().Load("C2"));
	ASSERT_TRUE(sums.Load("C3"));
	EXPECT_EQ(sums.GetStat(ST_AttackPower), 200);
	EXPECT_EQ(sums.GetCharacterCombatPoint(), 12775 + 639 + 2512);
	// MemberInfos shares this member by pointer, so the next Load sees the change. Three points in
	// a talent worth 7 each add 21 to the 200 of the level.
	character.SetSTAttackPower(3);
	UnitCombat grown;
	grown.Load("C3");
	EXPECT_EQ(grown.GetStat(ST_AttackPower), 221);
	EXPECT_EQ(grown.GetStat(ST_None), 0);
}

TEST_F(SkillTexts, KnowWhatAMonsterCantStand)
{
	Tables.Add<SkillInfoSpec>("skill.fire").SetSkillAttribute(SAT_Fire);
	Tables.Add<SkillItemSpec>("book.fire").SetSkillUid("skill.fire"_uid);
	Tables.Add<SkillGradeSpec>("skill_grade.1").SetAttributeValue(100);
	auto &monster = Tables.Add<MonsterInfoSpec>("monster");
	CombatSetting loadout(CombatSettingType::CoParty, "C1");
	// Rewrites the one monster row on each call and reads the loadout as it is by then, so the
	// order of the calls below matters.
	const auto rate = [&](int lightning, int ice, uint64_t stage = 1) {
		monster.SetLightningValue(lightning);
		monster.SetIceValue(ice);
		return UnitCombat::GetAttributeAdvantage(&loadout, "monster"_uid, DCT_None, stage, 1);
	};
	using enum AttributeRelationType;
	EXPECT_EQ(rate(100, 0), Neutral);
	auto skill = std::make_shared<DBSkill>();
	skill->SetUid("book.fire"_uid);
	skill->SetGrade(1);
	loadout.SetSkill(0, skill);
	// The two monster values pull in opposite directions for the fire skill: lightning speaks for
	// it and ice against it. Equal values cancel out, 10 on one side tips the rating and 100 makes
	// it a "very".
	EXPECT_EQ(rate(100, 0), VeryAdvantage);
	EXPECT_EQ(rate(10, 0), Advantage);
	EXPECT_EQ(rate(10, 10), Neutral);
	EXPECT_EQ(rate(0, 10), Disadvantage);
	EXPECT_EQ(rate(0, 100), VeryDisadvantage);
	// Stage 0 gives no rating at all, even with the values that were VeryAdvantage at stage 1.
	EXPECT_EQ(rate(100, 0, 0), None);
}

} // namespace Tavro
