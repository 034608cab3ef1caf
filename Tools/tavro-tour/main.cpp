#include "Players/FirstSteps.h"
#include "Players/Visits/Visit.h"
#include "Players/Wanderer.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Utils/Culture.h"

#include <cstdio>

using namespace Tavro;

/// A new player's first evening, and the next day.
static void PlayFirstDays(AutoPlayer &player, const std::string &language)
{
	PlayToFirstHero(player, "Hilde", language == "ko" ? "힐데" : "Hilde");
	Wanderer hero(player);
	hero.TakeLesson();
	hero.GoOnTo("adventure_stage.chapter1.3");
	hero.Visit("TerritoryButton", "home");
	hero.Visit("CharacterButton", "hero");
	hero.Visit("WorldButton", "map");
	// The next day.
	SettingManager::RestartGame();
	player.Tap("SurimakCI");
	LookAtOptions(player);
	SignIn(player, "Hilde");
	player.WaitForScene(SceneType::CharacterSelect);
	player.Run(1.5f);
	player.Picture("heroes");
	player.Tap("DeleteButton");
	player.Run(.5f);
	player.Picture("farewell");
	player.Tap("BtnClose");
	player.Tap("CharacterStartButton");
	player.WaitForScene(SceneType::Combat);
	hero.PlayUntil("the fight", [] { return !TavroSceneManager::Instance().IsProgressViewerEnabled(); });
	player.Run(3);
	player.Picture("the-next-day");
}

/// Plays the game automatically, without a display, and writes a picture of each screen: a new player's first days, then a
/// veteran's visits, each in a folder of its own.
///   tavro-tour [FOLDER] [--language ko] [--size 540x960] [--visit FirstDays] [--visit Refinery] ...
int main(int count, char **arguments)
{
	std::filesystem::path folder = "pictures";
	std::string language = "en";
	std::vector<std::string> names;
	Device::Size screen = AutoPlayer::DefaultWindow;
	for(int i = 1; i < count; ++i) {
		const std::string_view word = arguments[i];
		if(word == "--language" && i + 1 < count)
			language = arguments[++i];
		else if(word == "--visit" && i + 1 < count)
			names.push_back(arguments[++i]);
		else if(word == "--size" && i + 1 < count)
			std::sscanf(arguments[++i], "%dx%d", &screen.Width, &screen.Height);
		else if(word.starts_with("--")) {
			std::puts("tavro-tour [FOLDER] [--language ko] [--size 540x960] [--visit FirstDays] [--visit Refinery] ...");
			return word == "--help" ? 0 : 2;
		}
		else
			folder = word;
	}
	if(names.empty()) {
		names = {"FirstDays"};
		for(const auto &[name, play] : Visits())
			names.push_back(name);
	}

	bool isStuck = false;
	for(const std::string &name : names) {
		if(name != "FirstDays" && !Visits().contains(name)) {
			std::fprintf(stderr, "There is no visit called %s\n", name.c_str());
			return 2;
		}
		std::filesystem::remove_all(folder / name);
		Veteran player(PackedWorld(), folder / name, screen);
		InstallPackage();
		SettingManager::Instance().SetCurrentLanguage(language);
		// The device's language decides how numbers in texts are formatted.
		Culture::SetCurrent(language);
		try {
			if(name == "FirstDays")
				PlayFirstDays(player, language);
			else
				Visits().at(name)(player);
		}
		catch(const AutoPlayer::Stuck &stuck) {
			std::fprintf(stderr, "The game doesn't go on: %s\n", stuck.what());
			isStuck = true;
		}
		for(const std::string &blemish : player.Blemishes)
			std::fprintf(stderr, "Blemish in %s, %s\n", name.c_str(), blemish.c_str());
	}
	std::printf("The pictures are in %s\n", folder.c_str());
	return isStuck;
}
