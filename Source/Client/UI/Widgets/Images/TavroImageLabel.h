#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// An image with a caption on it, and perhaps a second, smaller one.
class TavroImageLabel : public TavroImage {
public:
	void Describe(Description &d) override;

	void SetLabelText(const std::string &text);
	template <std::integral T> void SetNumber(T number)
	{
		ImageLabel.If([number](TavroText &label) { label.SetNumber(number); });
	}
	void SetSubSprite(const SpriteAtlasInfo &info);
	void SetSubSprite(TavroSpriteAtlasType type, const std::string &name);
	void SetSubSpriteColor(Tavro::Color color);

	Ref<TavroText> ImageLabel;
	Ref<TavroImage> SubImage;
};

} // namespace Tavro
