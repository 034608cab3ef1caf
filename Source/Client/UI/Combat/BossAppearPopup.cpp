#include "BossAppearPopup.h"

namespace Tavro {

DESCRIBE(BossAppearPopup, TavroPopup, InfoUi, PopupBody)

void BossAppearPopup::Init()
{
	PopupBody.If([](Object &body) { body.SetActive(false); });
}

void BossAppearPopup::Invalidate(const InstanceBossInfo &boss)
{
	PopupBody.If([](Object &body) { body.SetActive(true); });
	InfoUi.If([&](BossInfoUI &info) { info.Invalidate(boss); });
}

void BossAppearPopup::Invalidate(const GameData::AdventureStageInfoSpec *stageSpec)
{
	PopupBody.If([](Object &body) { body.SetActive(true); });
	InfoUi.If([&](BossInfoUI &info) { info.Invalidate(stageSpec); });
}

} // namespace Tavro
