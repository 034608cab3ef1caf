/*
 * Loads small sets of records into the shared store, from memory and from encrypted files, and
 * checks which record wins, which name it shows and how long it stays readable. In the file tests
 * a list names the files and gives their order, and the same folder can be read as the live tables
 * or as a numbered revision beside them. The last tests read settings and reward fields, where a
 * missing or unfitting value leads to a fallback.
 */
#include "SampleTables.h"

#include "GameDataManager/Tables/GameDataListFile.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroSecurity.h"

#include <gmock/gmock.h>
#include <messages.h>

#include <filesystem>

using namespace Tavro;
using namespace Tavro::GameData;
using testing::ElementsAre;

namespace {

// The store is one instance for the whole program, so records left by one test would win over
// those of the next. Clearing on both sides also covers neighbours that don't use this fixture.
class GameDataTest : public testing::Test {
protected:
	GameDataTest() { Store().Clear(); }
	~GameDataTest() override { Store().Clear(); }

	static GameDataManager &Store() { return GameDataManager::Instance(); }
	/// Gives a record its key, as the uid list does.
	template <class T> T &Name(T *record, std::string_view key)
	{
		// The record carries the uid and the store learns the key, which is what leads from a
		// record to texts such as lang.item.a.name.
		record->SetUid(UidOf(key));
		Store().AddUid(record->Uid(), key);
		return *record;
	}
};

} // namespace

TEST_F(GameDataTest, FirstRecordOfAUidStays)
{
	const auto skill = [](SkillInfoSpec *record, std::string_view key, int cost) {
		record->SetUid(UidOf(key));
		record->SetManaCost(cost);
	};
	MsgGameData first, second;
	// Written in the wrong order: the number of the list decides.
	skill(first.AddSkillInfoWarrior1(), "skill.a.1", 2);
	skill(first.AddSkillInfo(), "skill.a.1", 1);
	skill(first.AddSkillInfo(), "skill.z.1", 9);
	// The second load repeats skill.a.1 with cost 3, which loses to the record already there, and
	// appends skill.b.1. The list therefore reads 1, 9, 4: in the order of arrival, not of the
	// keys.
	skill(second.AddSkillInfo(), "skill.a.1", 3);
	skill(second.AddSkillInfo(), "skill.b.1", 4);

	EXPECT_TRUE(Store().LoadGameData(first.SerializeAsString()));
	// One byte is no complete message, so this load fails. The costs below show that the tables
	// loaded before it remain.
	EXPECT_FALSE(Store().LoadGameData("\x0a"));
	Store().LoadGameData(second);
	std::vector<int> costs;
	for(const SkillInfoSpec *spec : GameDataManager::GetDataList<SkillInfoSpec>())
		costs.push_back(spec->ManaCost());
	EXPECT_THAT(costs, ElementsAre(1, 9, 4));
	EXPECT_EQ(GameDataManager::GetData<SkillInfoSpec>("skill.a.1")->ManaCost(), 1);
	EXPECT_EQ(GameDataManager::GetDataList<SkillInfoSpec>([](const auto &spec) { return spec.ManaCost() > 3; }).size(), 2u);
	// A list of the container makes its table even when it is empty; a type without a list has none.
	EXPECT_NE(GameDataManager::GetGameDataMap<MonsterInfoSpec>(), nullptr);
	EXPECT_EQ(GameDataManager::GetGameDataMap<InstanceStageInfoSpec>(), nullptr);
	// Without a table the lookups answer null or an empty list, even for a key that another type
	// knows.
	EXPECT_EQ(GameDataManager::GetData<InstanceStageInfoSpec>("skill.a.1"), nullptr);
	EXPECT_TRUE(GameDataManager::GetDataList<InstanceStageInfoSpec>().empty());
}

TEST_F(GameDataTest, RecordsOutliveTheNextLoad)
{
	MsgGameData data;
	Name(data.AddItemInfo(), "item.a").SetIconName("old");
	Store().LoadGameData(data);
	// Sets the present names aside under number 7, where the last check finds them after the live
	// name has changed.
	Store().KeepRevision(7);
	// This plain pointer is held across the next load, so the tables it points into must stay
	// alive that long.
	const ItemSpec *held = GameDataManager::GetData<ItemSpec>("item.a");

	// A restart of the client empties twice; that is still one load.
	Store().Clear();
	// If this second emptying gave up what the first had set aside, held would point to freed
	// memory when it is read below.
	Store().EmptyTables();
	// The message itself is edited, so held still reading "old" also shows that the store doesn't
	// share its records.
	data.MutableItemInfo()->Mutable(0)->SetIconName("new");
	Store().LoadGameData(data);
	EXPECT_EQ(held->IconName(), "old");
	EXPECT_EQ(GameDataManager::GetData<ItemSpec>("item.a")->IconName(), "new");

	Store().AddUid("item.a"_uid, "item.renamed");
	EXPECT_EQ(GameDataManager::GetStrByUid("item.a"_uid), "item.renamed");
	EXPECT_EQ(Store().GetStrByUid(7, "item.a"_uid), "item.a");
}

TEST_F(GameDataTest, RecordsSpeakTheCurrentLanguage)
{
	SampleTexts texts{
	    {"lang.item.a.name", "Eisen"},
	    {"lang.common.chapter.stage", "Stage {0}"},
	    {"lang.lang.instance.labyrinth.level.name", "Level {0"},
	    {"lang.monster.troll.name", "Troll"},
	    {"lang.chapter.title", "Home of the {0}"},
	    {"lang.skill.a.desc", "Deals <b>{atk.1}</b> damage"},
	    {"lang.league.schedule", "League {0}"},
	};
	MsgGameData data;
	// A translation found through the key replaces the stored name. Item.b has none and shows its
	// stored name behind a coloured mark, while the record without a key keeps its name unmarked.
	Name(data.AddItemInfo(), "item.a").SetName("iron");
	Name(data.AddItemInfo(), "item.b").SetName("wood");
	data.AddItemInfo()->SetName("without a key");
	// Stages share one pattern instead of having a text each: index 7 in "Stage {0}" gives "Stage
	// 7".
	Name(data.AddAdventureStageInfo(), "adv.chapter1.7").SetStageIndex(7);
	// One stray brace in a translation spoils that name only.
	Name(data.AddInstanceLabyrinthInfo(), "labyrinth.1").SetIndex(1);
	// A pattern that can't be filled is shown as it stands, and the records after it still get
	// their names.
	Name(data.AddInstanceLabyrinthInfo(), "labyrinth.2").SetIndex(2);
	InstanceChapterInfoSpec &lair = Name(data.AddInstanceChapterInfo(), "instance.1");
	lair.AddBossUids("monster.troll"_uid);
	// The name is a pattern chosen by uid and filled with the boss's name, so "Home of the {0}"
	// and "Troll" give "Home of the Troll". The stored description doesn't survive the load.
	lair.SetNameUid("lang.chapter.title"_uid);
	lair.SetDesc("stored");
	// No monster record is loaded, so the boss's key has to be made known here; the text of its
	// name is found through that key.
	Store().AddUid("monster.troll"_uid, "monster.troll");
	// With neither a boss nor a pattern the stored name stays, and without a mark.
	Name(data.AddInstanceChapterInfo(), "instance.2").SetName("empty lair");
	Name(data.AddLeagueScheduleInfo(), "league.1").SetIndex(3);
	Name(data.AddSkillInfo(), "skill.a").SetShortDesc("short");
	// This uid is already taken by the record above, so its cost of 5 is dropped and the mana cost
	// reads 0 below.
	Name(data.AddSkillInfoMonster(), "skill.a").SetManaCost(5);
	Store().LoadGameData(data);

	std::vector<std::string> items;
	for(const ItemSpec *item : GameDataManager::GetDataList<ItemSpec>())
		items.push_back(item->Name());
	EXPECT_THAT(items, ElementsAre("Eisen", "<color=#ff0000>$</color>wood", "without a key"));
	EXPECT_EQ(GameDataManager::GetData<AdventureStageInfoSpec>("adv.chapter1.7")->Name(), "Stage 7");
	EXPECT_EQ(GameDataManager::GetData<InstanceLabyrinthInfoSpec>("labyrinth.2")->Name(), "Level {0");
	EXPECT_EQ(GameDataManager::GetData<InstanceChapterInfoSpec>("instance.1")->Name(), "Home of the Troll");
	EXPECT_EQ(GameDataManager::GetData<InstanceChapterInfoSpec>("instance.1")->Desc(), "");
	EXPECT_EQ(GameDataManager::GetData<InstanceChapterInfoSpec>("instance.2")->Name(), "empty lair");
	EXPECT_EQ(GameDataManager::GetData<LeagueScheduleInfoSpec>("league.1")->Desc(), "League 3");

	const SkillInfoSpec *skill = GameDataManager::GetData<SkillInfoSpec>("skill.a");
	EXPECT_EQ(skill->Desc(), "Deals <b>{0}</b> damage");
	EXPECT_EQ(skill->ShortDesc(), "<color=#ff0000>$</color>short");
	EXPECT_EQ(skill->ManaCost(), 0);
	// The hook is set after the load and reaches the stored texts through PostProcessForLoad. It
	// takes the first parameter unasked, so a description added to this test needs at least one
	// place.
	Store().SetPostProcess([](GameDataLang &lang) { lang.ParamInfos[0].ParamTypeInt = 17; });
	Store().PostProcessForLoad();
	EXPECT_EQ(GameDataManager::GetGameDataLang("skill.a"_uid)->ParamInfos[0].ParamTypeInt, 17);
	EXPECT_EQ(GameDataManager::GetGameDataLang("skill.b"_uid), nullptr);
}

namespace {

/// A folder of game data as the content server hands it out.
class GameDataFiles : public GameDataTest {
protected:
	GameDataFiles()
	{
		// The new path is assigned before remove_all runs, so what an earlier run left in the
		// test's own folder is deleted, not the folder used before.
		std::filesystem::remove_all(TavroFile::DataFolder = testing::TempDir() + "GameDataFiles");
		std::filesystem::create_directories(Folder());
	}
	~GameDataFiles() override
	{
		std::filesystem::remove_all(TavroFile::DataFolder);
		TavroFile::DataFolder = ".";
	}

	static std::string Folder() { return TavroFile::DataFolder + "/rev_5"; }
	static void Write(std::string_view name, const MsgGameData &data)
	{
		// Data files lie on disk encrypted, whereas file_list.json is written as plain text.
		TavroFile::WriteFile(Folder(), name, *TavroSecurity::EncryptData(data.SerializeAsString()));
	}
	// Takes pairs rather than keys alone, so that a test can give a uid a key that doesn't belong
	// to it.
	static void WriteKeys(std::initializer_list<std::pair<uint64_t, std::string_view>> keys)
	{
		MsgGameData data;
		for(const auto &[uid, key] : keys) {
			MsgUid &entry = *data.AddUids();
			entry.SetUid(uid);
			entry.SetStrUid(key);
		}
		Write("uid.pb", data);
	}
	static void WriteItem(std::string_view file, std::string_view key, std::string_view icon)
	{
		MsgGameData data;
		ItemSpec &item = *data.AddItemInfo();
		item.SetUid(UidOf(key));
		item.SetIconName(icon);
		// A fixed name shows whether a record was left as stored or had its text replaced.
		item.SetName("stored");
		Write(file, data);
	}
	// The key must be loaded, because GetData answers null for an unknown one.
	static std::string Icon(std::string_view key) { return GameDataManager::GetData<ItemSpec>(key)->IconName(); }
};

} // namespace

TEST_F(GameDataFiles, LoadInTheirOrder)
{
	EXPECT_FALSE(Store().LoadLocalGameDataFilesFromPath(Folder(), 4));
	TavroFile::WriteFile(Folder(), "file_list.json",
	                     R"({"revision": 5, "file_list": ["b.pb", "uid.pb", "broken.pb", "a.pb", "lost.pb"]})");
	// The list can be read now, but none of its files exists, so the load fails and the data
	// doesn't count as ready.
	EXPECT_FALSE(Store().LoadLocalGameDataFilesFromPath(Folder(), 4));
	EXPECT_FALSE(Store().GameDataReady);

	// The first pair gives item.x a wrong key. The live load still succeeds and ends with the
	// right one.
	WriteKeys({{"item.x"_uid, "item.y"}, {"item.x"_uid, "item.x"}});
	// The list names b.pb before a.pb, so icon b stays, whatever the order of writing or of the
	// alphabet.
	WriteItem("a.pb", "item.x", "a");
	WriteItem("b.pb", "item.x", "b");
	WriteItem("broken.pb", "item.z", "z");
	// At the wrong length the file can't be read. It is passed over like lost.pb, which doesn't
	// exist, and the rest still loads.
	std::filesystem::resize_file(Folder() + "/broken.pb", 40);
	EXPECT_TRUE(Store().LoadLocalGameDataFilesFromPath(Folder(), 4));
	EXPECT_TRUE(Store().GameDataReady);
	EXPECT_EQ(Icon("item.x"), "b");
	EXPECT_EQ(GameDataManager::GetData<ItemSpec>("item.z"), nullptr);
	EXPECT_EQ(GameDataManager::GetStrByUid("item.x"_uid), "item.x");

	// A list that came in half leaves yesterday's tables alone.
	TavroFile::WriteFile(Folder(), "file_list.json", R"({"revision": 6, "file_l)");
	EXPECT_FALSE(Store().LoadLocalGameDataFilesFromPath(Folder(), 4));
	EXPECT_EQ(Icon("item.x"), "b");
}

TEST_F(GameDataFiles, OtherRevisionsStandBesideTheLiveOne)
{
	EXPECT_EQ(Store().GetDataMap(5), nullptr);
	TavroFile::WriteFile(Folder(), "file_list.json", R"({"revision": 5, "file_list": ["uid.pb", "a.pb"]})");
	WriteItem("a.pb", "item.x", "a");
	WriteKeys({{"item.x"_uid, "item.y"}, {"item.x"_uid, "item.x"}});
	// Here one wrong key refuses the whole revision, unlike in the live load. The refusal isn't
	// remembered: once the file is mended, the same number loads.
	EXPECT_EQ(Store().GetUidMap(5), nullptr);

	WriteKeys({{"item.x"_uid, "item.x"}});
	const GameDataTables *tables = Store().GetDataMap(5);
	ASSERT_NE(tables, nullptr);
	const GameDataTable *items = tables->Find(GameDataTables::IndexOf(ItemSpec::descriptor()));
	// The table gives its values under a common type, so this cast must name the same type as the
	// descriptor above. The name is still the stored one.
	EXPECT_EQ(static_cast<const ItemSpec *>(items->begin()->Value)->Name(), "stored");
	EXPECT_EQ(Store().GetStrByUid(5, "item.x"_uid), "item.x");
	EXPECT_EQ(Store().GetStrByUid(5, 1), "");
	// Reading a revision beside the live tables adds nothing to the live names.
	EXPECT_EQ(GameDataManager::GetStrByUid("item.x"_uid), "");
}

TEST(GameDataListFile, ReadsOnlyLists)
{
	// Unknown fields such as "more" are ignored, and a missing one leaves its list empty.
	const auto list = GameDataListFile::CreateFromJson(R"({"revision": 7, "file_list": ["a"], "checksum": ["0"], "more": 1})");
	EXPECT_EQ(list->Revision, 7u);
	EXPECT_EQ(list->Checksum.size(), 1u);
	EXPECT_TRUE(list->FileSize.empty());
	// Refused are an empty text, an array at the top, a file list that isn't an array or holds
	// numbers, and a text cut short.
	for(const std::string_view text : {"", "[]", R"({"file_list": "a"})", R"({"file_list": [1]})", R"({"file_list": ["a")"})
		EXPECT_FALSE(GameDataListFile::CreateFromJson(text)) << text;
}

TEST(GameDataManager, SettingsAreNeverConverted)
{
	SampleTables tables;
	tables.SetConfig("config.number", 5);
	tables.SetConfig("config.real", 0.5f);
	tables.SetConfig("config.empty", "");
	tables.SetConfig("config.grade", "EGT_Rare");
	tables.Add<ConfigInfoSpec>("config.without.value");

	EXPECT_EQ(GameDataManager::GetConfigNumber("config.number", 1), 5);
	// The stored type must be the one asked for: 5 isn't widened to 5.0, and 0.5 below isn't cut
	// to 0, so both calls give the fallback.
	EXPECT_EQ(GameDataManager::GetConfigFloat("config.number", 1.5f), 1.5f);
	EXPECT_EQ(GameDataManager::GetConfigNumber("config.real", 1), 1);
	// An empty string is a value and wins over the default.
	EXPECT_EQ(GameDataManager::GetConfigString("config.empty", "default"), "");
	EXPECT_EQ(GameDataManager::GetConfigString("config.number", "default"), "default");
	EXPECT_EQ(GameDataManager::GetConfigBool("config.without.value", true), true);
	EXPECT_EQ(GameDataManager::GetConfigUid("config.missing", 7), 7u);
	// Enums are stored by name; a number or a missing setting gives EGT_None.
	EXPECT_EQ(GameDataManager::GetConfigEnum<EquipGradeType>("config.grade"), EGT_Rare);
	EXPECT_EQ(GameDataManager::GetConfigEnum<EquipGradeType>("config.number"), EGT_None);
	EXPECT_EQ(GameDataManager::GetConfigEnum<EquipGradeType>("config.missing"), EGT_None);
}

TEST(GameDataManager, EveryRewardKindHasItsFields)
{
	SampleTables tables;
	InstanceLevelInfoSpec level;
	InstanceGradeInfoSpec grade;
	level.SetRewardSkillScrollFire(12);
	grade.SetRewardFragmentAncientBookMod(1.5f);
	EXPECT_EQ(GameDataManager::GetInstanceLevelInfoValue(level, InstanceReward_SkillScrollFire), 12u);
	EXPECT_EQ(GameDataManager::GetInstanceGradeInfoValue(grade, InstanceReward_FragmentAncientBook), 1.5f);
	EXPECT_EQ(GameDataManager::GetInstanceLevelInfoValue(level, InstanceReward_RiftStone), 0u);
	// A kind outside the enum gives 0 like an unset field.
	EXPECT_EQ(GameDataManager::GetInstanceGradeInfoValue(grade, static_cast<InstanceRewardType>(77)), 0);

	EXPECT_EQ(GameDataManager::RewardTypeToItemUid(InstanceReward_IronStone), 0u);
	// Two records claim the same reward and the first wins. The 0 answered before they were added
	// isn't kept.
	for(const auto &[key, uid] : {std::pair("reward.1", 11), std::pair("reward.2", 12)}) {
		auto &type = tables.Add<InstanceRewardTypeInfoSpec>(key);
		type.SetRewardType(InstanceReward_IronStone);
		type.SetItemUid(uid);
	}
	EXPECT_EQ(GameDataManager::RewardTypeToItemUid(InstanceReward_IronStone), 11u);
}
