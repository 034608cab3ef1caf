#include "PlayerTest.h"

#include "Client/Managers/GuideManager.h"
#include "Client/Managers/QornSDKManager.h"

#include <gmock/gmock.h>

namespace Tavro {

using namespace GameData;
using namespace Protocol;
using testing::ElementsAre;
using testing::IsEmpty;

class PlayerState : public PlayerTest {};

TEST_F(PlayerState, KeepsWhatTheAnswersBring)
{
	SignIn();
	int told = 0;
	User().OnAntiqueUpdate.Add({&User(), [&told](const auto &) { ++told; }});
	using Records = std::vector<std::pair<const char *, const char *>>;
	const auto bring = [this](const Records &records) {
		Receive([&records](Response &response) {
			for(const auto &[proc, id] : records) {
				DBAntique &antique = *response.MutablePackageBuy()->AddAntiques();
				antique.SetProc(proc);
				antique.SetDbid(id);
				DBRankReward &reward = *response.MutableRankList()->AddRankRewards();
				reward.SetProc(proc);
				reward.SetDbid(id);
			}
		});
		return IdsOf(User().Antiques);
	};
	EXPECT_THAT(bring({{"load", "a"}, {"add", "b"}, {"load", "c"}}), ElementsAre("a", "b", "c"));
	EXPECT_THAT(bring({{"update", "a"}}), ElementsAre("b", "c", "a"));
	EXPECT_THAT(bring({{"DELETE", "c"}, {"Delete", "unknown"}}), ElementsAre("b", "a"));
	// Of several with one id the last counts.
	EXPECT_THAT(bring({{"delete", "b"}, {"add", "b"}, {"add", "d"}, {"remove", "b"}, {"delete", "d"}}), ElementsAre("a", "b"));
	EXPECT_THAT(bring({{"load", ""}, {"load", ""}}), ElementsAre("a", "b", ""));
	EXPECT_EQ(told, 5);
	// An answer that could carry antiques is reported even without any.
	Receive([](Response &response) { response.MutablePackageBuy(); });
	EXPECT_EQ(told, 6);
}

TEST_F(PlayerState, KnowsTheAccountsOwnCharacters)
{
	const auto bring = [this](const char *proc, const char *id, const char *user) {
		Receive([=](Response &response) {
			DBCharacter &character = *response.MutableCharacterEquip()->MutableCharacter();
			character.SetProc(proc);
			character.SetDbid(id);
			character.SetUserId(user);
		});
		return User().CharacterId;
	};
	EXPECT_EQ(bring("add", "C0", "U1"), "");
	EXPECT_EQ(User().CurrentGold(), -1);
	SignIn();
	int told = 0;
	User().OnCharacterUpdate.Add({&User(), [&told](const auto &) { ++told; }});
	EXPECT_EQ(bring("add", "C9", "U9"), "C1");
	EXPECT_EQ(told, 0);
	EXPECT_EQ(bring("add", "C2", "U1"), "C2");
	EXPECT_EQ(bring("Delete", "C2", ""), "C2");
	EXPECT_EQ(told, 2);
	EXPECT_EQ(User().CurrentCharacter(), nullptr);
	EXPECT_THAT(IdsOf(User().Characters), ElementsAre("C1"));
	EXPECT_EQ(User().GetLastOnlineCharacterId(), "C1");
}

TEST_F(PlayerState, KeepsTheSetupsBesideAnotherOwnCharacterInTheParty)
{
	SignIn([](ResCharacterSelect &answer) {
		answer.AddCharacterPresets()->SetPresetCharacterId("C1");
		for(const char *id : {"C1", "C2"}) {
			DBCharacter &member = *answer.AddPartyMembers();
			member = answer.Character();
			member.SetDbid(id);
			*answer.AddMemberInfo()->MutableCharacter() = member;
		}
	});
	EXPECT_EQ(User().CharacterId, "C1");
	const auto own = CombatSettingManager::Instance().MyPartyMemberInfo();
	ASSERT_TRUE(own);
	EXPECT_EQ(own->Presets.size(), 1u);
}

TEST_F(PlayerState, SortsAndMarksEquipment)
{
	Tables.Add<EquipGradeSpec>("equip_grade.5").SetMaxLevel(10);
	for(const char *key : {"sword", "axe"}) {
		EquipSpec &spec = Tables.Add<EquipSpec>(key);
		spec.SetType(ET_Weapon);
		spec.SetBaseUid(spec.Uid());
		spec.SetEquipSoulType(EquipSoulType_Soul);
	}
	SignIn([](ResCharacterSelect &answer) {
		answer.MutableCharacter()->SetWeaponId("e1");
		struct {
			const char *id;
			uint32_t grade = 5, level = 10;
			bool seen = true, moving = false;
			uint64_t time = 100;
			const char *key = "sword";
		} pieces[] = {{.id = "e1"},
		              {.id = "e2"},
		              {.id = "e3", .grade = 12, .moving = true},
		              {.id = "e4", .seen = false, .time = 900, .key = "axe"},
		              {.id = "e5", .grade = 6, .level = 1},
		              {.id = "e6", .time = 99}};
		for(const auto &piece : pieces) {
			DBEquip &equip = *answer.AddEquips();
			equip.SetDbid(piece.id);
			equip.SetGrade(piece.grade);
			equip.SetLevel(piece.level);
			equip.SetCheck(piece.seen);
			equip.SetInTransaction(piece.moving);
			equip.SetCt(piece.time);
			equip.SetUid(UidOf(piece.key));
		}
	});
	EXPECT_THAT(IdsOf(User().Equips), ElementsAre("e5", "e4", "e6", "e2", "e1", "e3"));
	EXPECT_EQ(User().EquipInventory[ET_Weapon].size(), 6u);
	EXPECT_TRUE(User().IsNew(*User().GetEquip("e4")));
	EXPECT_FALSE(User().IsNew(*User().GetEquip("e6")));
	DBEquip ofAnother = *User().GetEquip("e4");
	ofAnother.SetDbid("x1");
	EXPECT_FALSE(User().IsNew(ofAnother));
	EXPECT_EQ(User().MythrilMiningBonus(), 20);

	using enum UserManager::EquipStatus;
	const auto statusOf = [this](const char *id) { return User().CheckEquipStatus(*User().GetEquip(id)); };
	EXPECT_EQ(statusOf("e1"), Upgradable);
	EXPECT_EQ(statusOf("e5"), BetterEquip);
	Receive([](Response &response) {
		DBCharacter &character = *response.MutableCharacterEquip()->MutableCharacter();
		character.SetDbid("C1");
		character.SetUserId("U1");
		character.SetWeaponId("sold");
	});
	EXPECT_EQ(statusOf("e1"), Both);
	Receive([](Response &response) {
		DBCharacter &character = *response.MutableCharacterEquip()->MutableCharacter();
		character.SetDbid("C1");
		character.SetUserId("U1");
	});
	EXPECT_EQ(statusOf("e1"), BetterEquip);
}

TEST_F(PlayerState, CountsItemsInAllTheirStacks)
{
	Tables.Add<ItemSpec>("scroll");
	SignIn([](ResCharacterSelect &answer) {
		for(const auto &[id, key, count] : {std::tuple("i1", "scroll", 3), {"i2", "unknown", 9}, {"i3", "scroll", 4}}) {
			DBItem &item = *answer.AddItems();
			item.SetDbid(id);
			item.SetUid(UidOf(key));
			item.SetCount(count);
			item.SetCountDelta(1);
		}
	});
	EXPECT_EQ(User().GetItemCount(UidOf("scroll")), 7u);
	EXPECT_EQ(User().GetItemCountDelta(UidOf("scroll")), 2u);
	EXPECT_EQ(User().GetItemCount(UidOf("unknown")), 0u);
	EXPECT_EQ(User().GetItem(UidOf("unknown"))->Dbid(), "i2");
	EXPECT_EQ(User().GetItem("i3")->Count(), 4);
}

TEST_F(PlayerState, ComesIntoPlayBesideItsRival)
{
	struct {
		uint32_t before, now;
		int delta;
		uint32_t other;
	} cases[] = {{0, 7, 7, 6}, {5, 3, -2, 4}, {3, 5, 2, 4}};
	for(const auto &one : cases) {
		SignIn([&one](ResCharacterSelect &answer) {
			answer.SetLeagueRankOld(one.before);
			answer.SetLeagueRankNew(one.now);
			for(uint32_t rank = 1; rank < 9; ++rank)
				answer.AddLeagueRankParties()->SetRank(rank);
		});
		EXPECT_EQ(User().RankDelta, one.delta);
		EXPECT_EQ(User().MyRankParty->Rank(), one.now);
		EXPECT_EQ(User().OthersRankParty->Rank(), one.other);
	}
}

TEST_F(PlayerState, AnnouncesAMissionOnce)
{
	Tables.Add<MissionInfoSpec>("mission.1").SetMissionType(Mission_Daily);
	Tables.Add<MissionScheduleInfoSpec>("season").SetMissionRewardUidPrefix("medals");
	for(int step = 1; step <= 3; ++step)
		Tables.Add<MissionRewardInfoSpec>("medals." + std::to_string(step)).SetRequireMedalCount(10 * step);
	const auto fill = [](ResCharacterSelect &answer) {
		DBMission &mission = *answer.AddMissions();
		mission.SetDbid("m1");
		mission.SetUid(UidOf("mission.1"));
		mission.SetScheduleUid(UidOf("season"));
		mission.SetComplete(true);
		answer.MutableMissionReward()->SetScheduleUid(UidOf("season"));
		answer.MutableMissionReward()->SetMedalCount(25);
		answer.MutableMissionReward()->AddRewardUids(UidOf("medals.1"));
		answer.AddAntiques()->SetDbid("find");
	};
	const auto announcements = [this] { return std::count(Asked.begin(), Asked.end(), "/character/savesettingitem"); };
	SignIn(fill);
	EXPECT_EQ(announcements(), 1);
	EXPECT_TRUE(User().MissionDailyReward);
	EXPECT_TRUE(User().MissionItemReward);
	EXPECT_FALSE(User().MissionWeeklyReward);

	// After a restart only the server knows that it was announced.
	UserManager::Reload();
	SignIn([&fill](ResCharacterSelect &answer) {
		fill(answer);
		SettingItem &announced = *answer.AddSettingItems();
		announced.SetKey("mission.1");
		announced.SetStrValue("m1");
	});
	EXPECT_EQ(announcements(), 1);
	// Nor does selecting the character twice double anything.
	SignIn(fill);
	EXPECT_THAT(IdsOf(User().Antiques), ElementsAre("find"));
}

TEST_F(PlayerState, BeginsAnewWithEachSelection)
{
	SignIn([](ResCharacterSelect &answer) {
		answer.AddItems()->SetDbid("i1");
		answer.AddMissions()->SetDbid("yesterday's");
		answer.MutablePackageSubscriptionInfo()->SetDbid("s1");
		TutorialProcess &guide = *answer.AddTutorialProcesses();
		guide.SetUid(7);
		guide.SetDone(true);
	});
	RedDotManager::Instance()->UpdateTag(RedDotTag::Mail, TagStatus(true));
	User().MyArenaInfo = std::make_shared<DBArenaInfo>();
	User().MissionRewardAvailable = true;
	// The account, which comes only with the sign-in.
	User().Leagues = {std::make_shared<DBLeague>()};
	User().CharacterParties = {std::make_shared<DBParty>()};
	google::protobuf::RepeatedPtrField<SettingItem> items;
	items.Add()->SetKey(UserManager::AnalyticKey("Login Complete"));
	User().UpdateUserSettingItems(items);

	SignIn([](ResCharacterSelect &answer) { answer.AddMissions()->SetDbid("today's"); });
	EXPECT_TRUE(User().Items.IsEmpty());
	EXPECT_THAT(IdsOf(User().Missions), ElementsAre("today's"));
	EXPECT_EQ(User().SubscriptionInfo, nullptr);
	EXPECT_EQ(User().MyArenaInfo, nullptr);
	EXPECT_FALSE(User().MissionRewardAvailable);
	EXPECT_FALSE(GuideManager::Instance().IsGuideDone(7));
	EXPECT_EQ(RedDotManager::Instance()->GetStatus(RedDotTag::Mail), nullptr);
	EXPECT_EQ(User().Leagues.size(), 1u);
	EXPECT_EQ(User().CharacterParties.size(), 1u);
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::LoginComplete));
}

TEST_F(PlayerState, ListensOnlyAsLongAsItLives)
{
	SignIn([](ResCharacterSelect &answer) { answer.AddItems()->SetDbid("i1"); });
	User().Party = std::make_shared<DBParty>();
	User().ResetData();
	EXPECT_TRUE(User().Items.IsEmpty());
	EXPECT_TRUE(User().Party && User().CurrentCharacter());
	bool called = false;
	User().RequestItemList("C1", {&User(), [&called](const ResItemList &) { called = true; }});
	UserManager::Reload();
	Run();
	EXPECT_FALSE(called);
	EXPECT_EQ(User().User, nullptr);
}

TEST_F(PlayerState, TakesTheAccountToAnotherCharacter)
{
	SignIn([](ResCharacterSelect &answer) {
		answer.MutableParty()->SetDbid("P1");
		answer.MutableParty()->SetCharacter0Id("C1");
		answer.AddItems()->SetDbid("i1");
	});
	google::protobuf::RepeatedPtrField<SettingItem> items;
	items.Add()->SetKey(UserManager::AnalyticKey("Login Complete"));
	User().UpdateUserSettingItems(items);
	SettingManager::ChangeCharacter();
	EXPECT_EQ(User().UserId, "U1");
	EXPECT_THAT(IdsOf(User().Characters), ElementsAre("C1"));
	EXPECT_THAT(IdsOf(User().CharacterParties), ElementsAre("P1"));
	EXPECT_TRUE(User().IsMyParty("P1"));
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::LoginComplete));
	EXPECT_TRUE(User().Items.IsEmpty());
	EXPECT_FALSE(User().IsCharacterSelected);

	SettingManager::RestartGame();
	EXPECT_EQ(User().User, nullptr);
	EXPECT_EQ(User().CurrentCharacter(), nullptr);
}

TEST_F(PlayerState, KnowsItsPlaceInTheParty)
{
	SignIn();
	const auto bring = [this](const char *member, const char *captain, std::initializer_list<const char *> managers,
	                          int members) {
		Receive([&](Response &response) {
			DBParty &party = *response.MutablePartyInfo()->MutableParty();
			party.SetDbid("P1");
			party.SetCharacter2Id(member);
			party.SetCaptainCharacterId(captain);
			party.SetStageUid(5);
			for(const char *manager : managers)
				party.AddManagerIds(manager);
			for(int i = 0; i < members; ++i)
				response.MutablePartyInfo()->AddMemberInfo()->MutableCharacter()->SetDbid(i ? "other" + std::to_string(i) : "C1");
		});
		return std::string() + (User().IsSoloParty ? 's' : '-') + (User().IsPartyLeader ? 'l' : '-') +
		       (User().IsPartyManager ? 'm' : '-');
	};
	EXPECT_EQ(bring("somebody", "C1", {}, 2), "---");
	EXPECT_EQ(User().Party, nullptr);
	EXPECT_EQ(bring("C1", "other1", {"C1"}, 1), "sl-");
	EXPECT_EQ(User().AdventureStageUid, 5u);
	EXPECT_EQ(bring("C1", "other1", {"other1", "C1"}, 2), "--m");
	EXPECT_EQ(bring("C1", "C1", {"", "C1"}, 2), "-l-");
	EXPECT_EQ(User().CurrentMemberInfo()->Character().Dbid(), "C1");
}

TEST_F(PlayerState, GroupsNotesByTheOtherOne)
{
	SignIn();
	Receive([](Response &response) {
		for(const auto &[from, to, text, isRead] :
		    {std::tuple("C1", "A", "hello", true), {"A", "C1", "hi", false}, {"B", "C1", "gone", false}}) {
			DBNote &note = *response.MutableMailList()->AddNotes();
			note.SetDbid(text);
			note.SetSenderCharacterId(from);
			note.SetReceiverCharacterId(to);
			note.SetMessage(text);
			note.SetRead(isRead);
			note.SetDelete(std::string_view(from) == "B");
		}
	});
	ASSERT_EQ(User().NoteMap.Count(), 2u);
	EXPECT_EQ(User().NoteMap["A"]->LastMessage, "hi");
	EXPECT_EQ(User().NoteMap["A"]->UnreadCount, 1u);
	EXPECT_EQ(User().NoteMap["B"]->UnreadCount, 0u);
	EXPECT_THAT(User().NoteMap["B"]->Notes, IsEmpty());
}

TEST_F(PlayerState, OffersAPackageForAWhile)
{
	const auto add = [this](const char *key, const char *condition, const char *group) {
		ShopPackageInfoSpec &package = Tables.Add<ShopPackageInfoSpec>(key);
		package.SetIsActive(true);
		package.SetOpenType(PackageOpenType_Condition);
		package.SetOpenCondition(condition);
		package.SetOpenDurationMinute(60);
		package.SetConditionGroup(group);
		package.SetLimitCount(1);
	};
	add("early", "[level:5]", "heroes");
	add("late", "[level:10,chapter:99]", "heroes");
	add("later", "[league:2]", "");
	SignIn();
	User().UpdateConditionalPackageItems("blacksmith");
	EXPECT_EQ(User().GetLatestFreshPackageInfo(""), nullptr);
	User().UpdateConditionalPackageItems("");
	ConditionalPackageInfo *late = User().GetLatestFreshPackageInfo("");
	ASSERT_TRUE(late);
	EXPECT_EQ(late->Uid, UidOf("late"));
	EXPECT_THAT(User().GetOpenedConditionalPackages(), ElementsAre(late));

	using namespace std::chrono_literals;
	DeviceClock::Advance(60min - 1ms);
	EXPECT_TRUE(late->IsOpened());
	DeviceClock::Advance(1ms);
	EXPECT_FALSE(late->IsOpened());
	EXPECT_TRUE(late->IsFresh());
	DeviceClock::Advance(1ms);
	EXPECT_FALSE(late->IsFresh());
	DeviceClock::Advance(-2min);
	// A later offer of the group takes the earlier one with it.
	late->SetPopupShown();
	EXPECT_EQ(User().GetLatestFreshPackageInfo(""), nullptr);
	EXPECT_FALSE(User().GetConditionalPackage(UidOf("early"))->IsFresh());

	User().CurrentLeague = std::make_shared<DBLeague>();
	User().CurrentLeague->SetDbid("L1");
	for(const auto &[age, isMet] : {std::pair(Hour, false), {Day - Hour, false}, {2 * Day - 1 - Minute * 58, true}}) {
		User().CurrentLeague->SetStartTimestamp(TavroTime::UtcNowULong() - age);
		User().UpdateConditionalPackageItems("");
		EXPECT_EQ(User().GetConditionalPackage(UidOf("later"))->ConditionMeet, isMet) << age;
	}
}

TEST_F(PlayerState, KnowsWhichConditionsOfOffersAreMet)
{
	for(const char *key : {"chapter.1", "chapter.2"})
		Tables.Add<ChapterInfoSpec>(key);
	AdventureDungeonInfoSpec &road = Tables.Add<AdventureDungeonInfoSpec>("road");
	road.SetStagePrefix("stage");
	road.SetStageCount(9);
	Tables.Add<AdventureStageInfoSpec>("stage.5");
	AchievementInfoSpec &kills = Tables.Add<AchievementInfoSpec>("kills");
	kills.SetDesc("Defeat {0:n0}");
	for(const uint32_t goal : {1000, 2000})
		kills.AddAchieveCounts(goal);
	SignIn([](ResCharacterSelect &answer) {
		DBAchievement &achievement = *answer.AddAchievements();
		achievement.SetDbid("A1");
		achievement.SetUid(UidOf("kills"));
		achievement.SetCount(1500);
	});
	User().AdventureChapterUid = UidOf("chapter.2");
	User().AdventureStageUid = UidOf("stage.5");
	User().CurrentLeague = std::make_shared<DBLeague>();
	User().CurrentLeague->SetDbid("L1");
	User().CurrentLeague->SetStartTimestamp(Now + Day / 2);
	for(const auto &[condition, isMet] : {std::pair("[chapter:1]", true),
	                                      {"[chapter:2]", false},
	                                      {"[stage:2-4]", true},
	                                      {"[stage:2-5]", false},
	                                      {"[stage:3-1]", false},
	                                      {"[achievement:kills,index:0]", true},
	                                      {"[achievement:kills,index:1]", false},
	                                      {"[league:0]", true},
	                                      {"[league:1]", false}})
		EXPECT_EQ(ConditionalPackageInfo::CheckCondition(ParseCondition(condition)), isMet) << condition;
	EXPECT_FALSE(PackageData::FromJson(R"({"Uid":"one"})"));
	EXPECT_EQ(User().AdventureStageIndex(UidOf("stage.4")), 0u) << "a key without a stage";
	EXPECT_EQ(AchievementInfo::GetDesc(kills), "Defeat 1,000");
}

TEST_F(PlayerState, TakesTheLaterOfTwoEntriesForOneMember)
{
	SignIn();
	Receive([](Response &response) {
		for(const int level : {1, 2}) {
			DBCharacter &character = *response.MutablePartyInfo()->AddMemberInfo()->MutableCharacter();
			character.SetDbid("C2");
			character.SetLevel(level);
		}
	});
	EXPECT_EQ(User().GetMember("C2")->Character().Level(), 2);
}

TEST_F(PlayerState, BlocksNoScreenForWhatFollowsAFight)
{
	SignIn();
	User().OnUpdatePartyMember();
	User().AdventureStageFinish("C1", 1);
	User().AlmanacInfo();
	EXPECT_FALSE(NetworkManager::Instance().Busy);
	Run();
	EXPECT_THAT(Asked, testing::IsSupersetOf({"/party/memberinfo", "/adventure/stagefinish", "/almanac/info"}));
}

TEST_F(PlayerState, SaysInItsRequestsWhatTheyAreAbout)
{
	SignIn();
	const auto sent = [this](auto request) {
		Run();
		request.ParseFromString(Bodies.back());
		request.clear_reqinfo();
		return request.ShortDebugString();
	};
	User().AdventureStageFinish("C1", 5);
	EXPECT_EQ(sent(ReqAdventureStageFinish()), R"(characterId: "C1" stageUid: 5)");
	User().AdventureChallengeStart("C1", 6);
	EXPECT_EQ(sent(ReqAdventureChallengeStart()), R"(characterId: "C1" stageUid: 6)");
	User().InstanceStop("C1", "P");
	EXPECT_EQ(sent(ReqInstanceStop()), R"(characterId: "C1" instanceProcessId: "P")");
	User().InstanceWorldBossStop("C1", "P");
	EXPECT_EQ(sent(ReqInstanceWorldBossStop()), R"(characterId: "C1" instanceProcessId: "P")");
	User().InstanceRiftStop("C1", "P", "K");
	EXPECT_EQ(sent(ReqInstanceRiftStop()), R"(characterId: "C1" dungeonKey: "K" instanceProcessId: "P")");
	User().SignInQorn(7, "token", "did");
	EXPECT_THAT(sent(ReqUserQornSignIn()), testing::HasSubstr(R"(country: "TH")"));
	User().AdventureStart("C1", {}, ConnectState::Connect);
	EXPECT_EQ(sent(ReqAdventureStart()), R"(characterId: "C1" serverIndex: 100)");
}

TEST_F(PlayerState, ReportsAChapterOnceItIsBehind)
{
	for(const char *key : {"chapter.1", "chapter.2", "chapter.3"})
		Tables.Add<ChapterInfoSpec>(key);
	SignIn();
	Receive([](Response &response) {
		DBParty &party = *response.MutablePartyInfo()->MutableParty();
		party.SetDbid("P1");
		party.SetCharacter2Id("C1");
		party.SetChapterUid(UidOf("chapter.3"));
	});
	EXPECT_THAT(Bodies.back(), testing::HasSubstr("Analytic_Ch2 Complete"));
}

TEST_F(PlayerState, RedeemsWhatWasPaidFor)
{
	Tables.Add<ShopGemInfoSpec>("gems").SetGooglePid("store.gems");
	Tables.Add<ShopPackageInfoSpec>("package").SetApplePid("store.package");
	SignIn();
	Asked.clear();
	std::vector<StoreV2Receipt> receipts;
	for(const char *pid : {"store.gems", "store.unknown", "store.package"})
		receipts.emplace_back().product.marketPid = pid;
	receipts[0].bypassInfo = "proof";
	User().StartRoutine(User().CheckReceiptProc(receipts));
	Run();
	EXPECT_THAT(Asked, ElementsAre("/package/buy", "/package/buy"));
	ReqPackageBuy first;
	first.ParseFromString(Bodies[Bodies.size() - 2]);
	EXPECT_EQ(first.Uid(), UidOf("gems"));
	EXPECT_EQ(first.PurchaseBypassInfo(), "proof");
	EXPECT_EQ(first.Device(), "android");
	EXPECT_FALSE(first.IsEmulator());

	Device::Get().SetPlatform(Platform::Android);
	Device::Get().Facts["FINGERPRINT"] = "sdk/generic_x86";
	User().StartRoutine(User().CheckReceiptProc({receipts[0]}));
	Run();
	first.ParseFromString(Bodies.back());
	EXPECT_TRUE(first.IsEmulator());
}

TEST_F(PlayerState, SendsAMilestoneOnce)
{
	SignIn();
	const auto saved = [this] { return std::count(Asked.begin(), Asked.end(), "/user/savesettingitem"); };
	Envelope.AddResponses()->MutableUserSaveSettingItem()->AddUserSettingItems()->SetKey("Analytic_Login Complete");
	for(int i = 0; i < 2; ++i) {
		User().SendAnalyticEvent(AnalyticEvent::LoginComplete);
		User().SendAnalyticEvent(AnalyticEvent::ResourceDL, false);
		Run();
	}
	EXPECT_EQ(saved(), 1);
	User().SetGameLockInfo("game_lock.test.15", true);
	EXPECT_TRUE(User().GetGameLockInfo("game_lock.test.15"));
	EXPECT_FALSE(User().EverBeenFailedForChallenge());
	EXPECT_EQ(User().GetUserInfo("none"), "");
}

TEST_F(PlayerState, ReportsTheMilestonesThatRecordsShow)
{
	SignIn();
	Receive([](Response &response) {
		DBInstanceProcess &run = *response.MutableInstanceFinish()->MutableInstanceProcess();
		run.SetDungeonUid(UidOf("instance_dungeon.chapter.4"));
		run.SetComplete(true);
	});
	// Not always the last one: the collection is asked for as well.
	EXPECT_THAT(Bodies, testing::Contains(testing::HasSubstr("Mithril")));
	for(const auto &[guide, event] :
	    {std::pair{"combat.expert7", "Dungeon"}, {"adventureparty", "Party"}, {"adventureautohunting", "Tutorial"}}) {
		Receive([uid = UidOf("guide_tutorial.adventure.", guide)](Response &response) {
			TutorialProcess &process = *response.MutableCharacterSaveTutorialProcess()->AddTutorialProcesses();
			process.SetUid(uid);
			process.SetDone(true);
		});
		EXPECT_THAT(Bodies, testing::Contains(testing::HasSubstr(std::string("Analytic_") + event)));
	}
}

TEST_F(PlayerState, DropsTheOldestRiftThatAListLacks)
{
	SignIn();
	const auto bring = [this](std::vector<const char *> ids) {
		Receive([&](Response &response) {
			ResInstanceCheck &answer = *response.MutableInstanceCheck();
			for(const char *id : ids)
				answer.AddInstanceRifts()->SetDbid(id);
		});
		return IdsOf(User().InstanceRiftList);
	};
	EXPECT_THAT(bring({"a", "b"}), ElementsAre("a", "b"));
	EXPECT_THAT(bring({"c"}), ElementsAre("b", "c"));
	EXPECT_THAT(bring({"b"}), ElementsAre("c", "b"));
}

TEST_F(PlayerState, AlertsToASeasonThatBeginsOrEnds)
{
	const struct {
		uint64_t Age, Left, SinceAlert;
		const char *KnownSeason;
		bool IsNew, Expires;
	} cases[] = {{Day, 20 * Day, 9 * Day, "", true, false},      {Day, 20 * Day, 9 * Day, "S1", false, false},
	             {4 * Day, 20 * Day, 9 * Day, "", false, false}, {20 * Day, Day, 9 * Day, "S1", false, true},
	             {20 * Day, Day, Hour, "S1", false, false},      {20 * Day, 0, 9 * Day, "S1", false, false}};
	SignIn();
	for(const auto &one : cases) {
		CharacterSetting &settings = *SettingManager::Instance().CharacterData();
		settings.MissionCheckDate = TavroTime::NowULong() - one.SinceAlert;
		settings.MissionRewardDbId = one.KnownSeason;
		Receive([&](Response &response) {
			DBMissionReward &season = *response.MutableMissionList()->MutableMissionReward();
			season.SetDbid("S1");
			season.SetStartTimestamp(Now - one.Age);
			season.SetEndTimestamp(Now + one.Left);
		});
		EXPECT_EQ(User().NeedNewMissionAlert, one.IsNew) << &one - cases;
		EXPECT_EQ(User().NeedMissionExpireAlert, one.Expires) << &one - cases;
	}
}

TEST_F(PlayerState, MarksARankingsRewardOnlyOutsideALeague)
{
	Tables.Add<RankingInfoSpec>("ranking.fighter.1").SetRankGradeType(RankGrade_in20);
	SignIn();
	const auto bring = [this] {
		Receive([](Response &response) {
			DBRankReward &reward = *response.MutableRankList()->AddRankRewards();
			reward.SetDbid("r1");
			reward.SetRankType("Rank_Fighter");
			reward.SetMaxRankGrade("RankGrade_in10");
		});
	};
	const auto isLit = [](RedDotTag tag) {
		const TagStatus *status = RedDotManager::Instance()->GetStatus(tag);
		return status && status->Check(false, 0);
	};
	User().CurrentLeague = std::make_shared<DBLeague>();
	User().CurrentLeague->SetDbid("L1");
	bring();
	EXPECT_FALSE(isLit(RedDotTag::RankingRewardFighter));
	User().CurrentLeague = nullptr;
	bring();
	EXPECT_TRUE(isLit(RedDotTag::RankingRewardFighter));
	EXPECT_FALSE(isLit(RedDotTag::RankingRewardCollector));
}

TEST_F(PlayerState, RemembersWhatWasReadInTheChat)
{
	SignIn();
	const auto join = [this] {
		ChattingChannel history;
		ChattingMessage message;
		for(message.TimeStamp = 1; message.TimeStamp <= 150; ++message.TimeStamp)
			for(const ChattingType type : {ChattingType::General, ChattingType::Party}) {
				message.ChattingType = type;
				history.AddChatting(message);
			}
		User().OnLoadChattingMessage(&history);
		return User().GetChattingMessageCount(int(ChattingType::Party));
	};
	EXPECT_EQ(join(), 99u);
	EXPECT_EQ(User().GetChattingMessageCount(int(ChattingType::Party) | int(ChattingType::General)), 198u);
	User().SaveLastChattingAccessTimeStamp(ChattingType::Party, 147);
	EXPECT_EQ(User().GetChattingMessageCount(int(ChattingType::Party)), 3u);
	EXPECT_EQ(join(), 3u);
	Device::Get().Preferences.SetText("C1_LastChatTimestamp_Party", "yesterday");
	EXPECT_EQ(join(), 99u);
}

TEST_F(PlayerState, KnowsWhatTheMembersOfThePartyDo)
{
	std::vector<std::string> told;
	User().OnPartyMemberStatusUpdate.Add(
	    {&User(), [&told](const PartyMemberStatus &status) { told.push_back(status.CharacterId); }});
	const auto status = [](const char *id, bool isConnected, UserAction action = UserAction::None) {
		PartyMemberStatus one;
		one.CharacterId = id;
		one.Connected = isConnected;
		one.UserAction = action;
		return one;
	};
	PartyStatus party;
	party.MemberStatusList = {status("C1", true), status("C2", true)};
	User().OnLoadPartyStatus(party);
	User().OnUpdatePartyMemberStatus(status("C2", true, UserAction::SkillLab));
	EXPECT_EQ(User().GetPartyMemberStatus("C2")->UserAction, UserAction::SkillLab);
	User().OnUpdatePartyMemberStatus(status("C2", false));
	EXPECT_FALSE(User().GetPartyMemberStatus("C2"));
	// An unknown member is added, even one who has left.
	User().OnUpdatePartyMemberStatus(status("C3", false));
	EXPECT_TRUE(User().GetPartyMemberStatus("C3"));
	EXPECT_THAT(told, ElementsAre("C1", "C2", "C2", "C2", "C3"));
}

} // namespace Tavro
