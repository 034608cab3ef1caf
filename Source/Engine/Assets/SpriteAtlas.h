#pragma once

#include "Utils/Mortal.h"

#include <string>

namespace Tavro {

struct Sprite;

/// Sprites that are loaded together, by name. A name that the catalogue does not know gets a fallback tile.
class SpriteAtlas : public Mortal {
public:
	explicit SpriteAtlas(std::string name) : Name(std::move(name)) {}

	const std::string Name;
	Sprite Find(const std::string &sprite) const;
};

} // namespace Tavro
