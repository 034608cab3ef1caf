/*
 * Decides how owned records are ordered in lists and what their badges and buttons may say. The
 * functions take a record, look up its row in the game data by uid and compare the two, so most
 * results depend on whether that row exists. Sorting builds a tuple per record and compares tuples
 * from left to right. The checks for new and combinable equipment also scan the full list that the
 * caller passes in. Nothing is stored between calls.
 */
#include "Rules/Possessions.h"

#include "Rules/Growth.h"
#include "Utils/TavroSecurity.h"

#include <tuple>

namespace Tavro {

using namespace DBSchema;
using namespace GameData;

namespace {

/// A sort key for descending order.
constexpr auto Falling(std::integral auto number)
{
	// The complement reverses the order for signed and unsigned numbers alike and cannot overflow
	// as a minus sign could: 5 becomes -6 and sorts before 3, which becomes -4.
	return ~number;
}

auto RankOf(const DBEquip &equip)
{
	// False sorts before true, so pieces in a transaction go last and unchecked ones lead among
	// equals. The hash of the id settles remaining ties, so that equal pieces don't swap places
	// between sorts.
	return std::tuple(equip.InTransaction(), Falling(equip.Grade()), Falling(equip.Level()), equip.Check(), equip.Ct(),
	                  Falling(Fnv1a32::GetHash(equip.Dbid())));
}

auto RankOf(const DBBindingStone &stone)
{
	// The negation puts promotable stones first within their grade, even ahead of stones with a
	// higher level.
	return std::tuple(Falling(stone.Grade()), !CanPromote(stone), Falling(stone.Level()));
}

auto RankOf(const DBRiftStone &stone)
{
	const auto *spec = GameDataManager::GetData<RiftStoneInfoSpec>(stone.Uid());
	// A stone without a data row counts as grade 0.
	return std::tuple(Falling(spec ? int{spec->RiftGrade()} : 0), Falling(stone.Count()), stone.Ct());
}

} // namespace

bool SortInventory(const DBEquip &a, const DBEquip &b)
{
	return RankOf(a) < RankOf(b);
}

bool ComesBefore(const DBRelic &a, const DBRelic &b)
{
	// The id comes last so that two relics with different ids never tie.
	return std::tuple(Falling(a.Grade()), a.BaseUid(), std::string_view(a.Dbid())) <
	       std::tuple(Falling(b.Grade()), b.BaseUid(), std::string_view(b.Dbid()));
}

bool ComesBefore(const DBBindingStone &a, const DBBindingStone &b)
{
	return RankOf(a) < RankOf(b);
}

bool ComesBefore(const DBRiftStone &a, const DBRiftStone &b)
{
	return RankOf(a) < RankOf(b);
}

const EquipSpec *GetSpec(const DBEquip &equip)
{
	return GameDataManager::GetData<EquipSpec>(equip.Uid());
}

bool IsAtMaxLevel(const DBEquip &equip)
{
	const auto *grade = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", equip.Grade()));
	// A grade without a row gives false, whereas the overload for skills answers true when a
	// lookup fails.
	return grade && equip.Level() >= grade->MaxLevel();
}

bool IsNew(const DBEquip &equip, const Records<DBEquip> &all)
{
	if(equip.Check())
		return false;
	const EquipSpec *spec = GetSpec(equip);
	return std::none_of(all.begin(), all.end(), [&](const DBEquip *other) {
		// An equal grade is enough to rule a piece out, so two unseen pieces of the same kind and
		// grade are both not new.
		if(other->Grade() < equip.Grade() || other->Dbid() == equip.Dbid())
			return false;
		const EquipSpec *otherSpec = GetSpec(*other);
		// Without both data rows there is no match, so an unseen piece that the data doesn't know
		// counts as new.
		return spec && otherSpec && otherSpec->BaseUid() == spec->BaseUid();
	});
}

bool CanCombine(const DBEquip &equip, const Records<DBEquip> &all)
{
	const EquipSpec *spec = GetSpec(equip);
	// The top grade has nothing above it to combine into, and soul equipment already stops at
	// legendary.
	if(!spec || !IsAtMaxLevel(equip) || equip.Grade() == EGT_LegendaryPlus ||
	   (equip.Grade() == EGT_Legendary && spec->EquipSoulType() == EquipSoulType_Soul))
		return false;
	return std::any_of(all.begin(), all.end(), [&](const DBEquip *other) {
		if(other->Grade() != equip.Grade() || other->Dbid() == equip.Dbid() || !IsAtMaxLevel(*other))
			return false;
		const EquipSpec *otherSpec = GetSpec(*other);
		// The partner needs the same type, not the same base item.
		return otherSpec && otherSpec->Type() == spec->Type();
	});
}

bool IsAtMaxLevel(const DBSkill &skill)
{
	const auto *item = GameDataManager::GetData<SkillItemSpec>(skill.Uid());
	const auto *spec = item ? GameDataManager::GetData<SkillInfoSpec>(item->SkillUid()) : nullptr;
	const auto *grade =
	    spec ? GameDataManager::GetData<SkillGradeSpec>(UidOf("skill_grade.", static_cast<int>(spec->SkillGrade()))) : nullptr;
	// A gap anywhere in the chain from item to skill to grade leaves this null, and the skill then
	// counts as fully levelled.
	return !grade || skill.Level() >= grade->MaxLevel();
}

bool CanPromote(const DBRelic &relic)
{
	const auto *spec = GameDataManager::GetData<RelicInfoSpec>(relic.Uid());
	const uint32_t needed = spec ? GetPromotionCount(*spec) : 0;
	// Zero means that there is no promotion. Without the first test a relic with a count of 0
	// would pass.
	return needed && relic.Count() >= needed;
}

bool CanPromote(const DBBindingStone &stone)
{
	const auto *spec = GameDataManager::GetData<BindingStoneInfoSpec>(stone.Uid());
	// A negative level is stopped before it reaches the lookup. The result is tested for presence,
	// not for being nonzero.
	const auto needed = spec && stone.Level() >= 0 ? GetBindingStoneCount(*spec, stone.Level()) : std::nullopt;
	return needed && stone.Count() >= *needed;
}

bool IsNew(const DBBindingStone &stone)
{
	// Equality means that the count was zero before the gain: 3 of 3 is new, 2 of 5 is not. The
	// first test excludes a stone with no copies and no gain.
	return stone.CountDelta() > 0 && stone.CountDelta() == stone.Count();
}

Domination GetDomination(const Records<DBBindingStone> &stones, const DBCharacter &character)
{
	Domination domination;
	for(const DBBindingStone *stone : stones)
		if(const auto *grade = GetBindingStoneGrade(stone->Grade()))
			domination.Total += int64_t{grade->DominationValue()} * stone->Level();
	// What has been rewarded already is subtracted: a total of 250 with a reward level of 200
	// leaves a progress of 50. The floor keeps progress from going negative when the total falls
	// below the reward level.
	domination.Progress = std::max<int64_t>(domination.Total - character.DominationRewardLevel(), 0);
	domination.Needed = GameDataManager::GetConfigNumber("config.binding_stone.domination.rewardLevel", 100);
	return domination;
}

Holding GetHolding(const Records<DBItem> &items, uint64_t uid)
{
	Holding holding;
	for(const DBItem *item : items)
		if(item->Uid() == uid) {
			holding.Count += item->Count();
			holding.Delta += item->CountDelta();
		}
	return holding;
}

const AlmanacCollectionInfo *FindMember(const DBAlmanacCollection &collection, uint64_t baseUid)
{
	// The returned pointer refers into the record, so it must not outlive it.
	for(const AlmanacCollectionInfo &member : collection.CollectionItems())
		if(member.BaseUid() == baseUid)
			return &member;
	return nullptr;
}

bool HasReward(const Records<DBAlmanacCollection> &collections, std::string_view type)
{
	return std::any_of(collections.begin(), collections.end(), [type](const DBAlmanacCollection *collection) {
		const auto &members = collection->CollectionItems();
		return collection->Type() == type &&
		       std::any_of(members.begin(), members.end(), [](const AlmanacCollectionInfo &member) { return HasReward(member); });
	});
}

} // namespace Tavro
