#pragma once

#include "Engine/Rendering/Shapes.h"

namespace Tavro {

/// A rotation in space.
struct Quat {
	float x = 0, y = 0, z = 0, w = 1;

	bool operator==(const Quat &) const = default;
	/// The right one first.
	Quat operator*(const Quat &b) const;
	Vec3 operator*(Vec3 v) const;
	Quat Inverse() const { return {-x, -y, -z, w}; }
	/// Degrees about z, then x, then y.
	static Quat Euler(Vec3 degrees);
	Vec3 ToEuler() const;
	static Quat About(Vec3 axis, float degrees);
	/// Turns +z towards this direction, with the head up.
	static Quat Look(Vec3 forward, Vec3 up = {0, 1, 0});
	/// Part of the way to another rotation, by the shorter way.
	Quat Slerp(Quat to, float t) const;
};

inline Vec3 Blend(Vec3 from, Vec3 to, float t)
{
	return from + (to - from) * t;
}
/// Towards `to`, by so much at most.
inline Vec3 MoveTowards(Vec3 from, Vec3 to, float most)
{
	Vec3 way = to - from;
	return way.Length() <= most ? to : from + way.Normalized() * most;
}

/// Where something stands in space, how it is turned, and how large it is.
struct Pose {
	Vec3 position;
	Quat rotation;
	Vec3 scale{1, 1, 1};

	/// From its own space to the one around it.
	Vec3 Out(Vec3 point) const { return position + rotation * (scale * point); }
	Vec3 In(Vec3 point) const;
	/// A pose within this one, seen from around it.
	Pose operator*(const Pose &inner) const;
	/// A pose around this one, seen from within.
	Pose Within(const Pose &around) const;
};

} // namespace Tavro
