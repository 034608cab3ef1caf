#include "RedDotView.h"

namespace Tavro {

DESCRIBE(RedDotView, TavroView, RedDotImage)

void RedDotView::ShowRedDot(bool visible)
{
	RedDotImage.If([&](TavroImage &image) {
		image.Show(visible);
		if(visible && !image.Sprite && image.Icon.empty())
			image.SetCommonSprite("icon_redDot");
	});
	IsInitialized = true;
	IsVisible = visible;
}

} // namespace Tavro
