#pragma once

#include "Utils/EnumNames.h"

namespace Tavro {

/// Every scene of the game. Their numbers and names stand in game data.
NAMED_ENUM(SceneType, None = 0, Launcher = 1, Login = 2, Title = 3, CharacterSelect = 10, CharacterCreate = 11, Lobby = 100,
           Character = 101, World = 102, Combat = 200, CombatTest = 201, StaffRoll = 210, WorldBoss = 220, Arena = 230, Gnb = 300,
           ClassTransferring = 521, GlobalUi = 600, Loading = 900, Connect = 910, CombatBgPlain = 920, CombatBgFortress = 921,
           CombatBgRuin = 922, CombatBgCanyon = 923, CombatBgVolcano = 924, CombatBgWorldBossCave = 950, CombatBgRiftPlain = 970,
           CombatBgArena = 980, PopupEnvironment = 990)

} // namespace Tavro
