#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// Places its children one below the other, each as wide as itself and as high as its content; `height="fill"` shares
/// what is left.
class Column : public Widget {
public:
	void Describe(Description &d) override;
	Vec2 Measure(float width) override;
	bool PlacesChildren() const override { return true; }
	void Arrange(Rect inside) override;

	float Gap = 0;
	/// Where they lie when they do not fill it: 0 at the top, 0.5 in the middle, 1 at the bottom.
	float Side = 0;
};

} // namespace Tavro
