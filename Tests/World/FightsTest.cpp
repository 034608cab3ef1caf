#include <messages.h>

#include "../Tools/tavro-fight/Fight.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Units/Character.h"
#include "Players/BuildFolder.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroException.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Tavro {
namespace {

/// Checks the balance of the packed world in simulated fights. Keep these results when you change its numbers.
struct FightsTest : testing::Test {
	static void SetUpTestSuite()
	{
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(PackedWorld() + "/GameData", 1);
		TavroCombatLog::Listener = [](CombatLogCategory, const std::string &text) {
			// Expected when a silenced unit has attacked: it has left the silenced state before the silence ends.
			if(!text.ends_with("in trigger(OnMezEnd)\n"))
				Complaints.push_back(text);
		};
	}
	static void TearDownTestSuite()
	{
		TavroCombatLog::Listener = nullptr;
		GameDataManager::Instance().Clear();
	}
	FightsTest() { Complaints.clear(); }
	static inline std::vector<std::string> Complaints;

	struct Outcome {
		bool IsOver = false, IsWin = false;
		/// The length of combat in seconds.
		uint64_t Time = 0;
	};
	static Outcome Run(const FightSettings &settings)
	{
		Fight fight(settings);
		fight.Place().IsLocal = false;
		Outcome outcome;
		for(int i = 0; i < 2000 && !fight.IsOver(); ++i) {
			fight.Step();
			if(fight.Place().IsInCombat())
				outcome.Time = fight.Place().CurCombatTick() / 1000;
		}
		outcome.IsOver = fight.IsOver();
		outcome.IsWin = fight.Result ? fight.Result->IsWin : fight.Place().IsWin;
		return outcome;
	}
};

TEST_F(FightsTest, WhoeverSetsOutCanWalkTheFirstRoad)
{
	for(int stage = 1; stage <= 20; ++stage)
		for(const bool isBoss : {false, true}) {
			const Outcome outcome = Run({.Stage = "adventure_stage.chapter1." + std::to_string(stage), .IsBoss = isBoss});
			EXPECT_TRUE(outcome.IsWin) << stage << (isBoss ? " boss" : "");
			EXPECT_GE(outcome.Time, 7u) << stage;
			EXPECT_LE(outcome.Time, isBoss ? 60u : 40u) << stage;
		}
	EXPECT_FALSE(Run({.Stage = "adventure_stage.chapter2.10"}).IsWin);
	EXPECT_THAT(Complaints, testing::IsEmpty());
}

TEST_F(FightsTest, EveryKindOfDungeonComesToAnEnd)
{
	struct Case {
		const char *Stage;
		/// The level of the party and of the dungeon.
		uint32_t Level;
		bool CanWin;
	};
	const Case cases[] = {{"adventure_stage.chapter5.19", 130, true},
	                      {"instance_labyrinth.2.5", 70, true},
	                      {"instance_bastion.1.mon", 40, true},
	                      {"instance_chapter.chapter2.1", 50, true},
	                      {"instance_mine.chapter1.5", 25, true},
	                      {"instance_rift.stage.1", 60, true},
	                      {"instance_worldboss.stage.1", 60, false},
	                      {"instance_worldboss.stage.1", 180, false},
	                      {"tutorial_stage.1", 1, true},
	                      {"arena", 50, true}};
	for(const Case &one : cases) {
		int wins = 0;
		for(int seed = 1; seed <= 4; ++seed) {
			const Outcome outcome =
			    Run({.Stage = one.Stage, .Level = one.Level, .SkillGrade = 3, .DungeonLevel = one.Level, .Seed = seed});
			EXPECT_TRUE(outcome.IsOver) << one.Stage;
			EXPECT_LE(outcome.Time, 180u) << one.Stage;
			wins += outcome.IsWin;
		}
		EXPECT_EQ(wins > 0, one.CanWin) << one.Stage << " at " << one.Level;
	}
	EXPECT_THAT(Complaints, testing::IsEmpty());
}

TEST_F(FightsTest, AnythingMayHappenOnTheWay)
{
	Fight fight({.Stage = "adventure_stage.chapter1.7", .Level = 8});
	auto &adventure = static_cast<DungeonAdventure &>(fight.Place());
	adventure.IsLocal = false;
	CombatRandom random;
	random.SetSeed(3);
	int stages = 0;
	for(int step = 0; step < 20000; ++step) {
		const DungeonState before = adventure.State();
		ASSERT_NO_THROW(fight.Step()) << step;
		stages += before != DungeonState::StageCompleted && adventure.State() == DungeonState::StageCompleted;
		// Requests of players and changes of the party may come at any moment.
		switch(random.Range(0, 400)) {
		case 0:
			adventure.OnChallengeStarted("hero1", 1);
			break;
		case 1:
			adventure.OnAutoHuntingStart("hero2", 1, true, 1'700'000'900'000);
			break;
		case 2:
			adventure.LeaveDungeon("hero" + std::to_string(random.Range(1, 5)));
			break;
		case 3:
			adventure.UpdateMemberInfos({Fight::MakeMember("druid", "hero4", 9, 2), Fight::MakeMember("rogue", "hero2", 12, 1)});
			break;
		case 4:
			adventure.Pause(0, nullptr);
			break;
		default:
			break;
		}
	}
	EXPECT_GT(stages, 50);
	EXPECT_EQ(adventure.CharList.size(), 4u);
}

TEST_F(FightsTest, TheSameSeedIsTheSameFight)
{
	const auto play = [](int seed) {
		Fight fight({.Stage = "adventure_stage.chapter1.9", .Seed = seed});
		std::vector<int64_t> health;
		while(!fight.IsOver()) {
			fight.Step();
			for(const UnitPtr &unit : fight.Place().CharList)
				health.push_back(unit->CurHP);
		}
		return health;
	};
	const auto first = play(1);
	EXPECT_NE(first, play(2));
	EXPECT_EQ(first, play(1));
}

/// Finds records that load without an error but have no effect in a fight, or the opposite of their description.
TEST_F(FightsTest, SkillsDoWhatTheyPromise)
{
	const auto defs = Definitions::Current();
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillContinuousInfoSpec>()) {
		const std::string &key = GameDataManager::GetStrByUid(spec->Uid());
		const EffectDef &effect = *defs->GetEffect(spec->Uid());
		for(const PassiveDef *passive : effect.Passives) {
			using enum EnhanceType;
			EXPECT_NE(passive->Type, PassiveSkillCompType::Taunt) << key;
			EXPECT_THAT(passive->EnhanceType, testing::Not(testing::AnyOf(DamageToBarrier, DamageByDefence, DamageByEnemyHp)))
			    << key;
			if(passive->EnhanceType == CastingSpeed || passive->EnhanceType == DefencePanetration) {
				EXPECT_EQ(passive->BasePercent < 0, effect.BenefitType == ContinuousBenefitType::Buff) << key;
			}
			// The owner of an affix is an invisible structure, which no condition on "Self" can mean.
			for(const ConditionDef &condition : passive->Conditions)
				EXPECT_FALSE(key.starts_with("skill.affix.") && condition.Criteria == SkillTargetType::Self) << key;
		}
		// Events have no area type, so such a condition would never hold.
		for(const OnEventSkillCompInfo &entry : effect.OnEventList)
			for(const ConditionDef &condition : entry.Info.Conditions)
				EXPECT_NE(condition.Type, ConditionCompType::SkillAreaType) << key;
	}
	// Features run after the defence is calculated, so they can't ignore it.
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillActiveInfoSpec>())
		for(const FeatureDef &feature : defs->GetActive(spec->Uid())->FeatureList)
			EXPECT_NE(feature.IgnoreType, SkillFeatureIgnoreType::Defence) << GameDataManager::GetStrByUid(spec->Uid());
	const EffectDef &borrowedDark = *defs->GetSkill(UidOf("skill.soul.shadow.main.1"))->PassiveList.at(0).Effects.at(0);
	EXPECT_EQ(borrowedDark.Passives.at(0)->Conditions.at(0).IsOwner, ContinuousDispelType::True);
}

/// Everybody's health after each step of a long fight between equals, in which one of them has this skill or talent.
static std::vector<int64_t> FightWith(const GameData::SkillInfoSpec &spec, size_t place, uint32_t level)
{
	Fight fight({.Stage = "arena", .Level = 40, .SkillGrade = 3});
	auto &hero = static_cast<Character &>(*fight.Place().CharList.at(place));
	const std::shared_ptr<Skill> skill = Skill::Create(spec.Uid(), hero);
	skill->SetLevel(level);
	if(skill->IsPassive())
		hero.TalentSkills.push_back(skill);
	else // Beside one of his own, since some skills build on another's wound.
		hero.ActiveSkills = {hero.ActiveSkills.at(1), skill};
	std::vector<int64_t> health;
	while(!fight.IsOver()) {
		fight.Step();
		fight.Place().DoUnitAction([&](const Unit &unit) { health.push_back(unit.CurHP); });
	}
	return health;
}

/// Finds what a player raises for nothing: a value that no level changes, or one that is lost between two steps of a fight.
TEST_F(FightsTest, EachSkillAndTalentGrowsWithItsLevel)
{
	const std::vector<std::string> classes = FightSettings().Party;
	for(size_t place = 0; place < classes.size(); ++place)
		for(const auto *spec : GameDataManager::GetDataList<GameData::SkillInfoSpec>()) {
			const std::string &key = GameDataManager::GetStrByUid(spec->Uid()), own = "skill." + classes[place] + ".";
			if(!key.starts_with(own + "habit.") && !(key.starts_with(own) && key.ends_with(".fire.3")))
				continue;
			EXPECT_TRUE(FightWith(*spec, place, 1) != FightWith(*spec, place, 3)) << key;
		}
}

/// The formulas want thousands of some stats and tens of others, so a point can easily be worth nothing.
TEST_F(FightsTest, TwentyTalentPointsAreFelt)
{
	using namespace GameData;
	Fight fight({.Stage = "adventure_stage.chapter1.1", .Level = 40});
	for(const UnitPtr &hero : fight.Place().CharList) {
		const auto raised = [&](StatType type) {
			return hero->GetStat(type) + 20 * int64_t(Character::GetCommonTalentStat(type));
		};
		const auto growth = [&](StatType type) { return double(raised(type)) / double(hero->GetStat(type)) - 1; };
		const auto chance = [&](StatType type, float (*formula)(uint32_t, int64_t)) {
			return double(formula(hero->Level, raised(type)) - formula(hero->Level, hero->GetStat(type)));
		};
		const auto hurt = [&](int64_t defence) { return double(Defended(10'000, defence, hero->Level)); };
		const std::pair<StatType, double> gains[] = {{ST_MaxHP, growth(ST_MaxHP)},
		                                             {ST_AttackPower, growth(ST_AttackPower)},
		                                             {ST_Defence, 1 - hurt(raised(ST_Defence)) / hurt(hero->Defence())},
		                                             {ST_Hit, chance(ST_Hit, UnitStatHelper::GetHitProb)},
		                                             {ST_Evasion, chance(ST_Evasion, UnitStatHelper::GetEvasionProb)},
		                                             {ST_Crit, chance(ST_Crit, UnitStatHelper::GetCritProb)},
		                                             {ST_Resilience, chance(ST_Resilience, UnitStatHelper::GetResilienceProb)},
		                                             {ST_CritDmg, chance(ST_CritDmg, UnitStatHelper::GetCritDmgPercent)}};
		for(const auto &[type, gain] : gains)
			EXPECT_GE(gain, .08) << hero->Name() << " " << StatType_Name(type);
	}
}

TEST_F(FightsTest, AnArenaWithoutRivalsIsRefused)
{
	// The level table begins at 1, so no character can be made.
	EXPECT_THROW(Fight({.Stage = "arena", .Level = 0}), TavroException);
}

} // namespace
} // namespace Tavro
