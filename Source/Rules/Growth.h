#pragma once

#include "Rules/Chains.h"

namespace Tavro {

// Rules of growth: the costs of upgrading a character, its equipment and its skills.

/// An item and how many of it.
struct Material {
	uint64_t Uid;
	uint64_t Count;
	bool operator==(const Material &) const = default;
};

/// The experience with which a level begins.
int64_t GetExpBefore(uint32_t level);
/// How much of the current level is done, from 0 to 1; 0 for a level that the data doesn't know.
float GetExpProgress(uint32_t level, int64_t exp);
/// The record of a class at a grade: its conditions for the next one.
const GameData::CharacterGradeInfoSpec *GetCharacterGrade(GameData::ClassType type, uint32_t grade);
/// What is offered for the next talent point, after so many; the offers repeat every ten points.
const GameData::CommonTalentInfoSpec *GetCommonTalentOffer(GameData::ClassType type, uint32_t spentPoints);
const GameData::ExpertTalentInfoSpec *GetExpertTalentOffer(GameData::ClassType type, uint32_t spentPoints);
/// What one point adds to a stat.
uint32_t GetTalentStat(GameData::StatType type);

/// The step from this level to the next; null when there is none or nothing to pay it with.
const GameData::EquipEnhanceSpec *GetEquipEnhancement(uint32_t grade, uint32_t level);
/// The yield and price of decomposing a piece of equipment; empty when it cannot be decomposed.
struct Decomposition {
	Material Item;
	uint64_t Mithril;
	const GameData::ConsumeValue *Price;
};
std::optional<Decomposition> GetDecomposition(uint32_t grade, uint32_t level);
/// The same piece at the next grade.
const GameData::EquipSpec *GetNextEquip(const GameData::EquipSpec &equip);
/// The forge's next piece of a grade, after so many this week; null when it makes none of that grade.
const GameData::EquipCraftingSpec *GetCrafting(uint32_t grade, uint32_t doneThisWeek);

/// What raising a skill from one level to another takes, each item once.
std::vector<Material> GetSkillMaterials(GameData::SkillAttributeType attribute, uint32_t fromLevel, uint32_t toLevel);
/// The scroll that stands in for another copy of a skill; 0 for the grades that have none.
uint64_t GetChromaticScrollUid(GameData::EquipGradeType grade);

/// The copies of a relic that its next grade takes; 0 when it can't be promoted.
uint32_t GetPromotionCount(const GameData::RelicInfoSpec &relic);

/// The copies of a binding stone that its next level takes; nothing at the highest.
std::optional<uint32_t> GetBindingStoneCount(const GameData::BindingStoneInfoSpec &stone, uint32_t level);
const GameData::BindingStoneGradeInfoSpec *GetBindingStoneGrade(uint32_t grade);

} // namespace Tavro
