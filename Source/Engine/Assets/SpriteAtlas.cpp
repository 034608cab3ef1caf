/*
 * Registers the maker of "Atlas" entries and finds sprites in two steps: the catalogue gives the
 * look, from which the drawing's pictures make the sprite.
 */
#include "Engine/Assets/SpriteAtlas.h"

#include "Engine/Assets/Assets.h"
#include "Engine/Rendering/Drawing.h"

namespace Tavro {

static const bool registered = Assets::Register("Atlas", [](const AssetEntry &entry) -> Assets::Asset {
	return std::make_shared<SpriteAtlas>(std::string(entry.Word("name")));
});

Sprite SpriteAtlas::Find(const std::string &sprite) const
{
	return Drawing::Get().Pictures.Make(Assets::Get().Catalogue.Sprite(Name, sprite), sprite);
}

} // namespace Tavro
