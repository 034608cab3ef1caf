#pragma once

#include "Engine/Device/Facility.h"
#include "Engine/Device/Preferences.h"
#include "Utils/Callback.h"

#include <cstdint>
#include <functional>
#include <map>

namespace Tavro {

enum class Platform { Desktop, Android };

/// The device: screen, language, folders and settings. This base class only stores values, so that a test can fake any device;
/// `DesktopDevice` is the real one.
class Device : public Facility<Device> {
public:
	/// Without a data folder nothing is kept on disk.
	explicit Device(std::filesystem::path dataFolder = {});
	virtual ~Device() = default;

	// The platform. A desktop build set to a phone platform takes all the phone's code paths.
	Tavro::Platform Platform() const { return _platform; }
	bool IsPhone() const { return _platform != Tavro::Platform::Desktop; }
	void SetPlatform(Tavro::Platform platform);
	/// Enables the developer features: the debug console, skipping any guide, every locked short-cut on a phone.
	bool IsDevelopmentBuild = false;
	/// As the system names it: "ko-KR", "zh-Hant-TW", "en".
	std::string SystemLanguage = "en";
	int MemoryMegabytes = 4096;
	/// Other device properties, by name: "deviceModel", "operatingSystem"...
	std::map<std::string, std::string, std::less<>> Facts;
	virtual std::uint64_t MemoryInUse() const { return 0; }

	// The screen.
	struct Size {
		int Width = 0, Height = 0;
		bool operator==(const Size &) const = default;
	};
	/// The safe-area insets (camera hole, home bar), in units of the virtual screen.
	struct Edges {
		float Left = 0, Bottom = 0, Right = 0, Top = 0;
	};
	/// The display's size in pixels; on a desktop, the window's.
	Size Display{1080, 1920};
	/// The virtual screen on which everything is laid out: 1080 x 1920, wider or longer as the display is.
	Size Screen() const;
	Edges SafeArea;
	/// The render resolution in pixels, before scaling to the display; 0 x 0 means the display's own size.
	Size Resolution;
	static constexpr int InitialFrameRate = 60, InitialQualityLevel = 2;
	int FrameRate = InitialFrameRate;
	/// 0 low, 1 middle, 2 high.
	int QualityLevel = InitialQualityLevel;
	/// Keeps the screen from turning itself off.
	void SetNeverSleeps(bool never);

	// Connectivity. A desktop always counts as connected: its server may be on the same machine.
	bool IsNetworkReachable = true;
	/// Shows a page in the system's browser. Only https: addresses come from texts and servers.
	bool OpenLink(const std::string &address);
	std::function<void(const std::string &)> LinkOpener;

	// The application's life cycle.
	Event<> OnQuit;
	/// Sent to the background (true) or back (false).
	Event<bool> OnPause;
	bool IsQuitting() const { return _quitting; }
	bool IsPaused() const { return _paused; }
	void Quit();
	void SetPaused(bool paused);

	/// Where the game may write, without a separator at its end; empty when there is no such place.
	const std::string &DataFolder() const { return _dataFolder; }
	/// The folder of the read-only files that came with the program, as the platform names it: on a phone a path inside the
	/// package. `Network::ReadPackage` reads from it.
	std::string PackageFolder() const;
	/// The real location of the package's files on disk.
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
