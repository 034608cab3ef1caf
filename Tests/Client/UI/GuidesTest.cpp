#include "Client/Game/PlayerTest.h"
#include "Engine/Animation/Animator.h"
#include "Engine/UI/Hand.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Guide/GuideViewPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/ShortCut/TavroShortCut.h"

namespace Tavro {

using namespace std::string_literals;
using Type = GuideEventType;

namespace {

class Lobby : public SceneRoot {
public:
	void Describe(Description &d) override;
	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Lobby; }
};
DESCRIBE(Lobby, SceneRoot)

} // namespace

/// A player in the lobby, and guides that a test writes for him.
class Guides : public PlayerTest {
protected:
	Guides()
	{
		Drawing::Get();
		Input::Drop();
		EventSystem::Drop();
		TavroSceneManager::InitSingleton(&_scenes);
		_scenes.CurrentSceneType = SceneType::Lobby;
		Object &scene = Object::Make("Scene");
		Object::Make("UIScene", &Object::Make("UI Root", &scene)).Add<Canvas>();
		UIManager::Instance()->RefreshSceneTree(scene.Add<Lobby>());
		GuideManager::Instance().Reset();
		GameDataManager::Instance().GameDataReady = true;
		SignIn();
	}
	~Guides() override { GuideManager::Instance().Reset(); }

	GameData::GuideInfoSpec &Guide(const std::string &key, const std::string &event, const std::string &condition = "[]")
	{
		auto &guide = Tables.Add<GameData::GuideInfoSpec>(key);
		guide.SetSceneType("Scene_Lobby");
		guide.SetEvent(event);
		guide.SetCondition(condition);
		return guide;
	}
	/// A command of the guide that was written last: "2 ShowMessage LeftTop smith".
	GameData::GuideStepInfoSpec &Step(const std::string &guide, int number, int step, const std::string &command,
	                                  const std::string &param0 = "", const std::string &param2 = "")
	{
		auto &record = Tables.Add<GameData::GuideStepInfoSpec>(guide + "." + std::to_string(number));
		record.SetGuideUid(UidOf(guide));
		record.SetStep(uint32_t(step));
		record.SetCommand("GuideCommand_" + command);
		record.SetParam0(param0);
		record.SetParam2(param2);
		return record;
	}
	static GuideManager &Manager() { return GuideManager::Instance(); }
	static GuideViewPopup &View() { return *Manager().ActiveGuideViewPopup(); }
	bool Is(const std::string &guide) { return Manager().IsCurrentGuide(UidOf(guide)); }
	/// How often the server was told that a guide is done.
	size_t Saves() const { return size_t(std::ranges::count(Asked, "/character/savetutorialprocess")); }
	static bool IsShown(const Ref<GuideMessageView> &view) { return !view->IsHidden(); }

	TavroSceneManager _scenes;
};

TEST_F(Guides, TheFirstThatFitsIsPlayed)
{
	Guide("other.scene", R"(["Click","mail"])").SetSceneType("Scene_Adventure");
	Guide("too.early", R"(["Click","mail"])", R"([["CharacterLevel","99"]])");
	// What makes no sense keeps nobody away.
	Guide("first", R"([["uiopen","Nothing"],["click","mail"]])", R"([["CharacterLevel","ten"],["GuideNotDone","second"]])");
	Guide("second", R"(["GuideFinished","first"])").SetIsRepeat(true);
	Guide("late", R"(["Click","mail"])");
	Guide("empty", R"(["Click","empty"])");
	Guide("broken", "[[");
	Guide("strange", R"(["EnterExploration"])");
	for(const char *guide : {"other.scene", "too.early", "first", "second", "late"})
		Step(guide, 1, 1, "ShowMessage", "LeftTop");

	EXPECT_FALSE(Manager().DispatchGuideEvent(Type::Click, {"Mail"}));
	EXPECT_FALSE(Manager().DispatchGuideEvent(Type::UiOpen, {"Nothing", "else"}));
	EXPECT_TRUE(Manager().DispatchGuideEvent(Type::Click, {"mail"}));
	EXPECT_TRUE(Is("first"));
	EXPECT_TRUE(IsShown(View().LeftMessage) && !IsShown(View().RightMessage));
	EXPECT_FALSE(Manager().DispatchGuideEvent(Type::Click, {"mail"})) << "while one is played, nothing else begins";

	// The next one follows in the same view, and can come again.
	const GuideViewPopup *view = &View();
	View().OnClickMessage();
	Run();
	EXPECT_TRUE(Is("second"));
	EXPECT_EQ(&View(), view);
	EXPECT_EQ(Saves(), 1u);
	View().OnClickMessage();
	EXPECT_FALSE(Manager().IsPlayingGuide());
	EXPECT_FALSE(Manager().ActiveGuideViewPopup());
	EXPECT_TRUE(Manager().DispatchGuideEvent(Type::GuideFinished, {std::to_string(UidOf("first"))}));
	Manager().FinishChapter();
	EXPECT_TRUE(Manager().DispatchGuideEvent(Type::Click, {"mail"}));
	EXPECT_TRUE(Is("late"));
	Manager().FinishChapter();
	EXPECT_FALSE(Manager().DispatchGuideEvent(Type::Click, {"mail"}));

	EXPECT_TRUE(Manager().DispatchGuideEvent(Type::Click, {"empty"})) << "it began, but there is nothing to play";
	EXPECT_FALSE(Manager().IsPlayingGuide());
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Guides, SomeAreRewarded)
{
	Guide("gift", R"(["Click","gift"])").SetRewardUid(UidOf("reward"));
	Step("gift", 1, 1, "ShowMessage", "Left");
	Manager().DispatchGuideEvent(Type::Click, {"gift"});
	Envelope.AddResponses()->MutableCharacterSaveTutorialProcess()->MutableResourceChange()->MutableGold()->SetDelta(100);
	View().OnClickMessage();
	Run();
	EXPECT_TRUE(World::Find<ItemAcquirementPopup>());
}

TEST_F(Guides, EveryCommandRunsOnce)
{
	Guide("guide", R"(["Click","go"])");
	Step("guide", 1, 1, "ShowMessage", "Right");
	Step("guide", 2, 1, "nextstep");
	// These belong to a step that is over.
	Step("guide", 3, 1, "ShowTouchIndicator");
	Step("guide", 5, 2, "HideMessage").SetIsComplete(true);
	Step("guide", 6, 2, "Nonsense");
	Step("guide", 7, 2, "SetWorldScrollIndex", "2.5");
	Step("guide", 15, 2, "NextStep", "2");
	Step("guide", 16, 3, "ShowMessage", "Left");
	Manager().DispatchGuideEvent(Type::Click, {"go"});
	EXPECT_FALSE(IsShown(View().LeftMessage) || IsShown(View().RightMessage) || View().TouchIndicatorSection->IsActive());
	Run();
	EXPECT_EQ(Saves(), 1u) << "whoever has come this far is through";
	World::Run(1.5f);
	EXPECT_FALSE(IsShown(View().LeftMessage));
	World::Run(.7f);
	EXPECT_TRUE(IsShown(View().LeftMessage));

	// Forgotten by the client and told by the server.
	Manager().Reset();
	Receive([](Protocol::Response &answer) {
		auto &process = *answer.MutableCharacterSetTutorialProcess()->AddTutorialProcesses();
		process.SetUid(UidOf("guide"));
		process.SetDone(true);
	});
	EXPECT_FALSE(Manager().DispatchGuideEvent(Type::Click, {"go"}));
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Guides, DataMayNameAnyOperationButNotTheOneThatRunsIt)
{
	Guide("guide", R"(["Click","go"])");
	// The same operation in the next step is no recursion.
	Step("guide", 1, 1, "UseShortcut", "nobody", "NextStep");
	Step("guide", 2, 2, "UseShortcut", "nobody", "NextStep");
	Step("guide", 3, 3, "ShowMessage", "Left", "OnClickMessage");
	Step("guide", 4, 3, "HighlightShortCut", "nobody", "OnClickHighlightSection");
	Step("guide", 5, 4, "ShowMessage", "Right", "ExecuteHideMessage");
	Manager().DispatchGuideEvent(Type::Click, {"go"});
	View().OnClickMessage();
	View().OnClickHighlightSection();
	EXPECT_TRUE(IsShown(View().LeftMessage));
	View().NextStep();
	EXPECT_TRUE(IsShown(View().RightMessage));
	View().OnClickMessage();
	EXPECT_FALSE(IsShown(View().RightMessage));
}

TEST_F(Guides, EveryLineOfAStoryIsSeen)
{
	Guide("story", R"(["Click","go"])");
	Step("story", 1, 1, "ShowStory", "left");
	Step("story", 2, 2, "ShowStory", "right");
	Step("story", 3, 3, "ShowStory", "left");
	Step("story", 4, 4, "HideStory");
	Step("story", 5, 5, "ShowStory", "left");
	Step("story", 6, 6, "HideStory");
	Step("story", 7, 6, "ShowStory", "left");
	Step("story", 8, 7, "HideStory");
	Manager().DispatchGuideEvent(Type::Click, {"go"});
	for(const char *state : {"Left", "Right", "Left", "Close", "Left", "Left"}) {
		World::Run(.6f);
		EXPECT_EQ(View().StoryView->StoryAnimator->State(), state) << Manager().CurrentChapterInfo();
		if(state == std::string_view("Right")) {
			// A boss's entrance switches the guide off for a while.
			View().Owner().SetActive(false);
			View().Owner().SetActive(true);
			EXPECT_EQ(View().StoryView->StoryAnimator->State(), state);
		}
		View().NextStep();
	}
}

TEST_F(Guides, TheyClosePopups)
{
	Guide("tidy", R"(["Click","go"])");
	Step("tidy", 1, 1, "CloseModalPopup", "ItemAcquirementPopup");
	Step("tidy", 2, 2, "CloseAllOpenedPopups");
	UIManager &screens = *UIManager::Instance();
	screens.OpenPopup<ItemAcquirementPopup>();
	Manager().DispatchGuideEvent(Type::Click, {"go"});
	World::Run(1);
	EXPECT_EQ(screens.ModalCount(), 0);
	screens.OpenPopup<ItemAcquirementPopup>();
	View().NextStep();
	World::Run(1);
	EXPECT_EQ(screens.ModalCount(), 0);
}

TEST_F(Guides, NobodyIsHeld)
{
	const auto begin = [this](const std::string &key) {
		// The data is read anew.
		Manager().Reset();
		Manager().DispatchGuideEvent(Type::Click, {key});
		World::Run(.3f);
		return Is(key);
	};
	// What is to be touched is not there: the message does.
	Guide("gone", R"(["Click","gone"])");
	Step("gone", 1, 1, "ShowMessage", "Right");
	Step("gone", 2, 1, "HighlightShortCut", "nobody", "NextStep");
	Guide("next.without.steps", R"(["GuideFinished","gone"])");
	ASSERT_TRUE(begin("gone"));
	View().OnClickMessage();
	EXPECT_FALSE(Manager().IsPlayingGuide() || Manager().ActiveGuideViewPopup());

	// A touch that can do nothing; a command that fails. After a while there is a way out.
	Guide("mute", R"(["Click","mute"])");
	Step("mute", 1, 1, "EnterTutorialDungeon", "tutorial");
	Step("mute", 2, 1, "ShowMessage", "Right", "Destroy");
	Step("mute", 3, 1, "LoadAssistanceUi", "../Popup/MessagePopup");
	ASSERT_TRUE(begin("mute"));
	EXPECT_TRUE(IsShown(View().RightMessage));
	View().OnClickMessage();
	EXPECT_FALSE(View().SkipButton->Owner().IsActive());
	World::Run(10);
	EXPECT_TRUE(View().SkipButton->Owner().IsActive());
	View().OnClickSkipButton();
	EXPECT_FALSE(Manager().IsPlayingGuide());
	DungeonManager::Instance().SetMode(DungeonType::None);

	// Its scene is left: it waits there. When the view has gone with the scene, it can begin anew.
	Guide("left", R"(["Click","left"])");
	Step("left", 1, 1, "ShowMessage", "Right");
	Step("left", 2, 2, "ShowMessage", "Left");
	ASSERT_TRUE(begin("left"));
	_scenes.CurrentSceneType = SceneType::World;
	View().OnClickMessage();
	EXPECT_FALSE(IsShown(View().LeftMessage));
	_scenes.CurrentSceneType = SceneType::Lobby;
	World::Run(.1f);
	EXPECT_TRUE(IsShown(View().LeftMessage));
	View().Owner().DestroyNow();
	Manager().DispatchGuideEvent(Type::SceneChange, {"Lobby"});
	EXPECT_FALSE(Manager().IsPlayingGuide());
	EXPECT_TRUE(Manager().DispatchGuideEvent(Type::Click, {"left"}));
}

TEST_F(Guides, OnlyWhatIsPointedAtCanBeTouched)
{
	Guide("point", R"(["Click","point"])");
	Step("point", 1, 1, "ShowMessage", "Right");
	Step("point", 2, 1, "HighlightShortCut", "shop", "NextStep").SetParam3("FingerDown");
	Step("point", 3, 2, "HighlightOff");
	Step("point", 4, 2, "UseShortcut", "shop");
	Step("point", 5, 2, "NextStep", ".5");
	int opened = 0;
	Template::Define(
	    "Test/Shop",
	    R"xml(<TavroButton is="TavroShortCut" shortcutTag="shop" highlightWidthScale="2" at="center" width="200" height="80"/>)xml");
	Ref<Object> shop = Template::Make("Test/Shop", UIManager::Instance()->CurrentUiRootInfo()->UiSceneRoot.Get());
	shop->Get<TavroButton>()->Click.Add({shop.Get(), [&] { ++opened; }});
	GameLoop::Frame(1 / 60.f);
	Manager().DispatchGuideEvent(Type::Click, {"point"});
	for(int i = 0; i < 20; ++i)
		GameLoop::Frame(1 / 60.f);
	const GuideHighlightSection &section = *View().HighlightSection;
	const Rect hole = section.HighlightSectionTrans->ScreenArea(), target = shop->ScreenArea();
	EXPECT_NEAR(hole.Center().x, target.Center().x, 1);
	EXPECT_NEAR(hole.Center().y, target.Center().y, 1);
	EXPECT_NEAR(hole.w, 440, 1);
	EXPECT_NEAR(hole.h, 100, 1);
	EXPECT_TRUE(section.FingerTrans->IsActive());
	View().OnClickMessage();
	EXPECT_TRUE(section.IsOnTarget()) << "the message waits for the other touch";

	EventSystem::Get();
	View().OnClickHighlightSection();
	EXPECT_FALSE(section.IsOnTarget());
	World::Run(.4f);
	EXPECT_EQ(opened, 1);
	World::Run(.3f);
	EXPECT_FALSE(Manager().IsPlayingGuide());
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
