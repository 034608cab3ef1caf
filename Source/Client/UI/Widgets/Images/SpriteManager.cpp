/*
 * Turns an atlas type into an asset name, has AddressableManager load that asset, and passes the
 * sprite found in it to the caller's callback. It keeps no state of its own: loaded atlases are
 * the business of AddressableManager.
 */
#include "SpriteManager.h"

#include "Client/Managers/AddressableManager.h"
#include "Engine/Assets/SpriteAtlas.h"
#include "Utils/TavroLog.h"

namespace Tavro {

void SpriteManager::Init()
{
	AddressableManager::Instance().DontReleaseOnDispose(GetSpriteAtlasName(TavroSpriteAtlasType::LoadingBg));
}

void SpriteManager::Preload(TavroSpriteAtlasType type)
{
	AddressableManager::Instance().Load(GetSpriteAtlasName(type));
}

std::string SpriteManager::GetSpriteAtlasName(TavroSpriteAtlasType type)
{
	return type == TavroSpriteAtlasType::Undefined ? "" : "spriteAtlas." + NamesOf<TavroSpriteAtlasType>().NameOf(int(type));
}

void SpriteManager::SetSprite(TavroSpriteAtlasType type, const std::string &name, const OnSetSpriteDelegate &onSetSprite)
{
	// Tested before the atlas, so that an empty name is answered at once even when the atlas is
	// undefined.
	if(name.empty())
		return onSetSprite(type, name, Sprite());
	if(type == TavroSpriteAtlasType::Undefined)
		return;
	// Captures copies, because the answer may come after this call has returned and its arguments
	// are gone.
	const auto onAtlas = [=](const std::string &, const std::string &, const AddressableManager::Asset &asset) {
		const auto atlas = std::dynamic_pointer_cast<SpriteAtlas>(asset);
		// A failed load is logged and still answered, with an empty sprite, so that the caller can
		// react.
		if(!atlas)
			TavroLog::LogError("Failed to load a spriteAtlas. {0} / {1}", type, name);
		onSetSprite(type, name, atlas ? atlas->Find(name) : Sprite());
	};
	AddressableManager &assets = AddressableManager::Instance();
	assets.Load(GetSpriteAtlasName(type), "", {&assets, onAtlas});
}

void SpriteManager::SetSprite(Ref<Image> image, TavroSpriteAtlasType type, const std::string &name)
{
	// Without an image nothing is requested. A sprite that isn't found clears the picture the
	// image had.
	if(Image *to = image.Get())
		SetSprite(type, name,
		          {to, [to](TavroSpriteAtlasType, const std::string &, const Sprite &sprite) { to->Sprite = sprite; }});
}

} // namespace Tavro
