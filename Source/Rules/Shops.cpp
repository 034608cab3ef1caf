/*
 * Compares what the player has bought, claimed and reset with the product tables, to tell what is
 * on sale, free, sold out or claimable. Purchase entries are searched by product uid, and a
 * missing entry means that nothing was bought. Packages pass a filter for each one and then a
 * second pass that thins out groups, since the latter needs the complete list. Questions about
 * time compare UTC milliseconds with the clock at the moment of the call. The records are only
 * read, so the caller must refresh them after a purchase.
 */
#include "Rules/Shops.h"

#include "Utils/Find.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;
using namespace std::chrono_literals;

namespace {

/// The entry of a product; null when the player never bought it.
template <class L> auto FindProduct(const L &entries, uint64_t uid) -> decltype(&entries[0])
{
	// The pointer refers into the record's own list, so it must not be kept after the record
	// changes.
	for(const auto &entry : entries)
		if(entry.Uid() == uid)
			return &entry;
	return nullptr;
}

} // namespace

ShopResetInfo GetResetInfo(const DBShopInfo &shops, ShopType shop)
{
	for(const ShopResetInfo &info : shops.ResetInfo())
		if(info.ShopType() == shop)
			return info;
	return {};
}

bool HasFreeItem(const Records<DBShopItem> &items)
{
	return std::any_of(items.begin(), items.end(), [](const DBShopItem *item) {
		// An item with nothing left skips the lookup, and a product without a data row is not
		// free.
		const auto *spec = GetLeft(*item) ? GameDataManager::GetData<ShopInfoSpec>(item->Uid()) : nullptr;
		return spec && IsFree(spec->ConsumeValue());
	});
}

int64_t GetNextPoll(const DBShopInfo &shops)
{
	const uint64_t restock = GetResetInfo(shops, Shop_Market).ResetTimestamp(), now = TavroTime::UtcNowULong();
	// The result is in seconds. The division drops the fraction, and the added second puts the
	// poll after the restock: 2500 ms give 3. The comparison also keeps the unsigned subtraction
	// from wrapping. With no restock ahead the wait is ten minutes.
	return restock >= now ? std::chrono::milliseconds(restock - now) / 1s + 1 : 600;
}

uint32_t GetPurchaseCount(const DBPackageInfo &info, uint64_t packageUid)
{
	const auto *entry = FindProduct(info.PackagePurchaseCounts(), packageUid);
	return entry ? entry->Cnt() : 0;
}

uint64_t GetResetTimestamp(const DBPackageInfo &info, uint64_t packageUid)
{
	uint64_t last = 0;
	for(const PackageProductReset &entry : info.PackageResetTimestamps())
		if(entry.Uid() == packageUid)
			last = entry.Rt();
	return last;
}

bool IsSoldOut(const ShopPackageInfoSpec &package, const DBPackageInfo &info)
{
	// A limit of 0 means unlimited here.
	return package.LimitCount() && GetPurchaseCount(info, package.Uid()) >= package.LimitCount();
}

bool HasReachedLimit(const ShopPackageInfoSpec &package, const DBPackageInfo &info)
{
	const auto *entry = FindProduct(info.PackagePurchaseCounts(), package.Uid());
	// Unlike in IsSoldOut, a limit of 0 is not exempt: it is reached as soon as the package has an
	// entry.
	return entry && entry->Cnt() >= package.LimitCount();
}

std::vector<const ShopPackageInfoSpec *> GetPackagesOnSale(const DBPackageInfo &info,
                                                           const std::function<bool(uint64_t)> &isOffered)
{
	auto listed = GameDataManager::GetDataList<ShopPackageInfoSpec>([&](const ShopPackageInfoSpec &package) {
		if(!package.IsActive())
			return false;
		if(package.OpenType() == PackageOpenType_Condition)
			return isOffered(package.Uid());
		// A package that resets stays listed when it is bought out, since it can be bought again
		// later. Others disappear at their limit.
		return package.ResetType() || GetPurchaseCount(info, package.Uid()) < package.LimitCount();
	});
	std::map<std::string, const ShopPackageInfoSpec *> lastOfGroup;
	// This pass settles which groups are thinned out: those with at least one listed package that
	// depends on a condition.
	for(const ShopPackageInfoSpec *package : listed)
		if(package->OpenType() == PackageOpenType_Condition && !package->ConditionGroup().empty())
			lastOfGroup[package->ConditionGroup()] = package;
	// Now any package of such a group may take the place, with or without a condition. If A and B
	// have a condition and C, the last in the table, has none, only C stays. Both passes are
	// needed, as C could also come first.
	for(const ShopPackageInfoSpec *package : listed)
		if(lastOfGroup.contains(package->ConditionGroup()))
			lastOfGroup[package->ConditionGroup()] = package;
	std::erase_if(listed, [&](const ShopPackageInfoSpec *package) {
		// Packages outside these groups are kept. The test for the key comes first, so the
		// brackets don't insert anything.
		return lastOfGroup.contains(package->ConditionGroup()) && lastOfGroup[package->ConditionGroup()] != package;
	});
	return listed;
}

bool HasFirstBonus(const ShopGemInfoSpec &gems, const DBPackageGemInfo &info)
{
	return !gems.IsFree() && gems.FirstBonus() > 0 && !Contains(info.GemPackageFirst(), gems.Uid());
}

std::optional<int64_t> GetDaysLeft(const DBPackageSubscriptionInfo &info, uint64_t productUid)
{
	const auto *entry = FindProduct(info.SubscriptionInfo(), productUid);
	if(!entry || !entry->Et())
		return std::nullopt;
	// The cast turns the wrapped difference of an expired subscription into a negative number.
	// Division truncates towards zero: 36 hours left give 1, 36 hours past give -1, and anything
	// within a day of the end gives 0.
	return std::chrono::milliseconds(static_cast<int64_t>(entry->Et() - TavroTime::UtcNowULong())) / 24h;
}

bool CanSubscribe(const ShopSubscriptionInfoSpec &product, const DBPackageSubscriptionInfo &info)
{
	const auto left = GetDaysLeft(info, product.Uid());
	// Renewal opens once a full day or more has been used up: of 30 days, 28 left allow it and 29
	// don't.
	return !left || *left < int64_t{product.DurationDay()} - 1;
}

bool IsInForce(const DBPackageSpecialMissionInfo &pass)
{
	const uint64_t now = TavroTime::UtcNowULong();
	return pass.StartTimestamp() < now && now < pass.EndTimestamp();
}

bool HasPackage(const DBPackageLevelGrowthInfo &info, uint32_t index)
{
	// The order must match the index in the package table. An index past the end counts as not
	// owned.
	const bool owned[] = {info.HasPackage(), info.HasPackage1(), info.HasPackage2(), info.HasPackage3(), info.HasPackage4()};
	return index < std::size(owned) && owned[index];
}

std::vector<const ShopLevelGrowthPackageInfoSpec *> GetRows(const ShopGrowthPackageInfoSpec &package)
{
	return GameDataManager::GetDataList<ShopLevelGrowthPackageInfoSpec>(
	    [&package](const ShopLevelGrowthPackageInfoSpec &row) { return row.GrowthPackageUid() == package.Uid(); });
}

bool CanClaim(const ShopLevelGrowthPackageInfoSpec &row, GrowthReward reward, int64_t characterLevel,
              const DBPackageLevelGrowthInfo &info)
{
	if(characterLevel < row.Level())
		return false;
	// The general reward needs the level but no purchase. The two kinds are recorded in separate
	// lists, so claiming one leaves the other open.
	if(reward == GrowthReward::General)
		return !Contains(info.RewardUids(), row.Uid());
	const auto *package = GameDataManager::GetData<ShopGrowthPackageInfoSpec>(row.GrowthPackageUid());
	// A row may have no special reward, which a uid of 0 marks.
	return package && row.SpecialRewardItemUid() && HasPackage(info, package->Index()) &&
	       !Contains(info.SpecialRewardUids(), row.Uid());
}

} // namespace Tavro
