/*
 * Holds the generated message classes against sizes, positions, bytes and numbers written down
 * here, so that a change to the schema shows up before it meets stored files or the server. The
 * tests share no state and need no order; Hex makes serialized bytes comparable as text.
 */
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>
#include <messages.h>
#include <protocol.pb.h>

using namespace google::protobuf;
using namespace Tavro;

namespace {

std::string Hex(const std::string &bytes)
{
	std::string hex;
	// The byte must be unsigned: from 0x80 on, a signed one would be negative and so would the
	// index of its first digit. 0x1A gives 1 and 10, hence "1A".
	for(unsigned char byte : bytes)
		for(int digit : {byte >> 4, byte & 15})
			hex += "0123456789ABCDEF"[digit];
	return hex;
}

// The server's tools and the stored files know the same schema: any field, number or type that differs changes its size.
TEST(Schema, IsTheOneThatFilesAndServerUse)
{
	for(auto [record, size] : {std::pair{GameData::MsgGameData::descriptor(), 11428}, {DBSchema::DBUser::descriptor(), 19236}}) {
		FileDescriptorProto schema;
		// The whole file that declares the record is measured, not just the record, so a change to
		// a neighbour in it counts as well.
		record->file()->CopyTo(&schema);
		EXPECT_EQ(int(schema.ByteSizeLong()), size) << schema.name();
	}
	// The index is the place among the file's top-level messages, counted from 0, so a message put
	// in before it moves it.
	EXPECT_EQ(DBSchema::DBCharacter::descriptor()->index(), 13);
	EXPECT_EQ(DBSchema::DBUser::descriptor()->index(), 60);
}

// Records are applied in the order in which the schema names them: a character is only taken for a known account.
TEST(Schema, NamesAnAccountBeforeItsCharacters)
{
	// index() follows the order of declaration, whereas number() would give the field's number,
	// which says nothing about this order.
	for(const Descriptor *answer : {Protocol::ResCharacterSelect::descriptor(), Protocol::ResCharacterLevelReward::descriptor(),
	                                Protocol::ResCharacterDelete::descriptor(), Protocol::ResShopBuyItem::descriptor()})
		EXPECT_LT(answer->FindFieldByName("user")->index(), answer->FindFieldByName("character")->index()) << answer->name();
}

TEST(Schema, WritesWhatTheServerReads)
{
	using namespace GameData;
	using namespace Protocol;
	// The references keep the temporaries in the list alive as long as the array. They serve
	// merely as patterns for New().
	const struct {
		const Message &message;
		const char *text, *bytes;
	} cases[] = {
	    {MsgGameData(), "uids { uid: 1 str_uid: 'abc' }", "120E0901000000000000001203616263"},
	    {MsgText(), "lang { key: 'en' value { array { text: 'a' } } }", "A2010B0A02656E120512031A0161"},
	    {DBSchema::DBParty(), "id: 1 proc: 'add' dbid: 'p'", "080112036164641A0170"},
	    {ReqUserQornSignIn(), "reqInfo {} playerId: 7 did: 'd' device: 'android' qornToken: 't' lang: 'en' country: 'TH'",
	     "0A0010075201645A02656EA20107616E64726F6964F20102544892030174"},
	    {ReqUserExists(), "reqInfo {} playerId: 5", "0A001805"},
	    {ReqCharacterCommonTalent(), "stat: ST_MaxHP stat: ST_Defence", "1A020104"},
	    {Response(), "userDelete {}", "FA0600"},
	    {Response(), "arenaInfo {} characterSoloDefenceSetting {} revisionInfo {}", "0A00EA8A010082F70200"},
	    {ResponseInfo(), "errorCode: ER_OK", ""},
	};
	// Bytes follow the field numbers, not the order of the text: qornToken stands before lang and
	// country in its text, but its 't' (74) comes last. An empty "reqInfo {}" still leaves a tag
	// and a length of zero, the 0A00 in front.
	for(const auto &[type, text, bytes] : cases) {
		const std::unique_ptr<Message> message(type.New());
		// A text that does not parse ends the test, since its bytes would mean nothing.
		ASSERT_TRUE(TextFormat::ParseFromString(text, message.get())) << text;
		EXPECT_EQ(Hex(message->SerializeAsString()), bytes) << text;
	}
}

TEST(Schema, CountsItsEnumerationsLikeTheServer)
{
	using namespace GameData;
	// Pairs of int let members of different enumerations share one table.
	const std::pair<int, int> cases[] = {
	    {SAT_Lightning, 4},
	    {Bastion_Lightning, 3},
	    {Reward_Mithril, 20},
	    {RuneStone_All, 18},
	    {JewelGrade_Legendary5, 25},
	    {Achieve_CharacterEnhance, 70},
	    {Achieve_arenaSuccess, 401},
	    {RankGrade_in100Percent, 27},
	    {BossRankGrade_in200, 120},
	    {EGT_LegendaryPlus, 8},
	    {Protocol::ResponseInfo::ER_TEMP_ERROR_03, 8003},
	};
	for(auto [member, number] : cases)
		EXPECT_EQ(member, number);
}

TEST(Accessors, BearTheNamesOfTheGame)
{
	Protocol::ResCharacterSelect answer;
	EXPECT_FALSE(answer.HasCharacter());
	// Asking for the mutable character creates it, so HasCharacter turns true even before a field
	// is set.
	answer.MutableCharacter()->SetDbid("c1");
	answer.MutableCharacter()->AddExpertTalents(7);
	answer.AddEquips()->SetProc("add");
	EXPECT_EQ(answer.Character().Dbid(), "c1");
	EXPECT_EQ(answer.Character().ExpertTalents()[0], 7u);
	EXPECT_EQ(answer.Equips().size(), 1);
	answer.ClearCharacter();
	EXPECT_FALSE(answer.HasCharacter());

	// A number that names nothing is kept: the server may be newer.
	GameData::RewardItemInfoSpec reward;
	// The cast makes a value without a name; it has to come through writing and reading as 16 and
	// not fall back to a default.
	reward.SetRewardType(GameData::RewardType(16));
	EXPECT_TRUE(reward.ParseFromString(reward.SerializeAsString()));
	EXPECT_EQ(reward.RewardType(), 16);

	Protocol::ResponseInfo head;
	head.SetErrorCode_(Protocol::ResponseInfo::ER_NO_AUTH);
	EXPECT_EQ(head.ErrorCode_(), 20);
}

} // namespace
