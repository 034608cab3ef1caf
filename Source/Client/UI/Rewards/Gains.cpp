/*
 * Decides whether an answer brought anything worth showing, and lays it out as a flat list of
 * things. HasReward asks after five currencies only, while List goes through all of them, so a
 * gain in any other currency is listed but does not count as a reward by itself.
 */
#include "Gains.h"

#include "Client/UI/Slots/ThingInfo.h"

#include <protocol.pb.h>

namespace Tavro {

bool Gains::HasResourceChanges() const
{
	return Changes && std::ranges::any_of(std::array{SlotDataType::Gold, SlotDataType::RedGem, SlotDataType::BlueGem,
	                                                 SlotDataType::AncientCoin, SlotDataType::Exp},
	                                      [this](SlotDataType type) { return CurrencyInfo::Find(type)->Gain(*Changes) > 0; });
}

bool Gains::HasReward() const
{
	// Such records may also tell of something used up, so only a positive CountDelta counts; a
	// skill or a piece of equipment counts by its mere presence.
	const auto hasMore = [](const auto &records) {
		return std::ranges::any_of(records, [](const auto *record) { return record->CountDelta() > 0; });
	};
	return HasResourceChanges() || !Skills.empty() || !Equips.empty() || hasMore(Relics) || hasMore(Items) || hasMore(Antiques) ||
	       hasMore(RiftStones) || hasMore(BindingStones);
}

std::vector<CommonItem> Gains::List() const
{
	std::vector<CommonItem> list;
	if(Changes)
		for(const CurrencyInfo &currency : CurrencyInfo::All())
			if(const int64_t gain = currency.Gain(*Changes); gain > 0)
				list.emplace_back(currency.DataType, 0, gain);
	const auto add = [&list](const auto &records) {
		for(const auto *record : records)
			if(const auto gain = GetGain(*record)) {
				// Every binding stone counts for itself.
				const bool isStone = std::is_same_v<decltype(record), const DBBindingStone *>;
				CommonItem item(*record);
				// A gain of 3 gives three entries of count 1 for binding stones, but one entry of
				// count 3 for anything else.
				item.Count = isStone ? 1 : *gain;
				list.insert(list.end(), isStone ? size_t(*gain) : 1, item);
			}
	};
	add(Skills);
	add(Equips);
	add(Relics);
	add(Items);
	add(Antiques);
	add(RiftStones);
	add(BindingStones);
	return list;
}

} // namespace Tavro
