/*
 * Adds noise to an object's local position and rotation and takes it back afterwards. Shake queues
 * an instance; each late frame advances the running instances by the game's step, sums their
 * displacements and passes the total to Put. Put swaps the previous offset for the new one, so
 * _moved and _turned must match what the object's transform still contains.
 */
#include "Engine/Animation/Shaker.h"

#include "Engine/Time/GameTime.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Shaker, Component, IsListed, TurnScale)

static std::vector<Shaker *> &Listed()
{
	// Never freed, so shakers that are disabled while the program exits still find a valid list.
	static auto &listed = *new std::vector<Shaker *>;
	return listed;
}

Ref<Shaker> Shaker::Find(int index)
{
	return index >= 0 && index < int(Listed().size()) ? Listed()[size_t(index)] : nullptr;
}

void Shaker::OnEnable()
{
	if(IsListed)
		Listed().push_back(this);
}

void Shaker::OnDisable()
{
	// Done whatever IsListed says now, as it may have changed since OnEnable; erasing an absent
	// pointer does nothing.
	std::erase(Listed(), this);
	_shakes.clear();
	Put({}, {});
}

std::shared_ptr<ShakeInstance> Shaker::Shake(const ShakeParameters &parameters)
{
	// Each shake gets another phase, so that simultaneous ones differ.
	_shakes.push_back(std::make_shared<ShakeInstance>(parameters, float(++_count) * 17.3f));
	return _shakes.back();
}

void Shaker::OnLateFrame()
{
	if(_shakes.empty())
		return;
	Vec3 moved, turned;
	for(const auto &shake : _shakes) {
		shake->Advance(GameTime::Step);
		moved += shake->Away(0) * shake->Parameters.PositionInfluence;
		turned += shake->Away(50) * shake->Parameters.RotationInfluence * TurnScale;
	}
	// A finished shake already gave zero above, so the frame that drops the last one also puts the
	// object back. That is why an empty list can return early.
	std::erase_if(_shakes, [](const auto &shake) { return shake->IsFinished(); });
	Put(moved, turned);
}

void Shaker::Put(Vec3 moved, Vec3 turned)
{
	if(moved == _moved && turned == _turned)
		return;
	Object &object = Owner();
	object.SetLocalPosition(object.LocalPosition() - _moved + moved);
	// The old turn was multiplied on the right, so it is undone there before the new one follows;
	// rotations do not commute.
	object.SetLocalRotation(object.LocalRotation() * Quat::Euler(_turned).Inverse() * Quat::Euler(turned));
	_moved = moved;
	_turned = turned;
}

void ShakeInstance::Advance(float seconds)
{
	if(_isOver)
		return;
	_time += seconds;
	// The share of a fade that this step covers: .1 s of a .5 s fade is .2, so five steps. A fade
	// of zero length is done in one step.
	const auto step = [seconds](float time) { return time > 0 ? seconds / time : 1.f; };
	if(_fadeOut < 0) {
		_force = std::min(1.f, _force + step(Parameters.FadeIn));
		// A single shake fades as soon as it is at its height.
		if(_force >= 1 && Parameters.Type == ShakeType::OneShot)
			_fadeOut = Parameters.FadeOut;
		return;
	}
	// The rate counts from full force, so Stop(2) at half force lasts one second.
	_force -= step(_fadeOut);
	_isOver = _force <= 0;
}

void ShakeInstance::Stop(float fade)
{
	_fadeOut = std::max(0.f, fade);
}

/// Smooth noise from -1 to 1, with a long period.
static float Wander(float t)
{
	// The amplitudes 1, 1 and .6 add up to 2.6, which bounds the result.
	return (std::sin(t) + std::sin(t * 2.23f + 1.7f) + std::sin(t * 3.71f + 4.1f) * .6f) / 2.6f;
}

Vec3 ShakeInstance::Away(float phase) const
{
	const float t = _time * Parameters.Roughness * 2 + _seed + phase;
	return _isOver ? Vec3() : Vec3(Wander(t), Wander(t + 11), Wander(t + 23)) * (_force * Parameters.Strength);
}

} // namespace Tavro
