/*
 * Flies one spark to its target with a tween, then reports the end position and gives the object
 * back.
 */
#include "RewardVfxProjectile.h"

#include "Client/Managers/ResourceManager.h"
#include "Engine/Time/Tween.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(RewardVfxProjectile, Component)

void RewardVfxProjectile::Move(Vec3 startPosition, Vec3 targetPosition, float delay, Callback<Vec3> callback)
{
	Tween::Cancel(Owner());
	_callback = std::move(callback);
	Owner().SetActive(true);
	Owner().SetLocalScale({1, 1, 1});
	Owner().SetPosition(startPosition);
	// Each at its own pace: a swarm, not a queue.
	const Ease ease = Ease(TavroRandom::Range(int(Ease::Linear), int(Ease::InOutBounce) + 1));
	// The flight time comes on top of the delay: a spark delayed by 0.4 s lands after 1.4 s.
	Tween::Move(Owner(), targetPosition, MovingTime).SetEase(ease).SetDelay(delay).OnComplete({this, [this] { OnFinish(); }});
}

void RewardVfxProjectile::OnFinish()
{
	// The callback is taken out of the member before it runs, so the projectile keeps none from a
	// finished flight.
	std::exchange(_callback, {})(Owner().Position());
	ResourceManager::DestroyAfter(Owner(), 0);
}

} // namespace Tavro
