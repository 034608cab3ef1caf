#pragma once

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
	/// A phone that is none.
	static bool IsEmulator() { return false; }
	/// Counts a milestone, by its name.
	static void SendEvent(std::string_view) {}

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
