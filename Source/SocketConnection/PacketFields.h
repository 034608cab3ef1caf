#pragma once

#include "GameLogic/Log/Chatting.h"
#include "GameLogic/Log/FlowLogNodes.h"
#include "GameLogic/Log/PartyLog.h"
#include "SocketConnection/TavroPacketId.h"

namespace Tavro {

/// The log steps of a fight. A reference to any node keeps its whole step alive.
using LogNodes = std::vector<std::shared_ptr<DungeonLogNode>>;

/// Serializes the fields of a packet in order.
struct FieldWriter {
	PacketWriter &Out;

	template <class T> void operator()(const T &value) { RecordWriter{Out}(value); }
	void operator()(const PartyLogMessage &message) { message.Serialize(Out); }
	void operator()(const PartyLog &log) { log.Serialize(Out); }
	void operator()(const LogNodes &nodes)
	{
		Out.Write(int32_t(nodes.size()));
		for(const auto &node : nodes)
			node->Serialize(Out);
	}
};

/// Deserializes the fields of a packet in order.
struct FieldReader {
	PacketReader &In;

	template <class T> void operator()(T &value) { RecordReader{In}(value); }
	void operator()(PartyLogMessage &message)
	{
		if(auto read = PartyLogMessage::DeSerialize(In))
			message = std::move(*read);
	}
	void operator()(std::shared_ptr<PartyLog> &log)
	{
		log = std::make_shared<PartyLog>();
		log->DeSerialize(In);
	}
	void operator()(LogNodes &nodes)
	{
		int32_t count = 0;
		for(In.Read(count); count > 0; --count)
			nodes.emplace_back(std::make_shared<DungeonLogNode>())->DeSerialize(In);
	}
};

/// A whole packet, ready for the wire.
template <class... A> std::string MakePacket(TavroPacketId id, const A &...fields)
{
	PacketWriter out;
	out.WriteEnum(id);
	(FieldWriter{out}(fields), ...);
	const auto frame = out.PullOut();
	return {frame.begin(), frame.end()};
}

} // namespace Tavro
