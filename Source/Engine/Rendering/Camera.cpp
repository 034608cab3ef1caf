#include "Engine/Rendering/Camera.h"

#include <algorithm>
#include <numbers>

namespace Tavro {

void Camera::LookAt(Vec3 eye, Vec3 target)
{
	Place(eye, (target - eye).Normalized());
}

void Camera::Place(Vec3 eye, Vec3 ahead, Vec3 up)
{
	_eye = eye;
	if(ahead == Vec3())
		return;
	_ahead = ahead;
	_right = up.Cross(ahead).Normalized();
	// Straight up or down there is no right side: it stays as it was.
	if(_right == Vec3())
		_right = {1, 0, 0};
	_up = ahead.Cross(_right);
}

float Camera::ZoomAt(float distance) const
{
	const float half = std::clamp(FieldOfView, 1.f, 179.f) * std::numbers::pi_v<float> / 360;
	return Screen.h / 2 / std::tan(half) / std::max(distance, .05f);
}

Vec3 Camera::ToScreen(Vec3 point) const
{
	const Vec3 to = point - _eye;
	const float distance = to.Dot(_ahead), zoom = ZoomAt(distance);
	const Vec2 center = Screen.Center();
	return {center.x + to.Dot(_right) * zoom, center.y + to.Dot(_up) * zoom, distance};
}

Vec3 Camera::ToViewport(Vec3 point) const
{
	const Vec3 at = ToScreen(point);
	return {(at.x - Screen.x) / Screen.w, (at.y - Screen.y) / Screen.h, at.z};
}

Vec3 Camera::RayThrough(Vec2 screen) const
{
	const Vec2 off = (screen - Screen.Center()) / ZoomAt(1);
	return (_ahead + _right * off.x + _up * off.y).Normalized();
}

bool Camera::GroundUnder(Vec2 screen, Vec3 &point) const
{
	const Vec3 ray = RayThrough(screen);
	const float way = ray.y != 0 ? -_eye.y / ray.y : -1;
	if(!(way > 0))
		return false;
	point = _eye + ray * way;
	return true;
}

} // namespace Tavro
