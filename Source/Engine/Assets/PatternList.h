#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// What stands for a key or a path: its kind ("Sound", "Template", "Atlas"...), and what else the list says about it.
struct AssetEntry {
	std::string Key, Kind;
	std::map<std::string, std::string, std::less<>> Words;

	std::string_view Word(std::string_view name, std::string_view otherwise = "") const;
};

/// A text file that knows what belongs to a name, also to names that nobody has heard of yet. Its lines have patterns,
/// and every word of an entry comes from the first line that fits the name and has the word; so one line gives trolls
/// their icon, and another one a colour to everything of one kind:
///   <Sprite name="*fire* ~ice" tint="cold"/>      `~`: as a word of its own, so that "dice" is not cold
///   <Sprite name="*troll*" icon="troll"/>
///   <Sprite name="item_*" icon="*"/>             what the name has in place of the star
/// The element is the kind; the first line that fits decides it.
class PatternList {
public:
	struct Line {
		std::vector<std::string> Patterns;
		std::string Kind;
		std::map<std::string, std::string, std::less<>> Words;
	};

	PatternList() = default;
	/// `name`: the word that holds the patterns. Mistakes are logged with file and line; all other lines count.
	PatternList(const std::filesystem::path &file, const char *name);

	/// Without a kind when no line fits. What a star gives to a word counts only where `accepts` says so.
	using Accepts = std::function<bool(const std::string &word, const std::string &value)>;
	AssetEntry Find(std::string_view name, const Accepts &accepts = {}) const;
	const std::vector<Line> &Lines() const { return _lines; }
	/// Whether a name fits one pattern. `star`: what the last star stands for.
	static bool Fits(std::string_view pattern, std::string_view name, std::string_view *star = nullptr);

	/// The same on every machine, to choose by.
	static std::uint32_t Hash(std::string_view text);
	/// How many lines were wrong, in all lists.
	static int mistakes;

private:
	std::vector<Line> _lines;
};

} // namespace Tavro
