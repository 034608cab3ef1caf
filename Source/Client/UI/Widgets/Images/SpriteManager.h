#pragma once

#include "Client/UI/Widgets/Images/SpriteAtlasInfo.h"
#include "Engine/UI/Image.h"
#include "Utils/Singleton.h"

namespace Tavro {

/// Finds pictures by atlas and name. They are made when they are first drawn, so every answer comes at once.
class SpriteManager : public Singleton<SpriteManager> {
public:
	/// The atlas, the name that was asked for, and the picture, or none.
	using OnSetSpriteDelegate = Callback<TavroSpriteAtlasType, const std::string &, const Sprite &>;

	/// "spriteAtlas.Common"; empty for no atlas.
	static std::string GetSpriteAtlasName(TavroSpriteAtlasType type);
	/// Of an undefined atlas nothing is ever answered.
	void SetSprite(TavroSpriteAtlasType type, const std::string &name, const OnSetSpriteDelegate &onSetSprite);
	void SetSprite(Ref<Image> image, TavroSpriteAtlasType type, const std::string &name);
};

} // namespace Tavro
