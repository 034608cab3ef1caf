/*
 * Wraps the acquirement page in a popup, handing it the gains, the texts and the height. Closing
 * runs through Close or OnHide, and both take the callback out of _callback before calling it, so
 * it cannot run twice.
 */
#include "ItemAcquirementPopup.h"

#include "Client/UI/Popup/ModalPopup.h"

namespace Tavro {

DESCRIBE(ItemAcquirementPopup, TavroPopup, AcquirementPage)

void ItemAcquirementPopup::Invalidate(const Gains &gains, TavroType::FunctionNoParam callback)
{
	// Filling the popup again without a callback keeps the earlier one.
	if(callback)
		_callback = std::move(callback);
	AcquirementPage.If([&](ItemAcquirementPage &page) {
		page.SetLayer(Modal() ? Modal()->Layer : Layer);
		page.Invalidate(gains);
	});
}

void ItemAcquirementPopup::SetTitleText(const std::string &text)
{
	AcquirementPage.If([&](ItemAcquirementPage &page) { page.SetTitleText(text); });
}
void ItemAcquirementPopup::SetGuideText(const std::string &text)
{
	AcquirementPage.If([&](ItemAcquirementPage &page) { page.SetGuideText(text); });
}
void ItemAcquirementPopup::SetOneLineGuideText(const std::string &text)
{
	AcquirementPage.If([&](ItemAcquirementPage &page) { page.SetOneLineGuideText(text); });
}
void ItemAcquirementPopup::SetHeight(int height)
{
	AcquirementPage.If([=](ItemAcquirementPage &page) { page.SetHeight(height); });
}

void ItemAcquirementPopup::Close()
{
	// The flag stays set from the first call on, so a second touch during the closing animation
	// returns here.
	if(std::exchange(_isClosing, true))
		return;
	AcquirementPage.If([](ItemAcquirementPage &page) { page.HideTooltip(); });
	std::exchange(_callback, {})();
	AcquirementPage.If([](ItemAcquirementPage &page) { page.Hide(); });
	// Waits as long as the page does before it hides itself.
	InvokeAfter(&ItemAcquirementPopup::BaseClose, ItemAcquirementPage::HideTime);
}

void ItemAcquirementPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	// The back key closes it without asking.
	std::exchange(_callback, {})();
	TavroPopup::OnHide(callback);
}

} // namespace Tavro
