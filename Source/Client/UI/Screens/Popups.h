#pragma once

#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"

// Helpers for the popups that nearly every screen opens.

namespace Tavro {

class Gains;

/// Opens a popup over the current scene and passes the arguments to its `Invalidate`: `PopUp<MailDetailPopup>(mail)`.
/// Absent when it cannot be created.
template <class T, UILayer Layer = UILayer::ModalLayer, class... A> Ref<T> PopUp(A &&...what)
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

/// A yes/no message box with a callback for yes.
void Confirm(const std::string &title, const std::string &question, Callback<> onYes);
/// Shows the help popup of a screen's question mark button.
void ShowHelp(Key key);
/// Shows the rewards of an answer, if it has any. `onClosed` runs in either case.
void ShowAcquired(const Gains &gains, Callback<> onClosed = {}, UILayer layer = UILayer::ModalLayer);
/// Like `ShowAcquired`, but shows no popup for mithril or soul stones alone.
void ShowAcquiredIfReward(const Gains &gains, Callback<> onClosed = {});

} // namespace Tavro
