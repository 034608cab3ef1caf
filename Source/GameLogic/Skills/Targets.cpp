/*
 * Turns a target selector into a list of units. The starting points are the owner, caster and
 * target ids in the log node, looked up again in the dungeon; `owner` itself supplies only the
 * dungeon, the id to leave out and its summoner. An empty list and no list differ: with no list
 * InvokeSkillComp gives up and returns false, while an empty list still counts as invoked for
 * actives and arrays. Dead units may be in the result, since DoApply skips them; only LowestHP
 * filters them here.
 */
#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

namespace {

/// Of those who live, the ones with the smallest share of their HP; at equal shares, with the fewest points.
TargetList LowestHP(std::span<const UnitPtr> units, uint32_t count)
{
	// A unit without maximum HP gets rate 0 and so sorts among the lowest.
	const auto rate = [](const Unit &unit) { return unit.MaxHP() ? unit.CurHPRate() : 0; };
	TargetList list;
	// Each round scans all units for the lowest one not yet chosen, which is fine for the one or
	// two asked for here. At equal rates a unit with 80 HP goes before one with 100; if the HP are
	// equal too, the earlier one stays.
	while(list.size() < count) {
		Unit *lowest = nullptr;
		for(const UnitPtr &unit : units) {
			if(!unit->IsLive() || std::find(list.begin(), list.end(), unit.get()) != list.end())
				continue;
			if(!lowest || std::pair(rate(*unit), unit->CurHP) < std::pair(rate(*lowest), lowest->CurHP))
				lowest = unit.get();
		}
		// Fewer living units than asked for give a shorter list, possibly an empty one.
		if(!lowest)
			break;
		list.push_back(lowest);
	}
	return list;
}

} // namespace

std::optional<TargetList> GetTargetList(SkillTargetType type, Unit &owner, const CombatLogNode &logNode)
{
	const auto *node = logNode.As<SkillActorLogNode>();
	if(!node)
		return std::nullopt;
	Dungeon &dungeon = owner.Dungeon;
	const auto one = [](Unit *unit) { return unit ? TargetList{unit} : TargetList(); };
	const auto oneOrNobody = [](Unit *unit) { return unit ? std::optional(TargetList{unit}) : std::nullopt; };
	const auto all = [](std::optional<std::span<const UnitPtr>> units, const ObjectId &but) {
		TargetList list;
		if(units)
			for(const UnitPtr &unit : *units)
				if(!(unit->ObjectId == but))
					list.push_back(unit.get());
		return list;
	};
	const auto friendsOf = [&dungeon](const ObjectId &id) {
		const Unit *unit = dungeon.GetUnit(id);
		return unit ? dungeon.GetFriends(*unit) : std::nullopt;
	};
	const auto enemiesOf = [&dungeon](const ObjectId &id) {
		const Unit *unit = dungeon.GetUnit(id);
		return unit ? dungeon.GetEnemies(*unit) : std::nullopt;
	};
	// `question` is a member function of Dungeon, and `order` is the rank by distance: 2 asks for
	// the second nearest. If there is no such unit, the result is none, not an empty list.
	const auto nearest = [&](auto question, int32_t order) {
		const Unit *caster = dungeon.GetUnit(node->CasterId);
		return oneOrNobody(caster ? (dungeon.*question)(*caster, order, true) : nullptr);
	};

	switch(type) {
	case SkillTargetType::Self:
		return one(dungeon.GetUnit(node->OwnerId));
	case SkillTargetType::Caster:
		return one(dungeon.GetUnit(node->CasterId));
	case SkillTargetType::Target:
		return one(dungeon.GetUnit(node->TargetId));
	case SkillTargetType::TargetNearestSecond:
		return nearest(&Dungeon::GetNearestEnemy, 2);
	case SkillTargetType::TargetNearestThird:
		return nearest(&Dungeon::GetNearestEnemy, 3);
	case SkillTargetType::FriendTargetNearest:
		return nearest(&Dungeon::GetNearestFriend, 1);
	case SkillTargetType::FriendAll:
		return all(friendsOf(node->OwnerId), {});
	case SkillTargetType::FriendAllButSelf:
		return all(friendsOf(node->OwnerId), owner.ObjectId);
	case SkillTargetType::EnemyAll:
		return all(enemiesOf(node->OwnerId), {});
	case SkillTargetType::EnemyAllButTarget:
		// Starts from the caster, unlike EnemyAll, which starts from the owner.
		return all(enemiesOf(node->CasterId), node->TargetId);
	case SkillTargetType::FriendLowestHP:
	case SkillTargetType::FriendTwoLowestHP: {
		const auto friends = friendsOf(node->OwnerId);
		return friends ? LowestHP(*friends, type == SkillTargetType::FriendLowestHP ? 1 : 2) : TargetList();
	}
	case SkillTargetType::RandomEnemy: {
		const auto enemies = enemiesOf(node->OwnerId);
		// Has to come before the draw, which needs at least one enemy to index.
		if(!enemies || enemies->empty())
			return std::nullopt;
		return TargetList{(*enemies)[size_t(dungeon.Random.Range(0, int(enemies->size())))].get()};
	}
	case SkillTargetType::Summoner:
		return oneOrNobody(dungeon.GetUnit(owner.Summoner));
	default:
		return std::nullopt;
	}
}

} // namespace Tavro
