/*
 * Keeps a dot and a number in step with UserManager's count of chat messages. Showing the widget
 * or receiving a message of a watched kind asks for the count afresh; nothing is added up here.
 */
#include "ChatRedDot.h"

#include "Client/Game/User/UserManager/UserManager.h"

namespace Tavro {

DESCRIBE(ChatRedDot, RedDotView, NewMessageCountLabel, ChattingType)

void ChatRedDot::Show()
{
	RedDotView::Show();
	UpdateState();
}

void ChatRedDot::UpdateState()
{
	// A hidden widget skips updates; Show catches up on them.
	if(IsHidden())
		return;
	const uint32_t count = UserManager::Instance()->GetChattingMessageCount(ChattingType);
	ShowRedDot(count);
	if(count)
		NewMessageCountLabel.If([=](TavroText &label) { label.SetText(std::to_string(count)); });
}

void ChatRedDot::ShowRedDot(bool visible)
{
	RedDotView::ShowRedDot(visible);
	NewMessageCountLabel.If([=](TavroText &label) { label.SetEnabled(visible); });
}

void ChatRedDot::OnRecvChattingMessage(const ChattingMessage &message)
{
	// One shared bit is enough: with a mask of 5, kinds 1 and 4 update the dot and kind 2 does
	// not.
	if(int(message.ChattingType) & ChattingType)
		UpdateState();
}

} // namespace Tavro
