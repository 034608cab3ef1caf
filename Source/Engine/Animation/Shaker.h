#pragma once

#include "Engine/Objects/Object.h"

#include <list>

namespace Tavro {

NAMED_ENUM(ShakeType, OneShot = 0, Sustained = 1)

/// The parameters of a shake. The lengths and degrees weight each axis.
struct ShakeParameters {
	ShakeType Type = ShakeType::OneShot;
	float Strength = 0, Roughness = 0, FadeIn = 0, FadeOut = 0;
	Vec3 PositionInfluence, RotationInfluence;
};

/// One running shake. A one-shot fades in and out; a sustained one lasts until it is stopped.
class ShakeInstance {
public:
	ShakeInstance(const ShakeParameters &parameters, float seed) : Parameters(parameters), _seed(seed) {}

	const ShakeParameters Parameters;
	/// Not used by the shake itself: lets callers rank their shakes.
	int Priority = 0;

	bool IsFinished() const { return _isOver; }
	/// Fades the shake out over `fade` seconds, then removes it.
	void Stop(float fade);
	void Advance(float seconds);
	/// The current displacement: -1 to 1 on each axis, times the strength. `phase` tells the position's noise from the
	/// rotation's.
	Vec3 Away(float phase) const;

private:
	float _seed, _time = 0, _force = 0, _fadeOut = -1;
	bool _isOver = false;
};

/// Shakes its object: a camera, a unit, a window. Simultaneous shakes add up; afterwards the object is back in its place.
class Shaker : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;
	void OnLateFrame() override;

	/// The listed shaker at this index, in order of activation; absent when out of range.
	static Ref<Shaker> Find(int index);

	/// Whether `Find` lists this shaker: true for cameras, false for units.
	bool IsListed = false;
	/// Scales the rotation of all shakes. Through a long lens a single degree moves the picture far.
	float TurnScale = 1;
	std::shared_ptr<ShakeInstance> Shake(const ShakeParameters &parameters);

private:
	void Put(Vec3 moved, Vec3 turned);

	std::list<std::shared_ptr<ShakeInstance>> _shakes;
	/// The offset and rotation applied in the last frame.
	Vec3 _moved, _turned;
	unsigned _count = 0;
};

} // namespace Tavro
