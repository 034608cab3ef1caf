#include "Engine/UI/Hand.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/TavroRoot.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"

#include <messages.h>

namespace Tavro {

namespace {

std::string told;

/// Writes down what it hears.
template <class Base, SceneType Type> class TellingRoot : public Base {
public:
	Tavro::SceneType SceneType() const override { return Type; }
	void InitScene() override
	{
		Tell("init");
		Base::InitScene();
	}
	void EnterScene() override
	{
		Tell("enter");
		Base::EnterScene();
	}
	void ExitScene() override
	{
		Tell("exit");
		Base::ExitScene();
	}

private:
	void Tell(const char *what) { told += NamesOf<Tavro::SceneType>().NameOf(int(Type)) + " " + what + ", "; }
};

class TestLogin : public TellingRoot<PrimarySceneRoot, SceneType::Login> {
public:
	void Describe(Description &d) override;
};
class TestCombat : public TellingRoot<PrimarySceneRoot, SceneType::Combat> {
public:
	void Describe(Description &d) override;
};
class TestLobby : public TellingRoot<AdditiveSceneRoot, SceneType::Lobby> {
public:
	void Describe(Description &d) override;
};
class TestWorldMap : public TellingRoot<AdditiveSceneRoot, SceneType::World> {
public:
	void Describe(Description &d) override;
};
class TestLoading : public TellingRoot<AssistanceSceneRoot, SceneType::Loading>, public IAsyncOperationProgressViewer {
public:
	void Describe(Description &d) override;
	bool DontDestroyOnLoad() const override { return true; }
	void InitScene() override { TavroSceneManager::Instance().SetAsyncOperationProgressViewer(*this); }

	bool BindAsyncOperation(std::shared_ptr<AsyncOperation>, float amount) override
	{
		told += "bar " + std::to_string(int(amount)) + ", ";
		return true;
	}
	void BindAddressableManager(float, bool) override {}
	void Show() override {}
	void Hide() override {}
	bool IsLoading() const override { return false; }
	void SetLoadCompleteCallback(TavroType::FunctionNoParam) override {}
	void OverrideMessage(const std::string &) override {}
};
DESCRIBE(TestLogin, SceneRoot)
DESCRIBE(TestCombat, SceneRoot)
DESCRIBE(TestLobby, SceneRoot)
DESCRIBE(TestWorldMap, SceneRoot)
DESCRIBE(TestLoading, SceneRoot)

Routine CountFrames(int *frames)
{
	for(;; co_await NextFrame())
		++*frames;
}

} // namespace

class SceneFlow : public InterfaceTest {
protected:
	SceneFlow()
	{
		Drawing::Get();
		TavroSceneManager::InitSingleton(&_scenes);
		_scenes.Init();
		for(const auto &[file, root] : {std::pair("Login", "TestLogin"),
		                                {"Combat", "TestCombat"},
		                                {"Lobby", "TestLobby"},
		                                {"World", "TestWorldMap"},
		                                {"Loading", "TestLoading"}})
			Template::Define("Scenes/" + std::string(file), "<Scene><" + std::string(root) + "/></Scene>");
		// Nobody fights here.
		DungeonManager::Instance().DisableAutoReconnect = true;
		told.clear();
	}
	~SceneFlow() override
	{
		DungeonManager::Instance().DisableAutoReconnect = false;
		Template::Forget();
		UnloadScenes();
	}

	/// What the roots hear when this scene is asked for.
	std::string Load(SceneType type, Scene::LoadMode mode, bool showProgress = false)
	{
		told.clear();
		_scenes.LoadScene(type, mode, showProgress);
		_scenes.LoadScene(type, mode, showProgress);
		Frames(5);
		return told;
	}

	TavroSceneManager _scenes;
};

TEST_F(SceneFlow, LobbyScenesLieOverTheFightAndAreEnteredAgain)
{
	EXPECT_EQ(Load(SceneType::Login, Scene::Single), "Login init, Login enter, ");
	EXPECT_TRUE(TavroRoot::IsLoaded());
	EXPECT_EQ(Load(SceneType::Loading, Scene::Additive), "");
	EXPECT_EQ(_scenes.CurrentSceneType, SceneType::Login);

	std::string arrivals;
	_scenes.OnCurrentSceneTypeUpdate.Add({&_scenes, [&](SceneType type) { arrivals += std::to_string(int(type)) + " "; }});
	EXPECT_EQ(Load(SceneType::Combat, Scene::Single, true), "bar 60, Combat init, Combat enter, ");
	EXPECT_FALSE(World::Find<TestLogin>(true));
	EXPECT_TRUE(World::Find<TestLoading>());

	EXPECT_EQ(Load(SceneType::Lobby, Scene::Additive, true), "bar 20, Lobby init, Lobby enter, Combat exit, ");
	EXPECT_EQ(Load(SceneType::World, Scene::Additive), "World init, World enter, Lobby exit, Combat exit, ");
	const char *back = "Lobby enter, World exit, Combat exit, ";
	EXPECT_EQ(Load(SceneType::Lobby, Scene::Additive), std::string(back) + back);
	EXPECT_EQ(_scenes.GetCurrentSceneRoot(), Ref<SceneRoot>(World::Find<TestLobby>()));
	EXPECT_TRUE(UIManager::Instance()->CurrentUiRootInfo()->UiRoot->IsActive());

	// The fight went on below, unless somebody wants another one.
	EXPECT_EQ(Load(SceneType::Combat, Scene::Single).substr(0, 38), "Lobby exit, World exit, Combat enter, ");
	_scenes.ResetPrimarySceneRoot();
	EXPECT_EQ(Load(SceneType::Combat, Scene::Single), "Combat init, Combat enter, ");
	EXPECT_FALSE(World::Find<TestLobby>(true));
	EXPECT_EQ(Load(SceneType::Lobby, Scene::Additive), "Lobby init, Lobby enter, Combat exit, ");
	EXPECT_EQ(arrivals, "200 100 102 100 100 200 200 200 100 ");
	EXPECT_EQ(Failures(), 0);
}

TEST_F(SceneFlow, ARestartDropsWhatIsLoadingUnlessItIsAskedForAgain)
{
	_scenes.LoadScene(SceneType::Login, Scene::Single);
	_scenes.LoadScene(SceneType::Lobby, Scene::Additive);
	_scenes.DestroySceneRootForce(SceneType::Gnb);
	EXPECT_EQ(Load(SceneType::Login, Scene::Single), "Login init, Login enter, ");
	Frames(10);
	EXPECT_TRUE(World::Find<TestLogin>());
	EXPECT_FALSE(World::Find<TestLobby>(true));
}

TEST_F(SceneFlow, ARestartEndsTheRoutinesOfTheScenesThatItLeaves)
{
	Load(SceneType::Combat, Scene::Single);
	int steps = 0;
	World::Find<TestCombat>()->StartRoutine(CountFrames(&steps));
	SettingManager::RestartGame();
	Frames(1);
	EXPECT_TRUE(World::Find<TestCombat>()) << "it stays a little";
	EXPECT_EQ(steps, 1);
}

TEST_F(SceneFlow, ScenesHaveTheirNumbers)
{
	for(int i = 0; i < 22; ++i)
		EXPECT_EQ(_scenes.GetSceneBuildIndex(_scenes.GetSceneType(i)), i);
	EXPECT_EQ(_scenes.GetSceneType(5), SceneType::Combat);
	EXPECT_EQ(_scenes.GetSceneType(22), SceneType::None);
	EXPECT_EQ(_scenes.GetSceneBuildIndex(SceneType::CombatBgCanyon), -1);
	EXPECT_EQ(_scenes.GetBgSceneType(GameData::Area_RiftPlain), SceneType::CombatBgRiftPlain);
	EXPECT_EQ(_scenes.GetBgSceneType(GameData::Area_Arena), SceneType::CombatBgPlain);
	EXPECT_EQ(_scenes.GetSceneKey(SceneType::Lobby), "Scene.Lobby");
	// What stays when scenes go is no scene.
	EXPECT_FALSE(_scenes.GetSceneRoot(SceneType::Title));
}

} // namespace Tavro
