#include "GameLogic/Dungeons/Stage.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Monster.h"
#include "Utils/Uid.h"

namespace Tavro {

void Stage::AddMonster(UnitPtr monster)
{
	if(monster)
		MonsterList.push_back(std::move(monster));
}

void Stage::SetMonsterPositions()
{
	if(!MonsterList.empty())
		SetMonsterPositions("art_formation.base." + std::to_string(MonsterList.size()));
}

void Stage::SetMonsterPositions(std::string_view formationKey)
{
	const FormationDef *formation = Dungeon.Defs().GetFormation(UidOf(formationKey));
	PlaceUnits(MonsterList, formation ? &formation->MonsterPositions : nullptr, formationKey, {0, -1});
}

bool Stage::SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode)
{
	constexpr Vector2 places[] = {{1, 3}, {-1, 3}, {3, 1.5f}, {-3, 1.5f}, {1, 5.5f}, {-1, 5.5f}, {3, 4}, {-3, 4}};
	auto *summon = logNode.As<SummonLogNode>();
	if(!summon)
		return false;
	const TavroPosition centre = owner.Position;
	for(uint64_t uid : monsterUids) {
		auto monster = std::make_shared<Monster>(Dungeon);
		if(!monster->Load(uid))
			continue;
		monster->SetLevel(owner.Level);
		monster->Summoner = owner.ObjectId;
		size_t slot = 0;
		while(slot < _summonedMonsters.size() && _summonedMonsters[slot] && _summonedMonsters[slot]->IsLive())
			++slot;
		if(slot == _summonedMonsters.size())
			continue;
		const TavroPosition position(centre.Pos() + places[slot], centre.Dir());
		monster->ResetPosition(position, position, position);
		_summonedMonsters[slot] = monster;
		MonsterList.push_back(monster);
		summon->SummonedMonsters.push_back(monster->ObjectId);
		monster->OnEnterCombat(logNode);
	}
	return true;
}

} // namespace Tavro
