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
	/// Without its members.
	void Invalidate(const DBParty &party);
	/// None without a suggestion.
	const DBCharacter *GetLeader() const;
	/// None leaves the place empty.
	void SetMember(int index, const DBCharacter *character);
	/// Tells more, to a player who is free to join.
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
