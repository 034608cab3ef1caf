#pragma once

namespace Tavro {

/// What a map holds under a key; null when it holds nothing there.
template <class M> auto FindIn(M &map, const auto &key) -> decltype(&map.begin()->second)
{
	const auto found = map.find(key);
	return found == map.end() ? nullptr : &found->second;
}

} // namespace Tavro
