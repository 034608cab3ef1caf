#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Town.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/UI/Packages/ConditionalPurchasePopup.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Packages/PackageShopSection.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Shop/ShopItemPopup.h"
#include "Client/qorn/ResultCode.h"
#include "DevServer/PlatformStandIn.h"
#include "Engine/UI/RecyclingList.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Rules/Shops.h"

namespace Tavro {
namespace {

using namespace testing;
using Protocol::ResponseInfo;
using Qorn::ResultCode;

struct StoreTest : VisitTest {
	~StoreTest() override { AppVersionInfo::Instance().Mode = ServerMode::Development; }

	void Enter(bool packages = false)
	{
		PackageShopPopup::OpenShop(packages);
		Player.Run(1);
	}
	/// Buys the smallest package of red gems.
	void BuyGems()
	{
		Player.Tap("PurchaseButton", 1);
		Player.DoubleTap("YesButton");
		Player.Run(1);
	}
	int Parcels() const
	{
		return int(std::ranges::count_if(Player.Hero().Mail.Mails(), [](const auto &mail) { return mail.IsProductMail(); }));
	}
	int Bought() { return Player.Asked["/package/buy"]; }
};

TEST_F(StoreTest, OnAPhoneTheStoreIsFinishedOnlyAfterTheServerHasGiven)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	Enter();
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("120 red gems"), HasSubstr("$1.99")));
	Player.BeforeAnswer = [&](const std::string &path) {
		if(path == "/package/buy") {
			EXPECT_THAT(phone.Unfinished, ElementsAre(testing::Key("lantern.gem.1")));
		}
	};
	BuyGems();
	EXPECT_EQ(Bought(), 1);
	EXPECT_EQ(Parcels(), 1);
	EXPECT_THAT(phone.Unfinished, IsEmpty());
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("In your mail: 120 red gems"), HasSubstr("| 60 red gems")));
}

TEST_F(StoreTest, TheGemsInTheTopBarLeadToTheShop)
{
	Player.Arrive();
	Player.DoubleTap("GemChargeButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("120 red gems"));
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("120 red gems")));
}

TEST_F(StoreTest, WhatWasPaidAndRefusedIsFetchedAtTheNextVisit)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	Enter();
	Player.Refusals["/package/buy"] = ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_SERVER_ERROR;
	BuyGems();
	Player.Tap("BtnDone");
	// The store doesn't charge twice for it.
	BuyGems();
	EXPECT_THAT(Player.Words(), HasSubstr("An earlier purchase is unfinished"));

	// A refused receipt does not stop the others, and reports no purchase.
	phone.Unfinished.insert({{"lantern.gem.2", "receipt"}, {"of.another.game", "receipt"}});
	Enter();
	EXPECT_EQ(Bought(), 3);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("Whatever was bought")));
	Player.Tap("BtnDone");

	// The shop is opened twice, and closed at once.
	Player.Refusals.clear();
	PackageShopPopup::OpenShop(false);
	PackageShopPopup::OpenShop(false);
	Player.ClosePopups();
	Player.Run(1);
	EXPECT_EQ(Parcels(), 2);
	EXPECT_THAT(phone.Unfinished, ElementsAre(testing::Key("of.another.game")));
	EXPECT_THAT(Player.Words(), HasSubstr("Whatever was bought"));
}

TEST_F(StoreTest, ABuildWithProductsOfItsOwnFinishesWhatItBuys)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	AppVersionInfo::Instance().Mode = ServerMode::Xarn;
	phone.Unfinished["lantern.xarn.gem.3"] = "receipt";
	Enter();
	Player.BeforeAnswer = [&](const std::string &path) {
		if(path == "/package/buy") {
			EXPECT_THAT(phone.Unfinished, ElementsAre(testing::Key("lantern.xarn.gem.1")));
		}
	};
	BuyGems();
	EXPECT_EQ(Parcels(), 2);
	EXPECT_THAT(phone.Unfinished, IsEmpty());
}

TEST_F(StoreTest, WithoutAStoreOnlyWhatIsFreeCanBeHad)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	phone.Failures["StoreV2.getProductInfo"] = int(ResultCode::StoreV2VaxiFinishFail);
	User().StartRoutine(QornSDKManager::ConnectMarket());
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("[StoreV2VaxiFinishFail]"));
	Player.Tap("BtnDone");
	Enter();
	EXPECT_FALSE(Player.CanTap("PurchaseButton", 1));

	const int64_t before = User().CurrentCharacter()->BlueGem();
	Player.DoubleTap("PurchaseButton");
	Player.Run(3);
	EXPECT_EQ(User().CurrentCharacter()->BlueGem(), before + 30);
	EXPECT_EQ(Bought(), 1);
	EXPECT_TRUE(Player.CanTap("AlreadyPurchased"));
	EXPECT_THAT(phone.Asked, Not(Contains("StoreV2.purchase")));
}

TEST_F(StoreTest, ADesktopBuysWithoutReceiptsAndSoldOutKeepsItsPlace)
{
	Player.Arrive();
	Enter(true);
	Player.Tap("PurchaseButton");
	Player.Run(.5f);
	Player.PressBackKey();
	Player.Run(.5f);
	EXPECT_EQ(Bought(), 0);

	Player.Tap("PurchaseButton");
	EXPECT_THAT(Player.Words(), HasSubstr("Buy this for 1200 원?"));
	Player.Tap("YesButton");
	Player.Run(3);
	EXPECT_EQ(Parcels(), 1);
	Player.Tap("CompleteButton");
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("First Supper"), HasSubstr("Sold out.")));
	Player.ClosePopups();
	Enter(true);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("First Supper")));
}

TEST_F(StoreTest, ASubscriptionThatHasJustBegunIsNotSoldAgain)
{
	Player.Arrive();
	Enter();
	Player.Tap("MonthlyTab");
	Player.Tap("PurchaseButton");
	Player.Tap("YesButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("In your mail: The Lamplighter's Round"));
	Player.Run(2);
	Player.Tap("PurchaseButton");
	EXPECT_THAT(Player.Words(), AllOf(ContainsRegex("(29|30) d left"), HasSubstr("You can't buy any more of this")));
	EXPECT_EQ(Bought(), 1);
}

TEST_F(StoreTest, AnOfferOutlivesACancelledPaymentAndEndsWithItsTime)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	const auto isOpen = [] { return UIManager::Instance()->IsModalOpened<ConditionalPurchasePopup>(); };
	const auto offer = [&](uint64_t uid) {
		ConditionalPackageInfo &package = *User().GetConditionalPackage(uid);
		package.UpdateCondition("tower");
		package.UpdateCondition("blacksmith");
		PopUp<ConditionalPurchasePopup>(uid);
		Player.Run(.5f);
	};
	offer(UidOf("shop_package.tower"));
	phone.Failures["StoreV2.purchase"] = int(ResultCode::StoreV2CancelPayment);
	Player.Tap("PurchaseButton");
	Player.Tap("BtnDone");
	EXPECT_EQ(Bought(), 0);
	Player.DoubleTap("PurchaseButton");
	Player.Run(1);
	EXPECT_EQ(Parcels(), 1);
	EXPECT_FALSE(isOpen());

	offer(UidOf("shop_package.smith"));
	EXPECT_THAT(Player.Words(), HasSubstr("23:59:5"));
	User().GetConditionalPackage(UidOf("shop_package.smith"))->CloseTime -= 24 * 3'600'000 - 2'000;
	Player.Run(3);
	EXPECT_FALSE(isOpen());
}

TEST_F(StoreTest, AnOfferInTownLeadsToTheShopAndGoesWhenItIsBought)
{
	Player.Arrive([](StandIn::Hero &hero) { hero.State.MutableCharacter()->SetLevel(49); });
	GoHome(Player);
	Player.GoTo(SceneType::Combat);
	Player.WaitUntil("the level of the offer", [] { return User().CurrentCharacterLevel() >= 50; });
	Player.GoTo(SceneType::Lobby);
	EXPECT_THAT(Player.Words(), HasSubstr("Halfway to Somewhere"));
	Player.Tap("ConditionalButtons");
	EXPECT_THAT(Player.Words(), HasSubstr("First Supper"));

	// One ends while the shop asks.
	World::Find<PackageShopSection>()->ScrollController->JumpTo(4);
	Player.Run(.5f);
	Player.TapWords("<color=#ffffff>5900 원</color>");
	WaitForWords("Buy this for 5900", 1);
	User().GetConditionalPackage(UidOf("shop_package.level20"))->CloseTime = 1;
	Player.Tap("YesButton");
	EXPECT_THAT(Player.Words(), HasSubstr("This is no longer available"));
	EXPECT_EQ(Bought(), 0);
	PurchaseFlow::Start(*GameDataManager::GetData<GameData::ShopPackageInfoSpec>("shop_package.level50"), {});
	Player.ClosePopups();
	Player.Run(1);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("Halfway to Somewhere")));
	EXPECT_TRUE(Player.CanTap("ConditionalButtons"));
}

TEST_F(StoreTest, ThePassOfTheSeasonIsNoPackageForGrowing)
{
	Player.Arrive();
	PurchaseFlow::BuyMissionPass(*GameDataManager::GetData<GameData::ShopGrowthPackageInfoSpec>("shop_growth_package.mission"),
	                             {});
	Player.Picture("the pass");
	Player.Tap("YesButton");
	Player.Run(1);
	EXPECT_TRUE(User().SpecialMissionInfo && IsInForce(*User().SpecialMissionInfo));
	EXPECT_FALSE(User().HasPackage(0));
	EXPECT_THAT(Player.Words(), HasSubstr("Season Pass is yours"));
}

TEST_F(StoreTest, WhatARestoredReceiptUsedUpIsNoLongerOffered)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	Player.Run(1);
	phone.Unfinished["lantern.gem.1"] = "receipt";
	Enter();
	EXPECT_THAT(Player.Words(), Not(HasSubstr("120 red gems")));
	Player.ClosePopups();
	phone.Unfinished["lantern.package.first"] = "receipt";
	Enter(true);
	EXPECT_EQ(Parcels(), 2);
	EXPECT_TRUE(Player.CanTap("CompleteButton"));

	Player.ClosePopups();
	Player.Run(3);
	phone.Unfinished["lantern.growth.1"] = "receipt";
	Enter();
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("Growth II is yours"), Not(HasSubstr("Whatever was bought"))));
}

TEST_F(StoreTest, AReceiptWithoutAnAnswerHoldsBackNeitherItsMessageNorTheOthers)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	phone.Unfinished = {{"lantern.gem.1", "receipt"}, {"lantern.gem.2", "receipt"}, {"lantern.gem.3", "receipt"}};
	Player.BeforeAnswer = [this](const std::string &) { Player.Lost = Bought() == 1 || Bought() == 4 ? "/package/buy" : ""; };
	for(int visit = 0; visit < 2; ++visit) {
		PackageShopPopup::OpenShop(false);
		Player.Run(32);
		EXPECT_TRUE(Player.CanTap("BtnDone"));
	}
	// Which of them is left depends on the answers that former tests have lost.
	EXPECT_EQ(phone.Unfinished.size(), 1u);
}

TEST_F(StoreTest, AFreePackageIsClaimedAndTellsWhenItComesBack)
{
	Player.Arrive();
	Enter(true);
	Player.Tap("PurchaseButton", 1);
	Player.Run(2);
	EXPECT_EQ(Bought(), 1);
	EXPECT_EQ(Parcels(), 0);
	EXPECT_THAT(Player.Words(), ContainsRegex("[0-9]+ h left"));
}

TEST_F(StoreTest, EachKindOfWareHasItsOwnLines)
{
	Player.Arrive();
	const auto show = [&](const char *ware) {
		Player.ClosePopups();
		DBShopItem item;
		item.SetUid(UidOf(ware));
		item.SetMaxCount(1);
		const Ref<ShopItemPopup> popup = PopUp<ShopItemPopup>(item, Callback<>());
		Player.Run(.3f);
		return popup;
	};
	for(const char *ware :
	    {"shop.market.weapon.uncommon", "shop.black.relic.1.rare", "shop.market.antique.uncommon", "shop.market.iron.30"})
		EXPECT_THAT(show(ware)->ItemType->Text(), StartsWith("<color=#B56714>")) << ware;
	const auto gems = show("shop.market.bluegem.30");
	EXPECT_EQ(gems->ItemType->Text() + gems->Description->Text(), "");
	const auto book = RewardSlot::GetRewardItem(*GameDataManager::GetData<GameData::RewardItemInfoSpec>("reward.chosen_book.1"));
	EXPECT_EQ(show("shop.black.chosen_book.1")->Title->Text(), TavroSkillHelper::GetSkillInfo(book.Uid)->Name());

	User().CurrentCharacter()->SetRedGem(50);
	show("shop.black.mithril");
	Player.Tap("BuyButton");
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.shop.desc.buy.redgem.ask", 50)));
	EXPECT_EQ(Player.Asked["/shop/buyitem"], 0);
}

TEST_F(StoreTest, TheSpecialRewardOfAGrowthPackageComesByMail)
{
	Player.Arrive();
	Enter();
	Player.Tap("Prefab");
	Player.Tap("PurchaseButton");
	Player.Tap("YesButton");
	Player.Run(3);
	const int letters = Player.Hero().Mail.Mails().size(), checks = Player.Asked["/mail/list"];
	Player.Tap("RewardRight");
	Player.Run(1);
	EXPECT_EQ(Player.Hero().Mail.Mails().size(), letters + 1);
	EXPECT_EQ(Player.Asked["/mail/list"], checks + 1);
}

TEST_F(StoreTest, ThePathToTheMissionsUnfoldsTheTray)
{
	Player.Arrive();
	GoHome(Player);
	Player.Tap("FoldButton");
	Player.GoTo(SceneType::Combat);
	ShortCutManager::Instance()->MoveTo("lobby.mission");
	Player.WaitUntil(
	    "the missions", [&] { return Player.CanTap("DailyButton"); }, 10);
}

struct StoreOffline : StoreTest, WithParamInterface<bool> {};

TEST_P(StoreOffline, OnlyWhatWasPaidForNeedsANewSignIn)
{
	if(GetParam())
		Player.Phone();
	Player.Arrive();
	Enter();
	Player.Lost = "/package/buy";
	Device::Get().IsNetworkReachable = false;
	Player.Tap("PurchaseButton");
	Player.WaitUntil("the message", [&] { return Player.CanTap("BtnDone"); });
	Device::Get().IsNetworkReachable = true;
	Player.Tap("BtnDone");
	Player.Run(3);
	EXPECT_TRUE(Player.CanTap("PackageTab"));

	Device::Get().IsNetworkReachable = false;
	BuyGems();
	Player.Tap("BtnDone");
	Player.WaitForScene(SceneType::Login);
}

INSTANTIATE_TEST_SUITE_P(ADesktopAndAPhone, StoreOffline, Bool());

TEST_F(StoreTest, AReceiptThatTheStoreFailedToFinishPaysOnlyOnce)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	const int letters = Player.Hero().Mail.Mails().size();
	PackageShopPopup::OpenShop(false);
	Player.Run(1);
	phone.Failures["StoreV2.transactionFinish"] = int(ResultCode::StoreV2VaxiFinishFail);
	Player.Tap("PurchaseButton", 1);
	Press({"YesButton"});
	EXPECT_EQ(phone.Unfinished.size(), 1u);

	Player.ClosePopups();
	PackageShopPopup::OpenShop(false);
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/package/buy"], 2);
	EXPECT_EQ(Player.Hero().Mail.Mails().size(), letters + 1);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("Whatever was bought")));
	Press({"BtnDone"});
	EXPECT_THAT(phone.Unfinished, IsEmpty()) << "the store would never sell it again";

	// The line repeats a request whose answer it has lost.
	Player.Refusals["/package/buy"] = ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_DUPLICATE;
	BuyGems();
	EXPECT_THAT(Player.Words(), HasSubstr("already been delivered"));
	EXPECT_THAT(phone.Unfinished, IsEmpty());
}

} // namespace
} // namespace Tavro
