#pragma once

#include "Engine/UI/Widget.h"

#include <array>

namespace Tavro {

/// A stretch of land on a painted map, about as large and as round as its object. Lands that touch grow together.
class MapLand : public Component {
public:
	void Describe(Description &d) override;

	/// Its two colours, in patches. Without them it adds no land, only what stands there.
	Color Ground{0, 0, 0, 0}, Patches{0, 0, 0, 0};
	/// What stands on it, so many of them, about this high, light above and deep below.
	std::vector<std::string> Figures;
	int Count = 0;
	float FigureSize = 70;
	Color Tint, Shade;
};

/// A river or a road through its points, which are pairs of x and y from the map's lower left corner. A road goes on over
/// the sea as a line of dashes.
class MapWay : public Component {
public:
	void Describe(Description &d) override;

	std::vector<float> Points;
	bool IsRiver = false;
};

/// A single thing that stands on the map. Unlike an icon it lets no ground shine through.
class MapFigure : public Widget {
public:
	void Describe(Description &d) override;
	void Draw(Painter &painter) override;

	std::string Figure;
	Color Tint, Shade{0, 0, 0, 0};
};

/// Paints the lands and ways that stand below it: coasts with their cliffs and their surf, hills, woods. The same lands
/// always give the same picture. It is painted in strips, each when it is first seen.
class MapPainting : public Widget {
public:
	void Describe(Description &d) override;
	void Draw(Painter &painter) override;
	bool IsSolid(Vec2 point) const override { return Owner().Area.Contains(point); }

	/// Nothing grows where its children are.
	Ref<Object> Clearings;

private:
	class Terrain;
	struct Growth {
		Vec2 Foot;
		float Size;
		Sprite Figure, Shadow;
	};

	void Survey();
	void Plant(const Terrain &terrain, const MapLand &land);
	/// From the map's lower left corner.
	Rect PlaceOf(const Object &object) const;

	std::vector<Sprite> _strips;
	/// The farthest first.
	std::vector<Growth> _growth;
	std::vector<std::array<Vec2, 2>> _dashes;
};

} // namespace Tavro
