#pragma once

#include "Engine/UI/Input.h"
#include "Players/AutoPlayer.h"

namespace Tavro {

/// Holds a key down for at least one frame.
inline void PressKey(AutoPlayer &player, SDL_Keycode key, float seconds = 0)
{
	SDL_Event event{SDL_KEYDOWN};
	event.key.keysym.sym = key;
	Input::Get().Handle(event);
	player.Frame();
	player.Run(seconds);
	event.type = SDL_KEYUP;
	Input::Get().Handle(event);
	player.Frame();
}

} // namespace Tavro
