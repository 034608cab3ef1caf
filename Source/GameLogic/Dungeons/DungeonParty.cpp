#include "GameLogic/Dungeons/Dungeon.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Log/Members.h"
#include "GameLogic/Units/Character.h"
#include "GameLogic/Units/InvisibleStructure.h"
#include "GameLogic/Units/Npc.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroException.h"
#include "Utils/TavroLog.h"

#include <algorithm>

namespace Tavro {

namespace {

constexpr size_t PartySize = 4;

const GameData::CharacterInfoSpec *NpcSpec(int classType)
{
	return GameDataManager::GetData<GameData::CharacterInfoSpec>(UidOf("character.npc.", classType));
}

bool HasClass(const std::vector<UnitPtr> &units, int classType)
{
	return std::any_of(units.begin(), units.end(), [=](const UnitPtr &unit) { return unit->ClassType == classType; });
}

/// The skills of a full rotation, in the order of their slots; empty when the unit has fewer.
std::vector<uint64_t> SkillsOf(const Unit &unit)
{
	std::vector<uint64_t> uids;
	if(unit.ActiveSkills.size() == DeckSlots)
		for(const auto &skill : unit.ActiveSkills)
			uids.push_back(skill->Def.Uid);
	return uids;
}

uint32_t LowestLevel(const auto &units)
{
	uint32_t level = 0;
	for(const auto &unit : units)
		if(!level || unit->Level < level)
			level = unit->Level;
	return level;
}

std::vector<Character *> CharactersOf(const std::vector<UnitPtr> &units)
{
	std::vector<Character *> characters;
	for(const UnitPtr &unit : units)
		if(auto *character = dynamic_cast<Character *>(unit.get()))
			characters.push_back(character);
	return characters;
}

} // namespace

void SortByClass(std::vector<UnitPtr> &units)
{
	std::stable_sort(units.begin(), units.end(), [](const UnitPtr &a, const UnitPtr &b) { return a->ClassType < b->ClassType; });
}

// Membership

std::shared_ptr<Npc> Dungeon::CreateNpcInstance()
{
	return std::make_shared<Npc>(*this);
}

void Dungeon::UpdateCharList(std::vector<UnitPtr> units)
{
	// A unit that leaves may still be the caster of an effect.
	for(UnitPtr &former : CharList)
		if(std::find(units.begin(), units.end(), former) == units.end())
			Retire(std::move(former));
	CharList.clear();
	CharList = FillNpc(std::move(units));
}

std::vector<UnitPtr> Dungeon::FillNpc(std::vector<UnitPtr> units)
{
	std::erase(units, nullptr);
	if(units.size() >= PartySize) {
		units.resize(PartySize);
		return units;
	}
	const std::vector<uint64_t> skills = units.empty() ? std::vector<uint64_t>() : SkillsOf(*units[0]);
	const uint32_t level = LowestLevel(units);
	const auto dealers =
	    std::count_if(units.begin(), units.end(), [](const UnitPtr &unit) { return unit->RoleType == GameData::RT_Dealer; });
	const std::vector<UnitPtr> members = units;
	for(int classType = GameData::CT_Warrior; classType <= GameData::CT_Druid && units.size() < PartySize; ++classType) {
		const auto *spec = NpcSpec(classType);
		if(!spec || (dealers >= 2 && spec->RoleType() == GameData::RT_Dealer) || HasClass(members, spec->ClassType()))
			continue;
		std::shared_ptr<Npc> npc = CreateNpcInstance();
		npc->Level = level;
		if(!npc->Load(spec->uid())) {
			LogError("[Dungeon] invalid char uid {0}", spec->uid());
			continue;
		}
		npc->SetSkills(skills);
		units.push_back(std::move(npc));
	}
	return units;
}

void Dungeon::UpdateCharacters(std::vector<UnitPtr> units)
{
	UpdateCharList(std::move(units));
	UpdateCharacters(false);
}

void Dungeon::UpdateCharacters(bool isDataUpdated)
{
	Bridge.UpdateUnitList(*this);
	std::vector<UnitPtr> withDeck;
	for(const UnitPtr &unit : CharList) {
		auto *character = dynamic_cast<Character *>(unit.get());
		if(!character)
			continue;
		if(isDataUpdated)
			character->Load(character->Uid);
		if(character->LoadCombatSetting(GetCurrentDeck(*character).get()))
			withDeck.push_back(unit);
		else
			LogError("LoadCombatSetting error by deckinfo from UpdateCharacters. characteruid[{0}]", character->Uid);
	}
	if(isDataUpdated)
		for(const UnitPtr &unit : CharList)
			if(auto *npc = dynamic_cast<Npc *>(unit.get()))
				npc->Load(npc->Uid);
	MatchNpcs(CharList, withDeck);
	SortByClass(CharList);
	SetCharPositions(CharList);
}

void Dungeon::MatchNpcs(const std::vector<UnitPtr> &units, const std::vector<UnitPtr> &models)
{
	const uint32_t level = LowestLevel(CharactersOf(units));
	std::vector<uint64_t> skills;
	for(const Character *character : CharactersOf(models))
		if(skills.empty())
			skills = SkillsOf(*character);
	for(const UnitPtr &unit : units)
		if(auto *npc = dynamic_cast<Npc *>(unit.get())) {
			npc->UpdateLevel(level);
			npc->SetSkills(skills);
		}
}

void Dungeon::UpdateMemberInfos(const std::vector<std::shared_ptr<SharedMemberInfo>> &memberInfos)
{
	std::vector<UnitPtr> units;
	for(const auto &member : memberInfos)
		if(UnitPtr unit = member ? CreateCharacter(*member) : nullptr)
			units.push_back(std::move(unit));
		else
			TavroLog::LogError("invalid character info");
	UpdateCharacters(std::move(units));
}

UnitPtr Dungeon::CreateCharacter(const SharedMemberInfo &memberInfo)
{
	const ObjectClass kind = ObjectId.Class() == ObjectClass::DungeonTest       ? ObjectClass::CharacterTest
	                         : ObjectId.Class() == ObjectClass::DungeonTutorial ? ObjectClass::CharacterTutorial
	                         : ObjectId.Class() == ObjectClass::DungeonArena    ? ObjectClass::CharacterArena
	                                                                            : ObjectClass::Character;
	auto character = std::make_shared<Character>(*this, kind);
	return memberInfo.character && character->Load(*memberInfo.character) ? character : nullptr;
}

void Dungeon::LeaveDungeon(const std::string &dbId)
{
	std::vector<Character *> remaining = CharactersOf(CharList);
	const auto leaver = std::find_if(CharList.begin(), CharList.end(), [&](const UnitPtr &unit) {
		return !dbId.empty() && unit->DbId == dbId && dynamic_cast<Character *>(unit.get());
	});
	// The last character cannot leave.
	if(leaver == CharList.end() || remaining.size() < 2)
		return;
	std::erase(remaining, leaver->get());
	const Tavro::ObjectId leaverId = (*leaver)->ObjectId;
	int classType = (*leaver)->ClassType;
	if((*leaver)->RoleType == GameData::RT_Dealer)
		for(classType = GameData::CT_Warrior; classType <= GameData::CT_Druid && HasClass(CharList, classType);)
			++classType;
	UnitPtr npc = classType <= GameData::CT_Druid ? CreateNpc(GameData::ClassType(classType), LowestLevel(CharList)) : nullptr;
	if(npc) {
		npc->ResetPosition((*leaver)->InitialPosition, (*leaver)->Position, (*leaver)->ArrivalPosition);
		Retire(std::exchange(*leaver, npc));
	}
	const uint32_t level = LowestLevel(remaining);
	for(const UnitPtr &unit : CharList)
		if(auto *companion = dynamic_cast<Npc *>(unit.get()))
			UpdateNpc(*companion, level);
	Bridge.CachedUpdateUnit(npc.get(), leaverId);
}

UnitPtr Dungeon::CreateNpc(GameData::ClassType classType, uint32_t level)
{
	const auto *spec = NpcSpec(classType);
	std::shared_ptr<Npc> npc = spec ? CreateNpcInstance() : nullptr;
	if(!npc)
		return nullptr;
	npc->Level = level;
	return npc->Load(spec->uid()) ? npc : nullptr;
}

void Dungeon::UpdateNpc(Npc &npc, uint32_t level)
{
	const auto *spec = NpcSpec(npc.ClassType);
	if(!spec)
		return;
	const TavroPosition initial = npc.InitialPosition, current = npc.Position, arrival = npc.ArrivalPosition;
	npc.Level = level;
	npc.Load(spec->uid());
	npc.ResetPosition(initial, current, arrival);
	for(const Character *character : CharactersOf(CharList))
		if(const std::vector<uint64_t> skills = SkillsOf(*character); !skills.empty()) {
			npc.SetSkills(skills);
			break;
		}
}

std::string Dungeon::GetFormationKey(const std::vector<UnitPtr> &units) const
{
	return "art_formation.base." + std::to_string(units.size());
}

void Dungeon::SetCharPositions(const std::vector<UnitPtr> &units)
{
	const std::string key = GetFormationKey(units);
	const FormationDef *formation = Defs().GetFormation(UidOf(key));
	PlaceUnits(units, formation ? &formation->CharPositions : nullptr, key, {0, 1});
}

void PlaceUnits(const std::vector<UnitPtr> &units, const std::vector<std::optional<Vector2>> *positions,
                std::string_view formationKey, Vector2 direction)
{
	if(!positions)
		throw TavroException("invalid formation info {0}", formationKey);
	if(positions->size() < units.size())
		throw TavroException("invalid formation info count {0}", formationKey);
	for(size_t i = 0; i < units.size(); ++i) {
		if(!(*positions)[i])
			throw TavroException("invalid formation info position info{0}", formationKey);
		units[i]->InitStartPosition({*(*positions)[i], direction});
	}
}

// Queries

Unit *Dungeon::GetUnit(const Tavro::ObjectId &objectId) const
{
	const auto find = [&](const std::vector<UnitPtr> &units) -> Unit * {
		for(const UnitPtr &unit : units)
			if(unit->ObjectId == objectId)
				return unit.get();
		return nullptr;
	};
	Unit *unit = find(CharList);
	if(!unit && _curStage)
		unit = find(_curStage->MonsterList);
	return unit ? unit : find(StructureList);
}

std::optional<std::span<const UnitPtr>> Dungeon::GetFriends(const Unit &unit) const
{
	if((State() != DungeonState::EnterCombat && State() != DungeonState::InCombat) || !_curStage) {
		LogError("not in combat now. ");
		return std::nullopt;
	}
	return unit.CombatSideType == CombatSideType::Player ? CharList : _curStage->MonsterList;
}

std::optional<std::span<const UnitPtr>> Dungeon::GetEnemies(const Unit &unit) const
{
	if((State() != DungeonState::EnterCombat && State() != DungeonState::InCombat) || !_curStage) {
		TavroCombatLog::LogError(CombatLogCategory::Skill, "not in combat now. ");
		return std::nullopt;
	}
	return unit.CombatSideType == CombatSideType::Player ? _curStage->MonsterList : CharList;
}

/// Among units at the same distance the first in the list is the nearer one.
static Unit *GetNearest(const Unit &actor, std::optional<std::span<const UnitPtr>> units, int32_t order, bool isAlive)
{
	if(!units)
		return nullptr;
	Unit *nearest = nullptr;
	float distance = -1;
	size_t place = 0;
	for(int32_t found = 0; found < std::max(order, 1); ++found) {
		// The next one behind the last.
		const float lastDistance = distance;
		const size_t lastPlace = place;
		nearest = nullptr;
		for(size_t i = 0; i < units->size(); ++i) {
			Unit &unit = *(*units)[i];
			if(unit.IsLive() != isAlive || &unit == &actor)
				continue;
			const float away = TavroPosition::Distance(actor.Position, unit.Position);
			const bool isBehind = !found || away > lastDistance || (away == lastDistance && i > lastPlace);
			if(isBehind && (!nearest || away < distance)) {
				nearest = &unit;
				distance = away;
				place = i;
			}
		}
		if(!nearest)
			return nullptr;
	}
	return nearest;
}

Unit *Dungeon::GetNearestEnemy(const Unit &actor, int32_t order, bool isAlive) const
{
	return GetNearest(actor, GetEnemies(actor), order, isAlive);
}

Unit *Dungeon::GetNearestFriend(const Unit &actor, int32_t order, bool isAlive) const
{
	return GetNearest(actor, GetFriends(actor), order, isAlive);
}

float Dungeon::GetDistance(const Unit *actor, const Unit *target) const
{
	return actor && target ? TavroPosition::Distance(actor->Position, target->Position) : 99999;
}

// Skills from outside the fight

bool Dungeon::AddExternalSkill(uint64_t skillUid, uint64_t timestamp)
{
	if(!skillUid)
		LogError("[Dungeon] invalid external buff input {0}", skillUid);
	if(!skillUid || !timestamp)
		return false;
	auto structure = std::make_shared<InvisibleStructure>(*this);
	if(!structure->Load(0))
		return false;
	structure->AddSkill(skillUid, timestamp);
	StructureList.push_back(std::move(structure));
	return true;
}

bool Dungeon::RemoveExternalSkill(uint64_t skillUid)
{
	for(size_t i = 0; i < StructureList.size(); ++i)
		if(auto *structure = dynamic_cast<InvisibleStructure *>(StructureList[i].get());
		   structure && structure->RemoveSkill(skillUid)) {
			Retire(std::move(StructureList[i]));
			StructureList.erase(StructureList.begin() + long(i));
			return true;
		}
	return false;
}

void Dungeon::UpdateAutoHuntingBuff(uint64_t buffEndTimestamp)
{
	constexpr uint64_t haste = "skill.common.haste.1"_uid;
	RemoveExternalSkill(haste);
	AddExternalSkill(haste, buffEndTimestamp);
}

} // namespace Tavro
