#pragma once

#include <optional>
#include <stdexcept>
#include <string_view>

namespace Tavro {

/// A number in the JSON that some records hold, such as `params`.
struct NumberParam {
	std::string_view Name;
	bool IsWhole = false;
};

/// JSON tells 5 from 5.0, and TavroJson reads neither as the other. So both the packer, which writes these numbers, and the code
/// that reads them go by this list.
inline constexpr NumberParam NumberParams[] = {
    {"absorbFactor", false}, {"baseAbsolute", true}, {"basePercent", false},  {"count", true},
    {"drainFactor", false},  {"dungeonTime", true},  {"factor", false},       {"ignoreFactor", false},
    {"percent", false},      {"reduceRate", false},  {"skillHitCount", true},
};

/// Empty for a name that is not in the list.
constexpr std::optional<NumberParam> FindNumberParam(std::string_view name)
{
	for(const NumberParam &param : NumberParams)
		if(param.Name == name)
			return param;
	return std::nullopt;
}

/// The name of a parameter that is read as a whole number. Only one that is listed so compiles.
consteval std::string_view WholeParam(std::string_view name)
{
	const auto param = FindNumberParam(name);
	return param && param->IsWhole ? name : throw std::logic_error("NumberParams lists no such whole number");
}
/// The name of a parameter that is read as a fraction. Only one that is listed so compiles.
consteval std::string_view FractionParam(std::string_view name)
{
	const auto param = FindNumberParam(name);
	return param && !param->IsWhole ? name : throw std::logic_error("NumberParams lists no such fraction");
}

} // namespace Tavro
