#include "DevServer/Requests/Requests.h"

#include "Rules/Shops.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

constexpr uint64_t Minute = 60'000, Day = 24 * 60 * Minute;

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

void AddRewards(Visit &visit, const google::protobuf::RepeatedField<uint64_t> &rewardItemUids)
{
	for(const uint64_t uid : rewardItemUids)
		visit.Server.Gifts.AddReward(*visit.Hero, uid);
}

/// Every box that a day brings.
void FindBoxes(Visit &visit)
{
	ResCharacterSelect &state = visit.State();
	DBSchema::DBMysteryBoxInfo &info = *state.MutableMysteryBoxInfo();
	const uint64_t now = TavroTime::UtcNowULong();
	if(info.GenerateTimestamp() && ElapsedMs(now, info.GenerateTimestamp()) < Day)
		return;
	info.SetProc("load");
	info.SetDbid(info.Dbid().empty() ? visit.Ledger.NewId("J") : info.Dbid());
	info.SetGenerateTimestamp(now);
	state.MutableMysteryBoxes()->Clear();
	for(int index = 0; index < 3; ++index)
		if(const auto *spec =
		       visit.Server.Gifts.Draw<MysteryBoxInfoSpec>([](const MysteryBoxInfoSpec &one) { return double(one.Weight()); })) {
			DBSchema::DBMysteryBox &box = *state.AddMysteryBoxes();
			box.SetProc("load");
			box.SetDbid(visit.Ledger.NewId("J"));
			box.SetUid(spec->Uid());
			box.SetIndex(index);
		}
}

} // namespace

void AddPurchaseRequests(GameServer &server)
{
	// Receipts are taken as they are: there is no store to ask.
	server.On<ReqPackageBuy>([](Visit &visit, const ReqPackageBuy &request, auto &) {
		ResCharacterSelect &state = visit.State();
		const uint64_t uid = request.Uid(), now = TavroTime::UtcNowULong();
		if(const auto *gems = GameDataManager::GetData<ShopGemInfoSpec>(uid)) {
			DBSchema::DBPackageGemInfo &info = *state.MutablePackageGemInfo();
			const bool isFirst = HasFirstBonus(*gems, info);
			AddMoney(visit.Character(), Currency_BlueGem, GetGemAmount(*gems, gems->BlueGem(), isFirst));
			AddMoney(visit.Character(), Currency_RedGem, GetGemAmount(*gems, gems->RedGem(), isFirst));
			if(isFirst)
				info.AddGemPackageFirst(uid);
			if(gems->IsFree()) {
				info.SetGemFreeDailyGet(true);
				info.SetGemFreeDailyResetTimestamp(now / Day * Day + Day);
			}
		}
		else if(const auto *package = GameDataManager::GetData<ShopPackageInfoSpec>(uid)) {
			DBSchema::DBPackageInfo &info = *state.MutablePackageInfo();
			if(IsSoldOut(*package, info))
				throw Refusal{ResponseInfo::ER_PURCHASE_ITEM_NO_MORE};
			auto &bought = EntryOf(*info.MutablePackagePurchaseCounts(), uid);
			bought.SetCnt(bought.Cnt() + 1);
			AddRewards(visit, package->RewardItemUids());
		}
		else if(const auto *subscription = GameDataManager::GetData<ShopSubscriptionInfoSpec>(uid)) {
			DBSchema::DBPackageSubscriptionInfo &info = *state.MutablePackageSubscriptionInfo();
			auto &running = EntryOf(*info.MutableSubscriptionInfo(), uid);
			running.SetEt(std::max(running.Et(), now) + subscription->DurationDay() * Day);
			AddRewards(visit, subscription->RewardItemUids());
		}
		else if(const auto *growth = GameDataManager::GetData<ShopGrowthPackageInfoSpec>(uid)) {
			DBSchema::DBPackageLevelGrowthInfo &info = *state.MutablePackageLevelGrowthInfo();
			const std::string number = growth->Index() ? std::to_string(growth->Index()) : "";
			if(const auto *owned = info.GetDescriptor()->FindFieldByName("hasPackage" + number))
				info.GetReflection()->SetBool(&info, owned, true);
		}
		else
			throw Refusal{ResponseInfo::ER_SHOP_ITEM_NOT_EXISTS};
	});

	server.On<ReqMysteryCheck>([](Visit &visit, const auto &, ResMysteryCheck &answer) {
		FindBoxes(visit);
		*answer.MutableMysteryBoxes() = visit.State().MysteryBoxes();
	});
	server.On<ReqMysteryReward>([](Visit &visit, const ReqMysteryReward &request, auto &) {
		DBSchema::DBMysteryBox &box = Find(*visit.State().MutableMysteryBoxes(), request.MysteryBoxId());
		const auto *spec = GameDataManager::GetData<MysteryBoxInfoSpec>(box.Uid());
		const auto *worth =
		    GameDataManager::GetData<MysteryBoxRewardInfoSpec>(UidOf("mystery_box.reward.", visit.Character().Level()));
		if(!spec || !worth || box.Complete())
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		box.SetComplete(true);
		// "InstanceReward_Gold" is worth `rewardGold`.
		const std::string name = "reward" + InstanceRewardType_Name(spec->rewardtype()).substr(sizeof "InstanceReward_" - 1);
		const auto *field = worth->GetDescriptor()->FindFieldByName(name);
		AddInstanceAmount(visit, spec->rewardtype(), field ? worth->GetReflection()->GetUInt32(*worth, field) : 0);
	});
}

} // namespace Tavro::StandIn
