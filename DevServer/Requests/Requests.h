#pragma once

#include "DevServer/GameServer.h"
#include "Rules/Growth.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

// Register the request handlers, one file per topic.
void AddAccountRequests(GameServer &server);
void AddCharacterRequests(GameServer &server);
void AddGrowthRequests(GameServer &server);
void AddAdventureRequests(GameServer &server);
void AddPartyRequests(GameServer &server);
void AddInstanceRequests(GameServer &server);
void AddEquipmentRequests(GameServer &server);
void AddSkillRequests(GameServer &server);
void AddRelicRequests(GameServer &server);
void AddBindingStoneRequests(GameServer &server);
void AddItemRequests(GameServer &server);
void AddTownRequests(GameServer &server);
void AddSocialRequests(GameServer &server);
void AddContestRequests(GameServer &server);
void AddRankingRequests(GameServer &server);
void AddArcheologyRequests(GameServer &server);
void AddPurchaseRequests(GameServer &server);

/// Prefix of the ids of arena opponents.
constexpr const char *RivalPrefix = "rival-";

/// In milliseconds.
constexpr uint64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;

/// Sets the party to the hero's farthest stage. Where a stronger party has taken him beyond his strength, it is an earlier one:
/// he would lose stage by stage.
void SetOutAlone(const Hero &hero, DBSchema::DBParty &party);
/// Creates a party for the hero alone.
void FoundParty(GameServer &server, Hero &hero);
/// A party as the requester may see it. Only a member gets its password. Whoever can't join at once reads that he has to ask.
DBSchema::DBParty Introduce(Context &context, DBSchema::DBParty party);
/// Whether the hero can enter a rift.
bool HasOpenRift(const Hero &hero);
/// Syncs the hero's formations with the party: new members get a slot with their own loadout, former members lose theirs.
void MatchFormations(Ledger &ledger, Hero &hero);
/// Takes a price from the character's money and items; refuses the request when they are not enough.
void Pay(Context &context, const google::protobuf::RepeatedPtrField<GameData::Currency> &price);
/// Like `Pay`, for material items.
void PayMaterials(Context &context, const std::vector<Material> &materials);
/// True for the character's first action of this kind, which is guided and free. Records it, so it is true only once.
bool IsFirst(Context &context, bool isAsked, const std::string &action);
/// Sends a letter whose text is in the game's tables, in the language of the player's last sign-in. `number` stands for "{0}".
DBSchema::DBMail &Post(Ledger &ledger, Hero &hero, std::string_view letter, int number = 0);
/// Records the character's current possessions in the collection book; earlier entries stay. Before some are used up, too: the
/// client asks for the book at most once a minute.
void UpdateBook(Context &context);
/// Sets what the claimed entries of the collection book add to the character's stats.
void RateBook(Context &context);
/// Adds an amount of the currency or item that the reward type stands for.
void AddInstanceAmount(Context &context, GameData::InstanceRewardType type, int64_t amount);
/// The class of the character that the request is about.
GameData::ClassType ClassOf(const Context &context);
/// Settles a finished stage: records the members' rewards and returns the party's next stage.
uint64_t SettleStage(GameServer &server, const std::string &partyId, uint64_t stageUid, bool isWin, bool isChallenge);

/// Renews what has run out since the last request: hunts, dungeons, boxes, missions, offers, and the rewards of the rankings.
/// Each function below does so for one topic, and leaves what still holds.
void OpenDay(Context &context);
void OpenPlaces(Context &context);
void OpenTown(Context &context);
void OpenStore(Context &context);
void OpenArena(Context &context);
/// Counts the hunts of the hero's party into the hero's adventure.
void CountPartyHunts(Ledger &ledger, Hero &hero);
/// Delivers the daily rewards of the character's subscriptions by mail.
void PostDailyRewards(Context &context);
/// Grants the offline hunting reward. Returns the time since when it counts; 0 when there is none.
uint64_t PayIdleTime(Context &context);
/// The world boss of a dungeon key, shared by all characters. Null when there is none.
DBSchema::DBInstanceWorldBoss *FindWorldBoss(GameServer &server, std::string_view dungeonKey);

/// Whether a period with this end and length is running. One that has yet to begin was noted before the clock was set back, and
/// isn't; a correction of less than an hour doesn't count.
inline bool IsUnderWay(uint64_t end, uint64_t length)
{
	const uint64_t now = TavroTime::UtcNowULong();
	return now < end && end <= now + length + Hour;
}

/// Adds a setting, or replaces the one with the same key.
void Put(google::protobuf::RepeatedPtrField<Protocol::SettingItem> &items, const Protocol::SettingItem &item);
/// Returns the number of records removed.
int RemoveIf(auto &records, auto isUnwanted)
{
	const int before = records.size();
	records.erase(std::remove_if(records.begin(), records.end(), isUnwanted), records.end());
	return before - records.size();
}
/// Refuses the request when there is no record with this id.
template <class List> void Remove(List &records, const std::string &id)
{
	if(!RemoveIf(records, [&](const auto &record) { return record.Dbid() == id; }))
		throw Refusal{Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH};
}
/// The record with this id; refuses the request when there is none. The new day may have replaced it while the player looked.
template <class List>
auto &Find(List &records, const std::string &id,
           Protocol::ResponseInfo::ErrorCode whenGone = Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH)
{
	for(auto &record : records)
		if(record.Dbid() == id)
			return record;
	throw Refusal{whenGone};
}
/// Lists all records of a kind, and as "delete" those that are gone since the last answer: the client keeps a record until then.
template <class List> void TellAll(List &told, const List &records, const List &before)
{
	told = records;
	for(const auto &old : before)
		if(!std::ranges::count(records, old.Dbid(), &std::remove_cvref_t<decltype(old)>::Dbid)) {
			auto &dropped = *told.Add();
			dropped = old;
			dropped.SetProc("delete");
		}
}

} // namespace Tavro::StandIn
