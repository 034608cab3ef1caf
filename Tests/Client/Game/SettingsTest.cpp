/*
 * Checks how user, character and device settings live as files in the test's folder: their exact
 * form, the defaults for unreadable content, what remains after a failed write, and ids that would
 * lead out of the folder. Tests either change settings, Flush them and Load them anew, or plant
 * raw bytes with Write and look at what Load makes of them. The last test turns to the device
 * instead, with its drawing size, default quality and language.
 */
#include "PlayerTest.h"

#include "Utils/TavroFile.h"
#include "Utils/TavroSecurity.h"

#include <gmock/gmock.h>

#include <fstream>

namespace Tavro {

class Settings : public PlayerTest {
protected:
	Settings() { std::filesystem::create_directories(Folder); }
	// A file that can't be read gives "nothing", so a comparison fails with a telling text.
	std::string Read(const std::string &name) { return TavroFile::ReadFile(Folder.string(), name).value_or("nothing"); }
	void Write(const std::string &name, const std::string &bytes) { TavroFile::WriteFile(Folder.string(), name, bytes); }
	/// Wraps the bytes in the frame that the files have.
	static std::string Framed(const std::string &bytes)
	{
		// The length is passed along because the literal holds zero bytes, at the first of which a
		// plain C string would end.
		std::string frame("\0\1\0\0\0\xff\xff\xff\xff\1\0\0\0\0\0\0\0\x0f\1\0\0\0", 22);
		// Appends the size as four bytes, lowest first: 300 bytes give 2C 01 00 00.
		for(int i = 0; i < 4; ++i)
			frame += static_cast<char>(bytes.size() >> 8 * i);
		return frame + '\2' + bytes + '\x0b';
	}
};

TEST_F(Settings, KeepTheirForm)
{
	UserSetting settings = UserSetting::Load("U1");
	settings.GameSetting.PushExplore = false;
	settings.Flush();
	const std::string file = Read("U1_user_settings");
	// 22 fixed bytes, 4 of size and 1 marker make 27 before the content, and 1 closing byte makes
	// 28 in all. The size check keeps the subtraction from wrapping around on a short file.
	const std::string bytes = file.size() > 28 ? file.substr(27, file.size() - 28) : "";
	EXPECT_EQ(file, Framed(bytes));
	EXPECT_EQ(TavroSecurity::DecryptData(bytes, false), R"({"GameSetting":{"PushConnect":true,"PushExplore":false}})");
	EXPECT_FALSE(UserSetting::Load("U1").GameSetting.PushExplore);

	CharacterSetting character = CharacterSetting::Load("C1");
	character.SetValue("day", "monday");
	// The same key takes a second type: the entry keeps "monday" in Value and gains 5 in IntValue,
	// rather than being replaced or doubled.
	character.SetValue("day", 5);
	character.SetValue("share", .1f);
	character.SetValue("share", 1.f);
	character.SetValue("time", uint64_t{1} << 60);
	character.Flush();
	const std::string text = Read("C1_character_settings");
	// Compared as text, so the order of the fields, the nulls and the form 0.0 are all part of
	// what must stay the same.
	EXPECT_EQ(
	    TavroSecurity::DecryptData(text.substr(27, text.size() - 28), false),
	    R"({"CurrentLanguage":null,"Nickname":null,"MissionCheckDate":0,"MissionRewardDbId":null,"DataList":[)"
	    R"({"Key":"day","Value":"monday","BoolValue":false,"IntValue":5,"FloatValue":0.0,"UlongValue":0},)"
	    R"({"Key":"share","Value":null,"BoolValue":false,"IntValue":0,"FloatValue":1.0,"UlongValue":0},)"
	    R"({"Key":"time","Value":null,"BoolValue":false,"IntValue":0,"FloatValue":0.0,"UlongValue":1152921504606846976}]})");
	const CharacterSetting again = CharacterSetting::Load("C1");
	EXPECT_EQ(again.GetValue("day"), "monday");
	EXPECT_EQ(again.GetIntValue("day"), 5);
	EXPECT_EQ(again.GetULongValue("time"), uint64_t{1} << 60);
}

TEST_F(Settings, HaveDefaultsWhereAFileCannotBeRead)
{
	const auto volume = [this](const std::string &bytes) {
		Write("device_settings", bytes);
		return DeviceSetting::Load().VolumeBG;
	};
	// A file may also hold its text in the clear.
	EXPECT_FLOAT_EQ(volume(Framed(R"({"VolumeBG":0.25,"Unknown":[1]})")), .25f);
	// Each of these has to end in the default of .5. Framed("{}") is well formed and merely lacks
	// the value, the cut to 25 bytes ends one byte short of the full size field, and the last is
	// proper JSON without the frame.
	for(const std::string &broken : {std::string(), Framed("{}"), Framed("null"), Framed("[]"), Framed(R"({"VolumeBG":"loud"})"),
	                                 Framed("{\"VolumeBG\":0.2"), std::string("\xff\x80 anything"), Framed("{}").substr(0, 25),
	                                 Framed(std::string(64, 'x')), R"({"VolumeBG":0.25})" + std::string()})
		EXPECT_FLOAT_EQ(volume(broken), .5f) << broken;

	// The key A stands here twice, and there is an entry with a null key, which must not spoil the
	// load. Reading and writing both go to the last A, so the first keeps its 1 while the second
	// turns from 2 to 3.
	Write("C1_character_settings", Framed(R"({"DataList":[{"Key":"A","IntValue":1},{"Key":"A","IntValue":2},{"Key":null}]})"));
	CharacterSetting character = CharacterSetting::Load("C1");
	EXPECT_EQ(character.GetIntValue("A"), 2);
	character.SetValue("A", 3);
	EXPECT_EQ(character.DataList[0].IntValue, 1);
	EXPECT_EQ(character.DataList[1].IntValue, 3);
}

TEST_F(Settings, SurviveAWriteThatNeverEnded)
{
	UserSetting settings = UserSetting::Load("U1");
	settings.GameSetting.PushConnect = false;
	settings.Flush();
	// A leftover half-written file under the .new name must not be taken for the settings.
	std::ofstream(Folder / "U1_user_settings.new") << "half a fi";
	EXPECT_FALSE(UserSetting::Load("U1").GameSetting.PushConnect);
	// Where nothing can be written, what was there stays.
	std::filesystem::remove(Folder / "U1_user_settings.new");
	// A directory in place of the .new file blocks the write. Flush has to bear this without
	// throwing, and the file from the first Flush, with PushConnect off, must still load.
	std::filesystem::create_directory(Folder / "U1_user_settings.new");
	settings.GameSetting.PushConnect = true;
	settings.Flush();
	EXPECT_FALSE(UserSetting::Load("U1").GameSetting.PushConnect);
}

TEST_F(Settings, StayInTheirFolder)
{
	// With such ids Load gives defaults and Flush writes nothing. The id "../U1" would otherwise
	// end up beside the folder, which the check on the parent path looks for.
	for(const char *id : {"../U1", "..", "a/b", "a\\b"}) {
		UserSetting settings = UserSetting::Load(id);
		settings.Flush();
		EXPECT_TRUE(settings.GameSetting.PushConnect);
	}
	EXPECT_TRUE(std::filesystem::is_empty(Folder));
	EXPECT_FALSE(std::filesystem::exists(Folder.parent_path() / "U1_user_settings"));

	// Nobody has signed in yet, so there is no user to hold settings for.
	EXPECT_EQ(SettingManager::Instance().UserData(), nullptr);
	User().UserId = "U1";
	SettingManager::Instance().UserData()->GameSetting.PushConnect = false;
	// Another id brings other settings: the change made for U1 must not show up for U2.
	User().UserId = "U2";
	EXPECT_TRUE(SettingManager::Instance().UserData()->GameSetting.PushConnect);
}

TEST_F(Settings, FitTheDevice)
{
	// The drawn size is upright and keeps the proportions of the display. At level 0 the width is
	// 720, so 1170 x 2532 becomes 720 x 1558, from 2532 * 720 / 1170 = 1558.2. The 1920 x 1080
	// display lies on its side and comes out turned.
	struct {
		Device::Size display;
		int level;
		Device::Size drawn;
	} cases[] = {{{1440, 3040}, 0, {720, 1520}},
	             {{1536, 2048}, 5, {1440, 1920}},
	             {{1080, 2400}, 1, {1080, 2400}},
	             {{1170, 2532}, 0, {720, 1558}},
	             {{1920, 1080}, 2, {1080, 1920}}};
	Device &device = Device::Get();
	for(const auto &one : cases) {
		device.Display = one.display;
		// Starting from 0 in every case, the listener hears of a change just once for a higher
		// level and not at all for level 0.
		device.QualityLevel = 0;
		DeviceSetting settings;
		int told = 0;
		settings.OnChangeGraphicQuality.Add({&User(), [&told] { ++told; }});
		settings.Resolution = one.level;
		settings.Apply();
		EXPECT_EQ(device.Resolution, one.drawn) << one.display.Width;
		EXPECT_EQ(told, one.level > 0);
	}
	device.MemoryMegabytes = 2048;
	EXPECT_EQ(DeviceSetting().Resolution, 0);
	// Chinese is told apart by script and region, and a language without texts falls back to
	// English. In "tw-GH" the tw is a language and not a region, so it must not be mistaken for
	// Taiwan.
	for(const auto &[system, code] :
	    {std::pair("ja-JP", "en"), {"zh-Hant-TW", "tw"}, {"zh-CN", "zh"}, {"ko", "ko"}, {"tw-GH", "en"}}) {
		device.SystemLanguage = system;
		EXPECT_EQ(SettingManager::GetSystemLanguageCode(), code);
	}
}

} // namespace Tavro
