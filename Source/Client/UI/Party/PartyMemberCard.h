#pragma once

#include "Client/UI/Party/PartyAdventureProgress.h"
#include "Client/UI/Party/PartyMemberPortrait.h"
#include "Client/UI/Party/PartyProgressPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro::Protocol {
class PartyCharacterSuggest;
class PartyVolunteerInfo;
} // namespace Tavro::Protocol

namespace Tavro {

class ContextMenuPopup;

namespace PartyInfo {

/// The card of one character in the screens of parties and notes: a member, a friend, somebody to invite, or somebody who
/// asks to join. Each screen's template has the parts that it needs.
/// Not to be confused with `Tavro::PartyMemberInfo` (Game/User/Loadouts/PartyMemberInfo.h), a member's skills and relics.
class PartyMemberInfo : public Component {
public:
	/// Receives the id of the card's character after an action on it.
	using OnChanged = Callback<const std::string &>;

	void Describe(Description &d) override;
	void OnDestroy() override;

	/// Shows a member with the full record that the touch menu needs.
	void Invalidate(Record<DBParty> party, Record<Protocol::MemberInfo> memberInfo, OnChanged callback, bool firstElement);
	/// A member of somebody else's party.
	void Invalidate(Record<DBParty> party, const DBCharacter &character, OnChanged callback, bool firstElement);
	void Invalidate(const Protocol::FriendInfo *friendInfo, OnChanged callback, bool firstElement);
	void Invalidate(const Protocol::PartyCharacterSuggest &suggest);
	void Invalidate(const Protocol::PartyVolunteerInfo &applicant, OnChanged callback);
	const std::string &CharacterId() const { return _character.Dbid(); }

	void OnTouch();
	void OnInvite();
	void OnNoteButton();
	void OnSucceedLeader();
	void OnRequestAccept();
	void OnRequestReject() { Answer(false); }
	void OnProgressInfo();

	Ref<PartyMemberPortrait> Portrait;
	Ref<TavroText> Name, CombatPoint, PartyName;
	Ref<OnlineIndicator> Online;
	Ref<Object> PartyLeader, PartyManager, ButtonSucceedLeader, InviteButton, AcceptButton, RejectButton, NoteButton, TitleBanner;
	Ref<Image> TopDeco, BottomDeco;
	/// The counters of challenges and hunts, in this order.
	std::vector<Ref<PartyProcessElem>> Progress;
	Ref<PartyAdventureProgress> AdventureProgress;
	bool UseContextMenu = true;

private:
	/// Fills the parts that all kinds of cards have.
	void Take(Record<DBParty> party, const DBCharacter &character, OnChanged callback);
	/// Shows the counters, clears the adventure progress, and hides the separator above the first card.
	void ShowStanding(bool firstElement);
	/// Shows these of the card's four buttons, and hides the others.
	void ShowButtons(std::initializer_list<Ref<Object>> shown);
	void ShowGuildInfo();
	void ShowCharacterInfo();
	void ShowLeaderMark();
	void UpdatePartyProcess();
	void ShowActiveTimeInfo();
	void ShowSucceedLeaderButton();

	void DoAccept() { Answer(true); }
	void Answer(bool accept);
	void OnMemberUpdate();
	void OnContextClosed() { _contextMenu = nullptr; }
	void CloseContextMenu();
	/// The nickname, escaped for use in a text with markup.
	std::string Nickname() const { return Letters::Plain(_character.Nickname()); }

	DBCharacter _character;
	Record<DBParty> _party;
	Record<Protocol::MemberInfo> _memberInfo;
	Record<Protocol::PartyVolunteerInfo> _volunteer;
	OnChanged _callback;
	bool _invited = false;
	Ref<ContextMenuPopup> _contextMenu;
	Errand _errand;
};

} // namespace PartyInfo

using PartyMemberCard = PartyInfo::PartyMemberInfo;

} // namespace Tavro
