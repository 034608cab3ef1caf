/*
 * Picks a state from the distance to the player each frame, turns towards a goal and steps along
 * the new facing. OnStart must have found the player first; without one OnFrame does nothing.
 */
#include "EnemyControl.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Objects/World.h"

namespace Tavro {

DESCRIBE(EnemyControl, Component, nextIndex, walkSpeed, runSpeed, damping)

void EnemyControl::OnStart()
{
	for(const Ref<Object> &object : World::FindAll<Object>())
		if(object->Name == "WayPointGroup")
			_points = object->AllBelow<Object>();
	_player = World::FindTagged("Character");
}

void EnemyControl::OnFrame(float seconds)
{
	if(!_player)
		return;
	Object &self = Owner();
	const float distance = (_player->Position() - self.Position()).Length();
	_state = distance <= 2 ? EnemyState::Attack : distance <= 5 ? EnemyState::Follow : EnemyState::Patrol;
	// A negative index becomes a huge size_t, so one comparison covers both ends.
	const Ref<Object> wayPoint = size_t(nextIndex) < _points.size() ? _points[nextIndex] : nullptr;
	const Ref<Object> goal = _state == EnemyState::Follow ? _player : wayPoint;
	// An attacker keeps its last goal.
	if(goal && _state != EnemyState::Attack)
		_movePos = goal->Position();

	// Indexed by the state, so the rows must keep the order Attack, Patrol, Follow.
	const struct {
		const char *Trigger;
		float Speed;
	} gaits[] = {{"attack01", 0}, {"walk", walkSpeed}, {"run", runSpeed}}, &gait = gaits[int(_state)];
	self.Get<Animator>().If([&](Animator &animator) { animator.SetTrigger(gait.Trigger); });
	// Capped at 1 so that a long frame can't overshoot: at damping 3, 0.1 s turns 0.3 of the way.
	self.SetRotation(self.Rotation().Slerp(Quat::Look(_movePos - self.Position()), std::min(seconds * damping, 1.f)));
	self.SetPosition(self.Position() + self.Rotation() * Vec3(0, 0, seconds * gait.Speed));
}

ObjectId EnemyControl::GetUnitId() const
{
	const Ref<UnitModelView> view = Owner().Above<UnitModelView>();
	return view ? view->UnitId() : ObjectId();
}

} // namespace Tavro
