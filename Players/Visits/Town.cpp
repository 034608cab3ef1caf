/*
 * Moves a player around the territory and plays the visits that start there: missions, a new day,
 * hunting and the shop. GoHome brings the player to a quiet territory, and EnterFacility builds on
 * it to reach a button on either side of the map. DoSomeMissions and StayAway write to the hero's
 * server state and belong inside Arrive, before the client shows that state.
 */
#include "Players/Visits/Town.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/TerritorySceneRoot.h"
#include "GameDataManager/Tables/TextDataManager.h"

namespace Tavro {

// Closes what greets the player, then waits until one of two buttons can be tapped. Either will
// do, since the map may be turned to either side.
void GoHome(Veteran &player)
{
	if(TavroSceneManager::Instance().CurrentSceneType != SceneType::Lobby)
		player.GoTo(SceneType::Lobby);
	player.ClosePopups();
	player.WaitUntil("the village", [&] { return player.CanTap("ShopButton") || player.CanTap("TowerButton"); });
}

void EnterFacility(Veteran &player, const std::string &button)
{
	GoHome(player);
	// A negative angle drags from x = 800 to 300, any other from 300 to 800, which brings the
	// opposite side into view. There is one drag, so the button must be reachable after it.
	if(!player.CanTap(button)) {
		const bool isLeft = TerritorySceneRoot::Instance->Angle() < 0;
		player.Drag({isLeft ? 800.f : 300.f, 1640}, {isLeft ? 300.f : 800.f, 1640});
		player.Run(.8f);
	}
	player.Tap(button);
	player.Run(.3f);
}

void DoSomeMissions(StandIn::Hero &hero)
{
	hero.State.MutableMissionReward()->SetMedalCount(270);
	hero.State.MutableMissionReward()->AddRewardUids(UidOf("mission_reward.season1.1"));
	for(int place = 0; DBSchema::DBMission & mission : *hero.State.MutableMissions()) {
		const uint32_t goal = GameDataManager::GetData<GameData::MissionInfoSpec>(mission.Uid())->AchieveCount();
		// The places repeat in threes: the full goal, half of it, a third of it. With a goal of 10
		// the counts are 10, 5 and 3, because the division drops the remainder.
		mission.SetCount(place % 3 ? goal / uint32_t(place % 3 + 1) : goal);
		mission.SetComplete(mission.Count() == goal);
		// Place 6 is a multiple of 3, so the one mission whose reward was taken is also a complete
		// one. The increment stands here, after the other uses of place.
		mission.SetReward(place++ == 6);
		// Mark the completion as already announced.
		Protocol::SettingItem &told = *hero.State.AddSettingItems();
		told.SetKey(GameDataManager::GetStringByUid(mission.Uid()));
		told.SetStrValue(mission.Complete() ? mission.Dbid() : "");
	}
}

// Dates the streak back from today. Dividing by Day drops the time of day, so with 4 days attended
// and 1 missed, start is the UTC midnight five days ago; day 5 of the streak is then yesterday,
// and day 6 is today.
void StayAway(StandIn::Hero &hero, uint32_t attendedDays, uint32_t missedDays)
{
	const uint64_t now = TavroTime::UtcNowULong(), start = (now / Day - attendedDays - missedDays) * Day;
	hero.State.SetIsTodayNewConnect(true);
	// The idle time began 9 hours, 12 minutes and 34 seconds ago.
	hero.State.MutableAdventure()->SetIdleStartTimestamp(now - 9 * Hour - 754'000);
	// Without attended days the hero has been away but has no streak.
	if(!attendedDays)
		return;
	DBSchema::DBAttendance &run = *hero.State.MutableAttendance();
	run.SetProc("load");
	run.SetDbid("T1");
	run.SetUid(UidOf("attendance.reward.2"));
	run.SetRewardItemUid(UidOf("reward.chosen_book.2"));
	run.SetState("progress");
	for(const auto *spec : GameDataManager::GetDataList<GameData::AttendanceDayInfoSpec>()) {
		GameData::AttendanceInfo &day = *run.AddAttendanceDays();
		day.SetUid(spec->Uid());
		day.SetDay(spec->Day());
		day.SetDayStart(start + (spec->Day() - 1) * Day);
		day.SetDayEnd(day.DayStart() + Day);
		day.SetSuccess(spec->Day() <= attendedDays);
		// The last attended day keeps its reward: with 4 days attended, days 1 to 4 are successes
		// but only 1 to 3 are paid out.
		day.SetReward(spec->Day() < attendedDays);
	}
}

VISIT(Territory)
{
	player.Arrive(DoSomeMissions);
	// Uses GoTo because GoHome would close the greeting before its picture.
	player.GoTo(SceneType::Lobby);
	player.Look("greeting", 1);
	GoHome(player);
	player.Look("left", 1);
	player.Drag({800, 1640}, {300, 1640});
	player.Tap("FoldButton");
	player.Look("right", 1);
}

VISIT(Missions)
{
	player.Arrive([](StandIn::Hero &hero) {
		DoSomeMissions(hero);
		// Set relative to now, so the season still has 30 hours left whenever the visit is played.
		hero.State.MutableMissionReward()->SetEndTimestamp(TavroTime::UtcNowULong() + 30 * Hour);
	});
	player.GoTo(SceneType::Lobby);
	player.WaitUntil("the season's notice", [&] { return player.CanTap("MoveButton"); });
	player.Look("season");
	player.Tap("MoveButton");
	player.Look("medals", 1.5f);
	player.Tap("DailyButton");
	player.Look("daily");
	EnterFacility(player, "AchievementButton");
	player.Look("achievements");
}

// Follows the popups in the order they appear: the missed day, the choice of a book, the calendar
// and then the spoils. Each wait looks for a button of the next popup, since that one opens by
// itself.
VISIT(NewDay)
{
	player.Arrive([](StandIn::Hero &hero) { StayAway(hero, 4, 1); });
	player.WaitUntil("the calendar", [&] { return player.CanTap("ResetButton"); });
	player.Look("missed");
	player.Tap("ResetButton");
	player.Tap("BtnDualYes");
	player.Run(1);
	player.PressBackKey();
	player.Tap("SkillBooks", 1);
	player.Look("book");
	player.TapWords(TextDataManager::GetText("lang.attendance.select"));
	player.Look("chosen");
	player.Tap("OkButton");
	player.WaitUntil("the first day", [&] { return player.CanTap("ReceiveButton"); });
	player.Look("calendar");
	player.Tap("CloseButton");
	player.WaitUntil("the spoils", [&] { return player.CanTap("CollectButton"); });
	player.Look("away");
}

VISIT(Hunting)
{
	player.Arrive();
	player.Tap("AutoHuntingButton");
	player.Look("offer");
	player.Tap("InfoButton");
	player.Look("prices");
	player.PressBackKey();
	player.Run(.3f);
	player.Tap("AutoHuntingButton");
	player.Run(3);
	player.Look("hours");
	player.WaitUntil("the spoils", [&] { return player.CanTap("CollectButton"); });
	player.Look("spoils");
}

VISIT(Shop)
{
	player.Arrive();
	EnterFacility(player, "ShopButton");
	player.Tap("RewardSlot");
	player.Tap("BuyButton");
	player.Run(1);
	player.PressBackKey();
	player.Look("market", 1.5f);
	player.Tap("RefreshButton");
	player.Look("restock");
	player.PressBackKey();
	player.Tap("BlackMarketTab");
	player.Look("unlit", .7f);
	player.Tap("RewardSlot", 8);
	player.Look("book");
	player.PressBackKey();
	// The button's name is also the name of the picture.
	for(const char *tab : {"AncientTab", "DimensionTab", "ArenaTab"}) {
		player.Tap(tab);
		player.Look(tab, .7f);
	}
}

} // namespace Tavro
