/*
 * Visits the fights that are measured or ranked: combat records, party loadouts, leagues, rankings
 * and the arena. The first functions are shared steps, of which EnterArena must precede BeginDuel,
 * while JoinLeague and HaveFought write straight into the server's records. Those changes have to
 * be made before the client asks for the data, so they stand before the taps that open the
 * screens.
 */
#include "Players/Visits/Contests.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Combat/Records/CombatRecordPopup.h"

#include "Players/FirstSteps.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/World.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Combat/Alerts/SuddenDeathAlertView.h"
#include "DevServer/Requests/Rankings.h"
#include "Utils/TavroTime.h"

namespace Tavro {

// Serves as the condition of several waits, some of them together with a second one.
static bool IsFighting()
{
	return DungeonManager::Instance().State() == DungeonState::InCombat;
}

void EnterArena(Veteran &player)
{
	GoToPlace(player, "ArenaDungeon");
	// Reaching the place is not enough: the button becomes tappable only when the entrance is
	// ready for input.
	player.WaitUntil("the gate", [&] { return player.CanTap("HallOfHonorButton"); });
}

void BeginDuel(Veteran &player)
{
	player.Tap("StartArenaButton");
	player.Tap("FightButton");
	player.WaitForScene(SceneType::Arena);
	player.WaitUntil("the first blows", IsFighting);
}

void GatherParty(Veteran &player)
{
	// The order matters: each button appears through the one before it, and the applicants' tab is
	// opened last because the next steps need it.
	for(const char *button : {"PartyButton", "InviteElem", "InviteButton", "ApplicantTab"})
		player.Tap(button);
	// Gives applicants time to turn up; without one there would be no button to accept.
	player.Run(2.5f);
	player.Tap("AcceptButton", 1);
	player.WaitUntil("a party of three", [] { return UserManager::Instance()->MemberInfos.size() == 3; });
	player.ClosePopups();
	player.Run(3);
}

// Puts the start an hour further back than the full days, so that the last day is surely over: 6
// days become 145 hours.
void JoinLeague(StandIn::Hero &hero, int days)
{
	*hero.State.MutableLeague() = StandIn::MakeLeague(TavroTime::UtcNowULong() - uint64_t(days) * 24 * Hour - Hour);
	// Taken from the league just made, so that the character and his league agree on the id.
	hero.State.MutableCharacter()->SetLeagueId(hero.State.League().Dbid());
}

/// Gives the hero an arena history of attacks and defences.
static void HaveFought(Veteran &player)
{
	// The hero himself is passed over without being counted, since the increment is not reached
	// for him. The first eight others get a duel each, and the rest are skipped.
	for(int n = 0; const auto &[id, other] : player.Server.Game.Ledger.Heroes) {
		if(&other == &player.Hero() || ++n > 8)
			continue;
		Protocol::ArenaHistory &history = *player.Hero().Arena.AddArenaHistories();
		*history.MutableHistoryCharacter() = other.State.Character();
		DBSchema::DBArenaHistory &duel = *history.MutableArenaHistory_();
		// The gaps widen: the duels lie 0, 3, 8, 15 hours back and so on, up to 63 for the eighth,
		// which gives the list ages from just now to days.
		duel.SetBattleTimestamp(TavroTime::UtcNowULong() - uint64_t(n * n - 1) * Hour);
		// Odd numbers are attacks and even ones defences. Every third duel is lost, so with eight
		// the third and sixth are, and the third is a lost attack, the sixth a lost defence.
		duel.SetPosition(n % 2 ? "offence" : "defence");
		duel.SetResult(n % 3 ? "win" : "lose");
		duel.SetRankingPoint(940 + 17 * n);
		duel.SetRankingPointDelta(n % 3 ? 20 : -10);
	}
}

VISIT(CombatRecord)
{
	player.Arrive();
	player.Tap("ChallengeButton");
	// Both conditions are needed: the challenge alone can be under way before the fight has begun,
	// and a fight alone may still be an ordinary one.
	player.WaitUntil("the boss", [] { return DungeonManager::Instance().IsChallenging() && IsFighting(); });
	player.Run(9);
	player.Tap("CombatRecordButton");
	player.Look("timeline");
	player.Tap("MeterButton");
	player.Tap("MeterButton");
	player.Look("damage-taken");
	player.Tap("OkButton");
	// Opened by code: only developers have a button for it.
	CombatSceneRoot::Instance->CombatViewManager()->OpenCombatLogViewerPopup();
	player.Look("log");
}

VISIT(DungeonRecord)
{
	player.Arrive();
	GoToPlace(player, "BossDungeon");
	EnterDungeon(player);
	player.Run(18);
	player.Tap("ExpandButton");
	player.Look("running", 1);
	player.Tap("SkillIcon");
	player.Look("skill");
	player.PressBackKey();
	player.Run(.4f);

	// Opened by code: no button opens the world boss's variant of the popup.
	const auto record = UIManager::Instance()->GetModalOpened<InstanceCombatRecordPopup>()->CombatRecordProvider;
	// The record was taken from the open popup before this closes it; the other variant is then
	// filled with the same one.
	player.ClosePopups();
	UIManager::Instance()->OpenPopup<WorldBossCombatRecordPopup>()->Init(record);
	player.Look("world-boss", 1);
	ReturnToMap(player);
}

VISIT(PartyLoadouts)
{
	player.Arrive();
	GatherParty(player);
	player.Look("faces");
	player.Tap("SkillInfoButton");
	player.Look("own", 1.5f);
	player.Tap("HeroTab", 1);
	player.Look("another's");
}

VISIT(LeagueChoice)
{
	// Set before the sign-up, because the choice of a league is part of creating the hero.
	player.Server.Game.HasLeagues = true;
	SignUp(player, "Hilde");
	player.TapAt(StandsAt(1));
	player.Tap("LeagueButton");
	player.Look("leagues");
	player.Tap("RewardInfoButton");
	player.Look("rewards");
}

VISIT(Rankings)
{
	player.Arrive();
	EnterFacility(player, "InnButton");
	player.Look("parties", 1);
	player.Tap("TabFighter");
	player.Look("fighters", 1);
	player.Tap("RewardButtonFighter");
	player.Tap("Reward", 4);
	player.Look("rewards", 1);
	GoToPlace(player, "BossDungeon");
	player.Tap("RankButton");
	player.Look("dragon", 1);
	player.Tap("RewardButton");
	player.Look("dragon-rewards");
}

VISIT(League)
{
	player.Arrive([](StandIn::Hero &hero) {
		// Six days in with nothing paid, so that a payment is due on arrival.
		JoinLeague(hero, 6);
		hero.State.SetLeagueRankNew(9);
	});
	player.Look("payment", 2);
	player.Tap("ReceiveButton");
	player.WaitUntil("the news", [&] { return player.CanTap("OkButton"); });
	player.Look("risen", 2.5f);
	player.Tap("OkButton");
	EnterFacility(player, "InnButton");
	player.Look("parties", 1);
	player.Tap("RewardButtonAdventurer");
	player.Look("paid");
	player.Tap("TabSecond");
	player.Look("next");
	player.PressBackKey();
	player.Run(.4f);
	// Changes the client's copy of the league only, not the server's, so that the reopened popup
	// shows every reward as paid without waiting for the days to pass.
	UserManager::Instance()->CurrentLeague->SetReward1(true);
	UserManager::Instance()->CurrentLeague->SetReward2(true);
	player.Tap("RewardButtonAdventurer");
	player.Look("all-paid");
}

VISIT(LeagueEnd)
{
	player.Arrive([](StandIn::Hero &hero) {
		// After fifteen days, with the first two rewards marked as paid, only the last payment
		// remains to be shown.
		JoinLeague(hero, 15);
		hero.State.MutableLeague()->SetReward0(true);
		hero.State.MutableLeague()->SetReward1(true);
	});
	player.Tap("CharacterList");
	player.Look("last-payment");
}

VISIT(Arena)
{
	player.Arrive();
	// Has to come before the arena is entered, so that the history is there when the client asks
	// for it.
	HaveFought(player);
	EnterArena(player);
	player.Look("gate", 1);
	player.Tap("BattleRecordButton");
	player.Look("history");
	player.PressBackKey();
	player.Tap("HallOfHonorButton");
	player.Look("hall", 1);
	player.Tap("RewardButton");
	player.Look("rewards");
	player.PressBackKey();
	player.Run(.4f);
	player.PressBackKey();
	player.Tap("DefenceButton");
	player.Look("defence");
	player.PressBackKey();
	player.Tap("StartArenaButton");
	player.Look("face-to-face", 1);
	player.Tap("OpponentInfoButton");
	player.Look("opponent");
}

VISIT(ArenaWithoutDuels)
{
	player.Arrive();
	auto &arena = *player.Hero().Arena.MutableArenaInfo();
	arena.SetProc("load");
	arena.SetDbid("Z");
	arena.SetChanceStartTimestamp(TavroTime::UtcNowULong());
	EnterArena(player);
	player.Tap("StartArenaButton");
	player.Look("one-more");
}

VISIT(Duel)
{
	player.Arrive();
	EnterArena(player);
	// A rank at which the arena finds a weaker opponent.
	player.Hero().Arena.MutableArenaInfo()->SetRankingPoint(890);
	// The same steps as in BeginDuel, written out here to fit in looks between the change of scene
	// and the first blows.
	player.Tap("StartArenaButton");
	player.Tap("FightButton");
	player.WaitForScene(SceneType::Arena);
	player.WaitUntil("the sand", [] { return !TavroSceneManager::Instance().IsProgressViewerEnabled(); });
	player.Look("call", 2.5f);
	player.Look("charge", 7.4f);
	player.WaitUntil("the first blows", IsFighting);
	player.Look("blows", 3);
	// The end is recognised by the client's request to finish the battle, not by anything on the
	// screen. The larger limit of 120 leaves room for a whole duel.
	player.WaitUntil(
	    "the end", [&] { return player.Asked["/arena/finishbattle"] > 0; }, 120);
	player.Look("result", 1.5f);
}

VISIT(SuddenDeath)
{
	player.Arrive();
	EnterArena(player);
	BeginDuel(player);
	player.WaitUntil("the alert", [] { return !World::FindAll<SuddenDeathAlertView>().empty(); });
	player.Look("alert", 1);
}

} // namespace Tavro
