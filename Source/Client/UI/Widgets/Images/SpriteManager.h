#pragma once

#include "Client/UI/Widgets/Images/SpriteAtlasInfo.h"
#include "Engine/UI/Image.h"
#include "Utils/Singleton.h"

namespace Tavro {

/// Finds pictures by atlas and name. The answer comes at once when the atlas is loaded, otherwise some frames later.
class SpriteManager : public Singleton<SpriteManager> {
public:
	/// The atlas, the name that was asked for, and the picture, or none.
	using OnSetSpriteDelegate = Callback<TavroSpriteAtlasType, const std::string &, const Sprite &>;

	/// The loading screen keeps its pictures over a restart.
	void Init() override;

	/// "spriteAtlas.Common"; empty for no atlas.
	static std::string GetSpriteAtlasName(TavroSpriteAtlasType type);
	/// Loads the atlas, so that its sprites are answered at once.
	void Preload(TavroSpriteAtlasType type);
	/// For an undefined atlas the callback never runs.
	void SetSprite(TavroSpriteAtlasType type, const std::string &name, const OnSetSpriteDelegate &onSetSprite);
	void SetSprite(Ref<Image> image, TavroSpriteAtlasType type, const std::string &name);
};

} // namespace Tavro
