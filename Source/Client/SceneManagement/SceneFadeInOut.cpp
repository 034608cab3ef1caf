#include "SceneFadeInOut.h"

#include "Engine/Time/GameTime.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(SceneFadeInOut, Component)

static void LogInfo(const std::string &line)
{
	WritePlatformLog(LogChannel::Info, line);
}

void SceneFadeInOut::Init()
{
	MonoSingleton::Init();
	_canvas = Owner().Add<Canvas>();
	_canvas->Order = 100000;
	_cover = Object::Make("Cover", &Owner()).Add<Image>();
	_cover->Blocks = false;
	Show();
}

void SceneFadeInOut::StopFades()
{
	if(_fadeIn)
		LogInfo("Force stop fadein coroutine");
	if(_fadeOut)
		LogInfo("Force stop fadeout coroutine");
	_fadeIn.Stop();
	_fadeOut.Stop();
}

void SceneFadeInOut::FadeIn(float duration, Color color, bool block)
{
	LogInfo(TavroString::Format("Start FadeIn for {0}", duration));
	FadeDuration = duration;
	_fadeColor = color;
	IsBlocked = block;
	_fadeState = FadeState::FadeIn;
	StopFades();
	_fadeIn = StartRoutine(Darken());
}

void SceneFadeInOut::FadeOut(float duration, Color color)
{
	LogInfo(TavroString::Format("Start Fadeout for {0}", duration));
	StopFades();
	FadeDuration = duration;
	_fadeColor = color;
	IsBlocked = false;
	_fadeOut = StartRoutine(Clear());
}

void SceneFadeInOut::FadeOut()
{
	LogInfo("Start Fadeout");
	StopFades();
	_fadeState = FadeState::FadeOut;
	_fadeOut = StartRoutine(Clear());
}

float SceneFadeInOut::AlphaStep() const
{
	return FadeDuration > 0 ? GameTime::Step / FadeDuration : 1;
}

Routine SceneFadeInOut::Darken()
{
	for(_alpha = 0; _alpha < 1; _alpha += AlphaStep()) {
		Show();
		co_await NextFrame();
	}
	_alpha = 1;
	_fadeState = IsBlocked ? FadeState::Block : FadeState::End;
	LogInfo(IsBlocked ? "FadeIn finished and block" : "FadeIn finished");
	Show();
}

Routine SceneFadeInOut::Clear()
{
	for(_alpha = 1; _alpha > 0; _alpha -= AlphaStep()) {
		Show();
		co_await NextFrame();
	}
	_alpha = 0;
	_fadeState = FadeState::End;
	LogInfo("FadeOut finished");
	Show();
}

void SceneFadeInOut::Show()
{
	_canvas->SetEnabled(_fadeState != FadeState::None && _fadeState != FadeState::End);
	_cover->Tint = _fadeColor;
	_cover->Owner().Alpha = _alpha;
}

} // namespace Tavro
