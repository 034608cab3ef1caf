#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// One of the sparks in which a reward flies to its place. Goes back to its pool when it has arrived.
class RewardVfxProjectile : public Component {
public:
	void Describe(Description &d) override;

	/// Replaces a running flight. The callback receives the end position.
	void Move(Vec3 startPosition, Vec3 targetPosition, float delay, Callback<Vec3> callback);
	static constexpr float MovingTime = 1;

private:
	void OnFinish();

	Callback<Vec3> _callback;
};

} // namespace Tavro
