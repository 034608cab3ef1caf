#include "Engine/Device/DesktopDevice.h"

#include "Utils/Culture.h"

#include <SDL.h>

#include <fstream>
#include <unistd.h>

namespace Tavro {

static std::filesystem::path SystemsDataFolder()
{
	char *path = SDL_GetPrefPath("", "tavro");
	const std::filesystem::path folder = path ? path : "";
	SDL_free(path);
	return folder;
}

DesktopDevice::DesktopDevice(std::filesystem::path dataFolder) : Device(dataFolder.empty() ? SystemsDataFolder() : dataFolder)
{
	if(SDL_Locale *locales = SDL_GetPreferredLocales()) {
		if(locales[0].language)
			SystemLanguage = locales[0].language + (locales[0].country ? std::string("-") + locales[0].country : "");
		SDL_free(locales);
	}
	Culture::SetCurrent(std::string_view(SystemLanguage).substr(0, SystemLanguage.find('-')));
	MemoryMegabytes = SDL_GetSystemRAM();
	Facts = {{"deviceType", "Desktop"},
	         {"operatingSystem", SDL_GetPlatform()},
	         {"processorCount", std::to_string(SDL_GetCPUCount())},
	         {"systemMemorySize", std::to_string(MemoryMegabytes)}};
	LinkOpener = [](const std::string &address) { SDL_OpenURL(address.c_str()); };
}

std::uint64_t DesktopDevice::ResidentMemory()
{
	std::uint64_t all = 0, resident = 0;
	std::ifstream("/proc/self/statm") >> all >> resident;
	return resident * std::uint64_t(sysconf(_SC_PAGESIZE));
}

void DesktopDevice::Handle(const SDL_Event &event)
{
	switch(event.type) {
	case SDL_QUIT:
	case SDL_APP_TERMINATING:
		return Quit();
	case SDL_APP_WILLENTERBACKGROUND:
		return SetPaused(true);
	case SDL_APP_DIDENTERFOREGROUND:
		return SetPaused(false);
	case SDL_WINDOWEVENT:
		if(event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_RESTORED)
			SetPaused(event.window.event == SDL_WINDOWEVENT_MINIMIZED);
	}
}

void DesktopDevice::KeepAwake(bool awake)
{
	if(awake)
		SDL_DisableScreenSaver();
	else
		SDL_EnableScreenSaver();
}

} // namespace Tavro
