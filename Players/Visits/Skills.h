#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// Prepares the hero's skills: the equipped ones are levelled and their slots have mastery, two have a relic, and the first has a
/// new copy of the next grade.
void Study(Veteran &player, StandIn::Hero &hero);
void ForgetTheSkillLesson(StandIn::Hero &hero);

// Opens the loadout from the combat scene, through the UI.
void OpenLoadout(Veteran &player);
void OpenSkillLab(Veteran &player);

} // namespace Tavro
