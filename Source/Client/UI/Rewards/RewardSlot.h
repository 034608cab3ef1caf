#pragma once

#include "Client/UI/Slots/CommonItem.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "GameDataManager/Tables/Key.h"
#include "Utils/TavroType.h"

namespace Tavro {

class BindingStoneSlot;
class RiftStoneSlot;

/// One thing that the player will get or has got, wherever rewards are told of. A click tells more about it.
///
/// Lists reuse slots: every fill resets the previous one. What a screen marks a reward with (a check, a red dot) it sets after
/// the fill.
class RewardSlot : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// An empty entry hides the slot. A skill or a piece of equipment has no count.
	void Invalidate(const CommonItem &item, bool showName = false, bool mythrilBonus = false);
	/// A reward of the data: what it is depends on the character's class. `mythrilBonus`: with what the equipment adds.
	void Invalidate(const GameData::RewardItemInfoSpec *reward, bool check = false, bool mythrilBonus = false,
	                bool showName = false);
	void Invalidate(uint64_t rewardUid, bool mythrilBonus = false, bool showName = false);
	void Invalidate(const GameData::MailRewardType *mailReward, bool received);
	void Invalidate(GameData::RewardType rewardType, int rewardValue, bool check);
	/// What a run of an instance dungeon or of a rift will bring; `penalty`, in percent, is for those who leave early.
	void Invalidate(GameData::InstanceRewardType rewardType, int level, int grade)
	{
		InvalidateRun("instance", rewardType, level, grade, 0);
	}
	void InvalidateRift(GameData::InstanceRewardType rewardType, int level, int grade, int penalty)
	{
		InvalidateRun("rift", rewardType, level, grade, penalty);
	}
	void Invalidate(GameData::InstanceGradeRewardType rewardType, int level, int grade);

	// By uid and count, and amounts of money.
	void InvalidateSkill(uint64_t uid, int64_t count, bool showName) { Invalidate({SlotDataType::Skill, uid, count}, showName); }
	void InvalidateEquip(uint64_t uid, int64_t count, bool showName) { Invalidate({SlotDataType::Equip, uid, count}, showName); }
	void InvalidateRelic(uint64_t uid, int64_t count, bool showName) { Invalidate({SlotDataType::Relic, uid, count}, showName); }
	void InvalidateAntique(uint64_t uid, int64_t count, bool showName)
	{
		Invalidate({SlotDataType::Antique, uid, count}, showName);
	}
	/// Uid 0 changes nothing.
	void InvalidateItem(uint64_t uid, int64_t count, bool showName = false);
	/// Uid 0 shows the count alone.
	void Invalidate(uint64_t itemUid, uint32_t count) { Invalidate({SlotDataType::Item, itemUid, count}); }
	void Invalidate(const std::string &itemUid, uint32_t count) { Invalidate(UidOf(itemUid), count); }
	void InvalidateRift(uint64_t uid, int64_t count) { Invalidate({SlotDataType::RiftStone, uid, count}); }
	void InvalidateBindingStone(uint64_t uid, int64_t count) { Invalidate({SlotDataType::BindingStone, uid, count}); }
	void SetGold(int64_t count) { Invalidate({SlotDataType::Gold, 0, count}); }
	void SetBlueGem(int64_t count) { Invalidate({SlotDataType::BlueGem, 0, count}); }
	void SetRedGem(int64_t count) { Invalidate({SlotDataType::RedGem, 0, count}); }
	void SetAncientCoin(int64_t count);
	/// The mark alone: the amount has the bonus already.
	void SetMythril(int64_t count, bool mythrilBonus);
	void SetSoulStone(int64_t count) { Invalidate({SlotDataType::SoulStone, 0, count}); }
	/// A picture without an amount. A click still tells of what was shown before.
	void SetIcon(const std::string &iconName);

	/// Hides the mining bonus and the stone slots.
	void Clear();
	void SetCheck(bool set);
	void ShowRedDot(bool show);
	/// Replaces the details popup on a click. It survives refills.
	void SetCallback(TavroType::FunctionNoParam callback) { _callback = std::move(callback); }
	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }
	void OnClick();
	void ShowRewardDetailPopup();

	// What a reward of the data is for the selected character.
	static const google::protobuf::RepeatedField<uint64_t> &GetRewardUids(const GameData::RewardItemInfoSpec &reward);
	/// The first one; 0 for none.
	static uint64_t GetRewardUid(const GameData::RewardItemInfoSpec &reward);
	static int64_t GetRewardCount(const GameData::RewardItemInfoSpec &reward);
	/// The thing itself, at the lowest grade that it can have. Its uid is 0 when the data lacks that grade.
	static CommonItem GetRewardItem(const GameData::RewardItemInfoSpec &reward);

	Ref<TavroImage> Icon, GradeBG, SkillGradeBG, PlusTier;
	Ref<TavroButton> Button;
	Ref<TavroText> Count, ManaValue, Name, RandomItem;
	Ref<Object> ManaTag, CheckMark, MythrilBonus, RedDot;
	/// Stones are drawn by these; their touches go to this slot's button.
	Ref<RiftStoneSlot> RiftSlot;
	Ref<BindingStoneSlot> BindingSlot;
	/// A click opens the details popup.
	bool ShowDetailInfo = false;
	/// Grows under the finger even where a click does nothing.
	bool PreserveTouchEffect = false;

private:
	/// Clears the previous fill.
	void Reset();
	/// With its count, whatever the kind. False when the data doesn't know the thing.
	bool Draw(const CommonItem &item, bool showName = false, bool mythrilBonus = false);
	/// False when there is no inner slot for this kind.
	bool DrawStone(const CommonItem &item);
	void InvalidateRun(std::string_view kind, GameData::InstanceRewardType rewardType, int level, int grade, int penalty);
	void ShowItemFrame(uint32_t grade);
	void ShowSkillFrame(uint32_t grade);

	TavroType::FunctionNoParam _callback;
	CommonItem _currentItem;
	bool _showMythrilBonus = false;
	/// As the template has it, for things without a grade.
	std::optional<Sprite> _frame;
	bool _hasFrame = false;
};

} // namespace Tavro
