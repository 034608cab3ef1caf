#pragma once

#include <algorithm>
#include <cstddef>

namespace Tavro {

/// What a map holds under a key; null when it holds nothing there.
template <class M> auto FindIn(M &map, const auto &key) -> decltype(&map.begin()->second)
{
	const auto found = map.find(key);
	return found == map.end() ? nullptr : &found->second;
}

bool Contains(const auto &list, const auto &value)
{
	return std::find(list.begin(), list.end(), value) != list.end();
}

/// An entry of a list that came with the data, or nought when the list is too short for it.
template <class L> auto At(const L &list, size_t i)
{
	return i < static_cast<size_t>(list.size()) ? list[static_cast<int>(i)] : decltype(+list[0])();
}

} // namespace Tavro
