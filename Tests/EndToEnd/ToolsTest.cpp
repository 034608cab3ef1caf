#include "EndToEnd/Keys.h"
#include "EndToEnd/VisitTest.h"
#include "Players/Visits/World.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/SceneManagement/Scenes/ClassTransferringSceneRoot.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/Tools/ClassTransferringSampleSceneRoot.h"
#include "Client/Tools/CombatServerTester.h"
#include "Client/Tools/DebugProfiler.h"
#include "Client/Tools/TestBossCamera.h"
#include "Client/Tools/TestDungeonSettingPopup.h"
#include "Client/Tools/ToolPreferences.h"
#include "Client/Tools/Trials/AsyncLoadTest.h"
#include "Client/Tools/Trials/MoveController.h"
#include "Client/Tools/Trials/ShieldTest.h"
#include "Client/Tools/Vfx/ToastTestPopup.h"
#include "Client/Tools/Vfx/VfxTester.h"
#include "Client/Tools/Vfx/VfxTesterAdvanced.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Combat/BossAppearPopup.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/TextInput.h"
#include "Utils/LogRecorder.h"

#include <cstdlib>

namespace Tavro {

using testing::ContainsRegex, testing::HasSubstr;

struct ToolsTest : testing::Test {
	void TearDown() override
	{
		Player.Picture("the end");
		EXPECT_THAT(Player.Blemishes, testing::IsEmpty());
	}

	template <class T> T &Show(const std::string &tool)
	{
		// Loads the theme, whose colours the templates use.
		Drawing::Get();
		const Ref<Object> scene = Template::Make("Tools/" + tool);
		if(const Ref<ToolSceneRoot> root = scene->Get<ToolSceneRoot>())
			Player.WaitUntil("the data", [&] { return root->HasGameData(); });
		Player.Look(tool, 1);
		return *scene->Get<T>();
	}
	template <class T> static Ref<T> Any()
	{
		const auto all = World::FindAll<T>();
		return all.empty() ? nullptr : all[0];
	}
	/// The number of objects with this name.
	static auto Count(const std::string &name)
	{
		return std::ranges::count(World::FindAll<Object>(), name, [](const Ref<Object> &object) { return object->Name; });
	}
	static size_t Timelines() { return CombatLogPlayer::Instance().PlayingPerformerCount(); }
	static DungeonManager &Fights() { return DungeonManager::Instance(); }
	void WaitForFight(DungeonType kind)
	{
		Player.WaitUntil("the fight",
		                 [=] { return Fights().CurDungeonType() == kind && Fights().State() == DungeonState::InCombat; });
	}
	void ExpectTheRoadAgain()
	{
		Player.WaitUntil("the combat server", [] { return Fights().IsConnected() && !TestFight::IsUnderWay(); });
		Player.GoTo(SceneType::Combat);
		WaitForFight(DungeonType::Adventure);
	}

	/// If this environment variable names a folder, each step writes a picture there.
	const char *const Pictures = std::getenv("TOOL_PICTURES");
	Veteran Player{PackedWorld(), Pictures ? Pictures : ""};
};

TEST_F(ToolsTest, AFoundSkillIsPlayedOnAllTargetsAndTheChoicesAreKept)
{
	auto *tester = &Show<VfxTesterAdvanced>("VfxTesterAdvanced");
	EXPECT_FALSE(tester->Characters[1]->Owner().IsActive());
	Player.Tap("CharacterCountButton");
	Player.Tap("SingleMultiAttackButton");
	Player.Tap("FilterButton");
	Player.Look("elements");
	Player.Tap("IceElement");
	Player.Write("SkillFilterInput", " _ICE_  tl_ ");
	const uint64_t found = UidOf(tester->SkillFilterSection->SelectedOptionData()->Value);
	Player.Tap("LoadButton");
	EXPECT_EQ(tester->SkillSlots[0]->Uid, found);

	Player.Tap("SkillSlots");
	Player.WaitUntil(
	    "its results on three monsters", [] { return Timelines() > 3; }, 2);
	Player.Look("skill", .2f);
	Player.WaitUntil(
	    "its end", [] { return Timelines() == 0; }, 5);

	const Vec3 goblin = StageCamera::Main()->View().ToScreen(tester->Monsters[1]->GetAnchorPosition(VfxAnchorType::Body));
	Player.TapAt({goblin.x, goblin.y});
	EXPECT_EQ(tester->SelectedUnitIndex(), 1);
	EXPECT_FALSE(tester->CharacterSkillSection->IsActive());
	Player.Write("DropDownFilter", "nobody");
	EXPECT_THAT(Player.Words(), HasSubstr("no options"));
	Player.Write("DropDownFilter", "adv.hydra");
	Player.Tap("LoadUnitButton");
	Player.Tap("CameraButton");
	tester->ShowToastPopup("A word", 2);
	Player.Look("from behind", 1.8f);
	EXPECT_FALSE(tester->ToastPopup->IsHidden());
	Player.Run(.3f);
	EXPECT_TRUE(tester->ToastPopup->IsHidden());

	tester->Owner().DestroyNow();
	tester = &Show<VfxTesterAdvanced>("VfxTesterAdvanced");
	EXPECT_TRUE(tester->Characters[1]->Owner().IsActive());
	EXPECT_EQ(tester->SkillSlots[0]->Uid, found);
	EXPECT_EQ(tester->MonsterUids()[1], "monster.adv.hydra.1");
}

TEST_F(ToolsTest, EachKindOfTesterHasItsOwnMonstersAlsoAfterAnUnreadableRecord)
{
	SaveToolPreference("BodrinSkillRecording", R"({"CharacterCount":4,"MonsterUids":7})");
	for(const auto &[tool, monster] :
	    {std::pair{"BodrinSkillRecording", "monster.adv.goblin.1"}, {"WorldBossVfxTester", "monster.worldboss.1"}}) {
		auto &tester = Show<VfxTesterAdvanced>(tool);
		EXPECT_FALSE(tester.Characters[3]->Owner().IsActive());
		for(const Ref<UnitModelView> &view : tester.Monsters) {
			EXPECT_EQ(view->UnitId().Text(), monster);
			EXPECT_TRUE(view->Resource());
		}
		tester.Owner().DestroyNow();
	}
}

TEST_F(ToolsTest, TheSimpleTesterRepeatsUntilItIsReset)
{
	EXPECT_TRUE(Show<VfxTester>("VfxTester").Caster->Resource());
	Player.Tap("ToggleRepeat");
	Player.Write("RepeatDelayInput", "2.5");
	Player.Tap("SkillButton");
	Player.Look("fire", .8f);
	EXPECT_EQ(Count("FX_fire_spell"), 3);
	EXPECT_EQ(Count("FX_heal"), 0);
	Player.Run(2.4f);
	EXPECT_EQ(Timelines(), 0u);
	Player.WaitUntil(
	    "the next time", [] { return Timelines() > 0; }, 1);
	Player.Tap("ResetButton");
	for(int step = 0; step < 50; ++step, Player.Run(.1f))
		ASSERT_EQ(Timelines(), 0u);
}

TEST_F(ToolsTest, ATestDungeonIsFoughtOnTheDeviceAndLeadsBackToTheRoad)
{
	Player.Arrive();
	EXPECT_FALSE(Player.CanTap("TestDungeonButton"));
	Any<AdventureInteractionView>()->OnClickTestDungeonButton();
	Player.Tap("DungeonTypeDropdown");
	Player.Run(.1f);
	Player.TapWords("DctLabyrinth");
	Any<TestDungeonSettingPopup>()->StageUidDropdown->SetValue(2);
	Any<TestDungeonSettingPopup>()->AffixDropDown1->SetValue(1);
	Player.Look("test dungeon");
	Player.Tap("StartButton");
	WaitForFight(DungeonType::Test);
	Player.Look("test fight", 1);
	EXPECT_EQ(Fights().SharedStage()->uid, "instance_labyrinth.1.3"_uid);
	const auto &run = *UserManager::Instance()->TryingInstanceProcess;
	EXPECT_TRUE(!run.Affix1() && run.Affix2() && !run.Affix3() && !run.Affix4());
	Player.WaitUntil(
	    "the victory", [&] { return CombatViewManager::Instance->CombatResult == DungeonState::Win; }, 200);
	Player.WaitUntil(
	    "its toast", [&] { return Player.Words().find("Victory") != std::string::npos; }, 10);
	Player.Tap("ExitButton");
	Player.WaitForScene(SceneType::World);
	Player.Run(1);

	// Once more, from the map, with an unknown stage and an unknown grade.
	WorldSceneRoot::Instance->OnClickTestDungeonButton();
	EXPECT_EQ(Any<TestDungeonSettingPopup>()->DungeonUidInput->Text(), "instance_labyrinth.1.3");
	Player.Write("DungeonUidInput", "nowhere");
	Player.Tap("StartButton");
	EXPECT_THAT(Player.Words(), HasSubstr("invalid stage"));
	Player.Run(3);
	Player.Write("DungeonUidInput", "instance_labyrinth.1.1");
	Player.Write("GradeInput", "99");
	Player.Tap("StartButton");
	EXPECT_THAT(Player.Words(), HasSubstr("cant create dungeon"));
	EXPECT_TRUE(Fights().IsConnected() && !TestFight::IsUnderWay());
}

TEST_F(ToolsTest, ATestArenaIsFoughtAgainstWhoeverTheServerKnows)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	EXPECT_FALSE(Player.CanTap("TestPvpDungeonButton"));
	WorldSceneRoot::Instance->OnClickTestPvpDungeonButton();
	const auto expectRefusal = [&](const std::string &nickname, const std::string &words) {
		Player.Write("NicknameInput", nickname);
		Player.Tap("StartButton");
		Player.Look("refusal");
		EXPECT_THAT(Player.Words(), HasSubstr(words));
		Player.PressBackKey();
		EXPECT_TRUE(Fights().IsConnected() && !TestFight::IsUnderWay() && Fights().CurDungeonType() == DungeonType::Adventure);
	};
	expectRefusal("", "A nickname is null.");
	expectRefusal("No\"body", "Fail to connect server");
	const std::string address = Player.Server.Address() + "/webapi";
	Player.Net.Serve(address, [](const WebRequest &) { return WebAnswer{200, "{}"}; });
	expectRefusal("Maren", "invalid member info");
	Player.Net.Serve(address, [&](const WebRequest &request) { return Player.Server.Serve(request); });

	Player.Look("test arena");
	Player.Tap("StartButton");
	WaitForFight(DungeonType::Arena);
	Player.Look("duel", 1);
	EXPECT_EQ(Fights().SharedMonsterList().size(), 4u);
	for(const SharedUnit *rival : Fights().SharedMonsterList())
		EXPECT_FALSE(rival->Skills.empty());
	EXPECT_EQ(LoadToolPreference(Player.Hero().Id() + "_TestPvpDungeonSetting"), "Maren");
	Player.WaitUntil(
	    "its end", [] { return Fights().State() != DungeonState::InCombat; }, 200);
	Player.Look("after the duel", 10);
	Player.Tap("ExitButton");
	Player.WaitForScene(SceneType::World);
	Player.Run(1);
	ExpectTheRoadAgain();
	EXPECT_EQ(Player.Asked["/arena/finishbattle"] + Player.Asked["/arena/stopbattle"], 0);
}

TEST_F(ToolsTest, ABossEntersForSevenSeconds)
{
	auto &camera = Show<TestAppearanceCamera>("TestAppearanceCamera");
	Player.Tap("BossButtons", 1);
	Player.TapWords("Ice");
	Player.TapWords("Ruin");
	Player.Run(.5f);
	EXPECT_EQ(Count("monster.minotaur.ice"), 1);
	Player.Tap("PlayButton");
	Player.Look("entrance", 5);
	EXPECT_TRUE(camera.UnitModelView->IsBossAppearing);
	EXPECT_TRUE(Any<BossAppearPopup>()->PopupBody->IsActive());
	EXPECT_FALSE(Player.CanTap("PlayButton"));
	Player.Run(3);
	EXPECT_FALSE(camera.UnitModelView->IsBossAppearing || Any<BossAppearPopup>());
	Player.Tap("WorldBossButtons");
	Player.TapWords("Holy");
	Player.Run(.5f);
	EXPECT_EQ(Count("monster.dragonturtle.none"), 1);
}

TEST_F(ToolsTest, ABossIsSeenInThePopupsBeforeAFight)
{
	auto &camera = Show<TestInstancePopupCamera>("TestInstancePopupCamera");
	Player.TapWords("Shadow");
	EXPECT_EQ(Count("monster.troll.fire"), 1);
	Player.Tap("BossButtons", 8);
	for(const char *popup : {"Dungeon", "Loadouts", "Challenge"}) {
		Player.TapWords(popup);
		Player.Look(popup, 2);
		EXPECT_EQ(Count("monster.drake.shadow"), 2) << popup;
		Player.PressBackKey();
		Player.Run(1);
	}
	EXPECT_EQ(camera.ResourceAnchor->ChildCount(), 1);
}

TEST_F(ToolsTest, AClassRisesOnTheStageOrInItsCutScene)
{
	auto &sample = Show<ClassTransferringSampleSceneRoot>("ClassTransferringSample");
	EXPECT_EQ(SettingManager::Instance().CurrentLanguage(), "en");
	const CharacterBackground &stage = *sample.CharacterBackground;
	Player.TapWords("Mage");
	Player.Tap("PlayButton");
	Player.Look("grade", 1);
	EXPECT_EQ(stage.AnchorMage->ChildCount(), 1);
	EXPECT_TRUE(stage.MageAdvancement->IsPlaying());
	Player.Run(2);
	EXPECT_FALSE(stage.MageAdvancement->Owner().IsActive());

	Player.TapWords("Transfer 2");
	Player.Tap("PlayButton");
	Player.Look("transfer", 1.5f);
	EXPECT_FALSE(stage.Owner().IsActive());
	EXPECT_EQ(World::FindAll<ClassTransferringAsset>().size(), 1u);
	EXPECT_TRUE(sample.MageClassTransferringAssets[1]->PlayableDirector->IsPlaying());
	Player.TapWords("Grade");
	EXPECT_TRUE(stage.Owner().IsActive() && !Any<ClassTransferringAsset>());
}

/// The lines of the log, as one text.
static std::string TextOf(const LogRecorder &log)
{
	std::string text;
	for(const LogRecorder::Line &line : log.Lines())
		text += line.Text + "\n";
	return text;
}

TEST_F(ToolsTest, TheCombatServerTesterLogsARefusedConnection)
{
	TavroLog::Initialize(nullptr);
	const LogRecorder log(LogChannel::Error);
	auto &tester = Show<CombatServerTester>("CombatServerTester");
	const auto connect = [&](int port) {
		tester.Port = port;
		for(const char *button : {"Connect", "Ping", "Close"})
			Player.TapWords(button);
		Player.Run(1);
		return TextOf(log);
	};
	EXPECT_EQ(connect(Player.Server.Game.CombatPort), "");
	EXPECT_THAT(connect(1), HasSubstr("No connection to the combat server"));
}

TEST_F(ToolsTest, EachTrialDoesItsOneThing)
{
	const LogRecorder log;
	Drawing::Get();
	Template::Make("Tools/Trials");
	const auto &shield = Any<ShieldTest>()->parts;
	for(const bool isFirst : {true, false, true}) {
		Player.Run(.5f);
		EXPECT_TRUE(shield[0]->IsActive() == isFirst && shield[1]->IsActive() != isFirst);
		Player.Run(.5f);
	}
	Player.Picture("trials");
	EXPECT_EQ(Any<AsyncLoadTest>()->Owner().ChildCount(), 2);
	for(const char *line : {"*** test 1 : ", "*** test 2 : ", "ReceiveSignal : 7", "ReceiveSignal2", "ReceiveSignalPrivate"})
		EXPECT_THAT(TextOf(log), HasSubstr(line));

	const Object &walker = Any<MoveController>()->Owner();
	PressKey(Player, SDLK_RIGHT, 1);
	EXPECT_NEAR(walker.Position().x, 4, .3);
	PressKey(Player, SDLK_SPACE, .5f);
	EXPECT_NEAR(walker.Position().y, 1.5, .2);
	Player.Run(1);
	EXPECT_EQ(walker.Position().y, 0);
}

TEST_F(ToolsTest, TheProfilerWeighsClipsAndSounds)
{
	Player.Phone();
	Player.Arrive();
	Device::Get().IsDevelopmentBuild = true;
	DebugProfiler &profiler = Object::Make("Profiler").Add<DebugProfiler>();
	Player.Frame();
	for(const auto kind : {DebugProfiler::AssetKind::AnimationClip, DebugProfiler::AssetKind::AudioClip}) {
		profiler.UpdateAssetMemoryInfo(kind);
		EXPECT_THAT(profiler.Report(), ContainsRegex("Clip Count : [1-9][0-9]* / [0-9.]+[KM]B"));
	}
}

} // namespace Tavro
