/*
 * Draws one party as a list entry and opens its details on a tap. It keeps its own copy of what it
 * shows: the bare record, and the whole suggestion if it was given one. The overload for a
 * suggestion builds on the one for a record, then adds the members and the leader's online state.
 */
#include "PartyInfoElem.h"

#include "Client/UI/Party/PartyDetailPopup.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Rules/Parties.h"

namespace Tavro {

DESCRIBE(PartyInfoElem, Component, PrivateImage, PartyName, PartyOption, Description, Progress, Online, PartyMembers, OnClick)

void PartyInfoElem::Invalidate(const DBParty &party)
{
	_party = party;
	// Forgets an earlier suggestion, so that GetLeader and OnClick don't use members of another
	// party. The other overload sets _suggest after calling this one for the same reason.
	_suggest = nullptr;
	SetActive(PrivateImage, _party.ExposeType() == "PET_Private");
	SetText(PartyName, _party.CaptainCharacterNickname().empty() ? _party.Name() : GetName(_party));
	SetText(Description, GetDesc(_party));
	// Parties with a password get the same text as free ones, since neither waits for the leader's
	// consent.
	SetLang(PartyOption, GetEntry(_party) == PartyEntry::Request ? Key("lang.party.invitecondtion.leaderinvite")
	                                                             : Key("lang.party.invitecondtion.auto"));
	Fill(Progress, &_party);
	for(const auto &place : PartyMembers)
		SetActive(place, false);
}

void PartyInfoElem::Invalidate(const Protocol::PartySuggest &suggest)
{
	Invalidate(suggest.Party());
	_suggest = std::make_shared<Protocol::PartySuggest>(suggest);
	const DBCharacter *leader = GetLeader();
	if(_party.Name().empty())
		SetText(PartyName, leader ? Lang("lang.party.partyname", leader->Nickname()) : Lang("lang.party.unknown"));
	for(int i = 0; i < suggest.Members().size(); ++i)
		SetMember(i, &suggest.Members()[i]);
	SetActive(Online, leader);
	if(leader)
		Fill(Online, *leader);
}

const DBCharacter *PartyInfoElem::GetLeader() const
{
	// A sole member counts as the leader even if the captain's id differs. The pointer leads into
	// _suggest and lasts only as long as that suggestion is kept.
	if(_suggest)
		for(const DBCharacter &member : _suggest->Members())
			if(_suggest->Members().size() == 1 || member.Dbid() == _party.CaptainCharacterId())
				return &member;
	return nullptr;
}

void PartyInfoElem::SetMember(int index, const DBCharacter *character)
{
	// The cast turns a negative index into a huge one, so this one test covers both ends. Members
	// beyond the available places are left out.
	if(size_t(index) >= PartyMembers.size())
		return;
	SetActive(PartyMembers[index], character);
	if(character)
		Fill(PartyMembers[index], character);
}

void PartyInfoElem::OnClick()
{
	if(!UserManager::Instance()->IsSoloParty)
		return;
	if(_suggest)
		PopUp<PartyDetailPopup>(*_suggest);
	else
		PopUp<PartyDetailPopup>(_party);
}

} // namespace Tavro
