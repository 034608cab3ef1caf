#pragma once

#include "Client/UI/Party/PartyMemberCard.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

/// Whom the player can write to: the party, then the friends.
class NoteTargetPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// `callback` runs when the popup has closed.
	void Invalidate(Callback<> callback);

	Ref<Object> Content, NoTargetAlert;
	/// The first card of each group carries its heading.
	Ref<PartyMemberCard> TitlePrefab, Prefab, FriendTitlePrefab, FriendPrefab;

private:
	Rows<PartyMemberCard> _members;
};

} // namespace Tavro
