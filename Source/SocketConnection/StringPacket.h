#pragma once

#include "SocketConnection/PacketIDType.h"
#include "SocketConnection/RecvPacketBuffer.h"
#include "Utils/TavroString.h"

#include <charconv>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Tavro {

// Packets as readable text lines, for tests and debugging: "Ping 5 'a b' True". The classes have the interface of PacketWriter
// and PacketReader, so BasicRecordWriter and BasicRecordReader accept them. They are never sent.

struct StringPacketUtil {
	static constexpr char Quote = '\'';
	static constexpr std::string_view SpaceCharacters = "\t\n\r ";
};

/// Maps packet numbers to names and back, ignoring case. Register them in the order of their numbers.
class PacketNameDict {
public:
	/// False, and nothing changes, for a number or a name that was passed already.
	bool Register(int32_t number, std::string_view name);
	/// Empty for a number without one.
	std::string GetPacketName(int32_t number) const;
	/// -1 for an unknown one.
	int32_t GetPacketEnum(std::string_view name) const;
	bool IsVailidPacketID(int32_t number) const { return number >= 0 && size_t(number) < _names.size(); }

private:
	std::vector<std::string> _names;
};

class StringPacketWriter {
public:
	void Write(bool value) { Add(value ? "True" : "False"); }
	template <class T>
	requires std::is_arithmetic_v<T>
	void Write(T value)
	{
		char text[32];
		Add({text, std::to_chars(text, text + sizeof text, value).ptr});
	}
	/// Text with blanks is quoted with apostrophes. Apostrophes inside are not escaped, so such a text is cut when read.
	void Write(std::string_view text);
	void Write(const char *text) { Write(std::string_view(text)); }
	void Write(std::span<const uint8_t> bytes);
	void WriteItemCount(int32_t count) { Write(count); }
	template <class E> void WriteEnum(E value) { Write(int32_t(value)); }
	/// The finished line.
	std::string PullOut() { return _line + '\n'; }

private:
	void Add(std::string_view token);

	std::string _line;
	bool _isFirst = true;
};

/// Each read returns whether there was a value; after one failure all later reads fail. A value of the wrong type throws a
/// TavroException.
class StringPacketReader {
public:
	explicit StringPacketReader(std::string line) : _line(std::move(line)) {}

	bool Read(bool &value);
	template <class T>
	requires std::is_arithmetic_v<T>
	bool Read(T &value)
	{
		value = {};
		const auto token = Take();
		if(!token)
			return false;
		const auto [end, error] = std::from_chars(token->data(), token->data() + token->size(), value);
		if(error != std::errc() || end != token->data() + token->size())
			Refuse(*token);
		return true;
	}
	bool Read(std::string &text);
	bool Read(std::vector<uint8_t> &bytes);
	bool ReadItemCount(int32_t &count) { return Read(count); }
	template <class E> bool ReadEnum(E &value)
	{
		int32_t number = 0;
		const bool isRead = Read(number);
		value = E(number);
		return isRead;
	}
	/// The offset is in UTF-16 units. Seeking does not clear a failed read.
	bool Seek(int32_t offset);

private:
	std::optional<std::string_view> Take();
	[[noreturn]] static void Refuse(std::string_view token);

	const std::string _line;
	size_t _at = 0;
	bool _isFailed = false;
};

/// Makes the readers and writers of text packets. It can't cut a stream: lines have no size in front.
struct StringPacketTranslator {
	static StringPacketReader CreatePacketReader(RecvPacketBuffer &buffer, size_t index, size_t count);
	static StringPacketWriter CreatePacketWriter() { return {}; }
	/// Writes the name of the packet, or its number where there are no names. False for a packet that has none.
	static bool MarkPacketID(StringPacketWriter &writer, PacketIDType id, const PacketNameDict *names = nullptr);
};

} // namespace Tavro
