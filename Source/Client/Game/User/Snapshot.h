#pragma once

#include "Client/Game/User/Records.h"
#include "Utils/OrderedMap.h"
#include "Utils/TavroTime.h"

#include <algorithm>

namespace Tavro {

/// Tells whether records have changed since they were last looked at, and when that was: red dots that the player has
/// dismissed come back only for something newer.
template <class T> class Snapshot {
public:
	/// One record, a list or a map, whichever was dumped last.
	Record<T> Data;
	RecordList<T> ListData;
	OrderedMap<std::string, Record<T>> MapData;
	/// Of the last change, in epoch milliseconds.
	uint64_t Timestamp = 0;
	/// Whether the last look saw a change. The first always does.
	bool Check = false;

	void Dump(const T &record)
	{
		_hasList = false;
		if((Check = !Data || !IsSame(*Data, record))) {
			Data = std::make_shared<T>(record);
			Timestamp = TavroTime::UtcNowULong();
		}
	}
	void Dump(const RecordList<T> &list)
	{
		Data = nullptr;
		Check = !_hasList || !std::equal(list.begin(), list.end(), ListData.begin(), ListData.end(),
		                                 [](const auto &a, const auto &b) { return IsSame(*a, *b); });
		if(!Check)
			return;
		ListData.clear();
		for(const auto &record : list)
			ListData.push_back(std::make_shared<T>(*record));
		_hasList = true;
		Timestamp = TavroTime::UtcNowULong();
	}
	void Dump(const OrderedMap<std::string, Record<T>> &map)
	{
		Data = nullptr;
		Check = !_hasMap || map.Count() != MapData.Count() || std::any_of(map.begin(), map.end(), [this](const auto &entry) {
			const auto *held = MapData.Find(entry.first);
			return !held || !IsSame(**held, *entry.second);
		});
		if(Check) {
			MapData = map;
			_hasMap = true;
			Timestamp = TavroTime::UtcNowULong();
		}
	}

private:
	static bool IsSame(const T &a, const T &b) { return &a == &b || a.SerializeAsString() == b.SerializeAsString(); }

	bool _hasList = false, _hasMap = false;
};

} // namespace Tavro
