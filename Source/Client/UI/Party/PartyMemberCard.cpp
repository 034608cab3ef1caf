/*
 * Fills one card for a character from five kinds of source and carries out the actions offered on
 * it. Each Invalidate overload, once its input is accepted, goes through Take, which stores the
 * party, character and callback before the drawing helpers read them, and then sets the extras of
 * its kind. Requests go out through one Errand. Taking over the leadership and answering an
 * applicant end in OnMemberUpdate, which tells the card's owner, while an invitation changes just
 * the card itself. The touch menu is a separate popup, and the card keeps a reference to it so
 * that it can close it.
 */
#include "PartyMemberCard.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Party/ContextMenuPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(PartyMemberCard, Component, Portrait, Name, CombatPoint, PartyName, Online, PartyLeader, PartyManager,
         ButtonSucceedLeader, InviteButton, AcceptButton, RejectButton, NoteButton, TitleBanner, TopDeco, BottomDeco, Progress,
         AdventureProgress, UseContextMenu, OnTouch, OnInvite, OnNoteButton, OnSucceedLeader, OnRequestAccept, OnRequestReject)

// ---- Whom it shows

void PartyMemberCard::Invalidate(Record<DBParty> party, Record<MemberInfo> memberInfo, OnChanged callback, bool firstElement)
{
	if(!memberInfo)
		return TavroLog::LogError("MemberInfo null");
	_memberInfo = std::move(memberInfo);
	// The parameter has been moved from, so the character must be read through the field.
	Take(std::move(party), _memberInfo->Character(), std::move(callback));
	ShowStanding(firstElement);
	// Has to follow Take, which hides this button for every kind of card.
	ShowSucceedLeaderButton();
}

void PartyMemberCard::Invalidate(Record<DBParty> party, const DBCharacter &character, OnChanged callback, bool firstElement)
{
	Take(std::move(party), character, std::move(callback));
	ShowStanding(firstElement);
	ShowButtons({});
	SetActive(TitleBanner, firstElement);
}

void PartyMemberCard::Invalidate(const FriendInfo *friendInfo, OnChanged callback, bool firstElement)
{
	if(!friendInfo)
		return TavroLog::LogError("friendInfo null");
	Take(nullptr, friendInfo->Character(), std::move(callback));
	ShowStanding(firstElement);
}

void PartyMemberCard::Invalidate(const PartyCharacterSuggest &suggest)
{
	// A card that is used again for another character must be able to invite once more.
	_invited = false;
	Take(nullptr, suggest.Character(), {});
	Fill(AdventureProgress, suggest.Adventure());
	ShowButtons({InviteButton});
	SetActive(TitleBanner, false);
}

void PartyMemberCard::Invalidate(const PartyVolunteerInfo &applicant, OnChanged callback)
{
	// The card keeps its own copy because OnRequestAccept and Answer read the applicant much
	// later, when a button is touched.
	_volunteer = std::make_shared<PartyVolunteerInfo>(applicant);
	Take(nullptr, applicant.Character(), std::move(callback));
	Fill(AdventureProgress, applicant.Adventure());
	ShowButtons({AcceptButton, RejectButton});
	SetActive(TitleBanner, false);
}

void PartyMemberCard::Take(Record<DBParty> party, const DBCharacter &character, OnChanged callback)
{
	_party = std::move(party);
	_character = character;
	_callback = std::move(callback);
	ShowGuildInfo();
	ShowCharacterInfo();
	ShowLeaderMark();
	ShowActiveTimeInfo();
	SetActive(ButtonSucceedLeader, false);
}

void PartyMemberCard::ShowStanding(bool firstElement)
{
	UpdatePartyProcess();
	AdventureProgress.If([](PartyAdventureProgress &progress) { progress.Clear(); });
	Tavro::SetEnabled(TopDeco, !firstElement);
}

void PartyMemberCard::ShowButtons(std::initializer_list<Ref<Object>> shown)
{
	// The count serves as a flag, 0 or 1: for {AcceptButton, RejectButton} those two turn on,
	// while InviteButton and NoteButton turn off.
	for(const Ref<Object> &button : {InviteButton, NoteButton, AcceptButton, RejectButton})
		SetActive(button, std::ranges::count(shown, button));
}

void PartyMemberCard::ShowGuildInfo()
{
	SetText(PartyName, "");
}

void PartyMemberCard::ShowCharacterInfo()
{
	if(!GameDataManager::GetData<GameData::CharacterInfoSpec>(_character.Uid()))
		return TavroLog::LogError("Fail to get CharacterInfoSpec {0}", _character.Uid());
	SetText(Name, _character.Nickname());
	Fill(Portrait, &_character);
	SetText(CombatPoint, std::to_string(_character.CombatPoint()));
}

void PartyMemberCard::ShowLeaderMark()
{
	SetActive(PartyLeader, UserManager::CheckPartyLeader(CharacterId(), _party.get()));
	SetActive(PartyManager, UserManager::CheckPartyManager(CharacterId(), _party.get()));
}

void PartyMemberCard::UpdatePartyProcess()
{
	PartyProcessElem::ShowCounts(Progress, CharacterId(), {this, [this] { OnProgressInfo(); }});
}

void PartyMemberCard::ShowActiveTimeInfo()
{
	Fill(Online, _character);
}

void PartyMemberCard::ShowSucceedLeaderButton()
{
	const UserManager &user = *UserManager::Instance();
	// Offered when the card's character leads the player's own party but is inactive, so that the
	// player can take over.
	SetActive(ButtonSucceedLeader, !_character.Active() && UserManager::CheckPartyLeader(CharacterId(), _party.get()) &&
	                                   user.IsMyParty(_party->Dbid()));
}

// ---- What can be done with it

void PartyMemberCard::OnMemberUpdate()
{
	// The owner may fill this card anew.
	const OnChanged callback = _callback;
	// The id is copied as well: the receiver gets it by reference, and filling the card anew
	// overwrites _character, which holds the original.
	callback(std::string(CharacterId()));
}

void PartyMemberCard::OnProgressInfo()
{
	PopUp<PartyProgressPopup>(CharacterId());
}

void PartyMemberCard::OnTouch()
{
	if(!UseContextMenu || !_party || !_memberInfo)
		return;
	CloseContextMenu();
	// This asks about the player at the screen, not about the character on the card.
	const bool isLeader = UserManager::CheckPartyLeader(UserManager::Instance()->CharacterId, _party.get());
	_contextMenu =
	    PopUp<ContextMenuPopup>(Owner().Position(), *_party, _memberInfo, isLeader,
	                            Callback<>(this, [this] { OnMemberUpdate(); }), Callback<>(this, [this] { OnContextClosed(); }));
}

void PartyMemberCard::CloseContextMenu()
{
	// The field is emptied before the menu closes, so OnContextClosed has nothing left to undo if
	// closing triggers it, and a second call does nothing.
	std::exchange(_contextMenu, nullptr).If([](ContextMenuPopup &menu) { menu.Close(); });
}

void PartyMemberCard::OnDestroy()
{
	// The menu's callbacks point to this card, so it must not outlive it.
	CloseContextMenu();
}

void PartyMemberCard::OnInvite()
{
	// Set when an invitation succeeds; from then on a touch is answered here without another
	// request.
	if(_invited)
		return Toast("lang.error_code.er_party_invite_duplicated");
	auto request = OwnRequest<ReqPartyJoinInvite>();
	request.SetInviteCharacterId(CharacterId());
	_errand.Send(request, [this](const auto &) {
		_invited = true;
		InviteButton.If([](Object &button) { SetColor(button.Get<Image>(), TavroString::DimmedColor); });
		Toast("lang.party.desc.popup.invite", Nickname());
	});
}

void PartyMemberCard::OnNoteButton()
{
	UIManager::Instance()->ShowNoteWritePopup(CharacterId());
	OnMemberUpdate();
}

void PartyMemberCard::OnSucceedLeader()
{
	const auto takeOver = [this] {
		_errand.Send(OwnRequest<ReqPartyDelegateEmptyCaptain>(), [this](const auto &) {
			Toast("lang.toast.party.leader");
			OnMemberUpdate();
		});
	};
	Confirm("", Lang("lang.party.desc.leader.steal.notice", Nickname()), {this, takeOver});
}

void PartyMemberCard::OnRequestAccept()
{
	if(!_volunteer)
		return;
	const UserManager &user = *UserManager::Instance();
	// An applicant who is level with the player or ahead is accepted at once; one who is behind
	// needs a confirmation. With the applicant at index 5 and the player at 7, the question
	// appears; at 7 and 7 it does not.
	if(user.AdventureChapterIndex(_volunteer->Adventure().MaxChapterUid()) >=
	   user.AdventureChapterIndex(user.AdventureChapterUid))
		return DoAccept();
	Confirm("", Lang("lang.party.desc.chapter.down.notice", Nickname(), Nickname()), {this, [this] { DoAccept(); }});
}

void PartyMemberCard::Answer(bool accept)
{
	// Checked here too, because OnRequestReject comes straight to this method.
	if(!_volunteer)
		return;
	auto request = OwnRequest<ReqPartyJoinRequestAccept>();
	request.SetPartyRequestId(_volunteer->PartyRequest().Dbid());
	request.SetAccept(accept);
	// The choice is captured by value, since the answer arrives after this call has returned.
	_errand.Send(request, [=, this](const auto &) {
		Toast(accept ? Key("lang.party.desc.invite.accept") : Key("lang.party.desc.invite.reject"), Nickname());
		OnMemberUpdate();
	});
}

} // namespace Tavro
