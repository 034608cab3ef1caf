#pragma once

#include "Engine/Device/Facility.h"
#include "Engine/Device/Preferences.h"
#include "Utils/Callback.h"

#include <cstdint>
#include <functional>
#include <map>

namespace Tavro {

enum class Platform { Desktop, Android };

/// The machine under the game: its screen, its language, its folders, its switches. This class keeps what it is
/// told and touches nothing, so that a test can be any device; `DesktopDevice` is the one on the desk.
class Device : public Facility<Device> {
public:
	/// Without a data folder nothing is kept on disk.
	explicit Device(std::filesystem::path dataFolder = {});
	virtual ~Device() = default;

	// What it is. A desktop build told to be a phone takes every road that a phone takes.
	Tavro::Platform Platform() const { return _platform; }
	bool IsPhone() const { return _platform != Tavro::Platform::Desktop; }
	void SetPlatform(Tavro::Platform platform);
	/// Opens the developers' ways: the debug console, skipping any guide, every locked short-cut on a phone.
	bool IsDevelopmentBuild = false;
	/// As the system names it: "ko-KR", "zh-Hant-TW", "en".
	std::string SystemLanguage = "en";
	int MemoryMegabytes = 4096;
	/// Other things that are asked about it, by name: "deviceModel", "operatingSystem"...
	std::map<std::string, std::string, std::less<>> Facts;
	virtual std::uint64_t MemoryInUse() const { return 0; }

	// The screen.
	struct Size {
		int Width = 0, Height = 0;
		bool operator==(const Size &) const = default;
	};
	/// Covered strips at the edges of the screen (a camera hole, a home bar), in units of the virtual screen.
	struct Edges {
		float Left = 0, Bottom = 0, Right = 0, Top = 0;
	};
	/// In pixels, as the system has it; on a desktop, the window.
	Size Display{1080, 1920};
	/// The virtual screen on which everything is laid out: 1080 x 1920, wider or longer as the display is.
	Size Screen() const;
	Edges SafeArea;
	/// In pixels, what is drawn before it is stretched to the display; 0 x 0 is the display's own size.
	Size Resolution;
	int FrameRate = 60;
	/// 0 low, 1 middle, 2 high.
	int QualityLevel = 2;
	/// While false, the screen may go dark when nobody touches it.
	bool NeverSleeps() const { return _neverSleeps; }
	void SetNeverSleeps(bool never);

	// The world around. A desktop counts as connected: its server may be on the same machine.
	bool IsNetworkReachable = true;
	/// Shows a page in the system's browser. Only https: addresses come from texts and servers.
	bool OpenLink(const std::string &address);
	std::function<void(const std::string &)> LinkOpener;

	// The program.
	Event<> OnQuit;
	/// Sent to the background (true) or back (false).
	Event<bool> OnPause;
	bool IsQuitting() const { return _quitting; }
	bool IsPaused() const { return _paused; }
	void Quit();
	void SetPaused(bool paused);

	/// Where the game may write, without a separator at its end; empty when there is no such place.
	const std::string &DataFolder() const { return _dataFolder; }
	/// The folder of the read-only files that came with the program, in the words of the platform: on a phone a
	/// place inside the package. `Network::ReadPackage` reads from it.
	std::string PackageFolder() const;
	/// Where these files really are.
	std::filesystem::path ContentFolder = "Content";

	Tavro::Preferences Preferences;

protected:
	virtual void KeepAwake(bool) {}

private:
	Tavro::Platform _platform = Tavro::Platform::Desktop;
	std::string _dataFolder;
	bool _neverSleeps = false, _quitting = false, _paused = false;
};

} // namespace Tavro
