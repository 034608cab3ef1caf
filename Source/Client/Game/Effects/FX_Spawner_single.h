#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Shows one copy of an effect at each of some points, a while after it is enabled.
class FX_Spawner_single : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override { StartRoutine(Spawn()); }

	std::vector<Ref<Object>> Point;
	Ref<Object> effect;
	float delayPerSpawn = 1;
	/// Drops each copy from `maxCollisionHeight` onto the nearest collider below.
	bool meshCollision = false;
	float collisionOffsetY = 0, maxCollisionHeight = 10;

	std::vector<Ref<Object>> effectLoaded;

private:
	Routine Spawn();
};

} // namespace Tavro
