#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroSecurity.h"

#include <benchmark/benchmark.h>
#include <messages.h>

#include <filesystem>
#include <unistd.h>

using namespace Tavro;
using namespace Tavro::GameData;

namespace {

/// As many records as the game has, with their keys and texts.
struct Files {
	Files()
	{
		texts.SetLanguage("en");
		for(int i = 0; i < 25'000; ++i)
			Add(tables.AddSkillActiveInfo(), "skill_active", i);
		for(int i = 0; i < 25'000; ++i)
			Add(tables.AddSkillItemInfo(), "skill_item", i);
		for(int i = 0; i < 25'000; ++i) {
			EquipSpec *equip = tables.AddEquipInfo();
			Add(equip, "equip", i);
			equip->SetIconName("icon_equip_" + std::to_string(i));
		}
		for(int i = 0; i < 5'000; ++i) {
			const std::string key = Add(tables.AddSkillInfo(), "skill", i);
			AddText(key + ".desc", "Deals <b>{atk.1}</b> damage and {atk.2} more");
		}
	}

	std::string Add(auto *record, std::string_view type, int i)
	{
		const std::string key = TavroString::Format("{0}.warrior.skill{1}.fire.{2}", type, i / 12, i % 12);
		record->SetUid(UidOf(key));
		record->SetName(key);
		MsgUid &uid = *uids.AddUids();
		uid.SetUid(record->Uid());
		uid.SetStrUid(key);
		AddText(key + ".name", "The name of " + key);
		return key;
	}
	void AddText(const std::string &key, std::string_view text)
	{
		LangText &entry = *texts.AddArray();
		entry.SetUidString("lang." + key);
		entry.SetUid(UidOf(entry.UidString()));
		entry.SetText(text);
	}

	MsgGameData tables, uids;
	LangData texts;
};

const Files &SampleFiles()
{
	static const Files files;
	return files;
}

/// As at a restart: from the enciphered files of a folder, with all texts put in, and with the release of a former load.
void LoadRecords(benchmark::State &state)
{
	const Files &files = SampleFiles();
	const std::string folder = std::filesystem::temp_directory_path() / ("tavro-bench-" + std::to_string(getpid()));
	std::filesystem::create_directories(folder);
	TavroFile::WriteFile(folder, "file_list.json", R"({"revision": 1, "file_list": ["uid.pb", "tables.pb"]})");
	TavroFile::WriteFile(folder, "uid.pb", *TavroSecurity::EncryptData(files.uids.SerializeAsString()));
	TavroFile::WriteFile(folder, "tables.pb", *TavroSecurity::EncryptData(files.tables.SerializeAsString()));
	TextDataManager::Instance().CurrentText = &TextDataManager::Instance().LoadLang(files.texts);
	TextDataManager::Instance().LangDataReady = true;

	GameDataManager &store = GameDataManager::Instance();
	for(auto _ : state)
		if(!store.LoadLocalGameDataFilesFromPath(folder, 1))
			state.SkipWithError("The files were not loaded");
	state.SetLabel(std::to_string(GameDataManager::GetTables()->CountRecords()) + " records");
	std::filesystem::remove_all(folder);
}
BENCHMARK(LoadRecords)->Unit(benchmark::kMillisecond);

void GetData(benchmark::State &state)
{
	GameDataManager::Instance().LoadGameData(SampleFiles().tables);
	for(auto _ : state)
		benchmark::DoNotOptimize(GameDataManager::GetData<SkillInfoSpec>("skill.warrior.skill7.fire.3"));
}
BENCHMARK(GetData);

void GetConfigNumber(benchmark::State &state)
{
	ConfigInfoSpec config;
	config.SetUid("config.combat.factor.equip"_uid);
	config.MutableValue()->SetType(VT_INT);
	GameDataManager::Instance().LoadData(std::vector{config});
	for(auto _ : state)
		benchmark::DoNotOptimize(GameDataManager::GetConfigNumber("config.combat.factor.equip", 500));
}
BENCHMARK(GetConfigNumber);

} // namespace
