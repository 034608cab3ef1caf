#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Says which side of a canvas fits the screen. Every canvas covers the whole virtual screen, which has that side
/// already: the value is for those who ask.
class TavroCanvasScaler : public Component {
public:
	void Describe(Description &d) override;
	/// 1: the height, on a screen that is wider than the one the canvas was made for; otherwise 0.
	float MatchWidthOrHeight() const;

	Vec2 ReferenceResolution{1080, 1920};
};

} // namespace Tavro
