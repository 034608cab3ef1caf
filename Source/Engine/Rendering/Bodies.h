#pragma once

#include "Engine/Rendering/StageBody.h"

namespace Tavro {

/// The place that everything in its space stands in: sky, ground, what rises far behind, and its air. It moves with its
/// object, while the others stand still.
class PlaceBody : public StageBody {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFrame(float seconds) override;
	void Show(StagePainter &stage) override;

	/// Of the theme.
	std::string Place;
	/// Of everything that is no light.
	float Brightness = 1;

private:
	const PlaceStyle *_style = nullptr;
	std::unique_ptr<Particles> _air;
};

/// A picture in space, as large as the scale of its object: upright, as light in its own glow or as a solid thing, or lying
/// on the ground.
class PictureBody : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	/// Of the icon pack, drawn flat; or set by code. Without either it is a soft round light; "ring" is a ring.
	std::string Icon;
	Tavro::Sprite Sprite;
	Tavro::Color Color{255, 255, 255};
	bool Lies = false, IsLight = true;
};

/// Sparks, dust, snow: a style of the theme, from anew whenever the object is activated. It is turned and as large as its
/// object was then.
class ParticleBody : public StageBody {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFrame(float seconds) override;
	void Show(StagePainter &stage) override;

	std::string Style;
	/// No new ones; those that fly go on.
	void Stop();
	bool IsOver() const { return !_cloud || _cloud->IsOver(); }

private:
	std::unique_ptr<Particles> _cloud;
};

/// Lights up the ground and everybody near it, within `Reach` times the scale of its object.
class LightBody : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	Tavro::Color Color{255, 255, 255};
	float Reach = 4;
};

/// A line through points of the world, such as lightning.
class LineBody : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override { stage.Line(Points, Width, From, To, Sprite, IsLight, Part); }

	std::vector<Vec3> Points;
	float Width = .1f;
	Color From{255, 255, 255}, To{255, 255, 255};
	/// Laid once along the whole line; or only a part of it, in shares from its top left: a moment of a lightning.
	Tavro::Sprite Sprite;
	Rect Part{0, 0, 1, 1};
	bool IsLight = true;
};

/// Triangles that code makes, in the object's own space.
class MeshBody : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	std::vector<StagePainter::Point> Points;
	std::vector<int> Triangles;
	Tavro::Sprite Sprite;
	bool IsLight = false;
};

} // namespace Tavro
