#include "WaitIndicator.h"

#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(WaitIndicator, Component, CircleNode, LightNode, Period, LoadingText)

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
