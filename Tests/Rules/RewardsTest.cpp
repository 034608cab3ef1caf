/*
 * Checks the rules that turn table records into rewards, bonuses, milestones and rank bands. A
 * test that needs tables makes a SampleTables, adds records under text keys and fills them through
 * the returned references, so the rule called next finds them in the global GameDataManager. That
 * store is shared and is emptied whenever a SampleTables is made or destroyed, so a test must not
 * hold two at a time.
 */
#include "Rules/Rewards.h"
#include "Rules/Collections.h"
#include "Rules/Ranks.h"
#include "SampleTables.h"

#include <gmock/gmock.h>

using namespace Tavro;
using namespace Tavro::GameData;
using testing::ElementsAre;

TEST(Rewards, OfInstancesAreRoundedUpInSinglePrecision)
{
	SampleTables tables;
	// The number at the end of each key is the level or grade that the calls below pass: 7 and 2.
	InstanceLevelInfoSpec &level = tables.Add<InstanceLevelInfoSpec>("instance_level.7");
	InstanceGradeInfoSpec &grade = tables.Add<InstanceGradeInfoSpec>("instance_grade.2");
	// 3 * 1.5 is 4.5 and becomes 5. 1.1f is slightly more than 1.1, so in double precision 100 *
	// 1.1f would lie just above 110 and round up to 111; as a float the product is 110.
	const struct {
		uint32_t base;
		float factor;
		uint32_t amount;
	} cases[] = {{3, 1.5f, 5}, {10, 1.25f, 13}, {100, 1.1f, 110}, {10, 0.1f, 1}, {10, 0, 0}, {0, 5, 0}};
	for(const auto &[base, factor, amount] : cases) {
		level.SetRewardGold(base);
		grade.SetRewardGoldMod(factor);
		EXPECT_EQ(GetInstanceReward("instance", 7, 2, InstanceReward_Gold), amount);
	}
	// No reward is nullopt, which differs from the amount 0 that a zero base or factor gives.
	EXPECT_EQ(GetInstanceReward("rift", 7, 2, InstanceReward_Gold), std::nullopt);
	EXPECT_EQ(GetInstanceReward("instance", 7, 2, InstanceReward_None), std::nullopt);
}

TEST(Rewards, SuitTheClass)
{
	RewardItemInfoSpec reward;
	reward.AddWarriorRewardBaseUids(1);
	reward.AddMageRewardBaseUids(3);
	EXPECT_THAT(GetRewardUids(reward, CT_Mage), ElementsAre(3));
	EXPECT_THAT(GetRewardUids(reward, CT_None), ElementsAre(1));
	EXPECT_EQ(GetRewardGrade(reward), 0u);
	for(const uint32_t weight : {0, 0, 5, 1})
		reward.AddRewardGradeWeights(weight);
	// Grades count from one: the weight 5 stands third. Without weights the grade is 0.
	EXPECT_EQ(GetRewardGrade(reward), 3u);
	EXPECT_EQ(GetPlainType(Reward_RelicFixed), Reward_Relic);
	EXPECT_EQ(GetPlainType(Reward_Gold), Reward_Gold);
}

TEST(Rewards, ItemsSayWhatTheyTake)
{
	// A count that is text, absent, outside an object or in broken JSON falls back to 1.
	const std::pair<std::string_view, int64_t> cases[] = {
	    {R"({"count": 30, "rewardType": "x"})", 30}, {R"({"count": "30"})", 1}, {"{}", 1}, {"[30]", 1}, {"", 1}, {"{\"count", 1}};
	for(const auto &[parameter, count] : cases) {
		ItemSpec item;
		item.SetUseParameter(parameter);
		EXPECT_EQ(GetNeededCount(item), count) << parameter;
		// The fallback 1 does not mean that one fragment is enough: even 30 do not satisfy such an
		// item.
		EXPECT_EQ(HasEnoughFragments(item, 30), count == 30) << parameter;
		EXPECT_FALSE(HasEnoughFragments(item, 29)) << parameter;
	}
	SampleTables tables;
	EXPECT_EQ(GetChoiceGrade(tables.Add<ItemSpec>("item.choice.epic").Uid()), EGT_Epic);
	EXPECT_EQ(GetChoiceGrade(tables.Add<ItemSpec>("item.choice.common").Uid()), EGT_None);
}

TEST(Rewards, OfTheCollectionBook)
{
	SampleTables tables;
	for(const uint32_t grade : {1, 2, 3}) {
		tables.Add<SkillGradeSpec>("skill_grade." + std::to_string(grade)).SetCollectionReward(10 * grade);
		tables.Add<SkillItemSpec>("skill_item.a." + std::to_string(grade)).SetCollectionStatValue(grade);
	}
	AlmanacCollectionInfo member;
	// The reward sums the grades above RewardIndex up to GradeIndex: 2 and 3 give 20 + 30 = 50.
	member.SetGradeIndex(3);
	member.SetRewardIndex(1);
	EXPECT_EQ(GetCollectionReward(SkillCollection, member), 50u);
	member.SetRewardIndex(3);
	EXPECT_EQ(GetCollectionReward(SkillCollection, member), 0u);
	EXPECT_EQ(GetCollectionBonus(SkillCollection, "skill_item.a.1"_uid, 3), 3u);
	EXPECT_EQ(GetCollectionBonus(SkillCollection, "skill_item.a.1"_uid, 4), 0u);
	// The gift has no graded records of its own; its prefix leads to skill_item.a.2.
	tables.Add<SkillItemSpec>("skill_item.gift").SetBaseUidPrefix("skill_item.a");
	EXPECT_EQ(GetCollectionBonus(SkillCollection, "skill_item.gift"_uid, 2), 2u);

	// 9 stands at places 2 and 3: equipment takes the later one, skills the earlier.
	const uint32_t bonuses[] = {5, 9, 9};
	EXPECT_EQ(GetSetLevel(EquipCollection, bonuses, 9), 3u);
	EXPECT_EQ(GetSetLevel(SkillCollection, bonuses, 9), 2u);
	EXPECT_EQ(GetSetLevel(EquipCollection, bonuses, 0), 0u);
}

TEST(Rewards, StandAlongTheMileageBar)
{
	SampleTables tables;
	EXPECT_TRUE(GetMilestones<SkillMileageSpec>().empty());
	// Added out of order, because the milestones must come back sorted by sequence.
	for(const auto &[sequence, count] : {std::pair(3, 500), std::pair(1, 100), std::pair(2, 250)}) {
		SkillMileageSpec &spec = tables.Add<SkillMileageSpec>("mileage." + std::to_string(sequence));
		spec.SetSequence(sequence);
		spec.SetCount(count);
	}
	const std::vector<Milestone> milestones = GetMilestones<SkillMileageSpec>();
	ASSERT_EQ(milestones.size(), 3u);
	EXPECT_EQ(milestones[1].Count, 250u);
	EXPECT_FLOAT_EQ(milestones[1].Position, 0.5f);
	EXPECT_FLOAT_EQ(milestones[2].Position, 0.98f);
}

TEST(Ranks, FallIntoBands)
{
	// Rank 0 or a count of 0 gives the last band. Boss bands near the top follow the place alone:
	// 15 of 10,000 and 20 of 1,000 both give 102. Farther down the share counts: 450 of 1,000
	// gives 1050.
	const struct {
		uint32_t rank, count;
		int boss, league;
	} cases[] = {
	    {0, 100, 1100, 27},   {1, 0, 1100, 27},      {2, 1000, 2, 2},       {4, 1000, 4, 5},       {15, 10'000, 102, 5},
	    {20, 1000, 102, 5},   {30, 1000, 103, 8},    {100, 1000, 110, 9},   {150, 10'000, 120, 8}, {300, 10'000, 1005, 8},
	    {301, 301, 1100, 27}, {450, 1000, 1050, 17}, {901, 1000, 1100, 27},
	};
	for(const auto &[rank, count, boss, league] : cases) {
		EXPECT_EQ(GetBossRankGrade(rank, count), boss) << rank;
		EXPECT_EQ(GetLeagueRankGrade(rank, count), league) << rank;
	}
	SampleTables tables;
	const auto add = [&tables](std::string_view key, BossRankGradeType grade, std::string_view name) {
		ArenaRankRewardInfoSpec &row = tables.Add<ArenaRankRewardInfoSpec>(key);
		row.SetRankGradeType(grade);
		row.SetName(name);
	};
	// Key 2 is left out: the search ends at the first missing number, so the record under 3 is not
	// found for rank 2.
	add("arena_rank.reward.1", BossRankGrade_1st, "Champion");
	add("arena_rank.reward.3", BossRankGrade_2nd, "Beyond a gap");
	EXPECT_EQ(GetArenaRankTitle(1, 100), "Champion");
	EXPECT_EQ(GetArenaRankTitle(2, 100), "");

	tables.Add<LeagueRewardInfoSpec>("league.reward.first.1");
	tables.Add<LeagueRewardInfoSpec>("league.reward.second.1");
	// Without a prefix both rewards count; the prefix set below is written without the leading
	// "league.".
	LeagueScheduleInfoSpec league;
	EXPECT_EQ(GetLeagueRewards(league).size(), 2u);
	league.SetRewardUidPrefix("reward.second");
	EXPECT_EQ(GetLeagueRewards(league).size(), 1u);
}
