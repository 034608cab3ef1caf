/*
 * Pins the results of the growth and chance formulas to fixed numbers, including the edge cases of
 * levels 0 and 1.
 */
#include "GameLogic/Formulas.h"

#include <gtest/gtest.h>

namespace Tavro {
namespace {

TEST(Formulas, GrowWithLevelAndMastery)
{
	EXPECT_EQ(CalcBaseAmount(5000, 3.7f, 83, 500), 5794);
	EXPECT_EQ(CalcBaseAmount(250, -1.25f, 40, 500), 182);
	EXPECT_EQ(CalcBaseAmount(1000, 1.5f, 60, 500), 1154);
	EXPECT_EQ(CalcBaseAmount(1000, 1.5f, 0, 500), 1000);

	// 2.4 * (1 + 27 * 0.01) is 3.048. With 0 as the second argument the percentage doesn't grow.
	EXPECT_FLOAT_EQ(CalcBasePercent(2.4f, 3500, 27, 0.01f, 100), 3.048f);
	EXPECT_FLOAT_EQ(CalcBasePercent(1.5f, 5000, 20, 0.01f, 100), 1.8f);
	EXPECT_EQ(CalcBasePercent(1.5f, 0, 20, 0.01f, 100), 1.5f);

	EXPECT_EQ(CalcStat(850, 1.35f, 72, 500), 1028);
	EXPECT_EQ(CalcStat(120000, 45, 150, 500), 215275);
	// Growth begins above level 1, so levels 0 and 1 both give the plain base value.
	EXPECT_EQ(CalcStat(1000, 2, 1, 500), 1000);
	EXPECT_EQ(CalcStat(1000, 2, 0, 500), 1000);
}

TEST(Formulas, TurnStatsIntoChances)
{
	EXPECT_EQ(UnitStatHelper::GetHitProb(1, 0), 0.95f);
	EXPECT_NEAR(UnitStatHelper::GetHitProb(100, 10000), 0.95262, 1e-5);
	EXPECT_EQ(UnitStatHelper::GetEvasionProb(1, 0), 0.05f);
	EXPECT_EQ(UnitStatHelper::GetCritProb(1, 0), 0.05f);
	EXPECT_EQ(UnitStatHelper::GetResilienceProb(1, 0), 0);
	EXPECT_EQ(UnitStatHelper::GetCritDmgPercent(1, 0), 0.5f);
	// A boss gets level 0 when the party has no characters.
	EXPECT_EQ(UnitStatHelper::GetHitProb(0, 10000), 0);
	EXPECT_EQ(UnitStatHelper::GetCritDmgPercent(0, 10000), 0.5f);

	EXPECT_EQ(UnitStatHelper::GetFormattedProb(12), "12");
	// Both values are exact in binary, so they are real ties: one decimal is kept, and the tie
	// goes to the even digit.
	EXPECT_EQ(UnitStatHelper::GetFormattedProb(12.25f), "12.2");
	EXPECT_EQ(UnitStatHelper::GetFormattedProb(12.75f), "12.8");
}

} // namespace
} // namespace Tavro
