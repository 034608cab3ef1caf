/*
 * Keeps the list of passive skills that the dungeon-wide unit owns, adding and removing them by
 * uid and sending a late arrival its first event.
 */
#include "GameLogic/Units/InvisibleStructure.h"

namespace Tavro {

bool InvisibleStructure::Load(uint64_t uid)
{
	RefuseReload();
	CombatSideType = CombatSideType::Player;
	if(!LoadBaseStats("structure_level", Level, 0))
		return false;
	FinishLoading(uid);
	return true;
}

void InvisibleStructure::UpdateSkills(std::span<const uint64_t> skillUids, std::span<const uint64_t> timestamps)
{
	// Appends to the skills already there. Zero uids are skipped without shifting the timestamps,
	// which stay paired by position.
	for(size_t i = 0; i < skillUids.size(); ++i)
		if(skillUids[i])
			AddSkill(skillUids[i], i < timestamps.size() ? timestamps[i] : 0);
}

bool InvisibleStructure::AddSkill(uint64_t skillUid, uint64_t timestamp)
{
	std::shared_ptr<Skill> skill = Skill::Create(skillUid, *this);
	// A skill that is missing or not passive is refused, since this unit never acts.
	if(!skill || !skill->IsPassive())
		return false;
	if(skill->Def.Type == SkillType::External)
		skill->ValidTimestamp = timestamp;
	PassiveSkills.push_back(std::move(skill));
	return true;
}

bool InvisibleStructure::AddSkillAndTriggerEvent(uint64_t skillUid, CombatLogNode &logNode, CombatEventType eventType)
{
	if(!AddSkill(skillUid, 0))
		return false;
	// AddSkill appends, so the last entry is the new skill. Only it receives the event.
	PassiveSkills.back()->OnEvent(eventType, EventParam::OfUnit(*this), logNode);
	return true;
}

bool InvisibleStructure::RemoveSkill(uint64_t skillUid)
{
	const auto found = std::find_if(PassiveSkills.begin(), PassiveSkills.end(),
	                                [skillUid](const auto &skill) { return skill->Def.Uid == skillUid; });
	if(found == PassiveSkills.end())
		return false;
	// Removes the first match only; a skill added twice remains once.
	PassiveSkills.erase(found);
	return true;
}

} // namespace Tavro
