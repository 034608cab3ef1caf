#include "QornSDKManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/qorn/AccountV2.h"
#include "Engine/Device/Device.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroFile.h"

// Setting up and signing in.

using namespace Tavro::Qorn;

namespace Tavro {

using Player = std::optional<AccountV2::PlayerInfo>;

QornSDKManager::Session QornSDKManager::_session;

/// True when the game quits.
static bool QuitIfAsked(const ResultAPI &result)
{
	const bool isAsked = Device::Get().Platform() == Platform::Android && result.needExit();
	if(isAsked)
		Device::Get().Quit();
	return isAsked;
}

std::string QornSDKManager::Setting(std::string_view name)
{
	const auto file = TavroFile::ReadFile((Device::Get().ContentFolder / "Settings").string(), "qorn_setting.json");
	const Json setting = Qorn::At(Parse(file.value_or("")), name);
	// One in several parts is joined by dots.
	std::string text = Value<std::string>(setting);
	for(const std::string &part : Value<std::vector<std::string>>(setting))
		text += (text.empty() ? "" : ".") + part;
	return text;
}

void QornSDKManager::LogErrorMessage(const ResultAPI &result)
{
	if(!result.isSuccess() && result.errorCode != ResultErrorCode::UNKNOWN)
		WritePlatformLog(result.errorCode == ResultErrorCode::NOT_SUPPORTED ? LogChannel::Warning : LogChannel::Error,
		                 result.errorMessage + " (" + Name(result.errorCode) + ")");
}

// Setting up

Routine QornSDKManager::InitializeAsync(std::string gameLanguage)
{
	if(!Device::Get().IsPhone())
		co_return;
	if(Initialized() || Initializing()) {
		Configuration::setGameLanguage(ToQornLangCode(gameLanguage));
		co_return;
	}
	_session.MaintenanceNeeded = false;
	_session.Initializing = true;
	UIManager::ShowExitView = [] { ShowExit(); };
	if(!QornPlugin::Exists()) {
		QornPlugin::InitPlugin();
		WritePlatformLog(LogChannel::Info, "The bridge to the platform is made");
		co_await NextFrame();
	}
	if(Device::Get().IsDevelopmentBuild)
		Configuration::setUseLog(true);
	Configuration::setGameLanguage(ToQornLangCode(gameLanguage));
	Configuration::setQornCertificationKey(Setting("CertificationKey"));

	const auto isAnswered = std::make_shared<bool>();
	AccountV2::setup([isAnswered](const ResultAPI &result, const auto &...) {
		*isAnswered = true;
		QuitIfAsked(result);
	});
	while(!*isAnswered)
		co_await NextFixedStep();

	AccountV2::setProviderChangedListener(OnAccountV2SetProviderChangedListener);
	_session.Initializing = false;
	_session.Initialized = true;
}

void QornSDKManager::OnAccountV2SetProviderChangedListener(const ResultAPI &result, const AccountV2::ProviderInfo &providerInfo)
{
	LogErrorMessage(result);
	if(result.isSuccess() && PlayerInfo())
		AccountV2::checkProvider(providerInfo.providerType, OnDeviceProviderInfo);
}

void QornSDKManager::OnDeviceProviderInfo(const ResultAPI &result, const AccountV2::ProviderInfo &)
{
	LogErrorMessage(result);
}

std::string QornSDKManager::ToQornLangCode(std::string_view gameLanguage)
{
	static const std::map<std::string_view, const char *> codes = {
	    {"ko", LangCode_ko}, {"th", LangCode_th}, {"id", LangCode_id},      {"es", LangCode_es},     {"fr", LangCode_fr},
	    {"de", LangCode_de}, {"pt", LangCode_pt}, {"zh", LangCode_zh_hans}, {"tw", LangCode_zh_hant}};
	return codes.contains(gameLanguage) ? codes.at(gameLanguage) : LangCode_en;
}

void QornSDKManager::ChangeLanguage(std::string_view gameLanguage)
{
	if(Device::Get().IsPhone())
		Configuration::updateGameLanguage(ToQornLangCode(gameLanguage));
}

void QornSDKManager::SetServerId(std::string_view serverId)
{
	if(Device::Get().IsPhone())
		Configuration::setServerId(std::string(serverId));
}

std::string QornSDKManager::GetCountryCode()
{
	return Device::Get().IsPhone() ? Configuration::getQornCountry() : "KR";
}

bool QornSDKManager::IsEmulator()
{
	const auto &facts = Device::Get().Facts;
	const auto fingerprint = facts.find("FINGERPRINT");
	return Device::Get().IsPhone() && fingerprint != facts.end() && fingerprint->second.find("generic") != std::string::npos;
}

void QornSDKManager::CheckMaintenance(Callback<bool> callback, Callback<> onError)
{
	_session.MaintenanceNeeded = false;
	if(!Device::Get().IsPhone())
		return callback(false);
	UIManager::Instance()->ShowWaitIndicator(true);
	AccountV2::checkMaintenance(true, [=](const ResultAPI &result, const auto &notices) {
		UIManager::Instance()->ShowWaitIndicator(false);
		LogErrorMessage(result);
		if(result.isSuccess()) {
			_session.MaintenanceInfoList = notices;
			_session.MaintenanceNeeded = !notices.empty();
			return callback(_session.MaintenanceNeeded);
		}
		if(result.code < ResultCode::AccountV2ServerResponseError || result.code > ResultCode::AccountV2NetworkError) {
			if(!QuitIfAsked(result))
				callback(false);
		}
		else if(onError)
			onError();
		else
			UIManager::Instance()->ShowDialogPopupWithLangKey(
			    "lang.common.error", "lang.desc.network.reconnect.fail", [](MessagePopupResult) { Device::Get().Quit(); }, true);
	});
}

void QornSDKManager::CheckBlacklist(Callback<bool> callback)
{
	if(!Device::Get().IsPhone())
		return callback(false);
	AccountV2::checkBlacklist(true, [=](const ResultAPI &result, const auto &) {
		if(result.code != ResultCode::Success)
			UIManager::Instance()->ShowToastPopup("Blacklist check failed : " + result.message);
		callback(result.code == ResultCode::Success);
	});
}

// Signing in

void QornSDKManager::UpdatePlayerInfo()
{
	_session.Player = AccountV2::getPlayerInfo();
}

void QornSDKManager::AutoSignIn(Callback<bool> onSign)
{
	AccountV2::Helper::signIn([=](const ResultAPI &result, const Player &player) {
		LogErrorMessage(result);
		if(result.isSuccess())
			_session.Player = player;
		else if(result.code == ResultCode::AccountV2HelperImplifiedLoginFail)
			return ShowSignIn(onSign);
		else if(result.code == ResultCode::AccountV2ConflictPlayer)
			return ShowConflict(player ? player->playerId : playerId(), onSign);
		onSign(result.isSuccess());
	});
}

void QornSDKManager::ShowSignIn(Callback<bool> onSign)
{
	AccountV2::showSignIn([=](const ResultAPI &result, const Player &player) {
		const auto tell = [](Key why) {
			UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.info.name", why, {}, true);
		};
		LogErrorMessage(result);
		if(result.isSuccess())
			_session.Player = player;
		else if(result.code == ResultCode::AccountV2ResponseFailProviderUserID)
			tell("lang.qorn.error.desc.no.receive.provider.user.info");
		else if(result.code == ResultCode::AccountV2NetworkError)
			tell("lang.qorn.error.desc.fail.server.connect");
		onSign(result.isSuccess());
	});
}

/// The player knows an account by its strongest character.
static AccountV2::Helper::ConflictSingleViewInfo DescribeAccount(int64_t playerId, const Protocol::ResUserCheck &account)
{
	AccountV2::Helper::ConflictSingleViewInfo info(playerId);
	const auto best = std::ranges::max_element(account.Characters(), {}, [](const auto &character) { return character.Level(); });
	if(best != account.Characters().end()) {
		info.setValue(Lang("lang.common.level"), best->Level());
		info.setValue(Lang("lang.common.soulstone.name"), best->SoulStone());
		info.setValue(Lang("lang.common.mithril.name"), best->Mithril());
		info.setValue(Lang("lang.common.redgem"), best->RedGem());
	}
	return info;
}

void QornSDKManager::ShowConflict(int64_t conflictPlayerId, Callback<bool> callback)
{
	Protocol::ReqUserCheck request;
	request.SetPlayerId(conflictPlayerId);
	const auto isAnswered = std::make_shared<bool>();
	const auto show = [=](const Protocol::ResUserCheck &account) {
		*isAnswered = true;
		AccountV2::Helper::showConflict(DescribeAccount(conflictPlayerId, account),
		                                [=](const ResultAPI &result, const Player &) { OnConflictChosen(result, callback); });
	};
	RequestOptions options;
	options.OnEnded = {isAnswered, [=](bool) {
		                   if(!*isAnswered)
			                   callback(false);
	                   }};
	NetworkManager::Instance().SendRequest(request, NetworkManager::OnResponseDelegate<Protocol::ResUserCheck>(isAnswered, show),
	                                       options);
}

void QornSDKManager::OnConflictChosen(const ResultAPI &result, const Callback<bool> &callback)
{
	LogErrorMessage(result);
	const bool isResolved = !result.isSuccess() && result.code == ResultCode::AccountV2PlayerResolved;
	const bool isChanged = !result.isSuccess() && result.code == ResultCode::AccountV2PlayerChange;
	if(isResolved || isChanged)
		WritePlatformLog(LogChannel::Info, isResolved ? "Helper Login Resolved" : "Helper Login Change");
	const bool isSignedIn = result.isSuccess() || isResolved || isChanged;
	if(isSignedIn)
		UpdatePlayerInfo();
	callback(isSignedIn);
	if(isChanged)
		SettingManager::RestartGame();
	if(!result.isSuccess())
		WritePlatformLog(LogChannel::Info, "ShowConflict : " + Name(result.code));
}

void QornSDKManager::ResolveConflict(Callback<bool> onSign)
{
	WritePlatformLog(LogChannel::Info, "ResolveConflict");
	AccountV2::Helper::resolveConflict([=](const ResultAPI &result, const Player &) {
		LogErrorMessage(result);
		WritePlatformLog(LogChannel::Info, "Helper ResolveConflict");
		onSign(result.isSuccess());
	});
}

void QornSDKManager::Connect(ProviderType providerType, Callback<bool> callback)
{
	AccountV2::Helper::connect(providerType, [=](const ResultAPI &result, const Player &other) {
		if(result.isSuccess())
			UpdatePlayerInfo();
		else if(result.code == ResultCode::AccountV2ConflictPlayer)
			return ShowConflict(other ? other->playerId : playerId(), callback);
		callback(result.isSuccess());
	});
}

void QornSDKManager::Disconnect(ProviderType providerType, Callback<bool> callback)
{
	AccountV2::Helper::disconnect(providerType, [=](const ResultAPI &result, const Player &) {
		if(result.isSuccess())
			UpdatePlayerInfo();
		callback(result.isSuccess());
	});
}

void QornSDKManager::SignOut(Callback<bool> onSignOut, bool force)
{
	if(!Device::Get().IsPhone() || !PlayerInfo() || (QornExtention::IsGuest(*PlayerInfo()) && !force))
		return onSignOut(false);
	AccountV2::Helper::signOut([=](const ResultAPI &result, const Player &) {
		LogErrorMessage(result);
		if(result.isSuccess())
			_session.Player.reset();
		onSignOut(result.isSuccess());
	});
}

} // namespace Tavro
