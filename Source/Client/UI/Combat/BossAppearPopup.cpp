/*
 * Hides the popup's body on Init and shows it once an Invalidate overload brings a boss, from
 * either instance data or an adventure stage, which InfoUi then displays.
 */
#include "BossAppearPopup.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(BossAppearPopup, TavroPopup, InfoUi, PopupBody)

void BossAppearPopup::Init()
{
	SetActive(PopupBody, false);
}

void BossAppearPopup::Invalidate(const InstanceBossInfo &boss)
{
	SetActive(PopupBody, true);
	InfoUi.If([&](BossInfoUI &info) { info.Invalidate(boss); });
}

void BossAppearPopup::Invalidate(const GameData::AdventureStageInfoSpec *stageSpec)
{
	SetActive(PopupBody, true);
	InfoUi.If([&](BossInfoUI &info) { info.Invalidate(stageSpec); });
}

} // namespace Tavro
