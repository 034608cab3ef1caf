/*
 * Writes packets as one line of text and reads them back token by token, with a table that maps
 * packet numbers to names. The writer joins its tokens with single spaces, and PullOut adds the
 * line end. The reader keeps its own line and a position; its reads all go through Take, which
 * moves the position and remembers a failure. MarkPacketID writes the leading name, so it has to
 * come before the fields.
 */
#include "SocketConnection/StringPacket.h"

#include "Utils/TavroException.h"
#include "Utils/Text.h"
#include "Utils/Utf8.h"

#include <algorithm>
#include <utility>

namespace Tavro {

namespace {

constexpr std::string_view Blanks = StringPacketUtil::SpaceCharacters;
constexpr char Quote = StringPacketUtil::Quote;

bool IsSameName(std::string_view a, std::string_view b)
{
	return std::equal(a.begin(), a.end(), b.begin(), b.end(),
	                  [](char one, char other) { return ToLower(one) == ToLower(other); });
}

} // namespace

bool PacketNameDict::Register(int32_t number, std::string_view name)
{
	if(number < 0 || IsVailidPacketID(number) || GetPacketEnum(name) >= 0)
		return false;
	// Skipped numbers get empty names: after 0, registering 3 fills 1 and 2, which then count as
	// taken.
	_names.resize(size_t(number));
	_names.emplace_back(name);
	return true;
}

std::string PacketNameDict::GetPacketName(int32_t number) const
{
	return IsVailidPacketID(number) ? _names[size_t(number)] : "";
}

int32_t PacketNameDict::GetPacketEnum(std::string_view name) const
{
	// Empty entries stand for skipped numbers and must not match an empty name.
	const auto found = std::find_if(_names.begin(), _names.end(),
	                                [name](const std::string &one) { return !one.empty() && IsSameName(one, name); });
	return found == _names.end() ? -1 : int32_t(found - _names.begin());
}

void StringPacketWriter::Add(std::string_view token)
{
	if(!std::exchange(_isFirst, false))
		_line += ' ';
	_line += token;
}

void StringPacketWriter::Write(std::string_view text)
{
	if(text.find_first_of(Blanks) == text.npos)
		Add(text);
	else
		Add(std::string(1, Quote).append(text) + Quote);
}

void StringPacketWriter::Write(std::span<const uint8_t> bytes)
{
	// The count goes first: the bytes 7 and 255 become "2 7 255".
	Write(int32_t(bytes.size()));
	for(const uint8_t byte : bytes)
		Write(int32_t(byte));
}

std::optional<std::string_view> StringPacketReader::Take()
{
	const std::string_view line = _line;
	const size_t begin = std::min(line.find_first_not_of(Blanks, _at), line.size());
	const bool isQuoted = begin < line.size() && line[begin] == Quote;
	// A bare token must be followed by a blank, the last one by the line end. In "Ping 'a b'" the
	// second token has begin 5 and end 9, which gives the three characters from 6 and moves the
	// position to 10.
	const size_t end = isQuoted ? line.find(Quote, begin + 1) : line.find_first_of(Blanks, begin);
	if(_isFailed || end == line.npos) {
		_isFailed = true;
		return {};
	}
	_at = end + isQuoted;
	return line.substr(begin + isQuoted, end - begin - isQuoted);
}

void StringPacketReader::Refuse(std::string_view token)
{
	throw TavroException("{0} is no value of this kind", token);
}

bool StringPacketReader::Read(bool &value)
{
	value = false;
	const auto token = Take();
	if(token && !IsSameName(*token, "True") && !IsSameName(*token, "False"))
		Refuse(*token);
	value = token && IsSameName(*token, "True");
	return token.has_value();
}

bool StringPacketReader::Read(std::string &text)
{
	const auto token = Take();
	text = token.value_or("");
	return token.has_value();
}

bool StringPacketReader::Read(std::vector<uint8_t> &bytes)
{
	bytes.clear();
	int32_t count = 0, byte = 0;
	if(!Read(count))
		return false;
	for(; count > 0 && Read(byte); --count)
		bytes.push_back(uint8_t(byte));
	// A line that ends early leaves the count above 0; the bytes read so far stay in the vector.
	return count <= 0;
}

bool StringPacketReader::Seek(int32_t offset)
{
	const std::u16string units = ToUtf16(_line);
	if(offset < 0 || size_t(offset) > units.size())
		return false;
	// The prefix is turned back into UTF-8 to get a byte position: in "é 5" offset 2 is byte 3.
	_at = std::min(FromUtf16(units.substr(0, size_t(offset))).size(), _line.size());
	return true;
}

StringPacketReader StringPacketTranslator::CreatePacketReader(RecvPacketBuffer &buffer, size_t index, size_t count)
{
	const auto bytes = buffer.Data().subspan(index, count);
	return StringPacketReader({bytes.begin(), bytes.end()});
}

bool StringPacketTranslator::MarkPacketID(StringPacketWriter &writer, PacketIDType id, const PacketNameDict *names)
{
	const std::string name = names ? names->GetPacketName(id.Enum) : std::to_string(id.Enum);
	if(!id.IsValid() || name.empty())
		return false;
	writer.Write(std::string_view(name));
	return true;
}

} // namespace Tavro
