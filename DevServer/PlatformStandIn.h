#pragma once

#include "Engine/Device/NativeBridge.h"

#include <nlohmann/json_fwd.hpp>

#include <functional>
#include <map>
#include <set>

namespace Tavro::StandIn {

/// Fakes the native side of the publisher's platform, so that a desktop can run the phone's code paths: it has one player, sells
/// every product of the tables and charges nothing.
///
///     Device::Get().SetPlatform(Platform::Android);
///     auto &platform = NativeBridge::Use<PlatformStandIn>();
///     platform.Failures["StoreV2.purchase"] = -6100311;     the player cancels the next one
class PlatformStandIn : public NativeBridge {
public:
	std::string Call(const std::string &text) override;

	// The signed-in player. Linked accounts are keyed by provider number.
	int64_t PlayerId = 1001;
	std::string Token = "stand-in", Did = "desk", ImageUrl, Country = "KR";
	std::set<int> Providers = {3};
	/// The other player in an account conflict.
	int64_t OtherPlayerId = 2002;
	bool AgreesToNotices = true, AgreesAtNight = false;
	/// Receipts that are paid but not finished, by product.
	std::map<std::string, std::string> Unfinished;

	/// The title of the maintenance notice; empty while the game is open.
	std::string Maintenance;

	/// By call name: the error code that the next such call returns.
	std::map<std::string, int> Failures;
	/// The names of all calls so far, in order: "StoreV2.purchase".
	std::vector<std::string> Asked;
	/// The last call of each name, as JSON.
	std::map<std::string, std::string> LastCalls;
	/// Called in place of the platform's exit dialog.
	std::function<void()> OnExitView;
	/// Shows a person the platform's pages and panels: a title, and buttons of which one has to be chosen by its index. While
	/// there is no such listener, each closes at once by its first button.
	std::function<void(const std::string &title, const std::vector<std::string> &buttons, std::function<void(size_t)> choose)>
	    OnView;
	/// Without a sign-in that the device remembers, the platform shows its panel for it.
	bool IsSignedIn = true;

private:
	using Json = nlohmann::json;

	/// Answers a call, which fails with this code unless it is 0.
	std::string Finish(const std::string &name, const Json &call, int failure);
	/// Handles one call, fills in `answer` and returns the result code.
	int AnswerAccount(const std::string &method, const Json &call, Json &answer);
	int AnswerStore(const std::string &method, const Json &call, Json &answer);
	int Answer(const std::string &name, const Json &call, Json &answer);
	Json Player(int64_t playerId) const;

	int _purchaseCount = 0;
};

} // namespace Tavro::StandIn
