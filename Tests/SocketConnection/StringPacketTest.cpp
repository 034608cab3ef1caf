/*
 * Checks the text form of packets: one line with a packet name and its values, separated by blanks
 * and ended by a line feed. The tests write a line, compare it and read it back, for single values
 * and for a whole record. A reader keeps its position and its failure, so the order of the reads
 * matters.
 */
#include "SocketConnection/StringPacket.h"
#include "SocketConnection/TavroClientConnection.h"

#include <gtest/gtest.h>

namespace Tavro {
namespace {

TEST(StringPacket, SaysWhatWasWritten)
{
	PacketNameDict names;
	EXPECT_TRUE(names.Register(0, "Ping") && names.Register(50, "CheckConnection"));
	// Both fail: id 1 stays without a name, and "ping" is already taken, since case does not
	// count.
	EXPECT_FALSE(names.Register(1, "JoinAdventure") || names.Register(60, "ping"));
	EXPECT_EQ(names.GetPacketName(1), "");
	EXPECT_EQ(names.GetPacketEnum("checkconnection"), 50);

	StringPacketWriter out;
	// Without a known name nothing is written, so the line below still begins with Ping.
	EXPECT_FALSE(StringPacketTranslator::MarkPacketID(out, {1}, &names) || StringPacketTranslator::MarkPacketID(out, {}));
	EXPECT_TRUE(StringPacketTranslator::MarkPacketID(out, {0}, &names));
	out.Write(5);
	out.Write("a b");
	out.Write(true);
	out.Write(-0.5f);
	out.Write(std::vector<uint8_t>{7, 255});
	const std::string line = out.PullOut();
	// A text with a blank is quoted, and the bytes are preceded by their number, 2.
	EXPECT_EQ(line, "Ping 5 'a b' True -0.5 2 7 255\n");

	StringPacketReader in(line);
	std::string name, text;
	int32_t number = 0;
	bool flag = false;
	float fraction = 0;
	std::vector<uint8_t> bytes;
	EXPECT_TRUE(in.Read(name) && in.Read(number) && in.Read(text) && in.Read(flag) && in.Read(fraction) && in.Read(bytes));
	EXPECT_EQ(name + text, "Pinga b");
	EXPECT_EQ(bytes, (std::vector<uint8_t>{7, 255}));
	EXPECT_TRUE(number == 5 && flag && fraction == -0.5f);
	EXPECT_FALSE(in.Read(number));
	EXPECT_TRUE(in.Seek(0));
	// Seek succeeds, but does not clear the failure of the read past the end.
	EXPECT_FALSE(in.Read(name)) << "nothing is read any more after a failure";

	// A token that is no number throws, while an open quote, a missing line feed or a count beyond
	// the data only returns false.
	EXPECT_ANY_THROW(StringPacketReader("x1 \n").Read(number));
	EXPECT_FALSE(StringPacketReader("'open\n").Read(text) || StringPacketReader("12").Read(number));
	EXPECT_FALSE(StringPacketReader("2000000000 1\n").Read(bytes));
}

TEST(StringPacket, CarriesARecord)
{
	StringPacketWriter out = StringPacketTranslator::CreatePacketWriter();
	out.Write("UpdatePartyMemberStatus");
	BasicRecordWriter<StringPacketWriter>{out}(PartyMemberStatus{{}, "c 1", true, UserAction::BlackSmith});
	EXPECT_EQ(out.PullOut(), "UpdatePartyMemberStatus 1 'c 1' True 4\n");

	RecvPacketBuffer buffer(out.PullOut());
	StringPacketReader in = StringPacketTranslator::CreatePacketReader(buffer, 0, buffer.Length());
	// This reads the name, so the record reader below starts at the record. 31 is the 1f of the
	// binary frame.
	EXPECT_EQ(TavroClientConnection::GetRecvPacketID(in).Enum, 31);
	PartyMemberStatus status;
	BasicRecordReader<StringPacketReader>{in}(status);
	EXPECT_EQ(status.CharacterId, "c 1");
	EXPECT_EQ(status.UserAction, UserAction::BlackSmith);
}

TEST(StringPacket, CountsAnEmptyTokenAndSeeksInUtf16Units)
{
	StringPacketWriter out;
	for(const char *token : {"", "가나", "b"})
		out.Write(token);
	// The empty token leaves only its separating blank. PullOut does not empty the writer, so the
	// next line gets the same text.
	EXPECT_EQ(out.PullOut(), " 가나 b\n");
	StringPacketReader in(out.PullOut());
	std::string text;
	// The line has 6 units, so 7 is out of range. Unit 2 is the second syllable; as a byte offset
	// it would fall inside the first.
	EXPECT_FALSE(in.Seek(7));
	EXPECT_TRUE(in.Seek(2) && in.Read(text));
	EXPECT_EQ(text, "나");
}

} // namespace
} // namespace Tavro
