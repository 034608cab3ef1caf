/*
 * Checks what is worked out from a player's stored records, from loadouts, equipment and parties
 * to dungeons, rewards and shops. The tests share a fixture that stops the device clock at a fixed
 * moment and holds fresh tables. They fill records by hand, link them to table rows by uid and ask
 * free functions for a state, a count or a choice. Many records are changed step by step between
 * checks, so the order of the lines within a test matters. Times lie one millisecond to either
 * side of a limit to show whether the limit itself counts.
 */
#include "Rules/Archeology.h"
#include "Rules/Attendance.h"
#include "Rules/Characters.h"
#include "Rules/Instances.h"
#include "Rules/Loadouts.h"
#include "Rules/Missions.h"
#include "Rules/Parties.h"
#include "Rules/Possessions.h"
#include "Rules/Ranks.h"
#include "Rules/Shops.h"
#include "Rules/Social.h"
#include "Rules/Talents.h"
#include "SampleTables.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

#include <gmock/gmock.h>

using namespace Tavro;
using namespace Tavro::DBSchema;
using namespace Tavro::GameData;
using testing::ElementsAre;

namespace {

// All times are in milliseconds. Now is far enough from zero that going back 30 days can't wrap
// the unsigned value.
constexpr uint64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour, Now = 1'000 * Day;

// Stops the clock before each test and lets it run again afterwards, even when a check has failed,
// so no test leaves its time to the next.
class PlayerRecords : public testing::Test {
protected:
	PlayerRecords() { DeviceClock::Stop(TavroTime::ToDateTime(Now)); }
	~PlayerRecords() override { DeviceClock::Resume(); }

	SampleTables tables;
};

/// In the order in which lists show them.
std::vector<std::string> Sorted(std::vector<DBEquip> records)
{
	// Sorts its own copy, so a caller can go on using the positions of its list.
	std::sort(records.begin(), records.end(), SortInventory);
	std::vector<std::string> ids;
	for(const DBEquip &record : records)
		ids.push_back(record.Dbid());
	return ids;
}

DBSkill Skill(std::string_view id, uint64_t baseUid, uint32_t level, uint32_t grade)
{
	DBSkill skill;
	skill.SetDbid(id);
	skill.SetBaseUid(baseUid);
	skill.SetLevel(level);
	skill.SetGrade(grade);
	return skill;
}

} // namespace

TEST_F(PlayerRecords, NameALoadoutBySkillLine)
{
	// Four skills share base uid 7. The level decides first, so "a" loses despite its grade 9.
	// Then the grade puts "b" behind, and of the equal "c" and "d" the first one wins.
	const std::map<std::string, DBSkill> skills{{"a", Skill("a", 7, 5, 9)},
	                                            {"b", Skill("b", 7, 7, 3)},
	                                            {"c", Skill("c", 7, 7, 4)},
	                                            {"d", Skill("d", 7, 7, 4)},
	                                            {"e", Skill("e", 8, 1, 1)}};
	EXPECT_EQ(GetTopSkill(skills, 7)->Dbid(), "c");

	DBSkillSlot slot;
	slot.SetDbid("slot");
	slot.SetMastery(1000);
	DBRelic relic;
	relic.SetBaseUid(3);

	DBCharacterSoloDefenceSetting formation;
	formation.SetCharacter1Id("hero");
	formation.SetCharacter1Skill2Uid(7);
	formation.SetCharacter1Slot3Id("slot");
	formation.SetCharacter1Relic0Uid(3);
	// The same character stands in a second place with nothing set. The names must come from the
	// first place, or the loadout below would be empty.
	formation.SetCharacter3Id("hero");
	const auto names = GetNames(formation, "hero");
	ASSERT_TRUE(names);
	EXPECT_FALSE(GetNames(formation, "villain"));
	// The places without a character hold empty ids, and an empty id must not match them.
	EXPECT_FALSE(GetNames(formation, ""));
	const Loadout loadout = FindLoadout(*names, skills, std::vector{slot}, std::vector{&relic});
	// The formation names only the base uid 7; the skill itself is the best one of that line.
	EXPECT_EQ(loadout.Skills[2], &skills.at("c"));
	EXPECT_EQ(loadout.Relics[0], &relic);
	EXPECT_EQ(loadout.Skills[0], nullptr);
	EXPECT_EQ(loadout.Slots[2], nullptr);

	// The same loadout as a character's own, whose fields stand elsewhere.
	DBCharacterSetting own;
	own.SetSkill2Uid(7);
	own.SetSkill3Slot("slot");
	own.SetRelic0Uid(3);
	EXPECT_EQ(GetNames(own), *names);

	tables.SetConfig("config.skill_slot.mastery.level", 100);
	// 1000 mastery at 100 a level makes 10 levels. A skill of level 5 can use only 5 of them, and
	// one of level 4 lacks 6. Above 10 the missing levels stay at 0 instead of wrapping.
	EXPECT_FLOAT_EQ(GetMastery(slot, 5).Percent, 10);
	EXPECT_FLOAT_EQ(GetMastery(slot, 5).RealPercent, 5);
	EXPECT_EQ(GetMastery(slot, 4).MissingLevels, 6u);
	EXPECT_EQ(GetMastery(slot, 12).MissingLevels, 0u);

	SampleTexts texts{{"lang.skill.preset", "Preset"}};
	std::vector<DBCharacterPreset> presets(2);
	presets[0].SetPresetName("Preset 3");
	presets[1].SetPresetName("Preset 3 (2)");
	// The plain name and the one with (2) are both taken, so the next free number is 3. A name
	// nobody uses gets no number.
	EXPECT_EQ(DefaultPresetName(presets, 3), "Preset 3 (3)");
	EXPECT_EQ(DefaultPresetName(presets, 4), "Preset 4");
}

TEST_F(PlayerRecords, SayWhatCanBeDoneWithEquipment)
{
	tables.Add<EquipGradeSpec>("equip_grade.7").SetMaxLevel(10);
	// Returns the uid of the new row, by which the records below refer to it.
	const auto add = [this](std::string_view key, uint64_t baseUid, EquipSoulType soul) {
		EquipSpec &spec = tables.Add<EquipSpec>(key);
		spec.SetType(ET_Weapon);
		spec.SetBaseUid(baseUid);
		spec.SetEquipSoulType(soul);
		return spec.Uid();
	};
	const uint64_t sword = add("equip.sword", 1, EquipSoulType_General), axe = add("equip.axe", 2, EquipSoulType_Soul);
	const auto equip = [](std::string_view id, uint64_t uid, uint32_t grade, uint32_t level) {
		DBEquip piece;
		piece.SetDbid(id);
		piece.SetUid(uid);
		piece.SetGrade(grade);
		piece.SetLevel(level);
		return piece;
	};
	std::vector<DBEquip> pieces{equip("a1", sword, 7, 10), equip("a2", sword, 7, 10), equip("b", axe, 7, 10),
	                            equip("c", axe, 8, 1), equip("locked", sword, 12, 1)};
	// Sorts last despite its grade 12, the highest of all. The others go by falling grade, and of
	// the twins the later id comes first.
	pieces[4].SetInTransaction(true);
	EXPECT_THAT(Sorted(pieces), ElementsAre("c", "b", "a2", "a1", "locked"));
	// The twins are at the grade's highest level, 10. Piece "c" is at level 1, and its grade has
	// no row.
	EXPECT_TRUE(CanCombine(pieces[0], pieces));
	EXPECT_FALSE(CanCombine(pieces[2], pieces)) << "nothing comes after a legendary soul weapon";
	EXPECT_FALSE(CanCombine(pieces[3], pieces));
	// "c" is the only axe of its grade, and the lower one beside it doesn't stop it from being
	// new. "a1" has a twin.
	EXPECT_TRUE(IsNew(pieces[3], pieces));
	EXPECT_FALSE(IsNew(pieces[0], pieces));

	DBCharacter character;
	character.SetCloakId("a1");
	EXPECT_TRUE(IsWorn(character, "a1"));
	// Most slots are empty here, so a plain comparison of ids would call the empty id worn.
	EXPECT_FALSE(IsWorn(character, ""));
	EXPECT_EQ(GetWornId(character, ET_Cloak), "a1");
	character.SetSTMaxHP(2);
	character.SetSTAttackSpeed(4);
	character.SetSTCritDmg(3);
	// Attack speed is left out of the sum: 2 + 3 = 5. Asked for by itself it still has its 4
	// points.
	EXPECT_EQ(GetSpentTalentPoints(character), 5);
	EXPECT_EQ(GetTalentPoints(character, ST_AttackSpeed), 4);
}

TEST_F(PlayerRecords, CountWhatWasGained)
{
	// Takes the record by value, so one call can't affect the next, and works for any type that
	// has these two setters.
	const auto gain = []<class T>(T record, std::string_view proc, int64_t delta) {
		record.SetProc(proc);
		record.SetCountDelta(delta);
		return GetGain(record);
	};
	EXPECT_EQ(gain(DBItem(), "Update", 3), 3);
	// An update that lowers the count is no gain, and neither is a deletion with a positive
	// change.
	EXPECT_EQ(gain(DBItem(), "update", -2), std::nullopt);
	EXPECT_EQ(gain(DBItem(), "DELETE", 3), std::nullopt);
	EXPECT_EQ(gain(DBBindingStone(), "add", 0), std::nullopt);
	DBRelic promoted;
	promoted.SetGradeDelta(1);
	// A promotion uses up copies, so the count falls by 4, but the rise in grade counts as a gain
	// of 1.
	EXPECT_EQ(gain(promoted, "update", -4), 1);
	EXPECT_EQ(GetGain(DBEquip()), 1);

	std::vector<DBItem> stacks(3);
	for(int i = 0; i < 3; ++i) {
		stacks[i].SetUid(i < 2 ? 5 : 6);
		stacks[i].SetCount(3 + i);
		stacks[i].SetCountDelta(i ? 0 : 3);
	}
	// The two stacks of uid 5 hold 3 and 4, and only the first has changed. The third stack
	// belongs to another item.
	EXPECT_EQ(GetHolding(stacks, 5).Count, 7);
	EXPECT_EQ(GetHolding(stacks, 5).Delta, 3);

	DBAlmanacCollection collection;
	collection.SetType("equipInfo");
	AlmanacCollectionInfo &member = *collection.AddCollectionItems();
	member.SetGradeIndex(3);
	member.SetRewardIndex(3);
	// A reward waits while the reward index is behind the grade index. The vector holds a copy, so
	// it is built anew after each change.
	EXPECT_FALSE(HasReward(std::vector{collection}, "equipInfo"));
	member.SetRewardIndex(1);
	EXPECT_TRUE(HasReward(std::vector{collection}, "equipInfo"));
	EXPECT_FALSE(HasReward(std::vector{collection}, "EquipInfo"));
}

TEST_F(PlayerRecords, OpenAndCloseDungeons)
{
	DBInstanceProcess cleared;
	cleared.SetComplete(true);
	DBInstanceChapter chapter;
	// Without an end time the chapter counts as over. An end at exactly Now is still in time, and
	// then it is membership that is missing.
	EXPECT_EQ(GetState(chapter, nullptr, "a"), InstanceState::Ended);
	chapter.SetEndTimestamp(Now);
	EXPECT_EQ(GetState(chapter, nullptr, "a"), InstanceState::Unavailable);
	chapter.AddJoinMembers("a");
	chapter.AddJoinMembers("b");
	EXPECT_EQ(GetState(chapter, nullptr, "a"), InstanceState::Open);
	EXPECT_EQ(GetState(chapter, &cleared, "a"), InstanceState::Cleared);
	// Everyone who joined must be among those who cleared it. That outranks the missing record of
	// the player's own progress.
	chapter.AddClearMembers("a");
	chapter.AddClearMembers("b");
	EXPECT_EQ(GetState(chapter, nullptr, "a"), InstanceState::ClearedByAll);

	InstanceBastionInfoSpec &stage = tables.Add<InstanceBastionInfoSpec>("bastion.1");
	DBInstanceBastion bastion;
	bastion.SetStageUid(stage.Uid());
	EXPECT_EQ(GetState(bastion, nullptr), InstanceState::Closed);
	// Changes the row in the table, so the same record reads as open without being touched.
	stage.SetIsOpen(true);
	EXPECT_EQ(GetState(bastion, nullptr), InstanceState::Open);

	DBInstanceRift rift;
	// The end is included for rifts too, so what keeps the player out is the empty member list.
	rift.SetEndTimestamp(Now);
	EXPECT_EQ(GetState(rift, "a"), InstanceState::Unavailable);
	rift.AddMemberInfo()->SetCharacterId("a");
	EXPECT_EQ(GetState(rift, "a"), InstanceState::Open);
	rift.SetComplete(true);
	EXPECT_EQ(GetState(rift, "a"), InstanceState::Defeated);
	DBInstanceWorldBoss boss;
	boss.SetStartTimestamp(Now + 1);
	boss.SetEndTimestamp(Now + Day);
	boss.SetRankStartTimestamp(Now - 2 * Day);
	EXPECT_EQ(GetWorldBossState(boss), WorldBossState::Expired);
	// The day the ranking starts is day 1, so two full days later it is day 3.
	EXPECT_EQ(GetRankingDay(boss), 3);
	cleared.SetWorldBossTryCount(5);
	EXPECT_EQ(GetWorldBossChances(nullptr), 2);
	// Five tries exceed the two chances, and the rest stays at 0 instead of going negative.
	// Without a record both chances are left.
	EXPECT_EQ(GetWorldBossChances(&cleared), 0);

	InstanceDungeonInfoSpec mine;
	mine.SetStagePrefix("mine.1");
	for(const uint32_t grade : {1, 2, 3, 4})
		tables.Add<InstanceMineInfoSpec>("mine.1." + std::to_string(grade)).SetGrade(grade);
	DBPartyInstance party;
	EXPECT_EQ(GetMineStages(mine, party).size(), 1u);
	// The higher grade is entered first to show that the order doesn't matter. Having cleared
	// grade 2 opens everything up to grade 3, one step beyond the best; with nothing cleared only
	// the first is open.
	party.AddClearMineStageUids("mine.1.2"_uid);
	party.AddClearMineStageUids("mine.1.1"_uid);
	EXPECT_EQ(GetMineStages(mine, party).size(), 3u);
}

TEST_F(PlayerRecords, TellWhoIsWhoInAParty)
{
	DBParty party;
	party.SetUser2Id("user");
	party.SetCharacter2Id("a");
	// One millisecond short of four hours still counts as just joined; exactly four hours, set
	// further down, doesn't.
	party.SetUser2JoinTimestamp(Now - 4 * Hour + 1);
	EXPECT_FALSE(IsCaptain(party, "")) << "no id matches a missing captain";
	EXPECT_TRUE(JoinedJustNow(party, "a"));
	// This place has a user but no character, and still counts as a member below.
	party.SetUser0Id("other");
	party.SetCaptainCharacterId("b");
	party.SetUser2JoinTimestamp(Now - 4 * Hour);
	EXPECT_FALSE(IsCaptain(party, "a"));
	EXPECT_TRUE(IsCaptain(party, "b"));
	EXPECT_FALSE(JoinedJustNow(party, "a"));
	EXPECT_EQ(GetMemberCount(party), 2);
	// The list may hold empty ids and people who aren't in the party. Only "a" is both listed and
	// a member.
	for(const char *id : {"a", "", "c"})
		party.AddManagerIds(id);
	EXPECT_TRUE(IsManager(party, "a"));
	EXPECT_FALSE(IsManager(party, "") || IsManager(party, "c"));

	EXPECT_EQ(GetEntry(party), PartyEntry::Free);
	party.SetExposeType("PET_Private");
	EXPECT_EQ(GetEntry(party), PartyEntry::Password);
	// Manual acceptance outranks the password of a private party.
	party.SetAcceptType("PPAT_Manual");
	EXPECT_EQ(GetEntry(party), PartyEntry::Request);
	EXPECT_TRUE(IsPassword("비밀번호"));
	EXPECT_FALSE(IsPassword("abc"));

	const ClassType members[] = {CT_Warrior, CT_Mage};
	EXPECT_TRUE(GetTakenRoles(members).Tank);
	// A mage alone doesn't fill the dealer's role.
	EXPECT_FALSE(GetTakenRoles(members).Dealer);
}

TEST_F(PlayerRecords, MeasureWhatAPartyDoesAndIsCalled)
{
	// The share is the whole count over the goal of the current level, as in 5 of 17, and not just
	// the part since the level before. Reaching a goal fills the bar but keeps the level: 35 is
	// level 4 and only 36 is level 5, where the bar stays full. PvP has no levels.
	const struct {
		PartyProcessType type;
		bool isOfParty;
		uint32_t count;
		int level;
		float share;
	} cases[] = {{PProcessT_Challenge, true, 0, 1, 0},
	             {PProcessT_Challenge, true, 35, 4, 1},
	             {PProcessT_Challenge, true, 36, 5, 1},
	             {PProcessT_AutoHunting, true, 5, 2, 5 / 17.f},
	             {PProcessT_Challenge, false, 8, 4, 8 / 9.f},
	             {PProcessT_AutoHunting, false, 4, 4, .8f},
	             {PProcessT_Pvp, true, 50, 0, 0}};
	for(const auto &one : cases) {
		const ProcessLevel reached = GetProcessLevel(one.type, one.count, one.isOfParty);
		EXPECT_EQ(reached.Level, one.level) << one.count;
		EXPECT_FLOAT_EQ(reached.Share, one.share) << one.count;
	}
	// Latin letters and spaces count one and Korean syllables two, so 1 + 1 + 2 + 2 = 6.
	EXPECT_EQ(MultiByteStringLength("a 등불"), 6);
	EXPECT_EQ(MultiByteStringLength("🔥"), 4);
}

TEST_F(PlayerRecords, FollowTheClock)
{
	DBFriend friendship;
	friendship.SetGivePresent(true);
	friendship.SetReceivePresent(true);
	// While the reset lies ahead both flags hold. Once it is reached they are out of date: a
	// present can be sent again, and the one received is gone.
	friendship.SetPresentResetTimestamp(Now + 1);
	EXPECT_FALSE(CanSendPresent(friendship));
	EXPECT_TRUE(HasPresent(friendship));
	friendship.SetPresentResetTimestamp(Now);
	EXPECT_TRUE(CanSendPresent(friendship));
	EXPECT_FALSE(HasPresent(friendship));

	tables.SetConfig("config.arena.combat.count.max", 5);
	tables.SetConfig("config.arena.combat.count.regen.time.minute", 120);
	DBArenaInfo arena;
	arena.SetChanceCount(1);
	// 241 minutes hold two full periods of 120, which adds two chances to the one stored and
	// leaves 119 minutes for the next. A start in the future adds nothing and waits a full period.
	// A start of 0 means no period is running, and at the limit of 5 there is nothing to wait for.
	const struct {
		uint64_t Start;
		int Count;
		uint64_t NextIn;
	} chances[] = {{Now - 241 * Minute, 3, 119 * Minute}, {Now + 1, 1, 120 * Minute}, {0, 1, 0}, {Now - 30 * Day, 5, 0}};
	for(const auto &[start, count, nextIn] : chances) {
		arena.SetChanceStartTimestamp(start);
		EXPECT_EQ(GetArenaChances(arena).Count, count) << start;
		EXPECT_EQ(GetArenaChances(arena).NextIn, nextIn) << start;
	}
	// A day that has begun counts in full, so one day and a millisecond are two. Once the beta has
	// an end, that end decides.
	arena.SetArenaEndTimestamp(Now + Day + 1);
	EXPECT_EQ(GetArenaDaysLeft(arena), 2);
	arena.SetBetaEndTimestamp(Now + 1);
	EXPECT_EQ(GetArenaDaysLeft(arena), 1);

	DBAttendance run;
	const auto day = [&run](uint32_t number, bool success, bool reward, uint64_t end) {
		AttendanceInfo &info = *run.AddAttendanceDays();
		info.SetDay(number);
		info.SetSuccess(success);
		info.SetReward(reward);
		info.SetDayEnd(end);
	};
	day(1, true, true, Now - Day);
	EXPECT_FALSE(HasNews(&run));
	day(2, true, false, Now - 1);
	// This day ends at exactly Now and is still running, so it can be claimed and hasn't failed. A
	// millisecond later both turn round.
	day(3, false, false, Now);
	EXPECT_TRUE(CanClaim(run));
	EXPECT_EQ(GetLastFailedAttendanceDay(run), 0u);
	EXPECT_EQ(GetLastSuccessfulAttendanceDay(run), 2u);
	DeviceClock::Advance(std::chrono::milliseconds(1));
	EXPECT_EQ(GetLastFailedAttendanceDay(run), 3u);
	EXPECT_FALSE(CanClaim(run));
	EXPECT_TRUE(HasNews(&run));
	// Turns the clock back, because the times of presence below are measured from Now.
	DeviceClock::Stop(TavroTime::ToDateTime(Now));
	for(const char *word : {"fail", "failed"}) {
		run.SetState(word);
		EXPECT_TRUE(IsOver(&run));
	}

	SampleTexts texts{{"lang.party.status.user.online", "online"}, {"lang.mail.receive.time.hr", "{0} h"}};
	EXPECT_EQ(GetPresence(true, Now - 23 * Hour).Text, "23 h");
	// A last visit in the future reads as online, not as a negative time.
	EXPECT_EQ(GetPresence(true, Now + Hour).Text, "online");
	EXPECT_FALSE(GetPresence(false, Now).IsOnline);
}

TEST_F(PlayerRecords, EarnRewards)
{
	AchievementInfoSpec &spec = tables.Add<AchievementInfoSpec>("achievement.1");
	for(const uint32_t goal : {10, 20}) {
		spec.AddAchieveCounts(goal);
		spec.AddAchieveRewards(goal + 1);
	}
	DBAchievement achievement;
	achievement.SetUid(spec.Uid());
	achievement.SetCount(10);
	const struct {
		int Rewarded;
		AchievementState State;
		uint32_t Goal;
	} steps[] = {{-1, AchievementState::Reward, 10}, {0, AchievementState::InProgress, 20}, {1, AchievementState::Complete, 20}};
	// The reward index names the last goal that was paid, with -1 for none. The count of 10 has
	// reached the first goal, so its reward waits; once that is paid the next goal is 20. After
	// the last one the step stays there.
	for(const auto &[rewarded, state, goal] : steps) {
		achievement.SetRewardIndex(rewarded);
		EXPECT_EQ(GetStep(achievement).State, state) << rewarded;
		EXPECT_EQ(GetStep(achievement).Goal, goal);
		EXPECT_EQ(GetStep(achievement).RewardGems, uint32_t(goal + 1));
	}
	achievement.SetUid(1);
	EXPECT_EQ(GetStep(achievement).State, AchievementState::None);

	// Numbers the rows from the current size of the table, which starts empty, so the keys end in
	// 1, 2 and 3.
	for(const int grade : {RankGrade_1st, RankGrade_in20, RankGrade_in100Percent})
		tables
		    .Add<RankingInfoSpec>("ranking.fighter." + std::to_string(GameDataManager::GetDataList<RankingInfoSpec>().size() + 1))
		    .SetRankGradeType(static_cast<RankGradeType>(grade));
	DBRankReward ranking;
	ranking.SetRankType("RANKFIGHTER");
	EXPECT_EQ(GetClaimableRows(ranking).size(), 0u);
	ranking.SetMaxRankGrade("RankGrade_in10");
	// A rank within the first ten also earns the rows for wider ranks, 20 and 100 percent, but not
	// the one for first place.
	EXPECT_EQ(GetClaimableRows(ranking).size(), 2u);
	ranking.AddRewardUids("ranking.fighter.3"_uid);
	EXPECT_EQ(GetClaimableRows(ranking).size(), 1u);

	DBMail mail;
	mail.SetRead(true);
	EXPECT_TRUE(IsDone(mail));
	// A read mail is not done while something is still attached.
	mail.AddRewardItems();
	EXPECT_FALSE(IsDone(mail));
	EXPECT_TRUE(HasReward(mail));

	DBExploration exploration;
	ExplorationInfoSpec &cave = tables.Add<ExplorationInfoSpec>("exploration.1");
	cave.AddRewardGradeItems(55);
	exploration.SetUid(cave.Uid());
	// Grades count from 1, so grade 1 is the first item and grade 2 has none.
	exploration.SetGrade(1);
	exploration.SetProcess("Finish");
	EXPECT_EQ(GetState(exploration), ExplorationState::ToCollect);
	EXPECT_EQ(GetRewardItem(exploration), 55u);
	exploration.SetGrade(2);
	EXPECT_EQ(GetRewardItem(exploration), 0u);
}

TEST_F(PlayerRecords, TakeTheLastOfSeveralTimes)
{
	DBMissionReward season;
	DBPackageInfo packages;
	// The second entry ends sooner than the first. It is still the one taken, so the position in
	// the list decides and not the time.
	for(const uint64_t end : {Now + Day, Now + Hour}) {
		MissionTimeInfo &period = *season.AddMissionTimestamps();
		period.SetMissionType(Mission_Daily);
		period.SetEndTimestamp(end);
		PackageProductReset &reset = *packages.AddPackageResetTimestamps();
		reset.SetUid(9);
		reset.SetRt(end);
	}
	EXPECT_EQ(GetPeriod(season, Mission_Daily), &season.MissionTimestamps()[1]);
	EXPECT_EQ(GetResetTimestamp(packages, 9), Now + Hour);
}

TEST_F(PlayerRecords, WithAHugeGradeCostNoMoreThanTheTable)
{
	CharacterInfoSpec &mage = tables.Add<CharacterInfoSpec>("character.pc.3");
	mage.SetClassType(CT_Mage);
	mage.SetGradePrefix("grade");
	tables.Add<CharacterGradeInfoSpec>("grade.1").SetPassiveSkillUid(7);
	tables.Add<CommonTalentInfoSpec>("common_talent.mage.1").AddStatTypes(ST_Hit);
	DBCharacter character;
	character.SetUid(mage.Uid());
	// Walking through every grade up to this one would take over two billion steps, so the
	// passives must stop where the rows end.
	character.SetGrade(INT32_MAX);
	EXPECT_THAT(GetGradePassives(character), ElementsAre(7));
	EXPECT_LT(GetTalentReach(character, ST_Hit, 0), 2e-8f);
}

TEST_F(PlayerRecords, KnowWhatTheShopsSell)
{
	DBShopItem item;
	// Neither letter case nor the underscore matters.
	for(const char *shop : {"Shop_BlackMarket", "shopblackmarket"}) {
		item.SetShopType(shop);
		EXPECT_TRUE(IsSoldIn(item, Shop_BlackMarket)) << shop;
	}
	item.SetShopType("");
	// An item without a shop must not match the value for none.
	EXPECT_FALSE(IsSoldIn(item, Shop_None));

	DBShopInfo shops;
	EXPECT_EQ(GetNextPoll(shops), 600);
	ShopResetInfo &market = *shops.AddResetInfo();
	market.SetShopType(Shop_Market);
	market.SetResetTimestamp(Now + 2500);
	// Times are stored in milliseconds and the wait is in seconds, rounded up: 2500 becomes 3.
	// With no reset ahead the wait is 600.
	EXPECT_EQ(GetNextPoll(shops), 3);

	ShopSubscriptionInfoSpec month;
	month.SetUid(9);
	month.SetDurationDay(30);
	DBPackageSubscriptionInfo subscriptions;
	EXPECT_TRUE(CanSubscribe(month, subscriptions));
	PackageProductDuration &bought = *subscriptions.AddSubscriptionInfo();
	bought.SetUid(9);
	bought.SetEt(Now + 29 * Day);
	EXPECT_FALSE(CanSubscribe(month, subscriptions));
	bought.SetEt(Now - 3 * Day);
	// An expired subscription gives negative days, and can be bought again.
	EXPECT_EQ(GetDaysLeft(subscriptions, 9), -3);
	EXPECT_TRUE(CanSubscribe(month, subscriptions));

	DBPackageSpecialMissionInfo pass;
	pass.SetStartTimestamp(Now);
	pass.SetEndTimestamp(Now + Day);
	// The start itself doesn't count yet; one millisecond later it does.
	EXPECT_FALSE(IsInForce(pass));
	pass.SetStartTimestamp(Now - 1);
	EXPECT_TRUE(IsInForce(pass));

	ShopGrowthPackageInfoSpec &package = tables.Add<ShopGrowthPackageInfoSpec>("growth");
	package.SetIndex(2);
	ShopLevelGrowthPackageInfoSpec row;
	row.SetLevel(10);
	row.SetGrowthPackageUid(package.Uid());
	DBPackageLevelGrowthInfo growth;
	EXPECT_FALSE(CanClaim(row, GrowthReward::General, 9, growth));
	EXPECT_TRUE(CanClaim(row, GrowthReward::General, 10, growth));
	EXPECT_FALSE(CanClaim(row, GrowthReward::Special, 10, growth));
	growth.SetHasPackage2(true);
	// The package's index 2 is what ties it to this flag. Having bought it isn't enough while the
	// row has no special item.
	EXPECT_FALSE(CanClaim(row, GrowthReward::Special, 10, growth)) << "the step has none";
	row.SetSpecialRewardItemUid(1);
	EXPECT_TRUE(CanClaim(row, GrowthReward::Special, 10, growth));
}
