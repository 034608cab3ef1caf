/*
 * Adds setters for a caption and a second image to those of TavroImage; a part that isn't set is
 * skipped.
 */
#include "TavroImageLabel.h"

namespace Tavro {

DESCRIBE(TavroImageLabel, TavroImage, ImageLabel, SubImage)

void TavroImageLabel::SetLabelText(const std::string &text)
{
	ImageLabel.If([&](TavroText &label) { label.SetText(text); });
}

void TavroImageLabel::SetSubSprite(const SpriteAtlasInfo &info)
{
	SubImage.If([&](TavroImage &image) { image.SetSprite(info); });
}

void TavroImageLabel::SetSubSprite(TavroSpriteAtlasType type, const std::string &name)
{
	SubImage.If([&](TavroImage &image) { image.SetSprite(type, name); });
}

void TavroImageLabel::SetSubSpriteColor(Tavro::Color color)
{
	// Goes past the tint that the image keeps, so a later sprite with a tint, given or kept from
	// before, replaces this colour.
	SubImage.If([&](TavroImage &image) { image.Color = color; });
}

} // namespace Tavro
