#pragma once

#include "Rules/Possessions.h"

#include <array>
#include <span>

namespace Tavro {

// Rules of the collection book. Records name its three kinds of collections by these strings.

constexpr const char *SkillCollection = "skillItemInfo", *EquipCollection = "equipInfo", *RelicCollection = "relicInfo";

/// What a thing adds to its collection's stat at a grade; nothing at none. Its uid may be that of any grade.
uint32_t GetCollectionBonus(std::string_view type, uint64_t uid, uint32_t grade);
/// The sum of the members' bonuses, each at its rewarded grade.
int64_t GetMembersBonus(const DBSchema::DBAlmanacCollection &collection);
/// The unclaimed reward for the grades that a member has reached.
uint32_t GetCollectionReward(std::string_view type, const GameData::AlmanacCollectionInfo &member);
/// The level of a set, from 1: the place of the player's bonus among those of its levels; 0 when it is none of them.
uint32_t GetSetLevel(std::string_view type, std::span<const uint32_t> setBonuses, int64_t bonus);

/// Fire, ice, earth, lightning, and holy or shadow; 0 where the group has none.
std::array<uint64_t, 5> RegenerateSkillDataOrder(const GameData::SkillItemGroupSpec &group);
/// Those that a class can find, each once: the rarest first.
std::vector<const GameData::RelicInfoSpec *> GetCollectibleRelics(GameData::ClassType type);

} // namespace Tavro
