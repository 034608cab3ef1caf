#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// Places its children side by side, each over the full height. Those without a width share what is left.
class Row : public Widget {
public:
	void Describe(Description &d) override;
	Vec2 Measure(float width) override;
	bool PlacesChildren() const override { return true; }
	void Arrange(Rect inside) override;

	float Gap = 0;
	/// The alignment of children that do not fill it: 0 left, 0.5 centre, 1 right.
	float Side = 0;
};

} // namespace Tavro
