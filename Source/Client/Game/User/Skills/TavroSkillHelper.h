#pragma once

#include "Client/Game/User/Records.h"
#include "GameLogic/Enums.h"

namespace Tavro {

/// What many screens ask about skills. An owned skill names an item of the data, and the item the skill that fights know;
/// wherever a uid is taken, either will do. What isn't there is none, 0 or false.
class TavroSkillHelper {
public:
	using SkillInfoSpec = GameData::SkillInfoSpec;

	static const SkillInfoSpec *GetSkillInfo(const DBSkill *dbSkill);
	static const SkillInfoSpec *GetSkillInfo(uint64_t skillItemUid);
	static uint32_t GetGrade(const DBSkill *dbSkill);
	static GameData::SkillAttributeType GetAttribute(const DBSkill *dbSkill) { return AttributeOf(GetSkillInfo(dbSkill)); }
	static GameData::SkillAttributeType GetAttribute(uint64_t uid) { return AttributeOf(GetSkillInfo(uid)); }
	static std::string GetSkillIcon(uint64_t uid);
	static bool IsImmune(uint64_t uid);
	/// Takes the data's word for it.
	static SkillType GetSkillType(std::string_view skillTypeStr);

	static uint32_t GetMaxLevel(uint32_t skillGrade);
	static uint32_t GetMaxLevel(const DBSkill *dbSkill) { return dbSkill ? GetMaxLevel(GetGrade(dbSkill)) : 0; }
	static uint32_t GetMaxLevel(uint64_t uid);
	static bool IsMaxLevel(const DBSkill *dbSkill) { return dbSkill && dbSkill->Level() >= GetMaxLevel(dbSkill); }
	static bool IsMaxLevel(uint64_t uid, uint32_t level) { return level >= GetMaxLevel(uid); }
	/// Whether a skill has caught up with the selected character.
	static bool IsGeCharacterLevel(uint32_t level);
	static bool IsMaxGrade(const DBSkill *dbSkill);
	/// "epic" and the like.
	static GameData::EquipGradeType GetSkillGradeType(std::string_view gradeString);
	/// The same skill one grade up or down. Nobody promises that there is one.
	static uint64_t GetNextGradeSkillUid(uint64_t uid) { return GetSteppedUid(uid, 1); }
	static uint64_t GetNextGradeSkillUid(const DBSkill *dbSkill) { return dbSkill ? GetSteppedUid(dbSkill->Uid(), 1) : 0; }
	static uint64_t GetPrevGradeSkillUid(const DBSkill *dbSkill) { return dbSkill ? GetSteppedUid(dbSkill->Uid(), -1) : 0; }

	/// In the player's own loadout.
	static bool IsEquipped(const DBSkill *dbSkill);
	/// The rage that every boss falls into.
	static bool IsCrazySkill(uint64_t skillUid);
	static const SkillInfoSpec *GetAttendanceRewardSkillInfo(uint64_t rewardUid);

	// The mastery of a place in the loadout. Of it counts only what the level of the skill there allows.
	static bool IsSkillSlotLevelLimit(const DBSkillSlot *skillSlot, const DBSkill *skill);
	/// How many levels the skill lacks, as a short text; empty for none.
	static std::string GetSkillSlotLevelDownText(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static float SkillMasterFactor(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static float SkillMasterRealFactor(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static std::string GetSkillSlotSkillFigureText(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static std::string GetSkillSlotSkillPenaltyText(const DBSkillSlot *skillSlot, const DBSkill *skill);

private:
	static GameData::SkillAttributeType AttributeOf(const SkillInfoSpec *info);
	static uint64_t GetSteppedUid(uint64_t uid, int step);
	static uint32_t GetMissingLevels(const DBSkillSlot *skillSlot, const DBSkill *skill);
};

} // namespace Tavro
