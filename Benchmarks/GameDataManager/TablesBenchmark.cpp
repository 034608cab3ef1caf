#include "GameDataManager/Tables/GameDataManager.h"

#include <benchmark/benchmark.h>
#include <messages.h>

using namespace Tavro;
using namespace Tavro::GameData;

namespace {

/// As many records as the game has, of several types, with their keys.
struct Files {
	Files()
	{
		const auto add = [this](auto *record, std::string_view type, int i) {
			const std::string key =
			    std::string(type) + ".warrior.skill" + std::to_string(i / 12) + ".fire." + std::to_string(i % 12);
			record->SetUid(UidOf(key));
			record->SetName("name of " + key);
			MsgUid &uid = *uids.AddUids();
			uid.SetUid(record->Uid());
			uid.SetStrUid(key);
		};
		for(int i = 0; i < 20'000; ++i) {
			SkillInfoSpec *skill = tables.AddSkillInfo();
			add(skill, "skill", i);
			skill->SetDesc("Deals <b>{atk.1}</b> damage and {atk.2} more");
			skill->SetManaCost(i);
			add(tables.AddSkillActiveInfo(), "skill_active", i);
			add(tables.AddSkillItemInfo(), "skill_item", i);
			EquipSpec *equip = tables.AddEquipInfo();
			add(equip, "equip", i);
			equip->SetIconName("icon_equip_" + std::to_string(i));
		}
		bytes = tables.SerializeAsString();
	}

	MsgGameData tables, uids;
	std::string bytes;
};

const Files &SampleFiles()
{
	static const Files files;
	return files;
}

void LoadRecords(benchmark::State &state)
{
	const Files &files = SampleFiles();
	GameDataManager &store = GameDataManager::Instance();
	for(auto _ : state) {
		store.LoadUids(files.uids);
		store.EmptyTables();
		store.LoadGameData(files.bytes);
		store.KeepRevision(1);
	}
	state.SetLabel(std::to_string(files.bytes.size() / 1000) + " kB");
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
