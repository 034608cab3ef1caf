#pragma once

#include "Engine/Rendering/Shapes.h"

namespace Tavro {

/// Looks into a space of three dimensions (y up, z away from the viewer) and says where its points lie on the screen.
class Camera {
public:
	/// Stands at `eye` and looks at `target`.
	void LookAt(Vec3 eye, Vec3 target);
	/// The same by its axes, as an object that carries a camera has them: both of length one.
	void Place(Vec3 eye, Vec3 ahead, Vec3 up = {0, 1, 0});

	Vec3 Eye() const { return _eye; }
	Vec3 Ahead() const { return _ahead; }

	/// In degrees, from the lower to the upper edge of the screen.
	float FieldOfView = 36;
	/// The part of the virtual screen that it fills.
	Rect Screen{0, 0, 1080, 1920};

	/// The point on the virtual screen; z is how far away it is, below 0 behind the camera.
	Vec3 ToScreen(Vec3 point) const;
	/// The same in shares of the screen.
	Vec3 ToViewport(Vec3 point) const;
	/// How many units of the screen a unit of the space takes at this distance.
	float ZoomAt(float distance) const;
	/// Where the ray through a point of the screen begins and where it goes: for picking.
	Vec3 RayThrough(Vec2 screen) const;
	/// Where that ray meets the ground (y = 0); false when it never does.
	bool GroundUnder(Vec2 screen, Vec3 &point) const;

private:
	Vec3 _eye{0, 7.4f, -14.5f}, _right{1, 0, 0}, _up{0, 1, 0}, _ahead{0, 0, 1};
};

} // namespace Tavro
