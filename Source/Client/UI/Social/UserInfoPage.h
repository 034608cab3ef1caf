#pragma once

#include "Client/UI/Party/PartyAdventureProgress.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

class UserInfoSection;

/// The first page about another player: the character, how far it has come, and the ways to get in touch.
class UserInfoPage : public TavroView {
public:
	void Describe(Description &d) override;

	using TavroView::Invalidate;
	void Invalidate(Record<Protocol::UserCharacterInfo> info);

	void OnClickFriendButton();
	void OnClickPartyButton();
	void OnClickDisabledPartyButton();
	void OnClickNoteButton();
	void OnClickDisabledNoteButton();

	Ref<Tavro::UserInfoSection> UserInfoSection;
	Ref<PartyAdventureProgress> AdventureProgress;
	Ref<TavroText> PartyName;
	Ref<TavroButton> FriendButton, PartyButton, NoteButton;
	Ref<TavroImage> FriendIcon, PartyIcon, NoteIcon;

private:
	void InvalidateButtons(const Protocol::UserCharacterInfo &info);
	const std::string &ShownId() const;

	Record<Protocol::UserCharacterInfo> _userCharacterInfo;
	Errand _invitation;
};

} // namespace Tavro
