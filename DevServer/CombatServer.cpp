#include "DevServer/CombatServer.h"

#include "DevServer/Requests/Requests.h"
#include "DevServer/SideFight.h"
#include "SocketConnection/BinaryPacketTranslator.h"
#include "Utils/TavroJson.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

namespace Tavro::StandIn {

namespace {

/// How long a room without members keeps running, in case they reconnect.
constexpr uint64_t EmptyRoomTime = 60'000;

template <class... A> std::tuple<A...> Read(PacketReader &in)
{
	std::tuple<A...> fields;
	std::apply([&](auto &...field) { (FieldReader{in}(field), ...); }, fields);
	return fields;
}

ChattingMessage Said(const Hero &hero, ChattingType type, std::string text)
{
	const DBSchema::DBCharacter &character = hero.State.Character();
	return {
	    {}, TavroTime::UtcNowULong(), type, hero.Id(), character.Uid(), character.Nickname(), character.Grade(), std::move(text)};
}

/// A hero in a league reads the league's chat in place of the general one.
ChattingType GetPublicChat(const Hero &hero)
{
	return hero.State.Character().LeagueId().empty() ? ChattingType::General : ChattingType::League;
}

/// When the hero joined its party.
uint64_t GetJoinTimestamp(const Hero &hero)
{
	const DBSchema::DBParty &party = hero.State.Party();
	const std::pair<std::string_view, uint64_t> places[] = {{party.Character0Id(), party.User0JoinTimestamp()},
	                                                        {party.Character1Id(), party.User1JoinTimestamp()},
	                                                        {party.Character2Id(), party.User2JoinTimestamp()},
	                                                        {party.Character3Id(), party.User3JoinTimestamp()}};
	for(const auto &[characterId, timestamp] : places)
		if(characterId == hero.Id())
			return timestamp;
	return 0;
}

/// The uids of the new records that are of epic grade or better.
template <class List> std::vector<uint64_t> GetRareFinds(const List &before, const List &after)
{
	std::vector<uint64_t> uids;
	for(const auto &record : after)
		if(int(record.Grade()) >= GameData::EGT_Epic &&
		   std::none_of(before.begin(), before.end(), [&](const auto &former) { return former.Dbid() == record.Dbid(); }))
			uids.push_back(record.Uid());
	return uids;
}

} // namespace

struct CombatServer::Guest {
	template <class... A> void Send(TavroPacketId id, const A &...fields) { Socket->Send(MakePacket(id, fields...)); }

	std::shared_ptr<TcpSocket> Socket;
	BinaryPacketTranslator Translator;
	/// Empty until the guest has joined a room.
	std::string CharacterId, RoomId;
	int32_t Channel = 1;
	/// The fight outside the adventure that the guest has joined.
	std::weak_ptr<SideFight> Fight;
};

CombatServer::CombatServer(GameServer &game) : _game(game)
{
	_game.Combat = this;
}

CombatServer::~CombatServer()
{
	_game.Combat = nullptr;
}

TcpHandlers CombatServer::Accept(std::shared_ptr<TcpSocket> socket)
{
	const auto guest = std::make_shared<Guest>();
	guest->Socket = std::move(socket);
	guest->Socket->Receive();
	_guests.push_back(guest);
	const std::weak_ptr<Guest> weak = guest;
	return {.Received =
	            [=, this](std::string_view bytes) {
		            if(const auto present = weak.lock())
			            Receive(present, bytes);
	            },
	        .Closed =
	            [=, this] {
		            if(const auto present = weak.lock())
			            Leave(*present);
	            }};
}

void CombatServer::Leave(Guest &guest)
{
	if(const auto room = _rooms.find(guest.RoomId); room != _rooms.end())
		if(auto status = room->second->Status.OnClosed(guest.CharacterId)) {
			status->Connected = false;
			Tell(guest.RoomId, TavroPacketId::UpdatePartyMemberStatus, guest.RoomId, *status);
		}
	std::erase_if(_guests, [&](const auto &one) { return one.get() == &guest; });
}

template <class... A> void CombatServer::Tell(const std::string &roomId, const A &...fields)
{
	std::string packet;
	for(const auto &guest : _guests)
		if(guest->RoomId == roomId && !roomId.empty()) {
			if(packet.empty())
				packet = MakePacket(fields...);
			guest->Socket->Send(packet);
		}
}

void CombatServer::TellRift(const std::string &roomId, const std::shared_ptr<SharedRift> &rift)
{
	for(const auto &guest : _guests) {
		const Hero *hero = _game.Ledger.FindHero(guest->CharacterId);
		if(guest->RoomId == roomId && hero &&
		   std::ranges::count(hero->State.InstanceRifts(), rift->dungeonId, &DBSchema::DBInstanceRift::Dbid))
			guest->Send(TavroPacketId::UpdateRiftInfo, rift);
	}
}

void CombatServer::UpdateRoom(Room &room)
{
	const LogNodes steps = room.Update();
	if(room.IsOnNewRoad())
		Tell(room.RoomId, TavroPacketId::UpdateDungeonInfo, room.Snapshot());
	if(!steps.empty())
		Tell(room.RoomId, TavroPacketId::AdventureCombatLog, room.RoomId, steps);
	for(const Room::Relief &relief : room.TakeReliefs())
		Tell(room.RoomId, TavroPacketId::UpdatePartyUnit, relief.Joined, relief.LeftObjectId);
}

void CombatServer::CloseRoom(const std::string &roomId)
{
	_rooms.erase(roomId);
	for(const auto &guest : std::vector(_guests))
		if(guest->RoomId == roomId)
			guest->Socket->Close();
}

void CombatServer::Update()
{
	const uint64_t now = TavroTime::UtcNowULong();
	for(const auto &guest : _guests)
		if(const auto room = _rooms.find(guest->RoomId); room != _rooms.end())
			room->second->LastVisit = now;
	// A hunt's series of bosses is paid for, so it is fought to its end.
	std::erase_if(_rooms, [now](const auto &room) {
		return ElapsedMs(now, room.second->LastVisit) > EmptyRoomTime && !room.second->Adventure().IsChallenging;
	});
	std::vector<std::string> broken;
	for(auto &[id, room] : _rooms) {
		try {
			UpdateRoom(*room);
		}
		catch(const Refusal &) {
			TavroLog::LogError("The room {0} can't load its next dungeon", id);
			broken.push_back(id);
		}
		catch(const std::exception &error) {
			TavroLog::LogError("The room {0} can't go on: {1}", id, error.what());
			broken.push_back(id);
		}
	}
	for(const std::string &id : broken)
		CloseRoom(id);
	for(const auto &fight : _sideFights) {
		const std::string packet = fight->Update();
		for(const auto &guest : _guests)
			if(!packet.empty() && guest->Fight.lock() == fight)
				guest->Socket->Send(packet);
		if(Rift *rift = fight->SharedRift())
			if(const auto record = rift->UpdateRiftInfo()) {
				rift->OnUpdateRiftInfo();
				TellRift(fight->RoomId, record);
			}
	}
	std::erase_if(_sideFights, [](const auto &fight) { return fight->IsOver(); });
	// All members' dungeons were stepped above and know of the new arrivals.
	for(const auto &[id, rift] : _rifts)
		rift->ClearPartyMemberEnterQueue();
}

bool CombatServer::IsOnline(const std::string &characterId) const
{
	return std::ranges::any_of(_guests, [&](const auto &guest) { return guest->CharacterId == characterId; });
}

void CombatServer::HangUp()
{
	for(const auto &guest : std::vector(_guests))
		guest->Socket->Close();
}

void CombatServer::StopSideFight(const Hero &hero, const std::string &key)
{
	const auto fight =
	    std::ranges::find_if(_sideFights, [&](const auto &one) { return one->CharacterId == hero.Id() && one->Key == key; });
	if(fight == _sideFights.end())
		return;
	Rift *rift = (*fight)->SharedRift();
	(*fight)->Stop();
	_sideFights.erase(fight);
	// The rift is still open to the other members, who see in it that this fight is over.
	if(rift)
		TellRift(hero.PartyId(), rift->GetSharedRiftInfo());
}

void CombatServer::JoinSideFight(Guest &guest, TavroPacketId id, const std::string &dungeonKey,
                                 const std::function<bool(SideFight &)> &enter)
{
	Hero *hero = _game.Ledger.FindHero(guest.CharacterId);
	std::shared_ptr<SideFight> fight;
	// The members of a rift have different keys for it.
	const std::string key = id == TavroPacketId::JoinRift ? dungeonKey.substr(0, dungeonKey.find(':')) : dungeonKey;
	// A price that was given back leads to no fight any more, and a decided one is not fought again.
	const auto isOpen = [&] { return !hero->Tries.contains(key) || hero->Tries[key].State <= Hero::Try::Joined; };
	if(hero && Refuses == TavroErrorCode::Success && isOpen()) {
		StopSideFight(*hero, key);
		fight = std::make_shared<SideFight>(_game, *hero, key);
		if(!enter(*fight))
			fight = nullptr;
	}
	if(fight) {
		_sideFights.push_back(fight);
		hero->Tries[key].State = Hero::Try::Joined;
	}
	guest.Fight = fight;
	const auto code = fight ? TavroErrorCode::Success : TavroErrorCode::InstanceInvalidDungeonInfo;
	const auto snapshot = fight && id != TavroPacketId::JoinArena ? fight->Snapshot() : nullptr;
	if(id == TavroPacketId::JoinArena)
		guest.Send(id, code, guest.RoomId, guest.CharacterId, dungeonKey, fight ? fight->ArenaSnapshot() : nullptr);
	else if(id == TavroPacketId::JoinInstance)
		guest.Send(id, code, guest.RoomId, guest.CharacterId, snapshot);
	else
		guest.Send(id, code, guest.RoomId, guest.CharacterId, dungeonKey, snapshot);
}

void CombatServer::Receive(const std::shared_ptr<Guest> &guest, std::string_view bytes)
{
	try {
		guest->Translator.OnReceive(bytes, [&](int32_t id, PacketReader in) { Handle(guest, id, in); });
	}
	catch(const std::exception &error) {
		TavroLog::LogError("A client of the combat server: {0}", error.what());
		guest->Socket->Close();
	}
}

void CombatServer::Handle(const std::shared_ptr<Guest> &guest, int32_t id, PacketReader &in)
{
	switch(TavroPacketId(id)) {
	case TavroPacketId::JoinAdventure: {
		const auto [roomId, characterId, channel, joinExistRoom] = Read<std::string, std::string, int32_t, bool>(in);
		// The join packet's channel is 1-based; the chat's is 0-based.
		guest->Channel = std::max(channel, 1) - 1;
		return JoinAdventure(guest, roomId, characterId);
	}
	case TavroPacketId::JoinInstance: {
		// The fields are the room, the character and the dungeon's settings.
		const auto settings = nlohmann::json::parse(std::get<2>(Read<std::string, std::string, std::string>(in)), nullptr, false);
		const std::string dungeonId = TavroJson::ParseString(settings, "dungeonId").value_or("");
		return JoinSideFight(*guest, TavroPacketId::JoinInstance, dungeonId, [&](SideFight &fight) {
			auto dungeon = std::make_unique<DungeonInstance>(fight);
			return dungeon->Load(settings) && fight.EnterInstance(std::move(dungeon));
		});
	}
	case TavroPacketId::JoinInstance2: {
		std::string dungeonId;
		uint64_t dungeonUid, stageUid, affix1, affix2, affix3, affix4;
		int32_t type, grade, level;
		std::tie(std::ignore, std::ignore, dungeonId, dungeonUid, stageUid, type, grade, level, affix1, affix2, affix3, affix4) =
		    Read<std::string, std::string, std::string, uint64_t, uint64_t, int32_t, int32_t, int32_t, uint64_t, uint64_t,
		         uint64_t, uint64_t>(in);
		return JoinSideFight(*guest, TavroPacketId::JoinInstance, dungeonId, [&](SideFight &fight) {
			auto dungeon = std::make_unique<DungeonInstance>(fight);
			dungeon->DbId = dungeonId;
			dungeon->CurStageUid = stageUid;
			dungeon->DungeonCriteriaType = GameData::DungeonCriteriaType(type);
			dungeon->Grade = uint32_t(std::max(grade, 0));
			dungeon->Level = uint32_t(std::max(level, 1));
			for(const uint64_t affix : {affix1, affix2, affix3, affix4})
				if(affix)
					dungeon->AffixList.push_back(affix);
			return dungeon->Load(dungeonUid) && fight.EnterInstance(std::move(dungeon));
		});
	}
	case TavroPacketId::JoinWorldBoss: {
		// The fields are the room, the character and the dungeon's key.
		const std::string key = std::get<2>(Read<std::string, std::string, std::string>(in));
		return JoinSideFight(*guest, TavroPacketId::JoinWorldBoss, key,
		                     [&](SideFight &fight) { return fight.EnterWorldBoss(key); });
	}
	case TavroPacketId::JoinRift: {
		// The same fields.
		const std::string key = std::get<2>(Read<std::string, std::string, std::string>(in));
		return JoinSideFight(*guest, TavroPacketId::JoinRift, key, [&](SideFight &fight) {
			const Hero *hero = _game.Ledger.FindHero(guest->CharacterId);
			const std::string id = key.substr(0, key.find(':'));
			for(const DBSchema::DBInstanceRift &record : hero->State.InstanceRifts())
				if(record.Dbid() == id) {
					std::shared_ptr<Rift> &rift = _rifts[id];
					if(!rift) {
						auto shared = std::make_shared<SharedRift>();
						shared->dungeonId = id;
						shared->dungeonUid = record.DungeonUid();
						shared->stageUid = record.StageUid();
						shared->level = uint32_t(record.Level());
						shared->grade = uint32_t(record.Grade());
						shared->startTimestamp = record.StartTimestamp();
						shared->endTimestamp = record.EndTimestamp();
						for(const auto &member : record.MemberInfo()) {
							SharedRiftCharacter &fighter = shared->characters.emplace_back();
							fighter.characterId = member.CharacterId();
							if(const Hero *known = _game.Ledger.FindHero(fighter.characterId))
								fighter.nickname = known->State.Character().Nickname();
						}
						rift = std::make_shared<Rift>();
						rift->OpenRift(std::move(shared));
					}
					if(!fight.EnterRift(rift, key))
						return false;
					Log(*hero, PartyLogType::RiftJoin, record.StageUid(), uint32_t(record.Grade()));
					return true;
				}
			return false;
		});
	}
	case TavroPacketId::JoinArena: {
		// The same fields, followed by the opponent's id, which the key contains too.
		const std::string key = std::get<2>(Read<std::string, std::string, std::string, std::string>(in));
		return JoinSideFight(*guest, TavroPacketId::JoinArena, key, [&](SideFight &fight) {
			const Hero *target = _game.Ledger.FindHero(key.substr(key.find(':') + 1));
			return target && fight.EnterArena(*target, key);
		});
	}
	case TavroPacketId::CheckConnection: {
		const auto [requestId, token] = Read<int64_t, std::string>(in);
		return guest->Send(TavroPacketId::CheckConnection, requestId, token);
	}
	case TavroPacketId::UpdatePartyMemberStatus: {
		PartyMemberStatus status;
		DeSerialize(status, in);
		const auto room = _rooms.find(guest->RoomId);
		if(room == _rooms.end())
			return;
		status.CharacterId = guest->CharacterId;
		room->second->Status.OnConnected(guest->CharacterId) = status;
		return Tell(guest->RoomId, TavroPacketId::UpdatePartyMemberStatus, guest->RoomId, status);
	}
	case TavroPacketId::SendChattingMessage: {
		const auto [type, text] = Read<ChattingType, std::string>(in);
		const Hero *hero = _game.Ledger.FindHero(guest->CharacterId);
		const auto room = _rooms.find(guest->RoomId);
		if(!hero || room == _rooms.end())
			return;
		const ChattingMessage message = Said(*hero, type, text);
		if(type == ChattingType::Party) {
			room->second->Chat.AddChatting(message);
			return Tell(guest->RoomId, TavroPacketId::RecvChattingMessage, message);
		}
		// League members read another chat than everybody else.
		for(const auto &other : _guests)
			if(const Hero *listener = _game.Ledger.FindHero(other->CharacterId);
			   listener && other->Channel == guest->Channel && GetPublicChat(*listener) == GetPublicChat(*hero))
				other->Send(TavroPacketId::RecvChattingMessage, message);
		return;
	}
	case TavroPacketId::ChangeChattingChannel:
		std::tie(guest->Channel) = Read<int32_t>(in);
		return guest->Send(TavroPacketId::ChangeChattingChannel, guest->Channel);
	case TavroPacketId::ChattingChannelList: {
		ChattingChannelList channels;
		channels.Initialize(ChattingType::General, 10, 100, 100);
		for(int index = 0; const int crowd : Crowds)
			if(ChattingChannel *channel = channels.GetChannel(index++))
				while(channel->CurrentUser() < crowd)
					channel->AddUser();
		for(const auto &other : _guests)
			if(ChattingChannel *channel = channels.GetChannel(other->Channel))
				channel->AddUser();
		return guest->Send(TavroPacketId::ChattingChannelList, guest->Channel, channels);
	}
	default:
		return;
	}
}

void CombatServer::JoinAdventure(const std::shared_ptr<Guest> &guest, const std::string &roomId, const std::string &characterId)
{
	const auto refuse = [&](TavroErrorCode code) { guest->Send(TavroPacketId::JoinAdventure, code, roomId, characterId); };
	const Hero *hero = _game.Ledger.FindHero(characterId);
	if(Refuses != TavroErrorCode::Success)
		return refuse(Refuses);
	if(!hero || hero->PartyId() != roomId)
		return refuse(TavroErrorCode::JoinRoomUnmatched);
	// A new connection of a character replaces its old one.
	for(const auto &other : std::vector(_guests))
		if(other != guest && other->CharacterId == characterId) {
			other->Socket->Close();
			// At once, or the others would be told of it after the arrival.
			Leave(*other);
		}
	try {
		if(!HasRoom(roomId))
			_rooms.emplace(roomId, std::make_unique<Room>(_game, roomId));
	}
	catch(const Refusal &) {
		return refuse(TavroErrorCode::DungeonLoadFailed);
	}
	catch(const std::exception &error) {
		TavroLog::LogError("The room {0} can't be built: {1}", roomId, error.what());
		return refuse(TavroErrorCode::DungeonLoadFailed);
	}
	const std::unique_ptr<Room> &room = _rooms.at(roomId);
	room->LastVisit = TavroTime::UtcNowULong();
	const PartyMemberStatus status = room->Status.OnConnected(characterId);
	Tell(roomId, TavroPacketId::UpdatePartyMemberStatus, roomId, status);
	Log(*hero, PartyLogType::Connect);
	guest->CharacterId = characterId;
	guest->RoomId = roomId;
	++Arrivals;
	guest->Send(TavroPacketId::JoinAdventure, TavroErrorCode::Success, roomId, characterId, room->Status, room->Log,
	            room->Chat.GetPartyChatting(GetJoinTimestamp(*hero)), room->Snapshot());
}

bool CombatServer::StartChallenge(const Hero &hero, uint64_t stageUid)
{
	const auto room = _rooms.find(hero.PartyId());
	if(room == _rooms.end() || room->second->Adventure().IsChallenging)
		return false;
	room->second->Adventure().OnChallengeStarted(hero.Id(), stageUid);
	return true;
}

void CombatServer::StartHunting(const Hero &hero, bool serialBoss, uint64_t buffEndTimestamp)
{
	const auto room = _rooms.find(hero.PartyId());
	if(room == _rooms.end())
		return;
	DungeonAdventure &adventure = room->second->Adventure();
	// On its own, since a hunt that begins during a boss fight would have no wind.
	adventure.UpdateAutoHuntingBuff(buffEndTimestamp);
	adventure.OnAutoHuntingStart(hero.Id(), hero.State.Party().StageUid(), serialBoss, 0);
	Log(hero, PartyLogType::BattleAutoHunting, hero.State.Party().StageUid());
	Tell(room->first, TavroPacketId::AutoHuntingStart, room->first, hero.Id(), adventure.GetChallengeCount(), buffEndTimestamp);
}

void CombatServer::UpdateParty(const std::string &partyId)
{
	Tell(partyId, TavroPacketId::UpdatePartyMember, partyId);
}

void CombatServer::Log(const std::string &partyId, const PartyLogMessage &message)
{
	const auto room = _rooms.find(partyId);
	if(room == _rooms.end())
		return;
	room->second->Log.AddLog(message);
	Tell(partyId, TavroPacketId::UpdatePartyLog, partyId, message);
}

void CombatServer::Log(const Hero &hero, PartyLogType what, uint64_t uid, uint32_t grade)
{
	Log(hero.PartyId(), {what, hero.State.Character().Nickname(), uid, grade});
}

void CombatServer::LogFinds(const Hero &hero, const Protocol::ResCharacterSelect &before)
{
	if(!HasRoom(hero.PartyId()))
		return;
	for(const uint64_t uid : GetRareFinds(before.Equips(), hero.State.Equips()))
		Log(hero, PartyLogType::AcquireEquip, uid);
	for(const uint64_t uid : GetRareFinds(before.Skills(), hero.State.Skills()))
		Log(hero, PartyLogType::AcquireSkill, uid);
}

void CombatServer::Say(const Hero &hero, const std::string &text)
{
	for(const auto &guest : _guests)
		if(const Hero *listener = _game.Ledger.FindHero(guest->CharacterId))
			guest->Send(TavroPacketId::RecvChattingMessage, Said(hero, GetPublicChat(*listener), text));
}

} // namespace Tavro::StandIn
