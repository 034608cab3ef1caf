#include "FX_Spawner_single.h"

#include "Engine/Objects/World.h"
#include "Engine/Rendering/BoxCollider.h"

namespace Tavro {

DESCRIBE(FX_Spawner_single, Component, Point, effect, delayPerSpawn, meshCollision, collisionOffsetY, maxCollisionHeight)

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
		copy->SetActive(false);
		copy->SetActive(true);
		if(!meshCollision)
			continue;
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
