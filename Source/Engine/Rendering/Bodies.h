#pragma once

#include "Engine/Rendering/StageBody.h"

namespace Tavro {

/// The backdrop of a 3D space: sky, ground, distant scenery and atmosphere. It moves with its object, while other bodies stand
/// still.
class PlaceBody : public StageBody {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFrame(float seconds) override;
	void Show(StagePainter &stage) override;

	/// The name of a place in the theme.
	std::string Place;
	/// The brightness of everything except lights.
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

	/// A name in the icon pack, drawn flat; or set by code. Without either it is a soft round light; "ring" is a ring.
	std::string Icon;
	Tavro::Sprite Sprite;
	Tavro::Color Color{255, 255, 255};
	bool Lies = false, IsLight = true;
};

/// A particle emitter with a style of the theme. It restarts on each activation, with its object's rotation and scale at that
/// moment.
class ParticleBody : public StageBody {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFrame(float seconds) override;
	void Show(StagePainter &stage) override;

	std::string Style;
	/// Stops emitting; live particles continue.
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
	/// The texture, stretched once along the line. A part of it (normalized, from the top left) selects one frame of a lightning.
	Tavro::Sprite Sprite;
	Rect Part{0, 0, 1, 1};
	bool IsLight = true;
};

/// A mesh that code builds, in the object's local space.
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
