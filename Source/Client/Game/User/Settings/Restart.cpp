#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/ConnectSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Buttons/ToggleReminder.h"
#include "Engine/Time/Tween.h"

// The two ways back out of the game.

namespace Tavro {

/// Drops everything that belongs to the signed-in player. Singletons are recreated on next use.
void SettingManager::CleanUp()
{
	DungeonManager::Instance().ExitAdventure();
	// No connection attempt is running any more.
	ConnectSceneRoot::Instance.If([](ConnectSceneRoot &overlay) { overlay.Hide(); });
	RedDotManager::Reload();
	ResourceManager::Reload();
	ShortCutManager::Reload();
	ToggleReminder::Reload();
	UIManager::Reload();
	UserManager::Reload();
	GuideManager::Instance().Reset();
	SoundManager::Instance().Reset();
	CombatSettingManager::Instance().Reset();
	AssetMaintenanceManager::Instance().Reset();
	AddressableManager::Instance().Dispose();
}

static void GoTo(SceneType scene, bool showProgressViewer)
{
	// The old scenes stay for a frame or two. Their routines would go on with the managers that are gone. The first scene holds
	// what is persistent.
	for(const auto &old : Scene::Loaded())
		if(old->Place() > 0)
			for(const Ref<Component> &part : old->Top().AllBelow<Component>(true))
				part->StopRoutines();
	UserManager::Instance()->IsCharacterSelected = false;
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	scenes.DestroySceneRootForce(SceneType::Gnb);
	scenes.ResetPrimarySceneRoot();
	scenes.LoadScene(scene, Scene::Single, showProgressViewer);
}

void SettingManager::RestartGame()
{
	DungeonManager::Instance().DisableAutoReconnect = true;
	CleanUp();
	Tween::CancelAll();
	GoTo(SceneType::Launcher, true);
}

void SettingManager::ChangeCharacter()
{
	// The account goes on; the server sends it only at the sign-in.
	const auto former = Keep(&*UserManager::Instance());
	DungeonManager::Instance().DisableAutoReconnect = true;
	CleanUp();
	UserManager::Instance()->TakeAccount(*former);
	RedDotManager::Instance()->BlockCheck = true;
	GoTo(SceneType::CharacterSelect, false);
}

} // namespace Tavro
