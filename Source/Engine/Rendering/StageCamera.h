#pragma once

#include "Engine/Rendering/BoxCollider.h"
#include "Engine/Rendering/StagePainter.h"

namespace Tavro {

/// An object that looks along its own z axis. One in the world draws the whole screen, below the interface; what others
/// see is shown by a `StageView`.
class StageCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	float FieldOfView = 36;
	/// What it looks at stands below the middle of the screen, by this share of its height.
	float Drop = 0;
	/// Of several that draw the screen, the highest comes last and counts as the main one.
	int Order = 0;
	/// The layers that it sees, by name; none: all.
	std::vector<std::string> Sees;
	/// False: only a `StageView` that names it shows what it sees.
	bool OnScreen = true;

	/// None when no camera looks at the world.
	static Ref<StageCamera> Main();
	/// The world, as all its cameras see it.
	static void DrawWorld(Painter &painter);
	/// As it looks now, into an area of the screen: for projections and rays.
	Tavro::Camera View(Rect screen) const;
	Tavro::Camera View() const;
	void Draw(Rect screen) const;
	/// Everything in a space, as this camera sees it.
	static void Draw(const Tavro::Camera &camera, const Object *space, uint64_t layers = ~0ull);
	/// The nearest thing under a point of the screen that it sees.
	Ref<BoxCollider> Pick(Vec2 screen) const;

private:
	uint64_t Layers() const;
};

} // namespace Tavro
