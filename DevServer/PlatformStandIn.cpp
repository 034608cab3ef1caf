#include "DevServer/PlatformStandIn.h"

#include "Client/qorn/Records.h"
#include "Client/qorn/ResultCode.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroTime.h"

#include <messages.h>
#include <nlohmann/json.hpp>

namespace Tavro::StandIn {

using namespace GameData;
using Json = nlohmann::json;
using Qorn::ResultCode;

namespace {

constexpr int NotSupported = int(ResultCode::CommonUnknown);

Json Result(int code)
{
	using enum Qorn::ResultErrorCode;
	const std::string name = code ? NamesOf<ResultCode>().NameOf(code) : "SUCCESS";
	const auto kind = !code ? SUCCESS : code == NotSupported ? NOT_SUPPORTED : RESPONSE_FAIL;
	return {{"errorCode", int(kind)}, {"code", code}, {"errorMessage", name}, {"message", name}, {"latencyMs", 0}};
}

/// Adds a table's products. Prices are in won in the tables, and converted at 1,200 won to the dollar.
template <class Spec> void AddProducts(Json &products)
{
	for(const Spec *spec : GameDataManager::GetDataList<Spec>())
		if(const uint32_t dollars = spec->Price() / 1200; !spec->GooglePid().empty())
			products.push_back({{"productType", "consumable"},
			                    {"marketPid", spec->GooglePid()},
			                    {"currency", "USD"},
			                    {"price", dollars + .99},
			                    {"displayPrice", "$" + std::to_string(dollars) + ".99"},
			                    {"title", spec->Name()}});
}

Json Receipt(const std::string &marketPid, const std::string &proof)
{
	return {{"type", "GOOGLE_PLAYSTORE"}, {"product", {{"marketPid", marketPid}}}, {"bypassInfo", proof}};
}

struct View {
	std::string Title;
	std::vector<std::string> Buttons = {"Close"};
	/// What the call returns for each button.
	std::vector<ResultCode> Codes = {ResultCode::Success};
};

/// The view that a call opens for the player.
std::optional<View> FindView(const std::string &name, const Json &call)
{
	using enum ResultCode;
	static const std::map<std::string, View> views = {
	    {"AccountV2.showSignIn", {"Sign in", {"Sign in", "Cancel"}, {Success, AccountV2CancelDialog}}},
	    {"AccountV2.showInquiry", {"Inquiry"}},
	    {"AccountV2.showProfile", {"Profile"}},
	    {"AccountV2.showTerms", {"Terms"}},
	    {"StoreV2.purchase",
	     {"Purchase", {"Pay", "Cancel", "Let the payment fail"}, {Success, StoreV2CancelPayment, StoreV2FailPayment}}}};
	static const std::map<std::string, const char *> pages = {
	    {"360272", "Community"}, {"360273", "Help"}, {"360302", "Terms and policies"}, {"360389", "Open source licences"}};
	if(const auto view = views.find(name); view != views.end())
		return view->second;
	if(name == "Promotion.showPromotion" && call.value("isForced", false))
		return View{"News"};
	if(name != "Promotion.showCustomContents")
		return {};
	const std::string key = call.value("contentsKey", "");
	const auto page = pages.find(key);
	return View{page == pages.end() ? "Page " + key : page->second};
}

} // namespace

std::string PlatformStandIn::Call(const std::string &text)
{
	const Json call = Json::parse(text);
	const std::string name = call.value("class", "") + "." + call.value("method", "");
	Asked.push_back(name);
	LastCalls[name] = text;
	const auto failure = Failures.extract(name);
	const auto view = OnView && !failure ? FindView(name, call) : std::nullopt;
	if(!view)
		return Finish(name, call, failure ? failure.mapped() : 0);
	OnView(view->Title, view->Buttons, [=, this](size_t button) { Finish(name, call, int(view->Codes[button])); });
	return "{}";
}

std::string PlatformStandIn::Finish(const std::string &name, const Json &call, int failure)
{
	Json answer = {{"class", call["class"]}, {"method", call["method"]}};
	const int code = failure ? failure : Answer(name, call, answer);
	// This listener would only be called when the linked accounts change outside the game.
	if(!call.contains("handler") || name == "AccountV2.setProviderChangedListener")
		return answer.dump();

	answer["handler"] = call["handler"];
	answer["resultAPI"] = Result(code);
	if(code && name == "StoreV2.transactionMultiFinish")
		answer["resultList"].push_back(Result(code));
	if(code == int(ResultCode::AccountV2ConflictPlayer))
		answer["playerInfo"] = Player(OtherPlayerId);
	if(code == int(ResultCode::AccountV2PlayerChange))
		std::swap(PlayerId, OtherPlayerId);
	if(name.starts_with("Promotion.show")) {
		answer["promotionEventType"] = "OPEN";
		// A view that fails to open never closes.
		if(!code) {
			Post(answer.dump());
			answer["promotionEventType"] = "CLOSE";
		}
	}
	Post(answer.dump());
	return "{}";
}

int PlatformStandIn::Answer(const std::string &name, const Json &call, Json &answer)
{
	const std::string method = call["method"];
	if(name.starts_with("AccountV2"))
		return AnswerAccount(method, call, answer);
	if(name.starts_with("StoreV2."))
		return AnswerStore(method, call, answer);

	if(name == "Configuration.getQornCountry")
		answer[method] = Country;
	else if(name == "Configuration.updateGameLanguage")
		answer[method] = call[method];
	else if(name == "Push.getRemotePush" || name == "Push.setRemotePush") {
		AgreesToNotices = call.value("/remotePush/isAgreeNotice"_json_pointer, AgreesToNotices);
		AgreesAtNight = call.value("/remotePush/isAgreeNight"_json_pointer, AgreesAtNight);
		answer["remotePush"] = {{"isAgreeNotice", AgreesToNotices}, {"isAgreeNight", AgreesAtNight}};
	}
	else if(name == "Push.registerLocalPush")
		answer["localPush"] = {{"noticeId", call["localPush"]["noticeID"]}};
	else if(name == "Promotion.showExit" && OnExitView)
		OnExitView();
	else if(!name.starts_with("Promotion.show"))
		return NotSupported;
	return 0;
}

Json PlatformStandIn::Player(int64_t playerId) const
{
	Json links = Json::array();
	for(const int provider : Providers)
		links.push_back({{"providerType", provider}, {"providerUserId", std::to_string(playerId)}});
	return {{"playerId", playerId}, {"playerName", "Wayfarer"}, {"playerImageUrl", ImageUrl}, {"playerToken", Token},
	        {"did", Did},           {"providerInfoData", links}};
}

int PlatformStandIn::AnswerAccount(const std::string &method, const Json &call, Json &answer)
{
	static const std::set<std::string> plain = {"checkMaintenance", "checkBlacklist", "showConflict",
	                                            "showProfile",      "showInquiry",    "showTerms"};
	const auto provider = NamesOf<Qorn::AccountV2::ProviderType>().Parse(call.value("providerType", ""), false);
	if(method == "setup")
		answer.update({{"isAutoSignIn", true}, {"did", Did}, {"providerTypeList", {"GOOGLE"}}});
	else if(method == "signIn" && !IsSignedIn)
		return int(ResultCode::AccountV2HelperImplifiedLoginFail);
	else if(method == "signIn" || method == "showSignIn") {
		IsSignedIn = true;
		answer["playerInfo"] = Player(PlayerId);
	}
	else if(method == "signOut")
		IsSignedIn = false;
	else if(method == "checkMaintenance" && !Maintenance.empty())
		answer["AccountV2MaintenanceInfoList"].push_back({{"title", Maintenance}});
	else if(method == "getPlayerInfo")
		answer[method] = Player(PlayerId);
	else if(method == "connect" && provider)
		Providers.insert(*provider);
	else if(method == "disconnect" && provider)
		Providers.erase(*provider);
	else if(!plain.contains(method))
		return NotSupported;
	return 0;
}

int PlatformStandIn::AnswerStore(const std::string &method, const Json &call, Json &answer)
{
	const std::string pid = call.value("marketPid", "");
	if(method == "marketConnect")
		answer["storeV2TypeList"] = {"GOOGLE_PLAYSTORE"};
	else if(method == "getProductInfo") {
		Json &products = answer["storeV2ProductList"];
		AddProducts<ShopGemInfoSpec>(products);
		AddProducts<ShopPackageInfoSpec>(products);
		AddProducts<ShopSubscriptionInfoSpec>(products);
		AddProducts<ShopGrowthPackageInfoSpec>(products);
	}
	else if(method == "purchase") {
		if(Unfinished.contains(pid))
			return int(ResultCode::StoreV2NeedRestore);
		// The time makes receipts unique across runs, since the game server accepts each only once.
		Unfinished[pid] = "receipt " + std::to_string(TavroTime::UtcNowULong()) + "." + std::to_string(++_purchaseCount);
		answer["storeV2Receipt"] = Receipt(pid, Unfinished[pid]);
	}
	else if(method == "restore")
		for(const auto &[product, proof] : Unfinished)
			answer["storev2ReceiptList"].push_back(Receipt(product, proof));
	else if(method == "transactionFinish") {
		Unfinished.erase(pid);
		answer["marketPid"] = pid;
	}
	else if(method == "transactionMultiFinish")
		for(const Json &product : answer["marketPidList"] = call["marketPidList"]) {
			Unfinished.erase(product.get<std::string>());
			answer["resultList"].push_back(Result(0));
		}
	else
		return NotSupported;
	return 0;
}

} // namespace Tavro::StandIn
