/*
 * Keeps a list of the enabled cameras and turns each one's pose into a projection, with which the
 * bodies of its space are drawn on the one shared stage. `DrawWorld` and `Main` use the same
 * sorted list, so the main camera is the one drawn last. `Pick` applies the same view, space and
 * layers as drawing does.
 */
#include "Engine/Rendering/StageCamera.h"

#include "Engine/Objects/World.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/StageBody.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tavro {

DESCRIBE(StageCamera, Component, FieldOfView, KeepsWidth, Drop, Order, Sees, OnScreen)

static std::vector<StageCamera *> &Cameras()
{
	static auto &cameras = *new std::vector<StageCamera *>;
	return cameras;
}

void StageCamera::OnEnable()
{
	Owner().EnterSpace();
	Cameras().push_back(this);
}

void StageCamera::OnDisable()
{
	std::erase(Cameras(), this);
}

/// The cameras that draw the screen, the main one last.
static std::vector<StageCamera *> WorldCameras()
{
	std::vector<StageCamera *> all;
	std::ranges::copy_if(Cameras(), std::back_inserter(all),
	                     [](const StageCamera *camera) { return camera->OnScreen && !StageBody::SpaceOf(camera->Owner()); });
	// Among equal orders the camera enabled last stays last, and so becomes the main one.
	std::ranges::stable_sort(all, {}, &StageCamera::Order);
	return all;
}

Ref<StageCamera> StageCamera::Main()
{
	const auto all = WorldCameras();
	return all.empty() ? nullptr : all.back();
}

void StageCamera::DrawWorld(Painter &painter)
{
	for(const StageCamera *camera : WorldCameras())
		World::Guard(*camera, "Draw", [&] { camera->Draw(painter.Screen()); });
}

Tavro::Camera StageCamera::View(Rect screen) const
{
	const Pose pose = Owner().WorldPose();
	Camera camera;
	camera.Place(pose.position, pose.rotation * Vec3(0, 0, 1), pose.rotation * Vec3(0, 1, 0));
	camera.FieldOfView = FieldOfView;
	// At 9:16 this is 1. A screen of 1080 x 2400 gives 1.25, which widens 36 degrees to about 44.
	// The tangent is scaled, not the angle, because width on screen grows with the tangent.
	if(const float tallness = screen.h / screen.w * 9 / 16; KeepsWidth && tallness > 1) {
		constexpr float toRadians = std::numbers::pi_v<float> / 180;
		camera.FieldOfView = 2 * std::atan(std::tan(FieldOfView / 2 * toRadians) * tallness) / toRadians;
	}
	// The viewport extends below the screen, which moves its centre down.
	camera.Screen = {screen.x, screen.y - 2 * Drop * screen.h, screen.w, screen.h * (1 + 2 * Drop)};
	return camera;
}

Tavro::Camera StageCamera::View() const
{
	const Object *space = StageBody::SpaceOf(Owner());
	return View(space ? space->Area : Drawing::Get().Painter.Screen());
}

uint64_t StageCamera::Layers() const
{
	// Unknown names are skipped, so a list of nothing but unknown names sees no layer at all.
	uint64_t layers = Sees.empty() ? ~0ull : 0;
	for(const std::string &name : Sees)
		if(const int layer = Object::FindLayer(name); layer >= 0)
			layers |= 1ull << layer;
	return layers;
}

void StageCamera::Draw(Rect screen) const
{
	Draw(View(screen), StageBody::SpaceOf(Owner()), Layers());
}

void StageCamera::Draw(const Tavro::Camera &camera, const Object *space, uint64_t layers)
{
	StagePainter &stage = Drawing::Get().Stage;
	// The stage still holds the values of the camera drawn before. The new camera must be in place
	// before the bodies submit themselves, as `AddLine` turns its ribbons towards it at once.
	stage.Camera = camera;
	stage.Place = nullptr;
	stage.Scroll = {};
	stage.Brightness = 1;
	stage.Bloom = StagePainter::UsualBloom;
	stage.Haze = {0, 0, 0, 0};
	stage.Clouds = {};
	StageBody::ShowAll(stage, space, layers);
	stage.Draw();
}

Ref<BoxCollider> StageCamera::Pick(Vec2 screen) const
{
	const Tavro::Camera view = View();
	const Object *space = StageBody::SpaceOf(Owner());
	const uint64_t layers = Layers();
	Ref<BoxCollider> nearest;
	float distance = INFINITY;
	// A negative distance counts as a miss. Of two boxes at the same distance the first one found
	// wins.
	for(const Ref<BoxCollider> &box : World::FindAll<BoxCollider>())
		if(const float at = box->Hit(view.Eye(), view.RayThrough(screen)); at >= 0 && at < distance && box->IsEnabled() &&
		                                                                   layers >> box->Owner().Layer & 1 &&
		                                                                   StageBody::SpaceOf(box->Owner()) == space) {
			nearest = box;
			distance = at;
		}
	return nearest;
}

} // namespace Tavro
