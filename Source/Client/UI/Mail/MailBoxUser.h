#pragma once

#include "Client/UI/Party/PartyMemberPortrait.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Widgets/Text/RemainTime.h"

namespace Tavro {

struct NoteFriend;

/// One conversation: with whom, and what was written last.
class PrivateMailElem : public Component {
public:
	void Describe(Description &d) override;

	/// `callback` receives the other player's id when the conversation has changed.
	void Invalidate(const std::string &characterId, const NoteFriend &notes, Callback<const std::string &> callback);
	/// Shows or hides the delete button.
	void ShowButton(bool show);
	void OnClick();
	void OnDelete();

	Ref<PartyMemberPortrait> Portrait;
	Ref<TavroText> Name, Preview;
	Ref<Tavro::RemainTime> RemainTime;
	Ref<Object> UnfollowMark, RedDot, ButtonSection;

private:
	std::string _friendId, _nickname;
	Callback<const std::string &> _callback;
	Errand _deletion;
};

/// The mailbox's page of notes from other players.
class MailBoxUser : public Component {
public:
	void Describe(Description &d) override;

	/// Requests the list again.
	void Invalidate();
	void NoteUpdated(const std::string &) { RefreshList(); }
	void OnNewNote();
	void OnDeleteNote() { ShowDeleteMode(true); }
	void OnListButton() { ShowDeleteMode(false); }
	void OnDeleteNoteDisabled();

	Ref<Object> NoMainMessage, Content, DualButtonSection, SingleButtonSection;
	Ref<PrivateMailElem> Prefab;
	Ref<TavroButton> DeleteNote;

private:
	void RefreshList();
	void ShowDeleteMode(bool show);

	Rows<PrivateMailElem> _mailElems;
	bool _isDeleting = false;
	Errand _errand;
};

/// Asks for confirmation before a conversation is deleted.
class NoteDeleteConfirmPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// An empty text keeps the template's. `callback` runs only for yes.
	void Invalidate(const std::string &title, const std::string &message, Callback<bool> callback);
	void OnOk();

	Ref<TavroText> Message;

private:
	Callback<bool> _callback;
};

} // namespace Tavro
