#include "SctText.h"

#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Combat/SctSpace.h"
#include "Client/UI/Screens/Fill.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(SctText, Component, MainText, OverlayText)
DESCRIBE(SctMeshProText, SctText)
DESCRIBE(SctMessage, Component, Group, RelicGo, Icon, RelicIcon, MainMessage, MoveY, LifeTime)

/// A hit that hardly moves a bar is written smaller than one that few survive.
static float SizeOf(const std::string &text, const Object &on)
{
	const Ref<UnitHpView> bar = on.Above<UnitHpView>();
	if(!bar || !(text.starts_with('-') || text.starts_with('+')))
		return 1;
	float amount = 0;
	for(const char letter : text)
		if(letter >= '0' && letter <= '9')
			amount = amount * 10 + float(letter - '0');
	int64_t whole = bar->MaxHp();
	// A boss's bar is too long to measure by: a hero's takes its place.
	const Ref<CombatHpView> bars = on.Above<CombatHpView>();
	const Ref<UnitHpView> hero = bars && bars->CharHpViewGroup ? bars->CharHpViewGroup->GetHpView(0) : nullptr;
	if(hero && hero->MaxHp() > 0)
		whole = std::min(whole, hero->MaxHp());
	// Three sizes are told apart at a glance.
	const float share = whole > 0 ? amount / float(whole) : 1;
	return share < .01f ? .65f : share < .04f ? .8f : 1;
}

void SctText::SetMessage(const SctMessageInfo &info)
{
	Owner().Scale = Vec2{1, 1} * SizeOf(info.MainMessage, Owner());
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
	// Without a picture, the strip is shorter.
	SetActive(Icon, isSkill || isGain);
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
		group.Alpha = std::min(1.f, 2 * left);
		group.Offset.y = (1 - left) * MoveY;
	});
	if(left <= 0)
		CancelInvoke();
}

} // namespace Tavro
