#include "GameLogic/Dungeons/DungeonRift.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Log/Members.h"
#include "GameLogic/Units/InvisibleStructure.h"

namespace Tavro {

const GameData::DungeonCriteriaType DungeonRift::DungeonCriteriaType = GameData::DCT_Rift;

bool DungeonRift::Load(std::shared_ptr<SharedRift> record)
{
	if(!record || !LoadSpec(record->dungeonUid))
		return false;
	_sharedRift = std::move(record);
	DbId = _sharedRift->dbId;
	_nextStageUid = _sharedRift->stageUid;
	SetArea(_spec->AreaUid());
	const auto mod = FindMonsterMod("rift_grade.", _sharedRift->grade, "Invalid rift dungeon grade uid : {0}");
	_monsterMod = mod.value_or(0);
	return mod.has_value();
}

std::shared_ptr<Stage> DungeonRift::CreateNewStage(uint64_t nextStageUid)
{
	std::shared_ptr<Stage> stage = Stage::Load(*this, ObjectClass::StageInstanceRift, nextStageUid, _bossHP);
	if(!stage)
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, "failed Initializing stage instance.");
	return stage;
}

void DungeonRift::Tick(uint64_t deltaTime, DungeonLogNode &step)
{
	const bool isInCombat = IsInCombat();
	SoloDungeon::Tick(deltaTime, step);
	if(!isInCombat)
		return;
	CombatLogNode &log = *step.CombatLogNode;
	UpdatePartyBuff(log);
	CreateCumulativeDamageLogNode(log);

	const SharedBossScore score(*this, &log, true);
	if(score.Damage > 0) {
		_totalDamage += score.Damage;
		CumulativeDamage += score.Damage;
		_sharedRift->RecordDamage(CharacterId, score.Damage);
	}
	if(score.Heal > 0)
		_sharedRift->RecordHeal(score.Heal);
}

void DungeonRift::CreateCumulativeDamageLogNode(CombatLogNode &logNode)
{
	for(const auto &[characterId, damage] : _cumulativeDamageMap) {
		auto &node = logNode.Make<CumulativeDamageLogNode>();
		node.DBId = characterId;
		node.Damage = damage;
		logNode.AddChild(node);
	}
	_cumulativeDamageMap.clear();
}

void DungeonRift::RelayDamage(const std::string &characterId, int64_t damage)
{
	if(characterId == CharacterId)
		return;
	for(auto &[id, former] : _cumulativeDamageMap)
		if(id == characterId) {
			former = damage;
			return;
		}
	_cumulativeDamageMap.emplace_back(characterId, damage);
}

void DungeonRift::OnUpdateRiftInfo(int64_t curHP)
{
	if(!CurStage() || CurStage()->MonsterList.empty() || !CurStage()->MonsterList[0]->IsLive())
		return;
	if(CurStage()->MonsterList[0]->ResetHP(curHP) == 0) {
		IsWin = true;
		ResetDungeonState();
		SetState(DungeonState::FinishStageByOther);
	}
}

void DungeonRift::TellResult(bool isStopped)
{
	const std::string &dungeonId = _sharedRift->dungeonId;
	Bridge.RiftFinish(DungeonKey, dungeonId, CharacterId, _totalDamage, IsWin);
	if(IsWin && !isStopped)
		Bridge.RiftDead(dungeonId, CharacterId);
}

// Buffs of the party

uint64_t DungeonRift::TakePartyBuff(const SharedCharInfo &member)
{
	constexpr uint64_t buffs[] = {0, "skill.rift.warrior.buff.1"_uid, "skill.rift.rogue.buff.1"_uid, "skill.rift.mage.buff.1"_uid,
	                              "skill.rift.druid.buff.1"_uid};
	const auto *spec = GameDataManager::GetData<GameData::CharacterInfoSpec>(member.uid);
	const auto classType = size_t(spec ? spec->ClassType() : 0);
	if(classType >= std::size(buffs) || !buffs[classType] || _buffedClasses >> classType & 1)
		return 0;
	_buffedClasses |= 1u << classType;
	return buffs[classType];
}

bool DungeonRift::SetPartyBuff(const std::vector<std::string> &characterIds)
{
	auto structure = std::make_shared<InvisibleStructure>(*this);
	structure->Level = GetMonsterLevel();
	if(!structure->Load(0))
		return false;
	for(const std::string &id : characterIds)
		if(const auto member = Bridge.GetCharInfo(id))
			if(const uint64_t buff = TakePartyBuff(*member)) {
				structure->AddSkill(buff, 0);
				PartyBuffList.push_back(buff);
			}
	StructureList.push_back(std::move(structure));
	return true;
}

void DungeonRift::UpdatePartyMemberEnterQueue(const std::vector<std::string> &characterIds)
{
	for(const std::string &id : characterIds)
		if(id != CharacterId && std::find(_enterQueue.begin(), _enterQueue.end(), id) == _enterQueue.end())
			_enterQueue.push_back(id);
}

void DungeonRift::UpdatePartyBuff(CombatLogNode &logNode)
{
	for(const std::string &id : std::exchange(_enterQueue, {})) {
		const auto member = Bridge.GetCharInfo(id);
		if(!member || !GameDataManager::GetData<GameData::CharacterInfoSpec>(member->uid))
			continue;
		auto &node = logNode.Make<PartyMemberDungeonEnterLogNode>();
		node.Nickname = member->nickname;
		logNode.AddChild(node);
		auto *structure = StructureList.empty() ? nullptr : dynamic_cast<InvisibleStructure *>(StructureList[0].get());
		if(!structure)
			continue;
		if(const uint64_t buff = TakePartyBuff(*member)) {
			structure->AddSkillAndTriggerEvent(buff, node, CombatEventType::OnEnterCombat);
			PartyBuffList.push_back(buff);
		}
	}
}

} // namespace Tavro
