#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// A ring or a filled shape with any number of corners, each at its own distance from the middle: a chart of values.
class TavroPolygon : public Widget {
public:
	void Describe(Description &d) override;
	void Draw(Painter &painter) override;

	bool Fill = true;
	float Thickness = 5;
	int Sides = 3;
	/// In degrees.
	float Rotation = 0;
	Tavro::Color Color;
	/// From 0 to 1, one for each corner and the first again at the end.
	std::vector<float> VerticesDistances;
};

} // namespace Tavro
