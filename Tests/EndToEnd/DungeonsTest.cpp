#include "EndToEnd/Relay.h"
#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/World.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/InstanceCombatViewManager.h"
#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/UI/Combat/Records/CombatRecordPopup.h"
#include "Client/UI/Instances/BossHpView.h"
#include "Client/UI/Instances/InstanceDungeonPopup.h"
#include "Client/UI/Instances/InstanceRewardPopup.h"
#include "Client/UI/Instances/MineGradeListPopup.h"
#include "Client/UI/Instances/RiftBuffView.h"
#include "Client/UI/Instances/RiftPartyDamageSection.h"
#include "Client/UI/Skills/SkillInfoPopup.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Widgets/Layout/TavroScrollRect.h"
#include "Client/UI/World/RiftDungeon.h"
#include "DevServer/Requests/Requests.h"
#include "Engine/Rendering/FigureBody.h"
#include "Engine/UI/GameLoop.h"
#include "HttpConnection/WebText.h"
#include "SocketConnection/TavroClientConnection.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using Protocol::ResponseInfo;
using testing::ElementsAre, testing::EndsWith, testing::HasSubstr;

struct DungeonsTest : VisitTest {
	void EnterChapterDungeon()
	{
		GoToPlace(Player, "InstanceDungeon", 2);
		Player.Tap("OkButton");
		Player.Run(1);
		GoToPlace(Player, "InstanceDungeon", 2);
		EnterDungeon(Player);
	}
	void BeElsewhere(int seconds)
	{
		Device::Get().SetPaused(true);
		Player.Frame();
		for(int i = 0; i < seconds * 10; ++i) {
			DeviceClock::Advance(std::chrono::milliseconds(100));
			Player.Server.Update();
		}
		Device::Get().SetPaused(false);
	}
	const auto &WorldBossScores()
	{
		const auto &runs = Player.Hero().State.InstanceProcesses();
		return std::ranges::find(runs, GameData::DCT_WorldBoss, &DBInstanceProcess::DungeonType)->WorldBossDamages();
	}
};

TEST_F(DungeonsTest, OneLevelOfAMineIsMarkedAtATime)
{
	Player.Arrive(
	    [](StandIn::Hero &hero) { hero.State.MutablePartyInstance()->AddClearMineStageUids(UidOf("instance_mine.chapter1.1")); });
	GoToPlace(Player, "MythrilDungeon", 1);
	Player.Tap("OkButton");
	Player.Run(.6f);
	GoToPlace(Player, "MythrilDungeon", 1);
	Player.TapWords("Candle-End Pit, Floor 2");
	Player.Run(.5f);
	const auto nameOf = [](const MineGradeElem &row) { return row.StageName->Owner().Below<Label>()->Text(); };
	// The third floor is locked.
	for(const auto &[tapped, marked] : {std::pair("Floor 1", "Floor 1"), {"Floor 3", "Floor 1"}, {"Floor 2", "Floor 2"}}) {
		for(const auto &row : World::FindAll<MineGradeElem>())
			if(nameOf(*row).ends_with(tapped))
				Player.TapAt(row->StageName->Owner().Area.Center());
		std::vector<std::string> names;
		for(const auto &row : World::FindAll<MineGradeElem>())
			if(row->SelectFrame->IsActive())
				names.push_back(nameOf(*row));
		EXPECT_THAT(names, ElementsAre(EndsWith(marked)));
	}
}

TEST_F(DungeonsTest, AWorldBossThatDoesNotComeIsAskedForFourTimes)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	Player.Run(3);
	const Record<DBInstanceWorldBoss> boss = User().InstanceWorldBossList.at(0);
	boss->SetEndTimestamp(TavroTime::UtcNowULong() - 1);
	// An envelope without an answer leaves the record as it is.
	Player.Refusals["/instance/check"] = ResponseInfo::ER_OK;
	const int checks = Player.Asked["/instance/check"];
	WorldSceneRoot::Instance->UpdateDungeons();
	Player.Run(10);
	EXPECT_EQ(Player.Asked["/instance/check"], checks + 4);
}

TEST_F(DungeonsTest, TheDungeonsPopupIsRedrawnAfterARefusedStartAndTellsOfANewcomer)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	const auto gate = UIManager::Instance()->GetModalOpened<InstanceDungeonPopup>();
	EXPECT_FALSE(gate->WorldbossBlockNotice->IsActive());
	Player.Refusals["/instance/worldbossstart"] = ResponseInfo::ER_DUNGEON_CLOSED;
	Player.BeforeAnswer = [&](const std::string &) {
		User().IsSoloParty = false;
		User().Party->SetUser1JoinTimestamp(TavroTime::UtcNowULong());
	};
	Player.Tap("ChallengeButton");
	Player.Run(1);
	EXPECT_TRUE(gate->WorldbossBlockNotice->IsActive());
	EXPECT_FALSE(gate->ChallengeButton->Interactable);
}

TEST_F(DungeonsTest, ABossThatOthersBeatMeanwhileCantBeChallenged)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	for(auto &[id, hero] : Player.Server.Game.Ledger.Heroes)
		for(DBInstanceWorldBoss &boss : *hero.State.MutableInstanceWorldBosses())
			boss.SetComplete(true);
	Press({"ChallengeButton", "BtnDone"});
	EXPECT_FALSE(UIManager::Instance()->GetModalOpened<InstanceDungeonPopup>()->ChallengeButton->Interactable);
}

TEST_F(DungeonsTest, NewRiftStonesAreNewOnlyOnce)
{
	Player.Arrive(GiveRiftStones);
	GoToPlace(Player, "RiftDungeon");
	const auto stone = User().RiftStones.at(0);
	stone->SetCountDelta(1);
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_EQ(stone->CountDelta(), 0);
}

TEST_F(DungeonsTest, TheRecordOfARunningFightFollowsItUnlessHeldAndLeadsOut)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	EnterDungeon(Player);
	Player.Run(25);
	Player.Tap("ExpandButton");
	const auto record = UIManager::Instance()->GetModalOpened<InstanceCombatRecordPopup>();
	const auto isAtEnd = [&] { return record->ScrollView->NormalizedPosition().x > .95f; };
	Player.Run(1);
	EXPECT_TRUE(isAtEnd());
	const Vec2 middle = record->ScrollView->Owner().Area.Center();
	Player.Drag(middle + Vec2{100, 0}, middle + Vec2{450, 0});
	Player.Run(2);
	EXPECT_FALSE(isAtEnd());
	Player.Run(1.5f);
	EXPECT_TRUE(isAtEnd());
	const int64_t gems = User().CurrentBlueGem();
	ReturnToMap(Player);
	EXPECT_EQ(Player.Asked["/instance/worldbossstop"], 1);
	// What was done until then counts, and taking part is rewarded.
	EXPECT_GT(User().CurrentBlueGem(), gems);
	ASSERT_EQ(WorldBossScores().size(), 1);
	EXPECT_GT(WorldBossScores()[0], 0u);
}

TEST_F(DungeonsTest, TheSkillsOfAFighterHaveTheirIconsAndDescriptions)
{
	Player.Arrive();
	const auto popup = UIManager::Instance()->OpenPopup<SkillInfoPopup>();
	popup->Init({&DungeonManager::Instance().SharedCharList()->at(0)});
	for(const auto &card : popup->Owner().AllBelow<SkillInfoView>())
		EXPECT_EQ(card->SkillDesc->Text().empty(), !card->Owner().IsActive());
}

TEST_F(DungeonsTest, ARaidPlaysNoOtherFightsQueue)
{
	Player.Arrive();
	const Ref<CombatViewManager> road = CombatViewManager::Instance;
	Object &object = Object::Make("raid");
	EXPECT_EQ(object.Add<RaidCombatViewManager>().FightKind(), DungeonType::None);
	object.DestroyNow();
	CombatViewManager::Instance = road;
}

TEST_F(DungeonsTest, NoToTheQuestionRestartsNothingOnceTheLinkIsBack)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	EnterDungeon(Player);
	Player.Server.Game.Combat->HangUp();
	Player.WaitUntil("the question", [&] { return Player.CanTap("BtnDualNo"); });
	EXPECT_TRUE(WorldBossScores().empty()) << "the fight goes on without him";
	User().TryAutoReconnect(ConnectState::AutoReconnect);
	Player.WaitUntil("the link", [] { return Fights().IsConnected(); });
	Player.Tap("BtnDualNo");
	Player.Run(3);
	EXPECT_EQ(TavroSceneManager::Instance().CurrentSceneType, SceneType::Combat);
	EXPECT_TRUE(Player.CanTap("ChallengeButton"));
}

TEST_F(DungeonsTest, ABossShowsItsShieldAndItsBetterBookSuggestsASuccession)
{
	DBSkill better;
	Player.Arrive([&](StandIn::Hero &hero) {
		for(const char *grade : {"1", "3"})
			Player.Server.Game.Gifts.AddSkill(hero, UidOf("skill_item.warrior.cleave.ice.", grade));
		auto &skills = *hero.State.MutableSkills();
		skills[skills.size() - 2].SetLevel(5);
		better = skills[skills.size() - 1];
	});
	EnterChapterDungeon();

	BossHpView &bar = *World::Find<BossHpView>();
	const int64_t full = bar.MaxHp();
	bar.SetHp(full, full, full / 2);
	EXPECT_TRUE(bar.ShieldBar->IsActiveAndEnabled() && bar.ShieldSecondBar->IsActiveAndEnabled());
	EXPECT_NEAR(bar.ShieldSecondBar->Amount, .5f, .01f);
	bar.SetHp(full, full, 0);
	EXPECT_FALSE(bar.ShieldBar->IsActiveAndEnabled() || bar.ShieldSecondBar->IsActiveAndEnabled());

	// The loot is random, so the test adds the book to the answer.
	Player.Net.Serve(Player.Server.Address() + "/api/instance/finish", [this, better](const WebRequest &request) {
		Protocol::ResMultiItems envelope;
		envelope.ParseFromString(FromWebText(Player.Server.Serve(request).Body).value_or(""));
		for(Protocol::Response &response : *envelope.MutableResponses())
			if(response.HasInstanceFinish())
				*response.MutableInstanceFinish()->AddSkills() = better;
		return WebAnswer{200, ToWebText(envelope.SerializeAsString())};
	});
	WaitForResult(Player);
	WaitForWords(TextDataManager::GetText("lang.toast.skill.succession.info"), 3);
}

TEST_F(DungeonsTest, AMemberJoinsTheRiftAndStrikesTheLastBlow)
{
	Player.Arrive(GiveRiftStones);
	GatherParty(Player);
	GoToPlace(Player, "RiftDungeon");
	Player.Tap("RiftStoneSlot", 0);
	Player.Tap("OpenButton");
	Player.Run(2);
	GoToPlace(Player, "RiftDungeon");
	EnterDungeon(Player);

	StandIn::GameServer &game = Player.Server.Game;
	const auto party = game.Ledger.PartyOf(Player.Hero());
	StandIn::Hero &other = *party.at(party[0] == &Player.Hero() ? 1 : 0);
	// Strong enough to end the fight, but not before the damage has been relayed to the others.
	other.State.MutableCharacter()->SetLevel(92);
	const auto buffs = [] {
		return std::ranges::count_if(World::Find<RiftBuffView>(true)->RiftBuffs,
		                             [](const auto &icon) { return icon->Owner().IsActive(); });
	};
	const auto buffsAlone = buffs();
	const auto link = TavroClientConnection::Make();
	link->Connect(game.CombatHost, game.CombatPort, {});
	Player.WaitUntil("his link", [&] { return link->IsConnected(); });
	link->CS_JOIN_ADVENTURE(other.PartyId(), other.Id(), 1, true);
	link->CS_JOIN_RIFT(other.PartyId(), other.Id(), other.State.InstanceRifts()[0].Dbid() + ":" + other.Id());

	WaitForWords(TextDataManager::GetFormattedText("lang.rift.desc.challenge.welcome", other.State.Character().Nickname()), 10);
	Player.WaitUntil(
	    "his buff", [&] { return buffs() > buffsAlone; }, 10);
	Player.WaitUntil(
	    "his damage", [] { return World::Find<RiftPartyDamageElem>().Get() != nullptr; }, 20);
	// The boss falls although no hit of this fight kills it: the other member has done so.
	const Ref<BossHpView> boss = World::Find<BossHpView>();
	Player.WaitUntil(
	    "the end", [] { return Fights().State() != DungeonState::InCombat; }, 200);
	ASSERT_EQ(Fights().State(), DungeonState::Win);
	Player.WaitUntil(
	    "his fall", [&] { return !boss->IsOpen(); }, .2f);
	WaitForResult(Player);
	EXPECT_THAT(Player.Words(), HasSubstr(TextDataManager::GetText("lang.rift.clear")));
	BeElsewhere(1);
	Player.Run(1);
	EXPECT_FALSE(boss->IsOpen()) << "his bar does not come back";
	link->Disconnect();
}

TEST_F(DungeonsTest, WhoGivesUpOnACutOffFightStartsAnew)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	EnterDungeon(Player);
	Player.Server.Game.Combat->HangUp();
	Player.Tap("BtnDualNo");
	Player.Tap("SurimakCI");
}

TEST_F(DungeonsTest, ARefusedResultIsAskedForOnceMore)
{
	Player.Arrive();
	GoToPlace(Player, "LabyrinthDungeon");
	EnterDungeon(Player);
	Player.Refusals["/instance/finish"] = ResponseInfo::ER_CANNOT_FIND_INSTANCE;
	Player.Tap("ExitButton");
	Player.WaitUntil("the question", [&] { return Player.CanTap("BtnDualYes"); });
	Player.WaitUntil(
	    "the refusal", [&] { return Player.CanTap("BtnDone"); }, 400);
	EXPECT_FALSE(Player.CanTap("BtnDualYes")) << "the fight is over, and can't be left any more";
	Player.Tap("BtnDone");
	Player.WaitUntil("the second request", [&] { return Player.Asked["/instance/finish"] == 2; });
	EXPECT_NE(TavroSceneManager::Instance().CurrentSceneType, SceneType::World) << "without a word";
	Player.Tap("BtnDone");
	Player.WaitForScene(SceneType::World);
	EXPECT_EQ(Player.Asked["/instance/stop"], 0);
}

TEST_F(DungeonsTest, AFightHasItsResultOrAWayOutWhateverHappens)
{
	Player.Arrive();
	const auto hangUp = [&] { Player.Server.Game.Combat->HangUp(); };
	const auto goOffline = [&] {
		Device::Get().IsNetworkReachable = false;
		hangUp();
	};
	const auto isLoading = [] { return TavroSceneManager::Instance().IsProgressViewerEnabled(); };
	const auto isIn = [](DungeonState state) {
		return [=] { return Fights().CurDungeonType() != DungeonType::Adventure && Fights().State() == state; };
	};
	const auto isFighting = isIn(DungeonState::InCombat);
	const auto isBossSeen = [] {
		const Ref<FigureBody> boss =
		    CombatViewManager::Instance->CombatModelView->MonsterModelViews[0]->Owner().Below<FigureBody>();
		return boss && boss->IsActiveAndEnabled();
	};
	const struct {
		const char *Place, *What;
		std::function<bool()> When;
		std::function<void()> Happen;
		/// What the player then has to press until he is back on the map.
		const char *Presses;
	} mishaps[] = {
	    {"LabyrinthDungeon", "the result is lost offline", isFighting,
	     [&] {
		     Player.BeforeAnswer = [&](const std::string &path) { Device::Get().IsNetworkReachable &= path != Player.Lost; };
		     Player.Lost = "/instance/finish";
	     },
	     " BtnDone ToMapButton"},
	    {"LabyrinthDungeon", "the connection is lost on the way", isLoading, hangUp, " BtnDualYes"},
	    {"LabyrinthDungeon", "a message comes on the way, and the connection is lost",
	     [&] { return isLoading() && isIn(DungeonState::Exploration)(); },
	     [&] {
		     UIManager::Instance()->ShowDialogPopup("", "The market is closed.");
		     hangUp();
	     },
	     " BtnDone BtnDualYes"},
	    {"LabyrinthDungeon", "the device is offline on the way", isLoading, goOffline, " BtnDone BtnDualYes"},
	    {"LabyrinthDungeon", "the device is offline after the victory", isIn(DungeonState::Win), goOffline,
	     " BtnDone ToMapButton"},
	    {"LabyrinthDungeon", "he gives up too late, and reads so until the fight is over", isFighting,
	     [&] {
		     Player.Refusals["/instance/stop"] = ResponseInfo::ER_DUNGEON_PROCESS_ID_INVALID;
		     Press({"ExitButton", "BtnDualYes"});
		     Player.Run(20);
	     },
	     " BtnDone ToMapButton"},
	    {"LabyrinthDungeon", "he gives up too late, and then loses the connection", isFighting,
	     [&] {
		     Player.Refusals["/instance/stop"] = ResponseInfo::ER_DUNGEON_PROCESS_ID_INVALID;
		     Press({"ExitButton", "BtnDualYes"});
		     hangUp();
	     },
	     " BtnDone BtnDualYes ToMapButton"},
	    {"LabyrinthDungeon", "he gives up too late, and is offline after the victory", isFighting,
	     [&] {
		     Player.Refusals["/instance/stop"] = ResponseInfo::ER_DUNGEON_PROCESS_ID_INVALID;
		     Press({"ExitButton", "BtnDualYes"});
		     Player.WaitUntil("the victory", isIn(DungeonState::Win));
		     goOffline();
	     },
	     " BtnDone BtnDone ToMapButton"},
	    {"LabyrinthDungeon", "the connection is lost while the boss enters", isIn(DungeonState::InBossScene),
	     [&] {
		     hangUp();
		     Player.Run(60);
	     },
	     " BtnDualYes ToMapButton"},
	    {"BastionDungeon", "the connection is lost while he thinks about leaving", isFighting,
	     [&] {
		     Press("ExitButton");
		     hangUp();
	     },
	     " BtnDualYes"},
	    {"LabyrinthDungeon", "he asks twice to leave as the boss enters", isIn(DungeonState::EnterStage),
	     [&] {
		     Press("ExitButton");
		     Player.Run(2);
		     Player.PressBackKey();
		     Player.Tap("BtnDualNo");
	     },
	     " ToMapButton"},
	    {"LabyrinthDungeon", "the player is elsewhere for a minute", isFighting, [] { GameLoop::Frame(70); }, " ToMapButton"},
	    {"BossDungeon", "the player is elsewhere as the boss enters, then the connection is lost, and the result refused",
	     isIn(DungeonState::InBossScene),
	     [&] {
		     GameLoop::Frame(12);
		     Player.WaitUntil("the boss", isBossSeen, 10);
		     hangUp();
		     Player.Refusals["/instance/worldbossfinish"] = ResponseInfo::ER_CANNOT_FIND_INSTANCE;
	     },
	     " BtnDualYes BtnDone BtnDone"},
	    {"BossDungeon", "the player is elsewhere for five minutes", isFighting, [&] { BeElsewhere(300); }, " ToMapButton"},
	};
	for(const auto &mishap : mishaps) {
		SCOPED_TRACE(mishap.What);
		GoToPlace(Player, mishap.Place);
		Player.Tap("ChallengeButton");
		Player.WaitUntil("the moment", mishap.When);
		mishap.Happen();
		std::string presses;
		const auto isHome = [&] {
			for(const char *button : {"BtnDone", "BtnDualYes", "ToMapButton"})
				if(Player.CanTap(button)) {
					Player.Run(1);
					if(!std::exchange(Device::Get().IsNetworkReachable, true))
						Player.Run(1);
					// No message lies over the result.
					EXPECT_EQ(UIManager::Instance()->IsModalOpened<InstanceRewardPopup>(), button == std::string("ToMapButton"));
					Player.Lost.clear();
					Player.Tap(button);
					Player.Run(1);
					presses += std::string(" ") + button;
				}
			return Fights().CurDungeonType() == DungeonType::Adventure && Fights().IsConnected() &&
			       TavroSceneManager::Instance().CurrentSceneType == SceneType::World;
		};
		Player.WaitUntil("the map", isHome, 45);
		EXPECT_EQ(presses, mishap.Presses);
		Player.BeforeAnswer = nullptr;
		Player.Refusals.clear();
	}
}

TEST_F(DungeonsTest, WhoeverWasElsewhereSeesWhoHasFallenAndWhoWasSummoned)
{
	Player.Arrive([](StandIn::Hero &hero) {
		hero.State.MutableCharacter()->SetLevel(18);
		hero.State.MutableEquips()->Clear();
		for(int floor = 1; floor < 7; ++floor)
			hero.State.MutablePartyInstance()->AddClearMineStageUids(UidOf("instance_mine.chapter1.", floor));
	});
	GoToPlace(Player, "MythrilDungeon", 1);
	Player.Tap("OkButton");
	Player.Run(.6f);
	GoToPlace(Player, "MythrilDungeon", 1);
	Player.Tap("EnterButton");
	EnterDungeon(Player);
	Player.Run(18);
	BeElsewhere(35);
	Player.Run(2);
	const auto isRight = [](const SharedUnit &unit, const CombatModelView::Views &views) {
		const auto stands = [&](const Ref<UnitModelView> &view) {
			return view->UnitId() == unit.objectId && view->DeadAnimationState() <= NoDeath;
		};
		return std::ranges::count_if(views, stands) == int(unit.IsLive());
	};
	const auto isAllRight = [&] {
		const CombatModelView &view = *CombatViewManager::Instance->CombatModelView;
		const auto monsters = Fights().SharedMonsterList();
		return std::ranges::all_of(*Fights().SharedCharList(),
		                           [&](const SharedCharacter &hero) { return isRight(hero, view.CharacterModeViews); }) &&
		       std::ranges::all_of(monsters, [&](const SharedUnit *enemy) { return isRight(*enemy, view.MonsterModelViews); });
	};
	Player.WaitUntil("the battlefield as it is", isAllRight, 2);

	// Then all are healed.
	Player.WaitUntil("the defeat", [] { return Fights().State() == DungeonState::Lose; });
	BeElsewhere(1);
	Player.Run(1);
	EXPECT_TRUE(std::ranges::none_of(CombatViewManager::Instance->CombatModelView->CharacterModeViews,
	                                 [](const Ref<UnitModelView> &hero) { return hero->DeadAnimationState() == Alive; }))
	    << "the fallen do not rise";
}

TEST_F(DungeonsTest, AFightThatEndsOnASilentLineHasItsTrueResult)
{
	Player.Arrive();
	Relay relay(Player);
	Player.Server.Game.Combat->HangUp();
	Player.WaitUntil("the connection", [&] { return Player.Server.Game.Combat->Arrivals == 2; });
	const std::string victory = TextDataManager::GetText("lang.common.victory"), points = "Points -10";
	const struct {
		const char *Place;
		DungeonState Moment;
		std::string Result;
	} fights[] = {{"LabyrinthDungeon", DungeonState::InCombat, victory},
	              {"LabyrinthDungeon", DungeonState::Win, victory},
	              {"BossDungeon", DungeonState::InCombat, TextDataManager::GetText("lang.instance.finish")},
	              {"ArenaDungeon", DungeonState::InCombat, points}};
	for(const auto &fight : fights) {
		SCOPED_TRACE(fight.Place + fight.Result);
		if(fight.Result != victory) {
			Player.Hero().State.MutableCharacter()->SetLevel(1);
			Player.Hero().State.MutableBindingStones()->Clear();
		}
		if(fight.Result == points) {
			EnterArena(Player);
			BeginDuel(Player);
		}
		else {
			GoToPlace(Player, fight.Place);
			EnterDungeon(Player);
		}
		Player.WaitUntil("the moment", [&] { return Fights().State() == fight.Moment; });
		relay.IsSilent = true;
		if(fight.Moment == DungeonState::InCombat) {
			Player.Run(55);
			Player.Tap("BtnDualYes");
		}
		WaitForWords(fight.Result, 12);
		// The damage that was seen is not all.
		EXPECT_EQ(Player.Words().find(TextDataManager::GetText("lang.worldboss.score.record")), std::string::npos);
		relay.IsSilent = false;
		Player.Tap(fight.Result == points ? "ExitButton" : "ToMapButton");
		Player.WaitForScene(SceneType::World);
		Player.WaitUntil("the connection", [] { return Fights().IsConnected(); });
		Player.Run(1);
	}
}

TEST_F(DungeonsTest, TheRoadsStepsDoNotPileUpMeanwhile)
{
	Player.Arrive();
	GoToPlace(Player, "LabyrinthDungeon");
	EnterDungeon(Player);
	for(int step = 0; step < 2000; ++step) {
		DeviceClock::Advance(std::chrono::milliseconds(300));
		Player.Frame();
	}
	EXPECT_LE(Fights().Proxy()->Feed(DungeonType::Adventure)->Count(), 1000);
}

TEST_F(DungeonsTest, APaidTryBeginsItsFightOnceThereIsAConnectionAgain)
{
	Player.Arrive();
	StandIn::GameServer &game = Player.Server.Game;
	const int port = game.CombatPort;
	// The connection breaks between the press and the answer.
	const auto loseConnection = [&](const std::string &button, int newPort, float after = 0) {
		Player.WaitUntil(button, [&] { return Player.CanTap(button); });
		Player.Net.Delay = .4;
		Player.Tap(button);
		Player.Run(after);
		game.CombatPort = newPort;
		game.Combat->HangUp();
		Player.Run(2);
		Player.Net.Delay = 0;
	};
	const auto expectFight = [&](DungeonType kind, const std::string &request) {
		Player.WaitUntil("the fight",
		                 [=] { return Fights().CurDungeonType() == kind && Fights().State() == DungeonState::InCombat; });
		EXPECT_EQ(Player.Asked[request], 1);
		ReturnToMap(Player);
	};

	GoToPlace(Player, "LabyrinthDungeon");
	// The client hears of it after the answer.
	loseConnection("ChallengeButton", port, .6f);
	expectFight(DungeonType::Instance, "/instance/start");

	EnterArena(Player);
	Player.Tap("StartArenaButton");
	loseConnection("FightButton", port);
	expectFight(DungeonType::Arena, "/arena/startbattle");

	// The player takes his time to answer whether to try again, and then tries more often than the game does without a fight.
	GoToPlace(Player, "BossDungeon");
	loseConnection("ChallengeButton", 1);
	Player.Run(40);
	for(int i = 0; i < 3; ++i) {
		Player.Tap("BtnDualYes");
		Player.Run(1);
	}
	game.CombatPort = port;
	Player.Tap("BtnDualYes");
	expectFight(DungeonType::WorldBoss, "/instance/worldbossstart");

	// A server that accepts connections, and then says nothing.
	std::vector<std::shared_ptr<TcpSocket>> callers;
	const auto deaf = Player.Net.Listen(0, [&](std::shared_ptr<TcpSocket> caller) {
		callers.push_back(std::move(caller));
		return TcpHandlers();
	});
	GoToPlace(Player, "BossDungeon");
	loseConnection("ChallengeButton", deaf->Port);
	EXPECT_FALSE(Player.CanTap("ChallengeButton"));
	WaitForWords(TextDataManager::GetText("lang.desc.network.fight.fail"), 35);
	game.CombatPort = port;
	Player.Tap("BtnDone");
	Player.WaitUntil("the gate", [&] { return Player.CanTap("ChallengeButton"); });
}

TEST_F(DungeonsTest, APaidTryDoesNotWaitForAConnectionThatHasGoneSilent)
{
	Player.Arrive();
	StandIn::GameServer &game = Player.Server.Game;
	Relay relay(Player);
	game.Combat->HangUp();
	Player.WaitUntil("the connection", [&] { return game.Combat->Arrivals == 2; });
	GoToPlace(Player, "LabyrinthDungeon");
	relay.IsSilent = true;
	game.CombatPort = relay.Port;
	EnterDungeon(Player);
	EXPECT_EQ(Player.Asked["/instance/start"], 1);
}

} // namespace
} // namespace Tavro
