/*
 * Turns a gain into an icon and one line of text for a toast. Each fill chooses an icon and a
 * localized message and passes them to `Show`, which sets the picture and leaves the text and
 * duration to the base toast. Two fills can find nothing to tell, and these end in `ClosePopup`
 * instead.
 */
#include "RewardToastPopup.h"

#include "Client/Managers/ResourceManager.h"
#include "Client/UI/Slots/ThingInfo.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(RewardToastPopup, ToastPopup, Icon)

void RewardToastPopup::ClosePopup()
{
	ResourceManager::Destroy(Owner());
}

void RewardToastPopup::Show(const std::string &iconName, const std::string &message, float duration)
{
	// A template without an icon still shows its message.
	Icon.If([&](TavroImage &icon) { icon.SetIcon(iconName); });
	ToastPopup::Invalidate(message, duration);
}

void RewardToastPopup::Invalidate(const DBItem &item, float duration)
{
	const auto thing = ThingInfo::Find(SlotDataType::Item, item.Uid());
	if(!thing)
		return ClosePopup();
	Show(thing->Icon,
	     TextDataManager::GetFormattedText("lang.common.desc.reward.get", TavroString::NumberFormat(item.CountDelta()),
	                                       thing->Name),
	     duration);
}

static std::string Amount(Key key, int64_t amount)
{
	return TextDataManager::GetFormattedText(key, TavroString::NumberFormat(amount));
}

void RewardToastPopup::Invalidate(const Protocol::ResourceChanges &changes, float duration)
{
	// The order is the priority, since the first gain returns: with 5 red gems and 1000 gold, only
	// the red gems are told of. Zero or negative amounts are passed over.
	for(const SlotDataType type : {SlotDataType::RedGem, SlotDataType::BlueGem, SlotDataType::Gold}) {
		const CurrencyInfo &currency = *CurrencyInfo::Find(type);
		if(const int64_t gain = currency.Gain(changes); gain > 0)
			return Show(currency.Icon, Amount("lang.toast.achievement.bluegem.get", gain), duration);
	}
	ClosePopup();
}

void RewardToastPopup::InvalidateMedal(uint32_t changes, float duration)
{
	Show("icon_smallMedal", Amount("lang.toast.mission.medal.get", changes), duration);
}
void RewardToastPopup::InvalidateBlueGem(uint32_t changes, float duration)
{
	Show("icon_rewardBlueGem", Amount("lang.package.get.free.bluegem", changes), duration);
}
void RewardToastPopup::InvalidateRedGem(uint32_t changes, float duration)
{
	// Built in two steps: the amount fills the gem phrase, and that phrase fills the placeholder
	// of the mailbox message.
	const std::string gems = TextDataManager::GetFormattedText("lang.package.gemshop.redgem", changes);
	Show("icon_rewardRedGem", TextDataManager::GetFormattedText("lang.toast.shop.package.buy.mailbox", gems), duration);
}

} // namespace Tavro
