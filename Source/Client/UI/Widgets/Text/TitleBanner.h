#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"

namespace Tavro {

/// A title on a green or a blue banner.
class TitleBanner : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(bool green, const std::string &text);

	Ref<Image> BannerGreen, BannerBlue;
	Ref<Label> Title;
};

} // namespace Tavro
