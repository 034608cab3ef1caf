#pragma once

#include "Client/UI/Party/PartyInfoElem.h"
#include "Client/UI/Party/PartyMemberCard.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro::Protocol {
class PartyInviteInfo;
}

namespace Tavro {

/// One party that asks the player to join, with its members.
class InvitePartyElem : public Component {
public:
	void Describe(Description &d) override;

	/// `callback` receives whether the player has accepted.
	void Invalidate(const Protocol::PartyInviteInfo &party, Callback<bool> callback);
	void OnAccept();
	void OnReject() { Answer(false); }

	Ref<PartyInfoElem> CurrentParty;
	Ref<Object> Content;
	Ref<PartyMemberCard> MemberInfo;

private:
	void Answer(bool accept);

	std::string _partyInviteId;
	Record<DBParty> _party;
	Rows<PartyMemberCard> _members;
	Callback<bool> _callback;
	Errand _errand;
};

/// The invitations that the player has got.
class PartyInvitationsPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// Requests the list again.
	void Invalidate() override;
	void OnMemberUpdate(bool accept)
	{
		if(accept)
			Close();
		else
			Invalidate();
	}

	Ref<Object> Content, NoInvitationsMessage;
	Ref<InvitePartyElem> PartyElem;

private:
	Rows<InvitePartyElem> _partyList;
	Errand _errand;
};

} // namespace Tavro
