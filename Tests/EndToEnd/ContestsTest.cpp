#include "Players/Visits/Contests.h"
#include "EndToEnd/VisitTest.h"
#include "Players/BarePlayer.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/Visit.h"

#include "Client/Game/Combat/ArenaCombatViewManager.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Arena/ArenaEnterPopup.h"
#include "Client/UI/Arena/ArenaPartyDetailPopup.h"
#include "Client/UI/Arena/ArenaPartyView.h"
#include "Client/UI/Combat/CombatSettingPopup.h"
#include "Client/UI/Combat/HeroCard.h"
#include "Client/UI/Combat/Records/CombatLogViewerPopup.h"
#include "Client/UI/Combat/Records/CombatRecordPopup.h"
#include "Client/UI/Combat/TimelineSkillIcon.h"
#include "Client/UI/Input/HandleBackKey.h"
#include "Client/UI/Models/UnitModelRenderer.h"
#include "Client/UI/Rankings/ArenaRankingElem.h"
#include "Client/UI/Rankings/ArenaRankingPopup.h"
#include "Client/UI/Rankings/LeagueRewardReceivePopup.h"
#include "Client/UI/Rankings/RankingResultPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/Skills/Loadout/ActiveSkillSection.h"
#include "Client/UI/Tooltip/TooltipSmall.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Client/UI/Widgets/Images/TavroImageLabel.h"
#include "DevServer/Requests/Company.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using testing::AllOf, testing::HasSubstr;

struct ContestsTest : VisitTest {
	void ExpectTheRoadAgain()
	{
		Player.WaitForScene(SceneType::World);
		Player.Run(1);
		EXPECT_FALSE(World::Find<HandleBackKey>()) << "a button of the fight would take the back key";
		Player.GoTo(SceneType::Combat);
		Player.WaitUntil("a fight on the road", [] {
			return DungeonManager::Instance().CurDungeonType() == DungeonType::Adventure &&
			       DungeonManager::Instance().State() == DungeonState::InCombat;
		});
	}
	DBArenaInfo &Arena() { return *Player.Hero().Arena.MutableArenaInfo(); }
};

TEST_F(ContestsTest, ADuelIsFoughtOnceAndLeadsBackToTheMap)
{
	Player.Arrive();
	EnterArena(Player);
	const Vec2 start = Player.Find("StartArenaButton")->ScreenArea().Center();
	for(int tap = 0; tap < 2; ++tap) {
		Player.TapAtOnce(start);
		Player.Run(.15f);
	}
	EXPECT_EQ(Player.Asked["/arena/startbattle"], 0);
	// The opponent waits while the player visits the laboratory.
	for(const char *button : {"AttackSettingButton", "SkillPrefab", "EnhanceButton"})
		Player.Tap(button);
	Player.Run(1);
	EXPECT_FALSE(UIManager::Instance()->GetModalOpened<ArenaEnterPopup>()->IsActiveAndEnabled());
	while(UIManager::Instance()->ModalCount() > 1) {
		Player.PressBackKey();
		Player.Run(1);
	}
	Player.DoubleTap("FightButton");
	Player.WaitUntil(
	    "the end", [&] { return Player.Asked["/arena/finishbattle"] > 0; }, 180);
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/arena/match"], 1);
	EXPECT_EQ(Arena().ChanceCount(), 4);

	const auto &duel = dynamic_cast<ArenaCombatViewManager &>(*CombatViewManager::Instance);
	const bool hasWon = duel.CombatResult == DungeonState::Win;
	EXPECT_EQ(User().MyArenaInfo->RankingPoint(), hasWon ? 1020 : 990);
	EXPECT_THAT(Player.Words(), HasSubstr(hasWon ? "Points +20" : "Points -10"));
	for(const auto &card : hasWon ? duel.ArenaPartyView->LeftUnitViews : duel.ArenaPartyView->RightUnitViews)
		EXPECT_TRUE(card->DeathCover->IsActiveSelf());

	Player.Tap("ExitButton");
	ExpectTheRoadAgain();
	EXPECT_EQ(Player.Asked["/arena/stopbattle"], 0);
}

TEST_F(ContestsTest, TheArenaWritesPointsWithoutSeparators)
{
	Player.Arrive();
	EnterArena(Player);
	Player.Tap("StartArenaButton");
	Player.Tap("OpponentInfoButton");
	Player.Run(.5f);
	const auto &me = *UIManager::Instance()->GetModalOpened<ArenaEnterPopup>()->MatchingView->MyCharacterView;
	EXPECT_EQ(me.RankingPointLabel->Text(), "1000");
	for(const auto &label : {me.CombatPoint, World::FindAll<ArenaPartyMemberInfo>().at(0)->CombatPoint})
		EXPECT_THAT(label->Text(), testing::MatchesRegex("[0-9]{4,}"));
}

TEST_F(ContestsTest, InTheTrialSeasonNobodyIsRanked)
{
	Player.Arrive();
	EnterArena(Player);
	Arena().SetBetaEndTimestamp(TavroTime::UtcNowULong() + 60 * Hour);
	Player.ClosePopups();
	EnterArena(Player);
	Player.Tap("HallOfHonorButton");
	Player.Run(1);
	EXPECT_TRUE(UIManager::Instance()->GetModalOpened<ArenaRankingPopup>()->NoElemAlert->IsActive());
	EXPECT_THAT(Player.Words(), HasSubstr("Days left in the trial season: 3"));
}

TEST_F(ContestsTest, AfterALostDuelTheCardsShowTheFallen)
{
	Player.Arrive();
	EnterArena(Player);
	Arena().SetRankingPoint(3000);
	BeginDuel(Player);
	Player.WaitUntil(
	    "the end", [&] { return Player.Asked["/arena/finishbattle"] > 0; }, 120);
	Player.Run(2);
	const auto cards = CombatViewManager::Instance->Owner().AllBelow<HeroCard>();
	ASSERT_EQ(cards.size(), 4u);
	for(const auto &card : cards) {
		EXPECT_TRUE(card->Fallen->IsActiveSelf());
		EXPECT_EQ(card->HpBar->Amount, 0);
	}
}

TEST_F(ContestsTest, ADuelCanBeGivenUpAlsoAfterARefusal)
{
	Player.Arrive();
	EnterArena(Player);
	BeginDuel(Player);
	Player.Refusals["/arena/stopbattle"] = Protocol::ResponseInfo::ER_ARENA_CLOSED;
	Player.Tap("ExitButton");
	Player.Tap("BtnDualYes");
	Player.Run(1);
	if(Player.CanTap("BtnDone"))
		Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.Tap("ExitButton");
	Player.Tap("BtnDualYes");
	ExpectTheRoadAgain();
	EXPECT_EQ(Arena().RankingPoint(), 990);
}

TEST_F(ContestsTest, ADuelThatTheCombatServerRefusesIsNoEndlessLoading)
{
	Player.Arrive();
	StandIn::Hero &rival = BarePlayer{Player.Server}.Begin("Other", "Vanishing");
	rival.State.MutableCharacter()->SetLevel(Player.Hero().State.Character().Level());
	EnterArena(Player);
	Player.Tap("StartArenaButton");
	Player.WaitUntil("the opponent", [&] { return Player.CanTap("FightButton"); });
	ASSERT_EQ(User().MyArenaTargetCharacter()->Nickname(), "Vanishing");
	Player.Server.Game.Ledger.Heroes.erase(std::string(rival.Id()));
	Player.Tap("FightButton");
	Player.Tap("BtnDualYes");
	ExpectTheRoadAgain();
}

TEST_F(ContestsTest, WithoutDuelsLeftOneIsBoughtUnlessThePartyIsTooNew)
{
	Player.Arrive();
	Arena().SetProc("load");
	Arena().SetDbid("Z");
	Arena().SetChanceStartTimestamp(TavroTime::UtcNowULong());
	EnterArena(Player);
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("0/5"), HasSubstr("Next in 119:")));
	const int64_t gems = User().CurrentBlueGem();
	Player.Tap("StartArenaButton");
	Player.Tap("YesCurrencyButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("1/5"));
	EXPECT_EQ(User().CurrentBlueGem(), gems - 50);

	const auto haveJoined = [this](uint64_t hoursAgo) {
		for(DBParty *party : {User().Party.get(), Player.Hero().State.MutableParty()}) {
			party->SetUser0JoinTimestamp(1);
			party->SetUser1Id("somebody");
			party->SetCharacter1Id("newcomer");
			party->SetUser1JoinTimestamp(TavroTime::UtcNowULong() - hoursAgo * 3600 * 1000);
		}
	};
	haveJoined(23);
	Player.Run(1);
	Player.Tap("StartArenaButton");
	Player.Run(.5f);
	EXPECT_EQ(Player.Asked["/arena/match"], 0);
	EXPECT_FALSE(Player.CanTap("YesCurrencyButton"));

	haveJoined(24);
	Player.Run(1);
	Player.Tap("StartArenaButton");
	Player.WaitUntil("the opponent", [&] { return Player.CanTap("FightButton"); });
	Player.PressBackKey();
	Player.Tap("BtnDualYes");
	Player.Tap("CloseButton");
	Player.GoTo(SceneType::Combat);
}

TEST_F(ContestsTest, OnlyOnesOwnSlotsAreTrainedAndThePartyIsSeenBesideTheFight)
{
	Player.Arrive();
	GatherParty(Player);
	EXPECT_TRUE(Player.CanTap("CharacterViews", 1));
	EXPECT_FALSE(Player.CanTap("CharacterViews", 2));
	Player.DoubleTap("SkillInfoButton");
	Player.Tap("MasteryButton");
	const auto popup = UIManager::Instance()->GetModalOpened<CombatSettingPopup>();
	EXPECT_EQ(UIManager::Instance()->ModalCount(), 1);
	EXPECT_EQ(popup->SelectedCharacterId(), User().CharacterId);
	EXPECT_TRUE(popup->ActiveSkillSection->IsMasteryMode());

	Player.Tap("HeroTab", 2);
	EXPECT_TRUE(User().IsMyPartyMember(popup->SelectedCharacterId()));
	EXPECT_TRUE(popup->ActiveSkillSection->CurrentCombatSetting);
	EXPECT_FALSE(popup->ActiveSkillSection->IsMasteryMode());
	EXPECT_FALSE(popup->SkillMasterButton->Interactable);
	Player.Tap("HeroTab", 0);
	EXPECT_TRUE(popup->SkillMasterButton->Interactable);

	// Behind the popup the party fights on, and meets another boss. He is shown alike to somebody who was in the skill lab.
	const auto meetBoss = [&](const char *stage) {
		User().Party->SetStageUid(UidOf(stage));
		User().OnPartyUpdate(*User().Party);
		Player.Run(.6f);
	};
	const auto bossLevel = [&] { return popup->BossInfo->LevelText->Text(); };
	const auto distance = [&] { return popup->ModelRenderer->Camera->Owner().Position().z; };
	const std::string before = bossLevel();
	meetBoss("adventure_stage.chapter2.20");
	EXPECT_NE(bossLevel(), before);
	const float usual = distance();
	meetBoss("adventure_stage.chapter1.1");
	PopUp<TrainingCampPopup, UILayer::LowerLayer>();
	meetBoss("adventure_stage.chapter2.20");
	Player.PressBackKey();
	Player.Run(.6f);
	EXPECT_EQ(distance(), usual);
}

TEST_F(ContestsTest, TheTabsOfThePartyFollowWhoLeavesAndWhoComes)
{
	Player.Arrive();
	GatherParty(Player);
	StandIn::GameServer &game = Player.Server.Game;
	Player.Tap("SkillInfoButton");
	Player.Run(1);
	const auto popup = UIManager::Instance()->GetModalOpened<CombatSettingPopup>();
	const auto firstSkill = [&] { return popup->ActiveSkillSection->CurrentCombatSetting->GetSkill(0)->Dbid(); };
	const std::string before = firstSkill();
	popup->ActiveSkillSection->CurrentCombatSetting->SkillDropped(0, 2);
	const std::string moved = firstSkill();
	Player.Tap("HeroTab", 1);
	const std::string leaver = popup->SelectedCharacterId(), other = popup->CharacterTabBar->GetToggle(2)->Id;

	StandIn::Leave(game, *game.Ledger.FindHero(leaver));
	Player.WaitUntil("the player's own tab", [&] { return popup->SelectedCharacterId() == User().CharacterId; });
	EXPECT_NE(moved, before);
	EXPECT_EQ(firstSkill(), moved) << "an unsaved change is lost";
	EXPECT_FALSE(popup->CharacterTabBar->GetToggle(1)->Interactable);
	EXPECT_EQ(popup->CharacterTabBar->GetToggle(2)->Id, other);

	StandIn::Admit(game, *game.Ledger.FindHero(leaver), Player.Hero().PartyId());
	Player.WaitUntil("a newcomer", [&] { return popup->CharacterTabBar->GetToggle(1)->Interactable; });
	Player.Tap("HeroTab", 1);
	EXPECT_EQ(popup->SelectedCharacterId(), leaver);
	EXPECT_TRUE(popup->ActiveSkillSection->CurrentCombatSetting);
}

TEST_F(ContestsTest, TheDefenceHasALoadoutForSomebodyWhoJoinedUnasked)
{
	Player.Arrive();
	const DBCharacterSoloDefenceSetting alone = Player.Hero().State.CharacterSoloDefenceSetting();
	GatherParty(Player);
	CombatSettingManager::Instance().SetCombatSettings(alone);
	EnterArena(Player);
	Player.Tap("DefenceButton");
	Player.Tap("HeroTab", 2);
	Player.Run(.5f);
	const auto popup = UIManager::Instance()->GetModalOpened<ArenaCombatSettingPopup>();
	EXPECT_NE(popup->SelectedCharacterId(), User().CharacterId);
	EXPECT_TRUE(popup->ActiveSkillSection->CurrentCombatSetting);
}

TEST_F(ContestsTest, SuddenDeathGrowsInSteps)
{
	Player.Arrive();
	for(const auto &[milliseconds, percent] : {std::pair(29'900, 0), {30'000, 100}, {39'999, 100}, {40'000, 300}, {61'000, 700}})
		EXPECT_EQ(ArenaCombatViewManager::GetSuddenDeathAdditionalDamagePercent(uint64_t(milliseconds)), percent) << milliseconds;
}

TEST_F(ContestsTest, AnEarnedRankRewardIsPaidOnce)
{
	Player.Arrive([](StandIn::Hero &hero) {
		DBSchema::DBRankReward &best = *hero.State.AddRankRewards();
		best.SetDbid("R1");
		best.SetRankType("Rank_Collector");
		best.SetMaxRankGrade("RankGrade_1st");
	});
	EnterFacility(Player, "InnButton");
	Player.Tap("TabCollector");
	Player.Tap("TabCollector");
	Player.Tap("RewardButtonCollector");
	EXPECT_EQ(Player.Asked["/rank/list"], 2);
	const int64_t gems = User().CurrentBlueGem();
	Player.DoubleTap("Reward");
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/rank/reward"], 1);
	EXPECT_EQ(User().CurrentBlueGem(), gems + 1000);
}

TEST_F(ContestsTest, ARefusedRankingStillLeadsToItsRewards)
{
	Player.Arrive();
	EnterFacility(Player, "InnButton");
	Player.Run(1);
	Player.Refusals["/rank/list"] = Protocol::ResponseInfo::ER_ARENA_CLOSED;
	Player.Tap("TabFighter");
	Player.Run(1);
	if(Player.CanTap("BtnDone"))
		Player.Tap("BtnDone");
	Player.Tap("RewardButtonFighter");
}

TEST_F(ContestsTest, AFallenAndAnUnchangedRankHaveTheirOwnNews)
{
	Player.Arrive([](StandIn::Hero &hero) {
		JoinLeague(hero, 2);
		hero.State.SetLeagueRankNew(9);
	});
	for(const int delta : {3, 0}) {
		Player.ClosePopups();
		User().RankDelta = delta;
		const auto news = PopUp<RankingResultPopup>();
		Player.Look("rank", 2);
		EXPECT_EQ(news->RankDown->Owner().IsActive(), delta > 0);
		EXPECT_EQ(news->RankNoChange->Owner().IsActive(), delta == 0);
	}
}

TEST_F(ContestsTest, TheLogExplainsALineThatIsTouched)
{
	Player.Arrive();
	Player.Tap("ChallengeButton");
	Player.Run(12);
	// A result without a caster in the snapshot, such as an affix's, does not keep the other steps from being listed.
	const auto step = std::make_shared<DungeonLogNode>();
	auto &tick = step->Make<TickLogNode>();
	tick.AddChild(step->Make<DamageSkillCompLogNode>());
	auto &steps =
	    const_cast<std::vector<std::shared_ptr<CombatLogNode>> &>(CombatViewManager::Instance->CombatRecorder->CombatLogNodes());
	steps.emplace(steps.begin(), step, &tick);
	CombatViewManager::Instance->OpenCombatLogViewerPopup();
	Player.Run(1);
	World::FindAll<CombatLogCell>().at(0)->OnClick();
	Player.Run(.3f);
	EXPECT_FALSE(World::FindAll<TextTooltip>().empty());
}

TEST_F(ContestsTest, ALeaguesPaymentsComeInTurnAndTheLastMayGoToAnotherHero)
{
	StandIn::Hero *second = nullptr;
	Player.Arrive([&](StandIn::Hero &hero) {
		JoinLeague(hero, 15);
		second = &BarePlayer{Player.Server}.Begin("Other", "<b>Second");
		second->State.MutableCharacter()->SetUserId(hero.State.Character().UserId());
		second->Mail.Clear();
	});
	for(const char *title : {"Day 5", "Day 10"}) {
		Player.WaitUntil(title, [&] { return Player.Words().find(title) != std::string::npos; });
		EXPECT_FALSE(Player.CanTap("CharacterList"));
		Player.Tap("ReceiveButton");
	}
	Player.Tap("CharacterList");
	Player.Tap("Item", 1);
	Player.Tap("ReceiveButton");
	Player.Tap("BtnDualYes");
	Player.Run(1);
	EXPECT_FALSE(User().HasLeagueReward());
	EXPECT_FALSE(UIManager::Instance()->IsModalOpened<LeagueRewardReceivePopup>());
	EXPECT_EQ(std::ranges::count(second->Mail.Mails(), "League reward", &DBMail::Title), 1);
}

TEST_F(ContestsTest, APaymentThatWasMadeMeanwhileIsNotTheNextOne)
{
	Player.Arrive([](StandIn::Hero &hero) { JoinLeague(hero, 4); });
	DeviceClock::Advance(std::chrono::hours(24));
	Player.Tap("ReceiveButton");
	Player.Run(1);
	EnterFacility(Player, "InnButton");
	for(const int days : {5, 4}) {
		EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.league.desc.reward.left.time", 2, Lang("lang.common.day", days))));
		DeviceClock::Advance(std::chrono::hours(24));
		Player.Run(1.5f);
	}
	Player.Tap("RewardButtonAdventurer");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.league.desc.progress.info", 10)));

	User().CurrentLeague->SetReward1(true);
	User().CurrentLeague->SetReward2(true);
	Player.PressBackKey();
	Player.Run(1);
	Player.Tap("RewardButtonAdventurer");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.league.desc.progress.end", 7)));
}

/// A recorded fight that is made by hand.
struct Script : CombatRecorder {
	template <class Node> Node &Add(uint64_t time, uint64_t skillUid, const ObjectId &caster)
	{
		const auto node = std::make_shared<Node>();
		node->SkillUid = skillUid;
		node->CasterId = caster;
		node->SkillId = ObjectId("a skill");
		Nodes.push_back({time, node});
		return *node;
	}
	uint64_t CurrentTime() const override { return Time; }
	uint64_t EndTime() const override { return Time; }
	bool IsFinished() const override { return IsOver; }
	const std::vector<CombatRecordLogNode> &LogNodes() const override { return Nodes; }
	void ReprocessFromTheFirst() override {}
	void OnProcessComplete() override { Nodes.clear(); }
	const DamageMeterValue *GetDamageMeterValue(const ObjectId &unitId) const override
	{
		return CombatRecorder::GetDamageMeterValue(unitId) ? &Meter : nullptr;
	}

	std::vector<CombatRecordLogNode> Nodes;
	DamageMeterValue Meter{.Damage = 777, .Heal = 888, .Hit = 999};
	uint64_t Time = 0;
	bool IsOver = false;
};

TEST_F(ContestsTest, TheRecordDrawsCastsAsLongAsTheyTookAndStandsStillAfterTheEnd)
{
	Player.Arrive();
	Player.Tap("CombatRecordButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("Challenge a boss first"));

	const uint64_t spell =
	    GameDataManager::GetDataList<GameData::SkillInfoSpec>([](const auto &skill) { return skill.SkillType() == "Casting"; })
	        .at(0)
	        ->Uid();
	// The record is of a former stage, in which the same party had other ids.
	auto &party = const_cast<std::vector<SharedCharacter> &>(*DungeonManager::Instance().SharedCharList());
	const ObjectId hero = party[0].objectId, companion = party[1].objectId;
	const auto script = std::make_shared<Script>();
	script->EnterStage(0);
	for(SharedCharacter &one : party)
		one.objectId = ObjectId("new " + one.objectId.Text());
	const auto popup = UIManager::Instance()->OpenPopup<CombatRecordPopup>();
	popup->Init(script);
	script->Add<SkillActionLogNode>(1000, spell, hero).CastingTime = 1500;
	script->Add<CompleteCastingLogNode>(2200, spell, hero);
	script->Add<SkillInvokeActionLogNode>(2200, spell, hero);
	for(const uint64_t blow : {3000, 3500})
		script->Add<SkillInvokeActionLogNode>(blow, spell, ObjectId("the boss"));
	script->Add<SkillActionLogNode>(4000, spell, companion).CastingTime = 1500;
	script->Add<CancelCastingLogNode>(4500, spell, companion);
	script->Time = 7400;
	script->IsOver = true;
	Player.Run(.5f);

	EXPECT_FLOAT_EQ(popup->Content->Width.units, 950);
	EXPECT_EQ(popup->TimeAnchor->AllBelow<TavroImageLabel>().size(), 9u);
	const auto icons = popup->CharacterAnchors[0]->Owner().AllBelow<TimelineSkillIcon>();
	ASSERT_EQ(icons.size(), 2u);
	EXPECT_FLOAT_EQ(icons[0]->BarsTrans->Width.units, popup->TimelineSkillSample->BarsTrans->Width.units + 60);
	// The first of the blows in quick succession lies on top.
	const auto blows = popup->BossAnchor->Owner().AllBelow<TimelineSkillIcon>();
	ASSERT_EQ(blows.size(), 2u);
	EXPECT_EQ(blows[0]->TimeText->Text(), "");
	EXPECT_EQ(blows[1]->TimeText->Text(), "3.0s");
	const auto cancelled = popup->CharacterAnchors[1]->Owner().Below<TimelineSkillIcon>();
	EXPECT_TRUE(cancelled->CancelCastingBar->IsActiveAndEnabled());
	EXPECT_FALSE(cancelled->CastingBar->IsActiveAndEnabled());

	script->Meter = {};
	for(const char *amount : {"888", "999", "777"}) {
		Player.Tap("MeterButton");
		Player.Run(.2f);
		EXPECT_THAT(Player.Words(), HasSubstr(amount));
	}
}

TEST_F(ContestsTest, AnOpponentInTheArenaGoesByHisName)
{
	Player.Arrive();
	EnterArena(Player);
	BeginDuel(Player);
	std::vector<std::string> names;
	for(const SharedUnit *unit : Fights().SharedMonsterList())
		names.push_back(UnitReference::GetUnitName(unit->objectId));
	EXPECT_THAT(names, testing::Contains(User().MyArenaTargetCharacter()->Nickname()));
}

} // namespace
} // namespace Tavro
