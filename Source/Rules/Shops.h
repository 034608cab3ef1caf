#pragma once

#include "Rules/Prices.h"
#include "Rules/Records.h"

namespace Tavro {

// Rules of the shops. A record that the server has not sent reads as an empty one.

/// When a shop restocks, and how many restocks the player has paid for.
GameData::ShopResetInfo GetResetInfo(const DBSchema::DBShopInfo &shops, GameData::ShopType shop);
inline bool IsSoldIn(const DBSchema::DBShopItem &item, GameData::ShopType shop)
{
	return shop && ReadMember<GameData::ShopType>(item.ShopType()) == shop;
}
inline uint32_t GetLeft(const DBSchema::DBShopItem &item)
{
	return item.MaxCount() > item.Count() ? item.MaxCount() - item.Count() : 0;
}
/// Whether a free item is still available.
bool HasFreeItem(const Records<DBSchema::DBShopItem> &items);
/// The seconds until the list of goods should be requested again.
int64_t GetNextPoll(const DBSchema::DBShopInfo &shops);

uint32_t GetPurchaseCount(const DBSchema::DBPackageInfo &info, uint64_t packageUid);
/// When the package's purchase count resets; 0 for never. Of several entries, the last counts.
uint64_t GetResetTimestamp(const DBSchema::DBPackageInfo &info, uint64_t packageUid);
bool IsSoldOut(const GameData::ShopPackageInfoSpec &package, const DBSchema::DBPackageInfo &info);
/// For red dots. Unlike `IsSoldOut`, also true for an unlimited package once it has been bought.
bool HasReachedLimit(const GameData::ShopPackageInfoSpec &package, const DBSchema::DBPackageInfo &info);
/// What the shop lists, in the table's order. `isOffered`: whether a conditional package can be bought now; of its group
/// only the last is listed.
std::vector<const GameData::ShopPackageInfoSpec *> GetPackagesOnSale(const DBSchema::DBPackageInfo &info,
                                                                     const std::function<bool(uint64_t)> &isOffered);
/// Whether the first-purchase bonus of this product is still available.
bool HasFirstBonus(const GameData::ShopGemInfoSpec &gems, const DBSchema::DBPackageGemInfo &info);

/// The whole days that a subscription still runs; nothing when it was never bought.
std::optional<int64_t> GetDaysLeft(const DBSchema::DBPackageSubscriptionInfo &info, uint64_t productUid);
/// It can be bought again shortly before its end.
bool CanSubscribe(const GameData::ShopSubscriptionInfoSpec &product, const DBSchema::DBPackageSubscriptionInfo &info);

/// Whether the mission pass, which adds a second reward to medals, is active.
bool IsInForce(const DBSchema::DBPackageSpecialMissionInfo &pass);

/// Whether the player owns the level growth package, which adds special rewards to the general ones.
bool HasPackage(const DBSchema::DBPackageLevelGrowthInfo &info, uint32_t index);
std::vector<const GameData::ShopLevelGrowthPackageInfoSpec *> GetRows(const GameData::ShopGrowthPackageInfoSpec &package);
enum class GrowthReward { General, Special };
bool CanClaim(const GameData::ShopLevelGrowthPackageInfoSpec &row, GrowthReward reward, int64_t characterLevel,
              const DBSchema::DBPackageLevelGrowthInfo &info);

} // namespace Tavro
