/*
 * Passes a choice in the attribute toggle group on to the page that owns the filter, after closing
 * the panel and renaming the button.
 */
#include "AttributeFilterPage.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(AttributeFilterPage, TavroView, AttributeFilter, Chosen, Toggle)

void AttributeFilterPage::OnCreate()
{
	if(!AttributeFilter)
		return;
	// Done before the handler is attached, so the preselection isn't reported as a choice.
	AttributeFilter->SetSelectedIndex(0);
	AttributeFilter->OnToggled = {this, [this](int index, TavroToggle &toggle) { OnAttributeChanged(index, toggle); }};
}

void AttributeFilterPage::OnAttributeChanged(int selectedIndex, TavroToggle &toggle)
{
	Hide();
	SetText(Chosen, TextDataManager::GetAttributeFilterText(uint32_t(selectedIndex)));
	OnChanged(selectedIndex, toggle);
}

} // namespace Tavro
