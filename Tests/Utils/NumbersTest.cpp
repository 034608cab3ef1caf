#include "Utils/Find.h"
#include "Utils/TavroColor.h"
#include "Utils/TavroMath.h"
#include "Utils/Trunc.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Tavro {

TEST(Trunc, StopsWhereTheIntegerEnds)
{
	const struct {
		double value;
		int64_t whole;
	} cases[] = {
	    {-1.9, -1},
	    {9007199254740993.0, 9007199254740992},
	    {9.3e18, INT64_MAX},
	    {0x1p63, INT64_MAX},
	    {-1e30, INT64_MIN},
	    {INFINITY, INT64_MAX},
	    {-INFINITY, INT64_MIN},
	    {NAN, 0},
	};
	for(const auto &[value, whole] : cases)
		EXPECT_EQ(TruncToInt64(value), whole) << value;
	EXPECT_EQ(TruncTo<uint32_t>(4294967295.5), 4294967295);
	EXPECT_EQ(TruncTo<uint32_t>(-0.5), 0);
	EXPECT_EQ(TruncTo<uint64_t>(1e20), UINT64_MAX);
	EXPECT_EQ(TruncTo<int8_t>(-128.5), -128);
}

TEST(At, HasAnAnswerBeyondTheEnd)
{
	const std::vector<int> list{5, 6};
	EXPECT_EQ(At(list, 1u), 6);
	EXPECT_EQ(At(list, 2), 0);
	EXPECT_EQ(At(list, -1), 0);
}

TEST(TavroMath, Calculates)
{
	EXPECT_EQ(TavroMath::RoundToLong(2.5), 3);
	EXPECT_EQ(TavroMath::RoundToLong(-1.6), -1);
	EXPECT_EQ(TavroMath::Clamp(3, 1, 2), 2);
	EXPECT_EQ(TavroMath::Modulus(-7, 3), -1);
	EXPECT_EQ(TavroMath::Modulus(INT32_MIN, -1), 0);
	EXPECT_THROW(TavroMath::Modulus(1, 0), std::domain_error);
	EXPECT_EQ(TavroMath::ToCurrency(1234567u), "1,234,567");

	const std::pair<std::string_view, double> sums[] = {{"2+3", 5},   {"(2+3)", 5}, {"2*3+4", 14},
	                                                    {"1-2-3", 2}, {"8/4/2", 4}, {" 7 ", 7}};
	for(const auto &[text, value] : sums)
		EXPECT_EQ(TavroMath::Evaluate(text), value) << text;
	for(const std::string_view text : {"", "-1", "1+", "(1+(2))", "(1+2)*3", "x"})
		EXPECT_THROW(TavroMath::Evaluate(text), std::invalid_argument) << text;
}

TEST(TavroColor, WritesColoursIntoTexts)
{
	EXPECT_EQ(TavroColor::GetHexaDecimalCode(TavroColor::Mustard), "f1d35d");
	EXPECT_EQ(TavroColor::GetColoredText(TavroColor::Scarlet, "full"), "<color='#d94e34'>full</color>");
	EXPECT_EQ(TavroColor::GetHexString(1.5f), "17e");
	EXPECT_EQ(TavroColor::GetHexString(0.5f), "7f");
}

} // namespace Tavro
