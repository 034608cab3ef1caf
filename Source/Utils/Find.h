#pragma once

#include <algorithm>
#include <cstddef>

namespace Tavro {

/// A pointer to the map's value for a key; null when the key is missing.
template <class M> auto FindIn(M &map, const auto &key) -> decltype(&map.begin()->second)
{
	const auto found = map.find(key);
	return found == map.end() ? nullptr : &found->second;
}

bool Contains(const auto &list, const auto &value)
{
	return std::find(list.begin(), list.end(), value) != list.end();
}

/// A list's element, or zero when the index is out of range; for lists from the data.
template <class L> auto At(const L &list, size_t i)
{
	return i < static_cast<size_t>(list.size()) ? list[static_cast<int>(i)] : decltype(+list[0])();
}

} // namespace Tavro
