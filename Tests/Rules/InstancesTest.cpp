/*
 * Checks the numbers shown for dungeons and bosses: health bars, percentages, newcomers, grade
 * frames and rift penalties. The cases sit mostly on limits, where rounding or a wrong comparison
 * would show.
 */
#include "Rules/Instances.h"
#include "SampleTables.h"

#include <gtest/gtest.h>

using namespace Tavro;

TEST(Instances, HealthFillsItsBarsFromTheBack)
{
	// With 1000 health in 10 bars each holds 100, so 950 fills 9 and half of the next. Bars never
	// outnumber the health, so 20 health makes 20 bars; zero bars count as one.
	const struct {
		int64_t current, max;
		int bars, full;
		float fill;
	} cases[] = {{950, 1000, 10, 9, .5f}, {1000, 1000, 10, 10, 0}, {40, 1000, 10, 0, .4f},
	             {7, 20, 100, 7, 0},      {5, 10, 0, 0, .5f},      {-3, 10, 2, 0, 0}};
	for(const auto &one : cases) {
		const StackedHealth health = StackHealth(one.current, one.max, one.bars);
		EXPECT_EQ(health.FullBars, one.full) << one.current;
		EXPECT_FLOAT_EQ(health.Fill, one.fill) << one.current;
	}
}

TEST(Instances, ALivingWorldBossNeverReadsAsDead)
{
	DBSchema::DBInstanceWorldBoss boss;
	boss.SetMaxHp(10'000);
	// 1 of 10,000 is 0.01%, but is raised to 0.1%.
	for(const auto &[health, text] : {std::pair{500, "5.0%"}, {1, "0.1%"}, {0, "0.0%"}}) {
		boss.SetCurrentHp(health);
		EXPECT_EQ(GetWorldBossHealthText(boss), text);
	}
}

TEST(Instances, OnlyWhoJoinsWithinItsTimeKeepsThePartyFromTheWorldBoss)
{
	DBSchema::DBInstanceWorldBoss boss;
	boss.SetStartTimestamp(100);
	boss.SetEndTimestamp(200);
	DBSchema::DBParty party;
	// Both ends are excluded.
	for(const auto &[joined, isNew] : {std::pair{100, false}, {101, true}, {200, false}}) {
		party.SetUser3JoinTimestamp(uint64_t(joined));
		EXPECT_EQ(HasNewcomer(party, boss), isNew) << joined;
	}
}

TEST(Instances, GradesShareFramesAndRiftsPayTheStrongLess)
{
	for(const auto &[grade, frame] : {std::pair{-1, 0u}, {0, 0u}, {2, 0u}, {3, 1u}, {8, 3u}, {10, 0u}})
		EXPECT_EQ(GetGradeFrame(grade, 5), frame) << grade;
	SampleTables tables;
	// The first 15 levels are free, each further one costs 10, up to 80.
	for(const auto &[gap, penalty] : {std::pair{15, 0}, {16, 10}, {20, 50}, {40, 80}})
		EXPECT_EQ(GetRiftPenalty(30 + gap, 30), penalty) << gap;
}
