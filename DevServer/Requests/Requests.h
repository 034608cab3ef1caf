#pragma once

#include "DevServer/GameServer.h"
#include "Rules/Growth.h"

namespace Tavro::StandIn {

// The requests by topic, one file each.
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

/// In front of the ids of those on the other side of the arena.
constexpr const char *RivalPrefix = "rival-";

/// A party of one's own, at the farthest place that the character has reached.
void FoundParty(GameServer &server, Hero &hero);
/// Who has joined the party gets a place in the hero's formations, with his own loadout; who has left loses it.
void MatchFormations(Ledger &ledger, Hero &hero);
/// Takes a price from the character's money and items; refuses the request when they are not enough.
void Pay(Visit &visit, const google::protobuf::RepeatedPtrField<GameData::Currency> &price);
/// The same for items.
void PayMaterials(Visit &visit, const std::vector<Material> &materials);
/// Whether the request is the character's first action of its kind, which the player does under a guide and for nothing. It
/// is noted, so there is only one.
bool IsFirst(Visit &visit, bool isAsked, const std::string &action);
/// What is paid for comes by mail.
DBSchema::DBMail &Post(Visit &visit, uint64_t productUid, const std::string &title,
                       const google::protobuf::RepeatedField<uint64_t> &rewardItemUids = {});
/// Money, or the item that stands for the kind.
void AddInstanceAmount(Visit &visit, GameData::InstanceRewardType type, int64_t amount);
/// The class of the character that the request is about.
GameData::ClassType ClassOf(const Visit &visit);
/// A party's fight is over: notes what its members are to get, and says where the party goes on.
uint64_t SettleStage(GameServer &server, const std::string &partyId, uint64_t stageUid, bool isWin, bool isChallenge);

/// Opens the day's places off the road for a character who hasn't them yet.
void OpenPlaces(Visit &visit);
/// Lays the day's boxes out on the map, unless they lie there already.
void FindBoxes(Visit &visit);
/// The missions of the season, and the day in the attendance book.
void OpenTown(Visit &visit);
/// What can be had once a day, a week or a month is there again when its time has come.
void OpenStore(Visit &visit);
/// Pays for the time in which the party has hunted without its player.
void PayIdleTime(Visit &visit, DBSchema::DBAdventure &told);
/// The boss of a fight's key; it is one for all characters. Null when there is none.
DBSchema::DBInstanceWorldBoss *FindWorldBoss(GameServer &server, std::string_view dungeonKey);

/// Puts a setting in the place of the one with its key.
void Put(google::protobuf::RepeatedPtrField<Protocol::SettingItem> &items, const Protocol::SettingItem &item);
/// How many went.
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
/// The record with this id; refuses the request when there is none.
template <class List> auto &Find(List &records, const std::string &id)
{
	for(auto &record : records)
		if(record.Dbid() == id)
			return record;
	throw Refusal{Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH};
}

} // namespace Tavro::StandIn
