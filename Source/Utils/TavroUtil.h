#pragma once

#include "Utils/TavroLog.h"
#include "Utils/Trunc.h"

namespace Tavro::TavroUtil {

/// Set by the device at start-up.
inline bool RunsOnPhone = false;

inline bool IsMobilePlatform()
{
	return !TavroLog::IsServer && RunsOnPhone;
}

/// The counters on screen: "1,234.5", "12.50%", "1234". Whole amounts keep all of their digits.
template <class T>
requires std::is_arithmetic_v<T> std::string GetNumberText(T number, bool useComma, bool usePercent, uint32_t decimalPlace)
{
	const auto places = std::to_string(decimalPlace) + "}";
	if(useComma)
		return TavroString::Format("{0:N" + places, number);
	if(usePercent)
		return TavroString::Format("{0:P" + places, number);
	if(decimalPlace > 0)
		return TavroString::Format("{0:f" + places, number);
	if constexpr(std::is_integral_v<T>)
		return std::to_string(number);
	else
		return std::to_string(TruncToInt64(number));
}

} // namespace Tavro::TavroUtil
