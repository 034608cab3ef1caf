/*
 * Shows another player's character and offers to befriend it, invite it to the party or write to
 * it. Invalidate stores the record and fills the page, then InvalidateButtons works out from the
 * player's own character, account and party which buttons appear and which can be used. The click
 * handlers run later and take the id from the stored record, so they do nothing until there is
 * one.
 */
#include "UserInfoPage.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Character/UserInfoSection.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Rules/Parties.h"

namespace Tavro {

DESCRIBE(UserInfoPage, TavroView, UserInfoSection, AdventureProgress, PartyName, FriendButton, PartyButton, NoteButton,
         FriendIcon, PartyIcon, NoteIcon, OnClickFriendButton, OnClickPartyButton, OnClickDisabledPartyButton, OnClickNoteButton,
         OnClickDisabledNoteButton)

void UserInfoPage::Invalidate(Record<Protocol::UserCharacterInfo> info)
{
	if(!info)
		return;
	// Stored before InvalidateButtons runs, because ShownId reads this member and not the
	// argument.
	_userCharacterInfo = info;
	Fill(UserInfoSection, *info);
	if(info->HasParty())
		SetText(PartyName, GetName(info->Party()));
	Fill(AdventureProgress, info->MaxChapterUid(), info->MaxDungeonUid(), info->MaxStageUid());
	InvalidateButtons(*info);
}

void UserInfoPage::InvalidateButtons(const Protocol::UserCharacterInfo &info)
{
	const UserManager &user = *UserManager::Instance();
	const auto me = user.CurrentCharacter();
	// False as well when there is no current character. That hides all three buttons, and it keeps
	// the test for FriendButton below from reaching into a null `me`.
	const bool isOther = me && !user.IsMe(ShownId()), isFriend = info.IsFriend();
	// An empty id means no party; the check keeps two characters without a party from counting as
	// members of the same one.
	const bool isInSameParty = !info.Party().Dbid().empty() && user.IsMyParty(info.Party().Dbid());
	const bool mayInvite = UserManager::CheckPartyLeader(user.CharacterId, user.Party.get()) ||
	                       UserManager::CheckPartyManager(user.CharacterId, user.Party.get());
	// Another character of the player's own account can't be befriended, though it can still be
	// shown the note button.
	SetActive(FriendButton, isOther && me->UserId() != info.Character().UserId());
	SetActive(PartyButton, isOther && mayInvite && !isInSameParty);
	SetActive(NoteButton, isOther);
	// Strangers see the button disabled, and a tap on it then explains why with a toast.
	SetInteractable(NoteButton, isFriend || isInSameParty);
	// One button serves both directions. The click handler checks IsFriend again, so look and
	// action follow the same flag.
	FriendButton.If([=](TavroButton &button) {
		button.SetTargetSprite({TavroSpriteAtlasType::Common, isFriend ? "btn_orangeS_nor" : "btn_greenS_nor"});
		button.SetLabelLangKey(isFriend ? Key("lang.friend.delete") : Key("lang.friend.request"));
	});
	SetSprite(FriendIcon, isFriend ? "icon_cancelFriend" : "icon_addFriend");
	PartyButton.If([](TavroButton &button) { button.SetTargetSprite({TavroSpriteAtlasType::Common, "btn_greenS_nor"}); });
	SetSprite(PartyIcon, "icon_addParty");
}

const std::string &UserInfoPage::ShownId() const
{
	// Needs a stored record; the click handlers check for one before they call this.
	return _userCharacterInfo->Character().Dbid();
}

void UserInfoPage::OnClickFriendButton()
{
	if(!_userCharacterInfo)
		return;
	// No errands: `UserManager` shows the outcome of both requests.
	if(!_userCharacterInfo->IsFriend())
		return UserManager::Instance()->RequestFriendRequest(ShownId());
	// Ending a friendship is confirmed first, while a friend request goes out at once.
	Confirm(Lang("lang.friend.delete"), Lang("lang.friend.desc.delete"),
	        {this, [this] { UserManager::Instance()->RequestFriendDelete(ShownId()); }});
}

void UserInfoPage::OnClickPartyButton()
{
	if(!_userCharacterInfo)
		return;
	auto request = OwnRequest<Protocol::ReqPartyJoinInvite>();
	request.SetInviteCharacterId(ShownId());
	_invitation.Send(request, [this](const auto &) {
		// Disabled only when the answer has come, so an invitation that failed can be sent again.
		SetInteractable(PartyButton, false);
		Toast("lang.toast.party.invitemessage");
	});
}

void UserInfoPage::OnClickDisabledPartyButton()
{
	Toast("lang.toast.party.invitemessage.disabled");
}

void UserInfoPage::OnClickNoteButton()
{
	if(_userCharacterInfo)
		UIManager::Instance()->ShowNoteWritePopup(ShownId());
}

void UserInfoPage::OnClickDisabledNoteButton()
{
	Toast("lang.toast.mail.send.anonymous");
}

} // namespace Tavro
