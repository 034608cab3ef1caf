#include "InstanceBossPopup.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(InstanceBossPopup, TavroPopup, BossInfo, OnExitButton, OnGuideButton, OnInvestigationButton)

void InstanceBossPopup::OnExitButton()
{
	DungeonManager &fights = DungeonManager::Instance();
	if(fights.SharedStage())
		return fights.StopInstance(UserManager::Instance()->CharacterId, fights.CurInstanceProcessId(),
		                           {this, [this](const Protocol::ResInstanceStop &) { OnInstanceStop(); }});
	TavroLog::LogError(fights.Dungeon() ? "Can't find a shared stage." : "Can't find an instance dungeon.");
	OnInstanceStop();
}

void InstanceBossPopup::OnInstanceStop()
{
	Close();
	if(TavroSceneManager &scenes = TavroSceneManager::Instance(); scenes.CurrentSceneType != SceneType::World)
		scenes.LoadScene(SceneType::World, Scene::Single);
}

} // namespace Tavro
