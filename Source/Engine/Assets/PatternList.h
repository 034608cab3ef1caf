#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// The catalogue's entry for a key or path: its kind ("Sound", "Template", "Atlas"...) and its other attributes.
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
	/// `name`: the attribute that holds the patterns. Faulty lines are logged with file and line, and skipped.
	PatternList(const std::filesystem::path &file, const char *name);

	/// The entry has no kind when no line matches. A value taken from a `*` is used only if `accepts` allows it.
	using Accepts = std::function<bool(const std::string &word, const std::string &value)>;
	AssetEntry Find(std::string_view name, const Accepts &accepts = {}) const;
	const std::vector<Line> &Lines() const { return _lines; }
	/// Whether a name matches one pattern. `star` receives the text that the last `*` matched.
	static bool Fits(std::string_view pattern, std::string_view name, std::string_view *star = nullptr);

	/// A hash that is the same on every machine, for stable choices.
	static std::uint32_t Hash(std::string_view text);
	/// The number of faulty lines in all lists.
	static int mistakes;

private:
	std::vector<Line> _lines;
};

} // namespace Tavro
