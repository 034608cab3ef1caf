#include "Engine/Device/Device.h"

#include "Utils/TavroUtil.h"

#include <gtest/gtest.h>

#include <fstream>
#include <unistd.h>

namespace Tavro {
namespace {

class DeviceTest : public testing::Test {
protected:
	~DeviceTest() override
	{
		std::filesystem::remove_all(folder);
		Device::Drop();
	}

	std::filesystem::path folder = std::filesystem::temp_directory_path() / ("device" + std::to_string(getpid()));
};

TEST_F(DeviceTest, RemembersPreferencesAsAWhole)
{
	const auto file = folder / "preferences";
	{
		Device device(folder);
		device.Preferences.SetText("U1_LastOnlineCharacterId", "C1");
		device.Preferences.SetText("용사", "\"quoted\"\n");
		device.Preferences.SetText("gone", "x");
		device.Preferences.Remove("gone");
		EXPECT_FALSE(std::filesystem::exists(file));
		EXPECT_TRUE(device.Preferences.Save());
		device.Preferences.SetText("late", "kept at the end of the program");
	}
	{
		Preferences preferences(file);
		EXPECT_EQ(preferences.Text("U1_LastOnlineCharacterId"), "C1");
		EXPECT_EQ(preferences.Text("용사"), "\"quoted\"\n");
		EXPECT_EQ(preferences.Text("late"), "kept at the end of the program");
		EXPECT_EQ(preferences.Text("gone", "0UL"), "0UL");

		// Writing fails: the former file stays, and the next save tries again.
		std::filesystem::create_directory(file.string() + ".new");
		preferences.SetText("late", "later");
		EXPECT_FALSE(preferences.Save());
		EXPECT_EQ(Preferences(file).Text("late"), "kept at the end of the program");
		std::filesystem::remove(file.string() + ".new");
		EXPECT_TRUE(preferences.Save());
		EXPECT_EQ(Preferences(file).Text("late"), "later");
	}
	for(const char *broken : {"", "{\"a\": ", "[1, 2]", "{\"a\": 1, \"b\": null}"}) {
		std::ofstream(file) << broken;
		EXPECT_EQ(Preferences(file).Text("a", "none"), "none");
	}
}

TEST_F(DeviceTest, LaysTheVirtualScreenOutForEveryShape)
{
	const struct {
		Device::Size display, screen;
	} cases[] = {{{1080, 1920}, {1080, 1920}}, {{720, 1280}, {1080, 1920}},  {{1440, 3040}, {1080, 2280}},
	             {{1536, 2048}, {1440, 1920}}, {{2048, 1536}, {1440, 1920}}, {{0, 0}, {1080, 1920}}};
	Device device;
	for(const auto &one : cases) {
		device.Display = one.display;
		EXPECT_EQ(device.Screen(), one.screen) << one.display.Width << " x " << one.display.Height;
	}
}

TEST_F(DeviceTest, TakesThePhonesRoadsWhenTold)
{
	auto &device = Device::Use();
	EXPECT_FALSE(TavroUtil::IsMobilePlatform());
	device.SetPlatform(Platform::Android);
	EXPECT_TRUE(TavroUtil::IsMobilePlatform());
	EXPECT_TRUE(device.PackageFolder().starts_with("jar:file://"));
	Device::Drop();
	EXPECT_FALSE(Device::Get().IsPhone());
	EXPECT_FALSE(TavroUtil::IsMobilePlatform());
}

TEST_F(DeviceTest, OpensOnlySafeLinks)
{
	Device device;
	std::string opened;
	EXPECT_FALSE(device.OpenLink("https://example.com")) << "nobody opens links here";
	device.LinkOpener = [&](const std::string &address) { opened += address + ";"; };
	EXPECT_TRUE(device.OpenLink("https://example.com/help?q=1"));
	for(const char *address : {"http://example.com", "file:///etc/passwd", "javascript:alert(1)", "tel:112", "https://", "",
	                           "https://a b", "https://a\n-x"})
		EXPECT_FALSE(device.OpenLink(address)) << address;
	EXPECT_EQ(opened, "https://example.com/help?q=1;");
}

TEST_F(DeviceTest, SavesBeforeItMayBeEnded)
{
	Device device(folder);
	std::string heard;
	const auto ear = std::make_shared<int>();
	device.OnPause.Add({ear, [&](bool paused) { heard += paused ? "pause " : "resume "; }});
	device.OnQuit.Add({ear, [&] { heard += "quit "; }});
	device.Preferences.SetText("a", "1");
	device.SetPaused(true);
	device.SetPaused(true);
	EXPECT_EQ(Preferences(folder / "preferences").Text("a"), "1");
	device.SetPaused(false);
	device.Quit();
	device.Quit();
	EXPECT_EQ(heard, "pause resume quit ");
}

} // namespace
} // namespace Tavro
