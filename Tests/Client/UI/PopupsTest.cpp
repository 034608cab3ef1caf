#include "Client/UI/Popup/PopupEvent.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Rewards/RewardVfxPopup.h"
#include "Client/UI/Tooltip/TooltipSmall.h"
#include "Engine/Rendering/Picture.h"
#include "Engine/UI/Hand.h"
#include "Engine/UI/Interface.h"

#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Input/HandleBackKey.h"
#include "Client/UI/Popup/FadeoutNotification.h"
#include "Client/UI/Popup/HelpMessagePopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/StaticLang.h"

namespace Tavro {

namespace {

/// What happens, in order.
std::string told;

class SmallPopup : public TavroPopup, public IPopupEvent {
public:
	void Describe(Description &d) override;
	void OnLetter(std::string letter) { told += letter; }
	void OnPopupEvent(const PopupEventData &event) override { told += std::any_cast<char>(event.Param); }
	void Close() override
	{
		told += "c";
		TavroPopup::Close();
	}
};
DESCRIBE(SmallPopup, TavroPopup, OnLetter)

class OtherPopup : public SmallPopup {
public:
	void Describe(Description &d) override;
};
DESCRIBE(OtherPopup, SmallPopup)

class WidePopup : public SmallPopup {
public:
	void Describe(Description &d) override;
};
DESCRIBE(WidePopup, SmallPopup)

class TestSceneRoot : public SceneRoot {
public:
	void Describe(Description &d) override;
	Tavro::SceneType SceneType() const override { return Is; }

	Tavro::SceneType Is = Tavro::SceneType::Lobby;
};
DESCRIBE(TestSceneRoot, SceneRoot, Is)

} // namespace

class Popups : public InterfaceTest {
protected:
	Popups()
	{
		told.clear();
		// Templates name its colours.
		Drawing::Get();
		TavroSceneManager::InitSingleton(&_scenes);
		Template::Define(
		    "UI/Popup/SmallPopup",
		    R"xml(<Image is="ModalPopup SmallPopup"><Image name="CloseButton" is="TavroButton" at="top" width="100" height="100"/></Image>)xml");
		Template::Define("UI/Popup/OtherPopup", R"xml(<Image is="ModalPopup OtherPopup"/>)xml");
		Template::Define("UI/Popup/WidePopup", R"xml(<Image is="ModalPopup WidePopup" fullCover="true"/>)xml");
		Enter(SceneType::Lobby);
	}

	/// A scene with a screen of its own.
	TestSceneRoot &Enter(SceneType type)
	{
		Object &object = Object::Make("Scene");
		Object::Make("UIScene", &Object::Make("UI Root", &object)).Add<Canvas>();
		TestSceneRoot &root = object.Add<TestSceneRoot>();
		root.Is = _scenes.CurrentSceneType = type;
		Ui().RefreshSceneTree(root);
		return root;
	}
	static UIManager &Ui() { return *UIManager::Instance(); }
	template <class T> Ref<T> Open(UILayer layer = UILayer::ModalLayer)
	{
		Ref<T> popup = Ui().OpenPopup<T>(layer);
		World::Run(.3f);
		return popup;
	}
	static bool IsActive(const Component &component) { return component.Owner().IsActive(); }
	static bool IsScreenActive() { return Ui().CurrentUiRootInfo()->UiSceneRoot->IsActive(); }

	TavroSceneManager _scenes;
};

TEST_F(Popups, OneThatCoversTheScreenHidesTheOthersUntilItGoes)
{
	Ref<SmallPopup> small = Open<SmallPopup>();
	Ref<OtherPopup> other = Open<OtherPopup>();
	EXPECT_TRUE(IsScreenActive());
	Ref<WidePopup> first = Open<WidePopup>(), second = Open<WidePopup>();
	EXPECT_FALSE(IsActive(*small) || IsActive(*other) || IsActive(*first) || IsScreenActive());
	EXPECT_TRUE(Ui().FullCover());
	EXPECT_EQ(Ui().ModalCount(), 4);

	second->Close();
	World::Run(.3f);
	EXPECT_TRUE(IsActive(*first) && first->Modal()->Top());
	EXPECT_FALSE(IsActive(*small) || IsScreenActive());
	first->Close();
	World::Run(.3f);
	EXPECT_TRUE(IsActive(*small) && IsActive(*other) && IsScreenActive());
	EXPECT_TRUE(other->Modal()->Top());

	// Asked for again it comes to the top, also from below one that covers it.
	Open<WidePopup>();
	EXPECT_EQ(Ui().OpenPopup<SmallPopup>(UILayer::ModalLayer, SceneType::None, true), small);
	EXPECT_TRUE(IsActive(*small));
	EXPECT_EQ(Ui().ModalStack()->back(), small->Modal());
	EXPECT_EQ(Ui().ModalCount(), 3);
	// One that is closing would take along what it is filled with.
	small->Close();
	EXPECT_NE(Ui().OpenPopup<SmallPopup>(UILayer::ModalLayer, SceneType::None, true), small);
}

TEST_F(Popups, ClosingTellsEverybodyOnceAndInOrder)
{
	GuideManager::Instance().OnGuideEvent.Clear();
	GuideManager::Instance().OnGuideEvent.Add([](GuideEventType type, const std::vector<std::string> &arguments) {
		told += (type == GuideEventType::UiOpen ? "+" : type == GuideEventType::UiClose ? "-" : "?") + arguments[0] + " ";
	});
	Ref<SmallPopup> popup = Open<SmallPopup>();
	popup->Modal()->OnClosed.Add([](ModalPopup &) { told += " closed"; });
	// The popup is gone by then, and what it does still counts.
	popup->SetCloseCallback(
	    {Keep(popup.Get()), [=, kept = popup.Get()] { told += popup ? " early" : " after " + kept->Owner().Name; }});
	popup->CloseAfter(3);
	popup->CloseAfter(.5f);
	World::Run(.4f);
	EXPECT_TRUE(popup);
	World::Run(.15f);
	popup->Close();
	World::Run(1);
	EXPECT_EQ(told, "+SmallPopup c-SmallPopup c-SmallPopup  closed after SmallPopup");
	GuideManager::Instance().OnGuideEvent.Clear();
	EXPECT_EQ(Ui().ModalCount(), 0);
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Popups, OneCanComeAndGoWithItsOwnClips)
{
	AnimationFiles::Define("Popups", R"xml(<Animations>
		<Clip name="popup.show"> <Fade keys="0 0, .5 1"/> <Call at=".5" do="ShowFinished"/> </Clip>
		<Clip name="popup.hide"> <Fade keys="0 1, .6 0"/> </Clip>
		<Animator name="slow" bools="hide" triggers="show"> <State name="show" clip="popup.show"/> <State name="hide" clip="popup.hide" when="hide"/> </Animator>
		<Animator name="stuck" bools="hide" triggers="show"> <State name="show" clip="popup.show"/> </Animator>
	</Animations>)xml");
	for(const auto &[graph, seconds] : {std::pair("slow", .7f), {"stuck", 2.1f}}) {
		Template::Define("UI/Popup/OtherPopup",
		                 "<Image is=\"ModalPopup OtherPopup Animator\" graph=\"" + std::string(graph) + "\"/>");
		Ref<OtherPopup> popup = Open<OtherPopup>();
		EXPECT_FALSE(popup->Modal()->Top());
		World::Run(.3f);
		EXPECT_TRUE(popup->Modal()->Top());
		popup->Close();
		World::Run(seconds - .2f);
		EXPECT_TRUE(popup) << graph;
		World::Run(.2f);
		EXPECT_FALSE(popup) << graph;
	}
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Popups, NothingIsAnsweredTwice)
{
	int yes = 0, no = 0;
	Template::Define("Test/Below", R"xml(<Image is="SmallPopup TavroButton" click="OnLetter(b)"/>)xml");
	Template::Make("Test/Below", Ui().CurrentUiRootInfo()->UiSceneRoot.Get());
	Mortal *owner = &Ui();
	auto count = [&](MessagePopupResult result) { ++(result == MessagePopupResult::Yes ? yes : no); };
	Ui().ShowMessageBox("Buy", "For 100 gems?", {owner, count});
	Frames(15);
	const Vec2 at = Middle("BtnDualYes");
	// A tap counts once the player has seen what it presses: neither too early in the box, nor in the screen that it leaves.
	struct {
		int frames, yes;
		const char *below;
	} taps[] = {{0, 0, ""}, {30, 1, ""}, {0, 1, ""}, {8, 1, ""}, {20, 1, "b"}};
	for(const auto &[frames, expected, below] : taps) {
		Frames(frames);
		Press(at);
		Release(at);
		EXPECT_EQ(yes, expected);
		EXPECT_EQ(told, below);
	}

	// A box that must be answered has no cross, and takes no back key; another one goes without an answer.
	Ref<MessagePopup> forced = Ui().ShowMessageBox("Server", "Again?", {owner, count}, true);
	Frames(30);
	forced->OnClose();
	Strike(SDLK_ESCAPE);
	Frames(30);
	ASSERT_TRUE(forced);
	EXPECT_FALSE(Named("BtnClose")->IsActive());
	Ref<MessagePopup> free = Ui().ShowMessageBox("", "Again?", {owner, count});
	Frames(30);
	Strike(SDLK_ESCAPE);
	Frames(30);
	EXPECT_FALSE(free);
	EXPECT_EQ(no, 0);
	forced->OnNo();
	World::Run(.5f);
	EXPECT_EQ(no, 1);
	EXPECT_FALSE(forced);
}

TEST_F(Popups, QuestionsFitInEveryLanguage)
{
	TextDataManager &texts = TextDataManager::Instance();
	for(std::string_view language : Languages) {
		texts.InitLanguageCode(language);
		Drawing::Get().Letters.SetLanguage(std::string(language));
		for(const StaticLang &text : StaticLangList) {
			const std::string message = texts.GetStaticText(Key(text.UidString));
			Ui().ShowMessagePopup(texts.GetStaticText("lang.common.info.name"), message, message);
			Frames(1);
			for(const Ref<Label> &label : World::FindAll<Label>())
				EXPECT_TRUE(label->IsWhole()) << language << ": " << label->Text();
			const Rect box = Named("BtnDualYes")->Parent()->Parent()->Parent()->ScreenArea();
			EXPECT_TRUE(box.y > 0 && box.Top() < Layout::Screen.h) << language << ": " << message;
			Ui().CloseAllModalPopups();
		}
	}
	texts.InitLanguageCode("en");
	Drawing::Get().Letters.SetLanguage("en");
}

TEST_F(Popups, TheBackKeyFindsWhatToClose)
{
	UIManager::ShowExitView = [] { told += "exit"; };
	auto press = [this] {
		told.clear();
		Strike(SDLK_ESCAPE);
		Frames(20);
		return told;
	};
	EXPECT_EQ(press(), "exit");

	Show(
	    R"xml(<Object is="SmallPopup"><Object name="Back" is="TavroButton HandleBackKey" click="OnLetter(b)"/><Object name="Newer" is="TavroButton HandleBackKey" click="OnLetter(n)"/></Object>)xml");
	EXPECT_EQ(press(), "n");
	Named("Newer")->SetActive(false);
	EXPECT_EQ(press(), "b");

	// A question hides what lies behind it, and a message stays until it can have been read.
	Ref<MessagePopup> box = Ui().ShowMessageBox("Server", "Again?", {}, true);
	EXPECT_EQ(press(), "exit");
	box->OnNo();
	World::Run(.3f);
	Ui().ShowDialogPopup("", "Bought");
	box = World::Find<MessagePopup>();
	EXPECT_EQ(press(), "");
	EXPECT_TRUE(box);
	World::Run(.3f);
	press();
	EXPECT_FALSE(box);

	Ref<SmallPopup> small = Open<SmallPopup>();
	Ref<OtherPopup> stays = Open<OtherPopup>();
	stays->SetUseHandleClose(false);
	EXPECT_EQ(press(), "");
	EXPECT_TRUE(stays && small);
	// The help has a back-key button of its own, for those who can have seen it.
	Ui().ShowHelpPopup("Help", "Text");
	EXPECT_EQ(press(), "");
	EXPECT_TRUE(World::Find<HelpMessagePopup>());
	World::Run(.3f);
	EXPECT_EQ(press(), "");
	EXPECT_FALSE(World::Find<HelpMessagePopup>());
	// What is no question on the top layer leaves the key to the buttons.
	Ref<SmallPopup> top = Open<SmallPopup>(UILayer::TopModalLayer);
	World::Run(.3f);
	EXPECT_EQ(press(), "b");
	const Ref<HelpMessagePopup> below = Ui().OpenPopup<HelpMessagePopup>();
	press();
	EXPECT_TRUE(below);
	World::Run(.3f);
	press();
	EXPECT_FALSE(below);
	top->Modal()->HideFinished();
	stays->Modal()->HideFinished();
	// The sparks of a reward do not stand in its way.
	Ui().OpenPopup<RewardVfxPopup>(UILayer::TopModalLayer);
	press();
	EXPECT_FALSE(small);
	// Nobody can have seen it yet.
	small = Ui().OpenPopup<SmallPopup>();
	press();
	EXPECT_TRUE(small);
	Frames(10);
	press();
	EXPECT_FALSE(small);

	Ui().OpenPopup<MessagePopup>()->InvalidateSingle("", "", "Wait", {}, true);
	EXPECT_EQ(press(), "exit");
	UIManager::ShowExitView = {};
}

TEST_F(Popups, AScreenThatIsLeftKeepsItsPopups)
{
	Ref<WidePopup> lobby = Open<WidePopup>();
	Ref<SceneRoot> root = _scenes.CurrentSceneType == SceneType::Lobby ? World::Find<SceneRoot>() : nullptr;
	// It is on its way out when the scene changes.
	lobby->Close();
	Enter(SceneType::World);
	EXPECT_FALSE(root->Owner().Child("UI Root")->IsActive());
	Ref<SmallPopup> small = Open<SmallPopup>();
	World::Run(.5f);
	EXPECT_FALSE(lobby);
	EXPECT_EQ(Ui().ModalCount(), 1);

	_scenes.CurrentSceneType = SceneType::Lobby;
	Ui().RefreshSceneTree(root);
	EXPECT_TRUE(IsScreenActive());
	EXPECT_EQ(Ui().ModalCount(), 0);
	EXPECT_FALSE(IsActive(*small));

	Ui().EnableRootCanvasLowerThan(false, UILayer::TopModalLayer);
	EXPECT_FALSE(IsScreenActive() || Ui().GetRootCanvas(UILayer::ModalLayer)->IsActive());
	EXPECT_TRUE(Ui().GetRootCanvas(UILayer::TopModalLayer)->IsActive());
}

TEST_F(Popups, ToastsComeAndGo)
{
	Ref<ToastPopup> first = Ui().ShowToastPopup("one"), stays = Ui().ShowStayingToastPopup("two", 3);
	Ref<ToastPopup> second = Ui().ShowToastPopup("three", 1);
	EXPECT_FALSE(first);
	World::Run(1.1f);
	EXPECT_FALSE(second);
	EXPECT_TRUE(stays);
	World::Run(2);
	EXPECT_FALSE(stays);

	// Each kind replaces its own, and a reward toast that ends leaves the plain one replaceable.
	first = Ui().ShowPartyToastPopup("one");
	Ui().ShowPartyToastPopup("two", 5);
	EXPECT_FALSE(first);
	first = Ui().ShowToastPopup("one", 5);
	Ui().ShowToastPopup(3u, 1);
	Ui().ShowToastPopup(4u, 1);
	EXPECT_EQ(World::FindAll<RewardToastPopup>().size(), 1u);
	World::Run(1.1f);
	EXPECT_FALSE(World::Find<RewardToastPopup>());
	Ui().ShowToastPopup("two");
	EXPECT_FALSE(first);

	for(int i = 0; i < 3; ++i)
		Ui().ShowRibbonToastPopup("done", RibbonToastPopupType::Mission, 10);
	auto ribbons = [] { return World::FindAll<RibbonToastPopup>().size(); };
	EXPECT_EQ(ribbons(), 1u);
	World::Run(1.1f);
	EXPECT_EQ(ribbons(), 2u);
	World::Run(1);
	EXPECT_EQ(ribbons(), 3u);

	for(const char *notice : {"a", "b", "c"})
		FadeoutNotification::Show(notice, FadeoutNotification::TimeType::Short);
	auto lines = [] { return World::Find<FadeoutNotification>()->Owner().AllBelow<TavroText>().size(); };
	EXPECT_EQ(lines(), 1u);
	World::Run(1);
	EXPECT_EQ(lines(), 3u);
	EXPECT_EQ(World::Find<FadeoutNotification>()->Owner().AllBelow<Image>().size(), 1u) << "only the newest is highlighted";
	EXPECT_TRUE(Interface::Hits(Middle("ScrollController")).empty());
	World::Run(2);
	EXPECT_EQ(lines(), 0u);

	Ui().ShowCombatPointToastPopup(-5, 0);
	Ui().ShowLevelUpToastPopup(1, 1);
	EXPECT_FALSE(World::Find<CombatPointToastPopup>() || World::Find<LevelUpToastPopup>());
}

TEST_F(Popups, AToastIsShownInRealTimeUntilItsSceneIsLeft)
{
	const Ref<ToastPopup> toast = Ui().ShowToastPopup("one", 2);
	GameTime::Scale = 2;
	World::Run(1.5f);
	GameTime::Scale = 1;
	// A boss that appears hides it for a while.
	Ui().EnableRootCanvasLowerThan(false, UILayer::TopModalLayer);
	World::Run(3);
	Ui().EnableRootCanvasLowerThan(true, UILayer::TopModalLayer);
	World::Run(.2f);
	EXPECT_TRUE(toast);
	Ui().RefreshSceneTree(Object::Make("Cut-scene").Add<AssistanceSceneRoot>());
	EXPECT_TRUE(toast);
	Enter(SceneType::World);
	EXPECT_FALSE(toast);
}

TEST_F(Popups, ToastsOfAllKindsDoNotCoverEachOther)
{
	for(int i = 0; i < 2; ++i)
		Ui().ShowRibbonToastPopup("done", RibbonToastPopupType::Mission, 5);
	Ui().ShowToastPopup("lower", 5, -150);
	Ui().ShowToastPopup(3u, 5);
	Ui().ShowPartyToastPopup("party", 5);
	Ui().ShowCombatPointToastPopup(10, 5, 5);
	World::Run(1.2f);
	const auto all = World::FindAll<ToastPopup>();
	ASSERT_EQ(all.size(), 6u);
	for(size_t i = 0; i < all.size(); ++i)
		for(size_t k = 0; k < i; ++k)
			EXPECT_FALSE(all[i]->MessageGroupTrans->ScreenArea().Meets(all[k]->MessageGroupTrans->ScreenArea())) << i << " " << k;
}

TEST_F(Popups, AToastLeavesTheBarFreeWhereTheSceneHasRoom)
{
	Template::Define("Test/Place", R"xml(<Canvas><ToastPlace margin="100 0 0 0"/></Canvas>)xml");
	Template::Make("Test/Place", &Enter(SceneType::World).Owner());
	const auto topAfter = [&](const auto &next, float posY = 0) {
		const Ref<ToastPopup> toast = Ui().ShowToastPopup("one", 5, posY);
		next();
		Frames(3);
		return Layout::Screen.h - toast->MessageGroupTrans->ScreenArea().Top();
	};
	const auto nothing = [] {};
	EXPECT_EQ(topAfter(nothing, -150), 100);
	// A popup has its buttons there, unless it is just closing.
	const Ref<SmallPopup> popup = Open<SmallPopup>();
	EXPECT_LT(topAfter(nothing), 100);
	EXPECT_GE(topAfter([&] { popup->Close(); }), 100);
}

TEST_F(Popups, HelpIsCutIntoParagraphs)
{
	Ui().ShowHelpPopup("Help", "\xE2\x96\xB6 First\n\n  \xE2\x96\xB6Second ");
	std::string all;
	for(const Ref<TavroText> &text : World::Find<HelpMessagePopup>()->NotiMessage->Owner().Parent()->AllBelow<TavroText>())
		all += text->Text() + "|";
	EXPECT_EQ(all, "First|Second|");
	Ui().ShowHelpPopup("Empty", "");
	World::Run(.5f);
	EXPECT_EQ(World::FindAll<HelpMessagePopup>().size(), 1u);
}

TEST_F(Popups, TheBackdropGoesAtOnceWhileThePopupShrinks)
{
	Ref<MessagePopup> box = Ui().ShowMessageBox("", "Again?");
	Ref<WidePopup> wide = Open<WidePopup>();
	PopupEvent::Execute(wide->Owner(), 'e');
	EXPECT_EQ(told, "e");
	box->OnNo();
	wide->Close();
	Frames(3);
	EXPECT_EQ(box->Owner().Child(0)->Get<Image>()->Color.a, 0);
	EXPECT_LT(wide->Owner().Scale.x, 1);
}

TEST_F(Popups, ATooltipLiesToTheSideThatItIsAskedForUntilItIsTouched)
{
	const Vec2 at{540, 900};
	for(const auto &[location, side] : {std::pair(TooltipLocation::BottomLeft, Vec2{-1, -1}),
	                                    {TooltipLocation::BottomRight, {1, -1}},
	                                    {TooltipLocation::TopLeft, {-1, 1}},
	                                    {TooltipLocation::TopRight, {1, 1}},
	                                    {TooltipLocation(7), {-1, -1}}}) {
		Ui().ShowTooltip(location, {at.x, at.y, 0}, "A few words");
		Frames(3);
		const auto bubbles = World::FindAll<TooltipContext>();
		ASSERT_EQ(bubbles.size(), 1u);
		const Rect area = bubbles[0]->Owner().ScreenArea();
		EXPECT_NEAR(area.Center().x, at.x + side.x * area.w / 2, 1) << int(location);
		EXPECT_NEAR(area.Center().y, at.y + side.y * area.h / 2, 1) << int(location);
		EXPECT_TRUE(bubbles[0]->Caption->ChildText->IsWhole());
	}
	Tap("ContextBottomLeft");
	EXPECT_FALSE(World::Find<TooltipPopup>());

	// That of a line of the combat log.
	const Ref<TextTooltip> text = Ui().OpenPopup<TextTooltip>();
	text->Invalidate(std::string(40, 'a') + " " + std::string(40, 'b') + " " + std::string(40, 'c'));
	Frames(3);
	EXPECT_TRUE(text->Message->IsWhole());
	EXPECT_LE(text->Owner().Area.w, Layout::Screen.w);
	Frames(130);
	EXPECT_FALSE(World::Find<TextTooltip>());
}

} // namespace Tavro
