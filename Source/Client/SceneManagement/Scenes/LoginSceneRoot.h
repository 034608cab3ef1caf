#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Login/LoginPanel.h"
#include "Client/UI/Popup/MessagePopupResult.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/Slider.h"

namespace Tavro {

/// How far the title screen has come.
NAMED_ENUM(LoginProcess, None = 0, Open = 1, SelectServer = 2, DownloadGameData = 3, DownloadGameDataRetry = 4,
           DownloadFinished = 5, Login = 6, Exit = 7)

/// The title screen. It finds the game servers, brings texts and tables up to date, and lets the player in. Every failure ends in
/// a dialog that offers a retry, a step back, or quitting.
class LoginSceneRoot : public PrimarySceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Login; }
	void OnStart() override;
	void InitScene() override;

	void ChangeProgress(LoginProcess process);
	LoginProcess Process() const { return _process; }
	/// A `max` of 0 empties the bar and its text.
	void SetProgress(const std::string &caption, int value, int max);
	/// Says that the data are being set up, without a bar.
	void SetInitProgress();

	void OnSelectServer();
	void OnServerChanged(int index);
	void OnToggleChanged(bool set);
	void OnOption();
	/// The options have changed the language, or thrown away what was downloaded.
	void OnResetData(bool reset);
	void OnTouchTheScreen();

	Ref<Object> OpenScene, EyeEffect, UIRoot, TouchToStartSection, ServerSelector, OptionButton;
	Ref<TavroText> TouchText, ProgressText, OptionCaption, VersionText;
	Ref<Slider> DownloadProgress;
	Ref<Toggle> UseLocalGameData;
	Ref<DropDown> ServerList;
	Ref<Tavro::LoginPanel> LoginPanel;
	/// The logo: a clip for each language.
	Ref<ClipPlayer> BIAnimation;

private:
	/// What is seen in a state; everything else is hidden.
	void ShowOnly(std::initializer_list<Ref<Object>> parts);
	void ShowOpening();
	void ShowLogo();
	void ShowEyeEffect();
	void ShowVersion();
	Routine Open();
	Routine Retry();

	void RefreshServerList();
	void CheckMaintenance();
	void OnCheckMaintenance(bool maintenance);
	void OnCheckMaintenanceError();

	Routine UpdateData();
	void OnLoadFailed(Key message, const char *line);
	void OnDownloadFailed(Key question);
	void SetProgress(const char *captionKey, const LoadState &state);
	/// A question that must be answered; any answer but yes quits the game.
	void AskOrQuit(const std::string &title, const std::string &message, Callback<> yes);
	/// Ends once the player has said yes.
	Routine AskToGoOn(std::string title, std::string message);

	std::optional<ServerSetting> _serverSetting;
	/// The servers to choose from, as they are shown.
	std::vector<ServerName> _servers;
	int _serverIndex = 0;
	LoginProcess _process = LoginProcess::None;
	RoutineHandle _opening, _gamedataProc;
	/// A dialog waits for its answer.
	bool _isAsking = false;
};

} // namespace Tavro
