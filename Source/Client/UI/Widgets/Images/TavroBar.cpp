/*
 * Hands values on to the image, decoration and text of a bar. Each part is reached through If, so
 * a bar may lack some of them.
 */
#include "TavroBar.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(TavroBar, Component, BarImage, DecorationImage, BarText)

void TavroBar::Fill(float ratio)
{
	// Keeps the amount within 0 and 1: 1.3 gives 1 and -0.2 gives 0. NaN, as from 0 divided by 0,
	// fails the comparison and gives 0 too.
	BarImage.If([ratio](TavroImage &image) { image.Amount = ratio > 0 ? std::min(ratio, 1.f) : 0; });
}

void TavroBar::SetBar(float ratio, const std::string &text)
{
	Fill(ratio);
	BarText.If([&](TavroText &label) { label.SetText(text); });
}

void TavroBar::SetBar(float ratio, int64_t number)
{
	Fill(ratio);
	BarText.If([number](TavroText &label) { label.SetNumber(number); });
}

void TavroBar::SetBarSprite(const SpriteAtlasInfo &info)
{
	BarImage.If([&](TavroImage &image) { image.SetSprite(info); });
}

void TavroBar::SetDecorationSprite(const SpriteAtlasInfo &info)
{
	DecorationImage.If([&](TavroImage &image) { image.SetSprite(info); });
}

} // namespace Tavro
