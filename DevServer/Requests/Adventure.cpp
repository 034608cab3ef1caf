#include "DevServer/Requests/Requests.h"

#include "DevServer/CombatServer.h"
#include "DevServer/Deeds.h"
#include "DevServer/Requests/Company.h"
#include "Rules/Prices.h"
#include "Rules/Stages.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

/// How long a player's party goes on earning without him: in a minute what it earns with him in a quarter of one.
constexpr uint64_t LongestAbsence = Day / 2;
/// In minutes. A shorter one is no absence.
constexpr uint64_t ShortestAbsence = 5;
/// The maximum number of unpaid stage results: a stage takes a quarter of a minute at least.
constexpr size_t MostResults = LongestAbsence / Minute * 4;

struct Place {
	uint64_t ChapterUid = 0, DungeonUid = 0, StageUid = 0;
};

/// By how many levels a stage's monsters may be above a hero who fights there alone.
constexpr int LargestLead = 5;

void MoveTo(DBSchema::DBParty &party, const Place &place)
{
	party.SetChapterUid(place.ChapterUid);
	party.SetDungeonUid(place.DungeonUid);
	party.SetStageUid(place.StageUid);
}

/// The next or previous stage, across chapters, clamped to the ends of the adventure.
Place GetNeighbour(const DBSchema::DBParty &party, uint64_t stageUid, int step)
{
	Place place{party.ChapterUid(), party.DungeonUid(), stageUid};
	const auto *dungeon = GameDataManager::GetData<GameData::AdventureDungeonInfoSpec>(party.DungeonUid());
	if(!dungeon)
		return place;
	const int number = int(GetStageNumber(stageUid)) + step;
	if(number >= 1 && number <= int(dungeon->StageCount())) {
		place.StageUid = UidOf(dungeon->StagePrefix(), ".", number);
		return place;
	}
	const auto chapters = GameDataManager::GetDataList<GameData::ChapterInfoSpec>();
	const auto own = std::ranges::find(chapters, party.ChapterUid(), &GameData::ChapterInfoSpec::Uid);
	const size_t next = size_t(own - chapters.begin()) + (number < 1 ? -1 : 1);
	const auto *road = next < chapters.size()
	                       ? GameDataManager::GetData<GameData::AdventureDungeonInfoSpec>(chapters[next]->AdventureDungeonUid())
	                       : nullptr;
	if(road)
		place = {chapters[next]->Uid(), road->Uid(), UidOf(road->StagePrefix(), ".", number < 1 ? road->StageCount() : 1)};
	return place;
}

/// Grants the rewards for all fights since the last report, and counts the beaten bosses. The client reports none while it shows
/// something else than the adventure: after a dungeon that includes the map and the village.
void PayStages(Context &context)
{
	const auto results = std::exchange(context.Hero->Results, {});
	DBSchema::DBAdventure &adventure = *context.State().MutableAdventure();
	adventure.SetChapterDelta(int32_t(std::ranges::count(results, true, &Hero::Result::HasNewChapter)));
	if(results.empty())
		return;
	const uint64_t now = TavroTime::UtcNowULong(), since = adventure.IdleStartTimestamp();
	adventure.SetIdleStartTimestamp(now);
	const float quarters = float(since ? ElapsedMs(now, since) : 0) / float(results.size() * Minute / 4);
	for(const Hero::Result &result : results)
		if(result.IsWin) {
			context.Server.Gifts.AddDrop(*context.Hero, result.StageUid, std::clamp(quarters, 1.f, 4.f));
			if(result.IsChallenge)
				CountDeed(context.State(), GameData::Achieve_ChallengeSuccess);
		}
	// While the player's line was dead or his device asleep, nobody fought. That time pays as an absence does.
	const uint64_t minutes = since ? std::min(ElapsedMs(now, since), LongestAbsence) / Minute : 0;
	if(minutes >= ShortestAbsence && minutes > results.size())
		context.Server.Gifts.AddDrop(*context.Hero, results.back().StageUid, uint32_t(minutes - results.size()));
}

} // namespace

uint64_t PayIdleTime(Context &context)
{
	DBSchema::DBAdventure &adventure = *context.State().MutableAdventure();
	// Whoever left before he saw the road has been away since he came.
	const uint64_t since =
	    adventure.IdleStartTimestamp() ? adventure.IdleStartTimestamp() : context.Character().ActiveTimestamp();
	adventure.SetIdleStartTimestamp(0);
	const uint64_t minutes = since ? std::min(ElapsedMs(TavroTime::UtcNowULong(), since), LongestAbsence) / Minute : 0;
	if(minutes < ShortestAbsence)
		return 0;
	// The party may have fought on with its other members.
	context.Hero->Results.clear();
	context.Server.Gifts.AddDrop(*context.Hero, context.State().Party().StageUid(), uint32_t(minutes));
	// The player is told how long the party has hunted for him.
	return std::max(since, TavroTime::UtcNowULong() - LongestAbsence);
}

void SetOutAlone(const Hero &hero, DBSchema::DBParty &party)
{
	const DBSchema::DBAdventure &adventure = hero.State.Adventure();
	MoveTo(party, {adventure.MaxChapterUid(), adventure.MaxDungeonUid(), adventure.MaxStageUid()});
	const auto isTooStrong = [&](const GameData::AdventureStageInfoSpec *stage) {
		return stage && !stage->MinionLevels().empty() &&
		       int(stage->MinionLevels()[0]) > hero.State.Character().Level() + LargestLead;
	};
	while(isTooStrong(GameDataManager::GetData<GameData::AdventureStageInfoSpec>(party.StageUid()))) {
		const Place former = GetNeighbour(party, party.StageUid(), -1);
		if(former.StageUid == party.StageUid())
			return;
		MoveTo(party, former);
	}
}

uint64_t SettleStage(GameServer &server, const std::string &partyId, uint64_t stageUid, bool isWin, bool isChallenge)
{
	uint64_t next = stageUid;
	for(auto &[id, hero] : server.Ledger.Heroes) {
		if(hero.PartyId() != partyId)
			continue;
		hero.Results.push_back({stageUid, isWin, isChallenge});
		if(hero.Results.size() > MostResults)
			hero.Results.pop_front();
		// Only a won boss challenge advances; a lost ordinary stage moves the party back.
		const int step = isChallenge ? isWin : isWin - 1;
		DBSchema::DBParty &party = *hero.State.MutableParty();
		const Place place = step ? GetNeighbour(party, stageUid, step) : Place{party.ChapterUid(), party.DungeonUid(), stageUid};
		MoveTo(party, place);
		next = place.StageUid;
		DBSchema::DBAdventure &adventure = *hero.State.MutableAdventure();
		if(GetWholeStageIndex(place.StageUid) > GetWholeStageIndex(adventure.MaxStageUid())) {
			// Told with the next answer, whatever it is: the player may be elsewhere, and the result isn't asked for.
			if(place.ChapterUid != adventure.MaxChapterUid()) {
				hero.Results.back().HasNewChapter = true;
				adventure.SetChapterDelta(adventure.ChapterDelta() + 1);
			}
			adventure.SetMaxChapterUid(place.ChapterUid);
			adventure.SetMaxDungeonUid(place.DungeonUid);
			adventure.SetMaxStageUid(place.StageUid);
		}
	}
	// The players may all be away, so that no request follows.
	server.HasChanged = true;
	return next;
}

void AddAdventureRequests(GameServer &server)
{
	server.On<ReqAdventureStart>([](Context &context, const auto &, ResAdventureStart &answer) {
		CombatServerInfo &info = *answer.MutableCombatServerInfo();
		info.SetHost(context.Server.CombatHost);
		info.SetPort(uint32_t(context.Server.CombatPort));
		info.SetRoomId(context.Hero->PartyId());
		answer.SetStageUid(context.State().Party().StageUid());
		answer.SetJoinExistRoom(context.Server.Combat && context.Server.Combat->HasRoom(context.Hero->PartyId()));
		// The first report pays for the time since then.
		if(DBSchema::DBAdventure &adventure = *context.State().MutableAdventure(); !adventure.IdleStartTimestamp())
			adventure.SetIdleStartTimestamp(TavroTime::UtcNowULong());
	});
	server.On<ReqAdventureStageFinish>([](Context &context, const auto &, auto &) { PayStages(context); });
	server.On<ReqAdventureChallengeFinish>([](Context &context, const auto &, auto &) {
		CountProcess(*context.Hero, GameData::PProcessT_Challenge);
		PayStages(context);
	});
	server.On<ReqAdventureChallengeStart>(
	    [](Context &context, const ReqAdventureChallengeStart &, ResAdventureChallengeStart &answer) {
		    // Uses the party's stage: while the party walks to the next stage, the request still has the previous one.
		    answer.SetSuccess(context.Server.Combat &&
		                      context.Server.Combat->StartChallenge(*context.Hero, context.State().Party().StageUid()));
	    });
	server.On<ReqAdventureAutoHuntingStart>(
	    [](Context &context, const ReqAdventureAutoHuntingStart &request, ResAdventureAutoHuntingStart &answer) {
		    DBSchema::DBAdventure &adventure = *context.State().MutableAdventure();
		    const auto *tier = GetHuntingTier(uint32_t(adventure.AutoHuntingPersonalUseCount()));
		    if(!tier)
			    throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		    Pay(context, tier->ConsumeValue().Currencies());
		    adventure.SetAutoHuntingPersonalUseCount(adventure.AutoHuntingPersonalUseCount() + 1);
		    CountProcess(*context.Hero, GameData::PProcessT_AutoHunting);
		    const int minutes = GameDataManager::GetConfigNumber("config.auto_hunting.reward.time", 60);
		    context.Server.Gifts.AddDrop(*context.Hero, context.State().Party().StageUid(), float(minutes * 4));
		    const uint64_t buffEnd = TavroTime::UtcNowULong() + 1'800'000;
		    for(Hero *member : context.Ledger.PartyOf(*context.Hero))
			    member->State.SetBuffEndTimestamp(buffEnd);
		    answer.SetBuffEndTimestamp(buffEnd);
		    if(context.Server.Combat)
			    context.Server.Combat->StartHunting(*context.Hero, request.SerialBoss(), buffEnd);
	    });
}

} // namespace Tavro::StandIn
