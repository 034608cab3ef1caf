#pragma once

#include "Rules/Possessions.h"

#include <array>
#include <span>

namespace Tavro {

// The collection book. It has three kinds of collections, which records call by these words.

constexpr const char *SkillCollection = "skillItemInfo", *EquipCollection = "equipInfo", *RelicCollection = "relicInfo";

/// What a thing adds to its collection's stat at a grade; nothing at none. Its uid may be that of any grade.
uint32_t GetCollectionBonus(std::string_view type, uint64_t uid, uint32_t grade);
/// What the members add together: each as far as it was rewarded.
int64_t GetMembersBonus(const DBSchema::DBAlmanacCollection &collection);
/// What waits for the grades that a member has reached since its last reward.
uint32_t GetCollectionReward(std::string_view type, const GameData::AlmanacCollectionInfo &member);
/// The level of a set, from 1: the place of the player's bonus among those of its levels; 0 when it is none of them.
uint32_t GetSetLevel(std::string_view type, std::span<const uint32_t> setBonuses, int64_t bonus);

/// Fire, ice, earth, lightning, and holy or shadow; 0 where the group has none.
std::array<uint64_t, 5> RegenerateSkillDataOrder(const GameData::SkillItemGroupSpec &group);
/// Those that a class can find, each once: the rarest first.
std::vector<const GameData::RelicInfoSpec *> GetCollectibleRelics(GameData::ClassType type);

} // namespace Tavro
