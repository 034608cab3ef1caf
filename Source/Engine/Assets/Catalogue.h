#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Tavro {

/// How the picture of a sprite is made from the icon pack.
struct SpriteLook {
	/// Of the icon pack; empty for a shape without an icon.
	std::string Icon = {};
	/// "#rrggbb" of the icon, and of what lies under it.
	std::string Tint = {}, Ground = {};
	/// What lies under the icon: "" (nothing), "disc", "tile", "frame", "bar", "button", "portrait", "scene".
	std::string Shape = {};
	/// A few letters in the lower right corner: a rank, a number, a plus.
	std::string Mark = {};
	/// Nothing fitted: a plain tile with its name.
	bool IsFallback = false;
};

/// What stands for a key or a path: its kind ("Sound", "Template", "Atlas"...), its file, and whatever else
/// its line in the catalogue says.
struct AssetEntry {
	std::string Key, Kind;
	std::map<std::string, std::string, std::less<>> Words;

	std::string_view Word(std::string_view name, std::string_view otherwise = "") const;
};

/// The list of everything that is loaded by a name. Names come from tables that are downloaded, so none of them is
/// ever joined into a path; and lines with patterns ("monster.*") answer for names that nobody has heard of yet.
///
/// The lists are Content/Catalogue.xml and, for sprites, one file for each atlas in Content/Atlases. Every word of
/// an entry comes from the first line that fits its name and has the word, so that one line gives trolls their icon and
/// another one gives a colour to everything of fire:
///   <Sprite name="*fire* *burn*" tint="fire"/>
///   <Sprite name="*troll*" icon="troll"/>
///   <Sprite name="item_*" icon="*"/>             the icon that the name itself names
///   <Sprite name="skill_?1*" icon="fireball fire-ray"/>   one of them, for each name always the same
class Catalogue {
public:
	Catalogue() = default;
	/// Mistakes in the lists are logged with file and line; all other lines count.
	explicit Catalogue(const std::filesystem::path &content);

	/// The entry for a key or path; without a kind when there is none.
	AssetEntry Find(std::string_view key) const;
	/// Always a look. The reference holds as long as the catalogue.
	const SpriteLook &Sprite(std::string_view atlas, std::string_view name) const;
	/// Names that got a plain tile so far, each once. A game that players see has none.
	const std::vector<std::string> &Fallbacks() const { return _fallbacks; }
	std::vector<std::string> Atlases() const;
	/// Every icon that a sprite may ask for by the lists.
	std::set<std::string> Icons() const;
	/// How many lines were wrong.
	int Mistakes = 0;

private:
	using Words = std::map<std::string, std::string, std::less<>>;
	struct Line {
		std::vector<std::string> patterns;
		std::string kind;
		Words words;
	};
	using Lines = std::vector<Line>;

	Lines Read(const std::filesystem::path &file, const char *name);
	static Words Gather(const Lines &lines, std::string_view name, std::string &kind);
	std::string Color(const std::string &name) const;

	Lines _assets;
	std::map<std::string, Lines, std::less<>> _atlases;
	Words _colors;
	mutable std::unordered_map<std::string, SpriteLook> _looks;
	mutable std::vector<std::string> _fallbacks;
};

} // namespace Tavro
