#pragma once

#include "Utils/Color.h"
#include "Utils/EnumNames.h"

#include <string>

namespace Tavro {

/// The sprite atlases. Templates and data refer to their numbers.
NAMED_ENUM(TavroSpriteAtlasType, Undefined = 0, Common = 1, IconSkill = 2, IconEquip = 3, IconItem = 4, IconEtc = 5, Portrait = 6,
           GuideSpeaker = 7, DialogCharacter = 8, ShopNpc = 9, LoadingBg = 10)

/// Names a sprite and its tint. An empty name hides the image; fully transparent black, the default, leaves its colour as
/// it is.
struct SpriteAtlasInfo {
	TavroSpriteAtlasType AtlasType = TavroSpriteAtlasType::Undefined;
	std::string SpriteName;
	Tavro::Color Color{0, 0, 0, 0};

	static const SpriteAtlasInfo None;
};
inline const SpriteAtlasInfo SpriteAtlasInfo::None;

} // namespace Tavro
