#include "DevServer/Requests/Requests.h"

#include "DevServer/Deeds.h"
#include "Rules/Archeology.h"
#include "Rules/Attendance.h"
#include "Rules/Missions.h"
#include "Rules/Shops.h"
#include "Utils/TavroTime.h"

#include <set>

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

/// Restocks a shop with a weighted random item for each slot. `paidCount` is the number of paid restocks on this day.
void Restock(Context &context, ShopType shop, uint32_t paidCount)
{
	ResShopItemList &shops = context.Hero->Shops;
	DBSchema::DBShopInfo &info = *shops.MutableShopInfo();
	if(info.Dbid().empty())
		info.SetDbid(context.Ledger.NewId("B"));
	info.SetCharacterId(context.Hero->Id());
	RemoveIf(*shops.MutableShopItems(), [=](const DBSchema::DBShopItem &item) { return IsSoldIn(item, shop); });
	std::set<uint32_t> slots;
	for(const auto *spec : GameDataManager::GetDataList<ShopInfoSpec>())
		if(spec->shoptype() == shop)
			slots.insert(spec->SlotIndex());
	for(const uint32_t slot : slots) {
		const uint32_t level = uint32_t(context.Character().Level());
		const auto *spec = context.Server.Gifts.Draw<ShopInfoSpec>([&](const ShopInfoSpec &one) {
			const bool isMeant = one.shoptype() == shop && one.SlotIndex() == slot && one.MinLevel() <= level &&
			                     (!one.MaxLevel() || one.MaxLevel() >= level);
			return isMeant ? std::max<double>(one.ShopWeight(), 1e-3) : 0;
		});
		if(!spec)
			continue;
		DBSchema::DBShopItem &item = *shops.AddShopItems();
		item.SetProc("load");
		item.SetDbid(context.Ledger.NewId("G"));
		item.SetCharacterId(context.Hero->Id());
		item.SetUid(spec->Uid());
		item.SetShopType(ShopType_Name(shop));
		item.SetSlot(slot);
		item.SetMaxCount(std::max(spec->BuyCount(), 1u));
	}
	auto &resets = *info.MutableResetInfo();
	const auto known = std::ranges::find(resets, shop, &ShopResetInfo::shoptype);
	ShopResetInfo &reset = known == resets.end() ? *resets.Add() : *known;
	reset.set_shoptype(shop);
	reset.SetResetTimestamp((TavroTime::UtcNowULong() / Day + 1) * Day);
	reset.SetResetCount(paidCount);
}

void StartAttendance(Context &context, uint64_t rewardItemUid)
{
	DBSchema::DBAttendance &run = *context.State().MutableAttendance();
	run.Clear();
	run.SetProc("load");
	run.SetDbid(context.Ledger.NewId("T"));
	run.SetCharacterId(context.Hero->Id());
	run.SetUid(context.State().AttendanceSelectRewardInfoUid());
	run.SetRewardItemUid(rewardItemUid);
	run.SetState("progress");
	run.SetStartTimestamp(TavroTime::UtcNowULong() / Day * Day);
	uint32_t day = 0;
	for(const auto *spec : GameDataManager::GetDataList<AttendanceDayInfoSpec>()) {
		AttendanceInfo &info = *run.AddAttendanceDays();
		info.SetUid(spec->Uid());
		info.SetDay(++day);
		info.SetDayStart(run.StartTimestamp() + (day - 1) * Day);
		info.SetDayEnd(info.DayStart() + Day);
	}
}

/// Marks today as attended.
void Attend(Context &context)
{
	ResCharacterSelect &state = context.State();
	if(!state.AttendanceSelectRewardInfoUid())
		for(const auto *set : GameDataManager::GetDataList<AttendanceSelectRewardInfoSpec>()) {
			state.SetAttendanceSelectRewardInfoUid(set->Uid());
			break;
		}
	const uint64_t now = TavroTime::UtcNowULong();
	if(!state.HasAttendance())
		return;
	DBSchema::DBAttendance &run = *state.MutableAttendance();
	auto &days = *run.MutableAttendanceDays();
	const auto next = std::ranges::find(days, false, &AttendanceInfo::Success);
	// It begins today or tomorrow, unless the player was away or the clock was set back. A break is one missed day, however long
	// it was: what follows it waits for the player.
	if(next != days.end() && !IsUnderWay(next->DayEnd(), 2 * Day)) {
		uint64_t start = now / Day * Day;
		for(auto day = next->DayEnd() <= now ? next + 1 : next; day != days.end(); ++day, start += Day) {
			day->SetDayStart(start);
			day->SetDayEnd(start + Day);
		}
	}
	// After a missed day no further day counts until that one is bought back.
	for(AttendanceInfo &day : *run.MutableAttendanceDays())
		if(day.DayStart() <= now && now < day.DayEnd() && !GetLastFailedAttendanceDay(run))
			day.SetSuccess(true);
	// A completed attendance run is replaced by a new one.
	const auto isTaken = [=](const AttendanceInfo &day) { return day.Reward() && !IsUnderWay(day.DayEnd(), Day); };
	if(std::ranges::all_of(run.AttendanceDays(), isTaken))
		run.SetState("fail");
}

/// Creates the season's missions, and replaces the daily and weekly ones whose time is over.
void OpenMissions(Context &context)
{
	ResCharacterSelect &state = context.State();
	const uint64_t now = TavroTime::UtcNowULong();
	const MissionScheduleInfoSpec *season = nullptr;
	for(const auto *one : GameDataManager::GetDataList<MissionScheduleInfoSpec>())
		if(!season || (one->StartTime() <= now && now < one->EndTime()))
			season = one;
	DBSchema::DBMissionReward &track = *state.MutableMissionReward();
	if(!season)
		return;
	if(track.ScheduleUid() != season->Uid() || !IsUnderWay(track.EndTimestamp(), 28 * Day)) {
		track.Clear();
		track.SetProc("load");
		track.SetDbid(context.Ledger.NewId("M"));
		track.SetScheduleUid(season->Uid());
		track.SetStartTimestamp(now / Day * Day);
		track.SetEndTimestamp(track.StartTimestamp() + 28 * Day);
		state.MutableMissions()->Clear();
	}
	RemoveIf(*state.MutableMissions(), [](const DBSchema::DBMission &mission) {
		return !IsUnderWay(mission.EndTimestamp(), mission.EndTimestamp() - mission.StartTimestamp());
	});
	// The client learns the periods of the whole season at once.
	track.MutableMissionTimestamps()->Clear();
	for(const auto &[type, length] : {std::pair(Mission_Daily, Day), std::pair(Mission_Weekly, 7 * Day),
	                                  std::pair(Mission_Elite, track.EndTimestamp() - track.StartTimestamp())})
		for(uint64_t start = track.StartTimestamp(); start < track.EndTimestamp(); start += length) {
			MissionTimeInfo &period = *track.AddMissionTimestamps();
			period.SetMissionType(type);
			period.SetScheduleIndex(uint32_t((start - track.StartTimestamp()) / length));
			period.SetStartTimestamp(start);
			period.SetEndTimestamp(start + length);
		}
	for(const MissionType type : {Mission_Daily, Mission_Weekly, Mission_Elite})
		for(const MissionInfoSpec *spec : GetMissions(*season, type)) {
			const MissionTimeInfo *period = GetPeriod(track, type);
			if(!period || std::ranges::count(state.Missions(), spec->Uid(), &DBSchema::DBMission::Uid))
				continue;
			DBSchema::DBMission &mission = *state.AddMissions();
			mission.SetProc("load");
			mission.SetDbid(context.Ledger.NewId("M"));
			mission.SetScheduleUid(season->Uid());
			mission.SetUid(spec->Uid());
			mission.SetStartTimestamp(period->StartTimestamp());
			mission.SetEndTimestamp(period->EndTimestamp());
		}
}

/// Sends what a bought pass or package brings later. Like the purchase itself, it stays until the player collects it.
void PostBought(Context &context, std::string_view letter, uint64_t rewardItemUid)
{
	DBSchema::DBMail &mail = Post(context.Ledger, *context.Hero, letter);
	mail.SetIsProductMail(true);
	mail.AddRewardItems()->SetRewardItemUid(rewardItemUid);
}

} // namespace

void OpenTown(Context &context)
{
	// The world may have got new achievements since the last visit.
	for(const auto *spec : GameDataManager::GetDataList<AchievementInfoSpec>()) {
		if(std::ranges::count(context.State().Achievements(), spec->Uid(), &DBSchema::DBAchievement::Uid))
			continue;
		DBSchema::DBAchievement &achievement = *context.State().AddAchievements();
		achievement.SetProc("load");
		achievement.SetDbid(context.Ledger.NewId("H"));
		achievement.SetUid(spec->Uid());
		// -1: no goal reached, and no reward claimed.
		achievement.SetProcessIndex(-1);
		achievement.SetRewardIndex(-1);
	}
	OpenMissions(context);
	Attend(context);
}

void AddTownRequests(GameServer &server)
{
	server.On<ReqShopItemList>([](Context &context, const auto &, ResShopItemList &answer) {
		for(int shop = Shop_Market; shop <= Shop_ArenaMarket; ++shop) {
			// The world may have been written anew since the shelves were filled.
			const auto isGone = [=](const DBSchema::DBShopItem &item) {
				return IsSoldIn(item, ShopType(shop)) && !GameDataManager::GetData<ShopInfoSpec>(item.Uid());
			};
			if(!IsUnderWay(GetResetInfo(context.Hero->Shops.ShopInfo(), ShopType(shop)).ResetTimestamp(), Day) ||
			   std::ranges::any_of(context.Hero->Shops.ShopItems(), isGone))
				Restock(context, ShopType(shop), 0);
		}
		answer = context.Hero->Shops;
	});
	server.On<ReqShopReset>([](Context &context, const ReqShopReset &request, ResShopReset &answer) {
		const ShopResetInfo last = GetResetInfo(context.Hero->Shops.ShopInfo(), request.shoptype());
		// The first of a new day costs the least again, also for a player who has not seen the new goods yet.
		const uint32_t count = IsUnderWay(last.ResetTimestamp(), Day) ? last.ResetCount() : 0;
		const auto next = GetRestock(count);
		if(!next.Price)
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		Pay(context, next.Price->Currencies());
		Restock(context, request.shoptype(), count + 1);
		*answer.MutableShopInfo() = context.Hero->Shops.ShopInfo();
		*answer.MutableShopItems() = context.Hero->Shops.ShopItems();
	});
	server.On<ReqShopBuyItem>([](Context &context, const ReqShopBuyItem &request, ResShopBuyItem &answer) {
		DBSchema::DBShopItem &item =
		    Find(*context.Hero->Shops.MutableShopItems(), request.ShopItemId(), ResponseInfo::ER_SHOP_ITEM_NOT_EXISTS);
		const auto *spec = GameDataManager::GetData<ShopInfoSpec>(item.Uid());
		if(!spec || !GetLeft(item))
			throw Refusal{ResponseInfo::ER_SHOP_ITEM_NOT_EXISTS};
		Pay(context, spec->ConsumeValue().Currencies());
		context.Server.Gifts.AddReward(*context.Hero, spec->RewardItemUid());
		item.SetCount(item.Count() + 1);
		*answer.MutableShopInfo() = context.Hero->Shops.ShopInfo();
	});

	server.On<ReqMissionList>(
	    [](Context &context, const auto &, ResMissionList &answer) { *answer.MutableMissions() = context.State().Missions(); });
	server.On<ReqMissionReward>([](Context &context, const ReqMissionReward &request, auto &) {
		for(DBSchema::DBMission &mission : *context.State().MutableMissions()) {
			const auto *spec = GameDataManager::GetData<MissionInfoSpec>(mission.Uid());
			if(!spec || !HasReward(mission) || (!request.RewardAll() && mission.Dbid() != request.MissionId()))
				continue;
			mission.SetReward(true);
			CountDeed(context.State(), Achieve_MissionComplete);
			DBSchema::DBMissionReward &track = *context.State().MutableMissionReward();
			track.SetMedalCount(track.MedalCount() + spec->RewardMedalCount());
		}
	});
	server.On<ReqMissionMedalReward>([](Context &context, const ReqMissionMedalReward &request, auto &) {
		DBSchema::DBMissionReward &track = *context.State().MutableMissionReward();
		const auto *season = GameDataManager::GetData<MissionScheduleInfoSpec>(track.ScheduleUid());
		if(!season)
			return;
		const bool hasPass = IsInForce(context.State().PackageSpecialMissionInfo());
		for(const MissionRewardInfoSpec *step : GetMedalTrack(*season)) {
			const MedalStep state = GetStep(*step, track, hasPass);
			const bool isMeant = request.RewardAll() || step->Uid() == request.MedalRewardUid();
			if(isMeant && state.CanClaim && (request.RewardAll() || !request.IsSpecial())) {
				context.Server.Gifts.AddReward(*context.Hero, step->GeneralRewardItemUid());
				track.AddRewardUids(step->Uid());
			}
			if(isMeant && state.CanClaimSpecial && (request.RewardAll() || request.IsSpecial())) {
				PostBought(context, "pass", step->SpecialRewardItemUid());
				track.AddRewardSpecialUids(step->Uid());
			}
		}
	});
	server.Show<ReqAchievementList>();
	server.On<ReqAchievementReward>([](Context &context, const ReqAchievementReward &request, auto &) {
		for(DBSchema::DBAchievement &achievement : *context.State().MutableAchievements()) {
			if(!request.RewardAll() && achievement.Dbid() != request.AchievementId())
				continue;
			for(AchievementStep step = GetStep(achievement); step.State == AchievementState::Reward;
			    step = GetStep(achievement)) {
				AddMoney(context.Character(), Currency_BlueGem, step.RewardGems);
				achievement.SetRewardIndex(achievement.RewardIndex() + 1);
				if(!request.RewardAll())
					break;
			}
		}
	});

	server.On<ReqAttendanceInfo>([](Context &context, const auto &, ResAttendanceInfo &answer) {
		Attend(context);
		answer.SetAttendanceSelectRewardInfoUid(context.State().AttendanceSelectRewardInfoUid());
	});
	server.On<ReqAttendanceStart>([](Context &context, const ReqAttendanceStart &request, auto &) {
		StartAttendance(context, request.RewardItemUid());
		Attend(context);
	});
	const auto collect = [](Context &context, uint32_t only) {
		DBSchema::DBAttendance &run = *context.State().MutableAttendance();
		for(AttendanceInfo &day : *run.MutableAttendanceDays()) {
			if(!day.Success() || day.Reward() || (only && day.Day() != only))
				continue;
			day.SetReward(true);
			const auto *spec = GameDataManager::GetData<AttendanceDayInfoSpec>(day.Uid());
			const bool isLast = int(day.Day()) == run.AttendanceDays().size();
			if(spec)
				context.Server.Gifts.AddReward(*context.Hero, isLast ? run.RewardItemUid() : spec->RewardItemUid());
		}
	};
	server.On<ReqAttendanceReward>(
	    [=](Context &context, const ReqAttendanceReward &request, auto &) { collect(context, request.Day()); });
	server.On<ReqAttendanceGiveUp>([=](Context &context, const auto &, ResAttendanceGiveUp &answer) {
		collect(context, 0);
		context.State().MutableAttendance()->SetState("fail");
		answer.SetAttendanceSelectRewardInfoUid(context.State().AttendanceSelectRewardInfoUid());
	});
	server.On<ReqAttendanceExtend>([](Context &context, const ReqAttendanceExtend &request, auto &) {
		for(AttendanceInfo &day : *context.State().MutableAttendance()->MutableAttendanceDays())
			if(day.Day() == request.Day() && !day.Success()) {
				if(const ConsumeValue *price = GetProlongPrice(request.Day()))
					Pay(context, price->Currencies());
				day.SetSuccess(true);
			}
		Attend(context);
	});

	server.On<ReqCharacterLevelReward>([](Context &context, const ReqCharacterLevelReward &request, auto &) {
		DBSchema::DBPackageLevelGrowthInfo &info = *context.State().MutablePackageLevelGrowthInfo();
		for(const auto *row : GameDataManager::GetDataList<ShopLevelGrowthPackageInfoSpec>()) {
			const auto isDue = [&](GrowthReward reward) {
				const bool isMeant = request.RewardAll() ? row->GrowthPackageUid() == request.RewardAllProductUid()
				                                         : row->Uid() == request.LevelRewardUid() &&
				                                               request.IsSpecial() == (reward == GrowthReward::Special);
				return isMeant && CanClaim(*row, reward, context.Character().Level(), info);
			};
			if(isDue(GrowthReward::General)) {
				context.Server.Gifts.AddReward(*context.Hero, row->GeneralRewardItemUid());
				info.AddRewardUids(row->Uid());
			}
			if(isDue(GrowthReward::Special)) {
				PostBought(context, "growth", row->SpecialRewardItemUid());
				info.AddSpecialRewardUids(row->Uid());
			}
		}
	});
}

} // namespace Tavro::StandIn
