#include "RiftJoinView.h"

#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(RiftJoinView, TavroView, MainMessage, SubMessage, ShowAnimation)

static constexpr float JoinShowTime = 3;

void RiftJoinView::Invalidate(const std::string &mainMessage, const std::string &subMessage)
{
	Show();
	SetText(MainMessage, mainMessage);
	SetText(SubMessage, subMessage);
	ShowAnimation.If([](ClipPlayer &effect) { effect.Play(); });
	CancelInvoke();
	HideAfter(JoinShowTime);
}

} // namespace Tavro
