#include "UnitBaseView.h"

#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"

namespace Tavro {

DESCRIBE(UnitBaseView, UnitReferenceBehaviour, Portrait, UnitTypeIcon, NameText, LevelText)

void UnitBaseView::Clear()
{
	SetName("");
	UnitTypeIcon.If([](TavroImage &icon) { icon.Hide(); });
}

bool UnitBaseView::BindUnit(const ObjectId &unitId)
{
	Clear();
	if(!UnitReferenceBehaviour::BindUnit(unitId))
		return false;
	Invalidate();
	return true;
}

void UnitBaseView::Invalidate()
{
	SetPortrait(UnitPortrait());
	SetName(UnitName());
	SetLevel(UnitLevel());
	SetUnitTypeIcon();
}

void UnitBaseView::SetPortrait(const std::string &portraitName)
{
	Portrait.If([&](TavroImage &image) { image.SetPortrait(portraitName); });
}

void UnitBaseView::SetLevel(uint32_t level)
{
	if(level)
		LevelText.If([=](Label &label) { label.SetText(std::to_string(level)); });
}

void UnitBaseView::SetName(const std::string &name)
{
	NameText.If([&](Label &label) { label.SetText(name); });
}

void UnitBaseView::SetUnitTypeIcon()
{
	const SharedUnit *unit = Unit();
	if(!UnitTypeIcon || !unit)
		return;
	SpriteAtlasInfo picture;
	const auto *hero = dynamic_cast<const SharedCharacter *>(unit);
	const auto *rival = dynamic_cast<const SharedCharacterArena *>(unit);
	if(hero || rival) {
		if(const GameData::ClassType type = UnitReference::GetClassType(unit->uid))
			picture = TavroSpriteHelper::GetClassInfo(type, hero ? hero->Grade : rival->Grade);
	}
	else if(dynamic_cast<const SharedMonster *>(unit)) {
		int second = 0;
		if(const int element = UnitReference::GetAttributeType(unit->uid, second))
			picture = TavroSpriteHelper::GetSkillAttributeSpriteInfo(GameData::SkillAttributeType(element));
	}
	else
		return;
	UnitTypeIcon->SetSprite(picture);
}

} // namespace Tavro
