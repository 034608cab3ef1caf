#pragma once

#include "Engine/Rendering/Shapes.h"

namespace Tavro {

/// A perspective camera: projects 3D points (y up, z away from the viewer) to the screen.
class Camera {
public:
	/// Stands at `eye` and looks at `target`.
	void LookAt(Vec3 eye, Vec3 target);
	/// Places the camera by its axes, which must be unit vectors.
	void Place(Vec3 eye, Vec3 ahead, Vec3 up = {0, 1, 0});

	Vec3 Eye() const { return _eye; }
	Vec3 Ahead() const { return _ahead; }

	/// The vertical field of view, in degrees.
	float FieldOfView = 36;
	/// The viewport on the virtual screen.
	Rect Screen{0, 0, 1080, 1920};

	/// Projects a point to the virtual screen; z is its distance, negative behind the camera.
	Vec3 ToScreen(Vec3 point) const;
	/// Like `ToScreen`, in normalized coordinates.
	Vec3 ToViewport(Vec3 point) const;
	/// Screen units per world unit at this distance.
	float ZoomAt(float distance) const;
	/// The direction of the picking ray through a screen point.
	Vec3 RayThrough(Vec2 screen) const;
	/// Where that ray meets the ground (y = 0); false when it never does.
	bool GroundUnder(Vec2 screen, Vec3 &point) const;

private:
	Vec3 _eye{0, 7.4f, -14.5f}, _right{1, 0, 0}, _up{0, 1, 0}, _ahead{0, 0, 1};
};

} // namespace Tavro
