#pragma once

#include "Utils/Color.h"

#include <string>
#include <string_view>

namespace Tavro {

/// Named colours, and colour tags for texts.
class TavroColor {
public:
	static constexpr Color OptionCurrentState{242, 242, 182};
	static constexpr Color OptionIncreaseState{0, 160, 233};
	static constexpr Color OptionDecreaseState{255, 44, 44};
	/// Marks the slot of a skill at its maximum.
	static constexpr Color Scarlet{217, 78, 52};
	static constexpr Color LightBlue{76, 133, 179};
	static constexpr Color Green{113, 182, 39};
	/// The level of a skill slot.
	static constexpr Color Mustard{241, 211, 93};

	/// One channel from 0 to 1 as "00" to "ff".
	static std::string GetHexString(float color);
	static std::string GetHexaDecimalCode(Color color);
	static std::string GetColoredText(Color color, std::string_view text);
};

} // namespace Tavro
