#include "SpriteManager.h"

#include "Engine/Assets/Assets.h"
#include "Engine/Rendering/Drawing.h"

namespace Tavro {

std::string SpriteManager::GetSpriteAtlasName(TavroSpriteAtlasType type)
{
	return type == TavroSpriteAtlasType::Undefined ? "" : "spriteAtlas." + NamesOf<TavroSpriteAtlasType>().NameOf(int(type));
}

void SpriteManager::SetSprite(TavroSpriteAtlasType type, const std::string &name, const OnSetSpriteDelegate &onSetSprite)
{
	if(name.empty())
		return onSetSprite(type, name, Sprite());
	if(type == TavroSpriteAtlasType::Undefined)
		return;
	SpriteLook look = Assets::Get().Catalogue.Sprite(NamesOf<TavroSpriteAtlasType>().NameOf(int(type)), name);
	onSetSprite(type, name, Drawing::Get().Pictures.Make(look, name));
}

void SpriteManager::SetSprite(Ref<Image> image, TavroSpriteAtlasType type, const std::string &name)
{
	if(Image *to = image.Get())
		SetSprite(type, name,
		          {to, [to](TavroSpriteAtlasType, const std::string &, const Sprite &sprite) { to->Sprite = sprite; }});
}

} // namespace Tavro
