#pragma once

#include "Engine/Assets/PatternList.h"

#include <set>
#include <unordered_map>

namespace Tavro {

/// How the picture of a sprite is made from the icon pack.
struct SpriteLook {
	/// A name in the icon pack; empty for a shape without an icon.
	std::string Icon = {};
	/// "#rrggbb" of the icon, and of what lies under it.
	std::string Tint = {}, Ground = {};
	/// What lies under the icon: "" (nothing), "disc", "tile", "frame", "bar", "button", "portrait", "scene". Nothing lies under
	/// a "figure" either, but it has its own colours.
	std::string Shape = {};
	/// A few letters in the lower right corner: a rank, a number, a plus.
	std::string Mark = {};
	/// True when no pattern matched: the sprite is a plain tile with its name.
	bool IsFallback = false;
};

/// The figure that is drawn for a model in a fight.
struct FigureLook {
	/// A name in the icon pack; it is baked as a figure.
	std::string Icon;
	/// "#rrggbb"; the second is that of its element, if it has one.
	std::string Tint, Element;
	/// In metres.
	float Height = 1.8f;
	/// The amplitude of the wing beat; 0 without wings.
	float Wings = 0;
};

/// The list of everything that is loaded by a name. Names come from tables that are downloaded, so none of them is ever joined
/// into a path, and patterns match unknown names. The lists are Content/Catalogue.xml and, for sprites, one file for each atlas
/// in Content/Atlases; Content/Models/Figures.xml has the units.
class Catalogue {
public:
	Catalogue() = default;
	explicit Catalogue(const std::filesystem::path &content);

	/// The entry for a key or path; without a kind when there is none.
	AssetEntry Find(std::string_view key) const;
	/// Never fails: an unknown name gets a fallback tile. The reference is valid as long as the catalogue.
	const SpriteLook &Sprite(std::string_view atlas, std::string_view name) const;
	FigureLook Figure(std::string_view model) const;
	/// Names that got a plain tile so far, each once. Should stay empty in a release.
	const std::vector<std::string> &Fallbacks() const { return _fallbacks; }
	std::vector<std::string> Atlases() const;
	/// Every icon that the lists name.
	std::set<std::string> Icons() const;
	/// Whether the pack has an icon: a sprite may be named after one.
	std::function<bool(const std::string &)> HasIcon;

private:
	std::string Color(const std::string &name) const;
	static std::string Pick(const AssetEntry &entry, std::string_view word);

	PatternList _assets, _figures, _colors;
	std::map<std::string, PatternList, std::less<>> _atlases;
	mutable std::unordered_map<std::string, SpriteLook> _looks;
	mutable std::vector<std::string> _fallbacks;
};

} // namespace Tavro
