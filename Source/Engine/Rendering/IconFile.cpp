#include "Engine/Rendering/IconFile.h"

#include "Utils/PlatformLog.h"

#include <cstring>
#include <iterator>
#include <stdexcept>

namespace Tavro {

namespace {

/// "Icons" and the version of the file. Then come the length of the list, the list, and the pictures.
const char Begin[] = {'I', 'c', 'o', 'n', 's', '0', '0', '1'};

} // namespace

IconFile::IconFile(const std::string &path) : _file(path, std::ios::binary)
{
	char begin[sizeof(Begin)];
	uint32_t length = 0;
	_file.read(begin, sizeof(begin)).read(reinterpret_cast<char *>(&length), sizeof(length));
	if(!_file || std::memcmp(begin, Begin, sizeof(Begin)) || length > 1 << 24) {
		WritePlatformLog(LogChannel::Error, "No icons in " + path);
		return;
	}
	std::string list(length, 0);
	_file.read(list.data(), length);
	for(size_t at = 0; _file && at + sizeof(Entry) <= list.size();) {
		Entry entry;
		std::memcpy(&entry, &list[at], sizeof(entry));
		at += sizeof(entry);
		_entries.emplace(list.substr(at, entry.NameLength), entry);
		at += entry.NameLength;
	}
}

int IconFile::SizeOf(std::string_view name) const
{
	const auto found = _entries.find(name);
	return found == _entries.end() ? 0 : found->second.Size;
}

bool IconFile::IsFigure(std::string_view name) const
{
	const auto found = _entries.find(name);
	return found != _entries.end() && found->second.IsFigure;
}

Relief IconFile::Read(std::string_view name) const
{
	const auto found = _entries.find(name);
	if(found == _entries.end())
		throw std::runtime_error("no icon \"" + std::string(name) + "\"");
	std::vector<uint8_t> content(found->second.Length);
	_file.clear();
	_file.seekg(found->second.Offset);
	if(!_file.read(reinterpret_cast<char *>(content.data()), std::streamsize(content.size())))
		throw std::runtime_error("the file of icons ends early");
	return Relief::Decode(content, found->second.Size);
}

void IconFile::Write(const std::string &path, const std::map<std::string, Relief> &icons)
{
	uint32_t length = 0;
	for(const auto &[name, icon] : icons)
		length += uint32_t(sizeof(Entry) + name.size());
	std::string list, pictures;
	const uint32_t first = sizeof(Begin) + sizeof(length) + length;
	for(const auto &[name, icon] : icons) {
		const std::vector<uint8_t> content = icon.Encode();
		const Entry entry{first + uint32_t(pictures.size()), uint32_t(content.size()), uint16_t(icon.Size), icon.IsFigure(),
		                  uint8_t(name.size())};
		list.append(reinterpret_cast<const char *>(&entry), sizeof(entry)) += name;
		pictures.append(content.begin(), content.end());
	}
	std::ofstream file(path, std::ios::binary);
	file.write(Begin, sizeof(Begin)).write(reinterpret_cast<const char *>(&length), sizeof(length)) << list << pictures;
	if(!file.flush())
		throw std::runtime_error("can't write " + path);
}

} // namespace Tavro
