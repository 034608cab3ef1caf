#pragma once

#include "Engine/Assets/Catalogue.h"
#include "Engine/Rendering/IconFile.h"
#include "Engine/Rendering/Letters.h"

namespace Tavro {

/// The pictures of the game, put together from baked icons when they are first seen.
class PictureStore {
public:
	/// An icon that the file lacks is drawn as a gem.
	PictureStore(Letters &letters, const std::string &file) : _letters(letters), _icons(file) {}

	/// White, to be tinted when drawn.
	enum Look {
		Figure,  ///< its closed holes are filled, so that no ground shows through
		Rim,     ///< only the light that falls on a figure from behind, to be added over it
		Distant, ///< a soft flat shape: scenery, shadows, signs of light
		Raised,  ///< as of metal: light from above, a dark edge
		Outline, ///< what surrounds a figure like a line of ink; its inside is filled
	};
	Sprite Icon(const std::string &icon, Look look = Raised);
	/// A figure with its colours. What has none takes the tint. Its rim and its soft shape are the layers `Rim` and `Distant`.
	Sprite Body(const std::string &icon, Color tint);
	bool HasIcon(std::string_view icon) const { return _icons.Has(icon); }
	/// The sprite of this name, composed as the catalogue's look describes it.
	Sprite Make(const SpriteLook &look, const std::string &name);

private:
	Pixels Compose(const SpriteLook &look, const std::string &name, int size) const;
	Pixels Scene(const SpriteLook &look, int width, int height) const;
	Pixels Read(const std::string &icon, bool asFigure, int size, Color tint = {}) const;

	Letters &_letters;
	IconFile _icons;
	std::map<std::string, std::shared_ptr<Picture>> _pictures;
	std::map<std::string, Sprite> _made;
};

} // namespace Tavro
