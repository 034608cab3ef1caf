#pragma once

#include "GameLogic/Enums.h"

#include <string>

namespace Tavro {

/// One line of what a use of a skill did: hits and their damage, heals, effects and how often they were applied. Effects
/// that are worth explaining have a name and their description on a line of their own.
struct SkillCompResultStruct {
	SkillCompResultType ResultType = SkillCompResultType::None;
	std::string ResultName, ResultDesc;
};

} // namespace Tavro
