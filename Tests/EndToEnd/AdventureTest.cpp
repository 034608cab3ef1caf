#include "EndToEnd/VisitTest.h"
#include "Players/Visits/World.h"

#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "HttpConnection/NetworkManager.h"

namespace Tavro {
namespace {

using AdventureTest = VisitTest;

TEST_F(AdventureTest, NobodyWaitsForNewsOfTheParty)
{
	Player.Arrive();
	int polls = 0, waits = 0;
	Player.BeforeAnswer = [&](const std::string &path) {
		if(path == "/party/requestinvite") {
			++polls;
			waits += NetworkManager::Instance().Busy;
		}
	};
	Player.WaitUntil(
	    "some stages", [&] { return polls >= 2; }, 180);
	Player.BeforeAnswer = {};
	EXPECT_EQ(waits, 0);
}

TEST_F(AdventureTest, AChapterThatThePartyReachedMeanwhileGreetsThePlayerOnHisReturn)
{
	Player.Arrive();
	GoToPlace(Player, "InstanceDungeon", 2);
	Player.Tap("OkButton");
	Player.Run(1);
	GoToPlace(Player, "InstanceDungeon", 2);
	EnterDungeon(Player);
	WaitForResult(Player);
	User().SetSettingItem("EnterNewChapterIndex", 1, "");
	Player.Hero().State.MutableAdventure()->SetChapterDelta(1);
	User().CurrentAdventure->SetChapterDelta(1);
	Player.Run(1);
	ReturnToMap(Player);
	Player.Tap("CombatButton");
	Player.WaitUntil("the greeting", [] {
		return UIManager::Instance()->IsModalOpened<ChapterClearPopup>(SceneType::Combat, UILayer::TopModalLayer);
	});
	Player.Look("greeting", 1);
}

TEST_F(AdventureTest, TheRibbonOfAnAchievementNamesTheGoalThatWasReached)
{
	Player.Arrive();
	const auto record = std::make_shared<DBAchievement>(*User().Achievements.at(0)->Achievement);
	GameData::AchievementInfoSpec spec;
	spec.SetDesc("Reach level {0}");
	for(const uint32_t goal : {10, 20, 40})
		spec.AddAchieveCounts(goal);
	record->SetProcessIndex(2);
	AchievementInfo achievement(record);
	achievement.Spec = &spec;
	UIManager::Instance()->ShowAchievementToastPopup(achievement);
	Player.WaitUntil(
	    "the ribbon", [&] { return Player.Words().find("Reach level 40 II") != std::string::npos; }, 30);
}

TEST_F(AdventureTest, NewMembersAreWelcomedOneAfterTheOther)
{
	Player.Arrive();
	CombatViewManager::MemberInfoList members;
	for(const char *name : {"Orla", "Bram"}) {
		DBCharacter &character = *members.emplace_back(std::make_shared<Protocol::MemberInfo>())->MutableCharacter();
		character.SetDbid(name);
		character.SetNickname(name);
	}
	CombatSceneRoot::Instance->CombatViewManager()->UpdatePartyView(members);
	for(const char *welcome : {"Welcome, Orla!", "Welcome, Bram!"})
		Player.WaitUntil(
		    welcome, [&] { return Player.Words().find(welcome) != std::string::npos; }, 8);
}

TEST_F(AdventureTest, AGuideMayBringAReward)
{
	const uint64_t guide = UidOf("guide_tutorial.boss.lost");
	Player.Arrive();
	Player.ClosePopups();
	Player.Hero().State.MutableTutorialProcesses()->Clear();
	const int64_t gems = User().CurrentBlueGem();
	GuideManager::Instance().SaveGuideProcess(guide);
	Player.Look("the reward", 1);
	EXPECT_TRUE(UIManager::Instance()->IsModalOpened<ItemAcquirementPopup>(SceneType::Combat, UILayer::TopModalLayer));
	EXPECT_EQ(User().CurrentBlueGem(), gems + 100);
}

} // namespace
TEST_F(AdventureTest, AnAnswerWithoutItsRecordIsToldAsAFailure)
{
	Player.Arrive();
	Player.Refusals["/adventure/autohuntingstart"] = Player.Refusals["/adventure/challengestart"] = Protocol::ResponseInfo::ER_OK;
	const auto expectBox = [&](Key text) {
		Player.WaitUntil(
		    "the box", [&] { return Player.Words().find(TextDataManager::GetText(text)) != std::string::npos; }, 5);
		Player.Tap("BtnDualYes");
	};
	CombatSceneRoot::Instance->AdventureAutoHuntingStart(true);
	expectBox("lang.autohunting.desc.use.fail");
	Player.Tap("ChallengeButton");
	expectBox("lang.adventure.challenge.fail");
}

} // namespace Tavro
