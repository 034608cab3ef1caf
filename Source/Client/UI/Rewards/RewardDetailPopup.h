#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Widgets/Text/GradeTag.h"

namespace Tavro {

/// All there is to say about one thing: what a touch on a slot opens.
class RewardDetailPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// `level`: of the skill that is described.
	void Invalidate(const CommonItem &item, uint32_t level = 1, bool mythrilBonus = false);
	// A reward of the data, and an item. Both close the popup when there is no such thing.
	void Invalidate(uint64_t rewardUid);
	void InvalidateItem(uint64_t itemUid, int64_t count);
	/// A line for each stat of a piece of equipment. The player's own has what was rolled for it; any other what its kind has.
	static std::string GetStatsText(const CommonItem &item);

	Ref<RewardSlot> RewardItem;
	Ref<GradeTag> Grade;
	Ref<TavroText> RewardTypeInfo, Description, SkillInfo, StatValue, WeeklyReward;
	Ref<Object> StatObject, WeeklySection;

private:
	/// An entry without a record: at most its kind can be named.
	void ShowUnknown(const CommonItem &item);
	void ShowMythrilLimit();
};

} // namespace Tavro
