#include "TavroSkillHelper.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Widgets/Effects/TavroConfig.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Rules/Loadouts.h"
#include "Rules/Possessions.h"
#include "Rules/Rewards.h"
#include "Utils/ReadNumber.h"
#include "Utils/TavroEnum.h"

using namespace Tavro::GameData;

namespace Tavro {

const SkillInfoSpec *TavroSkillHelper::GetSkillInfo(const DBSkill *dbSkill)
{
	const auto *item = dbSkill ? GameDataManager::GetData<SkillItemSpec>(dbSkill->Uid()) : nullptr;
	return item ? GameDataManager::GetData<SkillInfoSpec>(item->SkillUid()) : nullptr;
}

const SkillInfoSpec *TavroSkillHelper::GetSkillInfo(uint64_t skillItemUid)
{
	const auto *item = GameDataManager::GetData<SkillItemSpec>(skillItemUid);
	return GameDataManager::GetData<SkillInfoSpec>(item ? item->SkillUid() : skillItemUid);
}

uint32_t TavroSkillHelper::GetGrade(const DBSkill *dbSkill)
{
	const auto *info = GetSkillInfo(dbSkill);
	return info ? info->SkillGrade() : EGT_None;
}

SkillAttributeType TavroSkillHelper::AttributeOf(const SkillInfoSpec *info)
{
	return info ? info->SkillAttribute() : SAT_None;
}

std::string TavroSkillHelper::GetSkillIcon(uint64_t uid)
{
	const auto *info = GetSkillInfo(uid);
	return info ? info->IconName() : "";
}

bool TavroSkillHelper::IsImmune(uint64_t uid)
{
	const auto *info = GetSkillInfo(uid);
	return info && info->IsImmune();
}

SkillType TavroSkillHelper::GetSkillType(std::string_view skillTypeStr)
{
	return TavroEnum::ParseEnumPascal<SkillType>(skillTypeStr);
}

uint32_t TavroSkillHelper::GetMaxLevel(uint32_t skillGrade)
{
	const auto *grade = GameDataManager::GetData<SkillGradeSpec>(UidOf("skill_grade.", skillGrade));
	return grade ? grade->MaxLevel() : 0;
}

bool TavroSkillHelper::IsMaxLevel(const DBSkill *dbSkill)
{
	return dbSkill && IsAtMaxLevel(*dbSkill);
}

uint32_t TavroSkillHelper::GetMaxLevel(uint64_t uid)
{
	const auto *info = GetSkillInfo(uid);
	return GetMaxLevel(uint32_t(info ? info->SkillGrade() : EGT_None));
}

bool TavroSkillHelper::IsGeCharacterLevel(uint32_t level)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	return character && int64_t{level} >= character->Level();
}

bool TavroSkillHelper::IsMaxGrade(const DBSkill *dbSkill)
{
	return dbSkill && GetGrade(dbSkill) >= static_cast<uint32_t>(TavroConfig::MaxSkillGradeType());
}

EquipGradeType TavroSkillHelper::GetSkillGradeType(std::string_view gradeString)
{
	constexpr std::pair<std::string_view, EquipGradeType> grades[] = {
	    {"uncommon", EGT_Uncommon},           {"rare", EGT_Rare},          {"epic", EGT_Epic}, {"legendary", EGT_Legendary},
	    {"transcendence", EGT_Transcendence}, {"mythology", EGT_Mythology}};
	for(const auto &[word, grade] : grades)
		if(word == gradeString)
			return grade;
	return EGT_None;
}

/// The keys of one skill's grades count in their last part. Where the number stands elsewhere behind a dot, it counts too.
uint64_t TavroSkillHelper::GetSteppedUid(uint64_t uid, int step)
{
	std::string key = GameDataManager::GetStrByUid(uid);
	const auto number = ReadNumber<int>(key.substr(key.rfind('.') + 1));
	if(!number || *number + step < 1)
		return 0;
	const std::string from = "." + std::to_string(*number), to = "." + std::to_string(*number + step);
	for(size_t at = key.find(from); at != key.npos; at = key.find(from, at + to.size()))
		key.replace(at, from.size(), to);
	return UidOf(key);
}

bool TavroSkillHelper::IsEquipped(const DBSkill *dbSkill)
{
	return dbSkill && CombatSettingManager::Instance().IsMyOwnEquippedSkill(dbSkill->Dbid());
}

bool TavroSkillHelper::IsCrazySkill(uint64_t skillUid)
{
	return skillUid == "skill.adv.crazy.skill1"_uid || skillUid == "skill.common.crazy"_uid;
}

const SkillInfoSpec *TavroSkillHelper::GetAttendanceRewardSkillInfo(uint64_t rewardUid)
{
	const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(rewardUid);
	if(!reward) {
		TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", rewardUid);
		return nullptr;
	}
	const auto &uids = GetRewardUids(*reward, UserManager::Instance()->CurrentClass());
	return uids.empty() ? nullptr : GetSkillInfo(uids[0]);
}

uint32_t TavroSkillHelper::GetMissingLevels(const DBSkillSlot *skillSlot, const DBSkill *skill)
{
	return skillSlot && skill ? GetMastery(*skillSlot, skill->Level()).MissingLevels : 0;
}

bool TavroSkillHelper::IsSkillSlotLevelLimit(const DBSkillSlot *skillSlot, const DBSkill *skill)
{
	return GetMissingLevels(skillSlot, skill);
}

std::string TavroSkillHelper::GetSkillSlotLevelDownText(const DBSkillSlot *skillSlot, const DBSkill *skill)
{
	const uint32_t missing = GetMissingLevels(skillSlot, skill);
	return missing ? TextDataManager::GetFormattedText("lang.mastery.desc.levels.missing", missing) : "";
}

float TavroSkillHelper::SkillMasterFactor(const DBSkillSlot *skillSlot, const DBSkill *)
{
	return skillSlot ? GetMastery(*skillSlot, 0).Percent : 0;
}

float TavroSkillHelper::SkillMasterRealFactor(const DBSkillSlot *skillSlot, const DBSkill *skill)
{
	return skillSlot && skill ? GetMastery(*skillSlot, skill->Level()).RealPercent : 0;
}

/// A text that can't be filled is shown as it stands.
static std::string FormatFactor(Key key, float factor)
{
	const std::string text = TextDataManager::GetText(key);
	if(const auto filled = TavroString::TryFormat(text, factor))
		return *filled;
	TavroLog::LogError("Fail to format '{0}'", text);
	return text;
}

std::string TavroSkillHelper::GetSkillSlotSkillFigureText(const DBSkillSlot *skillSlot, const DBSkill *skill)
{
	return FormatFactor("lang.mastery.desc.apfactor", SkillMasterFactor(skillSlot, skill));
}

std::string TavroSkillHelper::GetSkillSlotSkillPenaltyText(const DBSkillSlot *skillSlot, const DBSkill *skill)
{
	return FormatFactor("lang.mastery.desc.apfactor.realmastery", SkillMasterRealFactor(skillSlot, skill));
}

} // namespace Tavro
