/*
 * Runs the game as a desktop program. main reads the options, Start puts the device, drawing,
 * sound and network in place and loads the first scene or a tool, and Play repeats events, game
 * step, drawing and waiting until the event pump says stop. These parts reach each other through
 * globals such as Device::Get() and Drawing::Get(), so Play may run only after Start. Failures
 * travel as exceptions to main, which prints them and still drops the network.
 */
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/DebugConsole.h"
#include "Client/Tools/DebugProfiler.h"
#include "Engine/Audio/DeviceAudio.h"
#include "Engine/Device/DesktopDevice.h"
#include "Engine/Net/HostNetwork.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/GameLoop.h"
#include "HttpConnection/AppVersionInfo.h"
#ifdef TAVRO_DEVELOPER_OPTIONS
#include "Client/Tools/PlatformWindow.h"
#include "DevServer/PlatformStandIn.h"
#endif

#include <chrono>
#include <cstdio>
#include <deque>
#include <thread>

using namespace Tavro;

namespace {

const char Usage[] = "tavro [OPTION]...\n"
                     "  --size 540x960          of the window\n"
                     "  --server ADDRESS        of the lists of versions and game servers\n"
                     "  --headless              without a window\n"
                     "  --picture FILE SECONDS  writes what is seen after that time; the last one ends the game\n"
#ifdef TAVRO_DEVELOPER_OPTIONS
                     "  --develop               opens the debug console and the locks, and lets every guide be skipped\n"
                     "  --phone                 behaves as on a phone, with a stand-in for the publisher's platform\n"
                     "  --tool NAME             shows one of Content/Tools in place of the game\n"
#endif
    ;

// Without TAVRO_DEVELOPER_OPTIONS nothing sets Tool, IsDeveloping or IsPhone, so they keep these
// defaults.
struct Options {
	struct Picture {
		std::filesystem::path File;
		float Seconds = 0;
	};

	Device::Size Size{540, 960};
	std::string Server, Tool;
	std::deque<Picture> Pictures;
	bool IsHeadless = false, IsDeveloping = false, IsPhone = false;
};

/// None when an option is unknown or malformed.
std::optional<Options> ReadOptions(int argc, char **argv)
{
	Options options;
	for(int i = 1; i < argc; ++i) {
		const std::string_view word = argv[i];
		// How many words follow this one. Branches check it before they advance i, so argv is
		// never read past its end; a lone "--size" has 0, fits no branch and is refused.
		const int values = argc - 1 - i;
		// Receives a character left over after a number, which raises the count that sscanf
		// returns: "540x960" gives 2, "540x960p" gives 3 and is refused.
		char rest;
		if(word == "--headless")
			options.IsHeadless = true;
		else if(word == "--server" && values >= 1 && std::string_view(argv[i + 1]).starts_with("http"))
			options.Server = argv[++i];
		else if(word == "--size" && values >= 1) {
			auto &[width, height] = options.Size;
			if(std::sscanf(argv[++i], "%5dx%5d%c", &width, &height, &rest) != 2 || std::min(width, height) < 16 ||
			   std::max(width, height) > 8192)
				return std::nullopt;
		}
		else if(word == "--picture" && values >= 2 && *argv[i + 1]) {
			Options::Picture &picture = options.Pictures.emplace_back();
			// Made absolute now, because EnterOwnFolder later changes the folder that relative
			// paths start from.
			picture.File = std::filesystem::absolute(argv[++i]);
			// Written as a negation so that "nan", which %f accepts, is refused along with
			// negative times.
			if(std::sscanf(argv[++i], "%f%c", &picture.Seconds, &rest) != 1 || !(picture.Seconds >= 0))
				return std::nullopt;
		}
#ifdef TAVRO_DEVELOPER_OPTIONS
		else if(word == "--develop")
			options.IsDeveloping = true;
		else if(word == "--phone")
			options.IsPhone = true;
		else if(word == "--tool" && values >= 1)
			options.Tool = argv[++i];
#endif
		else
			return std::nullopt;
	}
	return options;
}

/// The content and the icons lie beside the program's folder; all paths to them are relative to that place.
void EnterOwnFolder()
{
	const std::filesystem::path icons = std::filesystem::weakly_canonical(Drawing::BuiltIcons());
	for(const std::filesystem::path &needed : {icons.parent_path() / "Content", icons})
		if(!std::filesystem::exists(needed))
			throw std::runtime_error("The game's files are missing: " + needed.string());
	std::filesystem::current_path(icons.parent_path());
}

/// A desktop's display is the window, which the player may resize.
void FollowWindow()
{
	const Graphics &graphics = Drawing::Get().Painter.Device();
	const Device::Size size{graphics.Width(), graphics.Height()};
	// The exchange stores the new size and returns the old one, so the settings hear of a change
	// once and not in every frame.
	if(std::exchange(Device::Get().Display, size) != size)
		SettingManager::Instance().DeviceData().OnDisplayChanged();
}

void Start(const Options &options)
{
	// Comes first because everything loaded below is found by relative paths.
	EnterOwnFolder();
	Device &device = Device::Use<DesktopDevice>();
	// Showing a tool counts as development even without --develop, so it gets the console and the
	// profiler too.
	device.IsDevelopmentBuild = options.IsDeveloping || !options.Tool.empty();
#ifdef TAVRO_DEVELOPER_OPTIONS
	if(options.IsPhone) {
		device.SetPlatform(Platform::Android);
		auto &platform = NativeBridge::Use<StandIn::PlatformStandIn>();
		platform.OnExitView = [] { UIManager::Instance()->ShowExitPopup(); };
		platform.OnView = PlatformWindow::Open;
		platform.IsSignedIn = false;
	}
#endif
	if(!options.Server.empty())
		AppVersionInfo::Instance().ContentServer = options.Server;

	// A headless run still opens graphics, which its pictures need, but it gets no DeviceAudio.
	Drawing::Use(Graphics::Open(options.Size.Width, options.Size.Height, options.IsHeadless));
	if(!options.IsHeadless)
		Audio::Use<DeviceAudio>();
	Network::Use<HostNetwork>();
	if(device.IsDevelopmentBuild) {
		DebugConsole::Load();
		Object::Make("DebugProfiler").Add<DebugProfiler>();
	}
	if(options.Tool.empty())
		Scene::Load(TavroSceneManager::Instance().GetSceneBuildIndex(SceneType::Launcher));
	else if(!Template::Exists("Tools/" + options.Tool) || !Template::Make("Tools/" + options.Tool))
		throw std::runtime_error("There is no tool called " + options.Tool);
}

// Works on its own copy of the queue, since each picture is removed once it is saved. Only the
// front one is looked at, and at most one is saved per frame: with times 5 and then 2, the second
// waits for the first and follows one frame later.
void Play(std::deque<Options::Picture> pictures)
{
	using Clock = std::chrono::steady_clock;
	const auto secondsBetween = [](Clock::time_point from, Clock::time_point to) {
		return std::chrono::duration<float>(to - from).count();
	};
	Device &device = Device::Get();
	Painter &painter = Drawing::Get().Painter;
	painter.MakeSlowPicturesAside(pictures.empty());
	const Clock::time_point start = Clock::now();
	// With last equal to start, the first frame's step is close to zero.
	Clock::time_point last = start, due = start;
	while(GameLoop::PumpEvents()) {
		FollowWindow();
		const Clock::time_point now = Clock::now();
		GameLoop::Frame(secondsBetween(std::exchange(last, now), now));

		const bool isPictureDue = !pictures.empty() && secondsBetween(start, now) >= pictures.front().Seconds;
		// While nothing is shown, the game step above still runs and drawing is left out unless a
		// picture needs it.
		if(painter.Device().IsShown() || isPictureDue) {
			painter.Begin();
			GameLoop::Draw();
			if(isPictureDue) {
				painter.Capture().Save(pictures.front().File);
				pictures.pop_front();
				if(pictures.empty())
					device.Quit();
			}
			painter.End();
		}
		// A late frame is not made up for by a burst of early ones.
		due = std::max(due + std::chrono::microseconds(1'000'000 / device.FrameRate), Clock::now());
		// At 60 frames a second due moves on by 16666 microseconds. If that moment has already
		// passed, due becomes the present and the sleep ends at once.
		std::this_thread::sleep_until(due);
	}
}

} // namespace

int main(int argc, char **argv)
{
	int status = 0;
	try {
		const std::optional<Options> options = ReadOptions(argc, argv);
		if(!options) {
			std::fputs(Usage, stderr);
			// The network is opened only in Start, so leaving here without Network::Drop misses
			// nothing.
			return 2;
		}
		Start(*options);
		Play(options->Pictures);
	}
	catch(const std::exception &error) {
		std::fprintf(stderr, "tavro: %s\n", error.what());
		status = 1;
	}
	// The network's thread uses static objects of its library, so it must end before they do.
	Network::Drop();
	return status;
}
