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
	/// The alignment of children that do not fill it: 0 top, 0.5 centre, 1 bottom.
	float Side = 0;
};

} // namespace Tavro
