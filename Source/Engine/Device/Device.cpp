#include "Engine/Device/Device.h"

#include "Utils/TavroFile.h"
#include "Utils/TavroUtil.h"

namespace Tavro {

Device::Device(std::filesystem::path dataFolder)
    : Preferences(dataFolder.empty() ? dataFolder : dataFolder / "preferences"), _dataFolder(dataFolder.generic_string())
{
	while(_dataFolder.ends_with('/'))
		_dataFolder.pop_back();
	if(!_dataFolder.empty())
		TavroFile::DataFolder = _dataFolder;
	SetPlatform(_platform);
}

void Device::SetPlatform(Tavro::Platform platform)
{
	_platform = platform;
	TavroUtil::RunsOnPhone = IsPhone();
	TavroFile::StreamingPath = PackageFolder();
}

Device::Size Device::Screen() const
{
	// Wider than 9 : 16 keeps the height, longer keeps the width.
	const auto [width, height] = std::minmax(Display.Width, Display.Height);
	if(width <= 0)
		return {1080, 1920};
	if(width * 16L > height * 9L)
		return {int(1920L * width / height), 1920};
	return {1080, int(1080L * height / width)};
}

void Device::SetNeverSleeps(bool never)
{
	if(never == _neverSleeps)
		return;
	_neverSleeps = never;
	KeepAwake(never);
}

bool Device::OpenLink(const std::string &address)
{
	const bool clean = address.starts_with("https://") && address.size() > 8 &&
	                   std::all_of(address.begin(), address.end(), [](unsigned char c) { return c > ' ' && c != 127; });
	if(clean && LinkOpener)
		LinkOpener(address);
	return clean && LinkOpener;
}

void Device::Quit()
{
	if(std::exchange(_quitting, true))
		return;
	OnQuit();
	Preferences.Save();
}

void Device::SetPaused(bool paused)
{
	if(std::exchange(_paused, paused) == paused)
		return;
	OnPause(paused);
	// A phone may kill a program in the background without notice.
	if(paused)
		Preferences.Save();
}

std::string Device::PackageFolder() const
{
	return IsPhone() ? "jar:file:///data/app/tavro.apk!/assets" : ContentFolder.generic_string();
}

} // namespace Tavro
