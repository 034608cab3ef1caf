#include "EndToEnd/Overhear.h"
#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Skills.h"
#include "Players/Visits/Town.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/TerritorySceneRoot.h"
#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Missions/MissionPopup.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Fill.h"
#include "Rules/Attendance.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace Protocol;
using namespace std::chrono_literals;
using testing::HasSubstr, testing::Not;

struct TerritoryTest : VisitTest {
	static float Angle() { return TerritorySceneRoot::Instance->Angle(); }
	static bool IsOpen(const char *popup) { return UIManager::Instance()->IsPopupOpened(popup); }
	void WaitFor(const char *control)
	{
		Player.WaitUntil(control, [=, this] { return Player.CanTap(control); });
	}
	/// Closes a popup, unless a second tap has done so already.
	void PutAway(const char *popup = "ItemAcquirementPopup")
	{
		Player.Run(1);
		if(IsOpen(popup))
			Player.PressBackKey();
		Player.Run(1);
	}
	static constexpr auto Refused = Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH;
	static constexpr float Right = 19.306f;
};

TEST_F(TerritoryTest, ItGreetsOnceADayAndTurnsUnderTheFinger)
{
	Player.Arrive();
	Player.GoTo(SceneType::Lobby);
	Player.Drag({800, 1640}, {300, 1640});
	EXPECT_EQ(Angle(), 0);
	GoHome(Player);
	Player.Run(1.5f);
	EXPECT_FLOAT_EQ(Angle(), -Right);
	EXPECT_FALSE(TerritorySceneRoot::Instance->Greeting->IsActiveSelf()) << "every screen that covers it would bring it back";

	Player.Drag({600, 1640}, {520, 1640});
	Player.Run(3.5f);
	EXPECT_FLOAT_EQ(Angle(), -Right) << "too short a drag";
	const Vec2 shop = Player.Find("ShopButton")->ScreenArea().Center();
	Player.Drag(shop, shop - Vec2{120, 0});
	Player.Run(3.5f);
	EXPECT_FLOAT_EQ(Angle(), Right);
	EXPECT_FALSE(IsOpen("ShopPopup"));
	Player.Drag({300, 480}, {700, 260});
	Player.Run(3.5f);
	EXPECT_FLOAT_EQ(std::abs(Angle()), Right) << "let go over the menu";

	const auto comeAgain = [this] {
		Player.GoTo(SceneType::Combat);
		Player.GoTo(SceneType::Lobby);
		return Angle();
	};
	EXPECT_FLOAT_EQ(comeAgain(), -Right);
	DeviceClock::Advance(24h);
	EXPECT_EQ(comeAgain(), 0);
}

TEST_F(TerritoryTest, AGuideShowsTheOtherHalf)
{
	Player.Arrive([](StandIn::Hero &hero) {
		for(Protocol::TutorialProcess &guide : *hero.State.MutableTutorialProcesses())
			guide.SetDone(guide.Uid() != UidOf("guide_tutorial.lobby.welcome"));
	});
	Player.GoTo(SceneType::Lobby);
	for(const char *words : {"This is home", "beyond the fire"}) {
		Player.Run(4);
		EXPECT_THAT(Player.Words(), HasSubstr(words));
		Player.TapAt({540, 960});
	}
	WaitFor("TowerButton");
}

TEST_F(TerritoryTest, EveryDoorLeadsToItsScreen)
{
	Player.Arrive();
	for(const auto &[button, popup] :
	    std::initializer_list<std::pair<const char *, const char *>>{{"InnButton", "League"},
	                                                                 {"ShopButton", "ShopPopup"},
	                                                                 {"BlackSmithButton", "BlackSmithPopup"},
	                                                                 {"RefineryButton", "RefineryPopup"},
	                                                                 {"WarehouseButton", "WarehousePopup"},
	                                                                 {"TowerButton", "LaboratoryPopup"},
	                                                                 {"SkillLabButton", "TrainingCampPopup"},
	                                                                 {"ArcheologyButton", "ArcheologyLabPopup"},
	                                                                 {"HallOfBindingButton", "HallOfBindingPopup"},
	                                                                 {"MissionButton", "MissionPopup"},
	                                                                 {"AchievementButton", "AchievementPopup"},
	                                                                 {"AttendanceButton", "AttendanceRewardSelectPopup"},
	                                                                 {"CollectionButton", "CollectionPopup"},
	                                                                 {"MailBoxButton", "MailboxPopup"},
	                                                                 {"FriendButton", "FriendListPopup"},
	                                                                 {"SettingButton", "GameSettingPopup"}}) {
		EnterFacility(Player, button);
		Player.Run(.5f);
		EXPECT_TRUE(IsOpen(popup)) << button;
	}
}

TEST_F(TerritoryTest, WhatIsLockedSaysSo)
{
	Player.Arrive([](StandIn::Hero &hero) {
		const auto *first = GameDataManager::GetDataList<GameData::ChapterInfoSpec>()[0];
		const uint64_t stage = UidOf("adventure_stage.chapter1.1");
		DBSchema::DBParty &party = *hero.State.MutableParty();
		party.SetChapterUid(first->Uid());
		party.SetDungeonUid(first->AdventureDungeonUid());
		party.SetStageUid(stage);
		DBSchema::DBAdventure &adventure = *hero.State.MutableAdventure();
		adventure.SetMaxChapterUid(first->Uid());
		adventure.SetMaxDungeonUid(first->AdventureDungeonUid());
		adventure.SetMaxStageUid(stage);
		for(Protocol::SettingItem &item : *hero.State.MutableSettingItems())
			if(item.Key().starts_with("game_lock."))
				item.SetValue(0);
	});
	const auto expectNotice = [this](Key notice) {
		Player.Run(.3f);
		EXPECT_THAT(Player.Words(), HasSubstr(TextDataManager::GetText(notice)));
		EXPECT_FALSE(UIManager::Instance()->ModalOpened());
	};
	Player.Tap("AutoHuntingButton");
	expectNotice("lang.autohunting.desc.button.block");
	EnterFacility(Player, "ShopButton");
	expectNotice("lang.shop.desc.button.block");
	EnterFacility(Player, "MissionButton");
	expectNotice("lang.mission.desc.button.block");
}

TEST_F(TerritoryTest, MissionsGiveMedalsAndMedalsGiveRewards)
{
	Player.Arrive(DoSomeMissions);
	EnterFacility(Player, "MissionButton");
	Player.Tap("RewardRight");
	Player.Run(.5f);
	EXPECT_TRUE(IsOpen("RewardDetailPopup")) << "without the pass";
	EXPECT_EQ(Player.Asked["/mission/medalreward"], 0);
	PutAway("RewardDetailPopup");
	Player.DoubleTap("ReceiveAllButton");
	PutAway();
	EXPECT_EQ(Player.Asked["/mission/medalreward"], 1);
	EXPECT_EQ(User().MissionReward->RewardUids().size(), 3);
	EXPECT_FALSE(Player.CanTap("ReceiveAllButton"));
	EXPECT_FALSE(IsLit(RedDotTag::MissionRewardItem));

	Player.Tap("PurchaseButton");
	Player.Tap("YesButton");
	Player.Tap("ReceiveAllButton");
	Player.Run(1);
	EXPECT_EQ(User().MissionReward->RewardSpecialUids().size(), 3);
	EXPECT_TRUE(IsLit(RedDotTag::Mail));

	Player.Tap("DailyButton");
	Player.Refusals["/mission/reward"] = Refused;
	Player.Tap("ReceiveButton");
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	for(int i = 0; i < 2; ++i) {
		Player.Tap("ReceiveButton");
		Player.Run(.5f);
	}
	EXPECT_EQ(User().MissionReward->MedalCount(), 290u);
	EXPECT_FALSE(IsLit(RedDotTag::MissionRewardDaily));
	Player.Tap("MoveButton", 1);
	Player.WaitUntil(
	    "the place of the mission", [] { return IsOpen("RefineryPopup"); }, 3);

	for(const auto &[span, text] :
	    {std::pair(48h + 1min, "3 d"), std::pair(48h + 0min, "2 d"), std::pair(3h + 10min, "4 h"), std::pair(45min, "1 h")})
		EXPECT_EQ(MissionExpireAlertPopup::ApproximateTime(span), text);
}

TEST_F(TerritoryTest, GrowthRewardsAreTakenPackageByPackage)
{
	Player.Arrive();
	EnterFacility(Player, "PackageShopButton");
	Player.TapWords(TextDataManager::GetText("lang.shop.growth.package"));
	const int64_t gems = User().CurrentBlueGem();
	Player.Tap("RewardLeft");
	PutAway();
	EXPECT_EQ(User().CurrentBlueGem(), gems + 50);
	Player.Tap("PurchaseButton");
	Player.Tap("YesButton");
	Player.Tap("ReceiveAllButton");
	PutAway();
	EXPECT_EQ(User().PackageLevelGrowthInfo->RewardUids().size(), 8);
	EXPECT_EQ(User().PackageLevelGrowthInfo->SpecialRewardUids().size(), 8);
	EXPECT_FALSE(Player.CanTap("ReceiveAllButton"));
	EXPECT_FALSE(IsLit(RedDotTag::PackageLevelReward));
	EXPECT_TRUE(IsLit(RedDotTag::PackageLevelReward2));
	// The fight behind the shop goes on.
	Player.Hero().State.MutableCharacter()->SetLevel(70);
	WaitForWords("Level 70", 60);
}

TEST_F(TerritoryTest, AchievementsPayStepByStep)
{
	Player.Arrive();
	EXPECT_TRUE(IsLit(RedDotTag::Achievement));
	EnterFacility(Player, "AchievementButton");
	const int64_t gems = User().CurrentBlueGem();
	Player.Tap("SlotButton");
	Player.Run(.5f);
	EXPECT_EQ(User().CurrentBlueGem(), gems + 30);
	for(int step = 0; step < 9 && IsLit(RedDotTag::Achievement); ++step) {
		Player.Tap("ReceiveAll");
		Player.Run(.5f);
	}
	EXPECT_FALSE(IsLit(RedDotTag::Achievement));
	EXPECT_FALSE(Player.Find("ReceiveAll")->Get<Button>()->Interactable);
	EXPECT_THAT(Player.Words(), HasSubstr("Reach level 80"));
}

TEST_F(TerritoryTest, ANewDayBringsTheCalendarAndThenTheSpoils)
{
	Player.Arrive([](StandIn::Hero &hero) { StayAway(hero, 4, 1); });
	WaitFor("ContinueButton");
	EXPECT_TRUE(IsLit(RedDotTag::Attendance));
	const int64_t gems = User().CurrentBlueGem();
	Player.DoubleTap("ContinueButton");
	WaitFor("ReceiveButton");
	EXPECT_EQ(User().CurrentBlueGem(), gems - 50);
	EXPECT_EQ(GetLastSuccessfulAttendanceDay(*User().Attendance), 6u);
	Player.Tap("RewardSlot", 3);
	PutAway();
	EXPECT_EQ(User().CurrentBlueGem(), gems) << "the gems of the fourth day";
	Player.Tap("ReceiveButton");
	PutAway();
	EXPECT_FALSE(IsLit(RedDotTag::Attendance));
	EXPECT_FALSE(IsOpen("AutoHuntingRewardPopup"));

	Player.Tap("CloseButton");
	WaitFor("CollectButton");
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("9 h 12 min"), Not(HasSubstr("0 d"))));
	EXPECT_NE(UIManager::Instance()->GetModalOpened<AutoHuntingRewardPopup>()->RelicText->Text(), "0") << "the skills";
	Player.DoubleTap("CollectButton");
	Player.Run(1.5f);
	EXPECT_FALSE(UIManager::Instance()->ModalOpened());
	EXPECT_FALSE(User().IdleAdventure);
}

TEST_F(TerritoryTest, HuntsGetDearerUntilNoneIsLeft)
{
	Player.Arrive([](StandIn::Hero &hero) {
		hero.State.MutableAdventure()->SetAutoHuntingResetTimestamp(TavroTime::UtcNowULong() + 24 * 3'600'000 + 60'000);
		hero.State.MutableAdventure()->SetAutoHuntingPersonalUseCount(9);
	});
	EXPECT_TRUE(IsLit(RedDotTag::RapidCombatAvailable));
	const int64_t gems = User().CurrentBlueGem();
	Player.Tap("AutoHuntingButton");
	Player.Tap("SerialBossToggle");
	EXPECT_FALSE(IsLit(RedDotTag::RapidCombatAvailable));
	EXPECT_THAT(Player.Words(), HasSubstr("24:00:"));
	Player.DoubleTap("AutoHuntingButton");
	Player.Tap("CollectButton");
	EXPECT_EQ(User().CurrentBlueGem(), gems - 80);
	Player.Tap("AutoHuntingButton");
	Player.Run(.5f);
	EXPECT_FALSE(Player.CanTap("AutoHuntingButton"));
	EXPECT_THAT(Player.Words(), HasSubstr(TextDataManager::GetText("lang.toast.autohunting.count.none")));
}

TEST_F(TerritoryTest, ShopsSellWhatIsLeftAndAreFilledAnew)
{
	Player.Arrive();
	Player.Refusals["/shop/itemlist"] = Refused;
	EnterFacility(Player, "ShopButton");
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.Tap("RefreshButton");
	Player.Run(1);
	EXPECT_FALSE(Player.CanTap("CombatButton"));
	EXPECT_TRUE(IsLit(RedDotTag::FreeShop));
	const uint64_t iron = User().GetItemCount(UidOf("item.stone.iron"));
	Player.Tap("RewardSlot", 1);
	Player.Refusals["/shop/buyitem"] = Refused;
	Player.Tap("BuyButton");
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.DoubleTap("BuyButton");
	PutAway();
	EXPECT_EQ(Player.Asked["/shop/buyitem"], 2);
	EXPECT_EQ(User().GetItemCount(UidOf("item.stone.iron")), iron + 30);

	// Gems are spent only after a confirmation.
	Player.Tap("AncientTab");
	Player.Tap("BlackMarketTab");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("Digger's Note")));
	const int64_t gems = User().CurrentBlueGem();
	Player.Tap("RewardSlot", 8);
	for(const char *answer : {"BtnDualNo", "BtnDualYes"}) {
		Player.Run(.5f);
		EXPECT_EQ(User().CurrentBlueGem(), gems);
		Player.Tap("BuyButton");
		Player.Tap(answer);
	}
	PutAway();
	EXPECT_EQ(User().CurrentBlueGem(), gems - 900);
	Player.Tap("RewardSlot", 8);
	Player.Run(.3f);
	EXPECT_FALSE(IsOpen("ShopItemPopup")) << "sold out";

	const auto restock = [&] {
		Player.Tap("RefreshButton");
		Player.Tap("ResetButton");
	};
	// The next price is not known until there is a new list.
	Player.Refusals["/shop/itemlist"] = Refused;
	restock();
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.Tap("RefreshButton");
	for(int paid = 1; paid < 5; ++paid)
		restock();
	Player.Tap("RefreshButton");
	Player.Run(.5f);
	EXPECT_FALSE(IsOpen("ShopResetPopup"));
	EXPECT_EQ(User().CurrentBlueGem(), gems - 900 - 300);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("Sold Out")));

	// The next day's goods come although the last list was refused.
	Player.Refusals["/shop/itemlist"] = Refused;
	Player.Tap("ArenaTab");
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	const int lists = Player.Asked["/shop/itemlist"];
	DeviceClock::Advance(24h);
	Player.WaitUntil(
	    "the next list", [&] { return Player.Asked["/shop/itemlist"] > lists; }, 5);
	PutAway("ShopPopup");
	EXPECT_TRUE(Player.CanTap("CombatButton"));
}

TEST_F(TerritoryTest, RedDotsFollowTheRecords)
{
	Player.Arrive();
	UserManager &user = User();
	RedDotManager &dots = *RedDotManager::Instance();
	for(const RedDotTag tag : {RedDotTag::BetterWeapon, RedDotTag::Warehouse, RedDotTag::NewAntique, RedDotTag::UpgradableRelic,
	                           RedDotTag::BindingStoneUpgradable, RedDotTag::Attendance, RedDotTag::PackageLevelReward})
		EXPECT_TRUE(IsLit(tag)) << NamesOf<RedDotTag>().NameOf(int(tag));
	EXPECT_FALSE(IsLit(RedDotTag::PackageLevelReward3));

	// Explorations end without a message from the server.
	const auto exploration = std::make_shared<DBExploration>();
	exploration->SetProcess("Process");
	exploration->SetEndTimestamp(TavroTime::UtcNowULong() + 2'000);
	user.Explorations = {exploration};
	dots.CheckExplorations();
	EXPECT_FALSE(IsLit(RedDotTag::ExplorationReward));
	Player.Run(2.2f);
	EXPECT_TRUE(IsLit(RedDotTag::ExplorationReward));

	// A day and twenty minutes do not count as the last hour.
	user.InstanceBastions.clear();
	for(const auto &[minutes, isUrgent] : {std::pair(24 * 60 + 20, false), std::pair(20, true)}) {
		const auto open = [&, minutes = minutes]<class T>(RecordList<T> &settings) {
			settings.clear();
			for(const auto *chapter : GameDataManager::GetDataList<GameData::ChapterInfoSpec>()) {
				const auto setting = std::make_shared<T>();
				setting->SetChapterUid(chapter->Uid());
				setting->SetEndTimestamp(TavroTime::UtcNowULong() + minutes * 60'000ull);
				settings.push_back(setting);
			}
		};
		open(user.InstanceChapters);
		open(user.InstanceMines);
		dots.CheckWorldmap();
		EXPECT_EQ(IsLit(RedDotTag::WorldInstanceWithInOneHour), isUrgent);
		EXPECT_FALSE(IsLit(RedDotTag::WorldInstanceChapter));
	}
}

TEST_F(TerritoryTest, ABoughtBookMayHintAtSuccessionAndMithrilIsReported)
{
	Player.Phone();
	Player.Arrive([&](StandIn::Hero &hero) { Study(Player, hero); });
	EnterFacility(Player, "ShopButton");
	Player.Tap("DimensionTab");
	Player.Run(1);
	// The purchase includes a better copy of an enhanced skill.
	Player.Net.Serve(Player.Server.Address() + "/api/shop/buyitem", [&](const WebRequest &request) {
		WebAnswer answer = Player.Server.Serve(request);
		Protocol::ResMultiItems envelope;
		envelope.ParseFromString(FromWebText(answer.Body).value());
		for(Protocol::Response &response : *envelope.MutableResponses())
			if(response.HasShopBuyItem())
				*response.MutableShopBuyItem()->AddSkills() = *Player.Hero().State.Skills().rbegin();
		answer.Body = ToWebText(envelope.SerializeAsString());
		return answer;
	});
	// The first one is free.
	Player.Tap("RewardSlot", 1);
	Player.Tap("BuyButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.skill.succession.info")));
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::FirstMithrilPurchase));
}

TEST_F(TerritoryTest, MedalsAreClaimedStepByStepAndMithrilIsReported)
{
	Player.Phone();
	Player.Arrive(DoSomeMissions);
	EnterFacility(Player, "MissionButton");
	const auto claims = Overhear<ReqMissionMedalReward>(Player);
	Press({"PurchaseButton", "YesButton"});
	Player.Run(3);
	const auto rowOf = [](int step) { return UidOf("mission_reward.season1.", step); };
	for(int place = 0; place < 3 && !User().CheckAnalyticHappened(AnalyticEvent::MithrilComplete); ++place) {
		Player.Tap("RewardRight", place);
		Player.Run(1);
	}
	ASSERT_FALSE(claims->empty());
	EXPECT_TRUE(claims->back().IsSpecial());
	EXPECT_EQ(claims->back().MedalRewardUid(), rowOf(3));
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::MithrilComplete));

	Player.Tap("RewardLeft", 1);
	Player.Run(1);
	EXPECT_FALSE(claims->back().IsSpecial());
	EXPECT_EQ(User().MissionReward->RewardUids().size(), 2);
	EXPECT_TRUE(UIManager::Instance()->IsPopupOpened("ItemAcquirementPopup"));
}

TEST_F(TerritoryTest, ANewSeasonIsAnnouncedOnce)
{
	Player.Arrive(
	    [](StandIn::Hero &hero) { hero.State.MutableMissionReward()->SetStartTimestamp(TavroTime::UtcNowULong() - 1); });
	Player.GoTo(SceneType::Lobby);
	Player.WaitUntil("the season's notice", [&] { return Player.CanTap("MoveButton"); });
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.mission.season.start")));
	EXPECT_EQ(SettingManager::Instance().CharacterData()->MissionRewardDbId, User().MissionReward->Dbid());
	EXPECT_FALSE(User().NeedNewMissionAlert);
}

} // namespace
} // namespace Tavro
