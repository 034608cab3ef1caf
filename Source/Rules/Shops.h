#pragma once

#include "Rules/Prices.h"
#include "Rules/Records.h"

namespace Tavro {

// What the shops know about a character. A record that never came reads as an empty one.

/// When a shop is filled again, and how often the player has paid for that.
GameData::ShopResetInfo GetResetInfo(const DBSchema::DBShopInfo &shops, GameData::ShopType shop);
inline bool IsSoldIn(const DBSchema::DBShopItem &item, GameData::ShopType shop)
{
	return shop && ReadMember<GameData::ShopType>(item.ShopType()) == shop;
}
inline uint32_t GetLeft(const DBSchema::DBShopItem &item)
{
	return item.MaxCount() > item.Count() ? item.MaxCount() - item.Count() : 0;
}
/// Something costs nothing and is still there.
bool HasFreeItem(const Records<DBSchema::DBShopItem> &items);
/// The seconds until the list of goods is worth asking for again.
int64_t GetNextPoll(const DBSchema::DBShopInfo &shops);

uint32_t GetPurchaseCount(const DBSchema::DBPackageInfo &info, uint64_t packageUid);
/// When that count begins anew; 0 for never. Of several entries, the last counts.
uint64_t GetResetTimestamp(const DBSchema::DBPackageInfo &info, uint64_t packageUid);
bool IsSoldOut(const GameData::ShopPackageInfoSpec &package, const DBSchema::DBPackageInfo &info);
/// For red dots. Unlike `IsSoldOut`, also true for an unlimited package once it has been bought.
bool HasReachedLimit(const GameData::ShopPackageInfoSpec &package, const DBSchema::DBPackageInfo &info);
/// What the shop lists, in the table's order. `isOffered`: whether a conditional package can be bought now; of its group
/// only the last is listed.
std::vector<const GameData::ShopPackageInfoSpec *> GetPackagesOnSale(const DBSchema::DBPackageInfo &info,
                                                                     const std::function<bool(uint64_t)> &isOffered);
/// The first purchase of these gems brings more.
bool HasFirstBonus(const GameData::ShopGemInfoSpec &gems, const DBSchema::DBPackageGemInfo &info);

/// The whole days that a subscription still runs; nothing when it was never bought.
std::optional<int64_t> GetDaysLeft(const DBSchema::DBPackageSubscriptionInfo &info, uint64_t productUid);
/// It can be bought again shortly before its end.
bool CanSubscribe(const GameData::ShopSubscriptionInfoSpec &product, const DBSchema::DBPackageSubscriptionInfo &info);

/// The pass with which medals earn a second reward.
bool IsInForce(const DBSchema::DBPackageSpecialMissionInfo &pass);

/// Rewards for growing: everybody gets the general ones, the special ones come with a package.
bool HasPackage(const DBSchema::DBPackageLevelGrowthInfo &info, uint32_t index);
std::vector<const GameData::ShopLevelGrowthPackageInfoSpec *> GetRows(const GameData::ShopGrowthPackageInfoSpec &package);
enum class GrowthReward { General, Special };
bool CanClaim(const GameData::ShopLevelGrowthPackageInfoSpec &row, GrowthReward reward, int64_t characterLevel,
              const DBSchema::DBPackageLevelGrowthInfo &info);

} // namespace Tavro
