#pragma once

#include "Engine/Time/Routine.h"
#include "Utils/Callback.h"

#include <chrono>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// A purchase that the player has paid for at the store of the device.
struct StoreV2Receipt {
	struct {
		/// As the store calls it.
		std::string marketPid;
	} product;
	/// The proof, for the game server.
	std::string bypassInfo;
};

/// The publisher's platform: purchases, notices while the game is closed, and the count of milestones. It exists on phones
/// only; elsewhere there is nothing to restore, nothing to show and nobody who counts.
class QornSDKManager {
public:
	/// Prepares it, in the player's language.
	static Routine InitializeAsync(std::string /*gameLanguage*/) { co_return; }
	static void ChangeLanguage(std::string_view /*gameLanguage*/) {}
	/// The game server that the player has chosen.
	static void SetServerId(std::string_view) {}
	/// Whether the game is closed for repairs; the platform tells the player.
	static void CheckMaintenance(Callback<bool> callback, Callback<> /*onError*/) { callback(false); }
	/// A phone that is none.
	static bool IsEmulator() { return false; }
	/// Counts a milestone, by its name.
	static void SendEvent(std::string_view) {}

	// Signing in by itself. Who nobody is, has the id 0.
	static int64_t PlayerId() { return 0; }
	static std::string PlayerToken() { return {}; }
	static std::string Did() { return {}; }
	static void AutoSignIn(Callback<bool> callback) { callback(false); }
	static void SignOut(Callback<bool> callback) { callback(false); }
	/// The page on which a player asks for help.
	static void ShowInquiry(Callback<bool> callback) { callback(false); }

	/// The store of the device, with its prices.
	static Routine ConnectMarket() { co_return; }
	/// The purchases that were paid for and never finished.
	static void Restore(Callback<const std::vector<StoreV2Receipt> &> callback) { callback({}); }
	/// The player has got these products.
	static void MultiPurchaseFinished(const std::vector<std::string> & /*marketPids*/, Callback<bool> callback)
	{
		callback(true);
	}

	/// The reminder to come back, a day from now.
	static void Register24LocalPush(std::string_view /*title*/, std::string_view /*message*/) {}
	static void Unregister24LocalPush() {}
	static void RegisterExploreLocalPush(std::string_view /*title*/, std::string_view /*message*/, std::chrono::seconds /*after*/)
	{
	}
	static void UnregisterExploreLocalPush() {}
};

} // namespace Tavro
