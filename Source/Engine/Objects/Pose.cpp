/*
 * Does the rotation and transform arithmetic behind Quat and Pose. About turns an axis and an
 * angle into a quaternion, Euler multiplies three of those, and Look builds on Euler. Inverse only
 * negates x, y and z, so Look, In and Within need unit quaternions to come out right. Public
 * angles are in degrees and pass through DEGREE on their way to the trigonometric functions.
 */
#include "Engine/Objects/Pose.h"

#include <algorithm>

namespace Tavro {

static const float DEGREE = float(M_PI) / 180;

Quat Quat::operator*(const Quat &b) const
{
	return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z, w * b.z + z * b.w + x * b.y - y * b.x,
	        w * b.w - x * b.x - y * b.y - z * b.z};
}

Vec3 Quat::operator*(Vec3 v) const
{
	// The product q * v * q⁻¹ written out for a unit quaternion, which needs two cross products
	// instead of two full multiplications.
	Vec3 axis{x, y, z}, t = axis.Cross(v) * 2;
	return v + t * w + axis.Cross(t);
}

Quat Quat::About(Vec3 axis, float degrees)
{
	axis = axis.Normalized() * std::sin(degrees * DEGREE / 2);
	return {axis.x, axis.y, axis.z, std::cos(degrees * DEGREE / 2)};
}

Quat Quat::Euler(Vec3 degrees)
{
	return About({0, 1, 0}, degrees.y) * About({1, 0, 0}, degrees.x) * About({0, 0, 1}, degrees.z);
}

Vec3 Quat::ToEuler() const
{
	float tilt = 2 * (w * x - y * z);
	// Maps negative angles into the upper half of the turn: -90 becomes 270.
	auto whole = [](float radians) {
		float degrees = radians / DEGREE;
		return degrees < 0 ? degrees + 360 : degrees;
	};
	// Gimbal lock: looking straight up or down, only the sum of the other two angles is defined.
	if(std::abs(tilt) > .99999f)
		return {whole(std::copysign(float(M_PI) / 2, tilt)), whole(2 * std::atan2(y, w)), 0};
	return {whole(std::asin(tilt)), whole(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
	        whole(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quat Quat::Look(Vec3 forward, Vec3 up)
{
	forward = forward.Normalized();
	if(forward == Vec3())
		return {};
	// Height is negated because a positive turn about x tips +z downwards: forward (0, 1, 0) gives
	// -90. The clamp keeps asin from returning NaN when rounding leaves y slightly above 1.
	float side = std::atan2(forward.x, forward.z) / DEGREE, height = -std::asin(std::clamp(forward.y, -1.f, 1.f)) / DEGREE;
	Quat look = Euler({height, side, 0});
	// The roll that brings the head up.
	Vec3 wanted = look.Inverse() * up;
	// If `up` is parallel to the view, its x and y vanish here and no roll is applied.
	return look * About({0, 0, 1}, wanted.x || wanted.y ? -std::atan2(wanted.x, wanted.y) / DEGREE : 0);
}

Quat Quat::Slerp(Quat to, float t) const
{
	float dot = x * to.x + y * to.y + z * to.z + w * to.w;
	// A quaternion and its negation are the same rotation; flipping the sign selects the shorter
	// arc.
	if(dot < 0) {
		to = {-to.x, -to.y, -to.z, -to.w};
		dot = -dot;
	}
	float angle = std::acos(std::min(dot, 1.f)), a = 1 - t, b = t;
	// Below this angle sin(angle) approaches 0, so the plain linear weights stay in use and no
	// division by zero occurs.
	if(angle > 1e-3f) {
		a = std::sin(a * angle) / std::sin(angle);
		b = std::sin(b * angle) / std::sin(angle);
	}
	return {a * x + b * to.x, a * y + b * to.y, a * z + b * to.z, a * w + b * to.w};
}

Vec3 Pose::In(Vec3 point) const
{
	Vec3 p = rotation.Inverse() * (point - position);
	// An axis of scale 0 has no inverse; it yields 0 instead of infinity.
	return {scale.x ? p.x / scale.x : 0, scale.y ? p.y / scale.y : 0, scale.z ? p.z / scale.z : 0};
}

Pose Pose::operator*(const Pose &inner) const
{
	return {Out(inner.position), rotation * inner.rotation, scale * inner.scale};
}

Pose Pose::Within(const Pose &around) const
{
	Vec3 s = around.scale;
	// Solves `around * result == *this`, except on axes where `around` has scale 0.
	return {around.In(position),
	        around.rotation.Inverse() * rotation,
	        {s.x ? scale.x / s.x : 0, s.y ? scale.y / s.y : 0, s.z ? scale.z / s.z : 0}};
}

} // namespace Tavro
