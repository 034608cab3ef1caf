#include "Utils/OrderedMap.h"

#include <gmock/gmock.h>

namespace Tavro {

using testing::ElementsAre;
using testing::Pair;

TEST(OrderedMap, KeepsTheOrderInWhichKeysCame)
{
	OrderedMap<std::string, int> map{{"b", 1}, {"c", 2}, {"a", 3}};
	map["b"] = 10;
	EXPECT_FALSE(map.Add("c", 7));
	EXPECT_TRUE(map.Remove("c"));
	EXPECT_FALSE(map.Remove("c"));
	map["c"] = 20;
	EXPECT_THAT(map, ElementsAre(Pair("b", 10), Pair("a", 3), Pair("c", 20)));

	OrderedMap copy = map;
	copy.RemoveIf([](const std::string &key, int) { return key < "c"; });
	EXPECT_THAT(copy, ElementsAre(Pair("c", 20)));
	map = std::move(copy);
	map["c"] = 5;
	EXPECT_EQ(*map.Find("c"), 5);
	EXPECT_FALSE(map.Contains("a"));
}

} // namespace Tavro
