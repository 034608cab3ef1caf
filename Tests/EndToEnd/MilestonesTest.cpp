#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/World.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/Game/Combat/InstanceCombatViewManager.h"
#include "Client/Game/Combat/TalkBalloon.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Combat/GoalNotification.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Instances/BossHpView.h"
#include "Client/UI/Instances/RiftBuffView.h"
#include "Client/UI/Instances/RiftPartyDamageSection.h"
#include "Client/UI/Packages/ConditionalPurchasePopup.h"
#include "DevServer/Requests/Requests.h"
#include "HttpConnection/WebText.h"
#include "SocketConnection/TavroClientConnection.h"

namespace Tavro {
namespace {

using testing::AllOf, testing::HasSubstr, testing::Not;

/// Rare events of a fight: a member joins, a chapter ends, a connection returns.
struct MilestonesTest : VisitTest {
	static void PutOnStage(StandIn::Hero &hero, int chapterNumber, int stage)
	{
		const auto &chapter = *GameDataManager::GetData<GameData::ChapterInfoSpec>(UidOf("chapter.", chapterNumber));
		const uint64_t uid = UidOf("adventure_stage.chapter", chapterNumber, ".", stage);
		DBAdventure &best = *hero.State.MutableAdventure();
		best.SetMaxChapterUid(chapter.Uid());
		best.SetMaxDungeonUid(chapter.AdventureDungeonUid());
		best.SetMaxStageUid(uid);
		DBParty &party = *hero.State.MutableParty();
		party.SetChapterUid(chapter.Uid());
		party.SetDungeonUid(chapter.AdventureDungeonUid());
		party.SetStageUid(uid);
	}
	static void MakeInvincible(StandIn::Hero &hero)
	{
		hero.State.MutableCharacter()->SetLevel(200);
		for(auto &piece : *hero.State.MutableEquips())
			piece.SetLevel(200);
		for(auto &skill : *hero.State.MutableSkills())
			skill.SetLevel(200);
	}
	/// The last chapter that greeted him.
	static void NoteChapter(StandIn::Hero &hero, int number)
	{
		for(auto &item : *hero.State.MutableSettingItems())
			if(item.Key() == "EnterNewChapterIndex")
				item.SetValue(number);
	}
	static AdventureCombatViewManager &Road() { return dynamic_cast<AdventureCombatViewManager &>(*CombatViewManager::Instance); }
	static DungeonManager &Fights() { return DungeonManager::Instance(); }
	bool Reads(const std::string &words) const { return Player.Words().find(words) != std::string::npos; }
	void WaitForWords(const std::string &words, float seconds)
	{
		Player.WaitUntil(
		    words, [&] { return Reads(words); }, seconds);
	}
	void EnterChapterDungeon()
	{
		GoToPlace(Player, "InstanceDungeon", 2);
		Player.Tap("OkButton");
		Player.Run(1);
		GoToPlace(Player, "InstanceDungeon", 2);
		EnterDungeon(Player);
	}
};

// ---- On the road

TEST_F(MilestonesTest, ANewPartyIsAnnouncedAsComingOrAsPresent)
{
	Player.Arrive();
	for(const char *button : {"PartyButton", "PartyListTab"})
		Player.Tap(button);
	Player.Run(1);
	Player.TapWords("Night Shift");
	Player.Tap("ApplyButton");
	Player.Write("Password", "moth");
	Player.Tap("OkButton");
	WaitForWords(TextDataManager::GetText("lang.toast.party.join.combat.wait"), 15);
	Player.WaitUntil("the whole party", [] { return Road().IsCharactersPartySetComplete(); });
	User().ViewPartyId = "the former party";
	Road().InitCharacters();
	WaitForWords(TextDataManager::GetText("lang.toast.party.join.new"), 6);
}

TEST_F(MilestonesTest, APartyTalksOnTheWayAndIsNotAdvisedToFindOne)
{
	const uint64_t advice = UidOf("guide_tutorial.adventure.adventureparty");
	Player.Arrive([=](StandIn::Hero &hero) {
		PutOnStage(hero, 1, 8);
		for(auto &guide : *hero.State.MutableTutorialProcesses())
			guide.SetDone(guide.Uid() != advice);
	});
	ASSERT_FALSE(GuideManager::Instance().IsGuideDone(advice));
	GatherParty(Player);

	std::set<Object *> speakers;
	Player.WaitUntil(
	    "a line and its reply",
	    [&] {
		    if(Fights().State() == DungeonState::InCombat)
			    speakers.clear();
		    for(const auto &balloon : World::FindAll<TalkBalloon>())
			    if(balloon->TalkBg->IsActive())
				    speakers.insert(&balloon->Owner());
		    return speakers.size() == 2;
	    },
	    120);

	Player.Tap("ChallengeButton");
	Player.Run(1);
	EXPECT_FALSE(GuideManager::Instance().IsPlayingGuide());
	EXPECT_TRUE(Player.Asked["/adventure/challengestart"]);
}

TEST_F(MilestonesTest, TheCreditsFollowTheLastBoss)
{
	Player.Arrive([](StandIn::Hero &hero) {
		PutOnStage(hero, 5, 19);
		MakeInvincible(hero);
		NoteChapter(hero, 5);
	});
	Road().ChallengeStart();
	Player.WaitUntil(
	    "the end of the challenge", [&] { return Player.Asked["/adventure/challengefinish"] > 0; }, 300);
	Player.Run(1);
	ASSERT_FALSE(User().EverBeenFailedForChallenge());
	Player.WaitForScene(SceneType::StaffRoll);
	Player.Run(2);
	EXPECT_EQ(User().GetSettingItem("StaffRollShown")->Value(), 1);
	Player.WaitForScene(SceneType::Lobby);
	Player.Run(1);
	Player.GoTo(SceneType::Combat);
	Player.WaitUntil("the next fight", [] { return Fights().State() == DungeonState::InCombat; });
}

TEST_F(MilestonesTest, WhatOpensByItselfAfterABossComesAlone)
{
	const uint64_t praise = UidOf("guide_tutorial.boss.won"), offer = UidOf("shop_package.chapter2");
	Player.Arrive([=](StandIn::Hero &hero) {
		PutOnStage(hero, 2, 20);
		MakeInvincible(hero);
		NoteChapter(hero, 2);
		for(auto &guide : *hero.State.MutableTutorialProcesses())
			guide.SetDone(guide.Uid() != praise);
		StandIn::RemoveIf(*hero.State.MutableSettingItems(),
		                  [=](const auto &item) { return item.Key() == "CONDITION_PACKAGE_" + std::to_string(offer); });
	});
	const auto isGreeted = [] {
		return UIManager::Instance()->IsModalOpened<ChapterClearPopup>(SceneType::Combat, UILayer::TopModalLayer);
	};
	const auto isPraised = [=] { return GuideManager::Instance().IsCurrentGuide(praise); };
	const auto isOffered = [] { return UIManager::Instance()->IsModalOpened<ConditionalPurchasePopup>(); };
	Road().ChallengeStart();
	Player.WaitUntil("the greeting of the new chapter", isGreeted, 300);
	// As when the boss was an achievement, too.
	User().OnAchievementUpdated();
	Player.Run(6);
	EXPECT_FALSE(isPraised() || isOffered());
	Player.Tap("BackCoverButton");
	Player.WaitUntil("praise", isPraised, 2);
	Player.Run(2);
	EXPECT_FALSE(isGreeted() || isOffered());
	Player.TapAt({540, 960});
	Player.WaitUntil("the offer", isOffered, 5);
	EXPECT_FALSE(isPraised());
}

TEST_F(MilestonesTest, AChapterReachedDuringAGreetingIsGreetedNext)
{
	Player.Arrive([](StandIn::Hero &hero) { PutOnStage(hero, 4, 1); });
	const auto greeting = [] {
		return UIManager::Instance()->GetModalOpened<ChapterClearPopup>(SceneType::Combat, UILayer::TopModalLayer);
	};
	for(const int chapter : {4, 5}) {
		Player.WaitUntil(
		    "the greeting", [&] { return greeting() && User().GetSettingItem("EnterNewChapterIndex")->Value() == chapter; }, 10);
		WaitForWords(TextDataManager::GetText("lang.chapter." + std::to_string(chapter) + ".name"), 5);
		PutOnStage(Player.Hero(), 5, 1);
		User().AdventureChapterUid = UidOf("chapter.5");
		greeting()->Close();
	}
	Player.Run(3);
	EXPECT_FALSE(greeting());
}

TEST_F(MilestonesTest, AHuntInTheFirstChapterBringsSpoils)
{
	Player.Arrive([](StandIn::Hero &hero) { PutOnStage(hero, 1, 4); });
	Player.Tap("AutoHuntingButton");
	Player.Run(1);
	Player.Tap("AutoHuntingButton");
	Player.WaitUntil("the spoils", [&] { return Player.CanTap("CollectButton"); });
	const auto spoils = World::Find<AutoHuntingRewardPopup>();
	for(const auto &count : {spoils->GoldText, spoils->EquipText, spoils->ScrollText, spoils->StoneIronText})
		EXPECT_THAT(count->Text(), testing::ContainsRegex("[1-9]")) << count->Owner().Name;
}

TEST_F(MilestonesTest, ATouchOnTheGoalLeadsToItsScreen)
{
	Player.Arrive();
	Player.WaitUntil("the goal", [] { return GoalNotification::Instance->Body->IsActive(); });
	// The first mission is done on the road itself; the second in the skill lab.
	const uint64_t first = UidOf("mission.season1.daily.1");
	User().CurrentMissions[first] = std::make_shared<DBMission>();
	User().CurrentMissions[first]->SetCount(3);
	GoalNotification::Instance->Invalidate(false);
	WaitForWords("Upgrade skills 5 times", 1);
	Player.Tap("Body");
	Player.WaitUntil(
	    "the skill lab", [] { return UIManager::Instance()->IsPopupOpened("TrainingCampPopup"); }, 10);
}

TEST_F(MilestonesTest, AHerosBarPlaysItsClipsAndNamesHisGains)
{
	Player.Arrive();
	const Ref<UnitHpView> bar = UnitReference::GetUnitHpView(Fights().SharedCharList()->front().objectId);
	bar->PlaySctGoldAndExp(0, 57, 3);
	WaitForWords("+57 Exp", 2);
	WaitForWords("+3 Level", 2);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("+0 Gold")));
	bar->PlaySctGoldAndExp(91, 0, 0);
	WaitForWords("+91 Gold", 2);

	const ClipPlayer &clips = *bar->RootAnimation;
	bar->StartCasting(1, 1);
	EXPECT_TRUE(clips.IsPlaying("ani_ui_hpGaugeSkillCasting"));
	bar->CancelCasting();
	EXPECT_TRUE(clips.IsPlaying("ani_ui_hpGaugeSkillCut"));
	bar->Hide();
	bar->StartChanneling(1, 1);
	EXPECT_TRUE(clips.IsPlaying("ani_ui_hpGaugeClose"));
	// Only the first opening has a clip of its own.
	bar->Show();
	EXPECT_TRUE(clips.IsPlaying("ani_ui_hpGaugeNormal"));
}

TEST_F(MilestonesTest, TheBackgroundFindsTheAnimatorsThatFollowTheFight)
{
	Player.Arrive();
	DungeonBackground &ground = *Road().DungeonBg();
	const Ref<Animator> follower = ground.DungeonStateAnimators.at(0);
	follower->Owner().SetActive(true);
	follower->Owner().Parent()->SetActive(true);
	const Ref<Animator> other = Object::Make("other", &ground.Owner()).Add<Animator>();
	ground.DungeonStateAnimators = {other};
	ground.CollectDungeonStateAnimators();
	EXPECT_THAT(ground.DungeonStateAnimators, AllOf(testing::Contains(follower), Not(testing::Contains(other))));
}

// ---- Off the road

TEST_F(MilestonesTest, ASkippedSynthesisLessonTakesItsPiecesOffTheList)
{
	Player.Arrive([](StandIn::Hero &hero) {
		for(auto &guide : *hero.State.MutableTutorialProcesses())
			guide.SetDone(guide.Uid() != UidOf("guide_tutorial.lobby.refinery.real.compose"));
	});
	EnterFacility(Player, "RefineryButton");
	Player.Run(1);
	Player.TapAt({540, 960});
	Player.Tap("HighlightSectionTrans");
	Player.Run(.5f);
	const auto pieces = [] {
		return std::ranges::count_if(World::Find<RefineryPopup>()->GridView->Entries(), &EquipCellData::IsTutorialEquip);
	};
	EXPECT_EQ(pieces(), 2);
	Player.Tap("SkipButton");
	Player.Run(1);
	EXPECT_EQ(pieces(), 0);
}

TEST_F(MilestonesTest, ARaidPlaysNoOtherFightsQueue)
{
	Player.Arrive();
	const Ref<CombatViewManager> road = CombatViewManager::Instance;
	Object &object = Object::Make("raid");
	EXPECT_EQ(object.Add<RaidCombatViewManager>().FightKind(), DungeonType::None);
	object.DestroyNow();
	CombatViewManager::Instance = road;
}

TEST_F(MilestonesTest, NoToTheQuestionRestartsNothingOnceTheLinkIsBack)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	EnterDungeon(Player);
	Player.Server.Game.Combat->HangUp();
	Player.WaitUntil("the question", [&] { return Player.CanTap("BtnDualNo"); });
	User().TryAutoReconnect(ConnectState::AutoReconnect);
	Player.WaitUntil("the link", [] { return Fights().IsConnected(); });
	Player.Tap("BtnDualNo");
	Player.Run(3);
	EXPECT_EQ(TavroSceneManager::Instance().CurrentSceneType, SceneType::Combat);
	EXPECT_TRUE(Player.CanTap("ChallengeButton"));
}

TEST_F(MilestonesTest, ABossShowsItsShieldAndItsBetterBookSuggestsASuccession)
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

TEST_F(MilestonesTest, AnOpponentInTheArenaGoesByHisName)
{
	Player.Arrive();
	EnterArena(Player);
	BeginDuel(Player);
	std::vector<std::string> names;
	for(const SharedUnit *unit : Fights().SharedMonsterList())
		names.push_back(UnitReference::GetUnitName(unit->objectId));
	EXPECT_THAT(names, testing::Contains(User().MyArenaTargetCharacter()->Nickname()));
}

TEST_F(MilestonesTest, AMemberJoinsTheRiftAndStrikesTheLastBlow)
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
	link->Disconnect();
}

} // namespace
} // namespace Tavro
