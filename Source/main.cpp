#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/DebugConsole.h"
#include "Client/Tools/DebugProfiler.h"
#include "DevServer/PlatformStandIn.h"
#include "Engine/Audio/DeviceAudio.h"
#include "Engine/Device/DesktopDevice.h"
#include "Engine/Net/HostNetwork.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/GameLoop.h"
#include "HttpConnection/AppVersionInfo.h"

#include <SDL_timer.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>

using namespace Tavro;

/// The game. For developers:
///   --headless             without a window
///   --size 1080x1920       of the screen, in pixels
///   --server ADDRESS       of the lists of versions and game servers
///   --phone                takes every road that a phone takes, with a stand-in for its platform
///   --tool NAME            shows one of Content/Tools in place of the game
///   --picture FILE SECONDS writes what is seen after that time; the last one ends the game
int main(int argc, char **argv)
{
	bool isHeadless = false;
	std::string tool;
	int width = 540, height = 960;
	std::vector<std::pair<float, std::string>> pictures;
	Device &device = Device::Use<DesktopDevice>();
	for(int i = 1; i < argc; ++i)
		if(!std::strcmp(argv[i], "--headless"))
			isHeadless = true;
		else if(!std::strcmp(argv[i], "--phone")) {
			device.SetPlatform(Platform::Android);
			NativeBridge::Use<StandIn::PlatformStandIn>().OnExitView = [] { UIManager::Instance()->ShowExitPopup(); };
		}
		else if(!std::strcmp(argv[i], "--server") && i + 1 < argc)
			AppVersionInfo::Instance().ContentServer = argv[++i];
		else if(!std::strcmp(argv[i], "--tool") && i + 1 < argc)
			tool = argv[++i];
		else if(!std::strcmp(argv[i], "--size") && i + 1 < argc)
			std::sscanf(argv[++i], "%dx%d", &width, &height);
		else if(!std::strcmp(argv[i], "--picture") && i + 2 < argc) {
			pictures.emplace_back(std::atof(argv[i + 2]), argv[i + 1]);
			i += 2;
		}
		else
			return std::fprintf(stderr, "unknown: %s\n", argv[i]), 2;

	Drawing::Use(Graphics::Open(width, height, isHeadless));
	if(!isHeadless)
		Audio::Use<DeviceAudio>();
	Network::Use<HostNetwork>();
	DebugConsole::Load();
	Object::Make("DebugProfiler").Add<DebugProfiler>();
	if(const TavroSceneManager &scenes = TavroSceneManager::Instance(); tool.empty())
		Scene::Load(scenes.GetSceneBuildIndex(SceneType::Launcher));
	else if(!Template::Exists("Tools/" + tool) || !Template::Make("Tools/" + tool))
		return std::fprintf(stderr, "There is no tool called %s\n", tool.c_str()), 2;

	Painter &painter = Drawing::Get().Painter;
	const Uint64 start = SDL_GetTicks64();
	for(Uint64 last = start; GameLoop::PumpEvents();) {
		// A window waits for the screen; without one nothing else does.
		if(const Uint64 now = SDL_GetTicks64(); isHeadless && now < last + 16)
			SDL_Delay(Uint32(last + 16 - now));
		const Uint64 now = SDL_GetTicks64();
		GameLoop::Frame(float(now - last) / 1000);
		last = now;

		painter.Begin();
		GameLoop::Draw();
		if(!pictures.empty() && now - start >= pictures.front().first * 1000) {
			painter.Capture().Save(pictures.front().second);
			pictures.erase(pictures.begin());
			if(pictures.empty())
				device.Quit();
		}
		painter.End();
	}
}
