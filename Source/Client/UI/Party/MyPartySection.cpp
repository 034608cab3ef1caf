#include "MyPartySection.h"

#include "Client/UI/Party/PartyInvitationsPopup.h"
#include "Client/UI/Party/PartyInvitePopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Rules/Parties.h"

namespace Tavro {

DESCRIBE(PartyInviteElem, Component)
DESCRIBE(MyPartySection, Component, PartyName, PartyId, PrivateIcon, Content, PartyLogContent, InvitationButton, ExitButton,
         Progress, MemberInfo, InviteElem, PartyLogRect, PartyLogElem, OnExit, OnInviteMessage, OnInviteMember, OnInfoButton,
         OnProgressInfo)
DESCRIBE(UserPartySection, Component, PartyName, PartyId, PartyMessage, Progress, Content, MemberInfo, InviteElem)

void MyPartySection::OnEnable()
{
	UserManager &user = *UserManager::Instance();
	user.OnPartyUpdate.Add({WhileEnabled(), [this](const auto &) { Invalidate(); }});
	user.OnMemberInfoUpdated.Add({WhileEnabled(), [this](const auto &, const auto &) { Invalidate(); }});
	user.OnPartyLogUpdate.Add({WhileEnabled(), [this](const PartyLogMessage &message) { AddPartyLog(message); }});
	if(_party)
		Invalidate();
	ResetLogScroll();
	// The server doesn't announce when the companions were last seen.
	if(user.MemberInfos.size() > 1)
		user.OnUpdatePartyMember();
}

void MyPartySection::Invalidate()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.Party)
		return TavroLog::LogError("Fail to get Party Info");
	_party = user.Party;
	_isLeader = UserManager::CheckPartyLeader(user.CharacterId, _party.get());
	_isManager = UserManager::CheckPartyManager(user.CharacterId, _party.get());
	SetActive(PrivateIcon, _party->ExposeType() == "PET_Private");
	SetText(PartyName, GetName(*_party));
	SetLang(PartyId, "lang.party.id", _party->Id());
	SetActive(ExitButton, user.MemberInfos.size() > 1);
	SetActive(InvitationButton, user.MemberInfos.size() < 2);
	ShowMembers(user.MemberInfos);

	_partyLogElems.Clear(PartyLogElem);
	for(const PartyLogMessage &message : user.PartyLogs())
		AddPartyLog(message);
	UpdatePartyProcess();
	InvokeAfter(&MyPartySection::ResetLogScroll, .5f);
}

void MyPartySection::ShowMembers(const RecordList<Protocol::MemberInfo> &members)
{
	// The party's record changes with every stage. The cards stay then, and with them the menu that the player has open.
	const auto isShown = [](const auto &card, const auto &member) {
		return card && card->CharacterId() == member->Character().Dbid();
	};
	if(!std::equal(_members.begin(), _members.end(), members.begin(), members.end(), isShown))
		_members.Rebuild(
		    MemberInfo, members, [](auto &, auto &) {}, Content);
	for(size_t i = 0; i < members.size(); ++i)
		Fill(_members[i], _party, members[i], nullptr, i == 0);
	SetActive(InviteElem, (_isLeader || _isManager) && members.size() < 4);
	InviteElem.If([](PartyInviteElem &place) { place.Owner().PlaceLast(); });
}

void MyPartySection::AddPartyLog(const PartyLogMessage &message)
{
	if(const auto row = _partyLogElems.Add(PartyLogElem, PartyLogContent); row && !row->Invalidate(message))
		row->Owner().DestroyNow();
	ResetLogScroll();
}

void MyPartySection::ResetLogScroll()
{
	PartyLogRect.If([](ScrollArea &log) { log.SetNormalizedPosition({0, 0}); });
}

void MyPartySection::UpdatePartyProcess()
{
	const Callback<> tellMore{this, [this] { OnProgressInfo(); }};
	if(!PartyProcessElem::ShowCounts(Progress, "party", tellMore) || Progress.size() < 3)
		return;
	SetActive(Progress[2], true);
	Fill(Progress[2], uint32_t(DangerGradeElem::Grade()), tellMore);
}

uint64_t MyPartySection::GetMyJoinTime() const
{
	if(_party)
		for(const PartySlot &slot : GetSlots(*_party))
			if(UserManager::Instance()->IsMe(slot.CharacterId))
				return slot.JoinTimestamp;
	return 0;
}

void MyPartySection::OnExit()
{
	if(_isLeader)
		return Toast("lang.toast.party.quit.leader.fail");
	const auto leave = [this] { _errand.Send(OwnRequest<Protocol::ReqPartyLeave>(), [this](const auto &) { Invalidate(); }); };
	const bool isNew = _party && JoinedJustNow(*_party, UserManager::Instance()->CharacterId);
	Confirm("", isNew ? Lang("lang.party.desc.out.limit") : Lang("lang.party.desc.out"), {this, leave});
}

void MyPartySection::OnInviteMessage()
{
	PopUp<PartyInvitationsPopup>();
}

void MyPartySection::OnInviteMember()
{
	PopUp<PartyInvitePopup>();
}

void MyPartySection::OnInfoButton()
{
	ShowHelp("lang.party.desc.info");
}

void MyPartySection::OnProgressInfo()
{
	PopUp<PartyProgressPopup>();
}

void UserPartySection::Invalidate(const Protocol::UserCharacterInfo *userCharacterInfo)
{
	if(!userCharacterInfo)
		return;
	if(!userCharacterInfo->HasParty())
		return TavroLog::LogError("Fail to get Party Info");
	_party = std::make_shared<DBParty>(userCharacterInfo->Party());
	_memberCharacters.assign(userCharacterInfo->Members().begin(), userCharacterInfo->Members().end());
	SetText(PartyName, GetLeader() ? GetName(*_party) : _party->Name());
	SetText(PartyMessage, GetDesc(*_party));
	SetText(PartyId, TavroString::Format("ID : #{0}", _party->Id()));
	_members.Rebuild(
	    MemberInfo, _memberCharacters,
	    [this](PartyMemberCard &card, const DBCharacter &member) { card.Invalidate(_party, member, {}, _members.size() == 1); },
	    Content);
	UpdatePartyProcess();
}

const DBCharacter *UserPartySection::GetLeader() const
{
	for(const DBCharacter &member : _memberCharacters)
		if(member.Dbid() == _party->CaptainCharacterId())
			return &member;
	return nullptr;
}

void UserPartySection::UpdatePartyProcess()
{
	for(const auto &counter : Progress)
		SetActive(counter, false);
}

} // namespace Tavro
