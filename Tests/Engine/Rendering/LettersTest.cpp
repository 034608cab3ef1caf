/*
 * Checks how text is broken into lines, shrunk, cut and measured, and that odd input does no harm.
 * LayOut turns a text, a style and a box into a layout, which Draw takes together with the same
 * style; Measure gives the size of a text without a box. The tests mostly compare one measurement
 * with another, so they depend little on the exact widths of the font.
 */
#include "Engine/Rendering/Theme.h"

#include <gtest/gtest.h>

#include <random>

namespace Tavro {

namespace {

class LettersTest : public testing::Test {
protected:
	// Members are made in this order and need it: the letters use the painter, the theme uses
	// both, and the style comes from the theme.
	Painter _painter{Graphics::OpenSilent(1080, 1920)};
	Letters _letters{_painter};
	Theme _theme{_painter, _letters, "Content/Theme.xml"};
	TextStyle _style = _theme.Text("body");
};

} // namespace

TEST_F(LettersTest, LinesBreakWhereTheLanguageAllowsIt)
{
	// A height of 0 leaves the number of lines free.
	auto lines = [&](const std::string &text, float width) {
		return _letters.LayOut(text, _style, {.Size = {width, 0}}).LineCount;
	};
	auto width = [&](const std::string &text) { return _letters.Measure(text, _style).x; };
	struct Case {
		const char *Name;
		std::string Text, FirstLine;
		int Lines;
	};
	// Each text is laid out in exactly the width of its first line.
	const Case cases[] = {
	    {"at blanks", "Win a fight", "Win a", 2},
	    {"never at fixed blanks", "Win a\u00A0fight now", "Win a\u00A0fight", 2},
	    {"Korean: at blanks only", "투기장에서 승리", "투기장에서", 2},
	    {"Chinese: anywhere", "在竞技场赢得一场", "在竞技场", 2},
	    {"Chinese: no stop begins a line", "在竞技。场", "在竞", 3},
	    {"Thai: between words", "ชนะการต่อสู้", "ชนะการ", 2},
	    {"where the text says so", "a\n\nb", "a", 3},
	    {"a word wider than everything", "Donaudampfschiff", "Donau", 3},
	};
	for(const Case &one : cases) {
		// The 1 added to the width is room for rounding. The second check makes sure that the
		// expected first line really fits on one line.
		EXPECT_EQ(lines(one.Text, width(one.FirstLine) + 1), one.Lines) << one.Name;
		EXPECT_EQ(lines(one.FirstLine, width(one.FirstLine) + 1), 1) << one.Name;
	}
	EXPECT_EQ(_letters.LayOut("Win a fight", _style, {.Size = {50, 0}, .Wrap = false}).LineCount, 1);
	// The box has room for the first letter alone. The text has no place to break, so the layout
	// reports that it is not whole.
	EXPECT_FALSE(_letters.LayOut("คริติ", _style, {.Size = {width("ค") + 1, 0}}).IsWhole) << "a Thai letter is no word";
	// Filled greedily, the first line would take up the whole room and leave "rift" alone below. A
	// width under nine tenths of the room shows that another word went down with it.
	const float room = width("A troll looks through a") + 1;
	EXPECT_LT(_letters.LayOut("A troll looks through a rift", _style, {.Size = {room, 0}}).Width, .9f * room)
	    << "no word is left alone on the last line";
}

TEST_F(LettersTest, TextsGetSmallerUntilTheyFit)
{
	const std::string text = "Enchant any piece of equipment three times at the smithy";
	// Smallest allows the size to go down as far as 10.
	const TextBox box{.Size = {400, 90}, .Smallest = 10};
	const TextLayout fitted = _letters.LayOut(text, _style, box);
	EXPECT_TRUE(fitted.IsWhole);
	EXPECT_LT(fitted.Size, _style.Size);
	// The next size would have been too large.
	TextStyle larger = _style;
	// One step larger must already fail, which shows that the layout took the largest size that
	// fits and not just any.
	larger.Size = fitted.Size + 1;
	EXPECT_FALSE(_letters.LayOut(text, larger, {.Size = box.Size}).IsWhole);
	// Even at 30 the text is too long for the box, so shrinking ends there and the layout is not
	// whole.
	EXPECT_FALSE(_letters.LayOut(text, _style, {.Size = box.Size, .Smallest = 30}).IsWhole);
	// Truncating drops what does not fit. The height may pass the 90 of the box a little, hence
	// 100.
	const TextLayout cut = _letters.LayOut(text, _style, {.Size = {400, 90}, .Truncate = true});
	EXPECT_FALSE(cut.IsWhole);
	EXPECT_LE(cut.Height, 100);
	EXPECT_EQ(_letters.LayOut("Play", _style, {.Size = {400, 5}, .Truncate = true}).LineCount, 1) << "one line always stays";
	// Without wrapping, a single word is cut to the width instead of running on to a second line.
	const TextLayout name = _letters.LayOut("Bartholomew", _style, {.Size = {60, 90}, .Wrap = false, .Truncate = true});
	EXPECT_LE(name.Width, 60);
	EXPECT_EQ(name.LineCount, 1);
}

TEST_F(LettersTest, MarksAreNotText)
{
	const Vec2 plain = _letters.Measure("Canyon 30", _style);
	// Marks take no room, even with a value that makes no sense or a closing mark that nothing
	// opened. The sizes must be equal exactly.
	for(const char *text : {"<color=#ff7a3c>Canyon</color> 30", "<color=$ffffff>Canyon</color> 30",
	                        "<color=RED>Canyon <b>30</b></color>", "<b><color=#ffffffff>Canyon</color></b> 30",
	                        "<color=#zz>Canyon</color> 30", "Canyon</i> 30", "<size='32'>Canyon</size> 30"})
		EXPECT_EQ(_letters.Measure(text, _style), plain) << text;
	// The largest letters decide the height of the line.
	EXPECT_GT(_letters.Measure("<size=64>Canyon</size> 30", _style).y, plain.y * 1.8f);
	EXPECT_GT(_letters.Measure("a<b", _style).x, _letters.Measure("ab", _style).x) << "a bracket alone is text";
	// A line break would leave the width as it was, so the greater width shows that this is kept
	// as text.
	EXPECT_GT(_letters.Measure("<br>Canyon 30", _style).x, plain.x);
}

/// Random texts, as players might write them: they may look odd, but nothing fails.
TEST_F(LettersTest, AnyTextIsDrawn)
{
	// The fixed seed gives the same texts on each run, so a failure can be repeated.
	std::mt19937 random(5);
	// Broken UTF-8, halves of marks and absurd sizes. Joined at random they also form whole marks:
	// "<color=", "7" and ">" make one with a bad value.
	const std::string_view pieces[] = {"<",
	                                   ">",
	                                   "</color>",
	                                   "<color=",
	                                   "<size=-9e99>",
	                                   "<size=99999>",
	                                   "<i>",
	                                   "\n",
	                                   " ",
	                                   "\xC2\xA0",
	                                   "\xFF",
	                                   "\xE0",
	                                   "\xF0\x9F\x98\x80",
	                                   "\xED\xA0\x80",
	                                   "\0",
	                                   "\t",
	                                   "한",
	                                   "语",
	                                   "ที่",
	                                   "é",
	                                   "e\xCC\x81",
	                                   "\xEF\xBF\xBF",
	                                   "W",
	                                   "7",
	                                   "-",
	                                   "。",
	                                   "「",
	                                   "\xE2\x80\xAE",
	                                   "\r"};
	for(int round = 0; round < 400; ++round) {
		std::string text;
		// Takes 0 to 39 pieces, so empty texts occur too.
		for(unsigned i = random() % 40; i > 0; --i)
			text += pieces[random() % std::size(pieces)];
		// The box may have no width or height at all, and every other round truncates.
		const TextLayout layout = _letters.LayOut(
		    text, _style,
		    {.Size = {float(random() % 200), float(random() % 100)}, .Truncate = round % 2 > 0, .Smallest = round % 30});
		_letters.Draw(layout, _style, {0, 100});
	}
	// One word without any place to break. More than 1000 lines means fewer than 20 letters in
	// each on average.
	const TextLayout giant = _letters.LayOut(std::string(20000, 'W'), _style, {.Size = {300, 0}});
	EXPECT_GT(giant.LineCount, 1000);
	TextStyle odd = _style;
	// Nothing is compared here: a negative size and an unknown font just have to be survived.
	odd.Size = -5;
	odd.Font = "no such font";
	_letters.Draw(_letters.LayOut("text", odd, {}), odd, {});
}

} // namespace Tavro
