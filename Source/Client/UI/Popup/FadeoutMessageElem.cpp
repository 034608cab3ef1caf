#include "FadeoutMessageElem.h"

#include "Client/UI/Screens/Fill.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

DESCRIBE(FadeoutMessageElem, Component, NowBG, NowText, NowColor)

constexpr float NoticeFadeTime = .25f, EmphasisTime = .35f;

void FadeoutMessageElem::Invalidate(const std::string &message, float time)
{
	Owner().SetActive(true);
	SetText(NowText, message);
	Tween::Alpha(Owner(), 0, NoticeFadeTime).SetDelay(time).OnComplete({this, [this] { Owner().DestroyNow(); }});
}

void FadeoutMessageElem::Emphasis(bool set)
{
	Tween::Scale(Owner(), 1, EmphasisTime);
	SetActive(NowBG, set);
	if(set)
		return SetColor(NowText, NowColor);
	NowText.If([](TavroText &text) {
		Tween::Value(text, text.Color, Color{255, 255, 255}, EmphasisTime, [&text](Color color) { text.Color = color; });
	});
}

} // namespace Tavro
