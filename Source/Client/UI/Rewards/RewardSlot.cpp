#include "RewardSlot.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Rewards.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroUtil.h"
#include "Utils/Trunc.h"

#include <cmath>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RewardSlot, Component, Icon, GradeBG, SkillGradeBG, PlusTier, Button, Count, ManaValue, Name, RandomItem, ManaTag,
         CheckMark, MythrilBonus, RedDot, ShowDetailInfo, PreserveTouchEffect, OnClick)

void RewardSlot::OnCreate()
{
	RandomItem.If([](TavroText &text) { text.SetText(""); });
	ShowRedDot(false);
	if(!Button)
		Button = Owner().Get<TavroButton>();
	Button.If([this](TavroButton &button) {
		if(!PreserveTouchEffect && !ShowDetailInfo)
			button.UseTouchExpand = false;
		if(!button.Click.IsBound())
			button.Click.Add({this, [this] { OnClick(); }});
	});
}

void RewardSlot::Clear()
{
	_currentItem = {};
	_showMythrilBonus = false;
	for(const Ref<Object> &mark : {MythrilBonus, ManaTag, CheckMark, RedDot})
		mark.If([](Object &mark) { mark.SetActive(false); });
	for(const Ref<TavroImage> &image : {Icon, SkillGradeBG, PlusTier})
		image.If([](TavroImage &image) { image.Hide(); });
	GradeBG.If([this](TavroImage &frame) {
		if(!_frame) {
			_frame = frame.Sprite;
			_hasFrame = frame.IsEnabled();
		}
		frame.Sprite = *_frame;
		frame.Show(_hasFrame);
	});
	for(const Ref<TavroText> &text : {Count, Name, RandomItem})
		text.If([](TavroText &text) { text.SetText(""); });
}

void RewardSlot::ShowFrame(const ThingInfo &thing)
{
	const bool isSkill = thing.DataType == SlotDataType::Skill;
	if(isSkill && !thing.Grade)
		return;
	const int tier = int(GetFrameTier(thing));
	GradeBG.If([=](TavroImage &frame) {
		frame.Show(!isSkill);
		if(!isSkill)
			frame.SetSprite(TavroSpriteHelper::GetSlotBgSpriteInfoWithTier(tier));
	});
	if(isSkill)
		SkillGradeBG.If([=](TavroImage &frame) { frame.SetCommonSprite(TavroString::Format("slot_skillT{0:00}", tier)); });
	const bool isStone = thing.DataType == SlotDataType::RiftStone || thing.DataType == SlotDataType::BindingStone;
	PlusTier.If([&](TavroImage &mark) { mark.Show(!isStone && IsPlusTier(thing.Grade)); });
}

void RewardSlot::Invalidate(const CommonItem &item, bool showName, bool mythrilBonus)
{
	Clear();
	Owner().SetActive(bool(item));
	if(!item)
		return;
	const auto thing = ThingInfo::Find(item.DataType, item.Uid);
	if(!thing)
		return TavroLog::LogError("Cannot get {0} for uid {1}", item.DataType, item.Uid);
	_currentItem = item;
	_showMythrilBonus = mythrilBonus && item.DataType == SlotDataType::Mythril;
	MythrilBonus.If([this](Object &mark) { mark.SetActive(_showMythrilBonus); });
	Icon.If([&](TavroImage &icon) { icon.SetIcon(thing->Icon); });
	if(item.Uid && item.DataType != SlotDataType::Item)
		ShowFrame(*thing);
	ManaTag.If([&](Object &tag) { tag.SetActive(thing->ManaCost); });
	ManaValue.If([&](TavroText &text) { text.SetText(std::to_string(thing->ManaCost)); });
	// One piece of equipment is one piece.
	const bool isSingle = item.Stored && (item.DataType == SlotDataType::Skill || item.DataType == SlotDataType::Equip);
	if(!isSingle)
		Count.If([&](TavroText &text) { text.SetText(TavroString::NumberFormat(item.Count)); });
	if(showName)
		Name.If([&](TavroText &text) { text.SetText(thing->Name); });
}

// ---- Rewards of the data

const google::protobuf::RepeatedField<uint64_t> &RewardSlot::GetRewardUids(const RewardItemInfoSpec &reward)
{
	return Tavro::GetRewardUids(reward, UserManager::Instance()->CurrentClass());
}

uint64_t RewardSlot::GetRewardUid(const RewardItemInfoSpec &reward)
{
	const auto &uids = GetRewardUids(reward);
	return uids.empty() ? 0 : uids[0];
}

int64_t RewardSlot::GetRewardCount(const RewardItemInfoSpec &reward)
{
	return reward.RewardCounts().empty() ? 0 : reward.RewardCounts()[0];
}

CommonItem RewardSlot::GetRewardItem(const RewardItemInfoSpec &reward)
{
	const SlotDataType type = GetDataType(reward.RewardType());
	if(CurrencyInfo::Find(type))
		return {type, 0, reward.RewardValue()};
	uint64_t uid = GetRewardUid(reward);
	// The data names the first of a family; the reward says which of it.
	const uint32_t grade = GetRewardGrade(reward);
	if(type == SlotDataType::Equip && grade)
		if(const auto *equip = GetSibling<EquipSpec>(uid, grade))
			uid = equip->Uid();
	if(type == SlotDataType::Skill && grade)
		if(const auto *book = GetSibling<SkillItemSpec>(uid, grade))
			uid = book->Uid();
	return {type, uid, GetRewardCount(reward)};
}

void RewardSlot::Invalidate(const RewardItemInfoSpec *reward, bool check, bool mythrilBonus, bool showName)
{
	CommonItem item = reward ? GetRewardItem(*reward) : CommonItem();
	const int bonus = mythrilBonus && item.DataType == SlotDataType::Mythril ? UserManager::Instance()->MythrilMiningBonus() : 0;
	if(bonus > 0)
		item.Count += TruncToInt64(float(bonus) * float(item.Count) / 100);
	Invalidate(item, showName, bonus > 0);
	SetCheck(check);
	// On a phone there is no room for the mark.
	if(reward && !TavroUtil::IsMobilePlatform() && GetRewardUids(*reward).size() > 1)
		RandomItem.If([](TavroText &text) { text.SetText("?"); });
}

void RewardSlot::Invalidate(uint64_t rewardUid, bool mythrilBonus, bool showName)
{
	if(const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(rewardUid))
		Invalidate(reward, false, mythrilBonus, showName);
	else
		TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", rewardUid);
}

void RewardSlot::Invalidate(const MailRewardType *mailReward, bool received)
{
	if(!mailReward)
		return;
	const SlotDataType type = GetDataType(mailReward->Type());
	if(type == SlotDataType::None) {
		const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(mailReward->RewardItemUid());
		if(!reward)
			TavroLog::LogError("Invalid reward item uid {0}", mailReward->RewardItemUid());
		return Invalidate(reward, received);
	}
	const bool isMoney = CurrencyInfo::Find(type);
	Invalidate({type, isMoney ? 0 : mailReward->Uid(), isMoney ? mailReward->Value() : mailReward->Count()});
	SetCheck(received);
}

void RewardSlot::Invalidate(RewardType rewardType, int rewardValue, bool check)
{
	const SlotDataType type = GetDataType(rewardType);
	Invalidate(CurrencyInfo::Find(type) ? CommonItem(type, 0, rewardValue) : CommonItem());
	SetCheck(check);
}

// ---- What a dungeon will bring

void RewardSlot::InvalidateRun(std::string_view kind, InstanceRewardType rewardType, int level, int grade, int penalty)
{
	const auto amount = GetInstanceReward(kind, uint32_t(level), uint32_t(grade), rewardType);
	if(!amount)
		return Invalidate(CommonItem());
	const int64_t count = penalty > 0 ? TruncToInt64(std::ceil(float(100 - penalty) * float(*amount) / 100)) : *amount;
	switch(rewardType) {
	case InstanceReward_AncientCoin:
		return SetAncientCoin(count);
	case InstanceReward_BlueGem:
		return SetBlueGem(count);
	case InstanceReward_Gold:
		return SetGold(count);
	default:
		return InvalidateItem(GameDataManager::RewardTypeToItemUid(rewardType), count);
	}
}

void RewardSlot::Invalidate(InstanceGradeRewardType rewardType, int level, int grade)
{
	const auto *spec = GameDataManager::GetData<InstanceGradeInfoSpec>(UidOf("instance_grade.", grade));
	const bool hasLevel = GameDataManager::GetData<InstanceLevelInfoSpec>(UidOf("instance_level.", level));
	const uint64_t uid = !spec || !hasLevel                              ? 0
	                     : rewardType == InstanceGradeReward_TicketEquip ? spec->RewardTicketEquipUid()
	                     : rewardType == InstanceGradeReward_TicketSkill ? spec->RewardTicketSkillUid()
	                     : rewardType == InstanceGradeReward_TicketRelic ? spec->RewardTicketRelicUid()
	                                                                     : 0;
	Invalidate(uid ? CommonItem(SlotDataType::Item, uid, 1) : CommonItem());
}

void RewardSlot::SetMythril(int64_t count, bool mythrilBonus)
{
	Invalidate({SlotDataType::Mythril, 0, count}, false, mythrilBonus);
}

void RewardSlot::SetIcon(const std::string &iconName)
{
	const CommonItem former = _currentItem;
	Clear();
	_currentItem = former;
	Show();
	Icon.If([&](TavroImage &icon) { icon.SetIcon(iconName); });
}

// ---- Marks and clicks

void RewardSlot::SetCheck(bool set)
{
	CheckMark.If([=](Object &mark) { mark.SetActive(set); });
}

void RewardSlot::ShowRedDot(bool show)
{
	RedDot.If([=](Object &dot) { dot.SetActive(show); });
}

void RewardSlot::OnClick()
{
	if(_callback)
		_callback();
	else if(ShowDetailInfo)
		ShowRewardDetailPopup();
}

void RewardSlot::ShowRewardDetailPopup()
{
	if(_currentItem)
		UIManager::Instance()->OpenPopup<RewardDetailPopup>().If(
		    [this](RewardDetailPopup &popup) { popup.Invalidate(_currentItem, 1, _showMythrilBonus); });
}

} // namespace Tavro
