#include "SctText.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(SctText, Component, MainText, OverlayText, KeepsClear)
DESCRIBE(SctMeshProText, SctText)
DESCRIBE(SctMessage, Component, Group, RelicGo, Icon, RelicIcon, MainMessage, MoveY, LifeTime)

void SctText::SetMessage(const SctMessageInfo &info)
{
	for(const auto &text : {MainText, OverlayText})
		text.If([&](TavroText &label) { label.SetText(info.MainMessage); });
	Owner().Offset = {};
	if(KeepsClear && MainText)
		FindRoom();
}

/// Above those that still fly, or beside them; never over the edge of the screen, nor below what lies along its top.
void SctText::FindRoom()
{
	static auto &flying = *new std::vector<Ref<SctText>>;
	std::erase_if(flying, [this](const Ref<SctText> &one) { return !one || one.Get() == this || !one->Owner().IsActive(); });
	const Vec2 size = MainText->PreferredSize(0), at = Owner().Position().Flat();
	const float height = size.y * .8f, left = Layout::Screen.x + 10, right = std::max(left, Layout::Screen.Right() - size.x - 10),
	            top = Layout::Screen.At({0, .82f}).y;
	const auto place = [&](float column, float row) {
		return Rect{std::clamp(at.x + (column - .5f) * size.x, left, right), std::min(at.y + row * height, top), size.x, height};
	};
	_room = place(0, 0);
	for(const Vec2 step : {Vec2{0, 0}, {0, 1}, {1, .5f}, {-1, .5f}, {0, 2}, {1, 1.5f}, {-1, 1.5f}, {0, 3}})
		if(const Rect free = place(step.x, step.y);
		   std::ranges::none_of(flying, [&](const auto &one) { return one->_room.Meets(free); })) {
			_room = free;
			break;
		}
	Owner().Offset = Vec2{_room.Center().x, _room.y} - at;
	flying.push_back(*this);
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
