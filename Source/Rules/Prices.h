#pragma once

#include "GameDataManager/Tables/GameDataManager.h"

#include <messages.h>

namespace Tavro {

// Rules of prices. A price is a list of amounts; entries of zero are ignored.

using PriceList = google::protobuf::RepeatedPtrField<GameData::Currency>;

/// The entry that a pay button shows and charges: the first, or the next if the player lacks the blue gems. Null when free.
const GameData::Currency *ChoosePrice(const PriceList &price, int64_t ownedBlueGems);
bool IsFree(const GameData::ConsumeValue &price);
/// How much of one currency a price asks for.
uint64_t GetAmount(const GameData::ConsumeValue &price, GameData::CurrencyType type);
/// A price from the configuration table, such as "config.skill.gacha"; null when it is missing.
const PriceList *GetConfigPrice(Key key);

/// What restocking a shop once more costs.
struct Restock {
	/// Null when no further restock is allowed.
	const GameData::ConsumeValue *Price = nullptr;
	int64_t Left = 0;
};
Restock GetRestock(uint32_t resetCount);

/// What the next fight in a rift costs, after so many tries.
struct RiftChallenge {
	uint32_t FreeLeft = 0;
	/// Null when it is free or has no price.
	const GameData::ConsumeValue *Price = nullptr;
};
RiftChallenge GetRiftChallenge(uint32_t tryCount);

/// The price step of auto hunting that the player's next use falls into; null when none is left.
const GameData::AutoHuntingInfoSpec *GetHuntingTier(uint32_t useCount);
/// The uses that the price steps still hold, for the list of all of them.
struct HuntingRow {
	const GameData::AutoHuntingInfoSpec *Tier;
	uint32_t Left, Max, PartyLeft, PartyMax;
};
std::vector<HuntingRow> GetHuntingRows(uint32_t useCount,
                                       const google::protobuf::RepeatedPtrField<GameData::AutoHuntingPartyInfo> &partyUses);

/// The level that the shops' titles show.
uint32_t GetShopLevel(int64_t characterLevel);
/// The record behind a product of a platform's store; 0 when unknown.
uint64_t FindProduct(std::string_view marketPid);
/// A number of gems with the bonus of a first purchase.
uint32_t GetGemAmount(const GameData::ShopGemInfoSpec &product, uint32_t gems, bool isFirst);

} // namespace Tavro
