#include "Utils/TavroJson.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace Tavro {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;

class TavroJsonTest : public testing::Test {
protected:
	const nlohmann::json Data = TavroJson::DeserializeObject(R"({
		"whole": 5, "real": 5.0, "text": "7", "null": null, "yes": true, "huge": 99999999999, "object": {"a": 1},
		"mixed": [1, -1, 2.5, "3", 4, -2, 99999999999], "reals": [1, 2.5, -1.0], "texts": ["a", null, "", 3]
	})");
};

TEST_F(TavroJsonTest, ReadsOnlyTheKindAskedFor)
{
	EXPECT_EQ(TavroJson::ParseInt(Data, "whole"), 5);
	EXPECT_EQ(TavroJson::ParseFloat(Data, "whole"), -1);
	EXPECT_EQ(TavroJson::ParseFloat(Data, "real"), 5);
	EXPECT_EQ(TavroJson::ParseInt(Data, "real"), -1);
	EXPECT_EQ(TavroJson::ParseInt(Data, "text"), -1);
	EXPECT_EQ(TavroJson::ParseInt(Data, "huge"), -1);
	EXPECT_EQ(TavroJson::ParseLong(Data, "huge"), 99999999999);
	EXPECT_EQ(TavroJson::ParseString(Data, "text"), "7");
	EXPECT_EQ(TavroJson::ParseString(Data, "null"), std::nullopt);
	EXPECT_TRUE(TavroJson::IsValidString(Data, "null"));
	EXPECT_TRUE(TavroJson::ParseBool(Data, "yes"));
	EXPECT_FALSE(TavroJson::ParseBool(Data, "whole"));
	EXPECT_TRUE(TavroJson::ParseObject(Data, "object"));
	EXPECT_FALSE(TavroJson::ParseObject(Data, "mixed"));
}

TEST_F(TavroJsonTest, HasAnAnswerForWhatIsMissing)
{
	for(const nlohmann::json &json : {Data, nlohmann::json(), nlohmann::json(3), nlohmann::json::array({1})}) {
		EXPECT_FALSE(TavroJson::IsValid(json, "none"));
		EXPECT_EQ(TavroJson::ParseInt(json, "none"), -1);
		EXPECT_EQ(TavroJson::ParseLong(json, "none"), 0);
		EXPECT_EQ(TavroJson::ParseDouble(json, "none"), 0);
		EXPECT_EQ(TavroJson::ParseArrayInt(json, "none"), std::nullopt);
	}
	EXPECT_EQ(TavroJson::ParseLong(Data["text"]), -1);
	EXPECT_EQ(TavroJson::ParseDouble(Data["text"]), -1);
}

TEST_F(TavroJsonTest, ReadsLists)
{
	EXPECT_THAT(TavroJson::ParseArrayInt(Data, "mixed"), Optional(ElementsAre(1, 4, -2)));
	EXPECT_THAT(TavroJson::ParseArrayInt(Data["mixed"]), Optional(ElementsAre(1, 4, 1215752191)));
	EXPECT_THAT(TavroJson::ParseArrayFloat(Data, "reals"), Optional(ElementsAre(2.5f)));
	EXPECT_THAT(TavroJson::ParseArrayFloat(Data["reals"]), Optional(ElementsAre(2.5f, -1.f)));
	EXPECT_THAT(TavroJson::ParseArrayString(Data, "texts"), Optional(ElementsAre("a", "")));
	EXPECT_THAT(TavroJson::ParseArrayDouble(Data, "null"), Optional(IsEmpty()));
	EXPECT_EQ(TavroJson::ParseArrayInt(Data, "whole"), std::nullopt);
	EXPECT_EQ(TavroJson::ParseArrayInt(Data["null"]), std::nullopt);
	EXPECT_EQ(TavroJson::ParseArrayFloat(Data["null"]), std::nullopt);
	EXPECT_EQ(TavroJson::ParseArray(Data, "null"), nlohmann::json::array());
	EXPECT_EQ(TavroJson::ParseArray(Data, "reals").size(), 3);
}

} // namespace Tavro
