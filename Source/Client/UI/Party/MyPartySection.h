#pragma once

#include "Client/UI/Party/PartyLogElem.h"
#include "Client/UI/Party/PartyMemberCard.h"
#include "Client/UI/Screens/Rows.h"
#include "Engine/UI/ScrollArea.h"

namespace Tavro {

/// Marks the empty slot at the end of a party.
class PartyInviteElem : public Component {
public:
	void Describe(Description &d) override;
};

/// The player's own party: its members, what they have done, and its history. It follows the player's state.
class MyPartySection : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Invalidate();
	void AddPartyLog(const PartyLogMessage &message);
	/// Scrolls to the newest line.
	void ResetLogScroll();
	void UpdatePartyProcess();
	/// 0 when the player is not in the party's record.
	uint64_t GetMyJoinTime() const;

	void OnExit();
	void OnInviteMessage();
	void OnInviteMember();
	void OnInfoButton();
	void OnProgressInfo();

	Ref<TavroText> PartyName, PartyId;
	Ref<Object> PrivateIcon, Content, PartyLogContent, InvitationButton, ExitButton;
	/// The counters of challenges, hunts and danger, in this order.
	std::vector<Ref<PartyProcessElem>> Progress;
	Ref<PartyMemberCard> MemberInfo;
	Ref<PartyInviteElem> InviteElem;
	Ref<ScrollArea> PartyLogRect;
	Ref<Tavro::PartyLogElem> PartyLogElem;

private:
	void ShowMembers(const RecordList<Protocol::MemberInfo> &members);

	Record<DBParty> _party;
	bool _isLeader = false, _isManager = false;
	Rows<PartyMemberCard> _members;
	Rows<Tavro::PartyLogElem> _partyLogElems;
	Errand _errand;
};

/// The party of another player, only to be looked at.
class UserPartySection : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const Protocol::UserCharacterInfo *userCharacterInfo);
	const DBCharacter *GetLeader() const;
	/// Hides the counters: the server sends them only for the player's own party.
	void UpdatePartyProcess();

	Ref<TavroText> PartyName, PartyId, PartyMessage;
	std::vector<Ref<PartyProcessElem>> Progress;
	Ref<Object> Content;
	Ref<PartyMemberCard> MemberInfo;
	Ref<PartyInviteElem> InviteElem;

private:
	Record<DBParty> _party;
	std::vector<DBCharacter> _memberCharacters;
	Rows<PartyMemberCard> _members;
};

} // namespace Tavro
