#pragma once

#include <span>
#include <string_view>

namespace Tavro {

/// How a movement starts and ends. Its numbers stand in data, so the order is fixed.
enum class Ease {
	Default,
	Linear,
	OutQuad,
	InQuad,
	InOutQuad,
	InCubic,
	OutCubic,
	InOutCubic,
	InQuart,
	OutQuart,
	InOutQuart,
	InQuint,
	OutQuint,
	InOutQuint,
	InSine,
	OutSine,
	InOutSine,
	InExpo,
	OutExpo,
	InOutExpo,
	InCirc,
	OutCirc,
	InOutCirc,
	InBounce,
	OutBounce,
	InOutBounce,
	InBack,
	OutBack,
	InOutBack
};
std::span<const std::string_view> WordsOf(Ease);

/// How far a movement is when this share of its time is over.
float Eased(Ease ease, float t);

} // namespace Tavro
