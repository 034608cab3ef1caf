#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/qorn/AccountV2.h"
#include "Client/qorn/Analytics.h"
#include "Client/qorn/Promotion.h"
#include "Client/qorn/Push.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/Network.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Utils/PlatformLog.h"
#include "Utils/Text.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <unistd.h>

// The platform's pages and notices. Off a phone a toast tells the developer what would be shown.

using namespace Tavro::Qorn;

namespace Tavro {

namespace {

void Pretend(const std::string &what)
{
	UIManager::Instance()->ShowToastPopup(what);
}

/// A listener that passes on only whether the call succeeded.
auto Telling(Callback<bool> callback)
{
	return [=](const ResultAPI &result, const auto &...) { callback(result.isSuccess()); };
}

/// Like `Telling`, with the wait indicator.
auto WaitingFor(Callback<bool> callback)
{
	UIManager::Instance()->ShowWaitIndicator(true);
	return [=](const ResultAPI &result, const auto &...) {
		UIManager::Instance()->ShowWaitIndicator(false);
		callback(result.isSuccess());
	};
}

/// The Xarn build has pages of its own.
const char *PageKey(const char *usual, const char *xarn)
{
	return AppVersionInfo::GetMode() == ServerMode::Xarn ? xarn : usual;
}

void ShowPage(const char *key, const Callback<bool> &callback, const char *standIn = nullptr)
{
	if(Device::Get().IsPhone())
		return QornSDKManager::ShowCustomView(key, callback);
	if(standIn)
		Pretend(standIn);
	callback(false);
}

/// Becomes true when they are closed.
std::shared_ptr<bool> ShowPromotions(PromotionType type, bool force)
{
	const auto isClosed = std::make_shared<bool>();
	Promotion::setAdditionalInfo(QornSDKManager::MakeAdditionalInfo());
	Promotion::showPromotion(type, force, [=](const ResultAPI &result, PromotionEventType event) {
		QornSDKManager::LogErrorMessage(result);
		*isClosed |= event == PromotionEventType::CLOSE || !result.isSuccess();
	});
	return isClosed;
}

void Schedule(int noticeId, std::string_view title, std::string_view message, std::chrono::seconds after, Callback<bool> callback)
{
	LocalPush push;
	push.noticeId = noticeId;
	push.title = title;
	push.msg = message;
	push.after = after.count();
	if(Device::Get().IsPhone())
		Push::registerLocalPush(push, Telling(callback));
}

std::string OwnAddress()
{
	char name[256] = {}, address[NI_MAXHOST];
	gethostname(name, sizeof name - 1);
	for(const int family : {AF_INET, AF_INET6}) {
		addrinfo wanted{}, *found = nullptr;
		wanted.ai_family = family;
		if(getaddrinfo(name, nullptr, &wanted, &found))
			continue;
		const int error = getnameinfo(found->ai_addr, found->ai_addrlen, address, sizeof address, nullptr, 0, NI_NUMERICHOST);
		freeaddrinfo(found);
		if(!error)
			return address;
	}
	return "127.0.0.1";
}

std::string UrlEncoded(std::string_view text)
{
	std::string encoded;
	for(const char letter : text)
		encoded += IsDigit(letter) || IsUpper(ToUpper(letter)) || letter == '.'
		               ? std::string(1, letter)
		               : TavroString::Format("%{0:x2}", unsigned(uint8_t(letter)));
	return encoded;
}

/// An empty answer, and a line in the log, for a text that is no JSON.
TimezoneAnswer ReadTimezoneAnswer(const std::string &text)
{
	try {
		// A web service: its texts are escaped as usual.
		return Value<TimezoneAnswer>(Json::parse(text));
	}
	catch(const Json::exception &error) {
		WritePlatformLog(LogChannel::Error, error.what());
		return {};
	}
}

} // namespace

// Pages

void QornSDKManager::ShowProfile(Callback<bool> callback)
{
	if(!Device::Get().IsPhone() || !PlayerInfo())
		return callback(false);
	AccountV2::showProfile(playerId(), [tell = WaitingFor(callback)](const ResultAPI &result) {
		if(result.isSuccess())
			UpdatePlayerInfo();
		tell(result);
	});
}

void QornSDKManager::ShowInquiry(Callback<bool> callback)
{
	if(!Device::Get().IsPhone())
		return callback(false);
	AccountV2::showInquiry(WaitingFor(callback));
}

void QornSDKManager::ShowTerms(Callback<bool> callback)
{
	if(!Device::Get().IsPhone())
		return callback(false);
	AccountV2::showTerms(Telling(callback));
}

void QornSDKManager::ShowCommunity(Callback<bool> callback)
{
	ShowPage(PageKey("360272", "360379"), callback);
}

void QornSDKManager::ShowHelp(Callback<bool> callback)
{
	ShowPage(PageKey("360273", "360380"), callback);
}

void QornSDKManager::ShowPolicy(Callback<bool> callback)
{
	ShowPage(PageKey("360302", "360381"), callback, "ShowPolicy");
}

void QornSDKManager::ShowOpenSourceLicence(Callback<bool> callback)
{
	ShowPage(PageKey("360389", "360388"), callback, "ShowOpenSourceLicence");
}

void QornSDKManager::ShowSkillProbabilityInfo(Callback<bool> callback)
{
	ShowCustomView(PageKey("360309", "360382"), callback);
}

void QornSDKManager::ShowEquipProbabilityInfo(Callback<bool> callback)
{
	ShowCustomView(PageKey("360310", "360383"), callback);
}

void QornSDKManager::ShowShopProbabilityInfo(Callback<bool> callback)
{
	ShowCustomView(PageKey("360311", "360384"), callback);
}

void QornSDKManager::ShowBindingStoneProbabilityInfo(Callback<bool> callback)
{
	ShowCustomView("360486", callback);
}

void QornSDKManager::ShowCustomView(const std::string &contentKey, Callback<bool> callback)
{
	if(Device::Get().IsPhone())
		return Promotion::showCustomContents(PromotionCustomType::VIEW, contentKey, WaitingFor(callback));
	Pretend("Custom View " + contentKey);
	callback(true);
}

void QornSDKManager::ShowReviewPopup()
{
	if(!Device::Get().IsPhone())
		return Pretend("ShowReviewPopup");
	Promotion::showNativeReview();
}

void QornSDKManager::ShowExit()
{
	// The view ends the game by itself.
	if(Device::Get().IsPhone())
		Promotion::showExit([](const auto &...) {});
}

// Promotions

std::string QornSDKManager::MakeAdditionalInfo()
{
	return Logger::jsonEncoding(Print({{"characterid", UserManager::Instance()->CharacterId}}));
}

Routine QornSDKManager::ShowPromotionsOnLoginAsync(bool force)
{
	if(!Device::Get().IsPhone()) {
		co_await ShowPromotionsEvent(force);
		co_return;
	}
	static constexpr PromotionType types[] = {PromotionType::BANNER, PromotionType::NOTICE};
	for(const PromotionType type : types)
		for(const auto isClosed = ShowPromotions(type, force); !*isClosed;)
			co_await NextFrame();
}

Routine QornSDKManager::ShowPromotionsEvent(bool force)
{
	if(Device::Get().IsPhone())
		ShowPromotions(PromotionType::NOTICE, force);
	else
		Pretend("Show Promotion Popup\n" + MakeAdditionalInfo());
	co_return;
}

void QornSDKManager::SendEvent(std::string_view eventName)
{
	if(Device::Get().IsPhone())
		Analytics::sendEvent(std::string(eventName));
}

// Notices

void QornSDKManager::GetPushSetting(Callback<const RemotePush *> callback)
{
	Push::getRemotePush(
	    [=](const ResultAPI &result, const RemotePush &consent) { callback(result.isSuccess() ? &consent : nullptr); });
}

void QornSDKManager::SetPushSetting(bool agreeNotice, bool agreeNight, Callback<bool> callback)
{
	Push::setRemotePush({agreeNotice, agreeNight}, Telling(callback));
}

void QornSDKManager::Register24LocalPush(std::string_view title, std::string_view message, Callback<bool> callback)
{
	const std::chrono::minutes after(GameDataManager::GetConfigNumber("config.push.connect.time.min", 1440));
	Schedule(ConnectionPushId, title, message, after, callback);
}

void QornSDKManager::Unregister24LocalPush()
{
	if(Device::Get().IsPhone())
		Push::unregisterLocalPush(ConnectionPushId);
}

void QornSDKManager::RegisterExploreLocalPush(std::string_view title, std::string_view message, std::chrono::seconds after,
                                              Callback<bool> callback)
{
	Schedule(ExplorePushId, title, message, after, callback);
}

void QornSDKManager::UnregisterExploreLocalPush()
{
	if(Device::Get().IsPhone())
		Push::unregisterLocalPush(ExplorePushId);
}

Routine QornSDKManager::CheckTimezoneRoutine(ZoneType zoneType)
{
	if(!Device::Get().IsNetworkReachable)
		WritePlatformLog(LogChannel::Warning, "Wait for InternetReachabe");
	while(!Device::Get().IsNetworkReachable)
		co_await NextFrame();

	const std::string address = Setting(zoneType == ZoneType::REAL ? "TimeZoneUrl_common" : "TimeZoneUrl_sandbox");
	const auto exchange = Network::Get().Send(
	    {address, UrlEncoded(Print({{"ip", OwnAddress()}})), {{"Content-Type", "application/x-www-form-urlencoded"}}});
	while(!exchange->IsDone())
		co_await NextFrame();
	if(!exchange->Answer.IsSuccess())
		WritePlatformLog(LogChannel::Error, exchange->Answer.Error);
	const std::string text = exchange->Answer.IsSuccess() ? exchange->Answer.Body : "";
	_session.Timezone = ReadTimezoneAnswer(text).timezone;
	if(!_session.Timezone)
		WritePlatformLog(LogChannel::Error, "Cannot parse TimezoneAnswer! (" + address + ")\n" + text);
}

} // namespace Tavro
