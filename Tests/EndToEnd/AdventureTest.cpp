#include "EndToEnd/VisitTest.h"
#include "EndToEnd/Visits/World.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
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

} // namespace
} // namespace Tavro
