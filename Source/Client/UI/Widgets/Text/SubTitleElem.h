#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"

namespace Tavro {

/// The heading of a group of rows.
class SubTitleElem : public Component {
public:
	void Describe(Description &d) override;
	void SetTitle(const std::string &title, Color bgColor);

	Ref<Image> Background;
	Ref<Label> Title;
};

} // namespace Tavro
