#pragma once

#include "Engine/Rendering/StageBody.h"

namespace Tavro {

/// The backdrop of a 3D space: sky, ground, distant scenery and atmosphere. Moving its object scrolls the ground under the other
/// bodies.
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

/// A picture in 3D, as large as the scale of its object. It stands upright or, if `Lies`, flat on the ground, and is drawn as a
/// glow or, without `IsLight`, as an opaque object.
class PictureBody : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	/// A name in the icon pack, or "ring" for a ring. Without an icon or a sprite it is a soft round light.
	std::string Icon;
	/// Set by code, in place of an icon.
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
	void Show(StagePainter &stage) override { stage.AddLine(Points, Width, From, To, Sprite, IsLight, Part); }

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
