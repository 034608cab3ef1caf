#pragma once

#include "Engine/UI/Image.h"

namespace Tavro {

/// Lets a clip change the tint and brightness of the image on the same object. The values for texture layers are only
/// stored: images are drawn without them.
class TavroShaderBridge : public Component {
public:
	void Describe(Description &d) override;
	/// The first time, it takes over the image's own colour and brightness.
	void OnEnable() override;
	void OnFixedStep() override { UpdateProperties(); }
	void UpdateProperties();

	float Multiplier = 1;
	Color TintColor;
	float InitUOffset = 0, InitVOffset = 0, InitRotate = 0, InitScale = 1;
	float InitUOffset2 = 0, InitVOffset2 = 0, InitRotate2 = 0, InitScale2 = 1;
	float InitUOffset3 = 0, InitVOffset3 = 0, InitRotate3 = 0, InitScale3 = 1;

private:
	Ref<Image> _image;
};

} // namespace Tavro
