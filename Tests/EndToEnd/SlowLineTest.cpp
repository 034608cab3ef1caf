/*
 * Checks that taps and the back key do no harm while an answer from the server is still on its
 * way. Player.Net.Delay makes the line slow just before the step under test, and the counts in
 * Player.Asked show that impatience sent nothing twice. The popups that are open at the end show
 * that the answer still had its effect.
 */
#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Skills.h"
#include "Players/Visits/Town.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Packages/PurchaseConfirmPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "DevServer/PlatformStandIn.h"
#include "HttpConnection/NetworkManager.h"

namespace Tavro {
namespace {

using SlowLineTest = VisitTest;

TEST_F(SlowLineTest, TheBackKeyDoesNotCloseAPopupThatWaitsForItsAnswer)
{
	Player.Arrive();
	EnterFacility(Player, "ShopButton");
	Player.Tap("RewardSlot");
	Player.Run(.5f);
	Player.Net.Delay = 2;
	Player.Tap("BuyButton");
	Player.PressBackKey();
	// Longer than the delay of 2, so the answer has arrived before the checks.
	Player.Run(3);
	EXPECT_EQ(Player.Asked["/shop/buyitem"], 1);
	EXPECT_TRUE(UIManager::Instance()->IsModalOpened<ItemAcquirementPopup>());
}

TEST_F(SlowLineTest, TheBackKeyDoesNotKeepARestockFromTheShelf)
{
	Player.Arrive();
	EnterFacility(Player, "ShopButton");
	Player.Tap("RefreshButton");
	Player.Run(.5f);
	const int lists = Player.Asked["/shop/itemlist"];
	Player.Net.Delay = 2;
	Player.Tap("ResetButton");
	Player.PressBackKey();
	// The reset and the new list are asked for one after the other, each with a delay of 2, so
	// this leaves time for both.
	Player.Run(6);
	EXPECT_EQ(Player.Asked["/shop/reset"], 1);
	EXPECT_EQ(Player.Asked["/shop/itemlist"], lists + 1);
	EXPECT_TRUE(Player.CanTap("RefreshButton"));
}

TEST_F(SlowLineTest, TapsUntilTheShelfIsRestockedChooseNothingOnIt)
{
	Player.Arrive();
	EnterFacility(Player, "ShopButton");
	Player.Tap("RefreshButton");
	Player.Run(.5f);
	Player.Net.Delay = .4f;
	// The place is worked out once, so the later taps land there even after the button has gone.
	TapImpatiently(Player.Find("ResetButton")->ScreenArea().Center());
	EXPECT_EQ(Player.Asked["/shop/reset"], 1);
	// A slot that can be tapped shows that no stray tap has opened a purchase in front of the
	// shelf.
	EXPECT_TRUE(Player.CanTap("RewardSlot"));
}

TEST_F(SlowLineTest, TapsUntilGemsAreBoughtChooseNoMore)
{
	Player.Arrive();
	PackageShopPopup::OpenShop(false);
	Player.Tap("PurchaseButton", 2);
	Player.Run(.5f);
	Player.Net.Delay = .4f;
	TapImpatiently(Player.Find("YesButton")->ScreenArea().Center());
	EXPECT_EQ(Player.Asked["/package/buy"], 1);
	EXPECT_FALSE(UIManager::Instance()->IsModalOpened<PurchaseConfirmPopup>());
}

TEST_F(SlowLineTest, TapsUntilTheGameWaitsNoMoreLeaveWhatTheLettersBrought)
{
	Player.Arrive();
	EnterFacility(Player, "MailBoxButton");
	Player.Run(.5f);
	// The list is asked for again behind the reward.
	Player.Net.Delay = .7f;
	TapImpatiently(Player.Find("ReceiveAll")->ScreenArea().Center());
	EXPECT_TRUE(UIManager::Instance()->IsModalOpened<ItemAcquirementPopup>());
}

TEST_F(SlowLineTest, ASecondTapDoesNotCountWhileTheRequestWaitsBehindAPoll)
{
	Player.Arrive([this](StandIn::Hero &hero) { Study(Player, hero); });
	OpenLoadout(Player);
	Player.Tap("SkillPrefab");
	Player.Tap("EnhanceButton");
	Player.Tap("SuccessionTab");
	Player.Tap("SkillSlot");
	Player.Run(.5f);
	Player.Net.Delay = 1;
	Protocol::ReqPartyRequestInvite poll;
	poll.SetCharacterId(User().CharacterId);
	// The poll itself doesn't block input. It only occupies the line, so that the request of the
	// next step has to wait behind it.
	NetworkManager::Instance().SendRequest(poll, OnUpdateDBDataDelegate(), {.WithoutBlock = true});
	Player.DoubleTap("SuccessionButton");
	// Input is blocked from the first tap on, even though the request itself is still waiting its
	// turn.
	EXPECT_FALSE(Player.CanTap("SuccessionTab"));
	Player.Run(4);
	EXPECT_EQ(Player.Asked["/skill/accession"], 1);
}

TEST_F(SlowLineTest, ReceiptsAreFinishedAtTheStoreThoughTheViewThatAskedIsGone)
{
	auto &phone = Player.Phone();
	// Set before the arrival, because the client takes up unfinished purchases when it starts.
	phone.Unfinished["lantern.gem.2"] = "receipt";
	Player.BeforeAnswer = [](const std::string &path) {
		if(path == "/package/buy")
			World::Find<AdventureInteractionView>()->StopRoutines();
	};
	Player.Arrive();
	Player.Run(3);
	EXPECT_EQ(Player.Asked["/package/buy"], 1);
	EXPECT_THAT(phone.Unfinished, testing::IsEmpty());
}

} // namespace
} // namespace Tavro
