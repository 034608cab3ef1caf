#include "InstanceCombatRecordBar.h"

#include "Client/Game/Combat/SpecialCombatViewManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(InstanceCombatRecordBar, Component, StageName, OnClickExpandButton, OnClickExitButton, OnClickHelpButton)
DESCRIBE(ArenaCombatRecordBar, Component, OnClickExitButton)

void AskToLeaveFight()
{
	if(auto *fight = dynamic_cast<SpecialCombatViewManager *>(CombatViewManager::Instance.Get()))
		fight->AskToLeave();
}

void InstanceCombatRecordBar::Invalidate()
{
	SetText(StageName, UserManager::Instance()->GetTryingInstanceStageName());
}

void InstanceCombatRecordBar::OnClickExpandButton()
{
	if(const auto view = CombatSceneRoot::Instance ? CombatSceneRoot::Instance->CombatViewManager() : nullptr)
		view->OpenCombatRecordPopup();
}

void InstanceCombatRecordBar::OnClickHelpButton()
{
	ShowHelp("lang.dunegon.timeline.desc.info");
}

} // namespace Tavro
