#pragma once

#include "Client/UI/Party/PartyAdventureProgress.h"
#include "Client/UI/Party/PartyMemberPortrait.h"

namespace Tavro::Protocol {
class PartySuggest;
}

namespace Tavro {

/// One party in a list, or at the head of its details.
class PartyInfoElem : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const Protocol::PartySuggest &suggest);
	/// Shows the party without its members.
	void Invalidate(const DBParty &party);
	/// Null when no suggestion is shown.
	const DBCharacter *GetLeader() const;
	/// A null character leaves the place empty.
	void SetMember(int index, const DBCharacter *character);
	/// Opens the party's details for a player who is free to join.
	void OnClick();

	Ref<Object> PrivateImage;
	Ref<TavroText> PartyName, PartyOption, Description;
	Ref<PartyAdventureProgress> Progress;
	Ref<OnlineIndicator> Online;
	std::vector<Ref<PartyMemberSmall>> PartyMembers;

private:
	Record<Protocol::PartySuggest> _suggest;
	DBParty _party;
};

} // namespace Tavro
