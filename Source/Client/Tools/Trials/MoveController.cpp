/*
 * Moves its object by the held keys each frame, with y = 0 as the ground. Walking, falling and
 * running are separate moves, and Move stops each of them at the ground.
 */
#include "MoveController.h"

#include "Engine/UI/Input.h"

namespace Tavro {

DESCRIBE(MoveController, Component, movementSpeed, jumpSpeed, runMultiplier, gravity)

void MoveController::OnFrame(float seconds)
{
	const Input &input = Input::Get();
	const auto isHeld = [&](SDL_Keycode arrow, SDL_Keycode letter) {
		return float(input.IsKeyHeld(arrow) || input.IsKeyHeld(letter));
	};
	const Vec3 direction = Owner().Rotation() * Vec3(isHeld(SDLK_RIGHT, SDLK_d) - isHeld(SDLK_LEFT, SDLK_a), 0,
	                                                 isHeld(SDLK_UP, SDLK_w) - isHeld(SDLK_DOWN, SDLK_s));
	// Without this the fall speed would go on growing while the object stands.
	if(IsGrounded() && velocity.y < 0)
		velocity.y = -2;
	Move(direction * (movementSpeed * seconds));
	velocity.y += gravity * seconds;
	Move(velocity * seconds);
	// From v² = 2gh: jumpSpeed 2 and gravity -9.81 give about 6.26.
	if(input.IsKeyHeld(SDLK_SPACE) && IsGrounded())
		velocity.y = std::sqrt(jumpSpeed * -2 * gravity);
	// Comes on top of the walking step, so it is an added speed, not a factor.
	if(input.IsKeyHeld(SDLK_LSHIFT))
		Move(direction * (runMultiplier * seconds));
}

void MoveController::Move(Vec3 by)
{
	const Vec3 to = Owner().Position() + by;
	Owner().SetPosition({to.x, std::max(to.y, 0.f), to.z});
}

} // namespace Tavro
