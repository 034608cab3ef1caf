#include "InstanceCombatRecordBar.h"

#include "Client/Game/Combat/SpecialCombatViewManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(InstanceCombatRecordBar, Component, StageName, OnClickExpandButton, OnClickExitButton, OnClickHelpButton)
DESCRIBE(ArenaCombatRecordBar, Component, OnClickExitButton)

void AskToLeaveFight(Key question)
{
	CombatSceneRoot *fight = CombatSceneRoot::Instance.Get();
	if(!fight)
		return;
	const auto *special = dynamic_cast<const SpecialCombatViewManager *>(fight->CombatViewManager().Get());
	if(special && (special->IsFinished() || special->AwaitsResult()))
		return fight->StopDungeon();
	// The answer is about this fight, not about one that has taken its place meanwhile.
	Confirm(Lang("lang.common.exit"), Lang(question), {fight, [fight] { fight->StopDungeon(); }});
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

void InstanceCombatRecordBar::OnClickExitButton()
{
	if(CombatSceneRoot::Instance && CombatSceneRoot::Instance->SceneType() == SceneType::WorldBoss)
		AskToLeaveFight("lang.worldboss.desc.exit.info");
	else
		AskToLeaveFight();
}

void InstanceCombatRecordBar::OnClickHelpButton()
{
	ShowHelp("lang.dunegon.timeline.desc.info");
}

} // namespace Tavro
