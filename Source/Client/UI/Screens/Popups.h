#pragma once

#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"

// What nearly every screen opens over itself.

namespace Tavro {

class Gains;

/// Opens a popup over the current scene and hands it what it is to show: `Open<MailDetailPopup>(mail)`. None when it can't
/// be made.
template <class T, UILayer Layer = UILayer::ModalLayer, class... A> Ref<T> Open(A &&...what)
{
	const Ref<T> popup = UIManager::Instance()->OpenPopup<T>(Layer);
	Fill(popup, std::forward<A>(what)...);
	return popup;
}

/// Closes the popup that this component belongs to, also one that the player couldn't close.
void ClosePopupOf(const Component &part);

void Toast(Key key, const auto &...args)
{
	UIManager::Instance()->ShowToastPopup(Lang(key, args...));
}

/// A question, of whose answers only yes leads anywhere.
void Confirm(const std::string &title, const std::string &question, Callback<> onYes);
/// What the question mark of a screen tells.
void ShowHelp(Key key);
/// What an answer has brought, when it has brought anything. `onClosed` runs in either case.
void ShowAcquired(const Gains &gains, Callback<> onClosed = {}, UILayer layer = UILayer::ModalLayer);
/// The same where mithril or soul stones alone are not worth a popup.
void ShowAcquiredIfReward(const Gains &gains, Callback<> onClosed = {});

} // namespace Tavro
