#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// A veteran who has spent time on his skills. Those in use are raised and their places practised, two of them have a
/// relic, and of the first one he has just found a copy of the next grade.
void Study(Veteran &player, StandIn::Hero &hero);
void ForgetTheSkillLesson(StandIn::Hero &hero);

// From the fight, by the way that a player takes.
void OpenLoadout(Veteran &player);
void OpenSkillLab(Veteran &player);

} // namespace Tavro
