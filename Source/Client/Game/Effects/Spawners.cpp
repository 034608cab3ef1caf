/*
 * Places copies of effects in the world in two ways. One component starts timed bursts when
 * enabled, each a routine of its own that clones random originals. The other clones one effect for
 * each point in advance and switches these copies on again at each Spawn.
 */
#include "Spawners.h"

#include "Engine/Objects/World.h"
#include "Engine/Rendering/BoxCollider.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(FX_RandCreate_new, Component, Fx_toCreate, _createCount, _creat_Interval, _ratioTime_a, _creat_OffsetVal,
         _OffsetCreateCount, _Offset_Interval, _ratioTime_b, _Offset_RndVal, rndRotVal, _destroyTime)
DESCRIBE(FX_Spawner_single, Component, Point, effect, delayPerSpawn, meshCollision, collisionOffsetY, maxCollisionHeight)

static float Scatter(float most)
{
	return TavroRandom::Range(-most, most);
}

static Vec3 Scatter(Vec3 most)
{
	return {Scatter(most.x), Scatter(most.y), Scatter(most.z)};
}

static float Drift(float &interval, float percent)
{
	// The interval itself is changed, so the drift adds up from wait to wait. With 2 seconds and
	// 50 percent, the next wait lies between 1 and 3, and the one after starts from that result.
	return interval += Scatter(interval) * percent / 100;
}

void FX_RandCreate_new::OnEnable()
{
	StartRoutine(MakeBursts());
}

Routine FX_RandCreate_new::MakeBursts()
{
	co_await NextFrame();
	for(int burst = 0; burst < _OffsetCreateCount; ++burst) {
		// Bursts can overlap, since this does not wait for the copies to finish. The offset grows
		// from zero: the third burst lies at twice `_Offset_RndVal`.
		StartRoutine(MakeCopies(_Offset_RndVal * float(burst)));
		co_await Seconds(Drift(_Offset_Interval, _ratioTime_b));
	}
}

Routine FX_RandCreate_new::MakeCopies(Vec3 offset)
{
	co_await NextFrame();
	for(int i = 0; i < _createCount && !Fx_toCreate.empty(); ++i) {
		if(const Ref<Object> original = Fx_toCreate[TavroRandom::Range(0, int(Fx_toCreate.size()))]) {
			Object &copy = original->Clone(&Owner());
			copy.SetLocalPosition(Owner().LocalPosition() + offset + Scatter(_creat_OffsetVal));
			// Halving makes `rndRotVal` the full spread: 90 gives -45 to 45 degrees.
			copy.SetLocalEuler(Scatter(rndRotVal) / 2);
			copy.SetActive(true);
			copy.DestroyAfter(_destroyTime);
		}
		co_await Seconds(Drift(_creat_Interval, _ratioTime_a));
	}
}

void FX_Spawner_single::OnCreate()
{
	for(const Ref<Object> &point : Point) {
		if(!point || !effect)
			continue;
		Object &copy = effect->Clone(&Owner());
		copy.SetActive(false);
		copy.SetPosition(point->Position());
		copy.SetRotation(point->Rotation());
		effectLoaded.push_back(copy);
	}
}

Routine FX_Spawner_single::Spawn()
{
	co_await Seconds(delayPerSpawn);
	for(const Ref<Object> &copy : effectLoaded) {
		if(!copy)
			continue;
		// Switching off first makes a copy that is still active from the last time start anew.
		copy->SetActive(false);
		copy->SetActive(true);
		if(!meshCollision)
			continue;
		// The ray falls from the maximum height and the nearest hit wins. From 10, a hit after 7
		// with an offset of .5 puts the copy at 3.5.
		const Vec3 from{copy->Position().x, maxCollisionHeight, copy->Position().z};
		// The ground lies at height 0; from below it nothing is hit.
		float fall = from.y;
		for(const Ref<BoxCollider> &collider : World::FindAll<BoxCollider>())
			if(const float way = collider->Hit(from, {0, -1, 0}); way >= 0 && (fall < 0 || way < fall))
				fall = way;
		copy->SetPosition(fall < 0 ? from : from + Vec3(0, collisionOffsetY - fall));
	}
}

} // namespace Tavro
