#include "SceneRoot.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/TavroRoot.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Graphics/SceneGraphicSettings.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(SceneRoot, Component, SceneGraphicSettings)
DESCRIBE(PrimarySceneRoot, SceneRoot)
DESCRIBE(AdditiveSceneRoot, SceneRoot)
DESCRIBE(AssistanceSceneRoot, SceneRoot)

void SceneRoot::Init()
{
	if(_init)
		return;
	_init = true;
	InitScene();
}

void SceneRoot::ApplySceneGraphicSetting()
{
	SceneGraphicSettings.If([](Tavro::SceneGraphicSettings &settings) { settings.Apply(); });
}

void PrimarySceneRoot::OnCreate()
{
	TavroRoot::Load();
	if(!Scene::IsRoot(Owner()))
		WritePlatformLog(LogChannel::Error,
		                 TavroString::Format("A SceneRoot should be attached to a rootGameObject. : {0} / {1}",
		                                     NamesOf<Tavro::SceneType>().NameOf(int(SceneType())), Owner().Name));
}

void PrimarySceneRoot::EnterScene()
{
	Owner().SetActive(true);
	ApplySceneGraphicSetting();
}

void PrimarySceneRoot::ExitScene()
{
	Owner().SetActive(false);
}

void AdditiveSceneRoot::EnterScene()
{
	Owner().SetActive(true);
	ApplySceneGraphicSetting();
	// Once the former scene is left: a question that lies there is not seen.
	UserManager::Instance().If([](UserManager &user) { user.InvokeAfter(&UserManager::CheckCombatServerConnection, 0); });
}

void AdditiveSceneRoot::ExitScene()
{
	Owner().SetActive(false);
}

void AdditiveSceneRoot::ConnectToCombatServer()
{
	if(!DungeonManager::Instance().DisableAutoReconnect)
		UserManager::Instance()->TryAutoReconnect(ConnectState::AutoReconnectExceptCombatScene);
}

void AdditiveSceneRoot::OnDestroy()
{
	TavroSceneManager::Instance().UnloadAdditiveScene(SceneType());
}

} // namespace Tavro
