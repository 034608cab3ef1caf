#pragma once

#include "Client/UI/Slots/CommonItem.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Utils/TavroType.h"

namespace Tavro {

struct ThingInfo;

/// One thing that the player will get or has got, wherever rewards are told of. A click tells more about it.
///
/// Lists draw one slot again and again: every drawing leaves nothing of the one before. What a screen marks a reward with
/// (a check, a red dot) it sets after the drawing.
class RewardSlot : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// Hides what can't be shown.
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
	void InvalidateItem(uint64_t uid, int64_t count, bool showName = false)
	{
		Invalidate({SlotDataType::Item, uid, count}, showName);
	}
	void InvalidateRift(uint64_t uid, int64_t count) { Invalidate({SlotDataType::RiftStone, uid, count}); }
	void InvalidateBindingStone(uint64_t uid, int64_t count) { Invalidate({SlotDataType::BindingStone, uid, count}); }
	void SetGold(int64_t count) { Invalidate({SlotDataType::Gold, 0, count}); }
	void SetBlueGem(int64_t count) { Invalidate({SlotDataType::BlueGem, 0, count}); }
	void SetRedGem(int64_t count) { Invalidate({SlotDataType::RedGem, 0, count}); }
	void SetAncientCoin(int64_t count) { Invalidate({SlotDataType::AncientCoin, 0, count}); }
	/// The mark alone: the amount has the bonus already.
	void SetMythril(int64_t count, bool mythrilBonus);
	void SetSoulStone(int64_t count) { Invalidate({SlotDataType::SoulStone, 0, count}); }
	/// A picture without an amount. A click still tells of what was shown before.
	void SetIcon(const std::string &iconName);

	void SetCheck(bool set);
	void ShowRedDot(bool show);
	/// In place of telling more. It outlives drawings.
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
	/// The thing itself, at the lowest grade that it can have.
	static CommonItem GetRewardItem(const GameData::RewardItemInfoSpec &reward);

	Ref<TavroImage> Icon, GradeBG, SkillGradeBG, PlusTier;
	Ref<TavroButton> Button;
	Ref<TavroText> Count, ManaValue, Name, RandomItem;
	Ref<Object> ManaTag, CheckMark, MythrilBonus, RedDot;
	/// A click opens what there is to tell.
	bool ShowDetailInfo = false;
	/// Grows under the finger even where a click does nothing.
	bool PreserveTouchEffect = false;

private:
	void Clear();
	void InvalidateRun(std::string_view kind, GameData::InstanceRewardType rewardType, int level, int grade, int penalty);
	void ShowFrame(const ThingInfo &thing);

	TavroType::FunctionNoParam _callback;
	CommonItem _currentItem;
	bool _showMythrilBonus = false;
	/// As the template has it, for things without a grade.
	std::optional<Sprite> _frame;
	bool _hasFrame = false;
};

} // namespace Tavro
