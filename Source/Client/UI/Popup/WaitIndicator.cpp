#include "WaitIndicator.h"

#include "Engine/Time/GameTime.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

DESCRIBE(WaitIndicator, Component, CircleNode, LightNode, Period, LoadingText)

void WaitIndicator::OnEnable()
{
	CanvasGroup::AreAllCovered = true;
	// It blocks touches at once, but fades in late: most answers arrive before it is seen.
	Tween::Cancel(Owner());
	Owner().Alpha = 0;
	Tween::Alpha(Owner(), 1, .15f).SetDelay(.25f);
}

void WaitIndicator::Init()
{
	LoadingText.If([](TavroText &label) { label.SetText(TextDataManager::GetText("lang.connect.loading", "Loading...")); });
}

void WaitIndicator::OnFixedStep()
{
	const float degrees = GameTime::FixedStep / Period * 360;
	CircleNode.If([=](Object &node) { node.Turn = std::fmod(node.Turn - degrees, 360.f); });
	LightNode.If([=](Object &node) { node.Turn = std::fmod(node.Turn + degrees, 360.f); });
}

} // namespace Tavro
