#include "GameLogic/Dungeons/SoloDungeon.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/Trunc.h"

namespace Tavro {

bool SoloDungeon::LoadSpec(uint64_t uid)
{
	_spec = GameDataManager::GetData<GameData::InstanceDungeonInfoSpec>(uid);
	if(_spec)
		Uid = uid;
	else
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, "Invalid sub stage uid : {0}", uid);
	return _spec;
}

std::optional<float> SoloDungeon::FindMonsterMod(std::string_view gradePrefix, uint32_t grade, std::string_view message)
{
	const std::string key = std::string(gradePrefix) + std::to_string(grade);
	if(const auto *spec = GameDataManager::GetData<GameData::InstanceGradeInfoSpec>(Key(key)))
		return spec->MonsterMod();
	TavroCombatLog::LogError(CombatLogCategory::Dungeon, message, key);
	return std::nullopt;
}

void SoloDungeon::OnFinishStage(CombatLogNode &logNode)
{
	Dungeon::OnFinishStage(logNode);
	WaitForAnswer(IsWin);
	TellResult(false);
}

void SoloDungeon::Tick(uint64_t deltaTime, DungeonLogNode &step)
{
	if(State() == DungeonState::RewardCompleted)
		SetState(DungeonState::Destroy);
	else if(State() == DungeonState::FinishStageByOther)
		FinishStage(step);
	else
		Dungeon::Tick(deltaTime, step);
}

void SoloDungeon::Stop()
{
	TellResult(true);
	// A running wait would move the dungeon out of Destroy.
	ResetDungeonState();
	_isRequesting = false;
	SetState(DungeonState::Destroy);
}

SharedBossScore::SharedBossScore(const Dungeon &dungeon, const CombatLogNode *log, bool onlyOfPlayers)
{
	const auto isOn = [&dungeon](const ObjectId &id, CombatSideType side) {
		const Unit *unit = dungeon.GetUnit(id);
		return unit && unit->CombatSideType == side;
	};
	const auto add = [&](const auto &self, const CombatLogNode &node) -> void {
		if(const auto *damage = node.As<DamageSkillCompLogNode>()) {
			if(!damage->IsImmune && isOn(damage->TargetId, CombatSideType::Enemy) &&
			   (!onlyOfPlayers || isOn(damage->CasterId, CombatSideType::Player)))
				Damage += TruncToInt64(damage->Damage);
		}
		else if(const auto *heal = node.As<HealSkillCompLogNode>(); heal && isOn(heal->TargetId, CombatSideType::Enemy))
			Heal += heal->AppliedHeal;
		for(const CombatLogNode *child : node.Childs)
			self(self, *child);
	};
	if(log)
		add(add, *log);
}

} // namespace Tavro
