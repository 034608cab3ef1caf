#include "DevServer/Requests/Tries.h"

#include "DevServer/CombatServer.h"

namespace Tavro::StandIn {

using Protocol::ResponseInfo;

static bool IsDecided(const Hero::Try &one)
{
	return one.State == Hero::Try::Lost || one.State == Hero::Try::Won;
}

/// The character's run in a dungeon; null for a duel.
static DBSchema::DBInstanceProcess *FindRunAt(Hero &hero, const std::string &key)
{
	for(DBSchema::DBInstanceProcess &run : *hero.State.MutableInstanceProcesses())
		if(run.DungeonSettingId() == key)
			return &run;
	return nullptr;
}

static bool IsWorldBoss(Hero &hero, const std::string &key)
{
	const DBSchema::DBInstanceProcess *run = FindRunAt(hero, key);
	return run && run->DungeonType() == GameData::DCT_WorldBoss;
}

/// Rewards the fight if it is decided.
static void ClaimTry(Context &context, const std::string &key)
{
	const auto found = context.Hero->Tries.find(key);
	if(found == context.Hero->Tries.end() || !IsDecided(found->second))
		return;
	const bool isWin = found->second.State == Hero::Try::Won;
	context.Hero->Tries.erase(found);
	if(DBSchema::DBInstanceProcess *run = FindRunAt(*context.Hero, key))
		FinishRun(context, *run, isWin);
	else
		FinishDuel(context, key, isWin);
}

/// Ends the fight at the combat server. What was done to the world boss counts, so that is rewarded.
static void BreakOff(Context &context, const std::string &key)
{
	if(context.Server.Combat)
		context.Server.Combat->StopSideFight(*context.Hero, key);
	if(IsWorldBoss(*context.Hero, key))
		ClaimTry(context, key);
}

void BeginTry(Context &context, const std::string &key, std::function<void(Hero &)> giveBack)
{
	BreakOff(context, key);
	context.Hero->Tries[key] = {Hero::Try::Paid, std::move(giveBack)};
}

/// A fight that was paid for, but not joined, is called off.
static void GiveBackTries(Hero &hero)
{
	for(auto &[key, one] : hero.Tries)
		if(one.State == Hero::Try::Paid && one.GiveBack) {
			one.GiveBack(hero);
			one.State = Hero::Try::GivenBack;
		}
}

bool StopTry(Context &context, const std::string &key)
{
	GiveBackTries(*context.Hero);
	const auto found = context.Hero->Tries.find(key);
	if(found == context.Hero->Tries.end() || found->second.State == Hero::Try::GivenBack)
		return false;
	// The player is about to see the result, and is rewarded for it.
	if(IsDecided(found->second))
		throw Refusal{ResponseInfo::ER_DUNGEON_PROCESS_ID_INVALID};
	BreakOff(context, key);
	context.Hero->Tries.erase(key);
	return true;
}

void FinishTry(Context &context, const std::string &key)
{
	// Not decided yet: that is no error, but there is no result to answer with.
	if(const auto found = context.Hero->Tries.find(key); found != context.Hero->Tries.end() && !IsDecided(found->second))
		throw Refusal{ResponseInfo::ER_OK};
	ClaimTry(context, key);
}

void SettleTries(Context &context, const std::string &key)
{
	// Whoever starts again during a fight has lost the connection to it, and pays only once. The fight goes on until the new one
	// begins, since the start may still be refused. Against the world boss each try counts, also one that was broken off.
	if(const auto former = context.Hero->Tries.find(key);
	   former != context.Hero->Tries.end() && former->second.State == Hero::Try::Joined && !IsWorldBoss(*context.Hero, key))
		former->second.State = Hero::Try::Paid;
	GiveBackTries(*context.Hero);
	for(const auto &[place, one] : std::map(context.Hero->Tries))
		if(key.empty() || place == key)
			ClaimTry(context, place);
}

} // namespace Tavro::StandIn
