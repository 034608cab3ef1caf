#include "Utils/Uid.h"

#include <gtest/gtest.h>

namespace Tavro {

// The servers know these numbers, so they can never change.
TEST(Uid, IsTheOneThatTheServersKnow)
{
	const struct {
		std::string_view key;
		uint64_t uid;
	} cases[] = {
	    {"", 735455236727589},
	    {"abc", 3599905955229131},
	    {"config.character.level.max", 3470349895038288},
	    {"config.chat.spam.time", 774561393716087},
	    {"config.chat.spam.time ", 2391300841233173},
	    {"équipe", 1821278147169840},
	    {"가", 1052561293555679},
	};
	for(const auto &[key, uid] : cases)
		EXPECT_EQ(UidOf(key), uid) << key;
}

TEST(Uid, OfPartsIsThatOfTheWholeKey)
{
	EXPECT_EQ(UidOf("character_grade.", 12, '.', uint64_t{0}), UidOf("character_grade.12.0"));
	EXPECT_EQ(UidOf(INT64_MIN, -7), UidOf("-9223372036854775808-7"));
}

TEST(Uid, OfAFixedKeyIsWorkedOutByTheCompiler)
{
	static_assert("config.character.level.max"_uid == 3470349895038288);
}

} // namespace Tavro
