#include "GameLogic/Dungeons/DungeonInstance.h"

#include "GameLogic/Units/InvisibleStructure.h"
#include "GameLogic/Units/Monster.h"
#include "Utils/TavroJson.h"

#include <nlohmann/json.hpp>

namespace Tavro {

namespace {

std::optional<ObjectClass> StageOf(GameData::DungeonCriteriaType type)
{
	switch(type) {
	case GameData::DCT_Labyrinth:
		return ObjectClass::StageInstanceLabyrinth;
	case GameData::DCT_Bastion:
		return ObjectClass::StageInstanceBastion;
	case GameData::DCT_Chapter:
		return ObjectClass::StageInstanceChapter;
	case GameData::DCT_Mine:
		return ObjectClass::StageInstanceMine;
	default:
		return std::nullopt;
	}
}

} // namespace

DungeonInstance::DungeonInstance(ICombatBridge &bridge, ObjectClass type) : SoloDungeon(bridge, DungeonType::Instance, type)
{
	_asksForEnd = false;
}

bool DungeonInstance::Load(const nlohmann::json &settings)
{
	const auto all = [&settings](auto isValid, auto... keys) { return (isValid(settings, keys) && ...); };
	const auto isString = [](const auto &json, const char *key) { return TavroJson::IsValidString(json, key); };
	const auto isInt = [](const auto &json, const char *key) { return TavroJson::IsValidInt(json, key); };
	if(!all(isString, "characterId", "dungeonId") || !all(isInt, "dungeonUid", "stageUid", "dungeonType", "grade", "level") ||
	   !TavroJson::IsValid(settings, "affix")) {
		LogError("invalid commnad parameter for InstanceDungeon Load\n");
		return false;
	}
	CharacterId = TavroJson::ParseString(settings, "characterId").value_or("");
	DbId = TavroJson::ParseString(settings, "dungeonId").value_or("");
	CurStageUid = uint64_t(TavroJson::ParseLong(settings, "stageUid"));
	DungeonCriteriaType = GameData::DungeonCriteriaType(TavroJson::ParseInt(settings, "dungeonType"));
	Grade = uint32_t(TavroJson::ParseInt(settings, "grade"));
	Level = std::max(uint32_t(TavroJson::ParseInt(settings, "level")), 1u);
	for(const int64_t affix : TavroJson::ParseArrayLong(settings, "affix").value_or(std::vector<int64_t>()))
		AffixList.push_back(uint64_t(affix));
	return Load(uint64_t(TavroJson::ParseLong(settings, "dungeonUid")));
}

bool DungeonInstance::Load(uint64_t uid)
{
	if(!LoadSpec(uid))
		return false;
	SetArea(_spec->AreaUid());
	const auto mod = FindMonsterMod("instance_grade.", Grade, "Invalid grade uid : {0}");
	if(!mod)
		return false;
	MonsterMod = *mod;
	auto affixes = std::make_shared<InvisibleStructure>(*this);
	affixes->Level = Level;
	if(!affixes->Load(0))
		return false;
	affixes->UpdateSkills(AffixList);
	StructureList.push_back(std::move(affixes));
	return true;
}

float DungeonInstance::GetAttributeModifier() const
{
	return Monster::GetAttributeModifier(DungeonCriteriaType, CurStageUid, Grade);
}

std::shared_ptr<Stage> DungeonInstance::CreateNewStage(uint64_t)
{
	const auto type = StageOf(DungeonCriteriaType);
	std::shared_ptr<Stage> stage = type ? Stage::Load(*this, *type, CurStageUid) : nullptr;
	if(type && !stage)
		LogError("failed Initializing stage instance.");
	return stage;
}

void DungeonInstance::TellResult(bool isStopped)
{
	if(!isStopped)
		Bridge.InstanceDungeonFinish(CharacterId, DungeonCriteriaType, DbId, Uid, CurStage() ? CurStage()->Uid : 0, IsWin);
}

// The developers' dungeon

bool DungeonTest::Load(const nlohmann::json &settings)
{
	if(!DungeonInstance::Load(settings))
		return false;
	if(TavroJson::IsValidBool(settings, "allowExtermination"))
		_allowExtermination = TavroJson::ParseBool(settings, "allowExtermination");
	return true;
}

std::vector<UnitPtr> DungeonTest::FillNpc(std::vector<UnitPtr> units)
{
	return _withParty ? Dungeon::FillNpc(std::move(units)) : units;
}

std::shared_ptr<Stage> DungeonTest::CreateNewStage(uint64_t nextStageUid)
{
	if(DungeonCriteriaType != GameData::DCT_Chapter && DungeonCriteriaType != GameData::DCT_None)
		return DungeonInstance::CreateNewStage(nextStageUid);
	std::shared_ptr<Stage> stage = Stage::Load(*this, ObjectClass::StageInstanceTest, nextStageUid);
	if(stage)
		LogError("Create Stage[{0}]", nextStageUid);
	else
		LogError("failed Initializing stage instance.");
	return stage;
}

void DungeonTest::OnFinishStage(CombatLogNode &logNode)
{
	DungeonInstance::OnFinishStage(logNode);
	SetState(DungeonState::Destroy);
}

} // namespace Tavro
