#pragma once

#include "Client/qorn/Records.h"
#include "Engine/Time/Routine.h"
#include "Utils/Callback.h"

#include <chrono>

namespace Tavro {

namespace Qorn {
struct ResultAPI;
}

/// A product's price in the device's store.
struct ProductInfo {
	std::string Pid, Currency;
	double Price = 0;
	/// As the store writes it, with its currency.
	std::string DisplayPrice;
};

struct TimezoneData {
	std::string zone_id, country_code, zone_name, country_name, abbreviation, gmt_offset, dst;
	QORN_RECORD(TimezoneData, zone_id, country_code, zone_name, country_name, abbreviation, gmt_offset, dst)
};

/// What the time-zone service answers.
struct TimezoneAnswer {
	bool IsSuccess() const { return result_code == 0 && !result_message.empty(); }

	int32_t result_code = 0;
	std::string result_message;
	std::optional<TimezoneData> timezone;
	QORN_RECORD(TimezoneAnswer, result_code, result_message, timezone)
};

/// The game's wrapper of the publisher's platform: sign-in, purchases, web pages and push notifications. It shows errors to the
/// player and gives callers only success or failure. The platform exists on phones only; elsewhere most calls return at once. Its
/// state survives a restart of the game.
class QornSDKManager {
public:
	using ProviderType = Qorn::AccountV2::ProviderType;
	static constexpr int ConnectionPushId = 1, ExplorePushId = 2;
	/// The platform's codes for its languages.
	static constexpr const char *LangCode_ko = "ko", *LangCode_en = "en", *LangCode_ja = "ja", *LangCode_zh_hans = "zh-hans",
	                            *LangCode_zh_hant = "zh-hant", *LangCode_de = "de", *LangCode_ru = "ru", *LangCode_vi = "vi",
	                            *LangCode_es = "es", *LangCode_it = "it", *LangCode_id = "id", *LangCode_th = "th",
	                            *LangCode_tk = "tk", *LangCode_pt = "pt", *LangCode_fr = "fr";

	/// Initializes the platform once; later calls only set the language.
	static Routine InitializeAsync(std::string gameLanguage);
	static bool Initialized() { return _session.Initialized; }
	static bool Initializing() { return _session.Initializing; }
	/// Resets the session to its state at program start.
	static void Forget() { _session = {}; }
	/// A value of Settings/qorn_setting.json.
	static std::string Setting(std::string_view name);
	static std::string ToQornLangCode(std::string_view gameLanguage);
	static void ChangeLanguage(std::string_view gameLanguage);
	/// The game server that the player has chosen.
	static void SetServerId(std::string_view serverId);
	static std::string GetCountryCode();
	/// True on an emulator.
	static bool IsEmulator();
	/// Checks for maintenance; the platform shows the notice. `onError`: the check itself failed.
	static void CheckMaintenance(Callback<bool> callback, Callback<> onError = {});
	static bool MaintenanceNeeded() { return _session.MaintenanceNeeded; }
	static const auto &MaintenanceInfoList() { return _session.MaintenanceInfoList; }
	/// Whether the player may play. Off a phone the answer is always no, so don't ask there.
	static void CheckBlacklist(Callback<bool> callback);

	// The signed-in player. While nobody is signed in it is null, and the id is 0.
	static const Qorn::AccountV2::PlayerInfo *PlayerInfo() { return _session.Player ? &*_session.Player : nullptr; }
	static int64_t playerId() { return PlayerInfo() ? PlayerInfo()->playerId : 0; }
	static std::string playerToken() { return PlayerInfo() ? PlayerInfo()->playerToken : ""; }
	static std::string did() { return PlayerInfo() ? PlayerInfo()->did : ""; }
	static void UpdatePlayerInfo();
	/// Signs in without a prompt, if possible.
	static void AutoSignIn(Callback<bool> onSign);
	static void ShowSignIn(Callback<bool> onSign);
	/// Lets the player choose between two accounts; choosing the other one restarts the game.
	static void ShowConflict(int64_t conflictPlayerId, Callback<bool> callback);
	static void ResolveConflict(Callback<bool> onSign);
	static void Connect(ProviderType providerType, Callback<bool> callback);
	static void Disconnect(ProviderType providerType, Callback<bool> callback);
	/// A guest account cannot be recovered, so it is signed out only with `force`.
	static void SignOut(Callback<bool> onSignOut, bool force = false);

	// The store. Products go by their ids in the game's tables.
	static Routine ConnectMarket();
	/// Null when the store doesn't sell it.
	static const ProductInfo *GetProductInfo(const std::string &pid);
	/// Null when nothing was paid.
	static void Purchase(const std::string &pid, Callback<const StoreV2Receipt *> callback);
	/// Confirms to the store that the goods were delivered.
	static void PurchaseFinished(const std::string &pid, Callback<bool> callback);
	/// The purchases that were paid for and never finished. Off a phone there is no answer.
	static void Restore(Callback<const std::vector<StoreV2Receipt> &> callback);
	/// Finishes several purchases, by the store ids in their receipts.
	static void MultiPurchaseFinished(const std::vector<std::string> &marketPids, Callback<bool> callback);
	/// The Xarn build has product ids of its own at the store.
	static std::string ToMarketPid(const std::string &pid);
	static std::string ToTablePid(const std::string &marketPid);

	// The publisher's web pages. The callback runs for each event of a page: opening and closing.
	static void ShowProfile(Callback<bool> callback = {});
	static void ShowInquiry(Callback<bool> callback = {});
	static void ShowTerms(Callback<bool> callback = {});
	static void ShowCommunity(Callback<bool> callback = {});
	static void ShowHelp(Callback<bool> callback = {});
	static void ShowPolicy(Callback<bool> callback = {});
	static void ShowOpenSourceLicence(Callback<bool> callback = {});
	static void ShowSkillProbabilityInfo(Callback<bool> callback = {});
	static void ShowEquipProbabilityInfo(Callback<bool> callback = {});
	static void ShowShopProbabilityInfo(Callback<bool> callback = {});
	static void ShowBindingStoneProbabilityInfo(Callback<bool> callback = {});
	static void ShowCustomView(const std::string &contentKey, Callback<bool> callback = {});
	static void ShowReviewPopup();
	static void ShowExit();
	/// Shows banners, then notices, and ends when both are closed. `force` includes those that the player dismissed for today.
	static Routine ShowPromotionsOnLoginAsync(bool force);
	/// Shows the notices without waiting for them to close.
	static Routine ShowPromotionsEvent(bool force);
	static std::string MakeAdditionalInfo();

	/// Sends an analytics event by name.
	static void SendEvent(std::string_view eventName);

	// Notices.
	/// Null when it can't be read.
	static void GetPushSetting(Callback<const Qorn::RemotePush *> callback);
	static void SetPushSetting(bool agreeNotice, bool agreeNight, Callback<bool> callback);
	/// Schedules the local notification that reminds the player in 24 hours.
	static void Register24LocalPush(std::string_view title, std::string_view message, Callback<bool> callback = {});
	static void Unregister24LocalPush();
	static void RegisterExploreLocalPush(std::string_view title, std::string_view message, std::chrono::seconds after,
	                                     Callback<bool> callback = {});
	static void UnregisterExploreLocalPush();

	/// Asks the platform's time-zone service for the device's location.
	static Routine CheckTimezoneRoutine(Qorn::ZoneType zoneType);
	static const std::optional<TimezoneData> &CurrentTimezone() { return _session.Timezone; }

	/// Logs a failure; nothing for a success.
	static void LogErrorMessage(const Qorn::ResultAPI &result);

private:
	/// The player has changed a provider's account on this device.
	static void OnAccountV2SetProviderChangedListener(const Qorn::ResultAPI &result,
	                                                  const Qorn::AccountV2::ProviderInfo &providerInfo);
	static void OnDeviceProviderInfo(const Qorn::ResultAPI &result, const Qorn::AccountV2::ProviderInfo &providerInfo);
	static void OnConflictChosen(const Qorn::ResultAPI &result, const Callback<bool> &callback);

	struct Session {
		bool Initialized = false, Initializing = false, MaintenanceNeeded = false;
		std::optional<Qorn::AccountV2::PlayerInfo> Player;
		std::vector<Qorn::AccountV2::AccountV2MaintenanceInfo> MaintenanceInfoList;
		std::map<std::string, ProductInfo> Products;
		std::optional<TimezoneData> Timezone;
	};
	static Session _session;
};

} // namespace Tavro
