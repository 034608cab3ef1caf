#include <messages.h>

#include "GameDataManager/Tables/GameDataListFile.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "GameLogic/Definitions.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroSecurity.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Tavro {
namespace {

/// Keeps what the stores complain about while they load.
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
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(WORLD_FOLDER "/GameData", 1);
	}
	static void TearDownTestSuite() { GameDataManager::Instance().Clear(); }

	static void LoadTexts(const std::string &language)
	{
		TextDataManager &texts = TextDataManager::Instance();
		texts.InitLanguageCode(language);
		texts.InitLoad();
		const auto list = GameDataListFile::LoadFromFile(WORLD_FOLDER "/Lang", "text_file_list_" + language + ".json");
		ASSERT_TRUE(list);
		for(const std::string &name : list->FileList) {
			GameData::MsgText file;
			ASSERT_TRUE(file.ParseFromString(TavroFile::ReadFile(WORLD_FOLDER "/Lang", name).value()));
			texts.CurrentText = &texts.LoadLang(file.lang().at(language));
		}
		texts.LangDataReady = true;
	}

	static inline const std::shared_ptr<Complaints> Log = std::make_shared<Complaints>();
};

TEST_F(WorldTest, IsListedWithSizesAndDigests)
{
	const std::pair<std::string, std::string> lists[] = {
	    {WORLD_FOLDER "/GameData", "file_list.json"}, {WORLD_FOLDER "/Lang", "text_file_list_ko.json"}, {WORLD_FOLDER "/Lang", "text_file_list_th.json"}};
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
		EXPECT_EQ(def->Actives.size() + def->Effects.size() + def->Arrays.size() + def->Passives.size(),
		          size_t(skill->onactive_size() + skill->onpassive_size())) << key;
	}
}

} // namespace
} // namespace Tavro
