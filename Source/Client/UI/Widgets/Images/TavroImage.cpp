/*
 * Shows pictures by name. The other setters choose an atlas and end in SetSprite, which shows or
 * hides the image at once, applies the kept tint, numbers the request and asks SpriteManager. The
 * answer reaches OnSetSprite, perhaps frames later, and only if no newer request was made
 * meanwhile.
 */
#include "TavroImage.h"

#include "Client/Game/Combat/UnitReference.h"
#include "Client/UI/Widgets/Images/SpriteManager.h"
#include "Utils/TavroLog.h"

#include <messages.h>

namespace Tavro {

DESCRIBE(TavroImage, Image, AtlasType)

void TavroImage::SetSprite(TavroSpriteAtlasType type, const std::string &name)
{
	// SpriteManager would never answer this, so the picture stays, and so does a request that is
	// still running.
	if(type == TavroSpriteAtlasType::Undefined && !name.empty())
		return;
	// Set now, not in the load's callback, which may run after the screen has hidden or tinted the image.
	SetEnabled(!name.empty());
	// Transparent black means no tint is kept; Color then stays as it is.
	if(!name.empty() && _reservedColor != Tavro::Color{0, 0, 0, 0})
		Color = _reservedColor;
	// If A is request 1 and B request 2, a late answer for A still carries 1, differs from the
	// counter and is dropped.
	const auto onAnswer = [this, request = ++_request](TavroSpriteAtlasType type, const std::string &name,
	                                                   const Tavro::Sprite &sprite) {
		if(request == _request)
			OnSetSprite(type, name, sprite);
	};
	SpriteManager::Instance().SetSprite(type, name, {this, onAnswer});
}

void TavroImage::SetSprite(TavroSpriteAtlasType type, const std::string &name, Tavro::Color color)
{
	// Must be stored first, since the call below reads it.
	_reservedColor = color;
	SetSprite(type, name);
}

void TavroImage::OnSetSprite(TavroSpriteAtlasType type, const std::string &name, const Tavro::Sprite &sprite)
{
	AtlasType = type;
	if(sprite)
		Sprite = sprite;
	else if(!name.empty()) {
		// SetSprite enabled the image in the hope of a picture; none came, so it is hidden again.
		// An empty name never gets here, as it was hidden on purpose.
		SetEnabled(false);
		TavroLog::LogError("Can't find a sprite : {0} / {1}", type, name);
	}
}

bool TavroImage::SetPortraitWithUnitId(const ObjectId &unitId)
{
	if(!UnitReference::GetUnit(unitId))
		return false;
	SetPortrait(UnitReference::GetUnitPortrait(unitId));
	return true;
}

void TavroImage::SetIcon(const std::string &name)
{
	if(name.empty())
		return SetSprite(TavroSpriteAtlasType::Undefined, name);
	static constexpr std::pair<std::string_view, TavroSpriteAtlasType> PREFIXES[] = {{"skill_", TavroSpriteAtlasType::IconSkill},
	                                                                                 {"equip_", TavroSpriteAtlasType::IconEquip},
	                                                                                 {"item_", TavroSpriteAtlasType::IconItem},
	                                                                                 {"items_", TavroSpriteAtlasType::IconItem}};
	// "item_" doesn't match "items_...", so both are listed. A name without a known beginning,
	// such as "gold_icon", goes to IconEtc.
	for(auto [prefix, type] : PREFIXES)
		if(name.starts_with(prefix))
			return SetSprite(type, name);
	SetSprite(TavroSpriteAtlasType::IconEtc, name);
}

void TavroImage::SetCurrency(GameData::CurrencyType currency)
{
	static constexpr const char *ICONS[] = {"", "gold_icon", "icon_rewardBlueGem", "icon_rewardRedGem"};
	// Number 0 has an empty name and hides the image. A number outside the table changes nothing;
	// a negative one turns huge as size_t and is caught as well.
	if(size_t(currency) < std::size(ICONS))
		SetIcon(ICONS[size_t(currency)]);
}

} // namespace Tavro
