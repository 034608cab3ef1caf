#include "DevServer/Requests/Requests.h"

#include "Rules/Shops.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

/// The entry of a product in one of the lists that count purchases.
template <class List> auto &EntryOf(List &list, uint64_t productUid)
{
	for(auto &entry : list)
		if(entry.Uid() == productUid)
			return entry;
	auto &entry = *list.Add();
	entry.SetUid(productUid);
	return entry;
}

/// Sends what was paid for. It stays in the mailbox until the player collects it.
DBSchema::DBMail &Deliver(Context &context, uint64_t productUid,
                          const google::protobuf::RepeatedField<uint64_t> &rewardItemUids = {})
{
	DBSchema::DBMail &mail = Post(context.Ledger, *context.Hero, "purchase");
	mail.SetIsProductMail(true);
	mail.SetProductUid(productUid);
	for(const uint64_t uid : rewardItemUids)
		mail.AddRewardItems()->SetRewardItemUid(uid);
	return mail;
}

void Sell(Context &context, const ShopGemInfoSpec &gems)
{
	DBSchema::DBPackageGemInfo &info = *context.State().MutablePackageGemInfo();
	if(gems.IsFree()) {
		if(info.GemFreeDailyGet())
			throw Refusal{ResponseInfo::ER_PURCHASE_ITEM_NO_MORE};
		info.SetGemFreeDailyGet(true);
		info.SetGemFreeDailyResetTimestamp(TavroTime::UtcNowULong() / Day * Day + Day);
		return AddMoney(context.Character(), Currency_BlueGem, gems.BlueGem());
	}
	const bool isFirst = HasFirstBonus(gems, info);
	MailRewardType &heap = *Deliver(context, gems.Uid()).AddRewardItems();
	heap.SetType(Reward_RedGem);
	heap.SetValue(GetGemAmount(gems, gems.RedGem() + gems.BonusRedGem(), isFirst));
	if(isFirst)
		info.AddGemPackageFirst(gems.Uid());
}

void Sell(Context &context, const ShopPackageInfoSpec &package)
{
	DBSchema::DBPackageInfo &info = *context.State().MutablePackageInfo();
	if(IsSoldOut(package, info))
		throw Refusal{ResponseInfo::ER_PURCHASE_ITEM_NO_MORE};
	auto &bought = EntryOf(*info.MutablePackagePurchaseCounts(), package.Uid());
	bought.SetCnt(bought.Cnt() + 1);
	if(!package.IsFree())
		Deliver(context, package.Uid(), package.RewardItemUids());
	else
		for(const uint64_t uid : package.RewardItemUids())
			context.Server.Gifts.AddReward(*context.Hero, uid);
}

void Sell(Context &context, const ShopSubscriptionInfoSpec &subscription)
{
	auto &running = EntryOf(*context.State().MutablePackageSubscriptionInfo()->MutableSubscriptionInfo(), subscription.Uid());
	const uint64_t now = TavroTime::UtcNowULong();
	if(running.Et() <= now)
		running.SetRt(now);
	running.SetEt(std::max(running.Et(), now) + subscription.DurationDay() * Day);
	Deliver(context, subscription.Uid(), subscription.RewardItemUids());
}

void Sell(Context &context, const ShopGrowthPackageInfoSpec &package)
{
	if(package.PackageType() == "LevelGrowth") {
		DBSchema::DBPackageLevelGrowthInfo &info = *context.State().MutablePackageLevelGrowthInfo();
		const std::string number = package.Index() ? std::to_string(package.Index()) : "";
		if(const auto *owned = info.GetDescriptor()->FindFieldByName("hasPackage" + number))
			info.GetReflection()->SetBool(&info, owned, true);
		return;
	}
	const auto &season = context.State().MissionReward();
	DBSchema::DBPackageSpecialMissionInfo &pass = *context.State().MutablePackageSpecialMissionInfo();
	pass.SetProductUid(package.Uid());
	pass.SetScheduleUid(season.ScheduleUid());
	pass.SetStartTimestamp(TavroTime::UtcNowULong() - Minute);
	pass.SetEndTimestamp(season.EndTimestamp());
}

} // namespace

void OpenStore(Context &context)
{
	ResCharacterSelect &state = context.State();
	const uint64_t now = TavroTime::UtcNowULong();
	state.MutablePackageLevelGrowthInfo()->SetProc("load");
	if(!IsUnderWay(state.PackageGemInfo().GemFreeDailyResetTimestamp(), Day))
		state.MutablePackageGemInfo()->SetGemFreeDailyGet(false);
	DBSchema::DBPackageInfo &info = *state.MutablePackageInfo();
	for(const auto *package : GameDataManager::GetDataList<ShopPackageInfoSpec>()) {
		const uint64_t days = std::array{0, 1, 7, 30}[package->ResetType() % 4];
		if(!days || IsUnderWay(GetResetTimestamp(info, package->Uid()), days * Day))
			continue;
		EntryOf(*info.MutablePackageResetTimestamps(), package->Uid()).SetRt((now / Day + days) * Day);
		RemoveIf(*info.MutablePackagePurchaseCounts(), [&](const auto &bought) { return bought.Uid() == package->Uid(); });
	}
}

void PostDailyRewards(Context &context)
{
	const uint64_t now = TavroTime::UtcNowULong();
	for(auto &running : *context.State().MutablePackageSubscriptionInfo()->MutableSubscriptionInfo()) {
		const auto *subscription = GameDataManager::GetData<ShopSubscriptionInfoSpec>(running.Uid());
		if(!subscription)
			continue;
		// `Rt` is the time of the next reward. Players' files from before it was kept have none, and the clock may have been set
		// back.
		if(!running.Rt() || running.Rt() > now + 2 * Day)
			running.SetRt(now);
		for(; running.Rt() <= now && running.Rt() < running.Et(); running.SetRt(running.Rt() + Day)) {
			DBSchema::DBMail &mail = Post(context.Ledger, *context.Hero, "share");
			for(const uint64_t uid : subscription->DailyRewardItemUids())
				mail.AddRewardItems()->SetRewardItemUid(uid);
		}
	}
}

void AddPurchaseRequests(GameServer &server)
{
	// Any receipt is accepted once, since there is no store to verify it.
	server.On<ReqPackageBuy>([](Context &context, const ReqPackageBuy &request, auto &) {
		const uint64_t uid = request.Uid();
		const std::string &receipt = request.PurchaseBypassInfo();
		if(context.Ledger.Receipts.contains({uid, receipt}))
			throw Refusal{ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_DUPLICATE};
		if(const auto *gems = GameDataManager::GetData<ShopGemInfoSpec>(uid))
			Sell(context, *gems);
		else if(const auto *package = GameDataManager::GetData<ShopPackageInfoSpec>(uid))
			Sell(context, *package);
		else if(const auto *subscription = GameDataManager::GetData<ShopSubscriptionInfoSpec>(uid))
			Sell(context, *subscription);
		else if(const auto *growth = GameDataManager::GetData<ShopGrowthPackageInfoSpec>(uid))
			Sell(context, *growth);
		else
			throw Refusal{ResponseInfo::ER_SHOP_ITEM_NOT_EXISTS};
		if(!receipt.empty())
			context.Ledger.Receipts.emplace(uid, receipt);
	});

	server.On<ReqMysteryCheck>([](Context &context, const auto &, ResMysteryCheck &answer) {
		TellAll(*answer.MutableMysteryBoxes(), context.State().MysteryBoxes(), context.Hero->Told.MysteryBoxes());
	});
	server.On<ReqMysteryReward>([](Context &context, const ReqMysteryReward &request, auto &) {
		DBSchema::DBMysteryBox &box =
		    Find(*context.State().MutableMysteryBoxes(), request.MysteryBoxId(), ResponseInfo::ER_PURCHASE_ITEM_EXPIRED);
		const auto *spec = GameDataManager::GetData<MysteryBoxInfoSpec>(box.Uid());
		const auto *worth =
		    GameDataManager::GetData<MysteryBoxRewardInfoSpec>(UidOf("mystery_box.reward.", context.Character().Level()));
		if(!spec || !worth || box.Complete())
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		box.SetComplete(true);
		// The amount for InstanceReward_Gold is in the field `rewardGold`.
		const std::string name = "reward" + InstanceRewardType_Name(spec->rewardtype()).substr(sizeof "InstanceReward_" - 1);
		const auto *field = worth->GetDescriptor()->FindFieldByName(name);
		AddInstanceAmount(context, spec->rewardtype(), field ? worth->GetReflection()->GetUInt32(*worth, field) : 0);
	});
}

} // namespace Tavro::StandIn
