// Fuzzes the readers of the combat protocol's records. The first byte selects the reader.
//   cmake --preset fuzz && ninja -C build/fuzz fuzz-records && build/fuzz/bin/fuzz-records -max_total_time=600

#include "GameLogic/Log/Chatting.h"
#include "GameLogic/Log/Members.h"
#include "GameLogic/Log/PartyLog.h"
#include "GameLogic/Log/RecordJson.h"
#include "GameLogic/Log/SkillLogNodes.h"

#include <cstdlib>

namespace Tavro {
namespace {

/// Checks that a record that could be read stays the same when it is written, read and written again.
void CheckRoundTrip(const auto &write, const auto &readAndWrite)
{
	PacketWriter first;
	write(first);
	PacketReader in(first.Content());
	PacketWriter second;
	readAndWrite(in, second);
	if(in.Remaining() || !std::ranges::equal(first.Content(), second.Content()))
		std::abort();
}

template <RecordType T> void TryRecord(PacketReader &in)
{
	T record;
	if(DeSerialize(record, in))
		CheckRoundTrip([&](PacketWriter &out) { Serialize(record, out); },
		               [](PacketReader &again, PacketWriter &out) {
			               T copy;
			               DeSerialize(copy, again);
			               Serialize(copy, out);
		               });
}

void TryStep(PacketReader &in)
{
	DungeonLogNode step;
	if(!step.DeSerialize(in))
		return;
	step.SetRoot();
	CheckRoundTrip([&](PacketWriter &out) { step.Serialize(out); },
	               [](PacketReader &again, PacketWriter &out) {
		               DungeonLogNode copy;
		               copy.DeSerialize(again);
		               copy.Serialize(out);
	               });
}

} // namespace
} // namespace Tavro

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size)
{
	using namespace Tavro;
	if(!size)
		return 0;
	PacketReader in(std::span(data + 1, size - 1));
	try {
		switch(data[0] % 9) {
		case 0:
		case 1:
			TryStep(in);
			break;
		case 2:
			TryRecord<SharedMemberInfo>(in);
			break;
		case 3:
			TryRecord<SharedPartyInfo>(in);
			break;
		case 4:
			TryRecord<PartyStatus>(in);
			break;
		case 5:
			PartyLog().DeSerialize(in);
			break;
		case 6:
			TryRecord<ChattingChannelList>(in);
			break;
		case 7:
			TryRecord<SharedRift>(in);
			break;
		case 8: {
			const std::string_view text(reinterpret_cast<const char *>(data + 1), size - 1);
			ChattingMessage::DeserializeJson(text);
			const auto json = nlohmann::json::parse(text, nullptr, false);
			if(!json.is_discarded())
				FromJson<SharedMemberInfo>(json);
			break;
		}
		}
	}
	catch(const PacketError &) {
	}
	catch(const nlohmann::json::exception &) {
	}
	return 0;
}
