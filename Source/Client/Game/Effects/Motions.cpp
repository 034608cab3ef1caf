/*
 * Moves objects a little each frame: one component spins its object, one turns it to the main
 * camera, one walks it along a precomputed curve, and one makes a rig trail a target. The curve is
 * built once in OnStart, and OnFrame then only steps from point to point, so OnStart must have
 * filled the points first. The follower works in the late frame instead, and sets the main
 * camera's field of view after it has moved the rig.
 */
#include "Motions.h"

#include "Engine/Rendering/StageCamera.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Input.h"
#include "Utils/TavroRandom.h"

#include <numbers>

namespace Tavro {

DESCRIBE(RotateThis, Component, m_speed, m_local, m_delay, m_duration, m_preserveRotation, m_ignoreTimeScale, m_randomInitialX,
         m_randomInitialY, m_randomInitialZ)
DESCRIBE(BillBoard, Component)
DESCRIBE(TATRandomPathAnimation, Component, ctrPointPos, life, speed, randomPath, follow, loop, _loop, randomValue,
         randomFrequancy)
DESCRIBE(SmoothFollow, Component, Target, TargetOfTarget, MinFov, MaxFov, BaseFov, Distance, Height, HeightDamping,
         RotationDamping, ActiveActionCamera, Reset)

void RotateThis::Reset()
{
	m_playTime = 0;
	// This comes before the random angles, so an axis that is not random keeps its angle from the
	// preserved rotation, not from wherever the spin had stopped.
	if(m_preserveRotation)
		SetRotation(m_preservedRotation);
	if(!m_randomInitialX && !m_randomInitialY && !m_randomInitialZ)
		return;
	const Vec3 now = Rotation().ToEuler();
	const auto angle = [](bool isRandom, float kept) { return isRandom ? TavroRandom::Range(0.f, 360.f) : kept; };
	SetRotation(Quat::Euler({angle(m_randomInitialX, now.x), angle(m_randomInitialY, now.y), angle(m_randomInitialZ, now.z)}));
}

void RotateThis::OnFrame(float seconds)
{
	// `time` is the play time before this frame. With a delay of 1 and a duration of 2, the object
	// turns in frames that begin between 1 and 3 seconds, both included.
	const float step = m_ignoreTimeScale ? GameTime::RealStep : seconds, time = std::exchange(m_playTime, m_playTime + step);
	if(time < m_delay || (m_duration > 0 && time > m_delay + m_duration))
		return;
	const Quat turn = Quat::Euler(m_speed * step);
	// The order of the factors picks the axes: a turn on the right is about the object's own axes,
	// one on the left about those of the world.
	SetRotation(m_local ? Rotation() * turn : turn * Rotation());
}

void BillBoard::OnFrame(float)
{
	if(const Ref<StageCamera> camera = StageCamera::Main())
		Owner().LookAt(camera->Owner().Position());
}

// ---- Along a curve

/// The point of the Bézier curve that has all these as its control points.
static Vec3 PointOfCurve(std::vector<Vec3> points, float t)
{
	// Each pass blends neighbours and drops the last point, until one is left. At t = .5 the
	// heights 0, 10, 0 become 5, 5 and then 5. The points come by value because they are
	// overwritten.
	for(; points.size() > 1; points.pop_back())
		for(size_t i = 0; i + 1 < points.size(); ++i)
			points[i] = Blend(points[i], points[i + 1], t);
	return points[0];
}

void TATRandomPathAnimation::OnStart()
{
	if(life > 0)
		Owner().DestroyAfter(life);
	// The object's current position replaces the first triple, so reading starts at index 3. Nine
	// numbers give three control points and thus 30 curve points; an incomplete triple at the end
	// is ignored.
	std::vector<Vec3> controls{Owner().Position()};
	for(size_t i = 3; i + 2 < ctrPointPos.size(); i += 3)
		controls.push_back(Owner().ToWorld({ctrPointPos[i], ctrPointPos[i + 1], ctrPointPos[i + 2]}));
	const size_t count = controls.size() * Smoothness;
	for(size_t i = 0; i < count; ++i)
		refPointPos.push_back(PointOfCurve(controls, float(i) / float(count - 1)));
	if(randomPath)
		Randomize();
	if(follow)
		Owner().SetRotation(RotationAt(0));
}

void TATRandomPathAnimation::Randomize()
{
	const Vec3 direction{TavroRandom::Range(-1.f, 1.f), TavroRandom::Range(-1.f, 1.f), TavroRandom::Range(-1.f, 1.f)};
	randomValue += TavroRandom::Range(0.f, .3f * randomValue);
	randomFrequancy += TavroRandom::Range(0.f, .3f * randomFrequancy);
	for(size_t i = 0; i < refPointPos.size(); ++i) {
		// The sine is 0 at the first point, so the curve still begins at the object, and the bend
		// is strongest halfway.
		const float angle = float(i) / float(refPointPos.size()) * std::numbers::pi_v<float>;
		const Vec3 phase = direction * (angle * randomFrequancy);
		refPointPos[i] += Vec3(std::cos(phase.x), std::cos(phase.y), std::cos(phase.z)) * (std::sin(angle) * randomValue);
	}
}

Quat TATRandomPathAnimation::RotationAt(size_t index) const
{
	// The first point has no predecessor, so it takes the direction of the first segment.
	index = std::max<size_t>(index, 1);
	return Quat::Look(refPointPos[index] - refPointPos[index - 1]);
}

void TATRandomPathAnimation::OnFrame(float seconds)
{
	if(!_loop)
		return;
	// The index moves on by at most one point a frame, and only after arrival. Without `loop` it
	// stays at the last point; with it, the object heads straight back to the first.
	Object &self = Owner();
	// All three coordinates count: a curve that only rises would be at every point at once.
	if((refPointPos[indexWayPoint] - self.Position()).Length() < 1e-4f && (loop || indexWayPoint + 1 < refPointPos.size()))
		indexWayPoint = (indexWayPoint + 1) % refPointPos.size();
	const float step = speed * seconds;
	self.SetPosition(MoveTowards(self.Position(), refPointPos[indexWayPoint], step));
	if(follow)
		self.SetRotation(self.Rotation().Slerp(RotationAt(indexWayPoint), std::min(step * .8f, 1.f)));
}

// ---- Behind a target

void SmoothFollow::OnCreate()
{
	_base = Owner().WorldPose();
	if(const Ref<StageCamera> camera = StageCamera::Main())
		_currentFov = camera->FieldOfView;
}

void SmoothFollow::OnLateFrame()
{
	if(!Target)
		return;
	Follow();
	_currentFov = std::min(MaxFov, std::max(MinFov, _currentFov - Input::Get().Wheel()));
	if(const Ref<StageCamera> camera = StageCamera::Main())
		camera->FieldOfView = ActiveActionCamera ? BaseFov : _currentFov;
}

void SmoothFollow::Follow()
{
	Object &rig = Owner();
	// The share of the remaining way covered this frame. A damping of 10 at a step of .02 s gives
	// .2; a damping of 0 gives 0, so that value does not follow at all.
	const auto share = [this](float damping) { return std::min((ActiveActionCamera ? 10 : damping) * GameTime::Step, 1.f); };
	float yaw = rig.Rotation().ToEuler().y;
	// The remainder takes the short way round: from 350 to 10 degrees it is +20, not -340.
	yaw += std::remainder(Target->Rotation().ToEuler().y - yaw, 360.f) * share(RotationDamping);
	Vec3 place = Target->Position() - Quat::Euler({0, yaw, 0}) * Vec3(0, 0, ActiveActionCamera ? 4 : Distance);
	// Only the height eases; sideways the rig keeps its full distance at once. The old height must
	// be read before SetPosition.
	place.y = std::lerp(rig.Position().y, Target->Position().y + (ActiveActionCamera ? 2 : Height), share(HeightDamping));
	rig.SetPosition(place);
	rig.LookAt((ActiveActionCamera && TargetOfTarget ? TargetOfTarget : Target)->Position());
}

void SmoothFollow::Reset()
{
	Owner().SetPosition(_base.position);
	Owner().SetRotation(_base.rotation);
	TargetOfTarget = nullptr;
}

} // namespace Tavro
