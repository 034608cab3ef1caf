#pragma once

#include "Engine/Assets/Catalogue.h"
#include "Engine/Rendering/Picture.h"

#include <fstream>

namespace Tavro {

class Letters;
class Theme;

/// The pictures of the game, made from icons that the build has baked (`tavro-pack pictures`). Only what is seen is
/// read from the file.
class PictureStore {
public:
	/// Without a file, or for an icon that it does not hold, a cut gem stands for the icon.
	PictureStore(Theme &theme, Letters &letters, const std::string &file);

	/// White, to be tinted when drawn.
	enum Look {
		Raised,  ///< as of metal: light from above, a dark edge
		Figure,  ///< the same with its closed holes filled, so that no ground shows through
		Rim,     ///< only the light that falls on a figure from behind, to be added over it
		Distant, ///< a soft flat shape: scenery, shadows, signs of light
	};
	Sprite Icon(std::string_view icon, Look look = Raised);
	bool HasIcon(std::string_view icon) const { return _icons.contains(icon); }
	/// What the catalogue says about a sprite, put together.
	Sprite Make(const SpriteLook &look, std::string_view name);

private:
	/// Where the planes of an icon lie in the file, and how wide they are.
	struct Baked {
		std::uint32_t Offset = 0, Length = 0;
		int Size = 0;
	};
	std::map<std::string, Baked, std::less<>> _icons;
	std::map<std::string, Sprite, std::less<>> _made;
	mutable std::ifstream _file;
	Theme &_theme;
	Letters &_letters;
};

} // namespace Tavro
