#pragma once

#include "Rules/Records.h"

namespace Tavro {

// What a character owns. Whether a piece of equipment beats the worn one, Equip::IsBetterEquip tells.

// The order in which lists show things: true when `a` comes before `b`.
bool SortInventory(const DBSchema::DBEquip &a, const DBSchema::DBEquip &b);
bool ComesBefore(const DBSchema::DBRelic &a, const DBSchema::DBRelic &b);
bool ComesBefore(const DBSchema::DBBindingStone &a, const DBSchema::DBBindingStone &b);
bool ComesBefore(const DBSchema::DBRiftStone &a, const DBSchema::DBRiftStone &b);

/// Null for a piece that the data doesn't know; it belongs to no slot.
const GameData::EquipSpec *GetSpec(const DBSchema::DBEquip &equip);
bool IsAtMaxLevel(const DBSchema::DBEquip &equip);
/// Whether it gets the mark of a new thing: nobody has seen it, and no other piece of its kind is as good.
bool IsNew(const DBSchema::DBEquip &equip, const Records<DBSchema::DBEquip> &all);
/// Whether the player has another piece to melt it together with.
bool CanCombine(const DBSchema::DBEquip &equip, const Records<DBSchema::DBEquip> &all);

bool IsAtMaxLevel(const DBSchema::DBSkill &skill);

bool CanPromote(const DBSchema::DBRelic &relic);

bool CanPromote(const DBSchema::DBBindingStone &stone);
/// All its copies came just now.
bool IsNew(const DBSchema::DBBindingStone &stone);
/// What all stones together are worth, and how much of it counts towards the next reward.
struct Domination {
	int64_t Total = 0, Progress = 0, Needed = 0;
	bool HasReward() const { return Progress >= Needed; }
};
Domination GetDomination(const Records<DBSchema::DBBindingStone> &stones, const DBSchema::DBCharacter &character);

/// How many of an item the player has, and how many came last. They may lie in several stacks.
struct Holding {
	int64_t Count = 0, Delta = 0;
};
Holding GetHolding(const Records<DBSchema::DBItem> &items, uint64_t uid);

// How many of a thing an answer has brought: what the list of rewards shows. Nothing for one that isn't shown.
template <class T> std::optional<int64_t> GetGain(const T &record)
{
	if(HasProc(record, "delete"))
		return std::nullopt;
	// Skills and equipment come one by one.
	if constexpr(!requires { record.CountDelta(); })
		return 1;
	else {
		if constexpr(requires { record.GradeDelta(); })
			if(record.GradeDelta() > 0)
				return 1;
		constexpr bool isStone = std::is_same_v<T, DBSchema::DBBindingStone>;
		return record.CountDelta() > 0 || (!isStone && !HasProc(record, "update")) ? std::optional(record.CountDelta())
		                                                                           : std::nullopt;
	}
}

// The collection book.

/// The entry of a thing in its collection; null when it was never found.
const GameData::AlmanacCollectionInfo *FindMember(const DBSchema::DBAlmanacCollection &collection, uint64_t baseUid);
inline bool HasReward(const GameData::AlmanacCollectionInfo &member)
{
	return member.GradeIndex() > member.RewardIndex();
}
/// Whether anything waits in one kind of collections: "skillItemInfo", "equipInfo" or "relicInfo".
bool HasReward(const Records<DBSchema::DBAlmanacCollection> &collections, std::string_view type);

} // namespace Tavro
