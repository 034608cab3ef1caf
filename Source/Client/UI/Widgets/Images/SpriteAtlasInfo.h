#pragma once

#include "Utils/Color.h"
#include "Utils/EnumNames.h"

#include <string>

namespace Tavro {

/// Where a picture lies. The numbers stand in templates and data.
NAMED_ENUM(TavroSpriteAtlasType, Undefined = 0, Common = 1, IconSkill = 2, IconEquip = 3, IconItem = 4, IconEtc = 5, Portrait = 6,
           GuideSpeaker = 7, DialogCharacter = 8, ShopNpc = 9, LoadingBg = 10)

/// Names one picture, and the tint that it is shown in. Without a name no picture is wanted; a colour of nothing at
/// all leaves the image its own.
struct SpriteAtlasInfo {
	TavroSpriteAtlasType AtlasType = TavroSpriteAtlasType::Undefined;
	std::string SpriteName;
	Tavro::Color Color{0, 0, 0, 0};

	static const SpriteAtlasInfo None;
};
inline const SpriteAtlasInfo SpriteAtlasInfo::None;

} // namespace Tavro
