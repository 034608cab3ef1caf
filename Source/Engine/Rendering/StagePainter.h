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
	/// The halo of a glowing billboard, in sizes of the picture; 0 for none.
	static constexpr float UsualBloom = 1.6f;
	float Bloom = UsualBloom;
	/// The tint over sky and ground.
	Color Haze{0, 0, 0, 0};
	CloudShadows Clouds;
	RenderSettings Settings;

	void Add(const Figure &figure) { _figures.push_back(figure); }
	/// Adds an additive billboard with bloom.
	void AddGlowingBillboard(const Sprite &sprite, Vec3 center, Vec2 size, Color color, float degrees = 0);
	/// Adds an opaque billboard, such as a stone or a shield.
	void AddBillboard(const Sprite &sprite, Vec3 center, Vec2 size, Color color, float degrees = 0);
	/// Adds scenery that stands on the ground and is lit by the place.
	void AddScenery(const std::string &icon, Vec3 foot, float height, Color color);
	/// Adds a point light.
	void AddLight(Vec3 at, float reach, Color color) { _lights.push_back({at, reach, color}); }
	/// Adds a decal on the ground, below all figures.
	void AddDecal(const Sprite &sprite, Vec3 center, Vec2 size, Color color, bool isLight = true, float degrees = 0);
	/// Adds a particle system, which must stay alive until `Draw`.
	void Add(const Particles &particles);
	/// Adds a line; its width is in stage units. `part`, in fractions of the picture from its top left, is stretched along the
	/// whole line.
	void AddLine(std::vector<Vec3> points, float width, Color from, Color to, const Sprite &sprite = {}, bool isLight = true,
	             Rect part = {0, 0, 1, 1});
	struct Point {
		Vec3 At;
		Color Tint{};
		Vec2 InPicture{};
	};
	/// Adds a triangle mesh.
	void AddMesh(const Sprite &sprite, std::vector<Point> points, std::vector<int> triangles, bool isLight = false);

	void Draw();

	/// The screen position above a figure's head, where bars and numbers go; z is the number of screen units per stage unit
	/// there.
	Vec3 Head(const Figure &figure) const;
	/// A soft round light, and a ring.
	const Sprite &Glow() const { return _glow; }
	const Sprite &Ring() const { return _ring; }

private:
	struct Drawable {
		float Distance;
		int Kind, Index;
	};
	struct Billboard {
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
	struct Decal {
		Tavro::Sprite Sprite;
		Vec3 At;
		Vec2 Size;
		Tavro::Color Color;
		float Turn;
		bool IsLight;
	};
	struct Mesh {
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
	void DrawBillboard(const Billboard &billboard);
	void DrawParticles(const Particles &particles);
	void DrawMesh(const Mesh &mesh);
	void DrawDecal(const Decal &decal);
	Color Lit(Color color, Vec3 at) const;
	/// The summed light at a point.
	Color LightAt(Vec3 at) const;
	Color Shaded(Color color, Vec2 screen) const;
	const Sprite &Floor(const std::string &kind);
	/// An upright picture whose middle is at this point of the screen.
	void DrawSprite(const Sprite &sprite, Vec2 center, Vec2 size, Color top, Color bottom, float degrees = 0);
	void DrawSprite(const Sprite &sprite, Vec2 center, float size, Color top, Color bottom, float degrees = 0)
	{
		DrawSprite(sprite, center, {size, size}, top, bottom, degrees);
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
	std::vector<Billboard> _billboards;
	std::vector<Lamp> _lights;
	std::vector<Decal> _decals;
	std::vector<const Particles *> _particles;
	std::vector<Mesh> _meshes;
	std::vector<Drawable> _drawables;
};

} // namespace Tavro
