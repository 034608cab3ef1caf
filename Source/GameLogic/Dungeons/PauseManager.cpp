#include "GameLogic/Dungeons/PauseManager.h"

#include "GameLogic/Units/Unit.h"
#include "Utils/TavroEnum.h"

namespace Tavro {

bool PauseComp::Load(const GameData::GuidePauseInfoSpec &spec)
{
	Command = TavroEnum::ParseEnum<PauseCommandType>(spec.PauseCommand());
	StepCount = spec.StepCount();
	Target = TavroEnum::ParseEnum<PauseTargetType>(spec.PauseTargetType());
	NextUid = spec.NextGuideUid();
	switch(Command) {
	case PauseCommandType::PauseCommand_Dungeon:
		Params[0] = int32_t(TavroEnum::ParseEnum<DungeonState>(spec.Param0()));
		return true;
	case PauseCommandType::PauseCommand_UnitFSM:
		Params[0] = int32_t(TavroEnum::ParseEnum<UnitState>(spec.Param0()));
		Params[1] = int32_t(TavroEnum::ParseEnum<UnitStateEvent>(spec.Param1()));
		Params[2] = int32_t(TavroEnum::ParseEnum<SkillActionType>(spec.Param2()));
		return true;
	default:
		TavroCombatLog::LogError(CombatLogCategory::Tutorial, " Invalid SkillType when create instance, {0}", Command);
		TavroCombatLog::LogError(CombatLogCategory::Tutorial, "Invalid pause command type ({0})", spec.PauseCommand());
		return false;
	}
}

PauseTargetType PauseComp::GetPauseTargetType() const
{
	const auto code = uint32_t(Target);
	const bool isOneKind = code > uint32_t(PauseTargetType::PauseTarget_Self) && !(code & (code - 1));
	return isOneKind ? Target : PauseTargetType::PauseTarget_None;
}

int32_t PauseComp::GetTargetCode(const Unit *unit, const std::string &ownerId)
{
	if(!unit)
		return 0;
	const bool isOwner = !ownerId.empty() && unit->DbId == ownerId;
	return isOwner + (unit->ClassType ? 1 << unit->ClassType : 0) + 32 * int32_t(unit->CombatSideType);
}

bool PauseComp::CheckCondition(const Unit *unit, const std::string &ownerId, std::initializer_list<int32_t> args)
{
	const int32_t *arg = args.begin();
	const bool isOfDungeon = Command == PauseCommandType::PauseCommand_Dungeon;
	if(args.size() != (isOfDungeon ? 1 : 3)) {
		TavroCombatLog::LogError(
		    CombatLogCategory::Tutorial,
		    isOfDungeon ? " CheckCondition Invalid Pause Args ({0})" : "CheckCondition Invalid Pause Args ({0})", Command);
		return false;
	}
	if(arg[0] != Params[0] || (args.size() == 3 && (arg[1] != Params[1] || (Params[2] && arg[2] != Params[2]))))
		return false;
	if(_count >= StepCount)
		return false;
	if(Target != PauseTargetType::PauseTarget_None && !(GetTargetCode(unit, ownerId) & int32_t(Target)))
		return false;
	if(++_count != StepCount)
		return false;
	if(isOfDungeon)
		TavroCombatLog::Log(CombatLogCategory::Tutorial, " Dungoen Pause is running {0}:{1}", DungeonState(Params[0]), NextUid);
	return true;
}

const PauseComp *PauseManager::OnPauseEvent(const Unit *unit, PauseCommandType command, std::initializer_list<int32_t> args)
{
	if(_current == Steps.size() || Steps[_current].Command != command || !Steps[_current].CheckCondition(unit, OwnerId, args))
		return nullptr;
	return &Steps[_current++];
}

PauseTargetType PauseManager::GetCurPauseTargetType() const
{
	return _current == Steps.size() ? PauseTargetType::PauseTarget_None : Steps[_current].GetPauseTargetType();
}

} // namespace Tavro
