#include "EndToEnd/VisitTest.h"
#include "Players/Visits/World.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Combat/Results/AdventureRewardPopup.h"
#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Requests.h"

namespace Tavro {
namespace {

struct SetbacksTest : VisitTest {
	/// Arrives with a beginner in the last chapter, who loses every fight there.
	void ArriveAt(int stage)
	{
		Player.Arrive([=](StandIn::Hero &hero) {
			const uint64_t uid = UidOf("adventure_stage.chapter5.", stage);
			hero.State.MutableCharacter()->SetLevel(1);
			hero.State.MutableAdventure()->SetMaxStageUid(uid);
			const auto &chapter = *GameDataManager::GetData<GameData::ChapterInfoSpec>(UidOf("chapter.5"));
			hero.State.MutableParty()->SetChapterUid(chapter.Uid());
			hero.State.MutableParty()->SetDungeonUid(chapter.AdventureDungeonUid());
			hero.State.MutableParty()->SetStageUid(uid);
			StandIn::RemoveIf(*hero.State.MutableTutorialProcesses(),
			                  [](const auto &guide) { return guide.Uid() == UidOf("guide_tutorial.boss.lost"); });
		});
	}
	static AdventureCombatViewManager &Road()
	{
		return dynamic_cast<AdventureCombatViewManager &>(*CombatSceneRoot::Instance->CombatViewManager());
	}
	void WaitForWords(const std::string &words, float seconds)
	{
		Player.WaitUntil(
		    words, [&] { return Player.Words().find(words) != std::string::npos; }, seconds);
	}
};

TEST_F(SetbacksTest, TheLastStageHasNoBossAndALostStageNamesTheWayBack)
{
	ArriveAt(20);
	Road().ChallengeStart();
	WaitForWords(TextDataManager::GetText("lang.error.challenge.last_stage"), 3);
	Player.ClosePopups();
	Player.WaitUntil(
	    "the defeat", [] { return UIManager::Instance()->IsModalOpened<AdventureRewardPopup>(SceneType::Combat); }, 200);
	const std::string chapter = TextDataManager::GetText("lang.chapter.5.name");
	const auto &stage = *GameDataManager::GetData<GameData::AdventureStageInfoSpec>(User().PartyStageUid());
	EXPECT_NE(stage.Uid(), UidOf("adventure_stage.chapter5.20"));
	WaitForWords(TextDataManager::GetFormattedText("lang.adventure.stage.move", chapter + " " + stage.Name()), 1);
}

TEST_F(SetbacksTest, ALostChallengeIsRememberedAndConsoledOver)
{
	ArriveAt(19);
	EXPECT_FALSE(User().EverBeenFailedForChallenge());
	// A challenge that is won after an earlier defeat needs no consolation.
	User().SetEverBeenFailedForChallenge(true);
	EXPECT_FALSE(GuideManager::Instance().DispatchGuideEvent(GuideEventType::ChallengeFinished));
	User().SetEverBeenFailedForChallenge(false);
	Road().ChallengeStart();
	Player.WaitUntil(
	    "the defeat", [] { return User().EverBeenFailedForChallenge(); }, 300);
	EXPECT_TRUE(UIManager::Instance()->IsModalOpened<AdventureRewardPopup>(SceneType::Combat));
	WaitForWords(TextDataManager::GetText("lang.guide.boss.lost"), 5);
}

TEST_F(SetbacksTest, WhoGivesUpOnACutOffFightStartsAnew)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	EnterDungeon(Player);
	Player.Server.Game.Combat->HangUp();
	Player.Tap("BtnDualNo");
	Player.Tap("SurimakCI");
}

TEST_F(SetbacksTest, AConnectionLostOnTheWayIntoADungeonIsNoDeadEnd)
{
	Player.Arrive();
	// Before the dungeon is open: it is entered with a second tap.
	GoToPlace(Player, "LabyrinthDungeon");
	Player.Net.Delay = .4;
	Player.Tap("ChallengeButton");
	Player.Server.Game.Combat->HangUp();
	Player.Run(4);
	Player.Net.Delay = 0;
	EnterDungeon(Player);
	ReturnToMap(Player);

	// While its scene is loaded.
	GoToPlace(Player, "LabyrinthDungeon");
	Player.Tap("ChallengeButton");
	Player.WaitUntil("the loading screen", [] { return TavroSceneManager::Instance().IsProgressViewerEnabled(); });
	Player.Server.Game.Combat->HangUp();
	Player.Tap("BtnDualYes");
	Player.WaitForScene(SceneType::World);
	Player.GoTo(SceneType::Combat);
}

} // namespace
} // namespace Tavro
