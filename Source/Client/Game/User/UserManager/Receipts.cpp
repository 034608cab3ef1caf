#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Packages/PurchaseConfirmPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/Device/Device.h"
#include "HttpConnection/NetworkManager.h"
#include "Rules/Prices.h"

// Redeems purchases that the store charged but that never reached the game server, after a crash or a network failure.

namespace Tavro {

RoutineHandle UserManager::CheckReceipt()
{
	return StartRoutine(CheckReceiptProc());
}

Routine UserManager::CheckReceiptProc()
{
	// Two runs at once would submit the same receipts twice.
	static std::weak_ptr<void> running;
	if(!Device::Get().IsPhone() || !running.expired())
		co_return;
	const auto answer = std::make_shared<std::optional<std::vector<StoreV2Receipt>>>();
	running = answer;
	QornSDKManager::Restore({answer, [to = answer.get()](const auto &receipts) { *to = receipts; }});
	while(!*answer)
		co_await Seconds(.1f);
	if(!(*answer)->empty())
		co_await CheckReceiptProc(**answer);
}

Routine UserManager::CheckReceiptProc(std::vector<StoreV2Receipt> receipts)
{
	std::vector<std::string> finished;
	bool hasMail = false;
	// A lost answer ends the round, since another request would cover the message about it. The next round begins with the
	// receipts that have not failed so, or not lately.
	static std::map<std::string, int> lost;
	static int losses;
	std::ranges::stable_sort(receipts, {}, [](const StoreV2Receipt &receipt) { return lost[receipt.product.marketPid]; });
	for(const StoreV2Receipt &receipt : receipts) {
		const std::string &pid = receipt.product.marketPid;
		const uint64_t package = FindProduct(pid) ? FindProduct(pid) : FindProduct(QornSDKManager::ToTablePid(pid));
		if(!package) {
			TavroLog::LogError("Invalid pid " + pid);
			continue;
		}
		Protocol::ReqPackageBuy request;
		request.SetCharacterId(CharacterId);
		request.SetUid(package);
		request.SetDevice("android");
		request.SetIsEmulator(QornSDKManager::IsEmulator());
		request.SetPurchaseBypassInfo(receipt.bypassInfo);
		const auto isDone = std::make_shared<std::optional<bool>>();
		const auto refusal = std::make_shared<ErrorCode>();
		RequestOptions options;
		options.OnEnded = {isDone, [to = isDone.get()](bool ok) { *to = ok; }};
		options.OnError = {refusal, [to = refusal.get()](ErrorCode code) { *to = code; }};
		NetworkManager::Instance().SendRequest(request, OnUpdateDBDataDelegate(), options);
		while(!*isDone)
			co_await NextFixedStep();
		// Goods that were delivered before, while the store did not learn of it. Until it does, it won't sell them again.
		if(**isDone || *refusal == Protocol::ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_DUPLICATE)
			finished.push_back(pid);
		if(!**isDone && !*refusal) {
			lost[pid] = ++losses;
			break;
		}
		if(**isDone) {
			const auto *growth = GameDataManager::GetData<GameData::ShopGrowthPackageInfoSpec>(package);
			hasMail |= !growth;
			if(growth)
				Toast("lang.toast.shop.package.buy", growth->PackageType() == "LevelGrowth"
				                                         ? GetGrowthPackageName(growth->Index())
				                                         : Lang("lang.mission.special.payment"));
			PurchaseFlow::OnReceiptAccepted();
		}
	}
	// The store keeps what was refused, and brings it up again the next time.
	QornSDKManager::MultiPurchaseFinished(finished, {this, [hasMail](bool) {
		                                                 if(hasMail)
			                                                 UIManager::Instance()->ShowToastPopupWithLangKey(
			                                                     "lang.package.desc.restore.product.check.mail");
	                                                 }});
}

} // namespace Tavro
