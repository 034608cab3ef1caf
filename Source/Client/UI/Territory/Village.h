#pragma once

#include "Engine/Rendering/StageBody.h"

// What a village is made of. Nothing of it ever moves, so each piece works out once how the moon and the lanterns of its
// space fall on it.

namespace Tavro {

/// Something of stones and tiles, put together when it is first seen.
class BuiltBody : public StageBody {
public:
	void Show(StagePainter &stage) final;

protected:
	class Mason;
	virtual void Build(Mason &mason) = 0;
	virtual void ShowBuilt(StagePainter &stage, const Sprite &stone) = 0;

private:
	Sprite _stone;
};

/// Walls under a roof: a house, a tower, a storey, a chimney; a roof alone is a tent or a mountain. Its front looks along -z.
class HouseBody : public BuiltBody {
public:
	enum class Walling { Timber, Stone, Planks, Columns, Stall };
	/// The ridge of a gable runs from front to back, that of a long roof from side to side.
	enum class Roofing { Gable, Long, Cone, Dome, Flat };
	enum class Cover { Tiles, Stripes, Rock };

	void Describe(Description &d) override;

	/// Of the walls.
	Vec3 Extent{3, 2, 3};
	/// With other than four it is round.
	int Sides = 4;
	Walling Walls = Walling::Timber;
	Roofing Roof = Roofing::Gable;
	Cover Covering = Cover::Tiles;
	/// How high the roof is, and how far it stands out.
	float Rise = 1.5f, Eaves = .3f;
	Color WallColor{226, 208, 176}, RoofColor{170, 74, 54};
	/// What shines from within.
	Color Glow{255, 196, 96};
	/// On each of its wider walls; the door takes the place of the one in the middle of the front.
	int Windows = 0, Storeys = 1;
	bool Door = false;

private:
	struct Face {
		Vec3 At, Normal;
		std::vector<StagePainter::Point> Quads;
		std::vector<Vec3> Shining;
	};
	class Plane;

	void Build(Mason &mason) override;
	void ShowBuilt(StagePainter &stage, const Sprite &stone) override;
	std::vector<Vec3> Outline(float y, float more, float share = 1) const;
	void BuildWall(Plane &wall) const;
	void BuildOpenings(Plane &wall, int count, bool hasDoor) const;
	void BuildRidge(Mason &mason);
	void BuildPeak(Mason &mason);
	void BuildSlope(Plane &slope, int stripe) const;

	std::vector<Face> _faces;
};

inline std::span<const std::string_view> WordsOf(HouseBody::Walling)
{
	static constexpr std::string_view words[] = {"timber", "stone", "planks", "columns", "stall"};
	return words;
}
inline std::span<const std::string_view> WordsOf(HouseBody::Roofing)
{
	static constexpr std::string_view words[] = {"gable", "long", "cone", "dome", "flat"};
	return words;
}
inline std::span<const std::string_view> WordsOf(HouseBody::Cover)
{
	static constexpr std::string_view words[] = {"tiles", "stripes", "rock"};
	return words;
}

/// Cobbles along a way; a way of one point is a round square.
class PavingBody : public BuiltBody {
public:
	void Describe(Description &d) override;

	/// x and z of each point, in turn.
	std::vector<float> Way;
	float Breadth = 1.6f;
	Color Tint{176, 160, 150};

private:
	struct Cobble {
		Vec3 At;
		float Turn;
		Tavro::Color Color;
	};

	void Build(Mason &mason) override;
	void ShowBuilt(StagePainter &stage, const Sprite &stone) override;

	std::vector<Cobble> _cobbles;
};

/// An icon that stands on the ground in the light of the place; or several of them, strewn over an area.
class PlantBody : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	std::string Icon;
	float Tall = 1;
	Color Tint{255, 255, 255};
	int Count = 1;
	/// Along x and z.
	Vec2 Spread;
};

/// A string of small lanterns that sags from its object to another point.
class GarlandBody : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	Vec3 To;
	int Count = 8;
};

} // namespace Tavro
