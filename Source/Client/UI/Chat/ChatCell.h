#pragma once

#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "GameLogic/Log/Chatting.h"

namespace Tavro {

/// The name of who said it, in the colour of the player, of a companion, or of anybody else.
std::string ColoredNickname(const ChattingMessage &message, bool isCompanion);

/// One line of the chat: what a player said, or a notice of the game. Cells are used again and again.
class ChatCell : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Initialize(); }
	void OnDisable() override { CancelInvoke(); }

	void UpdateContent(const ChattingMessage &message);
	void UpdateMessageTime();

	Ref<TavroImage> Icon;
	Ref<TavroText> Title, NoticeMessage, Message, MessageTimeText;
	Ref<Object> MessageTime;
	Ref<Tavro::Button> Button;
	/// With the object that was touched.
	Callback<const ChattingMessage &, Object &> OnClick;

private:
	void Initialize();

	ChattingMessage _chatMessage;
};

} // namespace Tavro
