#include "RewardToastPopup.h"

#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Slots/ThingInfo.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(RewardToastPopup, ToastPopup, Icon)

void RewardToastPopup::Show(const std::string &iconName, const std::string &message, float duration)
{
	static Ref<RewardToastPopup> current;
	current.If([](RewardToastPopup &former) { former.ClosePopup(); });
	current = UIManager::Instance()->OpenPopup<RewardToastPopup>();
	current.If([&](RewardToastPopup &toast) {
		toast.Icon.If([&](TavroImage &icon) { icon.SetIcon(iconName); });
		toast.Invalidate(message, duration);
	});
}

void RewardToastPopup::Show(const Record<DBItem> &item, float duration)
{
	if(const auto thing = item ? ThingInfo::Find(SlotDataType::Item, item->Uid()) : std::nullopt)
		Show(thing->Icon,
		     TextDataManager::GetFormattedText("lang.common.desc.reward.get", TavroString::NumberFormat(item->CountDelta()),
		                                       thing->Name),
		     duration);
}

static std::string Amount(Key key, int64_t amount)
{
	return TextDataManager::GetFormattedText(key, TavroString::NumberFormat(amount));
}

void RewardToastPopup::Show(const Protocol::ResourceChanges &changes, float duration)
{
	for(const SlotDataType type : {SlotDataType::RedGem, SlotDataType::BlueGem, SlotDataType::Gold}) {
		const CurrencyInfo &currency = *CurrencyInfo::Find(type);
		if(const int64_t gain = currency.Gain(changes); gain > 0)
			return Show(currency.Icon, Amount("lang.toast.achievement.bluegem.get", gain), duration);
	}
}

void RewardToastPopup::ShowMedal(uint32_t changes, float duration)
{
	Show("icon_smallMedal", Amount("lang.toast.mission.medal.get", changes), duration);
}
void RewardToastPopup::ShowBlueGem(uint32_t changes, float duration)
{
	Show("icon_rewardBlueGem", Amount("lang.package.get.free.bluegem", changes), duration);
}
void RewardToastPopup::ShowRedGem(uint32_t changes, float duration)
{
	Show("icon_rewardRedGem", Amount("lang.toast.shop.package.buy.mailbox", changes), duration);
}

} // namespace Tavro
