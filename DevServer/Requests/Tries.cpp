#include "DevServer/Requests/Tries.h"

#include "DevServer/CombatServer.h"

namespace Tavro::StandIn {

using Protocol::ResponseInfo;

static bool IsDecided(const Hero::Try &one)
{
	return one.State == Hero::Try::Lost || one.State == Hero::Try::Won;
}

void BeginTry(Context &context, const std::string &key, std::function<void(Hero &)> giveBack)
{
	if(context.Server.Combat)
		context.Server.Combat->StopSideFight(*context.Hero, key);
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
	if(context.Server.Combat)
		context.Server.Combat->StopSideFight(*context.Hero, key);
	context.Hero->Tries.erase(key);
	return true;
}

/// Rewards the fight if it is decided.
static void ClaimTry(Context &context, const std::string &key)
{
	const auto found = context.Hero->Tries.find(key);
	if(found == context.Hero->Tries.end() || !IsDecided(found->second))
		return;
	const bool isWin = found->second.State == Hero::Try::Won;
	context.Hero->Tries.erase(found);
	for(DBSchema::DBInstanceProcess &run : *context.State().MutableInstanceProcesses())
		if(run.DungeonSettingId() == key)
			return FinishRun(context, run, isWin);
	// A duel has no run.
	FinishDuel(context, key, isWin);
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
	GiveBackTries(*context.Hero);
	for(const auto &[place, one] : std::map(context.Hero->Tries))
		if(key.empty() || place == key)
			ClaimTry(context, place);
}

} // namespace Tavro::StandIn
