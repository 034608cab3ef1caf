#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

class MyPartySection;
class PartyListSection;
class PartySetupSection;

/// The player's party, the search for another one, and its settings.
class PartyInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// Opens on the tab of the player's party.
	void Invalidate() override;
	void ShowMyParty();
	void ShowPartyList();
	void ShowSetup();

	void OnTabMyParty(bool set);
	void OnTabPartyList(bool set);
	void OnTabSetup(bool set);
	void OnSetupChanged() { Invalidate(); }
	void OnInviteMessage();
	void OnCloseButton() { Close(); }

	Ref<Toggle> MyPartyTab, PartyListTab, SetupTab;
	Ref<Object> InviteMessageButton;
	Ref<Tavro::MyPartySection> MyPartySection;
	Ref<Tavro::PartyListSection> PartyListSection;
	Ref<Tavro::PartySetupSection> PartySetupSection;

private:
	void ShowOnly(const AnyRef &section);
};

} // namespace Tavro
