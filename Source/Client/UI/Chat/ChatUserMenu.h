#pragma once

#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/Widgets/Images/TavroImageLabel.h"
#include "Client/UI/Widgets/Layout/RectTransformExtensions.h"
#include "GameLogic/Log/Chatting.h"

namespace Tavro {

/// The context menu of a chat message's sender.
class ChatUserMenu : public TavroView {
public:
	void Describe(Description &d) override;

	using TavroView::Invalidate;
	void Invalidate(const ChattingMessage &message);
	void SetMenuPosition(Ref<Object> target, AnchorPresets anchor, PivotPresets pivot, float x, float y, bool setAsChild = false);
	const std::string &MessageCharacterId() const { return _chattingMessage.CharacterId; }
	bool IsMyMessage() const;
	bool IsFriendMessage() const;
	void RequestUserInfo(const std::string &targetCharacterId);

	void OnClickInfoButton() { RequestUserInfo(MessageCharacterId()); }
	void OnClickRequestFriendButton();
	void OnClickBlockButton();
	void OnClickReportButton();
	void OnClickDisabledRequestFriendButton();
	void OnClickDisabledBlockButton();
	void OnClickDisabledReportButton();
	void OnClickBackCover() { Hide(); }

	Ref<Object> Frame;
	Ref<TavroImageLabel> CharacterImageLabel;
	Ref<TavroButton> RequestFriendButton, BlockButton, ReportButton;

private:
	/// The question names the sender.
	void Ask(Key title, Key question, Callback<> onYes) const;

	ChattingMessage _chattingMessage;
};

} // namespace Tavro
