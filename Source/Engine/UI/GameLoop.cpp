#include "GameLoop.h"

#include "Engine/Device/DesktopDevice.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"

namespace Tavro {

bool GameLoop::PumpEvents()
{
	Input &input = Input::Get();
	auto *device = dynamic_cast<DesktopDevice *>(&Device::Get());
	for(SDL_Event event; SDL_PollEvent(&event);)
	{
		if(event.type == SDL_QUIT)
			return false;
		input.Handle(event);
		if(device)
			device->Handle(event);
	}
	return !Device::Get().IsQuitting();
}

void GameLoop::Frame(float realSeconds)
{
	const Painter &painter = Drawing::Get().Painter;
	Layout::Screen = painter.Screen();
	Input::Get().SetWindow(painter.Scale(), int(painter.Width() * painter.Scale()), int(painter.Height() * painter.Scale()));
	Input::Get().Frame();
	EventSystem::Get().Frame();
	World::Frame(realSeconds);
}

void GameLoop::DrawInterface() { Interface::Draw(Drawing::Get().Painter); }

} // namespace Tavro
