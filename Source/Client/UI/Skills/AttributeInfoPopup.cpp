/*
 * Gives the attribute icons of the popup their sprites, once, when the popup is created.
 */
#include "AttributeInfoPopup.h"

#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(AttributeInfoPopup, TavroPopup, FireIcon, IceIcon, EarthIcon, LightningIcon, HolyIcon, ShadowIcon)

void AttributeInfoPopup::OnCreate()
{
	TavroPopup::OnCreate();
	const std::pair<Ref<TavroImage>, SkillAttributeType> icons[] = {{FireIcon, SAT_Fire},   {IceIcon, SAT_Ice},
	                                                                {EarthIcon, SAT_Earth}, {LightningIcon, SAT_Lightning},
	                                                                {HolyIcon, SAT_Holy},   {ShadowIcon, SAT_Shadow}};
	// An icon that the template leaves out is null and is skipped, so a template may show fewer
	// than the six.
	for(const auto &[icon, attribute] : icons)
		if(icon)
			icon->SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(attribute));
}

} // namespace Tavro
