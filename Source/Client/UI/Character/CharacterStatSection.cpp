#include "CharacterStatSection.h"

#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Character/CharacterUpgradeSection.h"
#include "Client/UI/Character/StatSetupSection.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"

namespace Tavro {

DESCRIBE(CharacterStatSection, Component, StatSection, UpgradeSection, Group, OnTab, OnBackButton)

void CharacterStatSection::Invalidate(Ref<CharacterBackground> modelView, Callback<> callback)
{
	_modelView = modelView;
	_callback = std::move(callback);
	if(StatSection)
		StatSection->UpdateStatEvent = {this, [this] { OnBackButton(); }};
	Group.If([](TavroToggleGroup &tabs) { tabs.SetSelectedIndex(0); });
	OnTab(0);
}

void CharacterStatSection::OnTab(int index)
{
	const bool isTalents = index == 0;
	// Show the new tab before hiding the old one: otherwise the navigation bar appears for a moment.
	if(isTalents) {
		SetActive(StatSection, true);
		SetActive(UpgradeSection, false);
		Fill(StatSection);
	}
	else {
		SetActive(UpgradeSection, true);
		SetActive(StatSection, false);
		Fill(UpgradeSection, _modelView);
	}
	_modelView.If([=](CharacterBackground &stage) { stage.SetBlur(isTalents); });
}

void CharacterStatSection::OnBackButton()
{
	if(UpgradeSection && UpgradeSection->IsActiveAndEnabled() && UpgradeSection->IsCelebrating())
		return;
	_callback();
	Owner().SetActive(false);
}

} // namespace Tavro
