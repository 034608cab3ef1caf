#include "LauncherSceneRoot.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(LauncherSceneRoot, PrimarySceneRoot, SurimakCI, OnTouchCI)

void LauncherSceneRoot::InitScene()
{
	SettingManager &settings = SettingManager::Instance();
	TextDataManager &texts = TextDataManager::Instance();
	texts.InitLanguageCode(settings.CurrentLanguage());
	texts.InitStaticLangMap();

	TavroSceneManager &scenes = TavroSceneManager::Instance();
	scenes.SetStartFromLauncher(*this);
	scenes.LoadScene(Tavro::SceneType::Loading, Scene::Additive);
	scenes.LoadScene(Tavro::SceneType::Connect, Scene::Additive);
	UIManager::Instance()->RefreshSceneTree(*this);
	SoundManager::Instance().SetTitle();
	settings.DeviceData().Apply();

	SetActive(SurimakCI, true);
	StartRoutine(StartIntro());
}

Routine LauncherSceneRoot::StartIntro()
{
	co_await NextFrame();
	_ciTimer = StartRoutine(Intro());
}

Routine LauncherSceneRoot::Intro()
{
	co_await Seconds(IntroTime);
	GoLogin();
}

void LauncherSceneRoot::OnTouchCI()
{
	_ciTimer.Stop();
	GoLogin();
}

void LauncherSceneRoot::GoLogin()
{
	TavroSceneManager::Instance().LoadScene(Tavro::SceneType::Login, Scene::Single);
}

} // namespace Tavro
