#pragma once

#include "Client/Game/User/Records.h"
#include "GameDataManager/Tables/GameDataLang.h"
#include "GameLogic/Enums.h"

#include <optional>
#include <set>

namespace Tavro {

class UnitCombat;
struct SharedSkill;

/// Look-ups about skills that many screens share. An owned skill refers to a skill item of the data, and the item to the skill
/// that fights use; wherever a uid is taken, either will do. Missing data gives null, 0 or false.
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
	/// Parses the skill type's name in the data.
	static SkillType GetSkillType(std::string_view skillTypeStr);

	static uint32_t GetMaxLevel(uint32_t skillGrade);
	static uint32_t GetMaxLevel(const DBSkill *dbSkill) { return dbSkill ? GetMaxLevel(GetGrade(dbSkill)) : 0; }
	static uint32_t GetMaxLevel(uint64_t uid);
	static bool IsMaxLevel(const DBSkill *dbSkill);
	static bool IsMaxLevel(uint64_t uid, uint32_t level) { return level >= GetMaxLevel(uid); }
	/// Whether a skill has caught up with the selected character.
	static bool IsGeCharacterLevel(uint32_t level);
	static bool IsMaxGrade(const DBSkill *dbSkill);
	/// "epic" and the like.
	static GameData::EquipGradeType GetSkillGradeType(std::string_view gradeString);
	/// The uid of the same skill one grade up or down; it may not exist.
	static uint64_t GetNextGradeSkillUid(uint64_t uid) { return GetSteppedUid(uid, 1); }
	static uint64_t GetNextGradeSkillUid(const DBSkill *dbSkill) { return dbSkill ? GetSteppedUid(dbSkill->Uid(), 1) : 0; }
	static uint64_t GetPrevGradeSkillUid(const DBSkill *dbSkill) { return dbSkill ? GetSteppedUid(dbSkill->Uid(), -1) : 0; }

	/// In the player's own loadout.
	static bool IsEquipped(const DBSkill *dbSkill);
	/// Whether this is the enrage skill that every boss has.
	static bool IsCrazySkill(uint64_t skillUid);
	static const SkillInfoSpec *GetAttendanceRewardSkillInfo(uint64_t rewardUid);

	// Descriptions: their texts have placeholders for values of the skill, which are computed for a level, for the mastery of the
	// skill slot and for the selected character. Empty for an unknown skill. When a value can't be computed, the stored text is
	// returned.
	/// `descType`: 0 with colours, 1 without, anything else gives the stored text.
	static std::string GetSkillDesc(uint64_t skillUid, uint32_t skillLevel, int descType = 0, uint32_t mastery = 0);
	static std::string GetSkillDesc(const DBSkill *dbSkill, const DBSkillSlot *slotInfo = nullptr);
	/// For a party member's skill in a fight.
	static std::string GetSkillDesc(const SharedSkill *sharedSkill);
	static std::string GetSkillShortDesc(uint64_t skillUid, uint32_t skillLevel);
	static std::string GetSkillShortDesc(const DBSkill *dbSkill);
	/// Without colours. Level 0 is not raised to 1, as the others do.
	static std::string GetSkillDescForCompare(uint64_t skillUid, uint32_t skillLevel);
	static std::string GetRelicDesc(uint64_t uid);
	/// The continuous effects of a skill that the data marks as visible.
	static std::vector<const GameData::SkillContinuousInfoSpec *> GetSkillContinuousInfos(uint64_t skillUid);
	/// One value of a description. Nothing when the skill has no such component.
	static std::optional<std::string> GetDynamicParam(const GameDataLang::ParamInfo &paramInfo, const SkillInfoSpec &skillInfo,
	                                                  uint32_t skillLevel, uint32_t mastery);
	/// Rounded to fewer decimals the larger it is.
	static float ConvertFactorToPercent(float factor);
	// The components of a skill. Indices count from 1, as in the descriptions: each component before those that it triggers.
	static const GameData::SkillActiveInfoSpec *GetActiveSkillComp(const SkillInfoSpec &skillInfo, int index);
	static const GameData::SkillPassiveInfoSpec *GetPassiveSkillComp(const SkillInfoSpec &skillInfo, int index);
	static const GameData::SkillContinuousInfoSpec *GetContinuousSkillComp(const SkillInfoSpec &skillInfo, int index);

	// The mastery of a skill slot. The level of the skill in it limits how much of the mastery counts.
	static bool IsSkillSlotLevelLimit(const DBSkillSlot *skillSlot, const DBSkill *skill);
	/// How many levels the skill lacks for the full mastery, as a short text; empty for none.
	static std::string GetSkillSlotLevelDownText(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static float SkillMasterFactor(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static float SkillMasterRealFactor(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static std::string GetSkillSlotSkillFigureText(const DBSkillSlot *skillSlot, const DBSkill *skill);
	static std::string GetSkillSlotSkillPenaltyText(const DBSkillSlot *skillSlot, const DBSkill *skill);

	// Composition: merging the player's skills into better ones. The best copy of a skill is never used up.
	static const GameData::SkillGradeSpec *GetSkillGradeSpec(const DBSkill *dbSkill);
	static GameData::SkillComposeType GetSkillComposeType(const DBSkill *dbSkill);
	static bool IsTopBaseUidSkill(const DBSkill *dbSkill);
	/// For the badge on a slot: requires one copy more than a composition takes.
	static bool HasEnoughComposeMaterials(const DBSkill *dbSkill, bool useChromaticScroll);
	static bool CanComposeNow(const DBSkill *dbSkill, bool useChromaticScroll);
	/// The ids of the spare skills that one composition would use up; none when there are too few.
	static std::optional<std::vector<std::string>> GetComposeMaterials(const DBSkill *dbSkill,
	                                                                   const std::set<std::string> &reservedSkills = {});
	/// The copy of a lower grade from which a fresh skill can take its level.
	static Record<DBSkill> GetSuccessionMaterial(const DBSkill *skill);
	static bool IsSuccessionAvailable(std::string_view skillId);

	// The sort orders of the lists. Negative: x comes first.
	using SortingRule = int (*)(const DBSkill &x, const DBSkill &y);
	static int SortingRuleSkillEnhance(const DBSkill &x, const DBSkill &y);
	static int SortingRuleSkillReset(const DBSkill &x, const DBSkill &y) { return SortingRuleSkillEnhance(x, y); }
	static int SortingRuleSkillCompose(const DBSkill &x, const DBSkill &y);
	static int SortingRuleSkillChange(const DBSkill &x, const DBSkill &y);
	static int SortingRuleSkillAutoCompose(const DBSkill &x, const DBSkill &y) { return SortingRuleSkillChange(x, y); }
	static int SortingRuleSkillSuccession(const DBSkill &x, const DBSkill &y);
	static int SortingRuleRelicChange(const DBRelic &x, const DBRelic &y);
	/// All that the player owns, in one of these orders.
	static RecordList<DBSkill> GetOwnSkills(SortingRule rule);

	// The comparisons that these orders consist of. Skills with the named property sort first.
	static int CompareSkillEquipped(const DBSkill &x, const DBSkill &y);
	static int CompareSkillCanComposeNow(const DBSkill &x, const DBSkill &y);
	static int CompareSkillNoMaxLevel(const DBSkill &x, const DBSkill &y);
	static int CompareSkillMaxLevel(const DBSkill &x, const DBSkill &y) { return CompareSkillNoMaxLevel(y, x); }
	static int CompareSkillNoMaxGrade(const DBSkill &x, const DBSkill &y);
	static int CompareSkillMaxGrade(const DBSkill &x, const DBSkill &y) { return CompareSkillNoMaxGrade(y, x); }
	static int CompareSkillLevelAsc(const DBSkill &x, const DBSkill &y);
	static int CompareSkillLevelDesc(const DBSkill &x, const DBSkill &y) { return CompareSkillLevelAsc(y, x); }
	static int CompareSkillGradeAsc(const DBSkill &x, const DBSkill &y);
	static int CompareSkillGradeDesc(const DBSkill &x, const DBSkill &y) { return CompareSkillGradeAsc(y, x); }
	/// A skill without a record comes last.
	static int CompareSkillAttributeAsc(const DBSkill &x, const DBSkill &y);
	static int CompareSkillAttributeAsc(const SkillInfoSpec *x, const SkillInfoSpec *y);
	static int CompareRelicGradeDesc(const DBRelic &x, const DBRelic &y);
	/// By base uid, then by id: no two records are equal.
	static int CompareSkillBase(const DBSkill &x, const DBSkill &y);
	static int CompareRelicBase(const DBRelic &x, const DBRelic &y);

private:
	static GameData::SkillAttributeType AttributeOf(const SkillInfoSpec *info);
	static uint64_t GetSteppedUid(uint64_t uid, int step);
	static uint32_t GetMissingLevels(const DBSkillSlot *skillSlot, const DBSkill *skill);
};

} // namespace Tavro
