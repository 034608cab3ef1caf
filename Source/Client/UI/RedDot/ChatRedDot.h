#pragma once

#include "Client/UI/Widgets/Buttons/RedDotView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

struct ChattingMessage;

/// How many messages of some kinds of chat the player has not read.
class ChatRedDot : public RedDotView {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Show(); }

	void Show() override;
	void ShowRedDot(bool visible) override;
	void UpdateState();
	void OnRecvChattingMessage(const ChattingMessage &message);

	Ref<TavroText> NewMessageCountLabel;
	/// A bit mask of the kinds of chat that are counted.
	int ChattingType = 0;
};

} // namespace Tavro
