#include "PlayerTest.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"

#include <gmock/gmock.h>

namespace Tavro {

using namespace GameData;
using namespace Protocol;
using testing::ElementsAre;

class Loadouts : public PlayerTest {
protected:
	/// A character with skills of the families 1 to 4, the slots a to d, and all of them in its own loadout.
	void SignInWithSkills()
	{
		SignIn([](ResCharacterSelect &answer) {
			DBCharacterSetting &own = *answer.MutableCharacterSetting();
			own.SetSkill0Uid(1);
			own.SetSkill1Uid(2);
			own.SetSkill2Uid(3);
			own.SetSkill3Uid(4);
			own.SetRelic1Uid(9);
			own.SetSkill0Slot("a");
			own.SetSkill1Slot("b");
			own.SetSkill2Slot("c");
			own.SetSkill3Slot("d");
			DBCharacterCoPartySetting &party = *answer.MutableCharacterCoPartySetting();
			party.SetCharacter1Id("C1");
			party.SetCharacter3Id("C1");
			party.SetCharacter1Skill3Uid(2);
			party.SetCharacter3Skill3Uid(1);
			for(const auto &[id, family, level, grade] :
			    {std::tuple("A", 1, 7, 2), {"A2", 1, 7, 3}, {"A3", 1, 5, 9}, {"B", 2, 1, 1}, {"C", 3, 1, 1}, {"D", 4, 1, 1}}) {
				DBSkill &skill = *answer.AddSkills();
				skill.SetDbid(id);
				skill.SetCharacterId("C1");
				skill.SetBaseUid(family);
				skill.SetLevel(level);
				skill.SetGrade(grade);
			}
			for(const char *id : {"a", "b", "c", "d"}) {
				DBSkillSlot &slot = *answer.AddSkillSlots();
				slot.SetDbid(id);
				slot.SetCharacterId("C1");
			}
			DBRelic &relic = *answer.AddRelics();
			relic.SetDbid("R");
			relic.SetCharacterId("C1");
			relic.SetBaseUid(9);
		});
	}
	static std::string Written(const CombatSetting &loadout)
	{
		std::string text;
		for(int i = 0; i < 4; ++i)
			text += (loadout.GetSkill(i) ? loadout.GetSkill(i)->Dbid() : "-") +
			        (loadout.GetSkillSlot(i) ? loadout.GetSkillSlot(i)->Dbid() : "-") + " ";
		return text;
	}
	CombatSettingManager &_loadouts = CombatSettingManager::Instance();
};

TEST_F(Loadouts, TakeTheBestCopyOfEachSkill)
{
	SignInWithSkills();
	const auto own = _loadouts.GetMyCombatSetting();
	ASSERT_TRUE(own);
	EXPECT_EQ(Written(*own), "A2a Bb Cc Dd ");
	EXPECT_EQ(own->GetRelic(1)->Dbid(), "R");
	EXPECT_TRUE(_loadouts.IsMyOwnEquippedSkill("A2"));
	EXPECT_FALSE(_loadouts.IsMyOwnEquippedSkill("A"));
	// A character that is named twice stands in its first place.
	EXPECT_EQ(Written(*_loadouts.GetCoPartySetting("C1")), "-- -- -- B- ");
	EXPECT_EQ(_loadouts.GetCoPartySetting("stranger"), nullptr);
	EXPECT_EQ(_loadouts.GetSoloPartySetting("C1"), nullptr);

	// What a screen edits stays until it is dropped.
	Receive([](Response &response) { response.MutableCharacterSetting()->MutableCharacterSetting()->SetSkill0Uid(3); });
	EXPECT_EQ(_loadouts.GetMyCombatSetting(), own);
	_loadouts.ClearTempCombatSetting(CombatSettingType::MyOwn);
	EXPECT_EQ(Written(*_loadouts.GetMyCombatSetting()), "C- -- -- -- ");
}

TEST_F(Loadouts, AreEditedInPlace)
{
	SignInWithSkills();
	CombatSetting loadout = *_loadouts.GetMyCombatSetting();
	loadout.SkillDropped(3, 0);
	EXPECT_EQ(Written(loadout), "Dd A2a Bb Cc ");
	loadout.SkillDropped(0, 2);
	EXPECT_EQ(Written(loadout), "A2a Bb Dd Cc ");
	EXPECT_FALSE(loadout.SetSkill(4, nullptr));
	EXPECT_EQ(loadout.GetSkillIndex("nobody's"), -1);

	DBCharacterPreset preset;
	preset.SetPresetCharacterId("C2");
	preset.SetSkill1Uid(3);
	loadout.ApplyPreset(preset);
	EXPECT_EQ(Written(loadout), "A2a Bb Dd Cc ");
	preset.SetPresetCharacterId("C1");
	loadout.ApplyPreset(preset);
	EXPECT_EQ(Written(loadout), "-a Cb -d -c ");

	const CharacterSkillRelicSet set = loadout.ToSkillRelicSet();
	EXPECT_EQ(set.CharacterId(), "C1");
	EXPECT_EQ(set.Skill1Uid(), 3u);
	EXPECT_EQ(set.Skill3Slot(), "c");
	EXPECT_EQ(CombatSetting::ToSkillRelicSetFromPreset(preset).Skill1Uid(), 3u);
}

TEST_F(Loadouts, FollowThePartyAndItsSkills)
{
	SignInWithSkills();
	const auto mine = _loadouts.MyPartyMemberInfo();
	DBSkill grown = *mine->GetSkill("B");
	grown.SetGrade(2);
	_loadouts.UpdateSkill(grown);
	EXPECT_TRUE(mine->GetAttributeMapSkills(SAT_None, 1, 2).empty());
	EXPECT_THAT(IdsOf(mine->GetAttributeMapSkills(SAT_None, 2, 2)), ElementsAre("B"));
	for(const char *id : {"p3", "p1", "p2"}) {
		DBCharacterPreset preset;
		preset.SetDbid(id);
		preset.SetPresetCharacterId("C1");
		_loadouts.UpdatePreset(preset);
	}
	EXPECT_THAT(IdsOf(mine->Presets), ElementsAre("p1", "p2", "p3"));
	EXPECT_EQ(mine->GetPreset(3), nullptr);

	Receive([](Response &response) {
		MemberInfo &friendly = *response.MutablePartyInfo()->AddMemberInfo();
		friendly.MutableCharacter()->SetDbid("C7");
		DBSkill &skill = *friendly.AddSkills();
		skill.SetDbid("X");
		skill.SetCharacterId("C7");
	});
	EXPECT_THAT(IdsOf(_loadouts.GetAllPartySkills()), ElementsAre("X"));
	EXPECT_EQ(_loadouts.GetSkill("A"), nullptr);
}

TEST_F(Loadouts, AskTheRulesOfSkills)
{
	for(int step = 1; step <= 3; ++step) {
		SkillItemSpec &item = Tables.Add<SkillItemSpec>("item.fire." + std::to_string(step));
		SkillInfoSpec &skill = Tables.Add<SkillInfoSpec>("fire." + std::to_string(step));
		item.SetSkillUid(skill.Uid());
		skill.SetSkillGrade(EquipGradeType(step));
		skill.SetSkillAttribute(SAT_Fire);
	}
	Tables.Add<SkillGradeSpec>("skill_grade.2").SetMaxLevel(20);
	DBSkill fire;
	fire.SetUid(UidOf("item.fire.2"));
	fire.SetLevel(1);
	EXPECT_EQ(TavroSkillHelper::GetSkillInfo(UidOf("fire.2")), TavroSkillHelper::GetSkillInfo(&fire));
	EXPECT_EQ(TavroSkillHelper::GetAttribute(&fire), SAT_Fire);
	EXPECT_EQ(TavroSkillHelper::GetMaxLevel(&fire), 20u);
	EXPECT_FALSE(TavroSkillHelper::IsMaxLevel(&fire));
	EXPECT_FALSE(TavroSkillHelper::IsMaxLevel(nullptr));
	EXPECT_EQ(TavroSkillHelper::GetNextGradeSkillUid(&fire), UidOf("item.fire.3"));
	EXPECT_EQ(TavroSkillHelper::GetPrevGradeSkillUid(&fire), UidOf("item.fire.1"));
	fire.SetUid(UidOf("item.fire.1"));
	EXPECT_EQ(TavroSkillHelper::GetPrevGradeSkillUid(&fire), 0u);
	EXPECT_EQ(TavroSkillHelper::GetSkillGradeType("epic"), EGT_Epic);
	EXPECT_EQ(TavroSkillHelper::GetSkillGradeType("Epic"), EGT_None);
	EXPECT_FALSE(TavroSkillHelper::IsGeCharacterLevel(1000));

	Tables.SetConfig("config.skill_slot.mastery.level", 100);
	DBSkillSlot slot;
	slot.SetMastery(250);
	EXPECT_TRUE(TavroSkillHelper::IsSkillSlotLevelLimit(&slot, &fire));
	const SampleTexts texts{{"lang.mastery.desc.levels.missing", "Levels missing: {0}"}};
	EXPECT_EQ(TavroSkillHelper::GetSkillSlotLevelDownText(&slot, &fire), "Levels missing: 1");
	EXPECT_FLOAT_EQ(TavroSkillHelper::SkillMasterFactor(&slot, &fire), 2.5f);
	EXPECT_FLOAT_EQ(TavroSkillHelper::SkillMasterRealFactor(&slot, &fire), 1);
}

} // namespace Tavro
