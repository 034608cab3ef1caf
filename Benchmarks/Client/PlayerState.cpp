#include "Client/Game/User/UserManager/UserManager.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "HttpConnection/WebText.h"
#include "Utils/TavroSecurity.h"

#include <benchmark/benchmark.h>
#include <protocol.pb.h>

namespace Tavro {
namespace {

/// An answer with a full bag: read, applied, sorted and filed.
void ApplyEquipment(benchmark::State &state)
{
	std::vector<GameData::EquipSpec> specs(60);
	for(size_t i = 0; i < specs.size(); ++i) {
		specs[i].SetUid(i + 1);
		specs[i].SetBaseUid(i / 5 + 1);
		specs[i].SetType(static_cast<GameData::EquipType>(1 + i % 6));
	}
	GameDataManager::Instance().LoadData(specs);
	Protocol::ResMultiItems envelope;
	envelope.MutableResInfo()->SetResTimestamp(1);
	auto &answer = *envelope.AddResponses()->MutableCharacterSelect();
	for(int i = 0; i < state.range(0); ++i) {
		DBSchema::DBEquip &equip = *answer.AddEquips();
		equip.SetDbid(TavroSecurity::HashSha1(std::to_string(i)).substr(0, 24));
		equip.SetUid(1 + i % specs.size());
		equip.SetGrade(1 + i % 7);
		equip.SetLevel(i % 50);
		equip.SetMainStat1("ST_AttackPower");
	}
	const std::string bytes = envelope.SerializeAsString();
	Network::Use<LoopbackNetwork>().Serve("http://game", [&](const WebRequest &) { return WebAnswer{200, ToWebText(bytes)}; });
	NetworkSystem::Instance().RefreshServerUrl("http://game");
	NetworkManager::Instance().RefreshServerUrl();
	UserManager::Load();
	for(auto _ : state) {
		state.PauseTiming();
		NetworkManager::Instance().SendRequest(Protocol::ReqItemList());
		state.ResumeTiming();
		Network::Get().Update(1);
		Network::Get().Update(1);
	}
	if(UserManager::Instance()->Equips.size() != size_t(state.range(0)))
		state.SkipWithError("not applied");
}
BENCHMARK(ApplyEquipment)->Arg(1000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tavro
