#include "EndToEnd/FirstSteps.h"
#include "EndToEnd/Road.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "GameDataManager/Tables/TextDataManager.h"

#include <cstdio>
#include <cstring>

using namespace Tavro;

/// Plays the game by itself, without a display, and writes a picture of each screen.
///   tavro-tour [FOLDER] [--language ko]
int main(int count, char **arguments)
{
	std::string folder = "pictures", language = "en";
	for(int i = 1; i < count; ++i)
		if(!std::strcmp(arguments[i], "--language") && i + 1 < count)
			language = arguments[++i];
		else
			folder = arguments[i];
	try {
		AutoPlayer player(WORLD_FOLDER, folder);
		SettingManager::Instance().SetCurrentLanguage(language);
		PlayToFirstHero(player, "Hilde", language == "ko" ? "힐데" : "Hilde");
		Wanderer hero(player);
		hero.TakeLesson();
		hero.GoOnTo("adventure_stage.chapter1.3");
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
	catch(const AutoPlayer::Stuck &stuck) {
		std::fprintf(stderr, "The game doesn't go on: %s\n", stuck.what());
		return 1;
	}
	std::printf("The pictures are in %s\n", folder.c_str());
	return 0;
}
