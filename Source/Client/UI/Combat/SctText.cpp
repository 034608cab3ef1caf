#include "SctText.h"

namespace Tavro {

DESCRIBE(SctText, Component, MainText, OverlayText, Spread)
DESCRIBE(SctMeshProText, SctText)
DESCRIBE(SctMessage, Component, Group, RelicGo, Icon, RelicIcon, MainMessage, MoveY, LifeTime)

void SctText::SetMessage(const SctMessageInfo &info)
{
	static int count = 0;
	++count;
	const Rect screen = Layout::Screen;
	const float x = Owner().Position().x - Owner().Offset.x - screen.Center().x;
	const bool isAtEdge = std::abs(x) > screen.w / 4;
	const float lane = isAtEdge ? float(count % 3) * (x > 0 ? -1 : 1) : float(count % 3 - 1);
	Owner().Offset = Vec2{lane, float(count % 2) * .5f} * Spread;
	for(const auto &text : {MainText, OverlayText})
		text.If([&](TavroText &label) { label.SetText(info.MainMessage); });
}

void SctMessage::Clear()
{
	CancelInvoke();
	_remainedTime = 0;
	Icon.If([](TavroImage &icon) { icon.Hide(); });
	MainMessage.If([](TavroText &label) {
		label.SetText("");
		label.Owner().Alpha = 1;
	});
}

void SctMessage::SetIcon(const Ref<TavroImage> &icon, const std::string &iconName, float size)
{
	icon.If([&](TavroImage &image) {
		image.Owner().Width = image.Owner().Height = size;
		image.SetIcon(iconName);
	});
}

void SctMessage::SetMessage(const SctMessageInfo &info)
{
	Clear();
	const bool isSkill = info.SctMessageType == SctMessageType::ActiveSkill;
	const bool isGain = info.SctMessageType == SctMessageType::Gold || info.SctMessageType == SctMessageType::Exp;
	if(isSkill || isGain)
		SetIcon(Icon, info.IconName, isSkill ? 50 : 48);
	// What a victory brings comes all at once.
	const int row = info.SctMessageType == SctMessageType::Exp ? 1 : info.SctMessageType == SctMessageType::Level ? 2 : 0;
	Owner().Offset.y = float(row) * 50;
	const bool hasRelic = isSkill && !info.RelicIconName.empty();
	RelicGo.If([=](Object &relic) { relic.SetActive(hasRelic); });
	if(hasRelic)
		SetIcon(RelicIcon, info.RelicIconName, 50);
	MainMessage.If([&](TavroText &label) { label.SetText(info.MainMessage); });
	_remainedTime = LifeTime;
	InvokeRepeating(&SctMessage::Rise, 0, Tick);
}

void SctMessage::Rise()
{
	_remainedTime -= Tick;
	const float left = std::max(0.f, _remainedTime / LifeTime), alpha = std::min(1.f, 2 * left);
	Icon.If([=](TavroImage &icon) { icon.Owner().Alpha = alpha; });
	MainMessage.If([=](TavroText &label) { label.Owner().Alpha = alpha; });
	Group.If([=, this](Object &group) { group.Offset.y = (1 - left) * MoveY; });
	if(left <= 0)
		CancelInvoke();
}

} // namespace Tavro
