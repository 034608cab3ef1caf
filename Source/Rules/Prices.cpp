/*
 * Works out what the player has to pay, how many uses are left and which product is meant, from
 * price lists and data tables. Prices are returned as pointers into the caller's list or the
 * tables, so they are valid only as long as their source. The functions for rifts, auto hunting
 * and shop levels walk their tables from front to back and rely on the rows being in ascending
 * order. Running counts are widened to 64 bits before they are added or subtracted.
 */
#include "Rules/Prices.h"

#include "Utils/Trunc.h"

#include <algorithm>

namespace Tavro {

using namespace GameData;

const Currency *ChoosePrice(const PriceList &price, int64_t ownedBlueGems)
{
	const Currency *choice = nullptr;
	for(const Currency &entry : price) {
		// Entries of zero and types outside this range of the enumeration can't be charged by a
		// pay button.
		if(!entry.Value() || entry.Type() < Currency_Gold || entry.Type() > Currency_SoulStone)
			continue;
		// The entry is kept before it is tested, so a price in blue gems that the player can't
		// afford is still returned when nothing follows it. With 50 blue gems and then 200 gold, a
		// player with 30 blue gems gets the gold entry. Other currencies are accepted without a
		// look at what is owned.
		choice = &entry;
		if(entry.Type() != Currency_BlueGem || entry.Value() <= ownedBlueGems)
			break;
	}
	return choice;
}

bool IsFree(const ConsumeValue &price)
{
	// An empty list is free too.
	return std::all_of(price.Currencies().begin(), price.Currencies().end(),
	                   [](const Currency &entry) { return !entry.Value(); });
}

uint64_t GetAmount(const ConsumeValue &price, CurrencyType type)
{
	uint64_t amount = 0;
	for(const Currency &entry : price.Currencies())
		if(entry.Type() == type)
			amount += entry.Value();
	return amount;
}

const PriceList *GetConfigPrice(Key key)
{
	const ConfigInfoSpec *config = GameDataManager::GetConfig(key);
	// The kind of value is checked first, because a configuration entry may hold something other
	// than a price.
	return config && config->Value().Type() == VT_CONSUME ? &config->Value().ConsumeValue() : nullptr;
}

Restock GetRestock(uint32_t resetCount)
{
	Restock restock;
	// Signed arithmetic lets this go below zero, instead of wrapping, when there were more resets
	// than rows.
	restock.Left = static_cast<int64_t>(GameDataManager::GetDataList<ShopResetInfoSpec>().size()) - resetCount;
	// Rows are numbered from 1, so after 2 resets the price is in row 3. With 5 rows, 3 restocks
	// are left then.
	const auto *next = GameDataManager::GetData<ShopResetInfoSpec>(UidOf("shop_reset.", resetCount + uint64_t{1}));
	if(next && restock.Left > 0)
		restock.Price = &next->ConsumeValue();
	return restock;
}

RiftChallenge GetRiftChallenge(uint32_t tryCount)
{
	uint32_t free = 0;
	const RiftCostInfoSpec *last = nullptr, *next = nullptr;
	for(const auto *cost : GameDataManager::GetDataList<RiftCostInfoSpec>()) {
		// The last free row gives the number of free tries. If rows 1 and 2 are free, one earlier
		// try leaves 1 free, and two earlier tries lead to the price of row 3.
		if(cost->IsFree())
			free = cost->Count();
		if(cost->Count() == tryCount + uint64_t{1})
			next = cost;
		last = cost;
	}
	if(tryCount < free)
		return {free - tryCount, nullptr};
	// Tries beyond the table cost what its last line says.
	const RiftCostInfoSpec *cost = next ? next : last;
	return {0, cost ? &cost->Cost() : nullptr};
}

const AutoHuntingInfoSpec *GetHuntingTier(uint32_t useCount)
{
	// The limits are cumulative. With limits of 3 and 10, the fourth use, at a use count of 3,
	// falls into the second step.
	for(const auto *tier : GameDataManager::GetDataList<AutoHuntingInfoSpec>())
		if(tier->PersonalUseCount() > useCount)
			return tier;
	return nullptr;
}

std::vector<HuntingRow> GetHuntingRows(uint32_t useCount,
                                       const google::protobuf::RepeatedPtrField<AutoHuntingPartyInfo> &partyUses)
{
	std::vector<HuntingRow> rows;
	int64_t before = 0;
	for(const auto *tier : GameDataManager::GetDataList<AutoHuntingInfoSpec>()) {
		// The table counts the uses of all steps up to this one.
		const int64_t end = std::max<int64_t>(tier->PersonalUseCount(), before);
		// Party uses are matched to steps by position; a step without an entry counts as unused.
		const auto i = static_cast<int>(rows.size());
		const int64_t partyUsed = i < partyUses.size() ? partyUses[i].Count() : 0;
		// With limits of 3 and 10 and 5 uses, the first row has 0 of 3 left and the second 5 of 7.
		// The clamp needs an upper bound of at least 0, which holds because the end is never below
		// the previous one.
		const auto left = std::clamp<int64_t>(end - useCount, 0, end - before);
		const auto partyLeft = std::max<int64_t>(tier->PartyUseCount() - partyUsed, 0);
		rows.push_back({tier, static_cast<uint32_t>(left), static_cast<uint32_t>(end - before), static_cast<uint32_t>(partyLeft),
		                tier->PartyUseCount()});
		before = end;
	}
	return rows;
}

uint32_t GetShopLevel(int64_t characterLevel)
{
	uint32_t level = 0;
	for(const auto *step : GameDataManager::GetDataList<ShopLevelInfoSpec>()) {
		// The level is set before the test, so characters beyond the last step keep that step's
		// level. An empty table gives 0.
		level = step->ShopLevel();
		if(step->MaxCharacterLevel() >= characterLevel)
			break;
	}
	return level;
}

namespace {

template <class T> uint64_t FindProductIn(std::string_view marketPid)
{
	for(const T *product : GameDataManager::GetDataList<T>())
		if(product->ApplePid() == marketPid || product->GooglePid() == marketPid)
			return product->Uid();
	return 0;
}

} // namespace

uint64_t FindProduct(std::string_view marketPid)
{
	// Products may lack an id for a store, and an empty search would match the first of them.
	if(marketPid.empty())
		return 0;
	// The tables are tried in turn, each only if those before it had no match.
	uint64_t uid = FindProductIn<ShopGemInfoSpec>(marketPid);
	uid = uid ? uid : FindProductIn<ShopPackageInfoSpec>(marketPid);
	uid = uid ? uid : FindProductIn<ShopSubscriptionInfoSpec>(marketPid);
	return uid ? uid : FindProductIn<ShopGrowthPackageInfoSpec>(marketPid);
}

uint32_t GetGemAmount(const ShopGemInfoSpec &product, uint32_t gems, bool isFirst)
{
	// The bonus is a fraction: 0.5 turns 100 gems into 150. Negative values count as none.
	const float bonus = isFirst && product.FirstBonus() > 0 ? product.FirstBonus() : 0;
	return TruncTo<uint32_t>((1 + bonus) * static_cast<float>(gems));
}

} // namespace Tavro
