#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/GameDataTypes.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace Tavro {

class Unit;

/// A moment at which the tutorial pauses the fight: the n-th time that the dungeon enters a state, or that a unit of a certain
/// kind enters or leaves one.
struct PauseComp {
	PauseCommandType Command = PauseCommandType::None;
	/// The arguments that the event must have: a DungeonState, or a UnitState, a UnitStateEvent and a SkillActionType (None for
	/// any).
	int32_t Params[3] = {};
	PauseTargetType Target = PauseTargetType::PauseTarget_None;
	uint32_t StepCount = 0;
	/// The guide's step to show during the pause.
	uint64_t NextUid = 0;

	/// Logs an error and returns false for an unknown command.
	bool Load(const GameData::GuidePauseInfoSpec &spec);
	/// The kind of units whose events count; PauseTarget_None unless it is a single kind.
	PauseTargetType GetPauseTargetType() const;
	/// The bits of a unit's kind. `ownerId` is the player's own character.
	static int32_t GetTargetCode(const Unit *unit, const std::string &ownerId);
	/// Counts a matching event; true when the count reaches StepCount.
	bool CheckCondition(const Unit *unit, const std::string &ownerId, std::initializer_list<int32_t> args);

private:
	uint32_t _count = 0;
};

/// The tutorial's pauses in their order. Only the current one counts events.
class PauseManager {
public:
	/// The id of the player's own character; may be empty.
	std::string OwnerId;
	std::vector<PauseComp> Steps;

	void OnEnterDungeon() { _current = 0; }
	/// The pause that begins at this event, or none.
	const PauseComp *OnPauseEvent(const Unit *unit, PauseCommandType command, std::initializer_list<int32_t> args);
	PauseTargetType GetCurPauseTargetType() const;

private:
	size_t _current = 0;
};

} // namespace Tavro
