#include "Engine/UI/Hand.h"

#include "Client/Tools/DebugConsole.h"
#include "Client/Tools/DebugProfiler.h"
#include "Engine/Device/Device.h"

#include <gmock/gmock.h>

namespace Tavro {

using DeveloperOverlays = InterfaceTest;

TEST_F(DeveloperOverlays, TheConsoleListsWhatItsSwitchesLetThrough)
{
	DebugConsole &console = *DebugConsole::Instance();
	console.Toggle();
	for(const LogChannel channel : {LogChannel::Info, LogChannel::Warning, LogChannel::Error})
		WritePlatformLog(channel, "%s again");
	Frames(2);
	EXPECT_EQ(console.ListedLines().size(), 2u);
	console.Collapse = true;
	EXPECT_EQ(console.ListedLines().size(), 0u) << "each repeats one before it, listed or not";

	console.Collapse = false;
	for(size_t i = 0; i <= LogRecorder::MostLines; ++i)
		LogRecorder::Record(LogChannel::Error, std::to_string(i));
	EXPECT_EQ(console.ListedLines().front().Text, "1");
	DebugConsole::Reload();
}

TEST_F(DeveloperOverlays, TheProfilerIsForOneDevelopersPhone)
{
	const auto make = [this] {
		const Ref<DebugProfiler> profiler = Object::Make("Profiler").Add<DebugProfiler>();
		Frames(2);
		return profiler;
	};
	Device::Get().SetPlatform(Platform::Android);
	EXPECT_FALSE(make());
	Device::Get().IsDevelopmentBuild = true;
	Device::Get().SetPlatform(Platform::Desktop);
	EXPECT_FALSE(make());
	Device::Get().SetPlatform(Platform::Android);
	const Ref<DebugProfiler> profiler = make();
	EXPECT_FALSE(make());
	Device::Get().SetPlatform(Platform::Desktop);
	ASSERT_TRUE(profiler);

	WritePlatformLog(LogChannel::Warning, "harmless");
	WritePlatformLog(LogChannel::Error, "grave");
	profiler->UpdateErrorLog();
	EXPECT_EQ(profiler->Report(), "=== Log Start ===\n\ngrave\n\n");

	for(int finger = 0; finger < 3; ++finger)
		Input::Get().Put({finger, {100, 100}, TouchPhase::Began});
	Frames(3);
	EXPECT_TRUE(profiler->UiInputDisabled());
	EXPECT_THAT(profiler->Report(), testing::HasSubstr("Total Texture Count"));
	profiler->UpdateSystemInfo();
	EXPECT_THAT(profiler->Report(), testing::ContainsRegex("supportsAudio : (True|False)"));
	profiler->Owner().DestroyNow();
	Device::Get().IsDevelopmentBuild = false;

	for(const auto &[bytes, text] :
	    {std::pair{1024, "1024.0B"}, {1025, "1.0KB"}, {1 << 20, "1024.0KB"}, {(1 << 20) + 1, "1.0MB"}})
		EXPECT_EQ(DebugProfiler::MemorySize(bytes), text);
}

} // namespace Tavro
