/*
 * Answers questions about content from pattern lists in XML: assets by key, figures by model,
 * sprites by atlas and name. Entries become looks through Pick, which chooses among several
 * options in a repeatable way, and Color, which translates colour names. Sprites are cached in
 * _looks, and names without a usable icon are collected in _fallbacks.
 */
#include "Engine/Assets/Catalogue.h"

#include "Engine/Objects/Values.h"

#include <algorithm>
#include <cstdlib>

namespace Tavro {

Catalogue::Catalogue(const std::filesystem::path &content)
    : _assets(content / "Catalogue.xml", "key"), _figures(content / "Models/Figures.xml", "name"),
      _colors(content / "Atlases/Colors.xml", "name")
{
	// With an error code a missing folder gives an empty range instead of an exception, so there
	// are simply no atlases.
	std::error_code error;
	for(const auto &file : std::filesystem::directory_iterator(content / "Atlases", error))
		if(file.path().extension() == ".xml" && file.path().stem() != "Colors")
			_atlases.emplace(file.path().stem().string(), PatternList(file.path(), "name"));
}

AssetEntry Catalogue::Find(std::string_view key) const
{
	// No path traversal through a pattern that matches a whole folder.
	if(key.find("..") != key.npos)
		return {std::string(key), "", {}};
	return _assets.Find(key);
}

std::string Catalogue::Pick(const AssetEntry &entry, std::string_view word)
{
	const auto options = SplitWords(std::string(entry.Word(word)));
	if(options.empty())
		return "";
	// Names with consecutive numbers get consecutive options, so that neighbours differ.
	const std::string &name = entry.Key;
	// Finds where the trailing number starts, taking at most three digits: "unit_12" gives 12,
	// "icon20231" gives 231. A name without trailing digits counts as 0.
	const size_t digits = std::max(name.find_last_not_of("0123456789") + 1, name.size() - std::min<size_t>(name.size(), 3));
	// The word is hashed too, so that a figure's tint does not simply follow its element.
	const size_t start = PatternList::Hash(name.substr(0, digits) + std::string(word));
	// With three options and a start of 7, number 12 gives 19 % 3 = 1 and number 13 gives 20 % 3 =
	// 2.
	return options[(start + std::strtoul(name.c_str() + digits, nullptr, 10)) % options.size()];
}

FigureLook Catalogue::Figure(std::string_view model) const
{
	const AssetEntry entry = _figures.Find(model);
	FigureLook look{Pick(entry, "figure"), Color(Pick(entry, "tint")), Color(Pick(entry, "element"))};
	// A missing word keeps the default, but text that is not a number reads as 0.
	auto number = [&](const char *word, float otherwise) {
		return entry.Words.contains(word) ? std::strtof(std::string(entry.Word(word)).c_str(), nullptr) : otherwise;
	};
	look.Height = number("height", look.Height);
	look.Wings = number("wings", 0);
	return look;
}

std::string Catalogue::Color(const std::string &name) const
{
	// A name that the list does not know is returned unchanged, so an entry may also hold a colour
	// value directly.
	return name.empty() ? name : std::string(_colors.Find(name).Word("value", name));
}

const SpriteLook &Catalogue::Sprite(std::string_view atlas, std::string_view name) const
{
	// Each look is worked out once, so setting HasIcon later does not change the looks already
	// requested.
	const auto [place, isNew] = _looks.try_emplace(std::string(atlas).append("/").append(name));
	SpriteLook &look = place->second;
	if(!isNew)
		return look;
	// Applied both to the check and to the final icon, so that the name tested is the name used:
	// "big_sword" becomes "big-sword".
	auto toIcon = [](std::string text) {
		std::replace(text.begin(), text.end(), '_', '-');
		return text;
	};
	const auto list = _atlases.find(atlas);
	AssetEntry entry;
	if(list != _atlases.end())
		entry = list->second.Find(
		    name, [&](const std::string &, const std::string &value) { return HasIcon && HasIcon(toIcon(value)); });
	// A name without an icon counts as unknown, even if some line gives it a colour.
	look.IsFallback = !entry.Words.contains("icon");
	// Reached once per atlas and name, thanks to the cache. An unknown atlas leaves the entry
	// empty and ends here too.
	if(look.IsFallback)
		_fallbacks.push_back(place->first);
	look.Icon = toIcon(Pick(entry, "icon"));
	look.Tint = Color(Pick(entry, "tint"));
	look.Ground = Color(Pick(entry, "ground"));
	look.Shape = entry.Word("shape");
	look.Mark = entry.Word("mark");
	return look;
}

std::vector<std::string> Catalogue::Atlases() const
{
	std::vector<std::string> names;
	for(const auto &[name, list] : _atlases)
		names.push_back(name);
	return names;
}

std::set<std::string> Catalogue::Icons() const
{
	std::set<std::string> icons;
	// Collects every option of a line, since Pick may choose any of them. A value of just "*" is
	// skipped, and names stay as written, with their underscores.
	for(const auto &[name, list] : _atlases)
		for(const PatternList::Line &line : list.Lines())
			if(const auto word = line.Words.find("icon"); word != line.Words.end() && word->second != "*")
				for(const std::string &icon : SplitWords(word->second))
					icons.insert(icon);
	return icons;
}

} // namespace Tavro
