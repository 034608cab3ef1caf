#include "EndToEnd/VisitTest.h"
#include "Players/BarePlayer.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/World.h"

#include "Client/Managers/RedDotManager.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/UI/Packages/GemShopSection.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/World/MysteryBox.h"
#include "Client/UI/World/WorldmapChapter.h"
#include "Engine/Objects/World.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using testing::AllOf, testing::HasSubstr, testing::Not;

/// An idle game is left running: what happens without the player must reach it all the same.
struct NewDayTest : VisitTest {
	static constexpr uint64_t Day = 24 * 3'600'000;

	void WaitForTomorrow()
	{
		const uint64_t left = Day - TavroTime::UtcNowULong() % Day;
		DeviceClock::Advance(std::chrono::milliseconds(left - 5'000));
		Player.Run(5);
		EXPECT_LT(TavroTime::UtcNowULong() % Day, Day / 2);
	}
	void OpenDungeons()
	{
		for(const auto &[place, chapter] : {std::pair("MythrilDungeon", 1), std::pair("InstanceDungeon", 2)}) {
			GoToPlace(Player, place, chapter);
			Player.Tap("OkButton");
			Player.Run(.6f);
		}
	}
	/// Boxes on the map, and those with a hint.
	static std::pair<size_t, size_t> Boxes()
	{
		std::pair<size_t, size_t> count;
		for(const Ref<MysteryBox> &box : World::FindAll<MysteryBox>())
			if(box->Box()) {
				++count.first;
				count.second += box->TouchGuide->IsActive();
			}
		return count;
	}
};

TEST_F(NewDayTest, EverythingOfTheDayIsRenewedWhileThePlayerStays)
{
	Player.Arrive([](StandIn::Hero &hero) {
		DoSomeMissions(hero);
		hero.State.MutableAdventure()->SetAutoHuntingPersonalUseCount(10);
		hero.State.MutablePackageGemInfo()->SetGemFreeDailyGet(true);
		hero.State.MutablePackageGemInfo()->SetGemFreeDailyResetTimestamp((TavroTime::UtcNowULong() / Day + 1) * Day);
		for(DBMysteryBox &box : *hero.State.MutableMysteryBoxes())
			box.SetComplete(box.Index() > 0);
	});
	OpenDungeons();
	EXPECT_EQ(Boxes(), std::pair(size_t(1), size_t(1)));
	Player.GoTo(SceneType::Combat);
	Player.GoTo(SceneType::World);
	Player.Run(1);
	EXPECT_EQ(Boxes(), std::pair(size_t(1), size_t(0))) << "the hint is shown once a day";

	EnterFacility(Player, "MissionButton");
	Player.Tap("DailyButton");
	Player.Run(.5f);
	const uint32_t medals = User().MissionReward->MedalCount();
	WaitForTomorrow();
	// Yesterday's mission can't be claimed any more, and the answer brings today's.
	Player.Tap("ReceiveButton");
	Player.Run(.5f);
	EXPECT_FALSE(World::Find<RewardToastPopup>());
	EXPECT_FALSE(Player.CanTap("ReceiveButton"));
	EXPECT_EQ(User().MissionReward->MedalCount(), medals);
	EXPECT_FALSE(IsLit(RedDotTag::MissionRewardDaily));
	EXPECT_THAT(Player.Words(), HasSubstr("24 h left"));
	Player.Picture("missions");

	PackageShopPopup::OpenShop(false);
	Player.Run(1);
	const int64_t gems = User().CurrentBlueGem();
	Player.Tap("PurchaseButton");
	Player.Run(2);
	EXPECT_EQ(User().CurrentBlueGem(), gems + 30);

	// The next won stage brings the hunts to the open offer.
	Player.GoTo(SceneType::Combat);
	Player.Tap("AutoHuntingButton");
	Player.Run(.5f);
	Player.WaitUntil("today's hunts", [&] { return Player.CanTap("AutoHuntingButton"); });
	EXPECT_TRUE(IsLit(RedDotTag::RapidCombatAvailable));
	EXPECT_THAT(Player.Words(), HasSubstr("Resets in 23:5"));
	Player.Picture("hunt");

	// The dungeons of the noon have closed after twelve hours.
	DeviceClock::Advance(std::chrono::minutes(2));
	Player.GoTo(SceneType::World);
	Player.Run(1);
	EXPECT_EQ(Boxes(), std::pair(size_t(5), size_t(1)));
	EXPECT_TRUE(IsLit(RedDotTag::WorldInstanceChapter));
	Player.Picture("map");
	OpenDungeons();
	EXPECT_FALSE(IsLit(RedDotTag::WorldInstanceChapter));
}

TEST_F(NewDayTest, AnOpenMarketSellsTheNewGoods)
{
	Player.Arrive([](StandIn::Hero &hero) { hero.State.AddInstanceRifts()->SetDbid("D1"); });
	EnterFacility(Player, "ShopButton");
	Press("RefreshButton");
	WaitForTomorrow();
	Player.Run(3);
	EXPECT_THAT(Player.Words(), HasSubstr("Restocks in 24 h"));
	Player.Tap("RewardSlot", 1);
	Player.Tap("BuyButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("Items Received"));
	EXPECT_TRUE(User().GetLastRift()) << "the new day's dungeons came without the rift";
}

TEST_F(NewDayTest, AnOpenGemShopHasTheNewFreeGems)
{
	Player.Arrive([](StandIn::Hero &hero) {
		hero.State.MutablePackageGemInfo()->SetGemFreeDailyGet(true);
		hero.State.MutablePackageGemInfo()->SetGemFreeDailyResetTimestamp((TavroTime::UtcNowULong() / Day + 1) * Day);
	});
	PackageShopPopup::OpenShop(false);
	Player.Run(1);
	const Ref<GemGoodsItem> free = World::FindAll<GemGoodsItem>().at(0);
	EXPECT_TRUE(free->AlreadyPurchased->IsActive());
	WaitForTomorrow();
	Player.WaitUntil("the new gems", [&] { return free->PurchaseButton->IsActive(); });
}

TEST_F(NewDayTest, AnOpenWindowShowsTheNewDay)
{
	Player.Arrive([](StandIn::Hero &hero) {
		StayAway(hero, 4, 0);
		hero.State.MutableCharacter()->SetMithrilLimitCount(5);
		hero.State.MutableCharacter()->SetMithrilLimitResetTimestamp(int64_t((TavroTime::UtcNowULong() / Day + 3) * Day));
		auto &subscription = *hero.State.MutablePackageSubscriptionInfo()->AddSubscriptionInfo();
		subscription.SetUid(GameDataManager::GetDataList<GameData::ShopSubscriptionInfoSpec>()[0]->Uid());
		subscription.SetEt(TavroTime::UtcNowULong() + 20 * Day);
	});
	Player.WaitUntil("the calendar", [&] { return Player.CanTap("ReceiveButton"); });
	const auto midnight = [] { return (TavroTime::UtcNowULong() / Day + 1) * Day; };
	const auto gifts = [this]() -> auto &
	{
		return Player.Hero().State.MutablePackageSubscriptionInfo()->MutableSubscriptionInfo()->at(0);
	};
	const struct {
		std::function<void()> Open;
		const char *Yesterday, *Today;
	} windows[] = {{[] {}, "Days in a row: 5", "Days in a row: 6"},
	               {[&] {
		                Player.Tap("CollectButton");
		                Player.Run(2);
		                Player.Hero().State.MutableAdventure()->SetAutoHuntingPersonalUseCount(10);
		                Player.WaitUntil("the used hunts",
		                                 [] { return User().CurrentAdventure->AutoHuntingPersonalUseCount() == 10; });
		                Press("AutoHuntingButton");
		                Press("InfoButton");
	                },
	                "Left for You | 0/2", "Left for You | 2/2"},
	               {[&] {
		                GoToPlace(Player, "MythrilDungeon", 1);
		                Press("OkButton");
		                GoToPlace(Player, "MythrilDungeon", 1);
		                // The reward's own window tells of the week, too.
		                Press({"EnterButton", "MainReward"});
	                },
	                "Mithril this week: 5/", "Mithril this week: 0/"},
	               {[&] {
		                EnterFacility(Player, "FriendButton");
		                Press("BatchProcessButton");
	                },
	                "Received today: 2/30", "Received today: 0/30"},
	               {[&] {
		                Player.Hero().State.MutableMissionReward()->SetEndTimestamp(midnight());
		                EnterFacility(Player, "MissionButton");
	                },
	                "24 d left", "28 d left"},
	               {[&] {
		                PackageShopPopup::OpenShop(true);
		                Player.Run(1);
		                Press("PurchaseButton", 1);
	                },
	                "Sold out | Bought: 1/1", "Free | Bought: 0/1"},
	               {[&] {
		                PackageShopPopup::OpenShop(false);
		                Press("MonthlyTab");
	                },
	                "14 d left", "13 d left"},
	               {[&] {
		                EnterArena(Player);
		                Press("HallOfHonorButton");
	                },
	                "Days left in the season: 6", "Days left in the season: 5"},
	               {[&] {
		                EnterArena(Player);
		                Press("BattleRecordButton");
	                },
	                "Days left in the season: 5", "Days left in the season: 4"},
	               {[&] {
		                DBMail letter;
		                letter.SetTitle("Until tomorrow");
		                letter.SetDeleteTimestamp(midnight() + 20'000);
		                *Player.Hero().Mail.MutableMails() = {&letter, &letter + 1};
		                gifts().SetRt(midnight() + Day / 2);
		                EnterFacility(Player, "MailBoxButton");
	                },
	                "Until tomorrow", "No letters today."},
	               {[&] {
		                Player.Hero().Mail.MutableMails()->Clear();
		                gifts().SetRt(midnight());
		                EnterFacility(Player, "MailBoxButton");
	                },
	                "No letters today.", "Your daily share"},
	               {[&] {
		                DeviceClock::Advance(std::chrono::milliseconds(Day));
		                EnterArena(Player);
		                Press("HallOfHonorButton");
	                },
	                "Days left in the season: 1", "Days left in the season: 7"}};
	for(const auto &window : windows) {
		window.Open();
		EXPECT_THAT(Player.Words(), HasSubstr(window.Yesterday));
		WaitForTomorrow();
		WaitForWords(window.Today, 60);
		EXPECT_THAT(Player.Words(), Not(HasSubstr(window.Yesterday)));
		Player.ClosePopups();
	}
}

TEST_F(NewDayTest, LettersThatWereRefusedAtMidnightComeALittleLater)
{
	Player.Arrive();
	EnterFacility(Player, "MailBoxButton");
	Player.Refusals["/mail/list"] = Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH;
	const int before = Player.Asked["/mail/list"];
	WaitForTomorrow();
	Player.Run(70);
	EXPECT_EQ(Player.Asked["/mail/list"], before + 1);
	EXPECT_FALSE(Player.CanTap("BtnDone")) << "the player asked for nothing";
	Player.Refusals.clear();
	Player.Hero().Mail.AddMails()->SetTitle("A new day");
	DeviceClock::Advance(std::chrono::minutes(10));
	WaitForWords("A new day", 5);
}

TEST_F(NewDayTest, ASeasonWithoutASuccessorIsAskedForOnce)
{
	Player.Arrive();
	for(const char *window : {"HallOfHonorButton", "BattleRecordButton"}) {
		EnterArena(Player);
		Press(window);
		User().MyArenaInfo->SetArenaEndTimestamp(TavroTime::UtcNowULong());
		// The answer has no new season.
		Player.Refusals["/arena/info"] = Protocol::ResponseInfo::ER_OK;
		const int before = Player.Asked["/arena/info"];
		Player.Run(150);
		EXPECT_EQ(Player.Asked["/arena/info"], before + 1) << window;
		Player.Refusals.clear();
		Player.ClosePopups();
	}
}

TEST_F(NewDayTest, AnEndedSeasonPaysNothingAndClaimsNothing)
{
	Player.Arrive([](StandIn::Hero &hero) {
		DoSomeMissions(hero);
		hero.State.MutableMissionReward()->SetEndTimestamp((TavroTime::UtcNowULong() / Day + 1) * Day);
	});
	EnterFacility(Player, "MissionButton");
	// The notice that it ends soon.
	Player.Run(1);
	Player.PressBackKey();
	Player.WaitUntil("the track", [&] { return Player.CanTap("ReceiveAllButton"); });
	DeviceClock::Advance(std::chrono::milliseconds(Day - TavroTime::UtcNowULong() % Day));
	Press("ReceiveAllButton");
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("28 d left"), Not(HasSubstr(Lang("lang.toast.league.reward.get")))));
}

TEST_F(NewDayTest, AnOpenGateLeadsToTheNewDungeon)
{
	Player.Arrive();
	OpenDungeons();
	GoToPlace(Player, "InstanceDungeon", 2);
	DeviceClock::Advance(std::chrono::hours(13));
	Press({"ChallengeButton", "BtnDone"});
	// Nothing follows it until the chapter opens another.
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.mission.season.end")));
	Player.ClosePopups();

	for(auto &[id, hero] : Player.Server.Game.Ledger.Heroes)
		for(DBInstanceWorldBoss &boss : *hero.State.MutableInstanceWorldBosses())
			boss.SetComplete(true);
	GoToPlace(Player, "BossDungeon");
	WaitForTomorrow();
	Press("ChallengeButton");
	EXPECT_THAT(Player.Words(), HasSubstr("24 h left"));
	Player.ClosePopups();

	GoToPlace(Player, "LabyrinthDungeon");
	WaitForTomorrow();
	Press("ChallengeButton");
	EXPECT_THAT(Player.Words(), HasSubstr("The dungeon is closed."));
	Press("BtnDone");
	EnterDungeon(Player);
}

TEST_F(NewDayTest, ASleepingDevicePaysLikeAnAbsence)
{
	Player.Arrive();
	const auto isPaid = [this] { return Player.Hero().Results.empty(); };
	Player.Run(60);
	const int64_t gold = User().CurrentGold();
	Player.Run(60);
	const int64_t usual = User().CurrentGold() - gold;
	DeviceClock::Advance(std::chrono::hours(1));
	Player.Run(60);
	Player.WaitUntil("the pay", isPaid);
	// Without the player a minute brings one stage, with him two or three.
	EXPECT_GT(User().CurrentGold() - gold, usual * 15);
}

TEST_F(NewDayTest, WhatAPartyDoesReachesEachMember)
{
	Player.Arrive();
	BarePlayer friendly{Player.Server};
	StandIn::Hero &captain = friendly.Begin("Corvin", "Corvin");
	captain.State.MutablePartyInstance()->SetDangerGrade(7);
	captain.State.MutableParty()->SetChapterUid(User().AdventureChapterUid);
	captain.State.MutableParty()->SetDungeonUid(User().AdventureDungeonUid);
	captain.State.MutableParty()->SetStageUid(User().AdventureStageUid);
	Protocol::ReqPartyJoin join;
	join.SetCharacterId(User().CharacterId);
	join.SetPartyId(captain.PartyId());
	NetworkManager::Instance().SendRequest(join);
	Player.Run(5);
	Player.GoTo(SceneType::World);
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.instance.danger.point", 7)));

	Protocol::ReqInstanceCloseAndOpen open;
	open.SetCharacterId(captain.Id());
	open.SetChapterUid(UidOf("chapter.2"));
	open.set_instancedungeontype(GameData::DCT_Chapter);
	friendly.Ask(open);
	Protocol::ReqAdventureAutoHuntingStart hunt;
	hunt.SetCharacterId(captain.Id());
	friendly.Ask(hunt);
	Player.WaitUntil("the captain's dungeon", [] {
		return WorldSceneRoot::Instance->ChapterNodes[1]->Below<InstanceDungeon>()->State() == InstanceDungeonStage::Open;
	});
	Player.GoTo(SceneType::Combat);
	Player.WaitUntil("the captain's hunt", [] {
		const auto &tiers = User().CurrentAdventure->AutoHuntingPartyUseCountInfo();
		return !tiers.empty() && tiers[0].Count() == 1;
	});
	Player.Tap("AutoHuntingButton");
	Player.Tap("InfoButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("7/8"));

	// Also a member who is away from the road.
	Player.ClosePopups();
	GoToPlace(Player, "LabyrinthDungeon");
	EnterDungeon(Player);
	// The party fights on, and may win or lose a stage before the player is back.
	const uint64_t stage = UidOf("adventure_stage.chapter2.9");
	captain.State.MutableParty()->SetStageUid(stage);
	Protocol::ReqAdventureChallengeFinish victory;
	victory.SetCharacterId(captain.Id());
	friendly.Ask(victory);
	EXPECT_NE(User().AdventureStageUid, stage);
	ReturnToMap(Player);
	EXPECT_EQ(User().AdventureStageUid, captain.State.Party().StageUid());
	EXPECT_EQ(User().GetPartyProcess()->at(GameData::PProcessT_Challenge), 1u);
}

} // namespace
} // namespace Tavro
