#include "TavroImage.h"

#include "Client/UI/Widgets/Images/SpriteManager.h"
#include "Utils/TavroLog.h"

#include <messages.h>

namespace Tavro {

DESCRIBE(TavroImage, Image, AtlasType)

void TavroImage::SetSprite(TavroSpriteAtlasType type, const std::string &name)
{
	SpriteManager::Instance().SetSprite(type, name,
	                                    {this, [this](TavroSpriteAtlasType type, const std::string &name,
	                                                  const Tavro::Sprite &sprite) { OnSetSprite(type, name, sprite); }});
}

void TavroImage::SetSprite(TavroSpriteAtlasType type, const std::string &name, Tavro::Color color)
{
	_reservedColor = color;
	SetSprite(type, name);
}

void TavroImage::OnSetSprite(TavroSpriteAtlasType type, const std::string &name, const Tavro::Sprite &sprite)
{
	AtlasType = type;
	SetEnabled(bool(sprite));
	if(sprite) {
		Sprite = sprite;
		if(_reservedColor != Tavro::Color{0, 0, 0, 0})
			Color = _reservedColor;
	}
	else if(!name.empty())
		TavroLog::LogError("Can't find a sprite : {0} / {1}", type, name);
}

void TavroImage::SetIcon(const std::string &name)
{
	if(name.empty())
		return SetSprite(TavroSpriteAtlasType::Undefined, name);
	static constexpr std::pair<std::string_view, TavroSpriteAtlasType> PREFIXES[] = {{"skill_", TavroSpriteAtlasType::IconSkill},
	                                                                                 {"equip_", TavroSpriteAtlasType::IconEquip},
	                                                                                 {"item_", TavroSpriteAtlasType::IconItem},
	                                                                                 {"items_", TavroSpriteAtlasType::IconItem}};
	for(auto [prefix, type] : PREFIXES)
		if(name.starts_with(prefix))
			return SetSprite(type, name);
	SetSprite(TavroSpriteAtlasType::IconEtc, name);
}

void TavroImage::SetCurrency(GameData::CurrencyType currency)
{
	static constexpr const char *ICONS[] = {"", "gold_icon", "icon_rewardBlueGem", "icon_rewardRedGem"};
	if(size_t(currency) < std::size(ICONS))
		SetIcon(ICONS[size_t(currency)]);
}

} // namespace Tavro
