#include <messages.h>

#include "Client/UI/Territory/FacilityInfo.h"
#include "GameDataManager/Tables/GameDataListFile.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "GameLogic/Definitions.h"
#include "Players/BuildFolder.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroSecurity.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>

namespace Tavro {
namespace {

/// Records the warnings and errors that the stores log while loading.
struct Complaints : ITavroLog {
	void Debug(const LogMessage &) override {}
	void Info(const LogMessage &) override {}
	void Warn(const LogMessage &message) override { Texts.push_back(message.Text); }
	void Error(const LogMessage &message) override { Texts.push_back(message.Text); }
	void Fatal(const LogMessage &message) override { Texts.push_back(message.Text); }
	std::vector<std::string> Texts;
};

/// The world as it was packed beside this program, loaded as the game loads it.
struct WorldTest : testing::Test {
	static void SetUpTestSuite()
	{
		TavroLog::Initialize(Log);
		LoadTexts("en");
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(PackedWorld() + "/GameData", 1);
	}
	static void TearDownTestSuite() { GameDataManager::Instance().Clear(); }

	static void LoadTexts(const std::string &language)
	{
		TextDataManager &texts = TextDataManager::Instance();
		texts.InitLanguageCode(language);
		texts.InitLoad();
		const auto list = GameDataListFile::LoadFromFile(PackedWorld() + "/Lang", "text_file_list_" + language + ".json");
		ASSERT_TRUE(list);
		for(const std::string &name : list->FileList) {
			GameData::MsgText file;
			ASSERT_TRUE(file.ParseFromString(TavroFile::ReadFile(PackedWorld() + "/Lang", name).value()));
			texts.CurrentText = &texts.LoadLang(file.lang().at(language));
		}
		texts.LangDataReady = true;
	}

	static inline const std::shared_ptr<Complaints> Log = std::make_shared<Complaints>();
};

TEST_F(WorldTest, IsListedWithSizesAndDigests)
{
	const std::pair<std::string, std::string> lists[] = {{PackedWorld() + "/GameData", "file_list.json"},
	                                                     {PackedWorld() + "/Lang", "text_file_list_ko.json"},
	                                                     {PackedWorld() + "/Lang", "text_file_list_th.json"}};
	for(const auto &[folder, name] : lists) {
		const auto list = GameDataListFile::LoadFromFile(folder, name);
		ASSERT_TRUE(list) << name;
		ASSERT_FALSE(list->FileList.empty());
		for(size_t i = 0; i < list->FileList.size(); ++i) {
			const std::string bytes = TavroFile::ReadFile(folder, list->FileList[i]).value();
			EXPECT_EQ(list->FileSize[i], std::to_string(bytes.size())) << list->FileList[i];
			EXPECT_EQ(list->Checksum[i], TavroSecurity::HashSha1(bytes)) << list->FileList[i];
		}
	}
}

TEST_F(WorldTest, LoadsWithoutAComplaint)
{
	EXPECT_TRUE(GameDataManager::Instance().GameDataReady);
	EXPECT_THAT(Log->Texts, testing::IsEmpty());
}

/// The members of an enumeration that the world doesn't use, except those in `nowhere`.
template <class E> std::vector<std::string> Unused(const std::set<std::string> &used, const std::set<std::string> &nowhere)
{
	std::vector<std::string> unused;
	const std::string members(MembersOf(E()));
	const std::regex name("([A-Za-z0-9]+) = ");
	for(std::sregex_iterator at(members.begin(), members.end(), name), end; at != end; ++at)
		if(const std::string member = (*at)[1]; member != "None" && !used.contains(member) && !nowhere.contains(member))
			unused.push_back(member);
	return unused;
}

/// Developers try out changes to fights in this world, so it must have all kinds of components.
TEST_F(WorldTest, UsesEveryKindOfComponent)
{
	std::set<std::string> actives, passives, enhances, conditions, features, targets;
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillActiveInfoSpec>())
		actives.insert(spec->OnActiveType());
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillPassiveInfoSpec>()) {
		passives.insert(spec->PassiveType());
		if(spec->PassiveType() == "Enhance")
			enhances.insert(spec->PassiveSubType());
	}
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillConditionInfoSpec>())
		conditions.insert(spec->ConditionType());
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillFeatureInfoSpec>())
		features.insert(spec->FeatureType());
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillInfoSpec>())
		for(const auto &entry : spec->OnActive())
			targets.insert(entry.TargetType());
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillContinuousInfoSpec>())
		for(const auto &entry : spec->OnEvent())
			targets.insert(entry.TargetType());

	using testing::IsEmpty;
	EXPECT_THAT(Unused<ActiveSkillCompType>(actives, {}), IsEmpty());
	EXPECT_THAT(Unused<PassiveSkillCompType>(passives, {"BarrierDamageByDamagedHP", "Active", "Custom", "Dot",
	                                                    "TransferDamageToBarrier", "ForceElementalRelation", "Taunt"}),
	            IsEmpty());
	EXPECT_THAT(Unused<EnhanceType>(enhances, {"DamageToBarrier", "DamageByDefence", "DamageByEnemyHp"}), IsEmpty());
	EXPECT_THAT(
	    Unused<ConditionCompType>(conditions, {"SkillUid", "IsCritical", "DispelCount", "CheckContinuousSelf", "SkillAreaType"}),
	    IsEmpty());
	EXPECT_THAT(Unused<SkillFeatureType>(features, {}), IsEmpty());
	EXPECT_THAT(Unused<SkillTargetType>(targets, {"Attacker"}), IsEmpty());
}

TEST_F(WorldTest, HasEveryWordAndSettingThatTheGameAsksFor)
{
	const std::regex key("\"((?:lang|config)\\.[A-Za-z0-9_.]*[A-Za-z0-9_])\"");
	// Some keys in the code are prefixes of several keys, such as "lang.mail.receive.time" for ".min", ".hr" and ".day".
	const auto hasText = [](const std::string &key) {
		for(const char *ending : {"", ".min", "1"})
			if(TextDataManager::Instance().CurrentText->Find(UidOf(key + ending)))
				return true;
		return false;
	};
	const auto has = [&](const std::string &key) {
		return key.starts_with("config.") ? GameDataManager::GetData<GameData::ConfigInfoSpec>(UidOf(key)) != nullptr
		                                  : hasText(key);
	};
	const std::pair<std::string, std::string> folders[] = {
	    {"Source", ".cpp"}, {"Content/UI", ".xml"}, {"Content/Scenes", ".xml"}};
	for(const auto &[folder, extension] : folders) {
		if(!std::filesystem::exists(folder))
			continue;
		for(const auto &entry : std::filesystem::recursive_directory_iterator(folder)) {
			// The gallery has its own texts.
			if(entry.path().extension() != extension || entry.path().string().find("Gallery") != std::string::npos)
				continue;
			const std::string text =
			    TavroFile::ReadFile(entry.path().parent_path().string(), entry.path().filename().string()).value();
			for(std::sregex_iterator at(text.begin(), text.end(), key), end; at != end; ++at)
				EXPECT_TRUE(has((*at)[1])) << (*at)[1] << " in " << entry.path();
		}
	}
}

/// The texts stand apart from the locks, so a door that opens elsewhere would go on naming its old stage.
TEST_F(WorldTest, AClosedDoorNamesTheStageThatOpensIt)
{
	const std::map<std::string, std::string> others = {{"autohunting", "autohunting"}, {"mission", "mission"},
	                                                   {"attendance", "attend"},       {"labyrinth", "labyrinth"},
	                                                   {"bastion", "bastion"},         {"arena", "arena"}};
	const std::regex stage("chapter1\\.([0-9]+)");
	for(const auto *lock : GameDataManager::GetDataList<GameData::GameLockInfoSpec>()) {
		const std::string &tag = lock->ShortCutKey();
		const FacilityInfo *facility = FacilityInfo::Find(tag);
		const std::string key = facility ? facility->BlockNotice : "lang." + others.at(tag) + ".desc.button.block";
		const std::string condition = lock->Condition();
		if(std::smatch number; std::regex_search(condition, number, stage)) {
			EXPECT_THAT(TextDataManager::GetText(Key(key)), testing::EndsWith(" stage " + number[1].str() + ".")) << key;
		}
	}
}

TEST_F(WorldTest, AnExplorationBringsAnAntiqueOfTheGradeOnItsTag)
{
	int antiques = 0;
	for(const auto *place : GameDataManager::GetDataList<GameData::ExplorationInfoSpec>())
		for(uint32_t grade = 1; const uint64_t uid : place->RewardGradeItems()) {
			const std::string tag = TextDataManager::ExploreGradeToString(grade++);
			for(const uint64_t thing : GameDataManager::GetData<GameData::RewardItemInfoSpec>(uid)->WarriorRewardBaseUids())
				if(const auto *antique = GameDataManager::GetData<GameData::AntiqueInfoSpec>(thing)) {
					++antiques;
					EXPECT_EQ(TextDataManager::GetGradeText(antique->AntiqueGrade()), tag) << place->Name();
				}
		}
	EXPECT_GT(antiques, 0);
}

/// Shelves and packages show one thing, so it must be the one that comes.
TEST_F(WorldTest, WhatIsSoldIsCertain)
{
	const auto check = [](uint64_t rewardUid) {
		const auto &reward = *GameDataManager::GetData<GameData::RewardItemInfoSpec>(rewardUid);
		for(const auto &things : {reward.WarriorRewardBaseUids(), reward.RogueRewardBaseUids(), reward.MageRewardBaseUids(),
		                          reward.DruidRewardBaseUids()})
			EXPECT_LE(things.size(), 1) << GameDataManager::GetStrByUid(rewardUid);
	};
	for(const auto *ware : GameDataManager::GetDataList<GameData::ShopInfoSpec>())
		check(ware->RewardItemUid());
	for(const auto *package : GameDataManager::GetDataList<GameData::ShopPackageInfoSpec>())
		std::ranges::for_each(package->RewardItemUids(), check);
}

TEST_F(WorldTest, EverySkillWorksInAFight)
{
	static std::vector<std::string> complaints;
	TavroCombatLog::Listener = [](CombatLogCategory, const std::string &text) { complaints.push_back(text); };
	const auto definitions = Definitions::Current();
	TavroCombatLog::Listener = nullptr;
	EXPECT_THAT(complaints, testing::IsEmpty());
	for(const auto *skill : GameDataManager::GetDataList<GameData::SkillInfoSpec>()) {
		const SkillDef *def = definitions->GetSkill(skill->Uid());
		const std::string &key = GameDataManager::GetStrByUid(skill->Uid());
		ASSERT_TRUE(def) << key;
		EXPECT_EQ(def->ActiveList.size() + def->EffectList.size() + def->ArrayList.size() + def->PassiveList.size(),
		          size_t(skill->onactive_size() + skill->onpassive_size()))
		    << key;
	}
}

} // namespace
} // namespace Tavro
