/*
 * Checks which price is charged and what remains to be bought, for shops, restocks, rift
 * challenges, hunting and packages. Price builds the price lists, and the tests put them into
 * table rows or pass them straight to the functions. Most of the functions take the number of uses
 * so far and find the row for the next one, so the cases run from no use to beyond the last row.
 * What happens at the end differs: restocks and hunting run out, while rifts and shop levels stay
 * on their last row.
 */
#include "Rules/Prices.h"
#include "Rules/Shops.h"
#include "SampleTables.h"

#include <gmock/gmock.h>

using namespace Tavro;
using namespace Tavro::GameData;
using testing::ElementsAre;

namespace {

// Keeps the entries in the given order, which matters because the first price that asks for
// something is preferred.
ConsumeValue Price(std::initializer_list<std::pair<CurrencyType, uint32_t>> entries)
{
	ConsumeValue price;
	for(const auto &[type, value] : entries) {
		Currency &entry = *price.AddCurrencies();
		entry.SetType(type);
		entry.SetValue(value);
	}
	return price;
}

} // namespace

TEST(Prices, ChargeWhatThePlayerHas)
{
	// Entries of 0 are skipped, and with none left the price is free. Blue gems are charged if the
	// player has the full 100; with 99 the red gems take their place.
	const struct {
		ConsumeValue price;
		int64_t blueGems;
		CurrencyType type;
	} cases[] = {
	    {Price({}), 0, Currency_None},
	    {Price({{Currency_Gold, 0}}), 0, Currency_None},
	    {Price({{Currency_Gold, 0}, {Currency_Mithril, 5}, {Currency_Gold, 5}}), 0, Currency_Mithril},
	    {Price({{Currency_BlueGem, 100}, {Currency_RedGem, 100}}), 100, Currency_BlueGem},
	    {Price({{Currency_BlueGem, 100}, {Currency_RedGem, 100}}), 99, Currency_RedGem},
	    // With nothing in their place blue gems stay on the button.
	    {Price({{Currency_BlueGem, 100}, {Currency_RedGem, 0}}), 99, Currency_BlueGem},
	};
	for(const auto &[price, blueGems, type] : cases) {
		const Currency *choice = ChoosePrice(price.Currencies(), blueGems);
		EXPECT_EQ(choice ? choice->Type() : Currency_None, type);
		EXPECT_EQ(IsFree(price), type == Currency_None);
	}
	// Entries of the same currency are added up: 7 + 8 = 15.
	EXPECT_EQ(GetAmount(Price({{Currency_Gold, 7}, {Currency_RedGem, 1}, {Currency_Gold, 8}}), Currency_Gold), 15u);
}

TEST(Prices, RestocksRunOut)
{
	SampleTables tables;
	// Row 3 is added before row 2, so the price after one restock shows that the number in the key
	// decides, not the order of adding.
	for(const uint32_t n : {1, 3, 2})
		*tables.Add<ShopResetInfoSpec>("shop_reset." + std::to_string(n)).MutableConsumeValue() = Price({{Currency_Gold, n}});
	EXPECT_EQ(GetRestock(1).Left, 2);
	EXPECT_EQ(GetAmount(*GetRestock(1).Price, Currency_Gold), 2u);
	EXPECT_EQ(GetRestock(3).Price, nullptr);
	// The rest isn't held at 0: three restocks less five used gives -2.
	EXPECT_EQ(GetRestock(5).Left, -2);
}

TEST(Prices, OfRiftsFollowTheTries)
{
	SampleTables tables;
	EXPECT_EQ(GetRiftChallenge(0).Price, nullptr);
	const auto add = [&tables](std::string_view key, uint32_t count, bool isFree) {
		RiftCostInfoSpec &cost = tables.Add<RiftCostInfoSpec>(key);
		cost.SetCount(count);
		cost.SetIsFree(isFree);
		*cost.MutableCost() = Price({{Currency_Gold, 10 * count}});
	};
	add("rift.free", 2, true);
	add("rift.3", 3, false);
	add("rift.4", 4, false);
	std::vector<uint64_t> prices;
	for(const uint32_t tries : {0, 1, 2, 3, 4, 50}) {
		const RiftChallenge challenge = GetRiftChallenge(tries);
		// Puts free tries and gold prices into one list. The price is read only when no free try
		// is left.
		prices.push_back(challenge.FreeLeft ? challenge.FreeLeft : GetAmount(*challenge.Price, Currency_Gold));
	}
	// Two tries are free, the third costs 30 and the fourth 40. Every later one keeps the last
	// price.
	EXPECT_THAT(prices, ElementsAre(2, 1, 30, 40, 40, 40));
}

TEST(Prices, OfHuntingRiseInSteps)
{
	SampleTables tables;
	// The personal counts are running totals, so the tiers hold 3, 2 and 5 uses. The party counts
	// stand for each tier alone.
	for(const uint32_t count : {3, 5, 10}) {
		AutoHuntingInfoSpec &tier = tables.Add<AutoHuntingInfoSpec>("hunt." + std::to_string(count));
		tier.SetPersonalUseCount(count);
		tier.SetPartyUseCount(2);
	}
	google::protobuf::RepeatedPtrField<AutoHuntingPartyInfo> partyUses;
	partyUses.Add()->SetCount(3);
	partyUses.Add()->SetCount(1);

	EXPECT_EQ(GetHuntingTier(4)->PersonalUseCount(), 5u);
	// Ten uses fill the last tier, so no tier is left.
	EXPECT_EQ(GetHuntingTier(10), nullptr);
	std::string rows;
	for(const HuntingRow &row : GetHuntingRows(4, partyUses))
		rows += TavroString::Format("{0}/{1} {2}/{3}, ", row.Left, row.Max, row.PartyLeft, row.PartyMax);
	// Four personal uses empty the first tier and take one from the second. The party's 3 uses
	// exceed the 2 of the first tier, where the rest stops at 0.
	EXPECT_EQ(rows, "0/3 0/2, 1/2 1/2, 5/5 2/2, ");
}

TEST(Prices, OfTheShop)
{
	SampleTables tables;
	EXPECT_EQ(GetShopLevel(10), 0u);
	for(const uint32_t level : {1, 2}) {
		ShopLevelInfoSpec &step = tables.Add<ShopLevelInfoSpec>("shop_level." + std::to_string(level));
		step.SetShopLevel(level);
		step.SetMaxCharacterLevel(20 * level);
	}
	// A step includes its highest character level, so 20 is still step 1 and 21 is step 2. Beyond
	// the last step the level stays at 2.
	EXPECT_THAT((std::vector{GetShopLevel(20), GetShopLevel(21), GetShopLevel(99)}), ElementsAre(1, 2, 2));

	ShopGemInfoSpec &gems = tables.Add<ShopGemInfoSpec>("gem.1");
	gems.SetFirstBonus(0.5f);
	gems.SetGooglePid("gem_1");
	tables.Add<ShopSubscriptionInfoSpec>("month.1").SetApplePid("month_1");
	// The first purchase adds half of 120, which makes 180.
	EXPECT_EQ(GetGemAmount(gems, 120, true), 180u);
	EXPECT_EQ(GetGemAmount(gems, 120, false), 120u);
	EXPECT_EQ(FindProduct("gem_1"), "gem.1"_uid);
	EXPECT_EQ(FindProduct("month_1"), "month.1"_uid);
	EXPECT_EQ(FindProduct("GEM_1"), 0u);
	// Both products have one store id left unset, and an empty id must not find them.
	EXPECT_EQ(FindProduct(""), 0u);
}

TEST(Packages, AreListedWhileTheyCanBeBoughtOrWillBeAgain)
{
	SampleTables tables;
	DBSchema::DBPackageInfo bought;
	// Adds a package that can be bought once, together with its count of purchases. A group makes
	// it depend on a condition. The row is returned so that a case can change it further.
	const auto add = [&](std::string_view key, uint32_t count, const std::string &group = "") -> ShopPackageInfoSpec & {
		auto &package = tables.Add<ShopPackageInfoSpec>(key);
		package.SetName(std::string(key));
		package.SetIsActive(true);
		package.SetLimitCount(1);
		package.SetConditionGroup(group);
		package.SetOpenType(group.empty() ? PackageOpenType_Period : PackageOpenType_Condition);
		auto &state = *bought.AddPackagePurchaseCounts();
		state.SetUid(package.Uid());
		state.SetCnt(count);
		return package;
	};
	add("new", 0);
	add("inactive", 0).SetIsActive(false);
	add("sold", 1);
	// Its limit is used up like that of "sold", but it will be reset, so it stays on the list.
	add("weekly", 1).SetResetType(ResetType_Weekly);
	add("early", 0, "levels");
	add("other", 0, "chapters");
	add("late", 0, "levels");
	add("closed", 0, "levels");
	std::vector<std::string> names;
	// Of the group "levels" only one package is shown, the last whose condition is met. "closed"
	// is refused here, so "late" takes the place of "early". The group "chapters" is judged
	// separately.
	for(const auto *package : GetPackagesOnSale(bought, [](uint64_t uid) { return uid != "closed"_uid; }))
		names.push_back(package->Name());
	EXPECT_THAT(names, ElementsAre("new", "weekly", "other", "late"));
}
