/*
 * Brings a developer's scene to the point where texts and game tables are loaded, then calls
 * OnGameData for the derived scene. InitScene starts CrtInit, which chooses the server and waits
 * for InitGameData. That routine checks both revisions, downloads what is outdated and loads the
 * texts before the tables. Each step runs through Follow, which shows its progress, and the
 * outcome comes back in _initGameData.
 */
#include "ToolSceneRoot.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/UI/Slider.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Update/GameDataUpdate.h"
#include "GameDataManager/Update/TextUpdate.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroLogClient.h"

namespace Tavro {

DESCRIBE(ToolSceneRoot, AssistanceSceneRoot, ServerUrl, DownloadProgress, ProgressText)

void ToolSceneRoot::InitScene()
{
	TavroLog::Initialize(std::make_shared<TavroLogClient>());
	TextDataManager::Instance().InitLanguageCode(SettingManager::Instance().CurrentLanguage());
	TextDataManager::Instance().InitStaticLangMap();
	UIManager::Instance()->RefreshSceneTree(*this);
	StartRoutine(CrtInit());
}

Routine ToolSceneRoot::CrtInit()
{
	// An address set on the scene wins; the content server is used only when that field is empty.
	NetworkSystem::Instance().RefreshServerUrl(ServerUrl.empty() ? AppVersionInfo::Instance().ContentServer : ServerUrl);
	NetworkManager::Instance().RefreshServerUrl();
	co_await InitGameData();
	co_await NextFrame();
	// The routine returns no value, so this flag is the only sign of success. On failure
	// OnGameData is not called and the progress bar stays visible.
	if(!_initGameData)
		co_return UIManager::Instance()->ShowDialogPopup("Error", "Fail to load game data files");
	SetActive(DownloadProgress, false);
	OnGameData();
}

Routine ToolSceneRoot::InitGameData()
{
	TextDataManager &texts = TextDataManager::Instance();
	GameDataManager &data = GameDataManager::Instance();
	TextUpdate &textUpdate = TextUpdate::Instance();
	GameDataUpdate &dataUpdate = GameDataUpdate::Instance();

	texts.InitLoad();
	co_await Follow(textUpdate.CheckLangRevisionProc(), "Check Text Revision", &texts);
	data.InitLoad();
	co_await Follow(dataUpdate.CheckRevisionProc(), "Check Data Revision", &data);
	if(textUpdate.HasDownloads())
		co_await Follow(textUpdate.DownloadLangDataProc(), "Retrieve Text Data", &texts);
	if(dataUpdate.HasDownloads())
		co_await Follow(dataUpdate.DownloadGamedataProc(), "Retrieve Data Files", &data);

	co_await Follow(textUpdate.LoadLocalTextDataFilesForRevision(), "Loading Text Files", &texts);
	// The tables are not loaded without texts. The flag stays false, so CrtInit reports a failure
	// as well.
	if(!texts.LangDataReady) {
		TavroLog::LogError("Fail to load lang data");
		co_return UIManager::Instance()->ShowDialogPopup("Error", "Fail to load lang data files");
	}
	co_await Follow(dataUpdate.LoadCurrentGameDataFiles(), "Loading Text Files", &data);
	_initGameData = data.GameDataReady;
	if(!_initGameData)
		TavroLog::LogError("Fail to load game data");
}

Routine ToolSceneRoot::Follow(Routine step, const char *caption, const LoadState *state)
{
	// The step runs as a routine of its own while this one polls it, refreshing the display on
	// each fixed step until it ends. The state must outlive the step; the callers pass singletons.
	const RoutineHandle running = StartRoutine(std::move(step));
	while(running) {
		SetProgress(caption, state->LoadProgress, state->ProgressMax);
		co_await NextFixedStep();
	}
}

void ToolSceneRoot::SetProgress(const std::string &caption, int value, int max)
{
	if(!DownloadProgress || !ProgressText)
		return;
	// A maximum of 0 means that no amount is known yet, and testing for it avoids a division by
	// zero. With 3 of 12 the bar stands at 0.25 and the text ends in [3/12].
	DownloadProgress->SetValue(max ? float(value) / float(max) : 0);
	ProgressText->SetText(max ? TavroString::Trim(TavroString::Format("{0} [{1}/{2}]", caption, value, max)) : "");
}

} // namespace Tavro
