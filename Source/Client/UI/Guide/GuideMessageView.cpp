#include "GuideMessageView.h"

#include "Client/Game/Guide/GuideCommand.h"

namespace Tavro {

DESCRIBE(GuideMessageView, TavroView, Speaker, Message, RectTrans)

/// The offset from the screen's middle for a placement such as "LeftTopMiddle".
static float HeightOf(const std::string &placement)
{
	const auto says = [&](const char *word) { return placement.find(word) != std::string::npos; };
	const float height = says("Bottom") ? -800 : says("Top") ? 800 : 0;
	return says("Middle") ? height / 2 : height;
}

void GuideMessageView::Invalidate(const GuideCommand &command)
{
	Speaker.If([&](TavroImage &image) { image.SetSprite(TavroSpriteAtlasType::GuideSpeaker, command.Param(1)); });
	Message.If([&](TavroText &label) { label.SetText(command.Message()); });
	RectTrans.If([&](Object &box) { box.Offset.y = HeightOf(command.Param(0)); });
	// Replay the entrance, to show that the speaker has changed.
	Hide();
	Show();
}

} // namespace Tavro
