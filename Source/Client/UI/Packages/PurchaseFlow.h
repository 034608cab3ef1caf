#pragma once

#include "Utils/Callback.h"

#include <optional>
#include <string>

namespace Tavro {

namespace GameData {
class ShopGrowthPackageInfoSpec;
}
namespace Protocol {
class ResPackageBuy;
}
struct StoreV2Receipt;

/// The flow of every real-money purchase: the store charges and issues a receipt, the game server redeems it and delivers the
/// goods, and only then is the purchase finished at the store. An interrupted purchase stays at the store, where
/// `UserManager::CheckReceipt` finds it. A purchase outlives its screen; only one runs at a time.
class PurchaseFlow : public std::enable_shared_from_this<PurchaseFlow> {
public:
	/// Any record of the four tables of goods.
	struct Goods {
		template <class Spec>
		requires requires(const Spec &spec) { spec.GooglePid(); }
		Goods(const Spec &spec) : Uid(spec.Uid()), Pid(spec.GooglePid()), Won(spec.Price())
		{
			if constexpr(requires { spec.IsFree(); })
				IsFree = spec.IsFree();
		}

		uint64_t Uid;
		std::string Pid;
		uint32_t Won;
		/// Free goods never see the store.
		bool IsFree = false;
	};
	/// The player's records are up to date.
	using OnBought = Callback<const Protocol::ResPackageBuy &>;

	/// Starts a confirmed purchase. On an error the player is told and `onFailure` runs in place of `onBought`; its argument is
	/// true if the goods were delivered anyway.
	static void Start(const Goods &goods, OnBought onBought, Callback<bool> onFailure = {});
	/// These ask for confirmation first, and tell the player when the goods are delivered.
	static void BuyGrowthPackage(const GameData::ShopGrowthPackageInfoSpec &package, Callback<> onBought);
	static void BuyMissionPass(const GameData::ShopGrowthPackageInfoSpec &pass, Callback<> onBought);

	/// Raised when the server has redeemed an earlier purchase's receipt: a shop's display may be out of date.
	static inline Event<> OnReceiptAccepted;

	/// The price as the store formats it, or nothing if the store doesn't sell the goods. Without a store, the table's price.
	static std::optional<std::string> PriceText(const Goods &goods);
	static std::string WonText(const Goods &goods) { return std::to_string(goods.Won) + " 원"; }
	/// Players who read Korean are told of their right to cancel.
	static bool HasRefundPolicy();

private:
	PurchaseFlow(Goods goods, OnBought onBought, Callback<bool> onFailure);

	bool UsesStore() const;
	void OnQornPurchaseComplete(const StoreV2Receipt *receipt);
	void Redeem(const std::string &proof);
	void OnPurchaseComplete(const Protocol::ResPackageBuy &answer);
	void OnDelivered();
	void PurchaseFinished(bool success);

	/// The running purchase, kept alive by its pending callbacks.
	static inline std::weak_ptr<PurchaseFlow> _underWay;
	const Goods _goods;
	const OnBought _onBought;
	const Callback<bool> _onFailure;
	std::shared_ptr<Protocol::ResPackageBuy> _answer;
	bool _isDelivered = false;
};

} // namespace Tavro
