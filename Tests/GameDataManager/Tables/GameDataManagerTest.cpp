#include "SampleTables.h"

#include <gmock/gmock.h>
#include <messages.h>

using namespace Tavro;
using namespace Tavro::GameData;
using testing::ElementsAre;

namespace {

class GameDataLoad : public testing::Test {
protected:
	GameDataLoad() { Store().Clear(); }
	~GameDataLoad() override { Store().Clear(); }

	static GameDataManager &Store() { return GameDataManager::Instance(); }
	/// Gives a record its key, as the uid list does.
	template <class T> T &Name(T *record, std::string_view key)
	{
		record->SetUid(UidOf(key));
		Store().AddUid(record->Uid(), key);
		return *record;
	}
};

} // namespace

TEST_F(GameDataLoad, FirstRecordOfAUidStays)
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
	skill(second.AddSkillInfo(), "skill.a.1", 3);
	skill(second.AddSkillInfo(), "skill.b.1", 4);

	EXPECT_TRUE(Store().LoadGameData(first.SerializeAsString()));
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
	EXPECT_EQ(GameDataManager::GetData<InstanceStageInfoSpec>("skill.a.1"), nullptr);
	EXPECT_TRUE(GameDataManager::GetDataList<InstanceStageInfoSpec>().empty());
}

TEST_F(GameDataLoad, RecordsOutliveTheNextLoad)
{
	MsgGameData data;
	Name(data.AddItemInfo(), "item.a").SetIconName("old");
	Store().LoadGameData(data);
	Store().KeepRevision(7);
	const ItemSpec *held = GameDataManager::GetData<ItemSpec>("item.a");

	// A restart of the client empties twice; that is still one load.
	Store().Clear();
	Store().EmptyTables();
	data.MutableItemInfo()->Mutable(0)->SetIconName("new");
	Store().LoadGameData(data);
	EXPECT_EQ(held->IconName(), "old");
	EXPECT_EQ(GameDataManager::GetData<ItemSpec>("item.a")->IconName(), "new");

	Store().AddUid("item.a"_uid, "item.renamed");
	const GameDataPack *kept = Store().GetRevision(7);
	EXPECT_EQ(*kept->UidMap->Find("item.a"_uid), "item.a");
	EXPECT_EQ(Store().GetRevision(8), nullptr);
}

TEST_F(GameDataLoad, RecordsSpeakTheCurrentLanguage)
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
	Name(data.AddItemInfo(), "item.a").SetName("iron");
	Name(data.AddItemInfo(), "item.b").SetName("wood");
	data.AddItemInfo()->SetName("without a key");
	Name(data.AddAdventureStageInfo(), "adv.chapter1.7").SetStageIndex(7);
	// One stray brace in a translation spoils that name only.
	Name(data.AddInstanceLabyrinthInfo(), "labyrinth.1").SetIndex(1);
	Name(data.AddInstanceLabyrinthInfo(), "labyrinth.2").SetIndex(2);
	InstanceChapterInfoSpec &lair = Name(data.AddInstanceChapterInfo(), "instance.1");
	lair.AddBossUids("monster.troll"_uid);
	lair.SetNameUid("lang.chapter.title"_uid);
	lair.SetDesc("stored");
	Store().AddUid("monster.troll"_uid, "monster.troll");
	Name(data.AddInstanceChapterInfo(), "instance.2").SetName("empty lair");
	Name(data.AddLeagueScheduleInfo(), "league.1").SetIndex(3);
	Name(data.AddSkillInfo(), "skill.a").SetShortDesc("short");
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
	Store().SetPostProcess([](GameDataLang &lang) { lang.ParamInfos[0].ParamTypeInt = 17; });
	Store().PostProcessForLoad();
	EXPECT_EQ(GameDataManager::GetGameDataLang("skill.a"_uid)->ParamInfos[0].ParamTypeInt, 17);
	EXPECT_EQ(GameDataManager::GetGameDataLang("skill.b"_uid), nullptr);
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
	EXPECT_EQ(GameDataManager::GetConfigFloat("config.number", 1.5f), 1.5f);
	EXPECT_EQ(GameDataManager::GetConfigNumber("config.real", 1), 1);
	EXPECT_EQ(GameDataManager::GetConfigString("config.empty", "default"), "");
	EXPECT_EQ(GameDataManager::GetConfigString("config.number", "default"), "default");
	EXPECT_EQ(GameDataManager::GetConfigBool("config.without.value", true), true);
	EXPECT_EQ(GameDataManager::GetConfigUid("config.missing", 7), 7u);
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
	EXPECT_EQ(GameDataManager::GetInstanceGradeInfoValue(grade, static_cast<InstanceRewardType>(77)), 0);

	EXPECT_EQ(GameDataManager::RewardTypeToItemUid(InstanceReward_IronStone), 0u);
	for(const auto &[key, uid] : {std::pair("reward.1", 11), std::pair("reward.2", 12)}) {
		auto &type = tables.Add<InstanceRewardTypeInfoSpec>(key);
		type.SetRewardType(InstanceReward_IronStone);
		type.SetItemUid(uid);
	}
	EXPECT_EQ(GameDataManager::RewardTypeToItemUid(InstanceReward_IronStone), 11u);
}
