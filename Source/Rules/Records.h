#pragma once

#include "Rules/Chains.h"
#include "Utils/Text.h"

namespace Tavro {

// Rules about what the player has. The server sends it as records; the rules read them where the player's state keeps
// them and change nothing.

/// A view of all records of one kind, from any container: a map by id, a list, a field of an answer. Build it once for several
/// queries.
template <class T> class Records : public std::vector<const T *> {
public:
	Records() = default;
	template <class R>
	requires requires(const R &held) { held.begin() != held.end(); }
	Records(const R &held)
	{
		for(const auto &entry : held)
			Take(entry);
	}

private:
	void Take(const T &record) { this->push_back(&record); }
	template <class K, class V> void Take(const std::pair<K, V> &entry) { Take(entry.second); }
	template <class P>
	requires requires(const P &pointer) { *pointer; }
	void Take(const P &pointer)
	{
		if(pointer)
			Take(*pointer);
	}
};

/// Whether a record's `proc` field has this value ("delete"), ignoring case.
inline bool HasProc(const auto &record, std::string_view proc)
{
	const std::string &own = record.Proc();
	return std::equal(own.begin(), own.end(), proc.begin(), proc.end(), [](char a, char b) { return ToLower(a) == b; });
}

/// Parses an enumeration member as records spell it: "Shop_BlackMarket" or "ShopBlackMarket", ignoring case. 0 when unknown.
template <class E> E ReadMember(std::string_view name)
{
	std::string plain(name);
	std::erase(plain, '_');
	return static_cast<E>(NamesOf<E>().Parse(plain, true).value_or(0));
}

} // namespace Tavro
