#include "TitleBanner.h"

namespace Tavro {

DESCRIBE(TitleBanner, Component, BannerGreen, BannerBlue, Title)

void TitleBanner::Invalidate(bool green, const std::string &text)
{
	BannerGreen.If([&](Image &banner) { banner.SetEnabled(green); });
	BannerBlue.If([&](Image &banner) { banner.SetEnabled(!green); });
	Title.If([&](Label &title) { title.SetText(text); });
}

} // namespace Tavro
