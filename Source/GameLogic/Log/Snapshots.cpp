#include "GameLogic/Log/Snapshots.h"

#include "GameLogic/GameDataBridge.h"
#include "GameLogic/Log/RecordJson.h"
#include "Utils/TavroCombatLog.h"

#include <charInfo.pb.h>
#include <monsterInfo.pb.h>

#include <algorithm>

namespace Tavro {

namespace {

const SharedUnit *FindUnit(const auto &units, const ObjectId &id)
{
	const auto found = std::find_if(units.begin(), units.end(), [&](const SharedUnit &unit) { return unit.objectId == id; });
	return found == units.end() ? nullptr : &*found;
}

template <class Spec> std::string NameOf(const IGameDataBridge &bridge, uint64_t uid, std::string_view ending = {})
{
	const Spec *spec = bridge.GetSpec<Spec>(uid);
	return spec ? spec->name() + std::string(ending) : std::string();
}

} // namespace

std::string SharedCharacter::GetName(const IGameDataBridge &bridge) const
{
	return NameOf<GameData::CharacterInfoSpec>(bridge, uid);
}
std::string SharedMonster::GetName(const IGameDataBridge &bridge) const
{
	return NameOf<GameData::MonsterInfoSpec>(bridge, uid);
}
std::string SharedCharacterArena::GetName(const IGameDataBridge &bridge) const
{
	return NameOf<GameData::CharacterInfoSpec>(bridge, uid, "_D");
}

const SharedUnit *SharedInstance::GetUnit(const ObjectId &unitId) const
{
	return FindUnit(SharedCharacters, unitId);
}
const SharedUnit *SharedDungeon::GetUnit(const ObjectId &unitId) const
{
	const SharedUnit *unit = SharedInstance::GetUnit(unitId);
	if(!unit && CurStage)
		unit = FindUnit(CurStage->SharedMonsters, unitId);
	return unit ? unit : FindUnit(SharedStructures, unitId);
}
const SharedUnit *SharedArena::GetUnit(const ObjectId &unitId) const
{
	const SharedUnit *unit = SharedInstance::GetUnit(unitId);
	return unit ? unit : FindUnit(SharedEnemies, unitId);
}

std::shared_ptr<SharedInstance> SharedInstance::Create(SharedInstanceCategory category)
{
	if(category == SharedInstanceCategory::Dungeon)
		return std::make_shared<SharedDungeon>();
	if(category == SharedInstanceCategory::Arena)
		return std::make_shared<SharedArena>();
	return nullptr;
}

void SharedInstance::Serialize(PacketWriter &out) const
{
	out.WriteEnum(GetClassType());
	if(GetClassType() == SharedInstanceCategory::Arena)
		Tavro::Serialize(static_cast<const SharedArena &>(*this), out);
	else
		Tavro::Serialize(static_cast<const SharedDungeon &>(*this), out);
}

bool SharedInstance::DeSerialize(PacketReader &in)
{
	return GetClassType() == SharedInstanceCategory::Arena ? Tavro::DeSerialize(static_cast<SharedArena &>(*this), in)
	                                                       : Tavro::DeSerialize(static_cast<SharedDungeon &>(*this), in);
}

SharedRiftCharacter *SharedRift::Find(std::string_view characterId, std::string_view caller)
{
	for(SharedRiftCharacter &character : characters)
		if(character.characterId == characterId)
			return &character;
	if(!caller.empty())
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, "no character[{0}] matching in {1}", characterId, caller);
	return nullptr;
}

void SharedRift::RecordDamage(std::string_view characterId, int64_t damage)
{
	if(SharedRiftCharacter *character = Find(characterId, {})) {
		character->damage += uint64_t(damage);
		curHp = curHp > damage ? curHp - damage : 0;
	}
}

void SharedRift::RecordHeal(int64_t heal)
{
	curHp = std::min(curHp + heal, maxHp);
}

void SharedRift::JoinRiftChallenge(std::string_view characterId)
{
	SharedRiftCharacter *character = Find(characterId, "StartRift");
	if(!character)
		return;
	if(character->isChallenging)
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, "invalid isChallenging[{0}] for character[{1}] in JoinRiftChallenge",
		                         character->isChallenging, characterId);
	character->isChallenging = true;
	++character->tryCount;
}

void SharedRift::CompleteRiftChallenge(std::string_view characterId)
{
	SharedRiftCharacter *character = Find(characterId, "EndRift");
	if(!character)
		return;
	if(!character->isChallenging)
		TavroCombatLog::LogError(CombatLogCategory::Dungeon,
		                         "invalid isChallenging[{0}] for character[{1}] in CompleteRiftChallenge",
		                         character->isChallenging, characterId);
	character->isChallenging = false;
}

std::shared_ptr<SharedRift> SharedRift::Clone() const
{
	auto clone = std::make_shared<SharedRift>(*this);
	static_cast<TavroSharedObject &>(*clone) = {};
	for(SharedRiftCharacter &character : clone->characters)
		static_cast<TavroSharedObject &>(character) = {};
	return clone;
}

nlohmann::ordered_json SharedRift::ToJson() const
{
	nlohmann::ordered_json json = Tavro::ToJson(*this);
	// Only what is about the rift.
	const auto strip = [](nlohmann::ordered_json &object) {
		for(const char *key : {"objectId", "dbId", "uid"})
			object.erase(key);
	};
	strip(json);
	for(nlohmann::ordered_json &character : json["characters"])
		strip(character);
	return json;
}

} // namespace Tavro
