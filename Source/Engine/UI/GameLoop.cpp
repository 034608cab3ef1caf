#include "GameLoop.h"

#include "Engine/Assets/Assets.h"
#include "Engine/Audio/Audio.h"
#include "Engine/Device/DesktopDevice.h"
#include "Engine/Net/Network.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"

namespace Tavro {

bool GameLoop::PumpEvents()
{
	Input &input = Input::Get();
	auto *device = dynamic_cast<DesktopDevice *>(&Device::Get());
	for(SDL_Event event; SDL_PollEvent(&event);) {
		input.Handle(event);
		if(device)
			device->Handle(event);
		else if(event.type == SDL_QUIT)
			Device::Get().Quit();
	}
	if(!Device::Get().IsQuitting())
		return true;
	World::Quit();
	return false;
}

void GameLoop::Frame(float realSeconds)
{
	if(Audio &audio = Audio::Get(); audio.IsPaused != Device::Get().IsPaused()) {
		audio.IsPaused = Device::Get().IsPaused();
		World::Pause(audio.IsPaused);
	}
	Network::Get().Update(realSeconds);
	Assets::Get().Update();
	Painter &painter = Drawing::Get().Painter;
	const Device::Size &resolution = Device::Get().Resolution;
	painter.LongestSide = std::max(resolution.Width, resolution.Height);
	Layout::Screen = painter.Screen();
	const float pointsPerUnit = float(painter.Device().HeightInPoints()) / painter.Height();
	Input::Get().SetWindow(pointsPerUnit, int(std::lround(painter.Width() * pointsPerUnit)), painter.Device().HeightInPoints());
	Input::Get().Frame();
	EventSystem::Get().Frame();
	World::Frame(realSeconds);
	Audio::Get().Update(realSeconds);
}

void GameLoop::Draw()
{
	Painter &painter = Drawing::Get().Painter;
	StageCamera::DrawWorld(painter);
	Interface::Draw(painter);
}

} // namespace Tavro
