#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Walks, runs and jumps on the ground by the keys.
class MoveController : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float seconds) override;

	float movementSpeed = 0, jumpSpeed = 0, runMultiplier = 0, gravity = -9.81f;
	Vec3 velocity;

private:
	bool IsGrounded() const { return Owner().Position().y <= 0; }
	void Move(Vec3 by);
};

} // namespace Tavro
