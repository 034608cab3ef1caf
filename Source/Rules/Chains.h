#pragma once

#include "GameDataManager/Tables/GameDataManager.h"

#include <messages.h>

namespace Tavro {

// Many records are found by numbered keys, called a chain: "daily_mission.3.1", "daily_mission.3.2" are the missions of a day,
// "relic.common.lantern.1" to ".12" one relic at its twelve grades.

/// How many keys may be missing before a chain is at its end.
struct ChainEnd {
	int Misses = 1;
	/// Only consecutive misses count.
	bool InARow = true;
	/// The highest number that is looked up.
	int Last = INT32_MAX - 1;
};

/// The records "prefix.1", "prefix.2" and on.
template <class T> std::vector<const T *> GetChain(std::string_view prefix, int first = 1, ChainEnd end = {})
{
	std::vector<const T *> chain;
	for(int n = first, misses = 0; misses < end.Misses && n <= end.Last; ++n)
		if(const T *record = GameDataManager::GetData<T>(UidOf(prefix, ".", n))) {
			chain.push_back(record);
			misses = end.InARow ? 0 : misses;
		}
		else
			++misses;
	return chain;
}

/// A key without its last dot and what follows.
std::string_view KeyPrefix(std::string_view key);

/// The record of the same chain with another number; null when there is none.
template <class T> const T *GetSibling(uint64_t uid, uint32_t number)
{
	std::string_view prefix = KeyPrefix(GameDataManager::GetStrByUid(uid));
	// Skill items and relics name the prefix of their grades themselves.
	if constexpr(requires(const T &record) { record.BaseUidPrefix(); }) {
		const T *record = GameDataManager::GetData<T>(uid);
		if(record && !record->BaseUidPrefix().empty())
			prefix = record->BaseUidPrefix();
	}
	return GameDataManager::GetData<T>(UidOf(prefix, ".", number));
}

/// Scripts name records by their uid in decimal or by their key.
uint64_t ReadUid(std::string_view text);

/// A record's index in its table, from 1; 0 when it is missing. This is also a chapter's number.
template <class T> uint32_t GetPlace(uint64_t uid)
{
	uint32_t place = 0;
	for(const T *record : GameDataManager::GetDataList<T>()) {
		++place;
		if(record->Uid() == uid)
			return place;
	}
	return 0;
}

} // namespace Tavro
