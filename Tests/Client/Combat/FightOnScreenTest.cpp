#include "../Game/PlayerTest.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

/// A party of companions on the first road of the packed world, fought on the device and seen on the screen. With
/// FIGHT_PICTURES=folder the tests leave pictures there.
class FightOnScreen : public PlayerTest {
protected:
	FightOnScreen()
	{
		if(const char *folder = std::getenv("FIGHT_PICTURES"); folder && !Pictures) {
			Pictures = folder;
			Drawing::Use(Graphics::Open(1080, 1920, true));
		}
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(TAVRO_WORLD "/GameData", 1);
		TavroSceneManager::InitSingleton(&_scenes);
		_scenes.Init();
		auto proxy = std::make_shared<DungeonProxyLocal>();
		DungeonManager::Instance().SetProxy(proxy);
		DungeonManager::Instance().JoinAdventure("room", "C1", false);
	}
	~FightOnScreen() override
	{
		DungeonManager::Instance().SetProxy(nullptr);
		for(int i = 0; i < 30; ++i)
			Scene::Unload(i);
		Play(.5f);
	}

	void Play(float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0; --frames)
			GameLoop::Frame(1 / 30.f);
	}
	bool PlayUntil(const std::function<bool()> &holds, float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0 && !holds(); --frames)
			GameLoop::Frame(1 / 30.f);
		return holds();
	}
	bool PlayUntil(DungeonState state, float seconds)
	{
		return PlayUntil([=] { return View() && View()->PreviousDungeonState() == state; }, seconds);
	}
	static Ref<CombatViewManager> View() { return CombatSceneRoot::Instance ? CombatSceneRoot::Instance->CombatViewManager() : nullptr; }
	static CombatModelView &Models() { return *View()->CombatModelView; }

	void Picture(const std::string &name)
	{
		if(!Pictures)
			return;
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		GameLoop::Draw();
		painter.End();
		painter.Capture().Save(std::string(Pictures) + "/" + name + ".png");
	}

	static inline const char *Pictures = nullptr;
	TavroSceneManager _scenes;
};

TEST_F(FightOnScreen, AStageFromTheWayThereToTheWayOn)
{
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 10));
	Play(3);
	Picture("1-way");
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	Play(1);
	Picture("2-approach");
	for(int i = 3; i < 8; ++i) {
		Play(2.35f);
		Picture(std::to_string(i) + "-busy");
	}
	ASSERT_TRUE(PlayUntil(DungeonState::Win, 120));
	Play(.8f);
	Picture("8-win");
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 20));
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
