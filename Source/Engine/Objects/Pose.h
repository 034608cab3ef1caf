#pragma once

#include "Engine/Rendering/Shapes.h"

namespace Tavro {

/// A rotation, as a quaternion.
struct Quat {
	float x = 0, y = 0, z = 0, w = 1;

	bool operator==(const Quat &) const = default;
	/// Combines two rotations; the right-hand one is applied first.
	Quat operator*(const Quat &b) const;
	Vec3 operator*(Vec3 v) const;
	Quat Inverse() const { return {-x, -y, -z, w}; }
	/// Degrees about z, then x, then y.
	static Quat Euler(Vec3 degrees);
	Vec3 ToEuler() const;
	static Quat About(Vec3 axis, float degrees);
	/// Turns +z towards this direction, keeping `up` upwards.
	static Quat Look(Vec3 forward, Vec3 up = {0, 1, 0});
	/// Spherical interpolation along the shorter arc.
	Quat Slerp(Quat to, float t) const;
};

inline Vec3 Blend(Vec3 from, Vec3 to, float t)
{
	return from + (to - from) * t;
}
/// Moves `from` towards `to` by at most `most`.
inline Vec3 MoveTowards(Vec3 from, Vec3 to, float most)
{
	Vec3 way = to - from;
	return way.Length() <= most ? to : from + way.Normalized() * most;
}

/// A 3D transform: position, rotation and scale.
struct Pose {
	Vec3 position;
	Quat rotation;
	Vec3 scale{1, 1, 1};

	/// Transforms a point from local to parent space.
	Vec3 Out(Vec3 point) const { return position + rotation * (scale * point); }
	Vec3 In(Vec3 point) const;
	/// Composes two poses: `inner` in this pose's parent space.
	Pose operator*(const Pose &inner) const;
	/// This pose, relative to `around`.
	Pose Within(const Pose &around) const;
};

} // namespace Tavro
