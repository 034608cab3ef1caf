#include "HeadlessTest.h"

#include "DevServer/Requests/Company.h"
#include "DevServer/Requests/Requests.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Units/Equip.h"
#include "Rules/Attendance.h"
#include "Rules/Instances.h"
#include "Rules/Loadouts.h"
#include "Rules/Missions.h"
#include "Rules/Possessions.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace Protocol;

/// A rich character, who can have everything that the town offers.
struct TownTest : HeadlessTest {
	template <class Request> Request Make()
	{
		Request request;
		request.SetCharacterId(Id);
		return request;
	}
	template <class Request> typename Request::Answer Do(const Request &request)
	{
		const auto answer = Ask(request);
		EXPECT_EQ(Refused, ResponseInfo::ER_OK) << NameOf(Refused) << " " << request.GetDescriptor()->name();
		return answer;
	}
	const ResCharacterSelect State = Begin("Ysolde");
	const std::string Id = State.Character().Dbid();
	StandIn::Hero &Hero = *Server.Game.Ledger.FindHero(Id);
	TownTest()
	{
		DBSchema::DBCharacter &character = *Hero.State.MutableCharacter();
		for(auto set : {&DBSchema::DBCharacter::SetGold, &DBSchema::DBCharacter::SetBlueGem, &DBSchema::DBCharacter::SetMithril,
		                &DBSchema::DBCharacter::SetAncientCoin})
			(character.*set)(100'000'000);
		for(const auto *item : GameDataManager::GetDataList<GameData::ItemSpec>())
			Server.Game.Gifts.AddItem(Hero, item->Uid(), 10'000);
	}
};

TEST_F(TownTest, ThingsGrowAndComeApart)
{
	// A new piece is as good as the shops say.
	for(const auto &equip : State.Equips())
		EXPECT_TRUE(Equip::LoadSouls(equip)->IsSame(*Equip::LoadSouls(equip.Uid(), 1))) << equip.ShortDebugString();

	auto enhance = Make<ReqEquipEnhance>();
	enhance.SetEquipId(State.Equips()[0].Dbid());
	enhance.SetTargetLevel(3);
	const ResEquipEnhance better = Do(enhance);
	ASSERT_EQ(better.Equips().size(), 1);
	EXPECT_EQ(better.Equips()[0].Level(), 3u);
	EXPECT_EQ(better.Equips()[0].Proc(), "update");
	EXPECT_LT(better.ResourceChange().Gold().Delta(), 0);
	EXPECT_FALSE(better.Items().empty());

	auto draw = Make<ReqEquipGacha2>();
	draw.SetSerial(true);
	const ResEquipGacha2 drawn = Do(draw);
	ASSERT_EQ(drawn.Equips().size(), 10);
	EXPECT_EQ(drawn.Character().MileageEquip(), 10);
	auto fuse = Make<ReqEquipFuse>();
	for(const auto &equip : drawn.Equips())
		fuse.AddEquipIds(equip.Dbid());
	const ResEquipFuse parts = Do(fuse);
	EXPECT_EQ(parts.Equips().size(), 10);
	EXPECT_EQ(parts.Equips()[0].Proc(), "delete");
	EXPECT_FALSE(parts.Items().empty());
	Ask(fuse);
	EXPECT_EQ(Refused, ResponseInfo::ER_ITEM_NOT_ENOUGH) << "they are gone";

	Hero.State.MutableCharacter()->SetLevel(50);
	auto learn = Make<ReqSkillEnhance>();
	learn.SetSkillId(State.Skills()[0].Dbid());
	EXPECT_EQ(Do(learn).Skill().Level(), 2u);
	auto books = Make<ReqSkillGacha>();
	books.SetUseItem(true);
	EXPECT_EQ(Do(books).Skills().size(), 1);
	EXPECT_EQ(Do(Make<ReqBindingstoneGacha>()).BindingStones().size(), 1);

	// All of the practice that is paid for has an effect.
	Server.Game.Gifts.AddExp(Hero, INT32_MAX);
	DBSchema::DBSkillSlot slot = Hero.State.SkillSlots()[0];
	slot.SetMastery(slot.MaxMastery());
	const uint32_t highest = GameDataManager::GetDataList<GameData::SkillGradeSpec>().back()->MaxLevel();
	EXPECT_EQ(GetMastery(slot, highest).MissingLevels, 0u);

	auto use = Make<ReqItemUse>();
	for(const auto *item : GameDataManager::GetDataList<GameData::ItemSpec>()) {
		if(item->itemtype() != GameData::Item_Fragment && item->itemtype() != GameData::Item_RewardItems)
			continue;
		use.SetItemUid(item->Uid());
		EXPECT_GT(Do(use).ByteSizeLong(), 0u);
	}
	// A ticket that is opened at home isn't lost.
	for(const char *ticket : {"equip", "skill", "relic", "ancient_equip", "ancient_book", "binding_stone"}) {
		use.SetItemUid(UidOf("item.ticket.", ticket));
		const ResItemUse found = Do(use);
		EXPECT_EQ(found.Equips().size() + found.Skills().size() + found.Relics().size() + found.BindingStones().size(), 1)
		    << ticket;
	}
}

TEST_F(TownTest, ShopsAndTheJournal)
{
	const ResShopItemList goods = Do(Make<ReqShopItemList>());
	ASSERT_FALSE(goods.ShopItems().empty());
	auto buy = Make<ReqShopBuyItem>();
	buy.SetShopItemId(goods.ShopItems()[0].Dbid());
	for(uint32_t i = 0; i < goods.ShopItems()[0].MaxCount(); ++i)
		Do(buy);
	Ask(buy);
	EXPECT_EQ(Refused, ResponseInfo::ER_SHOP_ITEM_NOT_EXISTS);
	auto restock = Make<ReqShopReset>();
	restock.set_shoptype(GameData::Shop_Market);
	EXPECT_EQ(Do(restock).ShopInfo().ResetInfo()[0].ResetCount(), 1u);

	// What was done is counted, and told beside the answers.
	ASSERT_FALSE(State.Missions().empty());
	const auto isDone = [](const auto &record) { return record.Count() > 0; };
	const ResMissionList missions = Do(Make<ReqMissionList>());
	EXPECT_TRUE(std::any_of(missions.Missions().begin(), missions.Missions().end(), isDone));
	auto medals = Make<ReqMissionReward>();
	medals.SetRewardAll(true);
	Do(medals);
	auto achievements = Make<ReqAchievementReward>();
	achievements.SetRewardAll(true);
	EXPECT_GT(Do(achievements).ResourceChange().BlueGem().Delta(), 0);
	for(const DBSchema::DBAchievement &achievement : Hero.State.Achievements())
		EXPECT_NE(GetStep(achievement).State, AchievementState::Reward) << achievement.Uid();

	auto purchase = Make<ReqPackageBuy>();
	for(const auto *gems : GameDataManager::GetDataList<GameData::ShopGemInfoSpec>()) {
		purchase.SetUid(gems->Uid());
		EXPECT_EQ(Do(purchase).ResourceChange().BlueGem().Delta() > 0, gems->IsFree());
	}
	auto parcels = Make<ReqMailReward>();
	parcels.SetRewardAll(true);
	EXPECT_GT(Do(parcels).ResourceChange().RedGem().Delta(), 10'000);
	auto box = Make<ReqMysteryReward>();
	box.SetMysteryBoxId(Do(Make<ReqMysteryCheck>()).MysteryBoxes()[0].Dbid());
	EXPECT_TRUE(Do(box).MysteryBoxes()[0].Complete());

	auto attend = Make<ReqAttendanceStart>();
	attend.SetRewardItemUid(UidOf("reward.chosen_book.1"));
	EXPECT_FALSE(Do(attend).Attendance().AttendanceDays().empty());
	EXPECT_TRUE(Do(Make<ReqAttendanceReward>()).Attendance().AttendanceDays()[0].Reward());
}

TEST_F(TownTest, Diggers)
{
	auto send = Make<ReqArcheologyExplorationStart>();
	const ResArcheologyExplorationList places = Do(Make<ReqArcheologyExplorationList>());
	for(const auto &place : places.Explorations())
		send.AddExplorationIds(place.Dbid());
	send.SetFirstAction(true);
	const ResArcheologyExplorationStart away = Do(send);
	EXPECT_THAT(away.Character().FirstActions(), testing::Contains("exploration"));
	ASSERT_FALSE(away.Explorations().empty());
	auto back = Make<ReqArcheologyExplorationDone>();
	*back.MutableExplorationIds() = send.ExplorationIds();
	EXPECT_EQ(Do(back).Archeology().Exp(), 0) << "they are still digging";
	DeviceClock::Advance(std::chrono::hours(48));
	const ResArcheologyExplorationDone found = Do(back);
	EXPECT_GT(found.Archeology().Exp() + found.Archeology().Level(), 1);
	EXPECT_EQ(std::ranges::count(found.Explorations(), "none", &DBSchema::DBExploration::Process), places.Explorations().size())
	    << "the next places to go to";
	const auto &feats = Hero.State.Achievements();
	EXPECT_EQ(std::ranges::find(feats, UidOf("achievement.ExplorationDone"), &DBSchema::DBAchievement::Uid)->Count(),
	          uint32_t(send.ExplorationIds().size()));
}

TEST_F(TownTest, Neighbours)
{
	const std::string other = Begin("Corvin").Character().Dbid();
	auto ask = Make<ReqFriendRequest>();
	ask.SetCharacterId(other);
	ask.SetRequestCharacterId(Id);
	Do(ask);
	ReqUserSignIn back;
	back.SetNickname("Ysolde");
	Ask(back, false);
	EXPECT_EQ(Do(Make<ReqFriendList>()).FriendRequestList().size(), 1);
	auto accept = Make<ReqFriendAccept>();
	accept.AddAcceptCharacterIds(other);
	EXPECT_EQ(Do(accept).FriendList()[0].Character().Nickname(), "Corvin");

	auto note = Make<ReqMailSendNote>();
	note.SetReceiverCharacterId(other);
	note.SetMessage("Is the inn open?");
	EXPECT_EQ(Do(note).Note().SenderNickname(), "Ysolde");
	back.SetNickname("Corvin");
	Ask(back, false);
	auto check = Make<ReqMailCheck>();
	check.SetCharacterId(other);
	EXPECT_EQ(Do(check).NewNoteCount(), 1u);
}

TEST_F(TownTest, FindsDuelsAndVisitsCountAsFeats)
{
	Hero.Mail.AddMails()->AddRewardItems()->SetRewardItemUid(UidOf("reward.antique.uncommon"));
	auto parcels = Make<ReqMailReward>();
	parcels.SetRewardAll(true);
	Do(parcels);
	Do(Make<ReqRelicResearchAll>());
	Do(Make<ReqBindingstoneGacha>());
	auto duel = Make<ReqArenaFinishBattle>();
	duel.SetDungeonKey("arena:" + Id);
	Hero.Tries[duel.DungeonKey()].State = StandIn::Hero::Try::Won;
	Do(duel);
	const auto &feats = Hero.State.Achievements();
	for(const auto &[feat, count] : {std::pair{"AntiqueAcquire", 1u},
	                                 {"RelicAcquire", 1u},
	                                 {"BindingCount", 1u},
	                                 {"arenaSuccess", 1u},
	                                 {"ConnectionStack", 1u},
	                                 {"EquipWear", 6u}})
		EXPECT_EQ(std::ranges::find(feats, UidOf("achievement.", feat), &DBSchema::DBAchievement::Uid)->Count(), count) << feat;
}

TEST_F(TownTest, AnAchievementNamesTheHighestStepThatIsReached)
{
	for(const DBSchema::DBAchievement &achievement : State.Achievements()) {
		const auto &goals = GameDataManager::GetData<GameData::AchievementInfoSpec>(achievement.Uid())->AchieveCounts();
		const int step = achievement.ProcessIndex();
		EXPECT_TRUE(step == -1 || achievement.Count() >= goals[step]) << achievement.Uid();
		EXPECT_TRUE(step + 1 == goals.size() || achievement.Count() < goals[step + 1]) << achievement.Uid();
	}
}

TEST_F(TownTest, AShopPlaceMayHaveAnyNumber)
{
	auto &offer = const_cast<GameData::ShopInfoSpec &>(**GameDataManager::GetDataList<GameData::ShopInfoSpec>().begin());
	const uint32_t slot = offer.SlotIndex();
	offer.SetSlotIndex(UINT32_MAX);
	const ResShopItemList shops = Do(Make<ReqShopItemList>());
	offer.SetSlotIndex(slot);
	EXPECT_EQ(std::ranges::count(shops.ShopItems(), UINT32_MAX, &DBSchema::DBShopItem::Slot), 1);
}

TEST_F(TownTest, AFinishPaysForAllFightsSinceTheLastAndCountsOnlyBeatenBosses)
{
	const uint64_t stage = UidOf("adventure_stage.chapter1.1");
	const auto beaten = [&] {
		for(const DBSchema::DBAchievement &one : Hero.State.Achievements())
			if(GameDataManager::GetData<GameData::AchievementInfoSpec>(one.Uid())->achievetype() ==
			   GameData::Achieve_ChallengeSuccess)
				return one.Count();
		return ~0u;
	};
	const auto finish = Make<ReqAdventureChallengeFinish>();
	Hero.Results = {{stage, true, true}};
	const int64_t one = Do(finish).Adventure().GoldDelta();
	EXPECT_GT(one, 0);
	EXPECT_EQ(beaten(), 1u);
	// The road shows what a minute brings, however long the fights are.
	DeviceClock::Advance(std::chrono::seconds(30));
	Hero.Results = {{stage, true}};
	EXPECT_NEAR(double(Do(finish).Adventure().GoldDelta()), double(2 * one), 1);
	Hero.Results = std::deque<StandIn::Hero::Result>(200, {stage, true});
	Hero.Results.push_back({stage, false, true});
	EXPECT_GE(Do(finish).Adventure().GoldDelta(), 200 * one);
	EXPECT_EQ(beaten(), 1u);
	// The party may beat a boss while the player looks at the map.
	Hero.Results = {{stage, true, true}, {stage, false}};
	Do(Make<ReqAdventureStageFinish>());
	EXPECT_EQ(beaten(), 2u);
}

TEST_F(TownTest, ALostStageLeadsBackAndABeatenBossOn)
{
	static constexpr struct {
		int Chapter, Stage;
		bool IsWon;
		int NextChapter, NextStage;
	} cases[] = {{1, 1, false, 1, 1}, {1, 2, false, 1, 1}, {2, 1, false, 1, 20}, {1, 20, true, 2, 1}, {5, 20, true, 5, 20}};
	DBSchema::DBParty &party = *Hero.State.MutableParty();
	const auto stageOf = [](int chapter, int stage) { return UidOf("adventure_stage.chapter", chapter, ".", stage); };
	for(const auto &[chapter, stage, isWon, nextChapter, nextStage] : cases) {
		party.SetChapterUid(UidOf("chapter.", chapter));
		party.SetDungeonUid(UidOf("adventure_dungeon.", chapter));
		EXPECT_EQ(StandIn::SettleStage(Server.Game, party.Dbid(), stageOf(chapter, stage), isWon, isWon),
		          stageOf(nextChapter, nextStage))
		    << chapter << "." << stage;
		EXPECT_EQ(party.ChapterUid(), UidOf("chapter.", nextChapter));
	}
}

TEST_F(TownTest, APromotionCostsGoldAndIsToldOnce)
{
	const uint64_t uid = (*GameDataManager::GetDataList<GameData::RelicInfoSpec>().begin())->Uid();
	Server.Game.Gifts.AddRelic(Hero, uid, 100);
	const int64_t gold = Hero.State.Character().Gold();
	auto promote = Make<ReqRelicPromote>();
	promote.AddRelicUids(uid);
	EXPECT_EQ(Do(promote).Relics().at(0).GradeDelta(), 1);
	EXPECT_LT(Hero.State.Character().Gold(), gold);
	const DBSchema::DBRelic relic = Hero.State.Relics().at(0);
	EXPECT_EQ(relic.GradeDelta(), 0);

	// Copies that are found later belong to the same relic.
	Server.Game.Gifts.AddRelic(Hero, uid, 3);
	ASSERT_EQ(Hero.State.Relics().size(), 1);
	EXPECT_EQ(Hero.State.Relics().at(0).Uid(), relic.Uid());
	EXPECT_EQ(Hero.State.Relics().at(0).Count(), relic.Count() + 3);
}

TEST_F(TownTest, BetterCopiesOfARelicAreListedByTheirNumber)
{
	const GameData::AntiqueInfoSpec &best = *GameDataManager::GetDataList<GameData::AntiqueInfoSpec>().back();
	for(const uint64_t uid : best.Relics())
		Server.Game.Gifts.AddRelic(Hero, GetSibling<GameData::RelicInfoSpec>(uid, 1)->Uid(), 1);
	Server.Game.Gifts.AddAntique(Hero, best.Uid(), 50);
	const auto answer = Do(Make<ReqRelicResearchAll>());
	int64_t listed = 0;
	for(const DBSchema::DBRelic &relic : answer.Relics())
		listed += GetGain(relic).value_or(0);
	EXPECT_EQ(listed, 50);
}

TEST_F(TownTest, ASubscriptionPaysOnEachDayOfItsTerm)
{
	auto buy = Make<ReqPackageBuy>();
	buy.SetUid(UidOf("shop_subscription.lamp"));
	const int before = Do(Make<ReqMailList>()).Mails().size();
	Do(buy);
	// The first four shares have expired by the end, and the purchase never does.
	for(const auto &[days, mails] : {std::pair{0, 1 + 1}, {0, 1 + 1}, {3, 1 + 4}, {100, 1 + 30 - 4}}) {
		DeviceClock::Advance(std::chrono::hours(24 * days));
		const auto letters = Do(Make<ReqMailList>()).Mails();
		EXPECT_EQ(letters.size(), before + mails) << days;
		EXPECT_TRUE(std::ranges::is_sorted(letters, std::greater(), &DBSchema::DBMail::ReceiveTimestamp)) << "the newest first";
	}
}

TEST_F(TownTest, ARankingPaysOnceByMailForThePlacesAtItsEnd)
{
	const std::string rival = Begin("Corvin").Character().Dbid();
	const auto visit = [this](const char *name) {
		ReqUserSignIn back;
		back.SetNickname(name);
		back.SetLang("de");
		Ask(back, false);
	};
	const auto compete = [this](const std::string &id, uint32_t score) {
		auto arena = Make<ReqArenaInfo>();
		arena.SetCharacterId(id);
		Do(arena);
		StandIn::Hero &hero = *Server.Game.Ledger.FindHero(id);
		hero.Arena.MutableArenaInfo()->SetRankingPoint(int(score));
		auto start = Make<ReqInstanceWorldBossStart>();
		start.SetCharacterId(id);
		start.SetInstanceSettingId(hero.State.InstanceWorldBosses().at(0).Dbid());
		Do(start);
		hero.State.MutableInstanceProcesses()->rbegin()->AddWorldBossDamages(score);
	};
	const auto list = [this] {
		std::vector<std::tuple<std::string, std::string, uint32_t>> letters;
		const ResMailList answer = Do(Make<ReqMailList>());
		for(const DBSchema::DBMail &mail : answer.Mails())
			letters.emplace_back(mail.Title(), mail.Message(), mail.RewardItems().at(0).Value());
		return letters;
	};
	compete(rival, 2000);
	visit("Ysolde");
	compete(Id, 1500);
	Hero.Mail.Clear();
	DeviceClock::Advance(std::chrono::hours(7 * 24));
	// The other one is back first, and falls behind in the new season.
	visit("Corvin");
	compete(rival, 10);
	visit("Ysolde");
	const auto letters = list();
	EXPECT_THAT(letters,
	            testing::UnorderedElementsAre(std::tuple("Arenabelohnung", "Dein Platz am Ende der Saison: 2", 800u),
	                                          std::tuple("Drachenbelohnung", "Dein Platz, als der Drache ging: 2", 800u)));
	auto parcels = Make<ReqMailReward>();
	parcels.SetRewardAll(true);
	EXPECT_EQ(Do(parcels).ResourceChange().BlueGem().Delta(), 1600);
	visit("Corvin");
	auto match = Make<ReqArenaMatch>();
	match.SetCharacterId(rival);
	EXPECT_EQ(Do(match).DungeonKey(), "arena:" + Id);
	visit("Ysolde");
	DeviceClock::Advance(std::chrono::hours(7 * 24));
	EXPECT_EQ(list(), letters) << "the hero took no part";
}

TEST_F(TownTest, ANewDayBegins)
{
	const auto firstGoods = [&] { return Do(Make<ReqShopItemList>()).ShopItems()[0].Dbid(); };
	const auto isOver = [](const DBSchema::DBMission &mission) { return mission.EndTimestamp() <= TavroTime::UtcNowULong(); };
	const std::string goods = firstGoods();
	EXPECT_EQ(firstGoods(), goods);
	const auto countLetters = [&] { return Do(Make<ReqMailCheck>()).NewMailCount(); };
	const uint32_t letters = countLetters();
	Hero.Mail.AddMails()->SetDeleteTimestamp(TavroTime::UtcNowULong() + 3'600'000);
	EXPECT_EQ(countLetters(), letters + 1);
	DeviceClock::Advance(std::chrono::hours(24));
	EXPECT_TRUE(std::ranges::any_of(Hero.State.Missions(), isOver));
	EXPECT_EQ(countLetters(), letters);
	EXPECT_NE(firstGoods(), goods);
	EXPECT_FALSE(Hero.State.Missions().empty());
	EXPECT_TRUE(std::ranges::none_of(Hero.State.Missions(), isOver));
}

TEST_F(TownTest, NothingIsLeftOfADayThatTheClockWasSetBackFrom)
{
	DeviceClock::Advance(std::chrono::hours(30 * 24));
	Do(Make<ReqAdventureAutoHuntingStart>());
	auto buy = Make<ReqPackageBuy>();
	buy.SetUid(UidOf("shop_subscription.lamp"));
	Do(buy);
	Do(Make<ReqAttendanceStart>());
	const int letters = Do(Make<ReqMailList>()).Mails().size();
	DeviceClock::Advance(-std::chrono::hours(30 * 24));
	EXPECT_FALSE(Do(Make<ReqMissionList>()).Missions().empty());
	EXPECT_EQ(Hero.State.Adventure().AutoHuntingPersonalUseCount(), 0);
	EXPECT_EQ(Do(Make<ReqMailList>()).Mails().size(), letters + 1) << "the subscription's reward of the day";
	EXPECT_EQ(GetLastSuccessfulAttendanceDay(Do(Make<ReqAttendanceInfo>()).Attendance()), 2u);
	// A small correction at midnight begins no other day.
	constexpr uint64_t day = 24 * 3600 * 1000;
	DeviceClock::Advance(std::chrono::milliseconds(day - TavroTime::UtcNowULong() % day));
	Do(Make<ReqAdventureAutoHuntingStart>());
	DeviceClock::Advance(-std::chrono::seconds(2));
	Do(Make<ReqMissionList>());
	EXPECT_EQ(Hero.State.Adventure().AutoHuntingPersonalUseCount(), 1);
}

TEST_F(TownTest, ABreakInTheCalendarIsOneMissedDay)
{
	auto attend = Make<ReqAttendanceStart>();
	attend.SetRewardItemUid(UidOf("reward.chosen_book.1"));
	Do(attend);
	DeviceClock::Advance(std::chrono::hours(5 * 24));
	EXPECT_EQ(GetLastFailedAttendanceDay(Do(Make<ReqAttendanceInfo>()).Attendance()), 2u);
	auto extend = Make<ReqAttendanceExtend>();
	extend.SetDay(2);
	const DBSchema::DBAttendance run = Do(extend).Attendance();
	EXPECT_EQ(GetLastFailedAttendanceDay(run), 0u);
	EXPECT_EQ(GetLastSuccessfulAttendanceDay(run), 3u) << "today";
}

TEST_F(TownTest, OnlyWhatWasFoundWhileAwayIsNew)
{
	const auto isNew = [](const auto &record) {
		if constexpr(requires { record.CountDelta(); })
			return record.CountDelta() != 0;
		else
			return !record.Check();
	};
	const auto earned = [uid = UidOf("achievement.GoldAcquire")](const ResCharacterSelect &state) {
		return int64_t(std::ranges::find(state.Achievements(), uid, &DBSchema::DBAchievement::Uid)->Count());
	};
	const ResCharacterSelect before = Do(Make<ReqCharacterSelect>());
	Hero.State.MutableAdventure()->SetIdleStartTimestamp(TavroTime::UtcNowULong());
	DeviceClock::Advance(std::chrono::hours(30));
	const ResCharacterSelect back = Do(Make<ReqCharacterSelect>());
	EXPECT_EQ(ElapsedMs(TavroTime::UtcNowULong(), back.Adventure().IdleStartTimestamp()) / 3'600'000, 12u) << "no more is paid";
	const auto pieces = back.Equips().size() - before.Equips().size();
	EXPECT_GT(pieces, 0);
	EXPECT_EQ(std::ranges::count_if(back.Equips(), isNew), pieces);
	EXPECT_GT(back.Adventure().GoldDelta(), 0);
	EXPECT_EQ(earned(back) - earned(before), back.Adventure().GoldDelta());
	const uint64_t iron = UidOf("item.stone.iron");
	const auto find = [&](const ResCharacterSelect &state) {
		return *std::ranges::find(state.Items(), iron, &DBSchema::DBItem::Uid);
	};
	EXPECT_GT(find(back).CountDelta(), 0);
	EXPECT_EQ(find(back).CountDelta(), find(back).Count() - find(before).Count());

	const ResCharacterSelect again = Do(Make<ReqCharacterSelect>());
	EXPECT_TRUE(std::ranges::none_of(again.Equips(), isNew));
	EXPECT_TRUE(std::ranges::none_of(again.Items(), isNew));
}

TEST_F(TownTest, ASecondRiftReplacesTheFirst)
{
	auto open = Make<ReqInstanceRiftOpen>();
	open.SetRiftStoneUid(UidOf("rift_stone.fire.1"));
	Server.Game.Gifts.AddItem(Hero, open.RiftStoneUid(), 2);
	const std::string first = Do(open).InstanceRift().Dbid();
	DeviceClock::Advance(std::chrono::hours(5));
	const DBSchema::DBInstanceRift second = Do(open).InstanceRift();
	EXPECT_NE(second.Dbid(), first);
	EXPECT_EQ(second.Proc(), "add");
}

TEST_F(TownTest, TheBastionGrowsWithTheHeroUntilItIsTried)
{
	const auto open = [&](int level) {
		Hero.State.MutableCharacter()->SetLevel(level);
		return Do(Make<ReqInstanceCheck>()).InstanceBastions()[0];
	};
	EXPECT_EQ(open(10).Level(), 10);
	auto start = Make<ReqInstanceStart>();
	start.SetInstanceSettingId(open(15).Dbid());
	start.set_instancedungeontype(GameData::DCT_Bastion);
	EXPECT_EQ(Do(start).InstanceProcess().Level(), 15);
	EXPECT_EQ(open(60).Level(), 15);
}

TEST_F(TownTest, TheBastionRestsOnTheSameDayInEveryTimeZone)
{
	// A Saturday; in Auckland it is Sunday.
	DeviceClock::Stop(DateTime(2026, 5, 2, 12));
	setenv("TZ", "NZDT-13", 1);
	tzset();
	const ResInstanceCheck answer = Do(Make<ReqInstanceCheck>());
	unsetenv("TZ");
	tzset();
	EXPECT_EQ(GetState(answer.InstanceBastions()[0], nullptr), InstanceState::Closed);
}

TEST_F(TownTest, ALostDungeonLowersTheDanger)
{
	Hero.State.MutablePartyInstance()->SetDangerPoint(200);
	Hero.State.MutablePartyInstance()->SetDangerGrade(3);
	auto open = Make<ReqInstanceCloseAndOpen>();
	open.SetChapterUid(UidOf("chapter.1"));
	open.set_instancedungeontype(GameData::DCT_Chapter);
	auto start = Make<ReqInstanceStart>();
	start.SetInstanceSettingId(Do(open).InstanceChapter().Dbid());
	start.set_instancedungeontype(GameData::DCT_Chapter);
	auto finish = Make<ReqInstanceFinish>();
	finish.SetInstanceProcessId(Do(start).InstanceProcess().Dbid());
	Hero.Tries[start.InstanceSettingId()].State = StandIn::Hero::Try::Lost;
	Do(finish);
	EXPECT_EQ(Hero.State.PartyInstance().DangerGrade(), 2);
}

TEST_F(TownTest, ASoulFindsMoreMithrilUpToTheWeeklyLimit)
{
	const auto mine = [&] {
		auto open = Make<ReqInstanceCloseAndOpen>();
		open.SetChapterUid(UidOf("chapter.1"));
		open.set_instancedungeontype(GameData::DCT_Mine);
		auto start = Make<ReqInstanceStart>();
		start.SetInstanceSettingId(Do(open).InstanceMine().Dbid());
		// An open mine is not replaced, whichever member opens it again.
		EXPECT_EQ(Do(open).InstanceMine().Dbid(), start.InstanceSettingId());
		start.set_instancedungeontype(GameData::DCT_Mine);
		start.SetStageUid(UidOf("instance_mine.chapter1.10"));
		auto finish = Make<ReqInstanceFinish>();
		finish.SetInstanceProcessId(Do(start).InstanceProcess().Dbid());
		Hero.Tries[start.InstanceSettingId()].State = StandIn::Hero::Try::Won;
		const int64_t before = Hero.State.Character().Mithril();
		const int64_t after = Do(finish).Character().Mithril();
		Hero.State.MutableInstanceMines()->at(0).SetEndTimestamp(0);
		return after - before;
	};
	EXPECT_EQ(mine(), 23);
	const std::string cloak = Server.Game.Gifts.AddEquip(Hero, UidOf("equip.warrior.forged.cloak.8"))->Dbid();
	Hero.State.MutableCharacter()->SetCloakId(cloak);
	EXPECT_EQ(mine(), 23 + 4);
	Hero.State.MutableCharacter()->SetMithrilLimitCount(2990);
	EXPECT_EQ(mine(), 10);
	EXPECT_EQ(mine(), 0);
	DeviceClock::Advance(std::chrono::hours(7 * 24));
	Do(Make<ReqInstanceCheck>());
	EXPECT_EQ(mine(), 23 + 4);
}

TEST_F(TownTest, ListsComeWholeAndLoadoutsByPosition)
{
	EXPECT_EQ(Do(Make<ReqItemList>()).Items().size(), Hero.State.Items().size());
	EXPECT_EQ(Do(Make<ReqCharacterGetSetting>()).SkillSlots().size(), 4);
	Hero.State.MutableCharacterSetting()->SetSkill0Uid(0);
	auto look = Make<ReqCharacterInfo>();
	look.SetTargetCharacterId(Id);
	const UserCharacterInfo info = Do(look).UserCharacterInfo();
	EXPECT_EQ(info.Skills().at(0).Dbid(), "");
	EXPECT_EQ(info.Skills().at(1).BaseUid(), Hero.State.CharacterSetting().Skill1Uid());
}

TEST_F(TownTest, ACompanionsPracticeCountsAfterAnotherHasSavedTheParty)
{
	Server.Neighbours.MoveIn();
	StandIn::Hero &companion = *Server.Neighbours.Find("Wren");
	StandIn::Admit(Server.Game, companion, Hero.PartyId());
	Do(Make<ReqCharacterGetSetting>());
	const auto &party = Hero.State.CharacterCoPartySetting();
	const LoadoutNames before = *GetNames(party, companion.Id());
	ASSERT_NE(before.SlotIds[0], "");
	auto save = Make<ReqCharacterCoPartySetting>();
	for(const std::string &id : {companion.Id(), Id})
		save.AddCharacterSkillRelicSets()->SetCharacterId(id);
	Do(save);
	EXPECT_EQ(GetNames(party, companion.Id())->SkillUids[0], 0);
	EXPECT_EQ(GetNames(party, companion.Id())->SlotIds, before.SlotIds);
}

} // namespace
} // namespace Tavro
