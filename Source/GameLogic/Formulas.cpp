/*
 * Turns levels, stats and skill values into chances, damage and amounts, and maps raw numbers to
 * known stats and attributes. The functions keep no state. The chances share one curve, Share, and
 * Defended takes its scale from DefenceScale.
 */
#include "GameLogic/Formulas.h"

#include "Utils/TavroString.h"
#include "Utils/Trunc.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

namespace {

constexpr float HitConst = 3.3e-5f, CritConst = 2.7e-4f, CritDmgConst = 2.7e-4f;

/// A stat is worth less the higher the level.
float Share(float constant, uint32_t level, int64_t stat, float base)
{
	// The level must not be 0, which would divide by 0, so the callers answer that case
	// themselves. At level 1 a hit of 1000 gives 0.033 + 0.95 = 0.983. Nothing is clamped: a hit
	// of 2000 gives 1.016.
	const float amount = constant * float(stat);
	return float(double(amount) / std::pow(double(level), 1.05)) + base;
}

} // namespace

GameData::StatType StatOrNone(int32_t value)
{
	// This is a range check, so a new stat is accepted only if its value lies between these two.
	return value >= GameData::ST_MaxHP && value <= GameData::ST_CritDmg ? GameData::StatType(value) : GameData::ST_None;
}

GameData::SkillAttributeType AttributeOrNone(int32_t value)
{
	return value >= GameData::SAT_Fire && value <= GameData::SAT_Shadow ? GameData::SkillAttributeType(value)
	                                                                    : GameData::SAT_None;
}

float UnitStatHelper::GetHitProb(uint32_t level, int64_t hit)
{
	return level ? Share(HitConst, level, hit, 0.95f) : 0;
}

float UnitStatHelper::GetEvasionProb(uint32_t level, int64_t evasion)
{
	return level ? Share(HitConst, level, evasion, 0.05f) : 0.05f;
}

float UnitStatHelper::GetCritProb(uint32_t level, int64_t crit)
{
	return level ? Share(CritConst, level, crit, 0.05f) : 0;
}

float UnitStatHelper::GetResilienceProb(uint32_t level, int64_t resilience)
{
	return level ? Share(CritConst, level, resilience, 0) : 0;
}

float UnitStatHelper::GetCritDmgPercent(uint32_t level, int64_t critDmg)
{
	return level ? Share(CritDmgConst, level, critDmg, 0.5f) : 0.5f;
}

std::string UnitStatHelper::GetFormattedProb(float prob)
{
	return TavroString::Format("{0:0.#}", std::nearbyint(double(prob) * 10) / 10);
}

int64_t DefenceScale(uint32_t level)
{
	return level * level * 5 + 500;
}

int64_t Defended(int64_t power, int64_t defence, uint32_t level)
{
	const int64_t scale = DefenceScale(level);
	// Penetration can make the defence negative; the divisor must stay positive.
	if(defence + scale <= 0)
		defence = 0;
	// Level 10 has a scale of 1000, so a power of 300 against a defence of 500 becomes 300 * 1000
	// / 1500 = 200. The product needs 128 bits, as GameLogicMaxValue times 1000 already exceeds
	// int64_t.
	return int64_t(__int128(power) * scale / (defence + scale));
}

int64_t CalcBaseAmount(int64_t baseAmount, float levelMod, uint32_t level, int32_t constValue)
{
	const float growth = float(level) * levelMod;
	const double exponent = double(level) / double(constValue) + 1;
	// std::pow gives NaN for a negative base with a fractional exponent, so a negative levelMod is
	// negated first and its growth subtracted. With level 10, constValue 10 and a levelMod of 2 or
	// -2, the base changes by 20 ^ 2 = 400 up or down.
	return levelMod >= 0 ? baseAmount + TruncToInt64(std::pow(double(growth), exponent))
	                     : baseAmount - TruncToInt64(std::pow(double(-growth), exponent));
}

float CalcBasePercent(float basePercent, uint32_t mastery, uint32_t level, float increasePercent, int32_t masteryPerLevel)
{
	if(!mastery)
		return basePercent;
	// The level caps the mastery that counts. At level 10 with 5 per level, a mastery of 80 counts
	// as 50; an increasePercent of 2 then doubles basePercent.
	const float increase = float(std::min(level * uint32_t(masteryPerLevel), mastery)) * increasePercent / 100;
	return float((double(increase) + 1) * double(basePercent));
}

int64_t CalcStat(int64_t baseStat, float levelMod, uint32_t level, int32_t factor)
{
	if(!level)
		return baseStat;
	const float growth = float(level) * levelMod * float(level) / float(level + 5);
	// A whole level never equals 2.5, so that factor can't be 0. Level 5, levelMod 2 and factor 10
	// give a growth of 5 and an exponent of 2, which adds 25 to baseStat.
	const double exponent = double(level * level) / ((double(level) - 2.5) * double(factor)) + 1;
	return TruncToInt64(std::pow(double(growth), exponent) + double(baseStat));
}

AttributeRelation GameLogicSetting::AttributeMap(GameData::SkillAttributeType attribute)
{
	using namespace GameData;
	constexpr AttributeRelation relations[] = {{SAT_None, SAT_None},     {SAT_Lightning, SAT_Ice}, {SAT_Fire, SAT_Earth},
	                                           {SAT_Ice, SAT_Lightning}, {SAT_Earth, SAT_Fire},    {SAT_Shadow, SAT_None},
	                                           {SAT_Holy, SAT_None}};
	// The rows are indexed by the attribute's value, so they must keep the order of the
	// enumeration. A negative value becomes a huge size_t and gets the first row too.
	return size_t(attribute) < std::size(relations) ? relations[attribute] : relations[0];
}

} // namespace Tavro
