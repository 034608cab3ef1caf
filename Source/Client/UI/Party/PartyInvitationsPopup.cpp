/*
 * Lists the parties that have invited the player and sends the answer to each. The popup requests
 * the list and builds a row per invitation, giving each row a callback. A row reports through it
 * once the server has taken its answer: acceptance closes the popup, refusal makes it request the
 * list again.
 */
#include "PartyInvitationsPopup.h"

#include "Client/Managers/RedDotManager.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Engine/UI/CanvasGroup.h"
#include "Rules/Parties.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(InvitePartyElem, Component, CurrentParty, Content, MemberInfo, OnAccept, OnReject)
DESCRIBE(PartyInvitationsPopup, TavroPopup, Content, NoInvitationsMessage, PartyElem)

void InvitePartyElem::Invalidate(const PartyInviteInfo &party, Callback<bool> callback)
{
	_partyInviteId = party.PartyInvite().Dbid();
	// The cards filled below share this copy, so it must be set before the rows are rebuilt.
	_party = std::make_shared<DBParty>(party.Party());
	_callback = std::move(callback);
	Fill(CurrentParty, *_party);
	const auto fill = [this](PartyMemberCard &card, const Protocol::MemberInfo &member) {
		card.Invalidate(_party, std::make_shared<Protocol::MemberInfo>(member), {}, _members.size() == 1);
	};
	_members.Rebuild(MemberInfo, party.MemberInfo(), fill, Content);
}

void InvitePartyElem::OnAccept()
{
	// Accepting asks for confirmation first, while OnReject answers at once.
	Confirm("", Lang("lang.party.desc.join.warning"), {this, [this] { Answer(true); }});
}

void InvitePartyElem::Answer(bool accept)
{
	auto request = OwnRequest<ReqPartyJoinInviteAccept>();
	request.SetPartyInviteId(_partyInviteId);
	request.SetAccept(accept);
	_errand.Send(request, [=, this](const auto &) {
		if(!accept)
			ShowNotice(Lang("lang.party.desc.invite.reject", Letters::Plain(GetName(*_party))));
		// Keep this last: after a refusal the popup clears its rows, this one among them, so the
		// row's fields shouldn't be used afterwards.
		_callback(accept);
	});
}

void PartyInvitationsPopup::Invalidate()
{
	// Removes the old rows before the request, so that an invitation already answered can't be
	// tapped while the new list is on its way.
	_partyList.Clear(PartyElem);
	_errand.Send(OwnRequest<ReqPartyJoinInviteList>(), [this](const ResPartyJoinInviteList &answer) {
		const auto fill = [this](InvitePartyElem &row, const PartyInviteInfo &invitation) {
			row.Invalidate(invitation, {this, [this](bool accept) { OnMemberUpdate(accept); }});
		};
		_partyList.Rebuild(PartyElem, answer.PartyInvites(), fill, Content);
		// Taps before the list came turn away nobody in it.
		Content.If(CanvasGroup::AwaitSight);
		SetActive(NoInvitationsMessage, _partyList.empty());
		// The red dot goes out only when the server has confirmed an empty list, not when the rows
		// are merely cleared above.
		if(_partyList.empty())
			RedDotManager::Instance()->UpdateTag(RedDotTag::PartyInvite, TagStatus(false));
	});
}

} // namespace Tavro
