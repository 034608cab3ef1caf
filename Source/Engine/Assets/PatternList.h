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

/// A text file that assigns attributes to names by pattern, so that names which the build does not know have some too. Each
/// attribute of an entry comes from the first line that matches the name and has the attribute: one line gives trolls their icon,
/// and another one gives a colour to everything of one kind:
///   <Sprite name="*fire* ~ice" tint="cold"/>      `~`: only as a whole word, so that "dice" is not cold
///   <Sprite name="*troll*" icon="troll"/>
///   <Sprite name="item_*" icon="*"/>             the text that the `*` of the pattern matched
/// The element's name is the entry's kind, which the first matching line decides.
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
