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

/// The one road of everything that is sold for money: the store takes it and gives a receipt, the game server takes the
/// receipt and gives the goods, and only then the store hears that it is over. What breaks off in between stays at the
/// store, and `UserManager::CheckReceipt` finds it there. A purchase goes on when its screen is gone; there is one at a time.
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

	/// The player has agreed. `onFailure` runs in place of `onBought`, when he has been told why; with true he has the goods
	/// all the same.
	static void Start(const Goods &goods, OnBought onBought, Callback<bool> onFailure = {});
	/// These ask him first, and tell him when it is his.
	static void BuyGrowthPackage(const GameData::ShopGrowthPackageInfoSpec &package, Callback<> onBought);
	static void BuyMissionPass(const GameData::ShopGrowthPackageInfoSpec &pass, Callback<> onBought);

	/// The server has granted a receipt of an earlier purchase: what a shop shows may be out of date.
	static inline Event<> OnReceiptAccepted;

	/// As the store writes it; none when the store doesn't sell it. Without a store, that of the table.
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
	void PurchaseFinished(bool success);

	/// Those whom it waits for keep it alive.
	static inline std::weak_ptr<PurchaseFlow> _underWay;
	const Goods _goods;
	const OnBought _onBought;
	const Callback<bool> _onFailure;
	std::shared_ptr<Protocol::ResPackageBuy> _answer;
};

} // namespace Tavro
