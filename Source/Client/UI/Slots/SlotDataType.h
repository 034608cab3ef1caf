#pragma once

#include "Utils/EnumNames.h"

namespace Tavro {

/// What a slot shows.
NAMED_ENUM(SlotDataType, None = 0, Gold = 1, BlueGem = 2, RedGem = 3, Equip = 4, EquipSet = 5, Skill = 6, Relic = 7, Antique = 8,
           Jewell = 9, Item = 10, Exp = 11, AncientCoin = 12, EquipSilhouette = 13, Reward = 14, Mythril = 15, SoulStone = 16,
           RiftStone = 17, BindingStone = 18)

} // namespace Tavro
