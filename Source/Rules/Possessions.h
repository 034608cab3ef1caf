#pragma once

#include "Rules/Records.h"

namespace Tavro {

// Rules about a character's inventory. To compare a piece of equipment with the worn one, see Equip::IsBetterEquip.

// The order in which lists show things: true when `a` comes before `b`.
bool SortInventory(const DBSchema::DBEquip &a, const DBSchema::DBEquip &b);
bool ComesBefore(const DBSchema::DBRelic &a, const DBSchema::DBRelic &b);
bool ComesBefore(const DBSchema::DBBindingStone &a, const DBSchema::DBBindingStone &b);
bool ComesBefore(const DBSchema::DBRiftStone &a, const DBSchema::DBRiftStone &b);

/// Null for a piece that the data doesn't know; it belongs to no slot.
const GameData::EquipSpec *GetSpec(const DBSchema::DBEquip &equip);
bool IsAtMaxLevel(const DBSchema::DBEquip &equip);
/// Whether the piece is marked as new: it is unseen, and no other piece of its kind is as good.
bool IsNew(const DBSchema::DBEquip &equip, const Records<DBSchema::DBEquip> &all);
/// Whether the player has another piece to combine it with.
bool CanCombine(const DBSchema::DBEquip &equip, const Records<DBSchema::DBEquip> &all);

bool IsAtMaxLevel(const DBSchema::DBSkill &skill);

bool CanPromote(const DBSchema::DBRelic &relic);

bool CanPromote(const DBSchema::DBBindingStone &stone);
/// True when all its copies were just gained.
bool IsNew(const DBSchema::DBBindingStone &stone);
/// What all stones together are worth, and how much of it counts towards the next reward.
struct Domination {
	int64_t Total = 0, Progress = 0, Needed = 0;
	bool HasReward() const { return Progress >= Needed; }
};
Domination GetDomination(const Records<DBSchema::DBBindingStone> &stones, const DBSchema::DBCharacter &character);

/// An item's total count and latest gain, over all its stacks.
struct Holding {
	int64_t Count = 0, Delta = 0;
};
Holding GetHolding(const Records<DBSchema::DBItem> &items, uint64_t uid);

// The amount that an answer has added, for the reward list. Empty for a record that is not listed.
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
/// Whether a reward is unclaimed in one kind of collection: "skillItemInfo", "equipInfo" or "relicInfo".
bool HasReward(const Records<DBSchema::DBAlmanacCollection> &collections, std::string_view type);

} // namespace Tavro
