#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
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
/// The lists are Content/Catalogue.xml and, for sprites, one file for each atlas in Content/Atlases.
class Catalogue {
public:
	Catalogue() = default;
	/// Mistakes in the lists are logged with file and line; all other lines count.
	explicit Catalogue(const std::filesystem::path &content);

	/// The entry for a key or path; without a kind when there is none.
	AssetEntry Find(std::string_view key) const;
	/// Always a look: the first line of the atlas that fits the name, of several icons the same one each time.
	SpriteLook Sprite(std::string_view atlas, std::string_view name) const;
	/// How many different names got a plain tile so far. A game that players see has none.
	std::size_t FallbackCount() const { return _fallbacks.size(); }
	const std::vector<std::string> &Fallbacks() const { return _fallbacks; }
	std::vector<std::string> Atlases() const;

private:
	struct Line {
		std::string pattern;
		std::string kind;
		std::map<std::string, std::string, std::less<>> words;
	};
	std::vector<Line> _assets;
	std::map<std::string, std::vector<Line>, std::less<>> _atlases;
	mutable std::vector<std::string> _fallbacks;
};

} // namespace Tavro
