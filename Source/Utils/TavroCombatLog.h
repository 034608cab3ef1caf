#pragma once

#include "Utils/TavroString.h"

#include <algorithm>
#include <vector>

namespace Tavro {

NAMED_ENUM(CombatLogCategory, None = 0, System = 1, User = 2, Dungeon = 3, DungeonStackOverFlow = 4, Unit = 5, Character = 6,
           Monster = 7, NPC = 8, Skill = 9, Relic = 10, Equip = 11, Tutorial = 12, Chatting = 13, Party = 14, Rift = 15)

/// The simulation's diagnostic log, for invalid data and calls. A server runs thousands of dungeons at once, so without a
/// listener a message costs one branch and is never formatted.
class TavroCombatLog {
public:
	/// Receives all messages: for the developers' command and for tests. Set it before a fight starts.
	static inline void (*Listener)(CombatLogCategory category, const std::string &text) = nullptr;

	static bool Initialize(const std::vector<CombatLogCategory> &logTypes)
	{
		_logTypes.insert(_logTypes.end(), logTypes.begin(), logTypes.end());
		return true;
	}
	static void LogError(CombatLogCategory category, std::string_view format, const auto &...args)
	{
		if(Listener)
			Listener(category, TavroString::Format(format, args...));
	}
	static void LogFatal(CombatLogCategory category, std::string_view format, const auto &...args)
	{
		LogError(category, format, args...);
	}
	/// Logs only if the category is enabled.
	static void Log(CombatLogCategory category, std::string_view format, const auto &...args)
	{
		if(std::find(_logTypes.begin(), _logTypes.end(), category) != _logTypes.end())
			LogError(category, format, args...);
	}

private:
	static inline std::vector<CombatLogCategory> _logTypes;
};

/// `TavroCombatLog::LogError` for code that logs in one category: `constexpr CombatErrorLog<CombatLogCategory::Equip>
/// LogError{};`
template <CombatLogCategory Category> struct CombatErrorLog {
	void operator()(std::string_view format, const auto &...args) const { TavroCombatLog::LogError(Category, format, args...); }
};

} // namespace Tavro
