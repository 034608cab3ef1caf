#pragma once

#include "Utils/EnumNames.h"

namespace Tavro {

/// What a figure does. Game data, timelines and the graphs of animators know these numbers.
NAMED_ENUM(ActionType, Idle = 0, Attack = 1, Hit = 2, Heal = 3, Move = 10, Mez = 11, Fortify = 12, Exhausted = 13, MezEnd = 19,
           CastingStart = 21, Casting2Start = 22, ChannelingStart = 31, Channeling2Start = 32, ChannelingEnd = 39, Interrupt = 61,
           Appear = 71, Pvp = 81, Victory = 101, VictoryOnce = 102, Dead = 201, DeadComplete = 202, Touch = 501,
           Advancement = 511, ClassTransferring = 521, CharacterSelect = 531, None = 999)

/// Which of its blows it strikes, and how a hit throws it about.
NAMED_ENUM(PlayableUnitSubActionType, None = 0, NormalAttack = 10, Skill1 = 11, Skill2 = 12, Skill3 = 13, Skill4 = 14,
           Skill5 = 15, Skill6 = 16, CriticalAttack = 19, NormalHit = 20, Airborne = 21, Shake = 22, Freeze = 23)

/// How far a death has come. 0 is a model that can't die: there is none, or nothing moves it.
enum DeadState { Alive = -1, NoDeath = 0, Dying = 1, AlmostDead = 2, HasDied = 3, Dissolving = 4, Dissolved = 5 };

} // namespace Tavro
