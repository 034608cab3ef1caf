// Waits for the bars.
#include "CombatViewManager.h"
#include "Client/Game/Combat/CombatModelView.h"
namespace Tavro {
void CombatViewManager::ShowEnrageAlertView(bool) {}
void CombatViewManager::PlaySctGoldAndExp(int, int, int) {}
void CombatViewManager::ShowHpCanvas(bool) {}
void CombatViewManager::UpdateCombatStatus() {}
void CombatViewManager::ShowExitButton() {}
void CombatModelView::CheckUnitAlive() {}
}
