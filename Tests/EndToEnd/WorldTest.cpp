#include "Players/Visits/World.h"
#include "EndToEnd/VisitTest.h"
#include "Players/BarePlayer.h"
#include "Players/Visits/Contests.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Guide/GuideCommand.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/UI/Character/CharacterStatCell.h"
#include "Client/UI/Combat/Records/CombatStatusInfoPopup.h"
#include "Client/UI/Input/HandleBackKey.h"
#include "Client/UI/Instances/InstanceBossPopup.h"
#include "Client/UI/Instances/InstanceDungeonPopup.h"
#include "Client/UI/Instances/InstanceStageListPopup.h"
#include "Client/UI/Instances/RiftEnterPopup.h"
#include "Client/UI/Instances/RiftRankView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/World/MysteryBox.h"
#include "Client/UI/World/RiftDungeon.h"
#include "Client/UI/World/WorldmapChapter.h"
#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Company.h"
#include "Engine/Objects/World.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using GameData::GuideStepInfoSpec;
using Protocol::ResponseInfo;
using testing::HasSubstr;

struct WorldTest : VisitTest {
	static std::string PathOf(const char *request) { return HttpConnectionHandler::ApiFromPacketName(request); }
	int Asked(const char *request) { return Player.Asked[PathOf(request)]; }
	static Ref<InstanceDungeonPopup> Gate() { return UIManager::Instance()->GetModalOpened<InstanceDungeonPopup>(); }
	static bool IsOnMap() { return TavroSceneManager::Instance().CurrentSceneType == SceneType::World; }

	void OpenChapterPlace(const char *name, int chapter)
	{
		GoToPlace(Player, name, chapter);
		Player.Tap("OkButton");
		Player.Run(.6f);
	}
	void OpenRift()
	{
		GoToPlace(Player, "RiftDungeon");
		Player.Tap("RiftStoneSlot");
		Player.Run(.5f);
		Player.Net.Delay = .4;
		TapImpatiently(Player.Find("OpenButton")->ScreenArea().Center());
		EXPECT_FALSE(Gate()) << "the last taps have opened a place on the map";
	}
	/// Expects the adventure to go on, with both bars shown.
	void ExpectRoad()
	{
		Player.GoTo(SceneType::Combat);
		Player.WaitUntil("the road", [&] {
			return DungeonManager::Instance().State() == DungeonState::InCombat && Player.CanTap("ChallengeButton");
		});
		EXPECT_EQ(DungeonManager::Instance().CurDungeonType(), DungeonType::Adventure);
		EXPECT_TRUE(Player.CanTap("WorldButton") && Player.CanTap("PortraitSection"));
	}
	void ExpectToast(const char *place, int chapter, Key why)
	{
		WorldSceneRoot::Instance->InstanceCheck();
		Player.Run(3);
		GoToPlace(Player, place, chapter);
		EXPECT_THAT(Player.Words(), HasSubstr(Lang(why)));
	}
};

TEST_F(WorldTest, AWonDungeonPaysAndIsDoneAndTheRoadGoesOn)
{
	Player.Arrive();
	GoToPlace(Player, "LabyrinthDungeon");
	const int64_t coins = User().CurrentCharacter()->AncientCoin();
	Player.DoubleTap("ChallengeButton");
	WaitForResult(Player);
	EXPECT_EQ(Asked("ReqInstanceStart"), 1);
	EXPECT_EQ(User().CurrentCharacter()->AncientCoin(), coins + 25);
	// The back key must not close the result: without it nothing leads back to the map.
	Player.PressBackKey();
	Player.Run(1);
	ASSERT_TRUE(Player.CanTap("ToMapButton"));
	// From the record of a decided fight the way out is free, and closing it leads there too.
	Player.Tap("TimelineButton");
	Player.Tap("ExitButton");
	Player.WaitForScene(SceneType::World);
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("Floor 2"));
	GoToPlace(Player, "BastionDungeon");
	EnterDungeon(Player);
	WaitForResult(Player);
	Player.Tap("TimelineButton");
	Player.Run(1);
	Player.PressBackKey();
	Player.WaitForScene(SceneType::World);
	EXPECT_EQ(Asked("ReqInstanceStop"), 0);
	EXPECT_EQ(Asked("ReqInstanceFinish"), 2);
	ExpectRoad();
}

TEST_F(WorldTest, NoFailedRequestLeavesADeadButton)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	const auto dismiss = [&] {
		Player.Run(1);
		if(Player.CanTap("BtnDone"))
			Player.Tap("BtnDone");
		Player.Run(3);
	};
	const auto boxes = [] {
		return std::ranges::count_if(World::FindAll<MysteryBox>(), [](const auto &box) { return bool(box->Box()); });
	};
	const auto before = boxes();
	const Vec2 box = FindPlace(Player, "MysteryBoxPrefab");
	Player.Refusals[PathOf("ReqMysteryReward")] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Player.TapAt(box);
	dismiss();
	Player.Refusals.clear();
	Player.TapAt(box);
	Player.TapAt(box);
	Player.Run(2);
	EXPECT_EQ(Asked("ReqMysteryReward"), 2);
	EXPECT_EQ(boxes(), before - 1);
	EXPECT_TRUE(World::FindAll<MysteryBoxReward>().empty());

	FindPlace(Player, "RiftDungeon");
	Player.Refusals[PathOf("ReqInstanceCheck")] = ResponseInfo::ER_DUNGEON_CLOSED;
	GoToPlace(Player, "RiftDungeon");
	dismiss();
	Player.Refusals.clear();
	GoToPlace(Player, "RiftDungeon");
	EXPECT_TRUE(Player.CanTap("OpenButton") || UIManager::Instance()->IsPopupOpened("RiftEnterPopup"));
	Player.ClosePopups();
	Player.Run(1);

	// The check that follows the refusal fails too.
	GoToPlace(Player, "LabyrinthDungeon");
	Player.Refusals = {{PathOf("ReqInstanceStart"), ResponseInfo::ER_DUNGEON_CLOSED},
	                   {PathOf("ReqInstanceCheck"), ResponseInfo::ER_DUNGEON_CLOSED}};
	Player.Tap("ChallengeButton");
	dismiss();
	dismiss();
	Player.Refusals.clear();
	EnterDungeon(Player);
}

TEST_F(WorldTest, AFightThatIsRefusedOrCutOffEndsOnTheMap)
{
	Player.Arrive(GiveRiftStones);
	OpenRift();
	EXPECT_EQ(Asked("ReqInstanceRiftOpen"), 1);
	Player.Server.Game.Combat->Refuses = TavroErrorCode::InstanceInvalidDungeonInfo;
	for(const char *place : {"LabyrinthDungeon", "BossDungeon", "RiftDungeon"}) {
		SCOPED_TRACE(place);
		GoToPlace(Player, place);
		Player.Tap("ChallengeButton");
		Player.Tap("BtnDualYes");
		Player.WaitForScene(SceneType::World);
		Player.Run(1.5f);
		EXPECT_FALSE(TavroSceneManager::Instance().IsProgressViewerEnabled());
	}
	Player.Server.Game.Combat->Refuses = TavroErrorCode::Success;

	GoToPlace(Player, "BossDungeon");
	EnterDungeon(Player);
	Player.Server.Game.Combat->HangUp();
	Player.Tap("BtnDualYes");
	Player.WaitForScene(SceneType::World);
	Player.Run(3);
	ExpectRoad();
}

TEST_F(WorldTest, ARefusedStopCanBeTriedAgain)
{
	Player.Arrive();
	GoToPlace(Player, "BastionDungeon");
	EnterDungeon(Player);
	Player.Refusals[PathOf("ReqInstanceStop")] = ResponseInfo::ER_DUNGEON_CLOSED;
	Player.Tap("ExitButton");
	Player.Tap("BtnDualYes");
	Player.Run(1);
	EXPECT_FALSE(IsOnMap());
	Player.Refusals.clear();
	if(Player.CanTap("BtnDone"))
		Player.Tap("BtnDone");
	ReturnToMap(Player);
	EXPECT_EQ(Asked("ReqInstanceStop"), 2);
}

TEST_F(WorldTest, ARunningDungeonNeverOffersToBeOpenedAnewUntilItsTimeIsOver)
{
	Player.Arrive();
	OpenChapterPlace("InstanceDungeon", 2);
	const auto state = [] { return WorldSceneRoot::Instance->ChapterNodes[1]->Below<InstanceDungeon>()->State(); };
	WorldSceneRoot::Instance->InstanceCheck();
	for(int frame = 0; frame < 40; ++frame) {
		Player.Frame();
		ASSERT_EQ(state(), InstanceDungeonStage::Open);
	}

	Player.Hero().State.MutableInstanceChapters()->Mutable(0)->SetEndTimestamp(TavroTime::UtcNowULong() + 3000);
	WorldSceneRoot::Instance->InstanceCheck();
	Player.Run(1);
	const int checks = Asked("ReqInstanceCheck");
	Player.Run(6);
	EXPECT_EQ(state(), InstanceDungeonStage::Ready);
	EXPECT_EQ(Asked("ReqInstanceCheck"), checks + 1);
	OpenChapterPlace("InstanceDungeon", 2);
	EXPECT_EQ(state(), InstanceDungeonStage::Open);
}

TEST_F(WorldTest, AMineGoesOneLevelDeeperAndWarnsOfTheWeeksLimit)
{
	Player.Arrive([](StandIn::Hero &hero) {
		hero.State.MutablePartyInstance()->AddClearMineStageUids(UidOf("instance_mine.chapter1.1"));
		hero.State.MutableCharacter()->SetMithrilLimitCount(
		    GameDataManager::GetConfigNumber("config.mithril.weekly.max.count", 0) - 6);
		hero.State.MutableCharacter()->SetMithrilLimitResetTimestamp(int64_t(TavroTime::UtcNowULong() + 24 * 3'600'000));
	});
	OpenChapterPlace("MythrilDungeon", 1);
	GoToPlace(Player, "MythrilDungeon", 1);
	Player.TapWords("Candle-End Pit, Floor 2");
	Player.TapWords("Candle-End Pit, Floor 3");
	Player.Tap("EnterButton");
	Player.Run(.6f);
	EXPECT_EQ(Gate()->Title->Text(), "Candle-End Pit, Floor 2");

	Player.Tap("ChallengeButton");
	Player.Run(.4f);
	EXPECT_THAT(Player.Words(), HasSubstr("would go over"));
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_EQ(Asked("ReqInstanceStart"), 0);
	Player.Refusals[PathOf("ReqInstanceStart")] = ResponseInfo::ER_EXCEPTION;
	for(const char *button : {"ChallengeButton", "BtnDualYes", "BtnDone"})
		Player.Tap(button);
	Player.Refusals.clear();
	Player.Run(1);
	EXPECT_EQ(Gate()->Title->Text(), "Candle-End Pit, Floor 2") << "the next press would lead to another floor";
	const int64_t mithril = User().CurrentCharacter()->Mithril();
	Player.Tap("ChallengeButton");
	Player.Tap("BtnDualYes");
	WaitForResult(Player);
	EXPECT_EQ(User().CurrentCharacter()->Mithril(), mithril + 6);
	ReturnToMap(Player);
	Player.Run(1);
	EXPECT_FALSE(World::Find<HandleBackKey>()) << "a button of the fight would take the back key";
	EXPECT_EQ(User().GetUserInfoLong("LIVE_REVIEW_SHOWN"), 1);
}

TEST_F(WorldTest, TheTriesInARiftAndAgainstTheWorldBossAreCounted)
{
	Player.Arrive(GiveRiftStones);
	for(int fight = 0; fight < 2; ++fight) {
		GoToPlace(Player, "BossDungeon");
		EnterDungeon(Player);
		ReturnToMap(Player);
	}
	GoToPlace(Player, "BossDungeon");
	EXPECT_FALSE(Gate()->ChallengeButton->Interactable);
	Player.ClosePopups();

	OpenRift();
	for(int fight = 0; fight < 2; ++fight) {
		GoToPlace(Player, "RiftDungeon");
		EnterDungeon(Player);
		Player.Run(6);
		ReturnToMap(Player);
	}
	GoToPlace(Player, "RiftDungeon");
	EXPECT_LT(Gate()->HpSlider->Amount, 1);
	EXPECT_TRUE(Gate()->BossInfo->RiftRanks[0]->Emblem->Owner().IsActive());
	const int64_t gems = User().CurrentBlueGem();
	Player.DoubleTap("PaidChallengeButton");
	Player.WaitForScene(SceneType::Combat);
	EXPECT_EQ(User().CurrentBlueGem(), gems - 30);
}

TEST_F(WorldTest, ARiftIsThePartysAsIsTheWin)
{
	Player.Arrive(GiveRiftStones);
	OpenRift();
	BarePlayer newcomer{Player.Server};
	StandIn::Hero &corvin = newcomer.Begin("Corvin", "Corvin");
	GiveRiftStones(corvin);
	StandIn::Admit(Player.Server.Game, corvin, Player.Hero().PartyId());
	Protocol::ReqInstanceRiftOpen open;
	open.SetCharacterId(corvin.Id());
	open.SetRiftStoneUid(corvin.State.RiftStones()[0].Uid());
	newcomer.Ask(open);
	const DBInstanceRift &rift = Player.Hero().State.InstanceRifts()[0], &seen = corvin.State.InstanceRifts()[0];
	EXPECT_EQ(rift.Dbid(), User().GetLastRift()->Dbid());
	EXPECT_EQ(rift.Dbid(), seen.Dbid());

	GoToPlace(Player, "RiftDungeon");
	EnterDungeon(Player);
	Player.Hero().Tries[rift.Dbid()].State = StandIn::Hero::Try::Won;
	Protocol::ReqInstanceRiftFinish finish;
	finish.SetCharacterId(User().CharacterId);
	finish.SetInstanceProcessId(User().TryingInstanceProcess->Dbid());
	NetworkManager::Instance().SendRequest(finish);
	Player.Run(1);
	EXPECT_TRUE(seen.Complete());
}

TEST_F(WorldTest, ARiftThatAnotherHasOpenedLeadsToItsGate)
{
	Player.Arrive([](StandIn::Hero &hero) { hero.State.AddInstanceRifts()->SetDbid("D1"); });
	BarePlayer newcomer{Player.Server};
	StandIn::Hero &corvin = newcomer.Begin("Corvin", "Corvin");
	GiveRiftStones(corvin);
	StandIn::Admit(Player.Server.Game, corvin, Player.Hero().PartyId());
	FindPlace(Player, "RiftDungeon");
	Protocol::ReqInstanceRiftOpen open;
	open.SetCharacterId(corvin.Id());
	open.SetRiftStoneUid(corvin.State.RiftStones()[0].Uid());
	newcomer.Ask(open);
	GoToPlace(Player, "RiftDungeon");
	EXPECT_TRUE(Gate());
}

TEST_F(WorldTest, AFightThatIsWonCannotBeGivenUp)
{
	Player.Arrive();
	GoToPlace(Player, "LabyrinthDungeon");
	EnterDungeon(Player);
	Player.Tap("ExitButton");
	Player.WaitUntil(
	    "the result at the server", [&] { return Player.Hero().Tries.begin()->second.State == StandIn::Hero::Try::Won; }, 200);
	Player.Tap("BtnDualYes");
	EXPECT_EQ(DungeonManager::Instance().State(), DungeonState::InCombat) << "the win is not seen yet";
	EXPECT_EQ(Asked("ReqInstanceStop"), 0);
	// A request that was on its way before the client heard of the win.
	Protocol::ReqInstanceStop late;
	late.SetCharacterId(User().CharacterId);
	late.SetInstanceProcessId(User().TryingInstanceProcess->Dbid());
	NetworkManager::Instance().SendRequest(late);
	Player.Tap("BtnDone");
	WaitForResult(Player);
	EXPECT_EQ(Player.Hero().State.InstanceProcesses()[0].DungeonFloor(), 2);
}

TEST_F(WorldTest, EachMemberKeepsARowOfTheLiveRanking)
{
	Player.Arrive(GiveRiftStones);
	OpenRift();
	GoToPlace(Player, "RiftDungeon");
	EnterDungeon(Player);
	DynamicRiftRankView &view = *World::FindAll<DynamicRiftRankView>().at(0);
	DBInstanceRift rift = *User().GetLastRift();
	// The last hit may take more than the boss has left.
	RiftMemberRank finisher(rift.MemberInfo()[0], nullptr);
	finisher.Damage = 1010;
	view.PartyRankElements[0]->Invalidate(&finisher, 1000);
	EXPECT_EQ(view.PartyRankElements[0]->Percentage->Text(), "101.0%");
	User().Party->SetCharacter1Id("late");
	const auto show = [&](std::vector<std::pair<std::string, uint64_t>> damages) {
		auto snapshot = std::make_shared<SharedRift>();
		snapshot->dungeonId = rift.Dbid();
		rift.MutableMemberInfo()->Clear();
		for(const auto &[id, damage] : damages) {
			rift.AddMemberInfo()->SetCharacterId(id);
			SharedRiftCharacter &fighter = snapshot->characters.emplace_back();
			fighter.characterId = id;
			fighter.nickname = "<b>Late";
			fighter.damage = damage;
			fighter.tryCount = 1;
		}
		User().OnUpdateRiftInfo(snapshot);
		view.SetPartyInfo(rift);
		std::vector<std::string> names;
		for(const auto &row : view.PartyRankElements)
			if(row->Owner().IsActiveSelf())
				names.push_back(row->Title->Text());
		return names;
	};
	const std::string me = User().CharacterId;
	EXPECT_THAT(show({{me, 5}}), testing::ElementsAre("Bramwell"));
	EXPECT_THAT(show({{me, 5}, {"late", 9}, {"stranger", 99}}), testing::ElementsAre("Bramwell", "<b>Late"));
	EXPECT_THAT(show({{"late", 9}}), testing::ElementsAre("<b>Late"));
}

TEST_F(WorldTest, ABeatenWorldBossIsToldOfOnceAndCannotBeFought)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	Player.Run(3);
	for(auto &[id, hero] : Player.Server.Game.Ledger.Heroes)
		for(DBInstanceWorldBoss &boss : *hero.State.MutableInstanceWorldBosses()) {
			boss.SetComplete(true);
			boss.SetCurrentHp(0);
		}
	for(const bool isNews : {true, false}) {
		WorldSceneRoot::Instance->InstanceCheck();
		Player.Run(1);
		EXPECT_EQ(Player.Words().find("had enough") != std::string::npos, isNews);
		Player.Run(3);
	}
	GoToPlace(Player, "BossDungeon");
	EXPECT_FALSE(Gate()->ChallengeButton->Interactable);
	EXPECT_EQ(Gate()->HpCaption->Text(), "0.0%");
}

TEST_F(WorldTest, AnOpenMapAndAnOpenGateCountTheTimeThatIsLeft)
{
	Player.Arrive(GiveRiftStones);
	OpenRift();
	const Ref<Object> rift = WorldSceneRoot::Instance->RiftDungeon->RiftActive;
	EXPECT_TRUE(rift->IsActive());
	DeviceClock::Advance(std::chrono::hours(5));
	WaitForWords("7 h left", 40);
	EXPECT_FALSE(rift->IsActive()) << "it was open for four hours";
	GoToPlace(Player, "LabyrinthDungeon");
	DeviceClock::Advance(std::chrono::hours(1));
	WaitForWords("5 h 5", 70);
}

TEST_F(WorldTest, AfterMidnightTheMapLeadsToTodaysDungeons)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	Player.Run(2);
	DeviceClock::Advance(std::chrono::hours(24));
	WorldSceneRoot::Instance->InstanceCheck();
	Player.Run(2);
	const auto expectTodays = [](const auto &records) {
		ASSERT_EQ(records.size(), 1u);
		EXPECT_GT(records[0]->EndTimestamp(), TavroTime::UtcNowULong());
	};
	expectTodays(User().InstanceBastions);
	expectTodays(User().InstanceLabyrinths);
	expectTodays(User().InstanceWorldBossList);
}

TEST_F(WorldTest, ARefusedOpeningLeavesNoPopupAndARiftAboutToCloseLetsNobodyIn)
{
	Player.Arrive(GiveRiftStones);
	for(const char *request : {"ReqInstanceCloseAndOpen", "ReqInstanceRiftOpen"})
		Player.Refusals[PathOf(request)] = ResponseInfo::ER_DUNGEON_CLOSED;
	const auto expectClosed = [&](const char *popup) {
		if(Player.CanTap("BtnDone"))
			Player.Tap("BtnDone");
		Player.Run(3);
		EXPECT_FALSE(UIManager::Instance()->IsPopupOpened(popup)) << popup;
	};
	GoToPlace(Player, "InstanceDungeon", 2);
	expectClosed("InstanceDungeonEnterPopup");
	// A second tap on a stone deselects it.
	GoToPlace(Player, "RiftDungeon");
	for(const bool isChosen : {true, false, true}) {
		Player.Tap("RiftStoneSlot");
		Player.Run(.3f);
		EXPECT_EQ(UIManager::Instance()->GetModalOpened<RiftEnterPopup>()->OpenButton->Interactable, isChosen);
	}
	Player.Tap("OpenButton");
	Player.Run(1);
	expectClosed("RiftEnterPopup");

	Player.Refusals.clear();
	OpenRift();
	Player.Hero().State.MutableInstanceRifts()->rbegin()->SetEndTimestamp(TavroTime::UtcNowULong() + 100'000);
	GoToPlace(Player, "RiftDungeon");
	Player.Tap("ChallengeButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.error_code.er_rift_challenge_block")));
	EXPECT_EQ(Asked("ReqInstanceRiftStart"), 0);
	// The popup checks the time once a minute, and asks the server when the time is over.
	const int checks = Asked("ReqInstanceCheck");
	Player.Run(125);
	EXPECT_GT(Asked("ReqInstanceCheck"), checks);
}

TEST_F(WorldTest, TheBackKeyDoesNotThrowAwayATryAgainstTheWorldBoss)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	Gate()->OnChallengeButton();
	Player.PressBackKey();
	Player.WaitForScene(SceneType::WorldBoss);
}

TEST_F(WorldTest, APlaceThatCannotBeEnteredSaysWhy)
{
	Player.Arrive();
	OpenChapterPlace("InstanceDungeon", 2);
	const auto expectToast = [&](const char *place, int chapter, Key why) {
		WorldSceneRoot::Instance->InstanceCheck();
		Player.Run(3);
		GoToPlace(Player, place, chapter);
		EXPECT_THAT(Player.Words(), HasSubstr(Lang(why)));
	};
	Player.Hero().State.MutableInstanceChapters()->Mutable(0)->MutableJoinMembers()->at(0) = "somebody";
	expectToast("InstanceDungeon", 2, "lang.toast.instance.party.open.condition");
	// The bastion closes while its gate is open.
	GoToPlace(Player, "BastionDungeon");
	const std::string title = Gate()->Title->Text();
	DBInstanceBastion &bastion = *Player.Hero().State.MutableInstanceBastions()->Mutable(0);
	bastion.SetStageUid(
	    GameDataManager::GetDataList<GameData::InstanceBastionInfoSpec>([](const auto &day) { return !day.IsOpen(); })
	        .at(0)
	        ->Uid());
	Player.Tap("ChallengeButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("The dungeon is closed."));
	Player.Tap("BtnDone");
	EXPECT_EQ(Gate()->Title->Text(), title) << "it shows another bastion, which is closed too";
	Player.ClosePopups();
	expectToast("BastionDungeon", 0, "lang.toast.bastion.saturday");
	User().CurrentLeague = std::make_shared<DBLeague>();
	User().CurrentLeague->SetDbid("L");
	expectToast("BossDungeon", 0, "lang.toast.worldboss.mainserver");
}

TEST_F(WorldTest, ADungeonsGradeScalesEveryStatButTheSpeed)
{
	Player.Arrive();
	GoToPlace(Player, "BastionDungeon");
	BossInfoUI &panel = *Gate()->BossInfo;
	const auto statsAt = [&](float gradeMod) {
		panel.SetBossInfo(GameDataManager::GetData<GameData::MonsterInfoSpec>("monster.adv.rat.1"_uid), 30, gradeMod);
		std::vector<int64_t> stats;
		for(const auto &row : panel.Stats) {
			std::string digits = row->Value->Text();
			std::erase(digits, ',');
			stats.push_back(std::stoll(digits));
		}
		return stats;
	};
	const auto plain = statsAt(1), doubled = statsAt(2);
	ASSERT_EQ(plain.size(), 8u);
	for(size_t row = 0; row < plain.size(); ++row)
		EXPECT_EQ(doubled[row], plain[row] * (row == 1 ? 1 : 2)) << row;
	Player.Tap("DetailButton");
	Player.Tap("BossStatFrame");
	Player.Run(.5f);
	const auto details = UIManager::Instance()->GetModalOpened<CombatStatusInfoPopup>();
	ASSERT_TRUE(details);
	EXPECT_EQ(details->StatCells[2]->Value->Text(), panel.Stats[4]->Value->Text());
}

TEST_F(WorldTest, ThePopupOfTheBossLeadsOutOfItsDungeon)
{
	Player.Arrive();
	GoToPlace(Player, "BastionDungeon");
	EnterDungeon(Player);
	const GameData::InstanceStageInfoSpec stage;
	const auto list = PopUp<InstanceStageListPopup>(&stage, &GameData::InstanceDungeonInfoSpec::default_instance());
	EXPECT_TRUE(list->NoStageMessage->Owner().IsActive());
	Player.ClosePopups();
	UIManager::Instance()->OpenPopup<InstanceBossPopup>()->OnExitButton();
	Player.WaitForScene(SceneType::World);
	Player.Run(1);
	EXPECT_EQ(Asked("ReqInstanceStop"), 1);
	ExpectRoad();
}

TEST_F(WorldTest, AClearedDungeonAndAForeignRiftSayWhyNot)
{
	Player.Arrive(GiveRiftStones);
	GoToPlace(Player, "InstanceDungeon", 2);
	Player.Tap("OkButton");
	Player.Run(.6f);
	// Another party member has not cleared it yet.
	Player.Hero().State.MutableInstanceChapters()->Mutable(0)->AddJoinMembers("fellow");
	GoToPlace(Player, "InstanceDungeon", 2);
	EnterDungeon(Player);
	WaitForResult(Player);
	ReturnToMap(Player);
	ExpectToast("InstanceDungeon", 2, "lang.toast.instance.clear.already");

	GoToPlace(Player, "RiftDungeon");
	Player.Tap("RiftStoneSlot");
	Player.Tap("OpenButton");
	Player.Run(1);
	RiftOpenEffect &banner = *WorldSceneRoot::Instance->NewRiftEffect;
	EXPECT_TRUE(banner.Owner().IsActive());
	EXPECT_FALSE(banner.Invalidate()) << "a rift is announced once";
	for(auto &member : *Player.Hero().State.MutableInstanceRifts()->rbegin()->MutableMemberInfo())
		member.SetCharacterId("somebody");
	ExpectToast("RiftDungeon", 0, "lang.error_code.er_party_join_instance_limit");
}

TEST_F(WorldTest, TheArenaIsClosedToALeague)
{
	Player.Arrive([](StandIn::Hero &hero) { JoinLeague(hero, 0); });
	Player.GoTo(SceneType::World);
	ExpectToast("ArenaDungeon", 0, "lang.toast.arena.mainserver");
}

TEST_F(WorldTest, AGuideScrollsTheMap)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	Player.Run(2);
	GuideStepInfoSpec step;
	step.SetCommand("SetWorldScrollIndex");
	step.SetParam0("0");
	GuideCommand::Create(step).value().Execute({});
	Player.Run(2);
	const WorldSceneRoot &map = *WorldSceneRoot::Instance;
	EXPECT_NEAR(map.ChapterNodes[0]->Area.Center().y, map.MapScrollView->Owner().Area.Center().y, 2);
}

} // namespace Tavro
