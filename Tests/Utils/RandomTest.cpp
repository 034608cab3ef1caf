#include "Utils/CombatRandom.h"
#include "Utils/TavroRandom.h"

#include <gtest/gtest.h>

#include <bit>

namespace Tavro {

// Fights are recorded by their seeds, on every compiler and at every level of optimisation: these never change.
TEST(CombatRandom, DrawsTheSameEverywhere)
{
	MersenneTwister twister;
	uint64_t sum = 0;
	for(int i = 0; i < 2000; ++i)
		sum = sum * 31 + twister.GenerateUInt();
	EXPECT_EQ(sum, 10604431367631723571u);

	CombatRandom random;
	random.SetSeed(12345);
	sum = 0;
	for(int i = 0; i < 2000; ++i) {
		sum = sum * 31 + static_cast<uint64_t>(random.Range(0, 1000));
		sum = sum * 31 + std::bit_cast<uint32_t>(random.Range(0.95f, 1.05f));
		sum = sum * 31 + std::bit_cast<uint32_t>(random.Prob());
	}
	EXPECT_EQ(sum, 1791072905106374668u);
}

TEST(CombatRandom, DrawsNothingWhereThereIsNoChoice)
{
	MersenneTwister twister, untouched;
	EXPECT_EQ(twister.Next(0), 0);
	EXPECT_EQ(twister.Next(1), 0);
	EXPECT_EQ(twister.Next(5, 5), 5);
	EXPECT_EQ(twister.GenerateUInt(), untouched.GenerateUInt());
	EXPECT_THROW(twister.Next(-1), std::out_of_range);
	EXPECT_THROW(twister.Next(3, 2), std::out_of_range);
	EXPECT_THROW(twister.NextUInt(4, 4), std::out_of_range);
}

TEST(CombatRandom, DrawsPercentFromNinetyNineNumbers)
{
	CombatRandom random;
	int hits = 0;
	for(int i = 0; i < 99000; ++i) {
		ASSERT_FALSE(random.CalcPercent(0));
		ASSERT_TRUE(random.CalcPercent(99));
		hits += random.CalcPercent(50);
	}
	EXPECT_NEAR(hits, 50000, 800);
}

TEST(TavroRandom, PicksByWeight)
{
	TavroRandom::SetSeed(0);
	int picked[3]{};
	for(int i = 0; i < 10000; ++i)
		++picked[TavroRandom::GetWeightedRandomIdx(std::vector{1.f, 0.f, 3.f})];
	EXPECT_NEAR(picked[0], 2500, 200);
	EXPECT_EQ(picked[1], 0);
	EXPECT_EQ(TavroRandom::GetWeightedRandomIdx({}), -1);
	EXPECT_TRUE(TavroProb::Calc(3, 2));
	EXPECT_FALSE(TavroProb::Calc(0, 2));
}

} // namespace Tavro
