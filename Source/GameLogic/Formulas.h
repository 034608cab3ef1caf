#pragma once

#include "GameLogic/GameDataTypes.h"

#include <cstdint>
#include <string>

namespace Tavro {

/// The formulas of combat. They take plain numbers, so the screens that show a stat, a chance or a skill's values use
/// them too. Keep the order of operations and the width of each number: floating-point results depend on both.

/// The largest value of a stat.
constexpr int64_t GameLogicMaxValue = 9'999'999'999'999'999;

/// Downloaded data may hold any number in place of a stat or an attribute. Unknown ones become ST_None and SAT_None.
GameData::StatType StatOrNone(int32_t value);
GameData::SkillAttributeType AttributeOrNone(int32_t value);

// Probabilities, from a level and a stat
struct UnitStatHelper {
	static float GetHitProb(uint32_t level, int64_t hit);
	static float GetEvasionProb(uint32_t level, int64_t evasion);
	static float GetCritProb(uint32_t level, int64_t crit);
	static float GetResilienceProb(uint32_t level, int64_t resilience);
	static float GetCritDmgPercent(uint32_t level, int64_t critDmg);
	/// "12" or "12.2", for a chance times 100.
	static std::string GetFormattedProb(float prob);
};

/// The defence that halves the damage of an attacker of this level.
int64_t DefenceScale(uint32_t level);
/// `power` after the reduction by defence.
int64_t Defended(int64_t power, int64_t defence, uint32_t level);

/// A skill's amount at a level, and its percent at a mastery.
int64_t CalcBaseAmount(int64_t baseAmount, float levelMod, uint32_t level, int32_t constValue);
float CalcBasePercent(float basePercent, uint32_t mastery, uint32_t level, float increasePercent, int32_t masteryPerLevel);

/// A monster's stat at a level.
int64_t CalcStat(int64_t baseStat, float levelMod, uint32_t level, int32_t factor);

/// The attribute over which this one has the advantage, and the one against which it is at a disadvantage.
struct AttributeRelation {
	GameData::SkillAttributeType Advantage, Disadvantage;
};
struct GameLogicSetting {
	static AttributeRelation AttributeMap(GameData::SkillAttributeType attribute);
};

} // namespace Tavro
