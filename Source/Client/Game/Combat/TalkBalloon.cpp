#include "TalkBalloon.h"

#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(TalkBalloon, Component, TalkText, TalkBg, TalkBalloonAnimation)

Ref<TalkBalloon> TalkBalloon::Of(const ObjectId &unitId)
{
	const auto bar = UnitReferenceManager::Instance().GetUnitReferenceComponent(UnitReferenceType::UnitHpView, unitId);
	const auto *component = dynamic_cast<const Component *>(bar.Get());
	return component ? component->Owner().Below<TalkBalloon>(true) : nullptr;
}

void TalkBalloon::Show(const std::string &text, float duration)
{
	if(!TalkText)
		return;
	CancelInvoke();
	Owner().SetActive(true);
	TalkText->SetText(text);
	// It must fit the screen at its full size, whatever its clips make of it.
	TalkBalloonAnimation.If([](ClipPlayer &clips) { clips.Owner().Scale = {1, 1}; });
	Layout::Now(Owner());
	AdjustTalkBgPosition();
	TalkBalloonAnimation.If([](ClipPlayer &clips) { clips.Play("ani_inGameBalloonOpen"); });
	// In real time, as the next line comes.
	if(duration > 0)
		InvokeAfter(&TalkBalloon::Hide, duration * GameTime::Scale);
}

void TalkBalloon::Hide()
{
	CancelInvoke(&TalkBalloon::Hide);
	if(!TalkBalloonAnimation)
		return HideComplete();
	TalkBalloonAnimation->Play("ani_inGameBalloonClose");
	InvokeAfter(&TalkBalloon::HideComplete, .2f);
}

void TalkBalloon::HideComplete()
{
	CancelInvoke(&TalkBalloon::HideComplete);
	Owner().SetActive(false);
}

void TalkBalloon::EnableTalk(bool enable)
{
	Owner().Get<Canvas>().If([=](Canvas &canvas) { canvas.SetEnabled(enable); });
}

void TalkBalloon::AdjustTalkBgPosition()
{
	if(!TalkBg)
		return;
	constexpr float margin = 10;
	TalkBg->Offset.x = 0;
	const Rect area = TalkBg->ScreenArea();
	if(area.Right() > Layout::Screen.Right())
		TalkBg->Offset.x = Layout::Screen.Right() - area.Right() - margin;
	else if(area.x < Layout::Screen.x)
		TalkBg->Offset.x = Layout::Screen.x - area.x + margin;
}

} // namespace Tavro
