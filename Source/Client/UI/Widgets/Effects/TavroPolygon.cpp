/*
 * Builds a band of outer and inner points around the pivot, two for each corner and two more to
 * close it, and hands it to the painter as one mesh.
 */
#include "TavroPolygon.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tavro {

DESCRIBE(TavroPolygon, Widget, Fill, Thickness, Sides, Rotation, Color, VerticesDistances)

void TavroPolygon::Draw(Painter &painter)
{
	if(Sides < 3)
		return;
	Rect area = Owner().Area;
	Vec2 center = area.At(Owner().Pivot);
	float size = std::min(area.w, area.h);
	Thickness = std::clamp(Thickness, 0.f, size / 2);
	size_t corners = size_t(Sides) + 1;
	// A list of the wrong length is replaced as a whole, so changing Sides resets each distance to
	// 1.
	if(VerticesDistances.size() != corners)
		VerticesDistances.assign(corners, 1);
	VerticesDistances.back() = VerticesDistances.front();

	std::vector<Painter::Point> points;
	std::vector<int> triangles;
	for(size_t i = 0; i < corners; ++i) {
		// The radius is negative: with a pivot of 0.5 and a size of 100 the outer point lies at
		// -50, opposite to the angle, and a thickness of 5 brings the inner one to -45, nearer the
		// centre.
		float outer = -Owner().Pivot.x * size * VerticesDistances[i], inner = Fill ? 0 : outer + Thickness;
		float angle = (Rotation + 360.f / Sides * i) * std::numbers::pi_v<float> / 180;
		Vec2 way{std::cos(angle), std::sin(angle)};
		points.push_back({center + way * outer, Color});
		points.push_back({center + way * inner, Color});
		// Corner 1 has its points at 2 and 3: the triangles 0, 2, 3 and 0, 3, 1 fill the space
		// back to corner 0.
		if(int at = int(2 * i); i)
			triangles.insert(triangles.end(), {at - 2, at, at + 1, at - 2, at + 1, at - 1});
	}
	painter.Mesh(points, triangles);
}

} // namespace Tavro
