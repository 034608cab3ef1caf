#pragma once

#include "GameLogic/Enums.h"

#include <string>

namespace Tavro {

/// One line in the summary of a skill's use: hits and their damage, heals, or effects and how often they were applied. An
/// effect with a description has a line with its name and that description.
struct SkillCompResultStruct {
	SkillCompResultType ResultType = SkillCompResultType::None;
	std::string ResultName, ResultDesc;
};

} // namespace Tavro
