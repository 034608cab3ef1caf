/*
 * Plays the finished game from outside, as a separate process on a virtual display, with clicks,
 * keys and pictures of its window. A process can't be asked where its controls are, so a rehearsal
 * first takes the same steps inside the test and keeps a picture and an area for each control. The
 * fixture then waits until the window looks like such a picture and clicks the middle of its area.
 * Progress that can't be seen is read from the output of a local server. Two shorter tests cover
 * the window's shape and starts that must fail with a message.
 */
#include "Desktop/VirtualDesk.h"
#include "Players/FirstSteps.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/UI/GameLoop.h"

#include <gmock/gmock.h>

#include <regex>
#include <sstream>

namespace Tavro {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr, testing::Not;

// Game is made from this path when the program starts, so Build has to be defined before it.
const fs::path Build = BuildFolder();
const std::string Game = Build / "bin/tavro", Name = "hilde";

/// A reference picture of a part of the window, to recognise a control by. In pixels, y down.
struct Sight {
	std::string Name;
	Rect Area;
	Pixels Window;

	/// Compares with a tolerance, for a blinking caret or something that moves behind a transparent part.
	bool IsIn(const Pixels &seen) const
	{
		// The areas are in pixels of the whole window, so pictures of different sizes can't be
		// compared. The rehearsal and the game must therefore draw at the same size, or no control
		// is ever recognised.
		if(seen.Width != Window.Width || seen.Height != Window.Height)
			return false;
		int unlike = 0;
		for(int y = int(Area.y); y < int(Area.Top()); ++y)
			for(int x = int(Area.x); x < int(Area.Right()); ++x)
				unlike += std::abs(seen.At(x, y).g - Window.At(x, y).g) > 48;
		// Fewer than one pixel in 120 may differ clearly in green. For a button of 240 by 60
		// pixels, that is 14400, at most 119 may.
		return float(unlike) < Area.w * Area.h / 120;
	}
};

/// Plays the same steps in this process first, to learn where the controls are and what they look like.
struct Rehearsal {
	explicit Rehearsal(const fs::path &folder) : _player(PackedWorld(), folder)
	{
		_player.Start();
		_player.Tap("SurimakCI");
		Download = Take("BtnDualYes");
		_player.Tap("BtnDualYes");
		_player.Tap("TouchToStartSection");
		SignUp = Take("SignUpButton");
		SignIn = Take("SignInButton");
		// The picture is taken with the name already in the field, so finding it later proves that
		// the name was typed completely.
		Account = Write("Nickname");
		_player.Tap("SignUpButton");
		_player.WaitForScene(SceneType::CharacterCreate);
		_player.Run(1);
		Mage = InWindow(StandsAt(1));
		_player.TapAt(StandsAt(1));
		Create = Take("CharacterCreateButton", 2);
		Hero = Write("NickNameInput");
		_player.Tap("CharacterCreateButton");
		_player.WaitForScene(SceneType::Combat);
		_player.Run(3);
		// Starts over in the same process, because the button for an existing hero can be seen
		// only after one has been created.
		SettingManager::RestartGame();
		_player.Tap("SurimakCI");
		// Needs its namespace, since the member SignIn hides the function here.
		Tavro::SignIn(_player, Name);
		Start = Take("CharacterStartButton", 2);
	}

	Sight Download, SignUp, SignIn, Account, Create, Hero, Start;
	Vec2 Mage;

private:
	// Layout points count upwards and window pixels downwards, so y is flipped before scaling.
	// With a height of 1000 and a scale of 0.5, (100, 900) becomes (50, 50).
	static Vec2 InWindow(Vec2 point) { return Vec2{point.x, Layout::Screen.h - point.y} * Drawing::Get().Painter.Scale(); }
	Sight Take(const std::string &name, float after = 1)
	{
		_player.WaitUntil(name, [&] { return _player.CanTap(name); });
		_player.Run(after);
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		GameLoop::Draw();
		const Rect area = _player.Find(name)->ScreenArea();
		const Vec2 corner = InWindow({area.x, area.Top()});
		return {name, {corner.x, corner.y, area.w * painter.Scale(), area.h * painter.Scale()}, painter.Capture()};
	}
	Sight Write(const std::string &field)
	{
		_player.Write(field, Name);
		return Take(field);
	}

	AutoPlayer _player;
};

/// Starts the programs as `./run` does, but from a working folder without their files.
struct DesktopTest : testing::Test {
	DesktopTest()
	{
		fs::remove_all(Folder);
		fs::create_directories(Folder);
	}

	// Each start writes its own numbered log, but starts within a test share the data folder, so a
	// second one finds what the first has saved.
	Process StartGame(std::vector<std::string> options, const std::string &program = Game)
	{
		options.insert(options.begin(), program);
		// Music may still be synthesized on its thread when the game ends, and a leak check at that moment can crash. The tests
		// that play in their own process look for leaks.
		return {options,
		        Folder / ("game" + std::to_string(++_starts) + ".log"),
		        {"LSAN_OPTIONS=detect_leaks=0", Desk ? Desk->DisplaySetting() : "DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER",
		         "SDL_AUDIODRIVER=dummy", "LANG=C", "LANGUAGE", "XDG_DATA_HOME=" + Folder.string()}};
	}
	static int WaitForEnd(Process &program)
	{
		WaitUntil("the end of the program", [&] { return program.ExitStatus().has_value(); });
		return *program.ExitStatus();
	}
	bool Sees(const Sight &sight) { return sight.IsIn(Desk->Look()); }
	/// Repeats an action until the picture appears.
	void Repeat(const std::function<void()> &deed, const Sight &sight)
	{
		WaitUntil(sight.Name, [&] {
			// Looks before acting, so nothing more is clicked or typed once the picture is there.
			if(Sees(sight))
				return true;
			deed();
			return false;
		});
	}
	void Press(const Sight &control)
	{
		Repeat([] {}, control);
		Desk->Click(control.Area.Center());
	}
	// Each try first sends as many backspaces as the name has letters, five for "hilde", so
	// letters left from an earlier try are replaced and not added to.
	void WriteName(const Sight &field)
	{
		Desk->Click(field.Area.Center());
		// Letters typed before the field has the focus are lost.
		Repeat([&] { Desk->Type(std::string(Name.size(), '\b') + Name); }, field);
	}
	void TearDown() override
	{
		if(const Pixels last = Desk && HasFailure() ? Desk->Look() : Pixels())
			last.Save(Folder / "stuck.png");
	}

	const fs::path Folder = Build / "desktop" / testing::UnitTest::GetInstance()->current_test_info()->name();
	std::optional<VirtualDesk> Desk;

private:
	int _starts = 0;
};

TEST_F(DesktopTest, ANewPlayerReachesTheFightAndFindsHisHeroAfterARestart)
{
	const Rehearsal sights(Folder / "rehearsal");
	Desk.emplace(1920, 1080, Folder / "display.log");
	// Port 0 lets the system choose a free one, so the address has to be read from the server's
	// output. The server runs through both games, which is how the second finds the account.
	const Process server({Build / "bin/tavro-devserver", "--port", "0", "--keep", "players"}, Folder / "server.log");
	WaitUntil("the servers", [&] { return server.HasWritten("fights at port"); });
	// Kept in a variable because the match refers to positions inside this text.
	const std::string greeting = server.Output();
	std::smatch address;
	ASSERT_TRUE(std::regex_search(greeting, address, std::regex("http://[0-9.:]+")));
	const auto passTitle = [&] { Desk->Click(Sees(sights.Download) ? sights.Download.Area.Center() : Vec2{270, 300}); };

	Process first = StartGame({"--server", address.str()});
	Desk->WaitForWindow();
	Repeat(passTitle, sights.SignUp);
	WriteName(sights.Account);
	Press(sights.SignUp);
	WaitUntil("the sign-in", [&] { return server.HasWritten("/user/signin"); });
	Repeat([&] { Desk->Click(sights.Mage); }, sights.Create);
	WriteName(sights.Hero);
	Press(sights.Create);
	// The game reports a stage only when it has been fought on the combat server.
	WaitUntil("the end of a stage", [&] { return server.HasWritten("/adventure/stagefinish"); });
	Desk->CloseWindow();
	EXPECT_EQ(WaitForEnd(first), 0);

	// The search for the second fight starts here, so that a request from the first game can't be
	// mistaken for it.
	const size_t before = server.Output().size();
	Process second = StartGame({"--server", address.str()});
	Desk->WaitForWindow();
	Repeat(passTitle, sights.SignIn);
	WriteName(sights.Account);
	Press(sights.SignIn);
	Repeat([] {}, sights.Start);
	Desk->Look().Save(Folder / "the-hero-is-back.png");
	Press(sights.Start);
	WaitUntil("the fight", [&] { return server.Output().find("/adventure/start", before) != std::string::npos; });
	Desk->CloseWindow();
	EXPECT_EQ(WaitForEnd(second), 0);
	std::istringstream log(first.Output() + second.Output());
	for(std::string line; std::getline(log, line);)
		EXPECT_THAT(line, Not(testing::StartsWith("error: ")));
}

TEST_F(DesktopTest, TheFirstWindowFitsASmallDisplay)
{
	Desk.emplace(1366, 768, Folder / "display.log");
	const Process game = StartGame({});
	Desk->WaitForWindow();
	const Pixels window = Desk->Look();
	ASSERT_TRUE(window);
	EXPECT_NEAR(float(window.Width) / float(window.Height), 9 / 16.f, .01f);
}

TEST_F(DesktopTest, AStartThatCannotWorkSaysWhyAndEnds)
{
	// A hard link gives the program a folder of its own without the game's files. A symbolic link
	// could be followed back to the folder that has them.
	const fs::path alone = Folder / "bin/tavro";
	fs::create_directory(alone.parent_path());
	fs::create_hard_link(Game, alone);
	// Status 2 goes with options that can't be understood, 1 with a start that fails. No test
	// display is created here, which is what the row without options needs.
	const struct {
		std::string Program;
		std::vector<std::string> Options;
		int Status;
		std::string Said;
	} cases[] = {{Game, {"--bogus"}, 2, "tavro [OPTION]"},
	             {Game, {"--size", "540"}, 2, "tavro [OPTION]"},
	             {Game, {"--picture", "a.png", "soon"}, 2, "tavro [OPTION]"},
	             {Game, {}, 1, "tavro: No screen"},
	             {alone, {"--headless"}, 1, "tavro: The game's files are missing"}};
	for(const auto &one : cases) {
		Process game = StartGame(one.Options, one.Program);
		EXPECT_EQ(WaitForEnd(game), one.Status) << one.Said;
		EXPECT_THAT(game.Output(), HasSubstr(one.Said));
	}
	fs::remove(alone);
}

} // namespace
} // namespace Tavro
