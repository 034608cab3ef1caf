#pragma once

#include <concepts>
#include <cstddef>

namespace Tavro {

/// An element of a list that came with the data, or an empty one where the list is shorter than its reader thinks.
/// Lists of the messages don't check this themselves.
template <class L> const typename L::value_type &At(const L &list, std::integral auto i)
{
	static const typename L::value_type none{};
	return static_cast<size_t>(i) < static_cast<size_t>(list.size()) ? list[i] : none;
}

/// The same with an answer of the reader's own.
template <class L> typename L::value_type At(const L &list, std::integral auto i, typename L::value_type fallback)
{
	return static_cast<size_t>(i) < static_cast<size_t>(list.size()) ? list[i] : fallback;
}

} // namespace Tavro
