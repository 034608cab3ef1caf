#include "NoteWritePopup.h"

#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(NoteMessageElem, Component, SentBubble, ReceivedBubble, SentNickname, SentMessage, ReceivedNickname, ReceivedMessage,
         SentReceiveTime, ReceivedReceiveTime)
DESCRIBE(NoteWritePopup, TavroPopup, NoteRect, Content, InputBox, UnfollowMessage, NoMessage, Prefab, TextInput, OnSend,
         UserScroll)

void NoteMessageElem::Invalidate(const DBNote &note)
{
	const bool isSent = UserManager::Instance()->IsMe(note.SenderCharacterId());
	SetActive(SentBubble, isSent);
	SetActive(ReceivedBubble, !isSent);
	SetText(isSent ? SentNickname : ReceivedNickname, note.SenderNickname());
	SetText(isSent ? SentMessage : ReceivedMessage, note.Message());
	(isSent ? SentReceiveTime : ReceivedReceiveTime).If([&](RemainTime &time) { time.InvalidateElapse(note.SendTimestamp()); });
}

void NoteWritePopup::Invalidate(const std::string &characterId, OnChanged callback)
{
	_friendId = characterId;
	_callback = std::move(callback);
	Refresh();
}

void NoteWritePopup::Refresh()
{
	const UserManager &user = *UserManager::Instance();
	const bool isWritable = user.IsMyPartyMember(_friendId) || user.IsFriend(_friendId);
	SetActive(Prefab, false);
	SetActive(InputBox, isWritable);
	SetActive(UnfollowMessage, !isWritable);
	_autoScrollToBottom = true;
	auto request = OwnRequest<Protocol::ReqMailReadNote>();
	request.SetSenderCharacterId(_friendId);
	_errand.Send(request, [this](const auto &) {
		_callback(_friendId);
		InvalidateScroll();
	});
}

void NoteWritePopup::InvalidateScroll()
{
	const auto *conversation = UserManager::Instance()->NoteMap.Find(_friendId);
	std::span<const Record<DBNote>> notes;
	if(conversation)
		notes = (*conversation)->Notes;
	SetTitleText(conversation ? Lang("lang.mail.sender.private.mail", Letters::Plain((*conversation)->Nickname)) : "");
	const size_t most = size_t(std::max(0, GameDataManager::GetConfigNumber("config.chat.message.max", 100)));
	_list.Rebuild(
	    Prefab, notes.last(std::min(most, notes.size())), [](NoteMessageElem &row, const auto &note) { row.Invalidate(*note); },
	    Content);
	SetActive(NoMessage, _list.empty());
	ScrollToBottom();
	InvokeAfter(&NoteWritePopup::ScrollToBottom, .1f);
}

void NoteWritePopup::OnSend()
{
	if(!TextInput || TextInput->Text().empty())
		return Toast("lang.toast.chat.text.none");
	_autoScrollToBottom = true;
	auto request = OwnRequest<Protocol::ReqMailSendNote>();
	request.SetReceiverCharacterId(_friendId);
	request.SetMessage(TextInput->Text());
	_errand.Send(request, [this](const auto &) {
		SetText(TextInput, "");
		Refresh();
		_callback(_friendId);
	});
}

void NoteWritePopup::OnFixedStep()
{
	if(!_autoScrollToBottom || (_elapse += GameTime::FixedStep) < AutoScrollInterval)
		return;
	_elapse -= AutoScrollInterval;
	ScrollToBottom();
}

void NoteWritePopup::UserScroll()
{
	if(std::exchange(_initialScrollEventHandled, true))
		_autoScrollToBottom = false;
	else
		ScrollToBottom();
}

void NoteWritePopup::ScrollToBottom()
{
	NoteRect.If([](ScrollArea &list) { list.SetVerticalPosition(0); });
}

} // namespace Tavro
