#include "EndToEnd/FirstSteps.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager.h"
#include "Engine/Templates/Template.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

using testing::HasSubstr;

TEST(FirstSteps, FromTheLauncherToTheFirstHeroAndBack)
{
	const int mistakes = Template::mistakes, failures = World::failures;
	AutoPlayer player(TAVRO_WORLD);
	PlayToFirstHero(player, "Hilde", "Bramwell");
	// One hero, though the button was pressed twice.
	ASSERT_EQ(UserManager::Instance()->Characters.size(), 1u);
	EXPECT_EQ(UserManager::Instance()->CurrentCharacter()->Nickname(), "Bramwell");
	EXPECT_EQ(UserManager::Instance()->CurrentClass(), GameData::CT_Druid);

	// The next start: nothing to download, and the account is known.
	SettingManager::RestartGame();
	player.Tap("SurimakCI");
	player.WaitUntil("the title", [&] { return player.CanTap("TouchToStartSection"); });
	SignIn(player, "Hilde");
	player.WaitForScene(SceneType::CharacterSelect);
	EXPECT_THAT(player.Words(), HasSubstr("Bramwell"));

	// The last hero goes, once the word is written; then there is nothing left but to make another one.
	player.Tap("DeleteButton");
	player.Tap("YesButton");
	EXPECT_EQ(UserManager::Instance()->Characters.size(), 1u);
	player.Write("ConfirmInput", "DELETE");
	player.DoubleTap("YesButton");
	player.WaitForScene(SceneType::CharacterCreate);
	EXPECT_TRUE(UserManager::Instance()->Characters.empty());
	EXPECT_EQ(Template::mistakes, mistakes);
	EXPECT_EQ(World::failures, failures);
	EXPECT_TRUE(Template::plain.empty()) << Template::plain[0];
}

TEST(FirstSteps, WhateverFailsThereIsAWayOn)
{
	AutoPlayer player(TAVRO_WORLD);
	int refusals = 0;
	bool isSilent = false;
	// The content of the server, as the player gets it on a bad day.
	player.Net.Serve(player.Server.Address() + "/data/", [&](const WebRequest &request) {
		if(isSilent)
			return WebAnswer{};
		return refusals-- > 0 ? WebAnswer{503, "", {}, WebResult::ProtocolError} : player.Server.Serve(request);
	});
	const auto yes = [&](const char *question) {
		player.WaitUntil(question, [&] { return player.CanTap("BtnDualYes") && player.Words().find(question) != std::string::npos; }, 200);
		player.Tap("BtnDualYes");
	};

	player.Start();
	refusals = 1000;
	player.Tap("SurimakCI");
	yes("download");
	yes("Update coming soon");
	yes("download");
	// It fails once more, this time without a word.
	refusals = 0;
	isSilent = true;
	yes("Update coming soon");
	yes("download");
	isSilent = false;
	yes("Update coming soon");
	yes("download");
	player.WaitUntil("the title", [&] { return player.CanTap("TouchToStartSection"); });
}

} // namespace
} // namespace Tavro
