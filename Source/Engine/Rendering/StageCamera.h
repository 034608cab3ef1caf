#pragma once

#include "Engine/Rendering/BoxCollider.h"
#include "Engine/Rendering/StagePainter.h"

namespace Tavro {

/// A camera that looks along its object's z axis. One in the world draws the whole screen, below the UI; others are shown by a
/// `StageView`.
class StageCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	float FieldOfView = 36;
	/// Widens the field of view on screens taller than 9:16, so that they show as much from side to side.
	bool KeepsWidth = false;
	/// What it looks at stands below the middle of the screen, by this share of its height.
	float Drop = 0;
	/// Of several that draw the screen, the highest comes last and counts as the main one.
	int Order = 0;
	/// The names of the layers that it sees; empty means all.
	std::vector<std::string> Sees;
	/// False: only a `StageView` that names it shows what it sees.
	bool OnScreen = true;

	/// The main camera; absent when the world has none.
	static Ref<StageCamera> Main();
	/// The world, as all its cameras see it.
	static void DrawWorld(Painter &painter);
	/// The projection for an area of the screen, at the camera's current pose.
	Tavro::Camera View(Rect screen) const;
	Tavro::Camera View() const;
	void Draw(Rect screen) const;
	/// Everything in a space, as this camera sees it.
	static void Draw(const Tavro::Camera &camera, const Object *space, uint64_t layers = ~0ull);
	/// The nearest visible collider under a screen point.
	Ref<BoxCollider> Pick(Vec2 screen) const;

private:
	uint64_t Layers() const;
};

} // namespace Tavro
