#include "RewardPopup.h"

namespace Tavro {

DESCRIBE(RewardPopup, TavroPopup, Content, Prefab, GuideMessage)

void RewardPopup::Invalidate(const Gains &gains, const std::string &guide)
{
	for(const Ref<RewardSlot> &slot : std::exchange(_rewardItems, {}))
		slot.If([](RewardSlot &slot) { slot.Owner().DestroyNow(); });
	Prefab.If([](RewardSlot &sample) { sample.Hide(); });
	if(Prefab && Content)
		for(const CommonItem &item : gains.List()) {
			const Ref<RewardSlot> slot = Clone(Prefab, Content.Get());
			const bool isNamed = gains.NamesAll || (item.DataType != SlotDataType::Skill && item.DataType != SlotDataType::Equip);
			slot->Invalidate(item, isNamed);
			_rewardItems.push_back(slot);
		}
	GuideMessage.If([&](TavroText &text) {
		text.SetText(guide);
		text.Owner().SetActive(!guide.empty());
	});
}

} // namespace Tavro
