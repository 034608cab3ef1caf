#include "Players/FirstSteps.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CharacterCreateSceneRoot.h"
#include "Engine/Templates/Template.h"
#include "Players/Wanderer.h"
#include "Utils/LogRecorder.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

using testing::HasSubstr;

TEST(FirstSteps, FromTheLauncherToTheFirstHeroAndBack)
{
	const int mistakes = Template::mistakes, failures = World::failures;
	AutoPlayer player(PackedWorld());
	PlayToFirstHero(player, "Hilde", "Bramwell");
	// Only one hero was created, though the button was pressed twice.
	ASSERT_EQ(UserManager::Instance()->Characters.size(), 1u);
	EXPECT_EQ(UserManager::Instance()->CurrentCharacter()->Nickname(), "Bramwell");
	EXPECT_EQ(UserManager::Instance()->CurrentClass(), GameData::CT_Druid);

	// The next start: nothing to download, and the account is known.
	SettingManager::RestartGame();
	player.Tap("SurimakCI");
	player.WaitUntil("the title", [&] { return player.CanTap("TouchToStartSection"); });
	// Another language, whose texts must be downloaded first.
	player.Tap("OptionButton");
	player.Tap("LanguageButton");
	player.Tap("Selector", 1);
	player.Tap("OkButton");
	player.Tap("BtnDualYes");
	player.WaitUntil("the title", [&] { return player.CanTap("TouchToStartSection"); });
	EXPECT_THAT(player.Words(), HasSubstr("터치하여 시작"));
	SignIn(player, "Hilde");
	player.WaitForScene(SceneType::CharacterSelect);
	EXPECT_THAT(player.Words(), testing::AllOf(HasSubstr("Bramwell"), HasSubstr("드루이드")));

	// The last hero is deleted once the confirmation word is typed; then the character creation opens.
	player.Tap("DeleteButton");
	player.Tap("YesButton");
	EXPECT_EQ(UserManager::Instance()->Characters.size(), 1u);
	player.Write("ConfirmInput", "삭제");
	player.DoubleTap("YesButton");
	player.WaitForScene(SceneType::CharacterCreate);
	EXPECT_TRUE(UserManager::Instance()->Characters.empty());
	EXPECT_EQ(Template::mistakes, mistakes);
	EXPECT_EQ(World::failures, failures);
	EXPECT_TRUE(Template::plain.empty()) << Template::plain[0];
}

TEST(FirstSteps, AnOrdinaryFirstStartLogsNoError)
{
	const LogRecorder errors(LogChannel::Error);
	AutoPlayer player(PackedWorld());
	InstallPackage();
	PlayToFirstHero(player, "Hilde", "Bramwell");
	Wanderer hero(player);
	hero.TakeLesson();
	hero.PlayUntil("the fight", [] { return DungeonManager::Instance().State() == DungeonState::InCombat; });
	for(const LogRecorder::Line &line : errors.Lines())
		ADD_FAILURE() << line.Text;
}

TEST(FirstSteps, EveryLanguageFits)
{
	for(const std::string_view language : SettingManager::SupportLanguages) {
		AutoPlayer player(PackedWorld());
		SettingManager::Instance().SetCurrentLanguage(language);
		PlayToFirstHero(player, "Hilde", "Bramwell");
		SettingManager::RestartGame();
		player.Tap("SurimakCI");
		LookAtOptions(player);
		SignIn(player, "Hilde");
		player.WaitForScene(SceneType::CharacterSelect);
		player.Run(1);
		player.Picture("heroes");
		player.Tap("DeleteButton");
		player.Run(.5f);
		player.Picture("farewell");
		EXPECT_THAT(player.Blemishes, testing::IsEmpty()) << language;
	}
}

TEST(FirstSteps, WhateverFailsThereIsAWayOn)
{
	AutoPlayer player(PackedWorld());
	// How the content server answers requests for the game's data.
	enum { Serves, Refuses, IsSilent } mood = Refuses;
	player.Net.Serve(player.Server.Address() + "/data/", [&](const WebRequest &request) {
		return mood == Serves    ? player.Server.Serve(request)
		       : mood == Refuses ? WebAnswer{503, "", {}, WebResult::ProtocolError}
		                         : WebAnswer{};
	});
	const auto isTold = [&](const char *words, const char *button = "BtnDone") {
		player.WaitUntil(
		    words, [&] { return player.CanTap(button) && player.Words().find(words) != std::string::npos; }, 200);
	};
	const auto answer = [&](const char *words, const char *button = "BtnDone") {
		isTold(words, button);
		player.Tap(button);
	};

	player.Start();
	player.Tap("SurimakCI");
	// The texts are there, but the tables are missing.
	answer("need to be downloaded", "BtnDualYes");
	isTold("Game Data Download Error");
	mood = Serves;
	player.Tap("BtnDone");
	for(const auto trouble : {Refuses, Refuses, IsSilent}) {
		isTold("need to be downloaded", "BtnDualYes");
		mood = trouble;
		player.Tap("BtnDualYes");
		isTold("Failed to download game data", "BtnDualYes");
		mood = Serves;
		player.Tap("BtnDualYes");
	}
	answer("need to be downloaded", "BtnDualYes");
	player.WaitUntil("the title", [&] { return player.CanTap("TouchToStartSection"); });

	// No sign-in without a name or with an unknown one, and no sign-up with one that is taken.
	player.Tap("TouchToStartSection");
	player.Tap("SignInButton");
	answer("Please enter a name");
	player.Write("Nickname", "Corvin");
	player.Tap("SignInButton");
	answer("There is no player with this name");
	player.DoubleTap("SignUpButton");
	player.WaitForScene(SceneType::CharacterCreate);

	// No hero is created without a name, or with an invalid one.
	CharacterCreateSceneRoot &stage = *CharacterCreateSceneRoot::Instance;
	player.TapAt(StandsAt(1));
	player.Run(.5f);
	player.PressBackKey();
	// The cards of the classes fade, and then take no more taps.
	EXPECT_TRUE(stage.CharacterSlotRoot->Owner().IsActive());
	player.Run(7);
	EXPECT_FALSE(stage.CharacterSlotRoot->Owner().IsActive());
	player.TapAt(StandsAt(0));
	EXPECT_EQ(stage.CurrentCharacterUid(), UidOf("character.pc.1"));
	player.Tap("PrevButton");
	EXPECT_EQ(stage.CurrentCharacterUid(), UidOf("character.pc.2"));
	// The initial skills of a class have tooltips.
	player.Tap("InitialSkillSlots");
	player.Run(.5f);
	EXPECT_TRUE(UIManager::Instance()->IsPopupOpened("SkillTooltip"));
	player.Tap("CloseCard");
	player.Tap("CharacterCreateButton");
	player.Write("NickNameInput", " ");
	player.Tap("CharacterCreateButton");
	EXPECT_THAT(player.Words(), HasSubstr("2 to 12 characters"));
	player.Write("NickNameInput", "C");
	player.Tap("CharacterCreateButton");
	answer("2 to 12 characters");
	EXPECT_TRUE(UserManager::Instance()->Characters.empty());

	// Who goes back while the new hero sets out only skips that. If the combat server fails after the creation, the hero is not
	// created again.
	const int port = std::exchange(player.Server.Game.CombatPort, 1);
	player.Write("NickNameInput", "Corvin");
	player.Tap("CharacterCreateButton");
	player.WaitUntil("the hero", [] { return !UserManager::Instance()->Characters.empty(); });
	player.Tap("BackButton");
	isTold("The connection was lost", "BtnDualYes");
	EXPECT_THAT(player.Words(), testing::Not(HasSubstr("restarts the game"))) << "\"Cancel\" leads to the list of heroes";
	player.Server.Game.CombatPort = port;
	player.Tap("BtnDualYes");
	player.WaitUntil("the first fight", [] { return DungeonManager::Instance().Dungeon() != nullptr; });
	EXPECT_EQ(UserManager::Instance()->Characters.size(), 1u);
}

TEST(FirstSteps, AHeroWhoseStartIsRefusedWaitsInTheList)
{
	AutoPlayer player(PackedWorld());
	SignUp(player, "Hilde");
	player.TapAt(StandsAt(1));
	player.Write("NickNameInput", "Bramwell");
	player.Refusals["/character/select"] = Protocol::ResponseInfo::ER_CANNOT_ENTER_DUNGEON;
	player.Tap("CharacterCreateButton");
	player.Tap("BtnDone");
	player.Refusals.clear();
	player.Tap("CharacterCreateButton");
	player.Tap("CharacterStartButton");
	player.WaitUntil("the first fight", [] { return DungeonManager::Instance().Dungeon() != nullptr; });
	EXPECT_EQ(player.Asked["/character/new"], 1);
}

} // namespace
} // namespace Tavro
