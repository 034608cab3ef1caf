#pragma once

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Figure.h"
#include "Engine/Rendering/PictureStore.h"
#include "Engine/Rendering/RenderSettings.h"
#include "Engine/Rendering/Theme.h"

namespace Tavro {

/// Draws a 3D space: its backdrop, figures, pictures, lights and particles. They are added anew in each frame, in any order;
/// `Draw` sorts them from far to near.
class StagePainter {
public:
	StagePainter(Painter &painter, Theme &theme, PictureStore &pictures);

	Tavro::Camera Camera;
	/// The style of the backdrop. If null, only what was added is drawn, as for a model in a popup.
	const PlaceStyle *Place = nullptr;
	/// The backdrop's scroll offset: a travelling party stands still while the ground moves.
	Vec3 Scroll;
	/// The brightness of everything except lights, to dim a fight behind a menu.
	float Brightness = 1;
	/// The halo of a shining picture, in sizes of the picture; 0 for none.
	static constexpr float UsualBloom = 1.6f;
	float Bloom = UsualBloom;
	/// The tint over sky and ground.
	Color Haze{0, 0, 0, 0};
	CloudShadows Clouds;
	RenderSettings Settings;

	void Add(const Figure &figure) { _figures.push_back(figure); }
	/// Adds an additive billboard with bloom.
	void Shine(const Sprite &sprite, Vec3 center, Vec2 size, Color color, float degrees = 0);
	/// Adds an opaque billboard, such as a stone or a shield.
	void Stand(const Sprite &sprite, Vec3 center, Vec2 size, Color color, float degrees = 0);
	/// Adds scenery that stands on the ground and is lit by the place.
	void Plant(const std::string &icon, Vec3 foot, float height, Color color);
	/// Adds a point light.
	void Light(Vec3 at, float reach, Color color) { _lights.push_back({at, reach, color}); }
	/// Adds a decal on the ground, below all figures.
	void Lay(const Sprite &sprite, Vec3 center, Vec2 size, Color color, bool isLight = true, float degrees = 0);
	/// Adds a particle system, which must stay alive until `Draw`.
	void Add(const Particles &particles);
	/// Adds a line; its width is in stage units. `part`, in fractions of the picture from its top left, is stretched along the
	/// whole line.
	void Line(std::vector<Vec3> points, float width, Color from, Color to, const Sprite &sprite = {}, bool isLight = true,
	          Rect part = {0, 0, 1, 1});
	struct Point {
		Vec3 At;
		Color Tint{};
		Vec2 InPicture{};
	};
	/// Adds a triangle mesh.
	void Mesh(const Sprite &sprite, std::vector<Point> points, std::vector<int> triangles, bool isLight = false);

	void Draw();

	/// The screen position above a figure's head, where bars and numbers go; z is the number of screen units per stage unit
	/// there.
	Vec3 Head(const Figure &figure) const;
	/// A soft round light, and a ring.
	const Sprite &Glow() const { return _glow; }
	const Sprite &Ring() const { return _ring; }

private:
	struct Thing {
		float Distance;
		int Kind, Index;
	};
	struct Shining {
		Tavro::Sprite Sprite;
		Vec3 At;
		Vec2 Size;
		float Turn;
		Tavro::Color Color;
		bool IsLight, IsLit = false;
	};
	struct Lamp {
		Vec3 At;
		float Reach;
		Tavro::Color Color;
	};
	struct Lying {
		Tavro::Sprite Sprite;
		Vec3 At;
		Vec2 Size;
		Tavro::Color Color;
		float Turn;
		bool IsLight;
	};
	struct Made {
		Tavro::Sprite Sprite;
		std::vector<Point> Points;
		std::vector<int> Triangles;
		bool IsLight;
	};
	void DrawSky(float horizon);
	void DrawGround();
	void DrawFar(float horizon);
	void DrawShadow(const Figure &figure);
	void DrawFigure(const Figure &figure);
	void DrawShining(const Shining &shining);
	void DrawParticles(const Particles &particles);
	void DrawMade(const Made &made);
	void DrawLying(const Lying &lying);
	Color Lit(Color color, Vec3 at) const;
	/// The summed light at a point.
	Color LightAt(Vec3 at) const;
	Color Shaded(Color color, Vec2 screen) const;
	const Sprite &Floor(const std::string &kind);
	/// An upright picture whose middle is at this point of the screen.
	void Upright(const Sprite &sprite, Vec2 center, Vec2 size, Color top, Color bottom, float degrees = 0);
	void Upright(const Sprite &sprite, Vec2 center, float size, Color top, Color bottom, float degrees = 0)
	{
		Upright(sprite, center, {size, size}, top, bottom, degrees);
	}

	Painter &_painter;
	Theme &_theme;
	PictureStore &_pictures;
	Sprite _glow, _ring;
	std::map<std::string, Sprite> _floors;

	/// The point of the ground in the middle of the screen, the direction ahead along the ground, and the distance to that point.
	Vec3 _focus, _ahead;
	float _distance = 1;
	std::vector<Figure> _figures;
	std::vector<Shining> _shining;
	std::vector<Lamp> _lights;
	std::vector<Lying> _lying;
	std::vector<const Particles *> _particles;
	std::vector<Made> _made;
	std::vector<Thing> _things;
};

} // namespace Tavro
