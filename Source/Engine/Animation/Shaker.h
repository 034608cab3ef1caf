#pragma once

#include "Engine/Objects/Object.h"

#include <list>

namespace Tavro {

NAMED_ENUM(ShakeType, OneShot = 0, Sustained = 1)

/// How something shakes. The lengths and degrees say how far each axis takes part.
struct ShakeParameters {
	ShakeType Type = ShakeType::OneShot;
	float Strength = 0, Roughness = 0, FadeIn = 0, FadeOut = 0;
	Vec3 PositionInfluence, RotationInfluence;
};

/// One shake on its way. A one-shot grows, fades and is over; a sustained one goes on until it is stopped.
class ShakeInstance {
public:
	ShakeInstance(const ShakeParameters &parameters, float seed) : Parameters(parameters), _seed(seed) {}

	const ShakeParameters Parameters;
	/// For whoever started it, to tell important ones from others.
	int Priority = 0;

	bool IsFinished() const { return _isOver; }
	/// It fades out in so many seconds, and is gone.
	void Stop(float fade);
	void Advance(float seconds);
	/// How far it is off now, from -1 to 1 on each axis, times its strength.
	Vec3 Away(float axis) const;

private:
	float _seed, _time = 0, _force = 0, _fadeOut = -1;
	bool _isOver = false;
};

/// Shakes its object: a camera, a unit, a window. All that run together add up; at the end it is where it was.
class Shaker : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;
	void OnLateFrame() override;

	/// Those of active objects, in the order in which they came; none when there are fewer.
	static Ref<Shaker> Find(int index);

	/// Whether `Find` knows it: cameras are, units are not.
	bool IsListed = false;
	std::shared_ptr<ShakeInstance> Shake(const ShakeParameters &parameters);

private:
	void Put(Vec3 moved, Vec3 turned);

	std::list<std::shared_ptr<ShakeInstance>> _shakes;
	/// What was added to the object in the last frame.
	Vec3 _moved, _turned;
	unsigned _count = 0;
};

} // namespace Tavro
