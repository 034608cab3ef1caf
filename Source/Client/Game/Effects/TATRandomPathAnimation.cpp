/*
 * Leads an object along a curve through space: OnStart turns the control points into a dense row
 * of points, may bend them at random, and OnFrame walks along the row. The points stay in world
 * space, so later moves of the object do not shift the curve.
 */
#include "TATRandomPathAnimation.h"

#include "Utils/TavroRandom.h"

#include <numbers>

namespace Tavro {

DESCRIBE(TATRandomPathAnimation, Component, ctrPointPos, life, speed, randomPath, follow, loop, _loop, randomValue,
         randomFrequancy)

/// The point of the Bézier curve that has all these as its control points.
static Vec3 PointOfCurve(std::vector<Vec3> points, float t)
{
	for(; points.size() > 1; points.pop_back())
		for(size_t i = 0; i + 1 < points.size(); ++i)
			points[i] = Blend(points[i], points[i + 1], t);
	return points[0];
}

void TATRandomPathAnimation::OnStart()
{
	if(life > 0)
		Owner().DestroyAfter(life);
	std::vector<Vec3> controls{Owner().Position()};
	for(size_t i = 3; i + 2 < ctrPointPos.size(); i += 3)
		controls.push_back(Owner().ToWorld({ctrPointPos[i], ctrPointPos[i + 1], ctrPointPos[i + 2]}));
	// Ten points for each control point. Dividing by count - 1 lets the parameter reach exactly 1,
	// so the last point is the last control point; count is at least 10, so the divisor is never
	// 0.
	const size_t count = controls.size() * Smoothness;
	for(size_t i = 0; i < count; ++i)
		refPointPos.push_back(PointOfCurve(controls, float(i) / float(count - 1)));
	if(randomPath)
		Randomize();
	// This must follow Randomize, because the bends change the direction of the first segment.
	if(follow)
		Owner().SetRotation(RotationAt(0));
}

void TATRandomPathAnimation::Randomize()
{
	const Vec3 direction{TavroRandom::Range(-1.f, 1.f), TavroRandom::Range(-1.f, 1.f), TavroRandom::Range(-1.f, 1.f)};
	// Both values grow by up to 30 percent, so 1 becomes something from 1 to 1.3.
	randomValue += TavroRandom::Range(0.f, .3f * randomValue);
	randomFrequancy += TavroRandom::Range(0.f, .3f * randomFrequancy);
	for(size_t i = 0; i < refPointPos.size(); ++i) {
		const float angle = float(i) / float(refPointPos.size()) * std::numbers::pi_v<float>;
		const Vec3 phase = direction * (angle * randomFrequancy);
		refPointPos[i] += Vec3(std::cos(phase.x), std::cos(phase.y), std::cos(phase.z)) * (std::sin(angle) * randomValue);
	}
}

Quat TATRandomPathAnimation::RotationAt(size_t index) const
{
	index = std::max<size_t>(index, 1);
	return Quat::Look(refPointPos[index] - refPointPos[index - 1]);
}

void TATRandomPathAnimation::OnFrame(float seconds)
{
	if(!_loop)
		return;
	Object &self = Owner();
	// All three coordinates count: a curve that only rises would be at every point at once.
	if((refPointPos[indexWayPoint] - self.Position()).Length() < 1e-4f && (loop || indexWayPoint + 1 < refPointPos.size()))
		indexWayPoint = (indexWayPoint + 1) % refPointPos.size();
	const float step = speed * seconds;
	self.SetPosition(MoveTowards(self.Position(), refPointPos[indexWayPoint], step));
	// The turn is eased by distance, not by time: a step of .1 covers .08 of the remaining angle.
	if(follow)
		self.SetRotation(self.Rotation().Slerp(RotationAt(indexWayPoint), std::min(step * .8f, 1.f)));
}

} // namespace Tavro
