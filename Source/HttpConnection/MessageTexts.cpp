/*
 * Parses a Protocol Buffers message and, if that fails, tries once more on a copy whose text
 * fields have been made valid UTF-8. The repair walks the wire format alongside the message's
 * descriptor, descends into nested messages and overwrites bad bytes one for one, which keeps
 * every length prefix correct.
 */
#include "HttpConnection/MessageTexts.h"

#include "Utils/Utf8.h"

#include <google/protobuf/io/coded_stream.h>

#include <span>

namespace Tavro {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;

namespace {

void MendText(std::span<char> text)
{
	for(std::string_view rest(text.data(), text.size()); !rest.empty();) {
		const size_t at = text.size() - rest.size();
		const char32_t character = NextCharacter(rest);
		// The replacement character itself has three bytes.
		if(character == U'\ufffd' && text.size() - rest.size() == at + 1)
			text[at] = '?';
	}
}

/// Mends in place, so that no length changes. Stops at the first malformed field.
void MendTexts(std::span<char> bytes, const Descriptor &type)
{
	// Group tags (3 and 4) are not listed, so they end the walk.
	enum WireType { Varint = 0, Fixed64 = 1, Delimited = 2, Fixed32 = 5 };
	google::protobuf::io::CodedInputStream in(reinterpret_cast<const uint8_t *>(bytes.data()), static_cast<int>(bytes.size()));
	while(const uint32_t tag = in.ReadTag()) {
		uint64_t number = 0;
		uint32_t length = 0;
		// The low three bits are the wire type and the rest is the field number: tag 18 is type 2,
		// field 2.
		switch(tag & 7) {
		case Varint:
			if(!in.ReadVarint64(&number))
				return;
			continue;
		case Fixed64:
			length = 8;
			break;
		case Fixed32:
			length = 4;
			break;
		case Delimited:
			if(!in.ReadVarint32(&length))
				return;
			break;
		default:
			return;
		}
		const auto begin = static_cast<size_t>(in.CurrentPosition());
		// Keeps the subspans below inside the buffer when a length prefix is too large.
		if(length > bytes.size() - begin)
			return;
		// A field that the descriptor doesn't know gives null and is skipped unchanged.
		const FieldDescriptor *field = (tag & 7) == Delimited ? type.FindFieldByNumber(static_cast<int>(tag >> 3)) : nullptr;
		if(field && field->type() == FieldDescriptor::TYPE_STRING)
			MendText(bytes.subspan(begin, length));
		else if(field && field->type() == FieldDescriptor::TYPE_MESSAGE)
			MendTexts(bytes.subspan(begin, length), *field->message_type());
		in.Skip(static_cast<int>(length));
	}
}

} // namespace

bool ParseMendingTexts(google::protobuf::Message &message, std::string_view bytes)
{
	if(message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
		return true;
	// The view is read-only, so the repair needs a copy of its own.
	std::string mended(bytes);
	MendTexts(mended, *message.GetDescriptor());
	return message.ParseFromString(mended);
}

} // namespace Tavro
