/*
 * Shared helpers that open, close and chain popups through `UIManager`.
 */
#include "Popups.h"

#include "Client/UI/Rewards/ItemAcquirementPopup.h"

namespace Tavro {

void ClosePopupOf(const Component &part)
{
	// Does nothing when no modal popup lies above the component.
	part.Owner().Above<ModalPopup>().If([](ModalPopup &popup) { popup.Close(); });
}

void Confirm(const std::string &title, const std::string &question, Callback<> onYes)
{
	UIManager &screens = *UIManager::Instance();
	// Any result other than yes ends the question without a call.
	screens.ShowMessageBox(title, question, {&screens, [onYes = std::move(onYes)](MessagePopupResult result) {
		                                         if(result == MessagePopupResult::Yes)
			                                         onYes();
	                                         }});
}

void ShowHelp(Key key)
{
	UIManager::Instance()->ShowHelpPopup(Lang("lang.common.help.info"), Lang(key));
}

void ShowAcquired(const Gains &gains, Callback<> onClosed, UILayer layer)
{
	// No gains and a popup that could not be opened take the same path: `onClosed` runs at once,
	// so a caller's next step is not lost.
	const auto popup = gains.List().empty() ? nullptr : UIManager::Instance()->OpenPopup<ItemAcquirementPopup>(layer);
	if(popup)
		popup->Invalidate(gains, std::move(onClosed));
	else
		onClosed();
}

void ShowAcquiredIfReward(const Gains &gains, Callback<> onClosed)
{
	if(ItemAcquirementPage::HasReward(gains))
		ShowAcquired(gains, std::move(onClosed));
	else
		onClosed();
}

} // namespace Tavro
