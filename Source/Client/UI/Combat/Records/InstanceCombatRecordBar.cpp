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
	CombatSceneRoot *fight = CombatSceneRoot::Instance.Get();
	if(!fight)
		return;
	auto *special = dynamic_cast<SpecialCombatViewManager *>(fight->CombatViewManager().Get());
	if(special && (special->IsFinished() || special->AwaitsResult()))
		return fight->StopDungeon();
	// What was done to the world boss counts.
	const Key question = fight->SceneType() == SceneType::WorldBoss ? Key("lang.worldboss.desc.exit.info")
	                                                                : Key("lang.instance.desc.dungeon.exit");
	const auto onAnswer = [fight](MessagePopupResult answer) {
		if(answer == MessagePopupResult::Yes)
			fight->StopDungeon();
	};
	// The answer is about this fight, not about one that has taken its place meanwhile.
	const auto box = UIManager::Instance()->ShowMessageBoxWithLangKey("lang.common.exit", question, {fight, onAnswer});
	if(special)
		special->LeaveQuestion = box;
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
