#include "ItemAcquirementPopup.h"

#include "Client/Managers/UIManager.h"

namespace Tavro {

DESCRIBE(ItemAcquirementPopup, TavroPopup, AcquirementPage)

void ItemAcquirementPopup::Invalidate(const Gains &gains, TavroType::FunctionNoParam callback)
{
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

/// What a touched slot has opened lies on the popup; a tooltip below it is somebody else's.
static void CloseTooltipOn(const ModalPopup &modal)
{
	UIManager &screens = *UIManager::Instance();
	for(const char *kind : {"ItemTooltip", "SkillTooltip", "EquipInfoPopup", "RewardDetailPopup"})
		if(const Ref<Object> tooltip = screens.FindModal(kind, modal.SceneType, modal.Layer);
		   tooltip && tooltip->Get<ModalPopup>()->ModalIndex > modal.ModalIndex)
			screens.ClosePopup(tooltip);
}

void ItemAcquirementPopup::Close()
{
	if(std::exchange(_isClosing, true))
		return;
	if(Modal())
		CloseTooltipOn(*Modal());
	std::exchange(_callback, {})();
	AcquirementPage.If([](ItemAcquirementPage &page) { page.Hide(); });
	InvokeAfter(&ItemAcquirementPopup::BaseClose, ItemAcquirementPage::HideTime);
}

void ItemAcquirementPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	// The back key closes it without asking.
	std::exchange(_callback, {})();
	TavroPopup::OnHide(callback);
}

} // namespace Tavro
