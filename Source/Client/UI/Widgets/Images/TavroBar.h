#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// A bar that fills from the left, with a text on it.
class TavroBar : public Component {
public:
	void Describe(Description &d) override;

	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }
	void SetBar(float ratio, const std::string &text);
	void SetBar(float ratio, int64_t number);
	void SetBarSprite(const SpriteAtlasInfo &info);
	void SetDecorationSprite(const SpriteAtlasInfo &info);

	Ref<TavroImage> BarImage, DecorationImage;
	Ref<TavroText> BarText;

private:
	void Fill(float ratio);
};

} // namespace Tavro
