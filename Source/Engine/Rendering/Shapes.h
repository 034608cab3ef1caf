#pragma once

#include "Utils/Color.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Tavro {

/// Limits a number to the range from 0 to 1.
inline float Clamp(float x)
{
	return std::clamp(x, 0.f, 1.f);
}

struct Vec2 {
	float x = 0, y = 0;

	bool operator==(const Vec2 &) const = default;
	Vec2 operator+(Vec2 b) const { return {x + b.x, y + b.y}; }
	Vec2 operator-(Vec2 b) const { return {x - b.x, y - b.y}; }
	Vec2 operator-() const { return {-x, -y}; }
	Vec2 operator*(float by) const { return {x * by, y * by}; }
	Vec2 operator*(Vec2 b) const { return {x * b.x, y * b.y}; }
	Vec2 operator/(float by) const { return {x / by, y / by}; }
	Vec2 &operator+=(Vec2 b) { return *this = *this + b; }
	Vec2 &operator-=(Vec2 b) { return *this = *this - b; }
	float Length() const { return std::hypot(x, y); }
};

struct Vec3 {
	float x = 0, y = 0, z = 0;

	Vec3() = default;
	constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
	constexpr Vec3(Vec2 flat) : x(flat.x), y(flat.y) {}

	Vec2 Flat() const { return {x, y}; }
	bool operator==(const Vec3 &) const = default;
	Vec3 operator+(Vec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
	Vec3 operator-(Vec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
	Vec3 operator-() const { return {-x, -y, -z}; }
	Vec3 operator*(float by) const { return {x * by, y * by, z * by}; }
	Vec3 operator*(Vec3 b) const { return {x * b.x, y * b.y, z * b.z}; }
	Vec3 operator/(float by) const { return {x / by, y / by, z / by}; }
	Vec3 &operator+=(Vec3 b) { return *this = *this + b; }
	Vec3 &operator-=(Vec3 b) { return *this = *this - b; }
	float Dot(Vec3 b) const { return x * b.x + y * b.y + z * b.z; }
	Vec3 Cross(Vec3 b) const { return {y * b.z - z * b.y, z * b.x - x * b.z, x * b.y - y * b.x}; }
	float Length() const { return std::sqrt(Dot(*this)); }
	/// The unit vector; zero stays zero.
	Vec3 Normalized() const
	{
		float length = Length();
		return length > 0 ? *this / length : Vec3();
	}
};

/// A rectangle on the virtual screen: y up, origin at the bottom left.
struct Rect {
	float x = 0, y = 0, w = 0, h = 0;

	bool operator==(const Rect &) const = default;
	float Right() const { return x + w; }
	float Top() const { return y + h; }
	Vec2 Size() const { return {w, h}; }
	Vec2 Center() const { return {x + w / 2, y + h / 2}; }
	/// The point at this share of the width and the height.
	Vec2 At(Vec2 share) const { return {x + w * share.x, y + h * share.y}; }
	bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Top(); }
	bool Meets(const Rect &r) const { return x < r.Right() && r.x < Right() && y < r.Top() && r.y < Top(); }
};

/// A 2D affine transform: x to (a x + c y + e), y to (b x + d y + f).
struct Affine {
	float a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;

	bool operator==(const Affine &) const = default;
	Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
	/// Composes two transforms; `inner` is applied first.
	Affine operator*(const Affine &inner) const
	{
		Vec2 x{a * inner.a + c * inner.b, b * inner.a + d * inner.b}, y{a * inner.c + c * inner.d, b * inner.c + d * inner.d};
		Vec2 at = *this * Vec2{inner.e, inner.f};
		return {x.x, x.y, y.x, y.y, at.x, at.y};
	}
	/// The identity, if the transform is singular.
	Affine Inverse() const
	{
		float area = a * d - b * c;
		if(area == 0)
			return {};
		Affine back{d / area, -b / area, -c / area, a / area, 0, 0};
		Vec2 at = back * Vec2{e, f};
		back.e = -at.x;
		back.f = -at.y;
		return back;
	}
};

} // namespace Tavro
