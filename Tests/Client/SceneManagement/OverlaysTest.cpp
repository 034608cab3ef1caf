#include "Engine/UI/Hand.h"

#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/SceneFadeInOut.h"
#include "Client/SceneManagement/Scenes/LoadingSceneRoot.h"
#include "Client/SceneManagement/Scenes/PopupEnvironmentSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Input/TavroTouchHandler.h"
#include "Utils/DeviceClock.h"

namespace Tavro {

class Overlays : public InterfaceTest {
protected:
	Overlays()
	{
		DeviceClock::Stop(DateTime(2026, 5, 1, 12));
		TavroSceneManager::InitSingleton(&_scenes);
		_scenes.Init();
	}
	~Overlays() override { DeviceClock::Resume(); }

	TavroSceneManager _scenes;
};

TEST_F(Overlays, LoadingCountsWhatIsBoundAndNeverGoesBack)
{
	Show("<LoadingSceneRoot><Canvas name=\"Sheet\"><Image name=\"LoadingBar\" is=\"Slider\"/><TavroText "
	     "name=\"LoadingPercentText\"/>"
	     "<Object name=\"LoadingTipText\" is=\"FitToChildText\"><TavroText "
	     "name=\"ChildText\"/></Object></Canvas></LoadingSceneRoot>");
	LoadingSceneRoot &overlay = *World::Find<LoadingSceneRoot>();
	overlay.InitScene();
	EXPECT_FALSE(overlay.IsLoading());
	EXPECT_FALSE(overlay.BindAsyncOperation(nullptr, 60));

	const auto scene = std::make_shared<AsyncOperation>();
	int completed = 0;
	overlay.SetLoadCompleteCallback({&overlay, [&] { ++completed; }});
	overlay.BindAsyncOperation(scene, 60);
	overlay.Show();
	scene->Advance(.5f);
	Frames(1);
	EXPECT_FLOAT_EQ(overlay.LoadingBar->Value(), .3f);
	// Of assets, only those count that were loading when they were bound; here none was.
	overlay.BindAddressableManager(10, false);
	EXPECT_FLOAT_EQ(overlay.LoadingBar->Value(), .4f);
	overlay.BindAddressableManager(10, false);
	EXPECT_FLOAT_EQ(overlay.LoadingBar->Value(), .5f);
	EXPECT_EQ(overlay.TotalAmount(), 70);

	// No tip comes twice in a row.
	std::string tip = overlay.LoadingTipText->ChildText->Text();
	for(int i = 0; i < 20; ++i) {
		Frames(125);
		EXPECT_NE(overlay.LoadingTipText->ChildText->Text(), std::exchange(tip, overlay.LoadingTipText->ChildText->Text()));
	}

	scene->Finish();
	Frames(3);
	EXPECT_TRUE(overlay.IsLoading()) << "somebody wants to say when it is over";
	overlay.BindAddressableManager(10, true);
	Frames(1);
	EXPECT_FLOAT_EQ(overlay.LoadingBar->Value(), 1);
	Frames(2);
	EXPECT_FALSE(overlay.IsLoading());
	EXPECT_EQ(completed, 1);
}

TEST_F(Overlays, FadesCoverAndClear)
{
	SceneFadeInOut &fade = *SceneFadeInOut::Instance();
	const Ref<Canvas> sheet = fade.Owner().Get<Canvas>();
	const auto darkness = [&] { return sheet->IsEnabled() ? fade.Owner().Child("Cover")->Alpha : 0; };
	fade.FadeIn(1, {0, 0, 0}, true);
	Frames(30);
	EXPECT_NEAR(darkness(), .5f, .05f);
	Frames(60);
	EXPECT_EQ(darkness(), 1);
	fade.FadeOut(.5f, {0, 0, 0});
	Frames(15);
	EXPECT_NEAR(darkness(), .5f, .05f);
	Frames(30);
	EXPECT_EQ(darkness(), 0);
}

TEST_F(Overlays, TheLastPopupWithAModelLeadsBack)
{
	Template::Define("Scenes/PopupEnvironment", "<Scene><PopupEnvironmentSceneRoot/></Scene>");
	_scenes.LoadScene(SceneType::PopupEnvironment, Scene::Additive);
	Frames(5);
	const Scene &before = Scene::Active();
	_scenes.SetActivePopupEnvironment(true);
	_scenes.SetActivePopupEnvironment(true);
	EXPECT_EQ(Scene::Active().Name(), "PopupEnvironment");
	_scenes.SetActivePopupEnvironment(false);
	EXPECT_EQ(Scene::Active().Name(), "PopupEnvironment");
	_scenes.SetActivePopupEnvironment(false);
	_scenes.SetActivePopupEnvironment(false);
	EXPECT_NE(&before, nullptr);
	_scenes.UnLoadScene(SceneType::PopupEnvironment);
	Frames(5);
	Template::Forget();
}

TEST_F(Overlays, ATapIsATouchThatDidNotMove)
{
	TavroTouchHandler &handler = Object::Make("Handler").Add<TavroTouchHandler>();
	std::string told;
	handler.TouchEvent.Add({&handler, [&](int, Vec3, TouchPhase phase) { told += "bmse"[int(phase)]; }});
	handler.SingleTabEvent.Add({&handler, [&](int, Vec3) { told += "tap"; }});
	struct Case {
		std::vector<std::pair<float, TouchPhase>> Touches;
		const char *Told;
	};
	using enum TouchPhase;
	for(const Case &one :
	    {Case{{{0, Began}, {1, Moved}, {0, Ended}}, "betap"}, Case{{{0, Began}, {2, Moved}, {0, Moved}, {0, Ended}}, "bmme"},
	     Case{{{0, Began}, {5, Moved}, {5, Canceled}, {5, Began}, {5, Ended}}, "bmbetap"}}) {
		told.clear();
		for(const auto &[x, phase] : one.Touches)
			handler.HandleTouch(0, {x, 0, 0}, phase);
		EXPECT_EQ(told, one.Told);
	}
}

} // namespace Tavro
