#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Widgets/Text/RemainTime.h"
#include "Engine/UI/ScrollArea.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

/// One note of a conversation, in the bubble of who wrote it.
class NoteMessageElem : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const DBNote &note);

	Ref<Object> SentBubble, ReceivedBubble;
	Ref<TavroText> SentNickname, SentMessage, ReceivedNickname, ReceivedMessage;
	Ref<RemainTime> SentReceiveTime, ReceivedReceiveTime;
};

/// The notes exchanged with one other player. Only friends and members of the party can be written to.
class NoteWritePopup : public TavroPopup {
public:
	/// Receives the other player's id when notes were read or sent.
	using OnChanged = Callback<const std::string &>;

	void Describe(Description &d) override;
	void OnFixedStep() override;

	using TavroPopup::Invalidate;
	void Invalidate(const std::string &characterId, OnChanged callback);
	/// Requests the conversation again.
	void Refresh();
	void OnSend();
	/// The player moved the list: it no longer follows the newest note.
	void UserScroll();
	void ScrollToBottom();

	Ref<ScrollArea> NoteRect;
	Ref<Object> Content, InputBox, UnfollowMessage, NoMessage;
	Ref<NoteMessageElem> Prefab;
	Ref<Tavro::TextInput> TextInput;

private:
	/// In seconds.
	static constexpr float AutoScrollInterval = 1;

	void InvalidateScroll();

	std::string _friendId;
	OnChanged _callback;
	Rows<NoteMessageElem> _list;
	Errand _errand;
	bool _autoScrollToBottom = true, _initialScrollEventHandled = false;
	float _elapse = 0;
};

} // namespace Tavro
