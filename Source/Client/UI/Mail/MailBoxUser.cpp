#include "MailBoxUser.h"

#include "Client/Managers/RedDotManager.h"
#include "Client/UI/Mail/NoteTargetPopup.h"
#include "Client/UI/Mail/NoteWritePopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Social/SocialHelper.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(PrivateMailElem, Component, Portrait, Name, Preview, RemainTime, UnfollowMark, RedDot, ButtonSection, OnClick, OnDelete)
DESCRIBE(MailBoxUser, Component, NoMainMessage, Content, DualButtonSection, SingleButtonSection, Prefab, DeleteNote, OnNewNote,
         OnDeleteNote, OnListButton, OnDeleteNoteDisabled)
DESCRIBE(NoteDeleteConfirmPopup, TavroPopup, Message, OnOk)

void PrivateMailElem::Invalidate(const std::string &characterId, const NoteFriend &notes, Callback<const std::string &> callback)
{
	const UserManager &user = *UserManager::Instance();
	_friendId = characterId;
	_nickname = notes.Nickname;
	_callback = std::move(callback);
	Fill(Portrait, notes.Uid, notes.Grade);
	SetText(Name, notes.Nickname);
	SetText(Preview, notes.LastMessage);
	Fill(RemainTime, notes.LastTimestamp);
	SetActive(RedDot, notes.UnreadCount > 0);
	SetActive(UnfollowMark, !user.IsMyPartyMember(characterId) && !user.IsFriend(characterId));
	ShowButton(false);
}

void PrivateMailElem::ShowButton(bool show)
{
	SetActive(ButtonSection, show);
}

void PrivateMailElem::OnClick()
{
	PopUp<NoteWritePopup>(_friendId, _callback);
}

void PrivateMailElem::OnDelete()
{
	const auto remove = [this](bool) {
		auto request = OwnRequest<ReqMailDeleteNote>();
		request.SetSenderCharacterId(_friendId);
		_deletion.Send(
		    request, [this](const auto &) { _callback(_friendId); }, LogFailure("Invalid ResMailDeleteNote response"));
	};
	PopUp<NoteDeleteConfirmPopup>(Lang("lang.mail.note.delete.title", Letters::Plain(_nickname)),
	                              Lang("lang.mail.note.delete.desc"), Callback<bool>(this, remove));
}

void MailBoxUser::Invalidate()
{
	SetActive(NoMainMessage, false);
	SetActive(Prefab, false);
	ShowDeleteMode(false);
	_errand.Send(
	    OwnRequest<ReqMailList>(),
	    [this](const ResMailList &answer) {
		    RefreshList();
		    RedDotManager::Instance()->OnMailCheck(answer);
	    },
	    LogFailure("Invalid ResMailList response"));
}

void MailBoxUser::RefreshList()
{
	_mailElems.Clear(Prefab);
	for(const auto &[id, notes] : UserManager::Instance()->NoteMap)
		if(!notes->Notes.empty())
			Fill(_mailElems.Add(Prefab, Content), id, *notes,
			     Callback<const std::string &>(this, [this](const std::string &partner) { NoteUpdated(partner); }));
	SetActive(NoMainMessage, _mailElems.empty());
	SetInteractable(DeleteNote, !_mailElems.empty());
	ShowDeleteMode(_isDeleting && !_mailElems.empty());
}

void MailBoxUser::ShowDeleteMode(bool show)
{
	_isDeleting = show;
	SetActive(DualButtonSection, !show);
	SetActive(SingleButtonSection, show);
	for(const auto &row : _mailElems)
		row->ShowButton(show);
}

void MailBoxUser::OnNewNote()
{
	PopUp<NoteTargetPopup>(Callback<>(this, [this] { Invalidate(); }));
}

void MailBoxUser::OnDeleteNoteDisabled()
{
	Toast("lang.toast.private.mail.delete.none");
}

void NoteDeleteConfirmPopup::Invalidate(const std::string &title, const std::string &message, Callback<bool> callback)
{
	if(!title.empty())
		SetTitleText(title);
	if(!message.empty())
		SetText(Message, message);
	_callback = std::move(callback);
}

void NoteDeleteConfirmPopup::OnOk()
{
	std::exchange(_callback, {})(true);
	Close();
}

} // namespace Tavro
