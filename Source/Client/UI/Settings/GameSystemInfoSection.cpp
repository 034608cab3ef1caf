#include "GameSystemInfoSection.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/VersionManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Settings/LanguageSelectPopup.h"
#include "Client/UI/Settings/QornIdpConnection.h"
#include "Engine/Net/Network.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroSecurity.h"

using namespace Tavro::Protocol;

namespace Tavro {

using Qorn::QornExtention::IsGuest;

DESCRIBE(GameSystemInfoSection, Component, Portrait, Name, PlayerId, CompanyInfo, Version, Connections, LogoutButton,
         DeleteAccount, OnChangeCharacter, OnChangeLanguage, OnQorn, OnInquiry, OnCommunity, OnPrivacyPolicy, OnHelp, OnCredit,
         OnOpenSourceLicence, OnLogout, OnDeleteUser)
DESCRIBE(UserDeletePopup, TavroPopup, Message, ErrorDetail, OnOk)

static const auto OrTell = [](bool isShown) {
	if(!isShown)
		Toast("lang.qorn.desc.login.fail");
};
static const auto Restart = [](MessagePopupResult) { SettingManager::RestartGame(); };

void GameSystemInfoSection::Invalidate()
{
	SetText(Version, AppVersionInfo::GetMarketVersion());
	SetText(CompanyInfo, Lang("lang.option.surimak.qorn.address") + " " + VersionManager::Instance().ConnectModeSimple());
	ShowAccount();
}

void GameSystemInfoSection::ShowAccount()
{
	const auto *player = QornSDKManager::PlayerInfo();
	const std::string label = Lang("lang.option.player.id");
	std::string name, id, picture;
	if(player) {
		name = player->playerName;
		id = TavroString::Format("{0} : {1}", label, player->playerId);
		picture = player->playerImageUrl;
		std::erase(picture, '\\');
	}
	else if(Device::Get().IsPhone()) {
		UIManager::Instance()->ShowToastPopup("Fail to retrieve Qorn player Info");
		TavroLog::LogError("Fail to retrieve Qorn PlayerInfo");
	}
	else if(const auto &user = UserManager::Instance()->User) {
		name = user->Nickname();
		id = TavroString::Format("{0} : {1} [{2}]", label, user->PlayerId(), user->Did());
		picture = QornSDKManager::Setting("DefaultPortraitUrl");
	}
	SetText(Name, name);
	SetText(PlayerId, id);
	Tavro::SetEnabled(Portrait, !id.empty());
	_portrait.Stop();
	if(!picture.empty())
		_portrait = StartRoutine(SetPortrait(picture));
	SetActive(LogoutButton, player && !IsGuest(*player));
	for(const auto &connection : Connections)
		Fill(connection, player, Callback<>(this, [this] { InvalidateQornInfo(); }));
}

void GameSystemInfoSection::InvalidateQornInfo()
{
	if(const auto *player = QornSDKManager::PlayerInfo(); player && IsGuest(*player))
		UIManager::Instance()->ShowDialogPopupWithLangKey("lang.option.qorn", "lang.qorn.desc.idp.disconnect.guest");
	ShowAccount();
}

// The picture

static std::filesystem::path CachePath()
{
	return std::filesystem::path(TavroFile::DataFolder) / "cache";
}

std::filesystem::path GameSystemInfoSection::PortraitFile(std::string_view address)
{
	return CachePath() / (TavroSecurity::HashSha1(address) + ".png");
}

static Pixels Decode(const std::string &file)
{
	return Pixels::Decode({reinterpret_cast<const uint8_t *>(file.data()), file.size()});
}

Routine GameSystemInfoSection::SetPortrait(std::string address)
{
	const std::filesystem::path file = PortraitFile(address);
	Pixels pixels = Decode(TavroFile::ReadFile(file.parent_path().string(), file.filename().string()).value_or(""));
	if(!pixels) {
		std::error_code ignored;
		if(std::filesystem::remove(file, ignored))
			TavroLog::LogError("Fail to read {0}\n{1}", file.string(), "not a readable picture");
		const auto download = Network::Get().Send({.Address = address, .SizeLimit = 8u << 20});
		while(!download->IsDone())
			co_await NextFrame();
		if(!download->Answer.IsSuccess())
			TavroLog::LogError("{0}", download->Answer.Error);
		if(!download->Answer.IsSuccess() || !(pixels = Decode(download->Answer.Body)))
			co_return;
		// The portrait is shown even if saving it fails.
		World::Guard(*this, "keeping a portrait", [&] {
			const std::vector<uint8_t> png = pixels.Encode();
			std::filesystem::create_directories(file.parent_path());
			TavroFile::WriteFile(file.parent_path().string(), file.filename().string(), std::string(png.begin(), png.end()));
		});
	}
	if(Portrait) {
		Portrait->Sprite = {std::make_shared<Picture>(std::move(pixels))};
		Portrait->Sprite.Picture->IsColored = true;
	}
}

// The buttons

void GameSystemInfoSection::OnChangeCharacter()
{
	SettingManager::ChangeCharacter();
}

static void OnLangChanged()
{
	UIManager::Instance()->ShowDialogPopupWithLangKey("lang.title.option", "lang.setting.desc.lang.change.restart", Restart,
	                                                  true);
}

void GameSystemInfoSection::OnChangeLanguage()
{
	PopUp<LanguageSelectPopup>([] { OnLangChanged(); });
}

void GameSystemInfoSection::OnQorn()
{
	const auto onClosed = [this](bool isShown) {
		OrTell(isShown);
		if(isShown)
			InvalidateQornInfo();
	};
	if(QornSDKManager::PlayerInfo())
		QornSDKManager::ShowProfile({this, onClosed});
}

void GameSystemInfoSection::OnInquiry()
{
	if(QornSDKManager::PlayerInfo())
		QornSDKManager::ShowInquiry(OrTell);
}

void GameSystemInfoSection::OnCommunity()
{
	QornSDKManager::ShowCommunity(OrTell);
}

void GameSystemInfoSection::OnPrivacyPolicy()
{
	if(QornSDKManager::PlayerInfo())
		QornSDKManager::ShowTerms(OrTell);
}

void GameSystemInfoSection::OnHelp()
{
	QornSDKManager::ShowHelp(OrTell);
}

void GameSystemInfoSection::OnCredit()
{
	TavroSceneManager::Instance().LoadCreditScene();
}

void GameSystemInfoSection::OnOpenSourceLicence()
{
	QornSDKManager::ShowOpenSourceLicence();
}

static void OnSignOut(bool success)
{
	if(!success)
		return UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.error", "lang.title.desc.logout.fail");
	Toast("lang.title.logout");
	SettingManager::RestartGame();
}

void GameSystemInfoSection::OnLogout()
{
	Confirm(Lang("lang.title.option"), Lang("lang.option.logout.qorn"),
	        [] { QornSDKManager::SignOut([](bool success) { OnSignOut(success); }); });
}

// Deleting the account

void GameSystemInfoSection::OnDeleteUser()
{
	const auto answered = [this](MessagePopupResult result) {
		if(result != MessagePopupResult::Yes)
			return;
		SetInteractable(DeleteAccount, false);
		_deletion.Send(
		    ReqUserCheckDelete(), [this](const ResUserCheckDelete &answer) { ResCheckDelete(answer); },
		    [this] { SetInteractable(DeleteAccount, true); });
	};
	UIManager::Instance()->ShowMessagePopup(Lang("lang.common.delete.user"),
	                                        TextDataManager::GetStaticText("lang.common.delete.user.warning"),
	                                        TextDataManager::GetStaticText("lang.common.delete.user.contact"), {this, answered});
}

/// The account is gone, whatever the platform says: there is nothing left to play with.
static void ResDeleteUser()
{
	// The fight behind the settings would go on sending reports, which the server can't assign to anybody now. The next login
	// opens the line again.
	NetworkManager::Instance().SetAvailable(false);
	NetworkManager::Instance().DropRequests();
	// Nobody is left to remind.
	QornSDKManager::Unregister24LocalPush();
	QornSDKManager::UnregisterExploreLocalPush();
	QornSDKManager::SignOut(
	    [](bool isSignedOut) {
		    if(!isSignedOut)
			    TavroLog::LogError("The account is deleted, but the platform did not sign out");
		    UIManager::Instance()->ShowDialogPopup(Lang("lang.common.delete.user"),
		                                           TextDataManager::GetStaticText("lang.common.delete.user.complete"), Restart,
		                                           true);
	    },
	    true);
}

void GameSystemInfoSection::ResCheckDelete(const ResUserCheckDelete &answer)
{
	if(answer.CharacterDeleteStates().empty())
		return DoDeleteUser();
	PopUp<UserDeletePopup>(answer.CharacterDeleteStates());
	SetInteractable(DeleteAccount, true);
}

void GameSystemInfoSection::DoDeleteUser()
{
	// No errand: the answer counts even when the settings are closed by then.
	RequestOptions options;
	options.OnEnded = {this, [this](bool isDeleted) { SetInteractable(DeleteAccount, !isDeleted); }};
	NetworkManager::Instance().SendRequest(
	    ReqUserDelete(), [](const ResUserDelete &) { ResDeleteUser(); }, options);
}

void UserDeletePopup::Invalidate(const google::protobuf::RepeatedPtrField<CharacterDeleteState> &states)
{
	if(states.empty()) {
		TavroLog::LogError("No CharacterDeleteState info");
		return Close();
	}
	const auto reason = states[0].ErrorCode();
	std::string names;
	for(const CharacterDeleteState &state : states)
		if(state.ErrorCode() == reason)
			names += (names.empty() ? "" : ", ") + state.CharacterNickname();
	SetText(Message, UIManager::GetErrorText(reason));
	SetLang(ErrorDetail, "lang.common.delete.character", names);
}

} // namespace Tavro
