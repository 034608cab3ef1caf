#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/World.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/Game/Combat/TalkBalloon.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Combat/GoalNotification.h"
#include "Client/UI/Combat/PartyView.h"
#include "Client/UI/Combat/Results/AdventureAdvanceRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureRewardPopup.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Client/UI/Packages/ConditionalPurchasePopup.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Requests.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/Time/GameTime.h"
#include "HttpConnection/NetworkManager.h"
#include "Rules/Stages.h"

namespace Tavro {
namespace {

using testing::AllOf, testing::HasSubstr, testing::Not;

struct AdventureTest : VisitTest {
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
	void ArriveAtLastBoss()
	{
		Player.Arrive([](StandIn::Hero &hero) {
			PutOnStage(hero, 2, 20);
			MakeInvincible(hero);
			NoteChapter(hero, 2);
		});
	}
	void WaitForNextChapter()
	{
		Player.WaitUntil(
		    "the next chapter", [&] { return Player.Hero().State.Party().ChapterUid() == UidOf("chapter.3"); }, 300);
	}
	static bool IsGreeted()
	{
		return UIManager::Instance()->IsModalOpened<ChapterClearPopup>(SceneType::Combat, UILayer::TopModalLayer);
	}
	/// Arrives with a beginner in the last chapter, who loses every fight there.
	void ArriveAt(int stage)
	{
		Player.Arrive([=](StandIn::Hero &hero) {
			const uint64_t uid = UidOf("adventure_stage.chapter5.", stage);
			hero.State.MutableCharacter()->SetLevel(1);
			hero.State.MutableAdventure()->SetMaxStageUid(uid);
			const auto &chapter = *GameDataManager::GetData<GameData::ChapterInfoSpec>(UidOf("chapter.5"));
			hero.State.MutableParty()->SetChapterUid(chapter.Uid());
			hero.State.MutableParty()->SetDungeonUid(chapter.AdventureDungeonUid());
			hero.State.MutableParty()->SetStageUid(uid);
			NoteChapter(hero, 5);
			StandIn::RemoveIf(*hero.State.MutableTutorialProcesses(),
			                  [](const auto &guide) { return guide.Uid() == UidOf("guide_tutorial.boss.lost"); });
		});
	}
};

TEST_F(AdventureTest, NobodyWaitsForNewsOfTheParty)
{
	ArriveAt(19);
	// He has lost to a boss before, as he will again.
	User().SetEverBeenFailedForChallenge(true);
	Player.Run(1);
	int polls = 0, bosses = 0, waits = 0;
	Player.BeforeAnswer = [&](const std::string &path) {
		int *const count = path == "/party/requestinvite" ? &polls : path == "/adventure/challengefinish" ? &bosses : nullptr;
		if(count) {
			++*count;
			waits += NetworkManager::Instance().Busy;
		}
	};
	Player.WaitUntil(
	    "some stages", [&] { return polls >= 2; }, 180);
	Road().ChallengeStart();
	Player.GoTo(SceneType::Lobby);
	Player.AfterFrame = [&] { waits += NetworkManager::Instance().Busy; };
	Player.WaitUntil(
	    "the end of the challenge", [&] { return bosses > 0; }, 180);
	Player.Run(1);
	Player.BeforeAnswer = {};
	Player.AfterFrame = {};
	EXPECT_EQ(waits, 0);
}

TEST_F(AdventureTest, AChapterThatThePartyReachedMeanwhileGreetsThePlayerOnHisReturn)
{
	ArriveAtLastBoss();
	GoToPlace(Player, "LabyrinthDungeon");
	EnterDungeon(Player);
	Player.Server.Game.Combat->StartChallenge(Player.Hero(), User().AdventureStageUid);
	WaitForNextChapter();
	Player.Run(10);
	ReturnToMap(Player);
	Player.Tap("CombatButton");
	Player.WaitUntil("the greeting", IsGreeted, 10);
	Player.Look("greeting", 1);
}

TEST_F(AdventureTest, ANewChapterGreetsOnceThoughTheConnectionBrokeAsTheBossFell)
{
	ArriveAtLastBoss();
	Road().ChallengeStart();
	WaitForNextChapter();
	Player.Server.Game.Combat->HangUp();
	Player.WaitUntil("the greeting", IsGreeted, 10);
	Player.Run(6);
	Player.PressBackKey();
	Player.Run(30);
	EXPECT_FALSE(IsGreeted());
}

TEST_F(AdventureTest, TheRibbonOfAnAchievementNamesTheGoalThatWasReached)
{
	Player.Arrive();
	const auto record = std::make_shared<DBAchievement>(*User().Achievements.at(0)->Achievement);
	GameData::AchievementInfoSpec spec;
	spec.SetDesc("Reach level {0}");
	for(const uint32_t goal : {10, 20, 40})
		spec.AddAchieveCounts(goal);
	record->SetProcessIndex(2);
	AchievementInfo achievement(record);
	achievement.Spec = &spec;
	UIManager::Instance()->ShowAchievementToastPopup(achievement);
	Player.WaitUntil(
	    "the ribbon", [&] { return Player.Words().find("Reach level 40 II") != std::string::npos; }, 30);
}

TEST_F(AdventureTest, ACompanionsCardTellsOnceWhatHeDoes)
{
	Player.Arrive();
	GatherParty(Player);
	Player.GoTo(SceneType::Combat);
	PartyView &cards = *CombatSceneRoot::Instance->CombatViewManager()->PartyView;
	const PartyStatusView &card = *cards.StatusViews[0];
	PartyMemberStatus status{{}, card.UnitId(), true, UserAction::BlackSmith};
	const auto expectIcon = [&](bool isShown, const char *when) {
		EXPECT_EQ(card.ActionNotifierAnimation->Owner().Alpha > 0, isShown) << when;
	};
	User().OnUpdatePartyMemberStatus(status);
	Player.Run(.3f);
	cards.Invalidate();
	Player.Run(.3f);
	expectIcon(true, "a stage has ended meanwhile");
	Player.Run(2);
	cards.Invalidate();
	Player.Run(.3f);
	expectIcon(false, "another stage has ended");
	status.Connected = false;
	User().OnUpdatePartyMemberStatus(status);
	Player.Run(.3f);
	expectIcon(false, "he has left the game");
	EXPECT_TRUE(card.OffIndicator->IsActive());

	status.Connected = true;
	User().OnUpdatePartyMemberStatus(status);
	EXPECT_FALSE(card.OffIndicator->IsActive());
	PartyStatus withoutHim;
	withoutHim.OnConnected(User().CharacterId);
	User().OnLoadPartyStatus(withoutHim);
	EXPECT_TRUE(card.OffIndicator->IsActive()) << "he left while the player had no connection";
	Player.Run(2);
	User().OnUpdatePartyMemberStatus(status);
	Player.Run(.3f);
	expectIcon(true, "he is at the forge again");
	cards.StatusViews[0]->BindUnit(User().CharacterId);
	expectIcon(false, "somebody else has his card");
}

TEST_F(AdventureTest, NewMembersAreWelcomedOneAfterTheOther)
{
	Player.Arrive();
	CombatViewManager::MemberInfoList members;
	for(const char *name : {"Orla", "Bram"}) {
		DBCharacter &character = *members.emplace_back(std::make_shared<Protocol::MemberInfo>())->MutableCharacter();
		character.SetDbid(name);
		character.SetNickname(name);
	}
	CombatSceneRoot::Instance->CombatViewManager()->UpdatePartyView(members);
	for(const char *welcome : {"Welcome, Orla!", "Welcome, Bram!"})
		Player.WaitUntil(
		    welcome, [&] { return Player.Words().find(welcome) != std::string::npos; }, 8);
}

TEST_F(AdventureTest, AGuideMayBringAReward)
{
	const uint64_t guide = UidOf("guide_tutorial.boss.lost");
	Player.Arrive();
	Player.ClosePopups();
	Player.Hero().State.MutableTutorialProcesses()->Clear();
	const int64_t gems = User().CurrentBlueGem();
	GuideManager::Instance().SaveGuideProcess(guide);
	Player.Look("the reward", 1);
	EXPECT_TRUE(UIManager::Instance()->IsModalOpened<ItemAcquirementPopup>(SceneType::Combat, UILayer::TopModalLayer));
	EXPECT_EQ(User().CurrentBlueGem(), gems + 100);
	// What explains it closes first.
	Player.Tap("OnlyOneSlot");
	for(const bool isStillThere : {true, false}) {
		Player.Run(1);
		Player.PressBackKey();
		Player.Run(1);
		EXPECT_EQ(UIManager::Instance()->IsModalOpened<ItemAcquirementPopup>(SceneType::Combat, UILayer::TopModalLayer),
		          isStillThere);
	}
	EXPECT_TRUE(UIManager::Instance()->TopModalStack()->empty());
}

} // namespace
TEST_F(AdventureTest, AnAnswerWithoutItsRecordIsToldAsAFailure)
{
	Player.Arrive();
	Player.Refusals["/adventure/autohuntingstart"] = Player.Refusals["/adventure/challengestart"] = Protocol::ResponseInfo::ER_OK;
	const auto expectBox = [&](Key text) {
		Player.WaitUntil(
		    "the box", [&] { return Player.Words().find(TextDataManager::GetText(text)) != std::string::npos; }, 5);
		Player.Tap("BtnDualYes");
	};
	CombatSceneRoot::Instance->AdventureAutoHuntingStart(true);
	expectBox("lang.autohunting.desc.use.fail");
	Player.Tap("ChallengeButton");
	expectBox("lang.adventure.challenge.fail");
}

TEST_F(AdventureTest, ToastsAndRibbonsNameWhatWasGained)
{
	Player.Arrive();
	UIManager &ui = *UIManager::Instance();
	Protocol::ResourceChanges changes;
	changes.MutableGold()->SetDelta(1234);
	changes.MutableBlueGem()->SetDelta(77);
	ui.ShowToastPopup(changes);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.achievement.bluegem.get", "77")));
	Player.Run(4);
	ui.ShowMissionToastPopup("Feed the cat");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.mission.complete", "Feed the cat")));
	Player.Run(4);
	for(const auto &info : User().Achievements)
		if(info->Spec->AchieveCounts().size() > 2) {
			info->Achievement->SetProcessIndex(2);
			ui.ShowAchievementToastPopup(*info);
			Player.Run(.5f);
			EXPECT_THAT(Player.Words(), HasSubstr(GetAchievementDesc(*info->Spec, 2) + " II"));
			return;
		}
	FAIL() << "no achievement has three steps";
}

TEST_F(AdventureTest, TheSpoilsOfAHuntAreCounted)
{
	Player.Arrive();
	const size_t pieces = User().Equips.size();
	const uint64_t nails = User().GetItemCount("item.stone.iron"_uid);
	Player.Tap("AutoHuntingButton");
	Player.Run(.5f);
	Player.Tap("AutoHuntingButton");
	Player.WaitUntil("the spoils", [&] { return Player.CanTap("CollectButton"); });
	const auto spoils = UIManager::Instance()->GetModalOpened<AutoHuntingRewardPopup>();
	EXPECT_GT(User().Equips.size(), pieces);
	EXPECT_EQ(spoils->EquipText->Text(), std::to_string(User().Equips.size() - pieces));
	EXPECT_EQ(spoils->StoneIronText->Text(), std::to_string(User().GetItemCount("item.stone.iron"_uid) - nails));
}

TEST_F(AdventureTest, ANewPartyIsAnnouncedAsComingOrAsPresent)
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

TEST_F(AdventureTest, APartyTalksOnTheWayAndIsNotAdvisedToFindOne)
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

TEST_F(AdventureTest, TheCreditsFollowTheLastBoss)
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

TEST_F(AdventureTest, WhatOpensByItselfAfterABossComesAlone)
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
	const auto isPraised = [=] { return GuideManager::Instance().IsCurrentGuide(praise); };
	const auto isOffered = [] { return UIManager::Instance()->IsModalOpened<ConditionalPurchasePopup>(); };
	Road().ChallengeStart();
	// The end of the fight is still to be shown when another answer tells where the party is now.
	WaitForNextChapter();
	User().ReqPartyInfo();
	Player.WaitUntil("the answer", [] { return User().AdventureChapterUid == UidOf("chapter.3"); });
	ASSERT_EQ(Player.Asked["/adventure/challengefinish"], 0);
	const auto wayOn = [] { return UIManager::Instance()->GetModalOpened<AdventureAdvanceRewardPopup>(SceneType::Combat); };
	Player.WaitUntil("the way on", [=] { return bool(wayOn()); });
	EXPECT_EQ(wayOn()->CurrentStage->Text(), TextDataManager::GetText("lang.chapter.2.name"));
	EXPECT_EQ(wayOn()->CurrentStageNumber->Text(), GetStageName(UidOf("adventure_stage.chapter2.20")));
	Player.WaitUntil("the greeting of the new chapter", IsGreeted, 10);
	// As when the boss was an achievement, too.
	User().OnAchievementUpdated();
	Player.Run(6);
	EXPECT_FALSE(isPraised() || isOffered());
	Player.Tap("BackCoverButton");
	Player.WaitUntil("praise", isPraised, 2);
	Player.Run(2);
	EXPECT_FALSE(IsGreeted() || isOffered());
	Player.TapAt({540, 960});
	Player.WaitUntil("the offer", isOffered, 5);
	EXPECT_FALSE(isPraised());
}

TEST_F(AdventureTest, AChapterReachedDuringAGreetingIsGreetedNext)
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

TEST_F(AdventureTest, AHuntInTheFirstChapterBringsSpoils)
{
	Player.Arrive([](StandIn::Hero &hero) { PutOnStage(hero, 1, 4); });
	Player.Tap("AutoHuntingButton");
	Player.Run(1);
	Player.Tap("AutoHuntingButton");
	// They wait for a player who is elsewhere when they come.
	Player.GoTo(SceneType::Lobby);
	Player.Run(5);
	Player.GoTo(SceneType::Combat);
	Player.WaitUntil("the spoils", [&] { return Player.CanTap("CollectButton"); });
	const auto spoils = World::Find<AutoHuntingRewardPopup>();
	for(const auto &count : {spoils->GoldText, spoils->EquipText, spoils->ScrollText, spoils->StoneIronText})
		EXPECT_THAT(count->Text(), testing::ContainsRegex("[1-9]")) << count->Owner().Name;
}

TEST_F(AdventureTest, ATouchOnTheGoalLeadsToItsScreen)
{
	Player.Arrive();
	Player.WaitUntil("the goal", [] { return GoalNotification::Instance->Body->IsActive(); });
	// The first mission is done on the map; the second in the skill lab.
	const uint64_t first = UidOf("mission.season1.daily.1");
	User().CurrentMissions[first] = std::make_shared<DBMission>();
	User().CurrentMissions[first]->SetCount(3);
	GoalNotification::Instance->Invalidate(false);
	WaitForWords("Upgrade skills 5 times", 1);
	Player.Tap("Body");
	Player.WaitUntil(
	    "the skill lab", [] { return UIManager::Instance()->IsPopupOpened("TrainingCampPopup"); }, 10);
}

TEST_F(AdventureTest, AHerosBarPlaysItsClipsAndNamesHisGains)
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

TEST_F(AdventureTest, TheBackgroundFindsTheAnimatorsThatFollowTheFight)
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

TEST_F(AdventureTest, TheLastStageHasNoBossAndALostStageNamesTheWayBack)
{
	ArriveAt(20);
	Road().ChallengeStart();
	WaitForWords(TextDataManager::GetText("lang.error.challenge.last_stage"), 3);
	Player.ClosePopups();
	Player.WaitUntil(
	    "the defeat", [] { return UIManager::Instance()->IsModalOpened<AdventureRewardPopup>(SceneType::Combat); }, 200);
	const std::string chapter = TextDataManager::GetText("lang.chapter.5.name");
	const auto &stage = *GameDataManager::GetData<GameData::AdventureStageInfoSpec>(User().PartyStageUid());
	EXPECT_NE(stage.Uid(), UidOf("adventure_stage.chapter5.20"));
	WaitForWords(TextDataManager::GetFormattedText("lang.adventure.stage.move", chapter + " " + stage.Name()), 1);
}

TEST_F(AdventureTest, AChaptersFirstStageIsLostUnderItsOwnName)
{
	ArriveAt(1);
	Player.WaitUntil(
	    "the defeat", [] { return UIManager::Instance()->IsModalOpened<AdventureRewardPopup>(SceneType::Combat); }, 200);
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("The Kiln Stage 1"), HasSubstr("back to The Sunken Abbey Stage 20")));
}

TEST_F(AdventureTest, TheBossThatIsShownIsTheOneThatCanBeChallenged)
{
	ArriveAt(19);
	Player.Tap("BossInfoButton");
	const uint64_t lost = User().PartyStageUid();
	Player.WaitUntil(
	    "the way back", [=] { return User().PartyStageUid() != lost; }, 200);
	Player.Run(1);
	const auto &stage = *GameDataManager::GetData<GameData::AdventureStageInfoSpec>(User().PartyStageUid());
	EXPECT_THAT(Player.Words(), HasSubstr(GameDataManager::GetData<GameData::MonsterInfoSpec>(stage.BossUids()[0])->Name()));
}

TEST_F(AdventureTest, OnlyTheFightRunsAtTheChosenSpeed)
{
	Player.Arrive();
	Player.TapWords("×1");
	EXPECT_EQ(GameTime::Scale, 1.5f);
	Player.GoTo(SceneType::Lobby);
	EXPECT_EQ(GameTime::Scale, 1);
	Player.GoTo(SceneType::Combat);
	EXPECT_EQ(GameTime::Scale, 1.5f);
}

TEST_F(AdventureTest, ALostChallengeIsRememberedAndConsoledOver)
{
	ArriveAt(19);
	EXPECT_FALSE(User().EverBeenFailedForChallenge());
	// A challenge that is won after an earlier defeat needs no consolation.
	User().SetEverBeenFailedForChallenge(true);
	EXPECT_FALSE(GuideManager::Instance().DispatchGuideEvent(GuideEventType::ChallengeFinished));
	User().SetEverBeenFailedForChallenge(false);
	Road().ChallengeStart();
	Player.WaitUntil(
	    "the defeat", [] { return User().EverBeenFailedForChallenge(); }, 300);
	EXPECT_TRUE(UIManager::Instance()->IsModalOpened<AdventureRewardPopup>(SceneType::Combat));
	Player.Run(1);
	Player.PressBackKey();
	WaitForWords(TextDataManager::GetText("lang.guide.boss.lost"), .5f);
}

} // namespace Tavro
