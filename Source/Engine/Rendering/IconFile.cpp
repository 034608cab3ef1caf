#include "Engine/Rendering/IconFile.h"

#include "Utils/PlatformLog.h"

#include <cstring>
#include <filesystem>
#include <stdexcept>

namespace Tavro {

namespace {

/// The magic and version. Then come the index's length, the index, and the data that it points to.
const char Begin[] = {'I', 'c', 'o', 'n', 's', '0', '0', '2'};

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
	// Each line: the length of the name, the name, the entry.
	for(size_t at = 0; _file && at < list.size();) {
		const size_t name = at + 1, end = name + uint8_t(list[at]);
		if(end + sizeof(Entry) > list.size())
			break;
		Entry entry;
		std::memcpy(&entry, &list[end], sizeof(entry));
		_entries.emplace_hint(_entries.end(), list.substr(name, end - name), entry);
		at = end + sizeof(entry);
	}
}

bool IconFile::IsBaked(std::string_view name, bool asFigure) const
{
	const auto found = _entries.find(name);
	return found != _entries.end() && (asFigure ? found->second.Figure : found->second.Raised).Length;
}

std::string IconFile::Read(const Part &part) const
{
	std::string content(part.Length, 0);
	const std::lock_guard lock(_reading);
	_file.clear();
	_file.seekg(part.Offset);
	if(part.Length > 1 << 24 || !_file.read(content.data(), part.Length))
		throw std::runtime_error("the file of icons ends early");
	return content;
}

Relief IconFile::Read(std::string_view name, bool asFigure) const
{
	const auto found = _entries.find(name);
	if(found == _entries.end())
		throw std::runtime_error("no icon \"" + std::string(name) + "\"");
	const Part &baked = asFigure ? found->second.Figure : found->second.Raised;
	if(!baked.Length)
		return Relief::Make(Read(found->second.Drawing), asFigure);
	const std::string content = Read(baked);
	return Relief::Decode({reinterpret_cast<const uint8_t *>(content.data()), content.size()});
}

void IconFile::Write(const std::string &path, const std::map<std::string, Icon> &icons)
{
	uint32_t length = 0;
	for(const auto &[name, icon] : icons)
		length += uint32_t(1 + name.size() + sizeof(Entry));
	std::string list, contents;
	const uint32_t first = sizeof(Begin) + sizeof(length) + length;
	auto add = [&](const auto &content) {
		const Part part{first + uint32_t(contents.size()), uint32_t(content.size())};
		contents.append(content.begin(), content.end());
		return part;
	};
	for(const auto &[name, icon] : icons) {
		const Entry entry{add(icon.Drawing), icon.Raised.Size ? add(icon.Raised.Encode()) : Part(),
		                  icon.Figure.Size ? add(icon.Figure.Encode()) : Part()};
		(list += char(name.size())) += name;
		list.append(reinterpret_cast<const char *>(&entry), sizeof(entry));
	}
	// A running game goes on reading the former file.
	std::filesystem::remove(path);
	std::ofstream file(path, std::ios::binary);
	file.write(Begin, sizeof(Begin)).write(reinterpret_cast<const char *>(&length), sizeof(length)) << list << contents;
	if(!file.flush())
		throw std::runtime_error("can't write " + path);
}

} // namespace Tavro
