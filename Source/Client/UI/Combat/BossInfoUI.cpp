#include "BossInfoUI.h"

#include "Client/Game/Combat/UnitReference.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "GameDataManager/Tables/TextDataManager.h"

namespace Tavro {

DESCRIBE(BossInfoUI, Component, Level, LevelText, Name, Portrait, ElementType, SubElementType)

void BossInfoUI::Invalidate(const InstanceBossInfo &boss)
{
	const auto *spec = boss.BossSpec;
	if(!spec)
		return;
	if(const std::string name = spec->Name(); !name.empty())
		Name.If([&](FitToChildText &label) { label.SetText(name); });
	Portrait.If([&](TavroImage &image) {
		const std::string portrait = UnitReference::GetMonsterPortraitName(spec->Uid());
		image.SetPortrait(portrait.empty() ? "troll.ice" : portrait);
	});
	UpdateMonsterAttribute(spec->Uid());
	SetLevelText(boss.BossLevel ? std::to_string(boss.BossLevel) : TextDataManager::GetText("lang.common.unknown"));
}

void BossInfoUI::SetLevelText(const std::string &levelText)
{
	Level.If([&](FitToChildText &label) { label.SetText(levelText); });
	LevelText.If([&](TavroText &label) { label.SetText(levelText); });
}

void BossInfoUI::UpdateMonsterAttribute(uint64_t uid)
{
	int second = 0;
	const int first = UnitReference::GetAttributeType(uid, second);
	// One without a picture hides the image.
	const auto show = [](TavroImage &image, int attribute) {
		image.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(GameData::SkillAttributeType(attribute)));
	};
	ElementType.If([=](TavroImage &image) { show(image, first); });
	SubElementType.If([=](TavroImage &image) { show(image, second); });
}

} // namespace Tavro
