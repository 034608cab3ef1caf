#include "QornIdpConnection.h"

#include "Client/Managers/QornSDKManager.h"
#include "Client/UI/Screens/Popups.h"
#include "HttpConnection/AppVersionInfo.h"

namespace Tavro {

using Qorn::AccountV2::ProviderType;
using Qorn::QornExtention::Contains;

DESCRIBE(QornIdpConnection, Component, Type, Cover, Logo, Caption, OnClick)

namespace {

struct Link {
	ProviderType Provider;
	std::string_view Question, LinkFailure, UnlinkFailure;
	std::vector<ServerMode> HiddenIn;
};

/// The other types belong to phones and stores that the game is not built for.
const std::map<ConnectionType, Link> Links = {{ConnectionType::Qorn,
                                               {ProviderType::QORN,
                                                "lang.option.logout.qorn",
                                                "lang.error.desc.fail.qorn.login",
                                                "lang.error.desc.disconnect.fail.qorn.login",
                                                {}}},
                                              {ConnectionType::GooglePlay,
                                               {ProviderType::GOOGLE,
                                                "lang.option.logout.google",
                                                "lang.error.desc.fail.google.login",
                                                "lang.error.desc.disconnect.fail.google.login",
                                                {ServerMode::Zuz}}},
                                              {ConnectionType::Facebook,
                                               {ProviderType::FACEBOOK,
                                                "lang.option.logout.facebook",
                                                "lang.error.desc.fail.login.facebook",
                                                "lang.error.desc.disconnect.fail.facebook.login",
                                                {ServerMode::Zuz, ServerMode::Xarn}}}};

} // namespace

void QornIdpConnection::Invalidate(const Qorn::AccountV2::PlayerInfo *playerInfo, Callback<> callback)
{
	_callback = std::move(callback);
	const bool isShown =
	    playerInfo && Links.contains(Type) && !std::ranges::count(Links.at(Type).HiddenIn, AppVersionInfo::GetMode());
	Owner().SetActive(isShown);
	if(!isShown)
		return;
	_connected = Contains(playerInfo, Links.at(Type).Provider);
	_canDisconnect =
	    std::ranges::count_if(Links, [&](const auto &link) { return Contains(playerInfo, link.second.Provider); }) > 1;
	SetColor(Cover, _connected ? ConnectColor : DimmedColor);
	SetColor(Logo, _connected ? ConnectColor : DimmedColor);
	SetText(Caption, _connected ? Lang("lang.option.account.connect") : Lang("lang.option.account.disconnect"));
}

void QornIdpConnection::OnClick()
{
	if(!Links.contains(Type))
		return;
	if(!_connected)
		QornSDKManager::Connect(Links.at(Type).Provider, OnChange(Links.at(Type).LinkFailure));
	else if(AppVersionInfo::GetMode() == ServerMode::Zuz) {
		if(!_canDisconnect)
			Toast("lang.toast.option.idp.connection.min");
	}
	else if(_canDisconnect)
		Disconnect();
	else
		Confirm(Lang("lang.option.qorn"), Lang("lang.qorn.desc.idp.disconnect.last"), {this, [this] { Disconnect(); }});
}

void QornIdpConnection::Disconnect()
{
	const Link &link = Links.at(Type);
	Confirm("", Lang(link.Question),
	        {this, [this, &link] { QornSDKManager::Disconnect(link.Provider, OnChange(link.UnlinkFailure)); }});
}

Callback<bool> QornIdpConnection::OnChange(std::string_view failure)
{
	return {this, [this, failure](bool success) { success ? Callback<>(_callback)() : Toast(failure); }};
}

} // namespace Tavro
