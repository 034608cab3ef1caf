#include "UidCharacterView.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Client/UI/Widgets/Text/TavroLangHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Characters.h"

#include <messages.h>

namespace Tavro {

DESCRIBE(UidCharacterView, TavroView, Portrait, ClassIcon, ObsoleteNameText, ClassName, LevelText, InitialSkillSlots)
DESCRIBE(UidCharacterCreateView, UidCharacterView, DecoClassMark, DescText)

bool UidCharacterView::BindUnit(uint64_t uid, int32_t grade, int32_t level)
{
	Uid = uid;
	_grade = grade;
	_level = level;
	Invalidate();
	return true;
}

const GameData::CharacterInfoSpec *UidCharacterView::Spec() const
{
	return Uid ? GameDataManager::GetData<GameData::CharacterInfoSpec>(Uid) : nullptr;
}

GameData::ClassType UidCharacterView::ClassType() const
{
	const auto *spec = Spec();
	return spec ? spec->ClassType() : GameData::CT_None;
}

std::string UidCharacterView::UnitPortrait() const
{
	const auto *model = GetCharacterModel(Uid, Grade());
	return model ? model->PortraitName() : "";
}

std::string UidCharacterView::UnitModelName() const
{
	const auto *model = GetCharacterModel(Uid, Grade());
	return model ? model->ModelName() : "";
}

std::string UidCharacterView::LobbyUnitModelName() const
{
	const std::string name = UnitModelName();
	return name.empty() ? "" : "lobby." + name;
}

std::vector<uint64_t> UidCharacterView::InitialSkillUids() const
{
	const auto *spec = Spec();
	if(!spec)
		return {};
	return {spec->InitialSkillUids().begin(), spec->InitialSkillUids().end()};
}

void UidCharacterView::Invalidate()
{
	SetPortrait(UnitPortrait());
	SetClassType(ClassType());
	SetLevel(UnitLevel());
	const std::vector<uint64_t> skills = InitialSkillUids();
	for(size_t i = 0; i < InitialSkillSlots.size(); ++i)
		InitialSkillSlots[i].If([&](UI::SkillSlot &slot) {
			slot.Owner().SetActive(i < skills.size());
			if(i >= skills.size())
				return slot.Clear();
			slot.EnableDefaultTooltip = true;
			slot.SetSkill(skills[i], 0);
		});
}

void UidCharacterView::Clear()
{
	ObsoleteNameText.If([](TavroText &text) { text.SetText(" "); });
	SetClassType(GameData::CT_None);
	SetLevel(0);
}

void UidCharacterView::SetPortrait(const std::string &portraitName)
{
	Portrait.If([&](TavroImage &portrait) { portrait.SetPortrait(portraitName); });
}

void UidCharacterView::SetClassType(GameData::ClassType classType)
{
	ClassIcon.If([&](TavroImage &icon) { icon.SetSprite(TavroSpriteHelper::GetClassInfo(classType, Grade())); });
	ClassName.If([&](TavroText &name) { name.SetText(TavroLangHelper::GetClassName(classType)); });
}

void UidCharacterView::SetLevel(int32_t level)
{
	LevelText.If([&](TavroText &text) {
		text.SetEnabled(level > 0);
		text.SetNumber(level);
	});
}

void UidCharacterCreateView::Invalidate()
{
	UidCharacterView::Invalidate();
	if(Spec())
		SetClassDetailInfo();
}

void UidCharacterCreateView::SetClassDetailInfo()
{
	const GameData::ClassType type = ClassType();
	for(size_t i = 0; i < DecoClassMark.size(); ++i)
		SetActive(DecoClassMark[i], int(i) + 1 == type);
	if(type != GameData::CT_None)
		DescText.If([&](FitToChildText &text) {
			text.SetText(TextDataManager::GetText(
			    TavroString::Format("lang.character.{0}.desc.info", TavroString::GetClassKeyword(type))));
		});
}

} // namespace Tavro
