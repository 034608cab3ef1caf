#pragma once

#include <cmath>

namespace Tavro {

/// A point or a direction on the battlefield.
struct Vector2 {
	float X = 0, Y = 0;

	friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
	friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
	friend Vector2 operator*(Vector2 a, float factor) { return {a.X * factor, a.Y * factor}; }
	bool operator==(const Vector2 &) const = default;

	float Length() const { return std::sqrt(X * X + Y * Y); }
	/// The vector scaled to length 1, or zero when it is too short to have a direction.
	Vector2 Normalized() const
	{
		const float length = Length();
		return length > 0.00001f ? Vector2{X / length, Y / length} : Vector2{};
	}
};

struct Vector3 {
	float X = 0, Y = 0, Z = 0;
	bool operator==(const Vector3 &) const = default;
};

/// A unit's position on the battlefield and the direction it faces. The battlefield is flat; its y is the z of a 3D view.
class TavroPosition {
public:
	TavroPosition() = default;
	TavroPosition(float x, float y, float dirX, float dirY) : X(x), Y(y), DirX(dirX), DirY(dirY) {}
	TavroPosition(Vector2 pos, Vector2 dir) : X(pos.X), Y(pos.Y), DirX(dir.X), DirY(dir.Y) {}

	float X = 0, Y = 0, DirX = 0, DirY = 0;

	Vector2 Pos() const { return {X, Y}; }
	Vector2 Dir() const { return {DirX, DirY}; }
	Vector2 ToVector() const { return Pos(); }
	Vector3 ToVector3() const { return {X, 0, Y}; }
	Vector3 ToDirVector3() const { return {DirX, 0, DirY}; }
	void SetPos(float x, float y)
	{
		X = x;
		Y = y;
	}
	void SetDir(float x, float y)
	{
		DirX = x;
		DirY = y;
	}

	static float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
	static float Distance(const TavroPosition &a, const TavroPosition &b) { return Distance(a.Pos(), b.Pos()); }

	/// Walks at most `factor` units toward the target, never past it, and faces it.
	void MoveToPos(const TavroPosition &target, float factor)
	{
		const Vector2 way = target.Pos() - Pos();
		if(way.X * way.X + way.Y * way.Y >= 9.9999994e-11f)
			SetDir(way.Normalized());
		SetPos(factor > way.Length() ? target.Pos() : Pos() + Dir() * factor);
	}
	/// The point at this distance from the actor toward the target. Its direction is the vector from the actor to the target,
	/// not normalized.
	static TavroPosition GetArrivalPosition(Vector2 actor, Vector2 target, float distance)
	{
		const Vector2 way = target - actor;
		return {actor + way.Normalized() * distance, way};
	}
	TavroPosition GetArrivalPosition(const TavroPosition &target, float distance) const
	{
		return GetArrivalPosition(Pos(), target.Pos(), distance);
	}
	/// Scales the position vector to this length.
	void SetDistance(float distance) { SetPos(Pos().Normalized() * distance); }

	friend TavroPosition operator+(const TavroPosition &a, const TavroPosition &b) { return {a.Pos() + b.Pos(), a.Dir()}; }
	friend TavroPosition operator-(const TavroPosition &a, const TavroPosition &b) { return {a.Pos() - b.Pos(), a.Dir()}; }
	bool operator==(const TavroPosition &) const = default;

	void Fields(auto &a)
	{
		a(X);
		a(Y);
		a(DirX);
		a(DirY);
	}

private:
	void SetPos(Vector2 pos) { SetPos(pos.X, pos.Y); }
	void SetDir(Vector2 dir) { SetDir(dir.X, dir.Y); }
};

} // namespace Tavro
