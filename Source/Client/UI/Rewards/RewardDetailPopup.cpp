/*
 * Describes one thing in full: slot, grade, kind, description, and the stats of equipment or the
 * effects of a skill. The overloads that take a uid check it against the data and either close the
 * popup or go on to the one that takes a CommonItem. That one looks the thing up and leaves
 * entries without a result to ShowUnknown. Texts decide what is visible, so an empty text also
 * hides what an earlier filling left behind.
 */
#include "RewardDetailPopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Units/Equip.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RewardDetailPopup, TavroPopup, RewardItem, Grade, RewardTypeInfo, Description, SkillInfo, StatValue, WeeklyReward,
         StatObject, WeeklySection)

/// A part without text is hidden.
static void ShowText(const Ref<Object> &part, const Ref<TavroText> &label, const std::string &text)
{
	label.If([&](TavroText &label) { label.SetText(text); });
	SetActive(part, !text.empty());
}
static void ShowText(const Ref<TavroText> &label, const std::string &text)
{
	// Without a part of its own, the label's object is what gets hidden.
	ShowText(label ? Ref<Object>(label->Owner()) : nullptr, label, text);
}

// Empty when there is no info or no stat has a value; GetStatsText takes that as the sign to fall
// back.
static std::string StatsOf(const std::unique_ptr<EquipInfo> &info)
{
	std::string text;
	// The test for the line break looks at the whole text, so the sub stats continue below the
	// main stats and no break stands at the top.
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
	// An owned piece is first read from its record. If that yields no line, the stats of its kind
	// at the owned level are used; a piece without a record is read at level 1.
	const auto own = item.As<DBEquip>();
	const std::string rolled = own ? StatsOf(Equip::LoadSouls(*own)) : "";
	return rolled.empty() ? StatsOf(Equip::LoadSouls(item.Uid, own ? own->Level() : 1)) : rolled;
}

/// What a skill does. One that comes without a book also names its passive effects, a line for each.
static std::string SkillLinesOf(const CommonItem &item, uint32_t level)
{
	// Must only be called for a skill that ThingInfo::Find knows, as the result is dereferenced at
	// once.
	const SkillInfoSpec &skill = *TavroSkillHelper::GetSkillInfo(item.Uid);
	const auto own = item.As<DBSkill>();
	std::string text = TavroSkillHelper::GetSkillDesc(skill.Uid(), own ? own->Level() : level);
	// A book has a uid of its own, different from that of its skill, so equal uids mean that the
	// item names the skill directly.
	if(skill.Uid() == item.Uid)
		for(const auto &passive : skill.OnPassive())
			if(const auto *spec = GameDataManager::GetData<SkillPassiveInfoSpec>(passive.SkillCompUid());
			   spec && !spec->Name().empty())
				text += "\n" + spec->Name();
	return text;
}

void RewardDetailPopup::ShowUnknown(const CommonItem &item)
{
	std::string title, kind;
	switch(item.DataType) {
	case SlotDataType::None:
		title = Lang("lang.debug.item.not_sale");
		break;
	case SlotDataType::EquipSet:
		title = kind = Lang("lang.common.equip");
		break;
	case SlotDataType::Jewell:
		kind = Lang("lang.common.luxury");
		break;
	case SlotDataType::Skill:
		// If the book is found, it is the skill behind it that is missing, so the log names that
		// skill's uid.
		if(const auto *book = GameDataManager::GetData<SkillItemSpec>(item.Uid))
			TavroLog::LogError("Cannot get SkillItemSpec for uid {0}", book->SkillUid());
		else
			TavroLog::LogError("Cannot get SkillInfoSpec for uid {0}", item.Uid);
		break;
	case SlotDataType::Equip:
		TavroLog::LogError("Cannot get EquipSpec for uid {0}", item.Uid);
		break;
	default:
		break;
	}
	SetTitleText(title);
	ShowText(RewardTypeInfo, kind);
	Fill(RewardItem, CommonItem());
	SetActive(Description, false);
	SetActive(SkillInfo, false);
	SetActive(StatObject, false);
	SetActive(WeeklySection, false);
}

void RewardDetailPopup::Invalidate(const CommonItem &item, uint32_t level, bool mythrilBonus)
{
	// Hidden up front, because neither ShowUnknown nor the way of a skill without a book touches
	// the grade again.
	SetActive(Grade, false);
	const auto thing = ThingInfo::Find(item.DataType, item.Uid);
	if(!thing)
		return ShowUnknown(item);
	SetTitleText(thing->Name);
	Fill(RewardItem, item, false, mythrilBonus);
	const bool isSkill = item.DataType == SlotDataType::Skill;
	if(Grade && (!isSkill || GameDataManager::GetData<SkillItemSpec>(item.Uid)))
		thing->ShowGrade(*Grade);
	ShowText(RewardTypeInfo, thing->Kind);
	ShowText(Description, thing->GetDesc());
	// Anything but equipment passes an empty text, which hides the whole stat section.
	ShowText(StatObject, StatValue, item.DataType == SlotDataType::Equip ? GetStatsText(item) : "");
	ShowText(SkillInfo, isSkill ? SkillLinesOf(item, level) : "");

	SetActive(WeeklySection, false);
	// Only mithril has a weekly section and needs to hear of character updates.
	if(item.DataType != SlotDataType::Mythril)
		return;
	ShowMythrilLimit();
	// A new week may begin while the popup is open.
	UserManager::Instance()->OnCharacterUpdate.Add({this, [this](const auto &) { ShowMythrilLimit(); }});
}

void RewardDetailPopup::ShowMythrilLimit()
{
	// Stays empty without a current character, and the section is then hidden.
	std::string thisWeek;
	if(const auto character = UserManager::Instance()->CurrentCharacter())
		thisWeek = TextDataManager::GetFormattedText("lang.mithril.max", character->MithrilLimitCount(),
		                                             GameDataManager::GetConfigNumber("config.mithril.weekly.max.count", 10));
	ShowText(WeeklySection, WeeklyReward, thisWeek);
}

void RewardDetailPopup::Invalidate(uint64_t rewardUid)
{
	const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(rewardUid);
	if(!reward) {
		TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", rewardUid);
		return Close();
	}
	const CommonItem item = RewardSlot::GetRewardItem(*reward);
	// Sets and luxuries end here, so ShowUnknown names them only for callers that pass a
	// CommonItem themselves.
	if(!item || item.DataType == SlotDataType::EquipSet || item.DataType == SlotDataType::Jewell) {
		TavroLog::LogError("Invalid reward type");
		return Close();
	}
	Invalidate(item);
}

void RewardDetailPopup::InvalidateItem(uint64_t itemUid, int64_t count)
{
	if(!GameDataManager::GetData<ItemSpec>(itemUid))
		return Close();
	Invalidate({SlotDataType::Item, itemUid, count});
}

} // namespace Tavro
