#pragma once

#include "Utils/EnumNames.h"

namespace Tavro {

/// The values that the description of a skill can show, as its text names them.
NAMED_ENUM(SkillDescType, None = 0, Stat_AttackPower = 10, Stat_Defence = 11, Skill_CastingTime = 20, Active_ApFactor = 30,
           Active_BaseAmount = 31, Active_SkillAmount = 32, Passive_BasePercent = 50, Passive_BaseAbsolute = 51,
           Passive_Barrier_Params_AbsorbFactor = 60, Passive_Barrier_SkillAmount = 61, Continuous_CoolTime = 80,
           Continuous_MaxStack = 81, Continuous_InitStack = 82, Continuous_Duration = 83, Continuous_Tick = 84)

} // namespace Tavro
