/*
 * Checks how a text with named places turns into numbered texts, with and without tags, and a list
 * of the parameters behind the numbers.
 */
#include "GameDataManager/Tables/GameDataLang.h"

#include <gtest/gtest.h>

using namespace Tavro;

TEST(GameDataLang, NumbersThePlaces)
{
	// Between bars the tags survive in the version without tags; a bar inside braces belongs to
	// the name.
	const struct {
		std::string_view text, withTags, withoutTags, params;
	} cases[] = {
	    {"", "", "", ""},
	    {"plain > text", "plain > text", "plain > text", ""},
	    {"Deals <b>{atk.1}</b> damage |<i>x{hits}</i>| times.", "Deals <b>{0}</b> damage <i>x{1}</i> times.",
	     "Deals {0} damage <i>x{1}</i> times.", "atk 1, hits 0, "},
	    {"{a}{a.2}{b.1.5}{c|d}", "{0}{1}{2}{3}", "{0}{1}{2}{3}", "a 0, a 2, b 1, c|d 0, "},
	    {"|<b|x>y", "<bx>y", "<by", ""},
	    {"피해 {atk} <b", "피해 {0} <b", "피해 {0} ", "atk 0, "},
	    // What can't be read ends the text.
	    {"{a} and {b.x} more", "{0} and {1}", "{0} and {1}", "a 0, "},
	    {"{a} and {b", "{0} and {1}", "{0} and {1}", "a 0, "},
	};
	for(const auto &[text, withTags, withoutTags, params] : cases) {
		const GameDataLang lang = GameDataLang::Convert(text);
		EXPECT_EQ(lang.Result1, withTags);
		EXPECT_EQ(lang.Result2, withoutTags);
		std::string found;
		// Joined this way, {atk.1} reads "atk 1, "; a name without an index counts as 0.
		for(const auto &param : lang.ParamInfos)
			found += param.ParamType + ' ' + std::to_string(param.ParamIndex) + ", ";
		EXPECT_EQ(found, params) << text;
	}
}
