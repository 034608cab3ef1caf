#pragma once

#include "Engine/Rendering/BoxCollider.h"
#include "Engine/Rendering/StagePainter.h"

namespace Tavro {

/// An object that looks along its own z axis. One in the world draws the whole screen, below the interface; one below a
/// `StageView` draws what that shows.
class StageCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	float FieldOfView = 36;
	/// Of several that draw the screen, the highest comes last and counts as the main one.
	int Order = 0;
	/// The layers that it sees, by name; none: all.
	std::vector<std::string> Sees;
	/// A place of the theme that everything stands in; empty: only what is there is drawn.
	std::string Place;
	/// How far the place has moved against those who stand in it.
	Vec3 Scroll;
	float Brightness = 1;

	/// None when no camera looks at the world.
	static Ref<StageCamera> Main();
	/// The world, as all its cameras see it.
	static void DrawWorld(Painter &painter);
	/// As it looks now, into an area of the screen: for projections and rays.
	Tavro::Camera View(Rect screen) const;
	Tavro::Camera View() const;
	void Draw(Rect screen) const;
	/// The nearest thing under a point of the screen that it sees.
	Ref<BoxCollider> Pick(Vec2 screen) const;

private:
	uint64_t Layers() const;
};

} // namespace Tavro
