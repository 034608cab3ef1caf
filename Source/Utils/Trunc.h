#pragma once

#include <concepts>
#include <cstdint>
#include <limits>

namespace Tavro {

/// Truncates a real number to the integer type T, saturating: bad coefficients in the data may overflow. NaN gives 0.
template <std::integral T> constexpr T TruncTo(double value)
{
	// The first power of two that is too large: exact in a double, unlike the largest integer itself.
	constexpr double end = 2.0 * (T(1) << (std::numeric_limits<T>::digits - 1));
	if(value != value)
		return 0;
	if(value >= end)
		return std::numeric_limits<T>::max();
	if(value <= (std::signed_integral<T> ? -end : 0))
		return std::numeric_limits<T>::min();
	return static_cast<T>(value);
}

constexpr int64_t TruncToInt64(double value)
{
	return TruncTo<int64_t>(value);
}

} // namespace Tavro
