#include "Players/FirstSteps.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/SceneManagement/Scenes/CharacterCreateStage.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/StageCamera.h"
#include "Utils/TavroFile.h"

namespace Tavro {

void InstallPackage()
{
	Device &device = Device::Get();
	device.ContentFolder = BuildFolder() / "Content";
	TavroFile::StreamingPath = device.PackageFolder();
}

bool IsAskedToDownload(AutoPlayer &player)
{
	player.WaitUntil("the question about the download, or the title",
	                 [&] { return player.CanTap("BtnDualYes") || player.CanTap("TouchToStartSection"); });
	return player.CanTap("BtnDualYes");
}

void SignUp(AutoPlayer &player, const std::string &account)
{
	player.Start();
	player.Tap("SurimakCI");
	if(IsAskedToDownload(player))
		player.Tap("BtnDualYes");
	player.Tap("TouchToStartSection");
	player.Write("Nickname", account);
	player.Tap("SignUpButton");
	player.WaitForScene(SceneType::CharacterCreate);
	player.Run(1);
}

void PlayToFirstHero(AutoPlayer &player, const std::string &account, const std::string &hero)
{
	player.Start();
	player.Run(1);
	player.Picture("launcher");
	player.Tap("SurimakCI");
	if(IsAskedToDownload(player)) {
		player.Run(.5f);
		player.Picture("download");
		player.Tap("BtnDualYes");
		player.Run(.4f);
		player.Picture("update");
	}
	player.WaitUntil("the title", [&] { return player.CanTap("TouchToStartSection"); });
	player.Run(5);
	player.Picture("title");
	player.Tap("TouchToStartSection");
	player.Write("Nickname", account);
	player.Picture("sign-in");
	player.Tap("SignUpButton");

	player.WaitForScene(SceneType::CharacterCreate);
	player.Run(1);
	player.Picture("classes");
	player.TapAt(StandsAt(1));
	player.Run(1.5f);
	player.Picture("mage");
	player.Tap("NextButton");
	player.Run(1.5f);
	player.Picture("druid");
	player.Write("NickNameInput", hero);
	player.DoubleTap("CharacterCreateButton");
	player.Run(.6f);
	player.Picture("into-the-world");
	player.WaitUntil("the first fight", [] { return DungeonManager::Instance().Dungeon() != nullptr; });
	player.WaitUntil("the loading screen", [] { return TavroSceneManager::Instance().IsProgressViewerEnabled(); });
	player.Frame();
	player.Picture("loading");
}

Vec2 StandsAt(int lobbyIndex)
{
	for(const auto &model : World::FindAll<CreateSceneUnitModelResource>())
		if(model->LobbyIndex == lobbyIndex) {
			// At head height, where the models in front do not cover those behind.
			const Vec3 head = StageCamera::Main()->View().ToScreen(model->Owner().Position() + Vec3{0, 1.6f, 0});
			return {head.x, head.y};
		}
	throw AutoPlayer::Stuck("nobody stands at place " + std::to_string(lobbyIndex));
}

void LookAtOptions(AutoPlayer &player)
{
	player.Tap("OptionButton");
	player.Run(.5f);
	player.Picture("options");
	for(const char *button : {"PreferenceButton", "LanguageButton", "ResetButton"}) {
		player.Tap(button);
		player.Run(.5f);
		player.Picture(button);
		player.Tap("CloseButton");
		player.Run(.5f);
	}
	player.Tap("CloseButton");
}

void SignIn(AutoPlayer &player, const std::string &account)
{
	player.Tap("TouchToStartSection");
	player.Write("Nickname", account);
	player.Tap("SignInButton");
}

} // namespace Tavro
