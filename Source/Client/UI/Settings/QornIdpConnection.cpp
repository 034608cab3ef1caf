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
	ConnectionType Type;
	/// The provider that the player info lists when the link exists.
	ProviderType Provider;
	/// False for the providers of phones that the game is not built for.
	bool CanChange;
	std::string_view Question, LinkFailure, UnlinkFailure;
};

constexpr Link Links[] = {
    {ConnectionType::GameCenter, ProviderType::APPLE, false, "lang.option.logout.agc", "lang.gamecenter.error.desc.while.login",
     "lang.error.desc.disconnect.fail.gamecenter.login"},
    {ConnectionType::Qorn, ProviderType::QORN, true, "lang.option.unlink.qorn", "lang.error.desc.fail.qorn.login",
     "lang.error.desc.disconnect.fail.qorn.login"},
    {ConnectionType::Apple, ProviderType::SIGNIN_APPLE, false, "lang.option.logout.apple", "lang.error.desc.fail.login.apple",
     "lang.error.desc.disconnect.fail.apple.login"},
    {ConnectionType::Google, ProviderType::GOOGLE, true, "lang.option.logout.google", "lang.error.desc.fail.google.login",
     "lang.error.desc.disconnect.fail.google.login"},
    {ConnectionType::GooglePlay, ProviderType::GOOGLE, true, "lang.option.logout.google", "lang.error.desc.fail.google.login",
     "lang.error.desc.disconnect.fail.google.login"},
    {ConnectionType::Facebook, ProviderType::FACEBOOK, true, "lang.option.logout.facebook", "lang.error.desc.fail.login.facebook",
     "lang.error.desc.disconnect.fail.facebook.login"},
};
constexpr Link UnknownLink{{}, ProviderType::GUEST, false, "", "lang.qorn.login.fail", "lang.title.desc.logout.fail"};

const Link &LinkOf(ConnectionType type)
{
	const Link *link = std::ranges::find(Links, type, &Link::Type);
	return link == std::end(Links) ? UnknownLink : *link;
}

bool IsOffered(ConnectionType type, ServerMode mode)
{
	return type == ConnectionType::Qorn || (type == ConnectionType::GooglePlay && mode != ServerMode::Zuz) ||
	       (type == ConnectionType::Facebook && mode != ServerMode::Zuz && mode != ServerMode::Xarn);
}

} // namespace

void QornIdpConnection::Invalidate(const Qorn::AccountV2::PlayerInfo *playerInfo, Callback<> callback)
{
	_playerInfo = playerInfo ? std::make_shared<Qorn::AccountV2::PlayerInfo>(*playerInfo) : nullptr;
	_callback = std::move(callback);
	const bool isShown = playerInfo && IsOffered(Type, AppVersionInfo::GetMode());
	Owner().SetActive(isShown);
	if(isShown)
		_connected = CheckConnected(Type);
	UpdateConnectState();
}

void QornIdpConnection::UpdateConnectState()
{
	SetColor(Cover, _connected ? ConnectColor : DimmedColor);
	SetColor(Logo, _connected ? ConnectColor : DimmedColor);
	if(Type == ConnectionType::Apple)
		SetText(Caption, TextDataManager::GetStaticText("lang.common.qorn.idp.apple"));
	else
		SetText(Caption, _connected ? Lang("lang.option.account.connect") : Lang("lang.option.account.disconnect"));
}

bool QornIdpConnection::CheckConnected(ConnectionType type) const
{
	return _playerInfo && Contains(_playerInfo.get(), LinkOf(type).Provider);
}

bool QornIdpConnection::CheckProvider(ConnectionType type) const
{
	return CheckConnected(type == ConnectionType::Apple ? ConnectionType::GameCenter : type);
}

bool QornIdpConnection::CanDisconnect() const
{
	return CheckConnected(ConnectionType::Qorn) + CheckConnected(ConnectionType::Google) +
	           CheckConnected(ConnectionType::Facebook) >
	       1;
}

void QornIdpConnection::OnClick()
{
	const Link &link = LinkOf(Type);
	if(!_connected) {
		if(link.CanChange)
			QornSDKManager::Connect(link.Provider, OnChange(link.LinkFailure));
	}
	else if(AppVersionInfo::GetMode() == ServerMode::Zuz) {
		if(!CanDisconnect())
			Toast("lang.toast.option.idp.connection.min");
	}
	else if(CanDisconnect())
		Disconnect();
	else
		UIManager::Instance()->ShowMessagePopup(Lang("lang.option.qorn"), Lang(link.Question),
		                                        Lang("lang.qorn.desc.idp.disconnect.last"),
		                                        {this, [this](MessagePopupResult answer) {
			                                         if(answer == MessagePopupResult::Yes)
				                                         Disconnect();
		                                         }});
}

void QornIdpConnection::Disconnect()
{
	if(const std::string_view question = LinkOf(Type).Question; !question.empty())
		Confirm("", Lang(question), {this, [this] { DoDisconnect(); }});
}

void QornIdpConnection::DoDisconnect()
{
	if(const Link &link = LinkOf(Type); link.CanChange)
		QornSDKManager::Disconnect(link.Provider, OnChange(link.UnlinkFailure));
}

Callback<bool> QornIdpConnection::OnChange(std::string_view failure)
{
	return {this, [this, failure](bool success) {
		        if(!success)
			        return Toast(failure);
		        // A copy, because the callback replaces `_callback`.
		        const Callback<> refresh = _callback;
		        refresh();
	        }};
}

} // namespace Tavro
