#include "SctText.h"

#include "Client/UI/Combat/SctSpace.h"
#include "Client/UI/Screens/Fill.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(SctText, Component, MainText, OverlayText)
DESCRIBE(SctMeshProText, SctText)
DESCRIBE(SctMessage, Component, Group, RelicGo, Icon, RelicIcon, MainMessage, MoveY, LifeTime)

void SctText::SetMessage(const SctMessageInfo &info)
{
	for(const auto &text : {MainText, OverlayText})
		text.If([&](TavroText &label) { label.SetText(info.MainMessage); });
	if(MainText)
		Owner().Require<SctSpace>().Claim(MainText->PreferredSize(0));
}

void SctMessage::Clear()
{
	CancelInvoke();
	_remainedTime = 0;
	Icon.If([](TavroImage &icon) { icon.Hide(); });
	MainMessage.If([](TavroText &label) { label.SetText(""); });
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
	const bool hasRelic = isSkill && !info.RelicIconName.empty();
	SetActive(RelicGo, hasRelic);
	if(hasRelic)
		SetIcon(RelicIcon, info.RelicIconName, 50);
	if(MainMessage) {
		MainMessage->SetText(info.MainMessage);
		const float icons = (isSkill || isGain ? 56.f : 0.f) + (hasRelic ? 50.f : 0.f);
		Owner().Require<SctSpace>().Claim({MainMessage->PreferredSize(0).x + icons, 60});
	}
	_remainedTime = LifeTime;
	InvokeRepeating(&SctMessage::Rise, 0, Tick);
}

void SctMessage::Rise()
{
	_remainedTime -= Tick;
	const float left = std::max(0.f, _remainedTime / LifeTime);
	Group.If([=, this](Object &group) {
		group.Alpha = std::min(1.f, 3 * left);
		group.Offset.y = (1 - left) * MoveY;
	});
	if(left <= 0)
		CancelInvoke();
}

} // namespace Tavro
