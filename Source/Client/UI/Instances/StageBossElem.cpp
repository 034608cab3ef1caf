#include "StageBossElem.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Rules/Stages.h"

namespace Tavro {

DESCRIBE(StageBossElem, Component, Portrait, BossName, MainElement, SubElement)

void StageBossElem::ShowBoss(uint64_t uid, uint32_t level)
{
	const auto *boss = GameDataManager::GetData<GameData::MonsterInfoSpec>(uid);
	const MonsterAttributes elements = boss ? GetMonsterAttributes(*boss) : MonsterAttributes();
	Fill(Portrait, uid, level);
	SetText(BossName, boss ? boss->Name() : "");
	MainElement.If([&](TavroImage &icon) { icon.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(elements.Main)); });
	SubElement.If([&](TavroImage &icon) { icon.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(elements.Sub)); });
}

} // namespace Tavro
