/*
 * Draws one thing in a slot, with its icon, the frame of its grade, count, name and marks. The
 * overloads turn a reward of the data, a mail's reward or a dungeon's result into a CommonItem,
 * which Draw shows after resetting the slot and looking the thing up. Draw also keeps the item in
 * _currentItem, from which a click opens the detail popup unless a callback is set. Whatever an
 * overload adds, such as a check mark, must follow the drawing, since Reset hides it.
 */
#include "RewardSlot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/BindingStoneSlot.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Rewards.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroUtil.h"
#include "Utils/Trunc.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RewardSlot, Component, Icon, GradeBG, SkillGradeBG, PlusTier, Button, Count, ManaValue, Name, RandomItem, ManaTag,
         CheckMark, MythrilBonus, RedDot, RiftSlot, BindingSlot, ShowDetailInfo, PreserveTouchEffect, OnClick)

void RewardSlot::OnCreate()
{
	RandomItem.If([](TavroText &text) { text.SetText(""); });
	ShowRedDot(false);
	// A slot with no button assigned takes the one on its own object, if there is one.
	if(!Button)
		Button = Owner().Get<TavroButton>();
	Button.If([this](TavroButton &button) {
		// The touch effect stays only where details can be opened or where it is asked for
		// explicitly.
		if(!PreserveTouchEffect && !ShowDetailInfo)
			button.UseTouchExpand = false;
		// A handler that is already bound takes precedence; OnClick is added only when there is
		// none.
		if(!button.Click.IsBound())
			button.Click.Add({this, [this] { OnClick(); }});
	});
}

void RewardSlot::Clear()
{
	SetActive(MythrilBonus, false);
	SetActive(RiftSlot, false);
	SetActive(BindingSlot, false);
}

void RewardSlot::Reset()
{
	Clear();
	_currentItem = {};
	_showMythrilBonus = false;
	for(const Ref<Object> &mark : {ManaTag, CheckMark, RedDot})
		SetActive(mark, false);
	for(const Ref<TavroImage> &image : {Icon, SkillGradeBG, PlusTier})
		image.If([](TavroImage &image) { image.Hide(); });
	GradeBG.If([this](TavroImage &frame) {
		// The first Reset remembers the frame's sprite and whether it was visible, before any
		// drawing changes them. Later calls restore exactly that, so a reused slot does not keep
		// the frame of its former item.
		if(!_frame) {
			_frame = frame.Sprite;
			_hasFrame = frame.IsEnabled();
		}
		frame.Sprite = *_frame;
		frame.Show(_hasFrame);
	});
	for(const Ref<TavroText> &text : {Count, Name, RandomItem})
		SetText(text, "");
}

void RewardSlot::ShowItemFrame(uint32_t grade)
{
	GradeBG.If([=](TavroImage &frame) {
		frame.Show();
		frame.SetSprite(TavroSpriteHelper::GetSlotBgSpriteInfoWithTier(int(GradeTier(grade))));
	});
	Tavro::SetEnabled(PlusTier, grade % 2 == 0);
}

void RewardSlot::ShowSkillFrame(uint32_t grade)
{
	Tavro::SetEnabled(GradeBG, false);
	// The tier is padded to two digits: tier 3 names the sprite "slot_skillT03".
	SetSprite(SkillGradeBG, TavroString::Format("slot_skillT{0:00}", GradeTier(grade)));
	Tavro::SetEnabled(PlusTier, grade % 2 == 0);
}

// False for anything that is no stone, and also for a stone when the slot lacks the matching
// child; Draw then goes on with icon and count as for other things.
bool RewardSlot::DrawStone(const CommonItem &item)
{
	if(item.DataType == SlotDataType::RiftStone && RiftSlot) {
		RiftSlot->Show();
		RiftSlot->Invalidate(item.Uid, item.Count);
	}
	else if(item.DataType == SlotDataType::BindingStone && BindingSlot) {
		BindingSlot->Show();
		// An owned stone is drawn from its record; otherwise only its kind and count are known.
		if(const auto stone = item.As<DBBindingStone>())
			BindingSlot->Invalidate(std::const_pointer_cast<DBBindingStone>(stone));
		else
			BindingSlot->Invalidate(item.Uid, item.Count);
	}
	else
		return false;
	Tavro::SetEnabled(GradeBG, false);
	return true;
}

static void LogUndrawable(const CommonItem &item)
{
	// Items without a uid are not logged, except for sets, which are reported in any case.
	if(item.DataType == SlotDataType::EquipSet)
		TavroLog::LogError("Cannot deploy equipSet items on the shop.");
	else if(item.Uid && item.DataType == SlotDataType::Equip)
		TavroLog::LogError("Cannot get EquipSpec for uid {0}", item.Uid);
	else if(item.Uid && item.DataType == SlotDataType::Skill)
		TavroLog::LogError("Cannot get SkillItemSpec for uid {0}", item.Uid);
	else if(item.Uid && item.DataType == SlotDataType::Item)
		TavroLog::LogError("Fail to get ItemSpec for uid {0}", item.Uid);
}

bool RewardSlot::Draw(const CommonItem &item, bool showName, bool mythrilBonus)
{
	using enum SlotDataType;
	// This forgets _currentItem too. It is set again only once the thing is found, so a slot that
	// could not be drawn opens no details.
	Reset();
	Owner().SetActive(bool(item));
	const auto thing = ThingInfo::Find(item.DataType, item.Uid);
	if(!thing) {
		LogUndrawable(item);
		// The number still appears for entries without a uid and for these three types; equipment
		// or a skill with an unknown uid shows none.
		if(!item.Uid || item.DataType == Item || item.DataType == EquipSet || item.DataType == Jewell)
			SetText(Count, TavroString::NumberFormat(item.Count));
		return false;
	}
	_currentItem = item;
	if(showName)
		SetText(Name, thing->Name);
	// The child slot gets the count itself, so icon, count and frame of this slot are left out.
	if(DrawStone(item))
		return true;

	Tavro::SetIcon(Icon, thing->Icon);
	SetText(Count, TavroString::NumberFormat(item.Count));
	// Kept beyond the drawing, because the detail popup is opened with the same flag.
	_showMythrilBonus = mythrilBonus && item.DataType == Mythril;
	SetActive(MythrilBonus, _showMythrilBonus);
	if(item.DataType == Equip || item.DataType == Relic || item.DataType == Antique)
		ShowItemFrame(thing->Grade);
	else if(item.DataType == Skill) {
		// The grade of the player's own skill goes before that of its kind, unless it is 0. A kind
		// of grade 0 gets no skill frame at all.
		if(const auto own = item.As<DBSkill>(); thing->Grade)
			ShowSkillFrame(own && own->Grade() ? own->Grade() : thing->Grade);
		SetActive(ManaTag, true);
		SetText(ManaValue, std::to_string(thing->ManaCost));
	}
	return true;
}

void RewardSlot::Invalidate(const CommonItem &item, bool showName, bool mythrilBonus)
{
	const bool isDrawn = Draw(item, showName, mythrilBonus);
	// Draw has just written the count, so it can only be cleared afterwards. Callers that use Draw
	// directly keep the number.
	if(item.DataType == SlotDataType::Skill || item.DataType == SlotDataType::Equip)
		SetText(Count, "");
	// Draw shows the mana tag for every skill; here it goes away when the cost is 0. The lookup
	// may be dereferenced because isDrawn means that Draw has found the same entry.
	if(isDrawn && item.DataType == SlotDataType::Skill)
		SetActive(ManaTag, ThingInfo::Find(item.DataType, item.Uid)->ManaCost > 0);
}

void RewardSlot::InvalidateItem(uint64_t uid, int64_t count, bool showName)
{
	// A uid of 0 leaves the slot as it was, without even a reset.
	if(uid)
		Draw({SlotDataType::Item, uid, count}, showName);
}

// ---- Rewards of the data

const google::protobuf::RepeatedField<uint64_t> &RewardSlot::GetRewardUids(const RewardItemInfoSpec &reward)
{
	// Which uids a reward offers depends on the class of the current character, so the same reward
	// may draw differently after a change of character.
	return Tavro::GetRewardUids(reward, UserManager::Instance()->CurrentClass());
}

uint64_t RewardSlot::GetRewardUid(const RewardItemInfoSpec &reward)
{
	const auto &uids = GetRewardUids(reward);
	// Of several possible things the first one stands for all.
	return uids.empty() ? 0 : uids[0];
}

int64_t RewardSlot::GetRewardCount(const RewardItemInfoSpec &reward)
{
	return reward.RewardCounts().empty() ? 0 : reward.RewardCounts()[0];
}

/// The uid of the record "prefix.grade"; 0, and an error in the log, when there is none.
template <class Spec> static uint64_t GetGradedUid(std::string_view prefix, uint32_t grade, const char *error)
{
	const Spec *spec = GameDataManager::GetData<Spec>(UidOf(prefix, ".", grade));
	if(!spec)
		TavroLog::LogError(error, prefix, grade);
	return spec ? spec->Uid() : 0;
}

CommonItem RewardSlot::GetRewardItem(const RewardItemInfoSpec &reward)
{
	const SlotDataType type = GetDataType(reward.RewardType());
	// A currency has no uid and takes its amount from RewardValue; things take theirs from the
	// first of RewardCounts.
	if(CurrencyInfo::Find(type))
		return {type, 0, reward.RewardValue()};
	// The data names the first record of a chain; the reward's grade selects one of it.
	uint64_t uid = GetRewardUid(reward);
	const uint32_t grade = GetRewardGrade(reward);
	const auto *book = type == SlotDataType::Skill ? GameDataManager::GetData<SkillItemSpec>(uid) : nullptr;
	// If the chain has no record of that grade, the uid becomes 0 while the type stays, which
	// Invalidate checks for later. A skill uid that belongs to no book is kept unchanged.
	if(book)
		uid = GetGradedUid<SkillItemSpec>(book->BaseUidPrefix(), grade, "Cannot get SkillItemSpec for uid {0}.{1}");
	else if(uid && type == SlotDataType::Equip)
		uid =
		    GetGradedUid<EquipSpec>(KeyPrefix(GameDataManager::GetStrByUid(uid)), grade, "Cannot get EquipSpec for uid {0}.{1}");
	return {type, uid, GetRewardCount(reward)};
}

void RewardSlot::Invalidate(const RewardItemInfoSpec *reward, bool check, bool mythrilBonus, bool showName)
{
	CommonItem item = reward ? GetRewardItem(*reward) : CommonItem();
	const int bonus = mythrilBonus && item.DataType == SlotDataType::Mythril ? UserManager::Instance()->MythrilMiningBonus() : 0;
	// The bonus is a percentage, and its fraction is cut off: 15 percent on 50 mithril is 7.5, so
	// 57 are shown.
	if(bonus > 0)
		item.Count += TruncToInt64(float(bonus) * float(item.Count) / 100);
	// The reward's own grade replaces the frame that Draw has chosen. A null reward makes an empty
	// item, which is no skill, so the pointer is not touched then.
	if(Draw(item, showName, bonus > 0) && item.DataType == SlotDataType::Skill)
		ShowSkillFrame(GetRewardGrade(*reward));
	// The reward names a family that has no record of its grade.
	if((item.DataType == SlotDataType::Equip || item.DataType == SlotDataType::Skill) && !item.Uid && GetRewardUid(*reward))
		SetText(Count, "");
	SetCheck(check);
	// On a phone there is no room for the mark.
	if(reward && !TavroUtil::IsMobilePlatform() && GetRewardUids(*reward).size() > 1)
		RandomItem.If([](TavroText &text) { text.SetText("?"); });
}

void RewardSlot::Invalidate(uint64_t rewardUid, bool mythrilBonus, bool showName)
{
	// An unknown uid is only logged, and the slot keeps what it showed before.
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
	// Such a type refers to a reward of the data by its uid. When that is missing, the null
	// pointer is passed on and draws an empty slot.
	if(type == SlotDataType::None) {
		const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(mailReward->RewardItemUid());
		if(!reward)
			TavroLog::LogError("Invalid reward item uid {0}", mailReward->RewardItemUid());
		// The check mark is given only for Reward_None; other types that lead here are drawn
		// without it.
		return Invalidate(reward, received && mailReward->Type() == Reward_None);
	}
	if(type == SlotDataType::Jewell)
		return Invalidate(CommonItem());
	// Money carries its amount in Value, things carry theirs in Count and name themselves by Uid.
	const bool isMoney = CurrencyInfo::Find(type);
	Draw({type, isMoney ? 0 : mailReward->Uid(), isMoney ? mailReward->Value() : mailReward->Count()});
	SetCheck(received);
}

void RewardSlot::Invalidate(RewardType rewardType, int rewardValue, bool check)
{
	const SlotDataType type = GetDataType(rewardType);
	// Type and value alone are enough only for a currency; any other type empties the slot.
	Invalidate(CurrencyInfo::Find(type) ? CommonItem(type, 0, rewardValue) : CommonItem());
	SetCheck(check);
}

// ---- What a dungeon will bring

void RewardSlot::InvalidateRun(std::string_view kind, InstanceRewardType rewardType, int level, int grade, int penalty)
{
	const auto count = GetInstanceReward(kind, uint32_t(level), uint32_t(grade), rewardType, penalty);
	// No result means that this run brings nothing of the kind, so the slot is emptied rather than
	// showing a zero.
	if(!count)
		return Invalidate(CommonItem());
	switch(rewardType) {
	case InstanceReward_AncientCoin:
		return SetAncientCoin(*count);
	case InstanceReward_BlueGem:
		return SetBlueGem(*count);
	case InstanceReward_Gold:
		return SetGold(*count);
	default:
		return Invalidate(GameDataManager::RewardTypeToItemUid(rewardType), *count);
	}
}

void RewardSlot::Invalidate(InstanceGradeRewardType rewardType, int level, int grade)
{
	const auto *spec = GameDataManager::GetData<InstanceGradeInfoSpec>(UidOf("instance_grade.", grade));
	// The level only has to exist in the data; which ticket is shown depends on the grade's record
	// alone.
	const bool hasLevel = GameDataManager::GetData<InstanceLevelInfoSpec>(UidOf("instance_level.", level));
	if(!spec || !hasLevel)
		return Invalidate(CommonItem());
	switch(rewardType) {
	case InstanceGradeReward_TicketEquip:
		return Invalidate(spec->RewardTicketEquipUid(), 1u);
	case InstanceGradeReward_TicketSkill:
		return Invalidate(spec->RewardTicketSkillUid(), 1u);
	case InstanceGradeReward_TicketRelic:
		return Invalidate(spec->RewardTicketRelicUid(), 1u);
	default:
		return Invalidate(CommonItem());
	}
}

void RewardSlot::SetAncientCoin(int64_t count)
{
	Draw({SlotDataType::AncientCoin, 0, count});
	// Replaces the icon that Draw has taken from the thing's entry, so it has to come second.
	Tavro::SetIcon(Icon, "item_00710001");
}

void RewardSlot::SetMythril(int64_t count, bool mythrilBonus)
{
	Invalidate({SlotDataType::Mythril, 0, count}, false, mythrilBonus);
}

void RewardSlot::SetIcon(const std::string &iconName)
{
	// Only the picture is to change. Reset would forget the item, so it is put back, and a click
	// still opens its details.
	const CommonItem former = _currentItem;
	Reset();
	_currentItem = former;
	Show();
	Icon.If([&](TavroImage &icon) { icon.SetIcon(iconName); });
}

// ---- Marks and clicks

void RewardSlot::SetCheck(bool set)
{
	SetActive(CheckMark, set);
}

void RewardSlot::ShowRedDot(bool show)
{
	SetActive(RedDot, show);
}

void RewardSlot::OnClick()
{
	// A callback replaces the detail popup; the two never happen together.
	if(_callback)
		_callback();
	else if(ShowDetailInfo)
		ShowRewardDetailPopup();
}

void RewardSlot::ShowRewardDetailPopup()
{
	// An empty slot opens nothing. Level 1 applies to skills without a record; a skill the player
	// owns is described at its own level.
	if(_currentItem)
		UIManager::Instance()->OpenPopup<RewardDetailPopup>().If(
		    [this](RewardDetailPopup &popup) { popup.Invalidate(_currentItem, 1, _showMythrilBonus); });
}

} // namespace Tavro
