/*
 * Finds its label at the first update, keeps it, and replaces its text with the one for Uid.
 */
#include "LocalizedText.h"

#include "GameDataManager/Tables/TextDataManager.h"

namespace Tavro {

DESCRIBE(LocalizedText, Component, Uid)

std::string LocalizedText::Text() const
{
	// Empty until an update has found a label.
	return _uiText ? _uiText->Text() : std::string();
}

void LocalizedText::UpdateUIText()
{
	if(!_uiText)
		_uiText = Owner().Get<Label>();
	// The label's present text goes along with the lookup. Without a Uid it is marked instead:
	// "Start" becomes "$Start".
	_uiText.If([this](Label &label) { label.SetText(Uid ? TextDataManager::GetText(Uid, label.Text()) : "$" + label.Text()); });
}

} // namespace Tavro
