/*
 * Holds separate trial components for load times, switching parts, a simple enemy, keyboard
 * movement and timeline signals. They share no state with each other; the engine drives them
 * through OnStart and OnFrame, or calls the signal methods by name. The enemy picks its state anew
 * from the player's distance in each frame, and the movement keeps its vertical speed between
 * frames.
 */
#include "Trials.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Managers/AddressableManager.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Objects/World.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Input.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroString.h"

namespace Tavro {

DESCRIBE(AsyncLoadTest, Component)
DESCRIBE(ShieldTest, Component, parts)
DESCRIBE(EnemyControl, Component, nextIndex, walkSpeed, runSpeed, damping)
DESCRIBE(MoveController, Component, movementSpeed, jumpSpeed, runMultiplier, gravity)
DESCRIBE(MoveControl, Component)
DESCRIBE(TavroDragHandler, Component)
DESCRIBE(SignalTest, Component, ReceiveSignal, ReceiveSignal2, ReceiveSignalPrivate)
DESCRIBE(SkillAssetBase, Component, Name, Description)
DESCRIBE(SkillAssetTest, SkillAssetBase, Stat1, Stat2, Stat3, Stat4, SpecUid)
DESCRIBE(SkillAssetTest2, SkillAssetBase, Stat1, Stat2, ArrayStat1, ListStat2, ListStat3)
DESCRIBE(UnitStatAsset, Component, AttackRange, AttackSpeed, MoveSpeed, Quickness)

void AsyncLoadTest::Load(int test, const char *key, int count, float height)
{
	_start = GameTime::RealNow;
	_complete = 0;
	// Runs once for each model, in the order in which they finish. That order gives the place in
	// rows of 30: the first goes to x 0, z 0 and the 31st to x 1, z 0.
	const auto onSetModel = [=, this](const std::string &, const std::string &, Ref<Object> model) {
		if(model)
			model->SetLocalPosition({float(_complete / RowLength), height, float(_complete % RowLength)});
		// A model that failed to load is counted too, otherwise the total would never be reached
		// and no time logged. The second test starts only after the first has ended, because both
		// use the same start time and counter.
		if(++_complete < count)
			return;
		WritePlatformLog(LogChannel::Warning, TavroString::Format("*** test {0} : {1}", test, GameTime::RealNow - _start));
		if(test == 1)
			Test2();
	};
	for(int i = 0; i < count; ++i)
		AddressableManager::Instance().Instantiate(key, Owner(), true, {this, onSetModel}, true);
}

void ShieldTest::OnFrame(float seconds)
{
	// Subtracting 1 instead of clearing keeps the remainder, so 1.02 leaves 0.02 and the rhythm
	// doesn't drift.
	if((_time += seconds) > 1) {
		_count = 1 - _count;
		_time -= 1;
	}
	SetPart();
}

void ShieldTest::SetPart()
{
	// At count 0 only the first part is active, at count 1 all but the first.
	for(size_t i = 0; i < parts.size(); ++i)
		if(parts[i])
			parts[i]->SetActive((i == 0) == (_count == 0));
}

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
	// The limits belong to the nearer state: a distance of 2 attacks, 4 follows and 6 patrols.
	_state = distance <= 2 ? EnemyState::Attack : distance <= 5 ? EnemyState::Follow : EnemyState::Patrol;
	// The cast turns a negative index into a huge one, so a single comparison rejects both ends of
	// the range.
	const Ref<Object> wayPoint = size_t(nextIndex) < _points.size() ? _points[nextIndex] : nullptr;
	const Ref<Object> goal = _state == EnemyState::Follow ? _player : wayPoint;
	// While attacking or without a goal, the last target position stays and the enemy keeps
	// turning towards it.
	if(goal && _state != EnemyState::Attack)
		_movePos = goal->Position();

	// The rows are indexed by EnemyState and must stay in the order Attack, Patrol, Follow.
	const struct {
		const char *Trigger;
		float Speed;
	} gaits[] = {{"attack01", 0}, {"walk", walkSpeed}, {"run", runSpeed}}, &gait = gaits[int(_state)];
	self.Get<Animator>().If([&](Animator &animator) { animator.SetTrigger(gait.Trigger); });
	// The limit of 1 stops a long frame from turning past the target: with damping 3, 0.1 seconds
	// gives 0.3, but 0.5 seconds would give 1.5.
	self.SetRotation(self.Rotation().Slerp(Quat::Look(_movePos - self.Position()), std::min(seconds * damping, 1.f)));
	self.SetPosition(self.Position() + self.Rotation() * Vec3(0, 0, seconds * gait.Speed));
}

ObjectId EnemyControl::GetUnitId() const
{
	const Ref<UnitModelView> view = Owner().Above<UnitModelView>();
	return view ? view->UnitId() : ObjectId();
}

void MoveController::OnFrame(float seconds)
{
	const Input &input = Input::Get();
	const auto isHeld = [&](SDL_Keycode arrow, SDL_Keycode letter) {
		return float(input.IsKeyHeld(arrow) || input.IsKeyHeld(letter));
	};
	// Opposite keys held together cancel out.
	const Vec3 direction = Owner().Rotation() * Vec3(isHeld(SDLK_RIGHT, SDLK_d) - isHeld(SDLK_LEFT, SDLK_a), 0,
	                                                 isHeld(SDLK_UP, SDLK_w) - isHeld(SDLK_DOWN, SDLK_s));
	// Without this, gravity would keep adding to the fall speed while the object stands on the
	// ground.
	if(IsGrounded() && velocity.y < 0)
		velocity.y = -2;
	Move(direction * (movementSpeed * seconds));
	velocity.y += gravity * seconds;
	Move(velocity * seconds);
	// This is the launch speed for a given height, so jumpSpeed acts as a height: 1 with gravity
	// -9.81 gives about 4.43. Gravity has to be negative, or the root has no real value.
	if(input.IsKeyHeld(SDLK_SPACE) && IsGrounded())
		velocity.y = std::sqrt(jumpSpeed * -2 * gravity);
	// Running adds to the walk above instead of scaling it: speeds of 4 and 2 make 6.
	if(input.IsKeyHeld(SDLK_LSHIFT))
		Move(direction * (runMultiplier * seconds));
}

void MoveController::Move(Vec3 by)
{
	const Vec3 to = Owner().Position() + by;
	// The floor is at height 0, and stopping exactly there is what makes IsGrounded true.
	Owner().SetPosition({to.x, std::max(to.y, 0.f), to.z});
}

void SignalTest::ReceiveSignal(int index)
{
	WritePlatformLog(LogChannel::Warning, "ReceiveSignal : " + std::to_string(index));
}

void SignalTest::ReceiveSignal2()
{
	WritePlatformLog(LogChannel::Warning, "ReceiveSignal2");
}

void SignalTest::ReceiveSignalPrivate()
{
	WritePlatformLog(LogChannel::Warning, "ReceiveSignalPrivate");
}

} // namespace Tavro
