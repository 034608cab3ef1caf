/*
 * Switches between three sections of which one is visible at a time. Opening the popup and
 * choosing a tab both end in the Show methods, which activate a section and then fill it afresh.
 * The setup section gets a callback that leads back to Invalidate, so changed settings return the
 * player to the first tab.
 */
#include "PartyInfoPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Party/MyPartySection.h"
#include "Client/UI/Party/PartyInvitationsPopup.h"
#include "Client/UI/Party/PartyListSection.h"
#include "Client/UI/Party/PartySetupSection.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(PartyInfoPopup, TavroPopup, MyPartyTab, PartyListTab, SetupTab, InviteMessageButton, MyPartySection, PartyListSection,
         PartySetupSection, OnTabMyParty, OnTabPartyList, OnTabSetup, OnInviteMessage, OnCloseButton)

void PartyInfoPopup::Invalidate()
{
	// Set without notifying, so that OnTabMyParty doesn't fill the section in addition to the
	// direct call below.
	MyPartyTab.If([](Toggle &tab) { tab.SetIsOnWithoutNotify(true); });
	ShowMyParty();
	// Invitations from others are offered only while the player has no fellow members: one entry
	// shows the button, two hide it.
	SetActive(InviteMessageButton, UserManager::Instance()->MemberInfos.size() < 2);
}

void PartyInfoPopup::ShowOnly(const AnyRef &section)
{
	SetActive(MyPartySection, section == MyPartySection);
	SetActive(PartyListSection, section == PartyListSection);
	SetActive(PartySetupSection, section == PartySetupSection);
}

void PartyInfoPopup::ShowMyParty()
{
	ShowOnly(MyPartySection);
	Fill(MyPartySection);
}

void PartyInfoPopup::ShowPartyList()
{
	ShowOnly(PartyListSection);
	Fill(PartyListSection);
}

void PartyInfoPopup::ShowSetup()
{
	ShowOnly(PartySetupSection);
	Fill(PartySetupSection, Callback<>(this, [this] { OnSetupChanged(); }));
}

void PartyInfoPopup::OnTabMyParty(bool set)
{
	// The toggle that is being left reports false; acting on that would bring its section back.
	if(set)
		ShowMyParty();
}

void PartyInfoPopup::OnTabPartyList(bool set)
{
	if(set)
		ShowPartyList();
}

void PartyInfoPopup::OnTabSetup(bool set)
{
	if(set)
		ShowSetup();
}

void PartyInfoPopup::OnInviteMessage()
{
	PopUp<PartyInvitationsPopup>();
}

} // namespace Tavro
