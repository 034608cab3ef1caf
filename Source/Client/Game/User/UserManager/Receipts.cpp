#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Packages/PurchaseFlow.h"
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
	bool hasNew = false;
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
		RequestOptions options;
		options.OnEnded = {isDone, [to = isDone.get()](bool ok) { *to = ok; }};
		// Goods that were delivered before, while the store did not learn of it. Until it does, it won't sell them again.
		const auto isDelivered = std::make_shared<bool>();
		options.OnError = {isDelivered, [to = isDelivered.get()](ErrorCode code) {
			                   *to = code == Protocol::ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_DUPLICATE;
		                   }};
		NetworkManager::Instance().SendRequest(request, OnUpdateDBDataDelegate(), options);
		while(!*isDone)
			co_await NextFixedStep();
		if(**isDone || *isDelivered)
			finished.push_back(pid);
		if(**isDone) {
			hasNew = true;
			PurchaseFlow::OnReceiptAccepted();
		}
	}
	// The store keeps what was refused, and brings it up again the next time.
	QornSDKManager::MultiPurchaseFinished(finished, {this, [hasNew](bool) {
		                                                 if(hasNew)
			                                                 UIManager::Instance()->ShowToastPopupWithLangKey(
			                                                     "lang.package.desc.restore.product.check.mail");
	                                                 }});
}

} // namespace Tavro
