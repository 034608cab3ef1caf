#include "Utils/Utf8.h"

#include <gtest/gtest.h>

namespace Tavro {

TEST(Utf8, GoesToUtf16AndBack)
{
	for(const std::string_view text : {"abc", "équipe", "가나", "\U0001f5e1 sword", ""})
		EXPECT_EQ(FromUtf16(ToUtf16(text)), text);
	EXPECT_EQ(ToUtf16("é가\U0001f5e1"), u"é가\U0001f5e1");
}

TEST(Utf8, ReadsBrokenBytesAsAReplacement)
{
	const std::pair<std::string_view, std::u16string_view> cases[] = {
	    {"a\xff", u"a\ufffd"},
	    {"\xea\xb0", u"\ufffd\ufffd"},                     // cut off
	    {"\xc0\x80", u"\ufffd\ufffd"},                     // longer than need be
	    {"\xed\xa0\x80", u"\ufffd\ufffd\ufffd"},           // half a pair
	    {"\xf4\x90\x80\x80", u"\ufffd\ufffd\ufffd\ufffd"}, // beyond the last character
	};
	for(const auto &[text, units] : cases)
		EXPECT_EQ(ToUtf16(text), units);
	EXPECT_EQ(FromUtf16(u"\xd83d"
	                    u"a"),
	          "\ufffda");
}

} // namespace Tavro
