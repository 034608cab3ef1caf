#include "Utils/TavroString.h"

#include "Utils/Culture.h"
#include "Utils/DateTime.h"
#include "Utils/StringExtension.h"
#include "Utils/TavroUtil.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Tavro {

class TavroStringTest : public testing::Test {
protected:
	~TavroStringTest() override
	{
		Culture::SetCurrent("en");
		TavroString::LangCode = "en";
	}
};

TEST_F(TavroStringTest, FillsFormats)
{
	const struct {
		std::string_view format;
		FormatArg value;
		std::string_view text;
	} cases[] = {
	    {"{{{0}}}", 7, "{7}"},
	    {"[{0,4}|{0,-4}]", "ab", "[  ab|ab  ]"},
	    {"{0,3}", "가", "  가"},
	    {"{0:d2}:{0:00}:{0:D4}", 7, "07:07:0007"},
	    {"{0:d2}", -7, "-07"},
	    {"{0}", uint64_t{18446744073709551615u}, "18446744073709551615"},
	    {"{0:n0}", INT64_MIN, "-9,223,372,036,854,775,808"},
	    {"{0:N2}", 1234567, "1,234,567.00"},
	    {"{0:x2}{0:X4}", 10, "0a000A"},
	    {"{0}", 0.1f, "0.1"},
	    {"{0}", 0.1 + 0.2, "0.3"},
	    {"{0}", 1e20, "1E+20"},
	    {"{0:f1}", 0.25f, "0.3"},
	    {"{0:f1}", -0.04, "0.0"},
	    {"{0:f2}", 2.675, "2.68"},
	    {"{0:f0}", 0.5, "1"},
	    {"{0:f1}", 9.96, "10.0"},
	    {"{0:f2}", 0.005, "0.01"},
	    {"{0:p0}", 0.125, "13%"},
	    {"{0:P1}", 1, "100.0%"},
	    {"{0:p0}", 0, "0%"},
	    {"{0:p1}", 0.0, "0.0%"},
	    {"{0:0.#}", 3.0, "3"},
	    {"{0:0.#}", 3.14, "3.1"},
	    {"{0:0.0}", 3, "3.0"},
	    {"{0:#,##0.00}", 1234.5, "1,234.50"},
	    {"{0:#.##}", 0.001, ""},
	    {"{0:0 min ago;;just now}", 5, "5 min ago"},
	    {"{0:0 min ago;;just now}", 0, "just now"},
	    {"{0:0 min ago;;just now}", -5, "-5 min ago"},
	    {"{0:0 up;0 down}", -5, "5 down"},
	    {"{0:n0}", "text", "text"},
	    {"{0}", true, "True"},
	    {"{0}", std::nan(""), "NaN"},
	};
	for(const auto &[format, value, text] : cases)
		EXPECT_EQ(TavroString::FormatAll(format, {&value, 1}), text) << format;
	EXPECT_EQ(TavroString::Format("{1} {0:yyyy-MM-dd HH:mm:ss}", DateTime(2023, 7, 4, 9, 5, 1), "on"), "on 2023-07-04 09:05:01");
}

TEST_F(TavroStringTest, ShowsABrokenFormatInsteadOfFailing)
{
	for(const std::string_view format : {"{0} {1}", "{", "}", "{0", "{}", "{-1}", "{x}", "{0:", "{0 1}", "{0,}", "{99999999999}",
	                                     "{0,999999999}", "{0:f999999999}", "{0:q}", "{0:d2}"}) {
		EXPECT_EQ(TavroString::TryFormat(format, 1.5), std::nullopt) << format;
		EXPECT_EQ(TavroString::Format(format, 1.5), "1 args / '" + std::string(format) + "'");
	}
	EXPECT_EQ(TavroString::Format({}), "0 args / 'null'");
}

TEST_F(TavroStringTest, GroupsDigitsAsTheLanguageDoes)
{
	const struct {
		std::string_view device, text, number, rate;
	} cases[] = {
	    {"en", "en", "1,234,567", "12.5%"},       {"en", "de", "1.234.567", "12,5\u00a0%"},
	    {"de", "en", "1.234.567", "12,5\u00a0%"}, {"ko", "fr", "1\u202f234\u202f567", "12,5\u202f%"},
	    {"ja", "ja", "1,234,567", "12.5%"},
	};
	for(const auto &[device, text, number, rate] : cases) {
		Culture::SetCurrent(device);
		TavroString::LangCode = text;
		EXPECT_EQ(TavroString::NumberFormat(1234567u), number);
		EXPECT_EQ(TavroString::Format("{0:p1}", 0.125), rate);
	}
}

TEST_F(TavroStringTest, ShortensAmounts)
{
	const struct {
		std::string (*convert)(int64_t);
		int64_t amount;
		std::string_view text;
	} cases[] = {
	    {TavroString::ConvertBigNumber, 999999, "999,999"},     {TavroString::ConvertBigNumber, 1000000, "1,000k"},
	    {TavroString::ConvertBigNumber, 999999999, "999,999k"}, {TavroString::ConvertBigNumber, 1000000000, "1,000m"},
	    {TavroString::ConvertNotBigNumber, 9999, "9,999"},      {TavroString::ConvertNotBigNumber, 10000, "10k"},
	    {TavroString::ConvertNotBigNumber, -20000, "-20,000"},  {TavroString::ConvertBigSize, 9999, "9,999 Bytes"},
	    {TavroString::ConvertBigSize, 10000, "10KB"},           {TavroString::ConvertBigSize, 12345678, "12MB"},
	};
	for(const auto &[convert, amount, text] : cases)
		EXPECT_EQ(convert(amount), text);

	EXPECT_EQ(TavroUtil::GetNumberText(1234.5, false, false, 0), "1234");
	EXPECT_EQ(TavroUtil::GetNumberText(1234.5, false, false, 2), "1234.50");
	EXPECT_EQ(TavroUtil::GetNumberText(1234.5, true, false, 1), "1,234.5");
	EXPECT_EQ(TavroUtil::GetNumberText(0.5, false, true, 0), "50%");
	EXPECT_EQ(TavroUtil::GetNumberText(UINT64_MAX, false, false, 0), "18446744073709551615");
}

TEST_F(TavroStringTest, TurnsOneSpellingIntoAnother)
{
	const auto pascal = TavroString::PascalCase, camel = TavroString::CamelCase, snake = StringExtension::ToSnakeCase;
	const struct {
		std::string (*convert)(std::string_view);
		std::string_view text, result;
	} cases[] = {
	    {pascal, "CT_Warrior", "CtWarrior"},
	    {pascal, "ST_MaxHP", "StMaxHp"},
	    {pascal, "EGT_LegendaryPlus", "EgtLegendaryPlus"},
	    {pascal, "HP", "Hp"},
	    {pascal, "HPx", "HPx"},
	    {pascal, "HPMa", "HpMa"},
	    {pascal, "_", "_"},
	    {pascal, "__", "Null"},
	    {pascal, "", ""},
	    {camel, "CT_Warrior", "ctWarrior"},
	    {snake, "ErServerError", "er_server_error"},
	    {snake, "E", "E"},
	};
	for(const auto &[convert, text, result] : cases)
		EXPECT_EQ(convert(text), result) << text;
}

TEST_F(TavroStringTest, WritesRomanNumerals)
{
	const std::pair<int, std::string_view> cases[] = {{0, ""},        {9, "IX"}, {1994, "MCMXCIV"}, {3999, "MMMCMXCIX"},
	                                                  {4000, "4000"}, {-1, "-1"}};
	for(const auto &[number, text] : cases)
		EXPECT_EQ(TavroString::ToRoman(number), text);
}

TEST_F(TavroStringTest, TakesPathsAndTextsApart)
{
	EXPECT_EQ(TavroString::GetFilename("a\\b/c.txt"), "c.txt");
	EXPECT_EQ(TavroString::GetFilename("c.txt"), "c.txt");
	EXPECT_EQ(TavroString::PathOnly("a/b/c"), "a/b");
	EXPECT_EQ(TavroString::PathOnly("/c"), "/c");
	EXPECT_EQ(TavroString::RemoveLastPath("/c"), "");
	EXPECT_EQ(TavroString::GetParentFolder("a/b/c"), "a/b/");
	EXPECT_EQ(TavroString::ConvertToAssetPath("/home/Assets/x"), "Assets/x");
	EXPECT_TRUE(TavroString::ConvertToAbsolutePath("Assets\\a\\b").ends_with("/a/b"));
	EXPECT_EQ(TavroString::GetSurroundedSubstring("a<b>c", "<", ">"), "b");
	EXPECT_THROW(TavroString::GetSurroundedSubstring("a>b<c", "<", ">"), std::invalid_argument);
	EXPECT_EQ(TavroString::ReplaceNewLine("a\nb\n", " "), "a b ");
	EXPECT_EQ(TavroString::ToTitleUpper("abc"), "Abc");
	EXPECT_EQ(TavroString::ToTitleUpper("été"), "Été");
	EXPECT_EQ(TavroString::ToLeadingCapital("é"), "é");
	EXPECT_EQ(TavroString::Trim("\u3000 가 나\u00a0\n"), "가 나");
	EXPECT_EQ(TavroString::Trim(" \u3000"), "");
	EXPECT_EQ(TavroString::GetClassKeyword(4), "druid");
	EXPECT_EQ(TavroString::GetClassKeyword(5), "");
	EXPECT_EQ(TavroString::ByteArrayToString("\n\xff"), "0aff");

	EXPECT_EQ(TavroString::Truncate("short", 6), "short");
	EXPECT_EQ(TavroString::Truncate("가나다라마바사아자차", 10), "가나다라...");
	EXPECT_EQ(TavroString::Shorten("Sword of dawn [12]", "..."), "Sword of dawn ...");
}

} // namespace Tavro
