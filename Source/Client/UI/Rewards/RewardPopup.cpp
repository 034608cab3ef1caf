/*
 * Fills a list with one slot for each thing gained, currencies first and then the records kind by
 * kind. Invalidate starts by clearing the rows, whereas HandleResourceChanges only appends, so a
 * call from outside adds to what is already there.
 */
#include "RewardPopup.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/ThingInfo.h"

namespace Tavro {

DESCRIBE(RewardPopup, TavroPopup, Content, Prefab, GuideMessage)

void RewardPopup::Invalidate(const Gains &gains, const std::string &guide)
{
	_rewardItems.Clear(Prefab);
	if(gains.Changes)
		HandleResourceChanges(*gains.Changes);
	// A record marked "delete" gets no slot; the mark decides, not a count.
	const auto add = [this](const auto &records, bool showName) {
		for(const auto *record : records)
			if(!HasProc(*record, "delete"))
				Fill(_rewardItems.Add(Prefab, Content), CommonItem(*record), showName);
	};
	add(gains.Skills, gains.NamesAll);
	add(gains.Equips, gains.NamesAll);
	add(gains.Relics, true);
	add(gains.Antiques, true);
	add(gains.Items, true);
	add(gains.RiftStones, false);
	add(gains.BindingStones, false);
	SetText(GuideMessage, guide);
	SetActive(GuideMessage, !guide.empty());
}

void RewardPopup::HandleResourceChanges(const Protocol::ResourceChanges &changes)
{
	// Experience gets no slot here, although Gains::List does not leave it out.
	for(const CurrencyInfo &currency : CurrencyInfo::All())
		if(const int64_t gain = currency.Gain(changes); gain > 0 && currency.DataType != SlotDataType::Exp)
			Fill(_rewardItems.Add(Prefab, Content), CommonItem(currency.DataType, 0, gain));
}

} // namespace Tavro
