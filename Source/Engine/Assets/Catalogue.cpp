#include "Engine/Assets/Catalogue.h"

#include "Utils/PlatformLog.h"

#include <pugixml.hpp>

#include <algorithm>
#include <fstream>
#include <sstream>

namespace Tavro {

namespace {

char Small(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

/// `*` stands for any text, `?` for one letter; large and small letters are the same. `last` is what the last star took.
bool Fits(std::string_view pattern, std::string_view name, std::string_view &last)
{
	for(; !pattern.empty(); pattern.remove_prefix(1), name.remove_prefix(1))
	{
		if(pattern[0] == '*')
		{
			const std::string_view rest = pattern.substr(1);
			if(rest.find('*') == rest.npos)
			{
				// The last star: what follows has a fixed length.
				std::string_view none;
				if(name.size() < rest.size() || !Fits(rest, name.substr(name.size() - rest.size()), none))
					return false;
				last = name.substr(0, name.size() - rest.size());
				return true;
			}
			for(size_t taken = 0; taken <= name.size(); ++taken)
				if(Fits(rest, name.substr(taken), last))
					return true;
			return false;
		}
		if(name.empty() || (pattern[0] != '?' && Small(pattern[0]) != Small(name[0])))
			return false;
	}
	return name.empty();
}

std::vector<std::string> Split(const std::string &text)
{
	std::istringstream in(text);
	return {std::istream_iterator<std::string>(in), {}};
}

/// The same on every machine.
std::uint32_t Hash(std::string_view text)
{
	std::uint32_t hash = 2166136261;
	for(unsigned char c : text)
		hash = (hash ^ c) * 16777619;
	return hash ^ hash >> 15;
}

} // namespace

std::string_view AssetEntry::Word(std::string_view name, std::string_view otherwise) const
{
	const auto found = Words.find(name);
	return found == Words.end() ? otherwise : found->second;
}

Catalogue::Catalogue(const std::filesystem::path &content)
{
	_assets = Read(content / "Catalogue.xml", "key");
	std::error_code error;
	for(const auto &file : std::filesystem::directory_iterator(content / "Atlases", error))
		if(file.path().extension() == ".xml")
			_atlases[file.path().stem().string()] = Read(file.path(), "name");
}

Catalogue::Lines Catalogue::Read(const std::filesystem::path &file, const char *name)
{
	std::ifstream in(file, std::ios::binary);
	const std::string text(std::istreambuf_iterator<char>(in), {});
	auto complain = [&](std::ptrdiff_t offset, const std::string &what) {
		const auto line = std::count(text.begin(), text.begin() + std::min<std::ptrdiff_t>(offset, std::ssize(text)), '\n') + 1;
		WritePlatformLog(LogChannel::Error, file.string() + ":" + std::to_string(line) + ": " + what);
		++Mistakes;
	};
	pugi::xml_document document;
	if(const auto result = document.load_buffer(text.data(), text.size()); !result)
		complain(result.offset, result.description());
	Lines lines;
	for(const pugi::xml_node node : document.document_element().children())
	{
		Line line{Split(node.attribute(name).value()), node.name(), {}};
		for(const pugi::xml_attribute word : node.attributes())
			if(word.name() != std::string_view(name))
				line.words[word.name()] = word.value();
		if(line.kind == "Color")
			_colors[node.attribute("name").value()] = node.attribute("value").value();
		else if(line.patterns.empty())
			complain(node.offset_debug(), std::string("a line without a ") + name);
		else
			lines.push_back(std::move(line));
	}
	return lines;
}

Catalogue::Words Catalogue::Gather(const Lines &lines, std::string_view name, std::string &kind)
{
	Words words;
	for(const Line &line : lines)
	{
		std::string_view star;
		const auto fits = [&](const std::string &pattern) { return Fits(pattern, name, star); };
		if((!kind.empty() && line.kind != kind) || std::none_of(line.patterns.begin(), line.patterns.end(), fits))
			continue;
		kind = line.kind;
		for(const auto &[word, value] : line.words)
			words.try_emplace(word, value == "*" ? std::string(star) : value);
	}
	return words;
}

AssetEntry Catalogue::Find(std::string_view key) const
{
	AssetEntry entry{std::string(key), "", {}};
	if(key.find("..") == key.npos)
		entry.Words = Gather(_assets, key, entry.Kind);
	return entry;
}

std::string Catalogue::Color(const std::string &name) const
{
	const auto found = _colors.find(name);
	return found == _colors.end() ? name : found->second;
}

const SpriteLook &Catalogue::Sprite(std::string_view atlas, std::string_view name) const
{
	const auto [entry, isNew] = _looks.try_emplace(std::string(atlas).append("/").append(name));
	SpriteLook &look = entry->second;
	if(!isNew)
		return look;
	const auto lines = _atlases.find(atlas);
	std::string kind = "Sprite";
	Words words = lines == _atlases.end() ? Words() : Gather(lines->second, name, kind);
	// Something whose icon no line knows is unknown, whatever colour it would have.
	look.IsFallback = !words.contains("icon");
	if(look.IsFallback)
		_fallbacks.push_back(entry->first);
	std::uint32_t hash = Hash(name);
	auto pick = [&](const char *word) {
		const auto options = Split(words[word]);
		hash = hash * 747796405 + 2891336453;
		return options.empty() ? "" : options[(hash >> 16) % options.size()];
	};
	look.Icon = pick("icon");
	std::replace(look.Icon.begin(), look.Icon.end(), '_', '-');
	look.Tint = Color(pick("tint"));
	look.Ground = Color(pick("ground"));
	look.Shape = words["shape"];
	look.Mark = words["mark"];
	return look;
}

std::vector<std::string> Catalogue::Atlases() const
{
	std::vector<std::string> names;
	for(const auto &[name, lines] : _atlases)
		names.push_back(name);
	return names;
}

std::set<std::string> Catalogue::Icons() const
{
	std::set<std::string> icons;
	for(const auto &[name, lines] : _atlases)
		for(const Line &line : lines)
			if(const auto word = line.words.find("icon"); word != line.words.end() && word->second != "*")
				for(const std::string &icon : Split(word->second))
					icons.insert(icon);
	return icons;
}

} // namespace Tavro
