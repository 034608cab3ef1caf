#include "LoginSceneRoot.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/Skills/SkillDescType.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/Managers/VersionManager.h"
#include "Client/UI/Login/LoginOptionPopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Device/Device.h"
#include "Engine/Time/Tween.h"
#include "GameDataManager/Tables/GameDataLang.h"
#include "GameDataManager/Update/GameDataUpdate.h"
#include "GameDataManager/Update/TextUpdate.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/DownloadManager.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroLogClient.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(LoginSceneRoot, PrimarySceneRoot, OpenScene, EyeEffect, UIRoot, TouchToStartSection, ServerSelector, OptionButton,
         TouchText, ProgressText, OptionCaption, VersionText, DownloadProgress, UseLocalGameData, ServerList, LoginPanel,
         BIAnimation, OnSelectServer, OnServerChanged, OnToggleChanged, OnOption, OnTouchTheScreen, SetInitProgress)

/// A built-in text, for use before any text is downloaded.
static std::string Say(Key key)
{
	return TextDataManager::GetStaticText(key);
}

template <class T> static Ref<Object> ObjectOf(const Ref<T> &component)
{
	return component ? Ref<Object>(component->Owner()) : nullptr;
}

void LoginSceneRoot::OnStart()
{
	_process = LoginProcess::Open;
	SetActive(EyeEffect, false);
	Init();
}

void LoginSceneRoot::InitScene()
{
	TavroLog::Initialize(std::make_shared<TavroLogClient>());
	TavroLog::SkipLogLine = true;
	TavroCombatLog::Initialize({CombatLogCategory::Dungeon, CombatLogCategory::Unit});
	SetActive(UseLocalGameData, false);
	SettingManager::Instance().DeviceData().Apply();
	// The opening may need a dialog at once, before the scene manager builds the tree for popups.
	UIManager::Instance()->RefreshSceneTree(*this);
	ChangeProgress(LoginProcess::Open);
}

void LoginSceneRoot::ChangeProgress(LoginProcess process)
{
	if(process == _process && process != LoginProcess::Open)
		return;
	_process = process;
	switch(process) {
	case LoginProcess::Open:
		ShowOpening();
		break;
	case LoginProcess::SelectServer:
		ShowOnly({});
		RefreshServerList();
		break;
	case LoginProcess::DownloadGameData:
		ShowOnly({ObjectOf(DownloadProgress)});
		SetProgress("", 10, 100);
		_gamedataProc.Stop();
		_gamedataProc = StartRoutine(UpdateData());
		break;
	case LoginProcess::DownloadGameDataRetry:
		StartRoutine(Retry());
		break;
	case LoginProcess::DownloadFinished:
		ShowOnly({OptionButton, TouchToStartSection});
		OptionCaption.If([](TavroText &text) { text.SetLangKey("lang.title.option"); });
		TouchText.If([](TavroText &text) {
			text.SetLangKey("lang.title.touch_to_start");
			text.Show();
			Tween::Value(text, 1, .3f, 1, [&text](float alpha) { text.Color.a = uint8_t(alpha * 255); }).SetLoops(-1, true);
		});
		break;
	case LoginProcess::Login:
		ShowOnly({ObjectOf(LoginPanel)});
		break;
	case LoginProcess::None:
	case LoginProcess::Exit:
		break;
	}
}

void LoginSceneRoot::ShowOnly(std::initializer_list<Ref<Object>> parts)
{
	for(const Ref<Object> &part :
	    {ServerSelector, TouchToStartSection, OptionButton, ObjectOf(DownloadProgress), ObjectOf(LoginPanel)})
		SetActive(part, std::ranges::find(parts, part) != parts.end());
	SetActive(ProgressText, DownloadProgress && DownloadProgress->Owner().IsActiveSelf());
}

void LoginSceneRoot::SetProgress(const std::string &caption, int value, int max)
{
	DownloadProgress.If([=](Slider &bar) { bar.SetValue(max ? float(value) / float(max) : 0); });
	ProgressText.If([&](TavroText &text) {
		if(!max)
			text.SetText("");
		else if(caption.empty())
			text.SetText(TavroString::Format("[{0}/{1}]", value, max));
		else
			text.SetText(TavroString::Format("{0} [{1}/{2}]", caption, value, max));
	});
}

void LoginSceneRoot::SetProgress(const char *captionKey, const LoadState &state)
{
	SetProgress(Say(captionKey), state.LoadProgress, state.ProgressMax);
}

void LoginSceneRoot::SetInitProgress()
{
	SetActive(DownloadProgress, false);
	ProgressText.If([](TavroText &text) {
		text.Show();
		text.SetText(Say("lang.common.data.init"));
	});
}

void LoginSceneRoot::AskOrQuit(const std::string &title, const std::string &message, Callback<> yes)
{
	UIManager::Instance()->ShowMessageBox(title, message,
	                                      {this,
	                                       [yes](MessagePopupResult result) {
		                                       if(result == MessagePopupResult::Yes)
			                                       yes();
		                                       else
			                                       Device::Get().Quit();
	                                       }},
	                                      true);
}

Routine LoginSceneRoot::AskToGoOn(std::string title, std::string message)
{
	_isAsking = true;
	AskOrQuit(title, message, {this, [this] { _isAsking = false; }});
	while(_isAsking)
		co_await NextFixedStep();
}

// The opening

void LoginSceneRoot::ShowOpening()
{
	SetActive(OpenScene, true);
	SetActive(UIRoot, true);
	ShowOnly({ObjectOf(DownloadProgress)});
	SoundManager::Instance().PlayBgm("Snd_BGM_Title");
	VersionText.If([](TavroText &text) { text.SetText(AppVersionInfo::GetMarketVersion()); });
	SetActive(EyeEffect, false);
	ShowLogo();
	CancelInvoke(&LoginSceneRoot::ShowEyeEffect);
	InvokeAfter(&LoginSceneRoot::ShowEyeEffect, 4);
	SetProgress("", 0, 100);
	_opening.Stop();
	_opening = StartRoutine(Open());
}

void LoginSceneRoot::ShowEyeEffect()
{
	SetActive(EyeEffect, true);
}

namespace {
/// The clip that shows the logo in a language, and where its eye lies, in hundreds of units.
struct TitleLogo {
	std::string_view Language;
	const char *Clip;
	Vec2 Eye;
};
} // namespace

/// The first one serves every other language; the template is laid out for it.
static const TitleLogo TitleLogos[] = {{"en", "bi_en", {-.5f, -5.333f}},
                                       {"ko", "bi_kr", {-.927f, -5.14f}},
                                       {"zh", "bi_cn2", {2.368f, -5.254f}},
                                       {"tw", "bi_cn1", {2.566f, -5.254f}}};

static const TitleLogo &CurrentLogo()
{
	const auto *found = std::ranges::find(TitleLogos, SettingManager::Instance().CurrentLanguage(), &TitleLogo::Language);
	return found == std::end(TitleLogos) ? TitleLogos[0] : *found;
}

void LoginSceneRoot::ShowLogo()
{
	EyeEffect.If([](Object &effect) { effect.Offset = (CurrentLogo().Eye - TitleLogos[0].Eye) * 100; });
	BIAnimation.If([](ClipPlayer &logo) {
		logo.Clip = CurrentLogo().Clip;
		logo.Speed = 1;
		logo.Play();
	});
}

void LoginSceneRoot::ShowVersion()
{
	VersionText.If([](TavroText &text) {
		const std::string servers = Device::Get().IsPhone() ? "" : VersionManager::Instance().ConnectModeSimple();
		text.SetText(AppVersionInfo::GetMarketVersion() + (servers.empty() ? "" : " " + servers));
	});
}

Routine LoginSceneRoot::Open()
{
	while(!Device::Get().IsNetworkReachable) {
		_isAsking = true;
		UIManager::Instance()->ShowDialogPopup(Say("lang.network.fail"), Say("lang.desc.network.reconnect.fail"),
		                                       {this, [this](MessagePopupResult) { _isAsking = false; }}, true);
		while(_isAsking)
			co_await NextFixedStep();
	}

	while(!DownloadManager::CanDownload())
		co_await AskToGoOn(Say("lang.common.error"), Say("lang.common.desc.folder.fail.write"));

	SetProgress("", 0, 100);
	UIManager::Instance()->ShowWaitIndicator(true);
	co_await QornSDKManager::InitializeAsync(SettingManager::Instance().CurrentLanguage());
	UIManager::Instance()->ShowWaitIndicator(false);

	SetProgress("", 10, 100);
	VersionManager &versions = VersionManager::Instance();
	versions.IsDone = false;
	const RoutineHandle check = StartRoutine(versions.LoadVersionProc());
	while(!versions.IsDone) {
		SetProgress("Check Version", versions.Process, 100);
		co_await NextFixedStep();
	}

	if(versions.ConnectMode == "update") {
		const auto update = [](MessagePopupResult result) {
			if(result == MessagePopupResult::Yes)
				Device::Get().OpenLink(VersionManager::Instance().UpdateUrl);
			Device::Get().Quit();
		};
		UIManager::Instance()->ShowMessageBox(Say("lang.common.info.name"), Say("lang.common.update.notyet"), update, true);
		co_return;
	}

	ShowVersion();
	constexpr const char *Speakers[] = {"Warrior", "Rogue", "Mage", "Druid", "Runa", "Orla"};
	const std::string speaker = std::string("Voice_Title_") + Speakers[TavroRandom::Range(0, 10000) % std::size(Speakers)];
	SoundManager::Instance().PlayVoice(speaker, 1, 0, true);
	ChangeProgress(LoginProcess::SelectServer);
}

Routine LoginSceneRoot::Retry()
{
	co_await NextFrame();
	ChangeProgress(LoginProcess::DownloadGameData);
}

// The choice of the server

void LoginSceneRoot::RefreshServerList()
{
	_serverSetting = ServerSetting::Load();
	_servers = VersionManager::Instance().ServerList;
	_serverIndex = 0;
	if(_servers.size() == 1)
		return OnSelectServer();

	SetActive(ServerSelector, true);
	if(_servers.empty() && _serverSetting)
		_servers = _serverSetting->ServerList;
	std::vector<std::string> names;
	for(const ServerName &server : _servers)
		names.push_back(TavroString::Format("{0} ({1})", server.Name, server.Url));
	// The stored choice may come from a longer list.
	if(const int stored = SettingManager::Instance().DeviceData().ServerIndex; stored >= 0 && size_t(stored) < _servers.size())
		_serverIndex = stored;
	if(names.empty())
		names = {"NO SERVER INFO"};
	UseLocalGameData.If([this](Toggle &toggle) {
		const bool isPhone = Device::Get().IsPhone();
		if(_serverSetting && isPhone)
			_serverSetting->UseLocalGameData = false;
		toggle.SetIsOnWithoutNotify(_serverSetting && _serverSetting->UseLocalGameData);
		toggle.Interactable = !isPhone;
	});
	ServerList.If([&](DropDown &list) {
		list.SetTexts(names);
		list.SetValueWithoutNotify(_serverIndex);
	});
}

void LoginSceneRoot::OnServerChanged(int index)
{
	if(index == _serverIndex)
		return;
	_serverIndex = index;
	DeviceSetting &settings = SettingManager::Instance().DeviceData();
	settings.ServerIndex = index;
	settings.Flush();
	if(!Device::Get().IsPhone())
		ShowVersion();
}

void LoginSceneRoot::OnToggleChanged(bool set)
{
	if(_serverSetting)
		_serverSetting->UseLocalGameData = set;
}

void LoginSceneRoot::OnSelectServer()
{
	const ServerName server =
	    _serverIndex >= 0 && size_t(_serverIndex) < _servers.size() ? _servers[size_t(_serverIndex)] : ServerName();
	NetworkSystem::Instance().RefreshServerUrl(server.Url);
	NetworkManager::Instance().RefreshServerUrl();
	if(server.ServerId.empty())
		return AskOrQuit(Say("lang.common.error"), Say("lang.network.reconnect"),
		                 {this, [this] { ChangeProgress(LoginProcess::Open); }});
	QornSDKManager::SetServerId(server.ServerId);
	CheckMaintenance();
}

void LoginSceneRoot::CheckMaintenance()
{
	QornSDKManager::CheckMaintenance({this, [this](bool maintenance) { OnCheckMaintenance(maintenance); }},
	                                 {this, [this] { OnCheckMaintenanceError(); }});
}

void LoginSceneRoot::OnCheckMaintenance(bool maintenance)
{
	// During maintenance the screen stays as it is; the platform shows its own notice.
	if(!maintenance)
		ChangeProgress(LoginProcess::DownloadGameData);
}

void LoginSceneRoot::OnCheckMaintenanceError()
{
	const auto answer = [this](MessagePopupResult result) {
		if(result == MessagePopupResult::Yes)
			CheckMaintenance();
		else
			Device::Get().Quit();
	};
	UIManager::Instance()->ShowRetryPopup(Say("lang.common.error"), Say("lang.desc.network.reconnect.fail"), {this, answer},
	                                      true);
}

// Texts and tables

/// Resolves the kinds of a description's placeholders in advance.
static void FindKinds(GameDataLang &text)
{
	if(!text.Result1.empty())
		for(auto &place : text.ParamInfos)
			place.ParamTypeInt =
			    int(NamesOf<SkillDescType>().Parse(TavroString::ToLeadingCapital(place.ParamType), true).value_or(0));
}

Routine LoginSceneRoot::UpdateData()
{
	GameDataManager &data = GameDataManager::Instance();
	TextDataManager &texts = TextDataManager::Instance();
	GameDataUpdate &dataUpdate = GameDataUpdate::Instance();
	TextUpdate &textUpdate = TextUpdate::Instance();
	data.SetPostProcess([](GameDataLang &text) { FindKinds(text); });

	texts.InitLanguageCode(SettingManager::Instance().CurrentLanguage());
	texts.InitLoad();
	RoutineHandle step = StartRoutine(textUpdate.CheckLangRevisionProc());
	for(; step; co_await NextFixedStep())
		SetProgress("lang.common.desc.textdata.check", texts);
	data.InitLoad();
	step = StartRoutine(dataUpdate.CheckRevisionProc());
	for(; step; co_await NextFixedStep())
		SetProgress("lang.common.desc.gamedata.check", data);

	const int64_t textSize = textUpdate.DownloadSize(), dataSize = dataUpdate.DownloadSize();
	if(textSize + dataSize > 0) {
		std::string question = TextDataManager::GetStaticText(
		    "lang.common.patch.download.size",
		    "Patch files need to be downloaded for smooth gameplay. Would you like to download {0} files now?");
		question = TavroString::Format(question, TavroString::ConvertBigSize(textSize + dataSize));
		co_await AskToGoOn(Say("lang.common.download"), question);
	}
	if(textUpdate.HasDownloads()) {
		step = StartRoutine(textUpdate.DownloadLangDataProc());
		for(; step; co_await NextFixedStep())
			SetProgress("lang.common.desc.textdata.retrieve", texts);
		if(texts.DownloadFailed)
			co_return OnDownloadFailed("lang.common.desc.textdata.fail.download");
	}
	if(dataUpdate.HasDownloads()) {
		step = StartRoutine(dataUpdate.DownloadGamedataProc());
		for(; step; co_await NextFixedStep())
			SetProgress("lang.common.desc.gamedata.retrieve", data);
		if(data.DownloadFailed)
			co_return OnDownloadFailed("lang.common.desc.gamedata.fail.download");
	}

	step = StartRoutine(textUpdate.LoadLocalTextDataFilesForRevision());
	for(; step; co_await NextFixedStep())
		SetProgress("lang.common.desc.textdata.loading", texts);
	if(!texts.LangDataReady)
		co_return OnLoadFailed("lang.common.desc.textdata.error", "Fail to load lang data");
	step = StartRoutine(dataUpdate.LoadCurrentGameDataFiles());
	for(; step; co_await NextFixedStep())
		SetProgress("lang.common.desc.gamedata.loading", data);
	if(!data.GameDataReady)
		co_return OnLoadFailed("lang.common.desc.gamedata.error", "Fail to load game data");

	if(textSize > 0 || dataSize > 0)
		UserManager::Instance()->SendAnalyticEvent(AnalyticEvent::ResourceDL, false);
	ChangeProgress(LoginProcess::DownloadFinished);
}

void LoginSceneRoot::OnDownloadFailed(Key question)
{
	AskOrQuit(Say("lang.common.error"), Say(question), {this, [this] { ChangeProgress(LoginProcess::DownloadGameDataRetry); }});
}

void LoginSceneRoot::OnLoadFailed(Key message, const char *line)
{
	WritePlatformLog(LogChannel::Error, line);
	// The player says when to try again: with one server everything would start over by itself, without end.
	UIManager::Instance()->ShowDialogPopup(Say("lang.common.info.name"), Say(message),
	                                       {this, [this](MessagePopupResult) { ChangeProgress(LoginProcess::SelectServer); }},
	                                       true);
}

// The player

void LoginSceneRoot::OnOption()
{
	UIManager::Instance()->OpenPopup<LoginOptionPopup>().If([this](LoginOptionPopup &popup) {
		popup.Invalidate({this, [this](bool reset) { OnResetData(reset); }});
	});
}

void LoginSceneRoot::OnResetData(bool)
{
	ChangeProgress(LoginProcess::SelectServer);
	BIAnimation.If([](ClipPlayer &logo) {
		const std::string clip = CurrentLogo().Clip;
		if(logo.Clip == clip)
			return;
		logo.Clip = clip;
		logo.Speed = 0;
		logo.Play();
	});
}

void LoginSceneRoot::OnTouchTheScreen()
{
	TouchText.If([](TavroText &text) {
		Tween::Cancel(text);
		text.Hide();
	});
	SoundManager::Instance().PlaySound("Snd_UI_Button_StartGame");
	ChangeProgress(LoginProcess::Login);
}

} // namespace Tavro
