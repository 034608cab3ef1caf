#pragma once

#include "Utils/EnumNames.h"

namespace Tavro {

/// A unit's animation action. The numbers are used by game data, timelines and animator graphs.
NAMED_ENUM(ActionType, Idle = 0, Attack = 1, Hit = 2, Heal = 3, Move = 10, Mez = 11, Fortify = 12, Exhausted = 13, MezEnd = 19,
           CastingStart = 21, Casting2Start = 22, ChannelingStart = 31, Channeling2Start = 32, ChannelingEnd = 39, Interrupt = 61,
           Appear = 71, Pvp = 81, Victory = 101, VictoryOnce = 102, Dead = 201, DeadComplete = 202, Touch = 501,
           Advancement = 511, ClassTransferring = 521, CharacterSelect = 531, None = 999)

/// The variant of an action: which attack, or which reaction to a hit.
NAMED_ENUM(PlayableUnitSubActionType, None = 0, NormalAttack = 10, Skill1 = 11, Skill2 = 12, Skill3 = 13, Skill4 = 14,
           Skill5 = 15, Skill6 = 16, CriticalAttack = 19, NormalHit = 20, Airborne = 21, Shake = 22, Freeze = 23)

/// The progress of a death animation. 0 means that there is no model, or it has no animator.
enum DeadState { Alive = -1, NoDeath = 0, Dying = 1, AlmostDead = 2, HasDied = 3, Dissolving = 4, Dissolved = 5 };

} // namespace Tavro
