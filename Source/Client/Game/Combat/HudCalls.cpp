// Waits for the bars.
#include "CombatViewManager.h"
#include "Client/Game/Combat/CombatModelView.h"
namespace Tavro {
void CombatViewManager::ShowEnrageAlertView(bool) {}
void CombatViewManager::PlaySctGoldAndExp(int, int, int) {}
void CombatViewManager::SetAllowedCameraAngles(const std::vector<Vec2> &, const std::vector<Vec2> &) {}
void CombatViewManager::ShowHpCanvas(bool) {}
void CombatViewManager::UpdateCombatStatus() {}
void CombatViewManager::ShowExitButton() {}
void CombatModelView::CheckUnitAlive() {}
void UnitModelView::ShowBossAppear() {}
void UnitModelView::HideBossAppear() {}
}
