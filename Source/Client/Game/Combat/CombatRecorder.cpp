#include "CombatRecorder.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

std::string CombatRecordLogNode::UidString() const
{
	return Node ? GameDataManager::GetStringByUid(Node->SkillUid) : "null";
}

void CombatRecorder::ReprocessFromTheFirst()
{
	OnProcessComplete();
	std::swap(_logNodes, _processedLogNodes);
}

void CombatRecorder::OnProcessComplete()
{
	_processedLogNodes.insert(_processedLogNodes.end(), _logNodes.begin(), _logNodes.end());
	_logNodes.clear();
}

const DamageMeterValue *CombatRecorder::GetDamageMeterValue(const ObjectId &unitId) const
{
	const auto meter = _damageMeters.find(unitId);
	return meter == _damageMeters.end() ? nullptr : &meter->second;
}

ObjectId CombatRecorder::UnitOf(const SharedCharacter &character) const
{
	const auto unit = _units.find({character.dbId, character.uid});
	return unit == _units.end() ? ObjectId() : unit->second;
}

void CombatRecorder::Clear()
{
	_startTimestamp = _endTimestamp = 0;
	_combatLogNodes.clear();
	_logNodes.clear();
	_processedLogNodes.clear();
	_damageMeters.clear();
	_units.clear();
}

void CombatRecorder::EnterStage(uint64_t stageUid)
{
	Clear();
	_stageUid = stageUid;
	if(const auto *characters = DungeonManager::Instance().SharedCharList())
		for(const SharedCharacter &character : *characters) {
			_damageMeters[character.objectId];
			_units[{character.dbId, character.uid}] = character.objectId;
		}
}

void CombatRecorder::EnterCombat(uint64_t startTimestamp)
{
	if(!_startTimestamp)
		_startTimestamp = startTimestamp;
}

void CombatRecorder::Update(const std::shared_ptr<DungeonLogNode> &dungeonLogNode)
{
	CombatLogNode *tree = dungeonLogNode ? dungeonLogNode->CombatLogNode : nullptr;
	if(!tree || !tree->As<TickLogNode>())
		return;
	// While the machine slept, the fight stood still.
	constexpr uint64_t longestGap = 60'000;
	if(IsRunning() && _currentTimestamp && tree->CurTick > _currentTimestamp + longestGap)
		_startTimestamp += tree->CurTick - _currentTimestamp;
	_currentTimestamp = tree->CurTick;
	switch(dungeonLogNode->DungeonState) {
	case DungeonState::EnterCombat:
		EnterCombat(tree->CurTick);
		break;
	case DungeonState::InCombat:
		break;
	case DungeonState::FinishStage:
		if(!_startTimestamp || !_endTimestamp)
			_endTimestamp = tree->CurTick;
		break;
	default:
		return;
	}
	_combatLogNodes.emplace_back(dungeonLogNode, tree);
	Record(dungeonLogNode, *tree, true, 0);
}

/// The timeline shows only the skill that triggered the others.
void CombatRecorder::Record(const std::shared_ptr<DungeonLogNode> &step, CombatLogNode &node, bool isOnTimeline, int depth)
{
	if(auto *action = node.As<SkillActionLogNode>(); action && isOnTimeline) {
		_logNodes.push_back({_startTimestamp ? Since(node.CurTick) : node.CurTick, {step, action}});
		isOnTimeline = false;
	}
	if(const auto *heal = node.As<HealSkillCompLogNode>())
		UpdateHeal(heal->CasterId, int64_t(heal->FinalHeal()));
	else if(const auto *damage = node.As<DamageSkillCompLogNode>())
		UpdateDamage(damage->CasterId, damage->TargetId, int64_t(damage->FinalDamage()));
	if(depth < 1024)
		for(size_t i = 0; i < node.Childs.size(); ++i)
			if(CombatLogNode *child = node.Childs[i]; child && child != &node)
				Record(step, *child, isOnTimeline, depth + 1);
}

void CombatRecorder::UpdateHeal(const ObjectId &casterId, int64_t heal)
{
	const auto caster = _damageMeters.find(casterId);
	if(caster == _damageMeters.end())
		return;
	caster->second.Heal += heal;
	for(auto &[id, meter] : _damageMeters)
		meter.TotalHeal += heal;
}

void CombatRecorder::UpdateDamage(const ObjectId &casterId, const ObjectId &targetId, int64_t damage)
{
	if(const auto caster = _damageMeters.find(casterId); caster != _damageMeters.end()) {
		caster->second.Damage += damage;
		for(auto &[id, meter] : _damageMeters)
			TotalDamageScore = meter.TotalDamage += damage;
	}
	if(const auto target = _damageMeters.find(targetId); target != _damageMeters.end()) {
		target->second.Hit += damage;
		for(auto &[id, meter] : _damageMeters)
			meter.TotalHit += damage;
	}
}

} // namespace Tavro
