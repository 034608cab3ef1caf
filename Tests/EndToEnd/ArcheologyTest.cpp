#include "EndToEnd/Overhear.h"
#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Skills.h"

#include "Client/UI/Archeology/ArcheologyLabPopup.h"
#include "Client/UI/Archeology/ExplorerSection.h"
#include "Client/UI/Archeology/RelicItem.h"
#include "Client/UI/Archeology/ResearchSection.h"
#include "Client/UI/Screens/Popups.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using testing::HasSubstr;

struct ArcheologyTest : VisitTest {
	ArcheologyTest()
	{
		Player.Arrive();
		PopUp<ArcheologyLabPopup>();
	}
	DBExploration &First() { return *Player.Hero().State.MutableExplorations()->begin(); }
};

TEST_F(ArcheologyTest, ARefusedExplorerSetsOutLaterAndIsCollectedOnce)
{
	Player.Refusals["/archeology/explorationstart"] = Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Player.Tap("ExploreButton");
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.Tap("ExploreButton");
	Player.Run(.5f);
	ASSERT_EQ(First().Process(), "process");

	First().SetEndTimestamp(TavroTime::UtcNowULong() + 3000);
	Player.Tap("TabResearch");
	Player.Tap("TabExplorer");
	Player.WaitUntil(
	    "its return", [&] { return First().Process() == "finish"; }, 10);
	Player.DoubleTap("ReceiveButton");
	Player.Run(.5f);
	EXPECT_EQ(Player.Asked["/archeology/explorationdone"], 1);
	EXPECT_GT(User().Archeology->Exp(), 0);
}

TEST_F(ArcheologyTest, ImpatientTapsOnExploreAskForNoGemsAndDelayNoOtherExplorer)
{
	Player.Run(1);
	Player.Net.Delay = .4;
	TapImpatiently(Player.Find("ExploreButton")->ScreenArea().Center());
	EXPECT_FALSE(UIManager::Instance()->GetModalOpened<ExploreInstantCompletePopup>());
	Player.Tap("ExploreButton");
	Player.Run(.2f);
	EXPECT_EQ(Player.Asked["/archeology/explorationstart"], 2);
	EXPECT_TRUE(Player.CanTap("ExploreButton"));
}

TEST_F(ArcheologyTest, AServerThatIsBehindIsAskedNowAndThen)
{
	Player.Tap("ExploreButton");
	Player.Run(.5f);
	Player.BeforeAnswer = [&](auto &) { First().SetEndTimestamp(TavroTime::UtcNowULong() + 1); };
	Player.Tap("TabResearch");
	Player.Tap("TabExplorer");
	Player.Asked.clear();
	Player.Run(20);
	EXPECT_THAT(Player.Asked["/archeology/explorationlist"], testing::AllOf(testing::Ge(2), testing::Le(5)));
}

TEST_F(ArcheologyTest, ATapFillsAPageOnceAndTheNextVisitBeginsThere)
{
	Player.Tap("TabResearch");
	Player.Asked.clear();
	Player.Tap("TabExplorer");
	Player.Run(.5f);
	EXPECT_EQ(Player.Asked["/archeology/explorationlist"], 1);
	Player.Tap("TabResearch");
	Player.ClosePopups();
	PopUp<ArcheologyLabPopup>();
	Player.Run(1);
	EXPECT_TRUE(Player.CanTap("FilterButton"));
}

TEST_F(ArcheologyTest, AntiquesAreFilteredByGradeAndStudiedAllAtOnce)
{
	const auto listed = [] { return World::FindAll<AntiqueItem>().size(); };
	Player.Tap("TabResearch");
	const size_t all = listed();
	Player.Tap("FilterButton");
	Player.Tap("FilterRare");
	EXPECT_THAT(listed(), testing::AllOf(testing::Gt(0u), testing::Lt(all)));
	Player.Tap("ResearchButton");
	Player.Tap("ConfirmButton");
	EXPECT_EQ(listed(), 0u);
}

TEST_F(ArcheologyTest, OneRelicIsRaisedOnlyWithEnoughCopies)
{
	Player.Tap("TabEnhance");
	for(const bool hasCopies : {false, true}) {
		const auto items = World::FindAll<RelicItem>();
		const auto item = std::ranges::find_if(items, [=](const auto &one) { return one->Upgradable == hasCopies; });
		ASSERT_NE(item, items.end());
		Player.TapAt((*item)->Owner().ScreenArea().Center());
		Player.Tap("EnhanceButton");
		Player.Run(.5f);
		EXPECT_EQ(Player.Asked["/relic/promote"], int(hasCopies));
		EXPECT_THAT(Player.Words(), HasSubstr(hasCopies ? "Relics Upgraded" : Lang("lang.toast.archeology.upgrade.relic.lack")));
		if(!hasCopies)
			Player.PressBackKey();
		Player.Run(.5f);
	}
}

TEST_F(ArcheologyTest, CopiesRaiseARelic)
{
	Player.Tap("TabEnhance");
	Player.Tap("AUtoEnhanceButton");
	Player.Net.Delay = .2;
	Player.DoubleTap("EnhanceButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("Relics Upgraded"));
	EXPECT_EQ(Player.Asked["/relic/promote"], 1);
}

using ExplorationTest = VisitTest;

TEST_F(ExplorationTest, TheFirstExplorationBesideAGuideSaysSo)
{
	Player.Arrive(ForgetTheSkillLesson);
	const auto starts = Overhear<Protocol::ReqArcheologyExplorationStart>(Player);
	OpenSkillLab(Player);
	Player.Run(2);
	PopUp<ArcheologyLabPopup>();
	Player.Run(1);
	// The guide's cover takes the touches.
	World::Find<ExplorerSection>()->Owner().Below<ExploreElem>()->OnExplore();
	Player.Run(1);
	ASSERT_EQ(starts->size(), 1u);
	EXPECT_TRUE(starts->back().FirstAction());
}

} // namespace
} // namespace Tavro
