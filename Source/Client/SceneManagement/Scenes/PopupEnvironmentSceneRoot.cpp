#include "PopupEnvironmentSceneRoot.h"

#include "Client/SceneManagement/TavroSceneManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(PopupEnvironmentSceneRoot, AssistanceSceneRoot)

void PopupEnvironmentSceneRoot::EnterScene()
{
	if(_enterCount++)
		return;
	const Tavro::SceneType active = TavroSceneManager::GetSceneType(Scene::Active().BuildIndex());
	_storedSceneType = active == SceneType() ? Tavro::SceneType::None : active;
	TavroSceneManager::Instance().SetActiveScene(SceneType());
	ApplySceneGraphicSetting();
}

void PopupEnvironmentSceneRoot::ExitScene()
{
	if(!_enterCount)
		return TavroLog::LogError("EnterCount is already 0!");
	if(--_enterCount)
		return;
	TavroSceneManager::Instance().GetSceneRoot(std::exchange(_storedSceneType, Tavro::SceneType::None)).If([](SceneRoot &root) {
		root.ActiveScene(true);
	});
}

} // namespace Tavro
