#pragma once

#include "Client/UI/Slots/SlotDataType.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace Tavro {

class GradeTag;

namespace GameData {
enum RewardType : int;
}
namespace Protocol {
class ResourceChanges;
}

/// Something that a character has a plain amount of, not records.
struct CurrencyInfo {
	SlotDataType DataType;
	const char *Icon, *NameKey, *DescKey;
	/// How much of it an answer brought.
	int64_t (*Gain)(const Protocol::ResourceChanges &changes);

	/// In the order in which rewards are listed; experience comes last.
	static std::span<const CurrencyInfo> All();
	static const CurrencyInfo *Find(SlotDataType type);
};

/// One thing as slots, lists and popups show it, whatever its kind: each kind keeps its records in a table of its own.
struct ThingInfo {
	/// None for what the data doesn't know. Currencies have no uid.
	static std::optional<ThingInfo> Find(SlotDataType type, uint64_t uid = 0);

	void ShowGrade(GradeTag &tag) const;
	/// That of a relic tells what its skill does for the character.
	std::string GetDesc() const;

	SlotDataType DataType;
	std::string Icon, Name;
	/// What kind of thing it is, in a word.
	std::string Kind;
	std::string Desc;
	/// 0 for kinds without. Stones have grades of their own.
	uint32_t Grade = 0;
	/// Of a skill.
	uint32_t ManaCost = 0;
	uint64_t Uid = 0;
};

/// Two grades share one frame; the upper one of them has a plus mark.
constexpr uint32_t GradeTier(uint32_t grade)
{
	return (grade + 1) / 2;
}
constexpr bool IsPlusTier(uint32_t grade)
{
	return grade && grade % 2 == 0;
}
/// Of the frame around a thing: stones have a step for each grade.
uint32_t GetFrameTier(const ThingInfo &thing);

/// The kinds of rewards and the kinds of slots: the same things under two numbers.
SlotDataType GetDataType(GameData::RewardType type);

} // namespace Tavro
