#include "ChatUserMenu.h"

#include "Client/UI/Chat/ChatCell.h"
#include "Client/UI/Social/SocialHelper.h"

namespace Tavro {

DESCRIBE(ChatUserMenu, TavroView, Frame, CharacterImageLabel, RequestFriendButton, BlockButton, ReportButton, OnClickInfoButton,
         OnClickRequestFriendButton, OnClickBlockButton, OnClickReportButton, OnClickDisabledRequestFriendButton,
         OnClickDisabledBlockButton, OnClickDisabledReportButton, OnClickBackCover)

bool ChatUserMenu::IsMyMessage() const
{
	return UserManager::Instance()->IsMe(MessageCharacterId());
}

bool ChatUserMenu::IsFriendMessage() const
{
	return UserManager::Instance()->IsFriend(MessageCharacterId());
}

void ChatUserMenu::Invalidate(const ChattingMessage &message)
{
	const UserManager &user = *UserManager::Instance();
	_chattingMessage = message;
	CharacterImageLabel.If([&](TavroImageLabel &label) {
		label.SetLabelText(ColoredNickname(message, user.IsMyPartyMember(message.CharacterId)));
		label.SetSubSprite(GetClassEmblem(message.Uid, message.CharacterGrade));
	});
	SetInteractable(RequestFriendButton, !IsMyMessage() && !IsFriendMessage());
	SetInteractable(BlockButton, !IsMyMessage());
	SetInteractable(ReportButton, !IsMyMessage() && !user.ReportedCharacterId.contains(message.CharacterId));
}

void ChatUserMenu::SetMenuPosition(Ref<Object> target, AnchorPresets anchor, PivotPresets pivot, float x, float y,
                                   bool setAsChild)
{
	RectTransformExtensions::SetRelatedPosition(Frame, target, anchor, pivot, x, y, setAsChild);
}

// The menu is hidden before any answer comes, so its requests are no errands: `UserManager` shows their outcome.

void ChatUserMenu::RequestUserInfo(const std::string &targetCharacterId)
{
	UserManager::Instance()->RequestCharacterInfo(targetCharacterId);
	Hide();
}

void ChatUserMenu::Ask(Key title, Key question, Callback<> onYes) const
{
	Confirm(Lang(title), Lang(question, Letters::Plain(_chattingMessage.Nickname)), std::move(onYes));
}

void ChatUserMenu::OnClickRequestFriendButton()
{
	Ask("lang.friend.request.list", "lang.friend.desc.request",
	    {this, [id = MessageCharacterId()] { UserManager::Instance()->RequestFriendRequest(id); }});
}

void ChatUserMenu::OnClickBlockButton()
{
	if(!IsMyMessage())
		Ask("lang.chat.block", "lang.chat.desc.block",
		    {this, [id = MessageCharacterId()] { UserManager::Instance()->BlockCharacter(id); }});
}

void ChatUserMenu::OnClickReportButton()
{
	const auto report = [this, id = MessageCharacterId(), type = _chattingMessage.ChattingType] {
		UserManager &user = *UserManager::Instance();
		user.ReportCharacter(id, user.GetReportContent(id, type).value_or(""));
		SetInteractable(ReportButton, false);
	};
	if(!IsMyMessage())
		Ask("lang.chat.declaration", "lang.chat.desc.declaration", {this, report});
}

void ChatUserMenu::OnClickDisabledRequestFriendButton()
{
	Toast("lang.toast.chat.friend.self");
}

void ChatUserMenu::OnClickDisabledBlockButton()
{
	Toast("lang.toast.chat.blacklist.self");
}

void ChatUserMenu::OnClickDisabledReportButton()
{
	Toast("lang.toast.chat.report.self");
}

} // namespace Tavro
