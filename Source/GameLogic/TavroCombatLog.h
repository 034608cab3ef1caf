#pragma once

#include "Utils/EnumNames.h"

#include <span>

namespace Tavro {

NAMED_ENUM(CombatLogCategory, None = 0, System = 1, User = 2, Dungeon = 3, DungeonStackOverFlow = 4, Unit = 5, Character = 6,
           Monster = 7, NPC = 8, Skill = 9, Relic = 10, Equip = 11, Tutorial = 12, Chatting = 13, Party = 14, Rift = 15)

/// What the simulation has to say about its own troubles. The client lets it speak and writes nothing, so a call
/// costs nothing in a fight: not even its text is put together.
class TavroCombatLog {
public:
	static bool Initialize(std::span<const CombatLogCategory> logTypes)
	{
		LogTypes.insert(LogTypes.end(), logTypes.begin(), logTypes.end());
		return true;
	}
	static void Log(CombatLogCategory, const auto &...) {}
	static void LogError(CombatLogCategory, const auto &...) {}
	static void LogFatal(CombatLogCategory, const auto &...) {}

	/// The categories switched on, in the order of the calls.
	static inline std::vector<CombatLogCategory> LogTypes;
};

} // namespace Tavro
