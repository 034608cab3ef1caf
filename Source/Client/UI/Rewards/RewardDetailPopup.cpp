#include "RewardDetailPopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Units/Equip.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RewardDetailPopup, TavroPopup, RewardItem, Grade, RewardTypeInfo, Description, SkillInfo, StatValue, WeeklyReward,
         StatObject, WeeklySection)

/// A part without words takes no room.
static void ShowText(const Ref<Object> &part, const Ref<TavroText> &label, const std::string &text)
{
	label.If([&](TavroText &label) { label.SetText(text); });
	part.If([&](Object &part) { part.SetActive(!text.empty()); });
}
static void ShowText(const Ref<TavroText> &label, const std::string &text)
{
	ShowText(label ? Ref<Object>(label->Owner()) : nullptr, label, text);
}

static std::string StatsOf(const std::unique_ptr<EquipInfo> &info)
{
	std::string text;
	const auto add = [&](const auto &lines) {
		for(const StatStruct &line : lines)
			if(line.StatType != ST_None && line.StatFinal)
				text += TavroString::Format("{0}{1}  <color=#ffd778>+{2:n0}</color>", text.empty() ? "" : "\n",
				                            TextDataManager::StatToString(line.StatType), line.StatFinal);
	};
	if(info) {
		add(info->MainStats);
		add(info->SubStats);
	}
	return text;
}

std::string RewardDetailPopup::GetStatsText(const CommonItem &item)
{
	const auto own = item.As<DBEquip>();
	const std::string rolled = own ? StatsOf(Equip::LoadSouls(*own)) : "";
	return rolled.empty() ? StatsOf(Equip::LoadSouls(item.Uid, own ? own->Level() : 1)) : rolled;
}

void RewardDetailPopup::Invalidate(const CommonItem &item, uint32_t level, bool mythrilBonus)
{
	const auto thing = ThingInfo::Find(item.DataType, item.Uid);
	if(!thing) {
		TavroLog::LogError("Cannot get {0} for uid {1}", item.DataType, item.Uid);
		return Close();
	}
	SetTitleText(thing->Name);
	RewardItem.If([&](RewardSlot &slot) { slot.Invalidate(item, false, mythrilBonus); });
	Grade.If([&](GradeTag &tag) { thing->ShowGrade(tag); });
	ShowText(RewardTypeInfo, thing->Kind);
	ShowText(Description, thing->GetDesc());
	ShowText(StatObject, StatValue, item.DataType == SlotDataType::Equip ? GetStatsText(item) : "");

	const auto *skill = item.DataType == SlotDataType::Skill ? TavroSkillHelper::GetSkillInfo(item.Uid) : nullptr;
	const auto own = item.As<DBSkill>();
	ShowText(SkillInfo, skill ? TavroSkillHelper::GetSkillDesc(skill->Uid(), own ? own->Level() : level) : "");

	std::string thisWeek;
	if(const auto character = UserManager::Instance()->CurrentCharacter(); character && item.DataType == SlotDataType::Mythril)
		thisWeek = TextDataManager::GetFormattedText("lang.mithril.max", character->MithrilLimitCount(),
		                                             GameDataManager::GetConfigNumber("config.mithril.weekly.max.count", 10));
	ShowText(WeeklySection, WeeklyReward, thisWeek);
}

void RewardDetailPopup::Invalidate(uint64_t rewardUid)
{
	const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(rewardUid);
	if(reward)
		return Invalidate(RewardSlot::GetRewardItem(*reward));
	TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", rewardUid);
	Close();
}

} // namespace Tavro
