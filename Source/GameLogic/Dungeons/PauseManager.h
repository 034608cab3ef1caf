#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/GameDataTypes.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace Tavro {

class Unit;

/// One moment at which the tutorial stops the fight: the n-th time that the dungeon comes to a state, or that a unit of a
/// certain kind enters or leaves one.
struct PauseComp {
	PauseCommandType Command = PauseCommandType::None;
	/// What the event must say: a DungeonState, or a UnitState, a UnitStateEvent and a SkillActionType (None: any).
	int32_t Params[3] = {};
	PauseTargetType Target = PauseTargetType::PauseTarget_None;
	uint32_t StepCount = 0;
	/// The guide's step to show meanwhile.
	uint64_t NextUid = 0;

	/// Logs an error and returns false for an unknown command.
	bool Load(const GameData::GuidePauseInfoSpec &spec);
	/// The only kind of units that this step is about; PauseTarget_None when it is about several.
	PauseTargetType GetPauseTargetType() const;
	/// The bits of a unit's kind. `ownerId` is the player's own character.
	static int32_t GetTargetCode(const Unit *unit, const std::string &ownerId);
	/// Counts a matching event; true when the count reaches StepCount.
	bool CheckCondition(const Unit *unit, const std::string &ownerId, std::initializer_list<int32_t> args);

private:
	uint32_t _count = 0;
};

/// The tutorial's pauses, one after the other: only the current one listens.
class PauseManager {
public:
	/// The id of the player's own character; may be empty.
	std::string OwnerId;
	std::vector<PauseComp> Steps;

	void OnEnterDungeon() { _current = 0; }
	/// The step that fires at this event, or none.
	const PauseComp *OnPauseEvent(const Unit *unit, PauseCommandType command, std::initializer_list<int32_t> args);
	PauseTargetType GetCurPauseTargetType() const;

private:
	size_t _current = 0;
};

} // namespace Tavro
