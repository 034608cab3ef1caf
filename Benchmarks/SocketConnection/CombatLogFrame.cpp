#include "GameLogic/Log/SkillLogNodes.h"
#include "SocketConnection/BinaryPacketTranslator.h"
#include "SocketConnection/TavroClientConnection.h"

#include <benchmark/benchmark.h>

namespace Tavro {
namespace {

/// One step of a busy fight, four against five: every unit has acted, and the snapshot has all of them with their effects.
std::string MakeStep()
{
	const auto fill = [](SharedUnit &unit, const char *kind, int number) {
		unit.objectId = ObjectId("Orvane.GameLogic." + std::string(kind) + "-" + std::to_string(number));
		unit.dbId = "C" + std::to_string(number);
		unit.uid = uint64_t(number) + 1'000'000'000'000;
		unit.CurHP = unit.MaxHP = 123'456;
		for(int i = 0; i < 5; ++i)
			unit.Skills.emplace_back().objectId = ObjectId("Orvane.GameLogic.SkillActive-" + std::to_string(10 * number + i));
		for(int i = 0; i < 4; ++i)
			unit.ContinuousList.emplace_back().objectId =
			    ObjectId("Orvane.GameLogic.SkillEffectStandard-" + std::to_string(10 * number + i));
	};
	auto dungeon = std::make_shared<SharedDungeon>();
	dungeon->objectId = ObjectId("Orvane.GameLogic.DungeonAdventure-1");
	dungeon->CurStage = std::make_shared<SharedStage>();
	for(int i = 0; i < 4; ++i)
		fill(dungeon->SharedCharacters.emplace_back(), "Character", i);
	for(int i = 0; i < 5; ++i)
		fill(dungeon->CurStage->SharedMonsters.emplace_back(), "Monster", i + 4);
	auto step = std::make_shared<DungeonLogNode>(DungeonState::InCombat);
	step->SharedInstance = dungeon;
	auto &tick = step->Make<TickLogNode>();
	for(int i = 0; i < 9; ++i) {
		auto &action = step->Make<SkillActionLogNode>();
		action.OwnerId = action.CasterId = ObjectId("Orvane.GameLogic.Character-" + std::to_string(i));
		tick.AddChild(action);
		for(int hit = 0; hit < 2; ++hit) {
			auto &damage = step->Make<DamageSkillCompLogNode>();
			damage.TargetId = ObjectId("Orvane.GameLogic.Monster-" + std::to_string(hit + 4));
			action.AddChild(damage);
		}
	}
	step->SetCombatLog(&tick);
	return MakePacket(TavroPacketId::AdventureCombatLog, std::string("P1"), LogNodes{step});
}

/// From the bytes of the network to the nodes that playback takes.
void ReadStep(benchmark::State &state)
{
	struct Player : Mortal {
		size_t Steps = 0;
	} player;
	const auto link = TavroClientConnection::Make();
	link->OnAdventureCombatLog = {&player, [&](const std::string &, const LogNodes &nodes) { player.Steps += nodes.size(); }};
	const std::string packet = MakeStep();
	BinaryPacketTranslator translator;
	for(auto _ : state)
		translator.OnReceive(packet, [&](int32_t id, PacketReader reader) { link->ProcessPacket(id, reader); });
	state.counters["bytes"] = double(packet.size());
	benchmark::DoNotOptimize(player.Steps);
}
BENCHMARK(ReadStep);

} // namespace
} // namespace Tavro
