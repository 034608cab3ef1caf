#pragma once

#include "Engine/Device/NativeBridge.h"

#include <nlohmann/json_fwd.hpp>

#include <functional>
#include <map>
#include <set>

namespace Tavro::StandIn {

/// Plays the native side of the publisher's platform, so that a desktop can take the roads of a phone: it knows one player,
/// sells everything in the tables, shows no page and takes no money.
///
///     Device::Get().SetPlatform(Platform::Android);
///     auto &platform = NativeBridge::Use<PlatformStandIn>();
///     platform.Failures["StoreV2.purchase"] = -6100311;     the player cancels the next one
class PlatformStandIn : public NativeBridge {
public:
	std::string Call(const std::string &text) override;

	// The player. His links go by the numbers of their providers.
	int64_t PlayerId = 1001;
	std::string Token = "stand-in", Did = "desk", ImageUrl, Country = "KR";
	std::set<int> Providers = {3};
	/// Whom a conflict is with.
	int64_t OtherPlayerId = 2002;
	bool AgreesToNotices = true, AgreesAtNight = false;
	/// The receipts that are paid for and not finished, by their products.
	std::map<std::string, std::string> Unfinished;

	/// The title of the maintenance notice; empty while the game is open.
	std::string Maintenance;

	/// The code with which the next call of this name ends.
	std::map<std::string, int> Failures;
	/// Of every call, in their order: "StoreV2.purchase".
	std::vector<std::string> Asked;
	/// The last call of each name, as JSON.
	std::map<std::string, std::string> LastCalls;
	/// Stands for the view that asks whether the player wants to leave.
	std::function<void()> OnExitView;

private:
	using Json = nlohmann::json;

	/// Does what is asked and fills in what it brings; gives the code of the result.
	int AnswerAccount(const std::string &method, const Json &call, Json &answer);
	int AnswerStore(const std::string &method, const Json &call, Json &answer);
	int Answer(const std::string &name, const Json &call, Json &answer);
	Json Player(int64_t playerId) const;

	int _purchaseCount = 0;
};

} // namespace Tavro::StandIn
