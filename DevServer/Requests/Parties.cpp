#include "DevServer/Requests/Requests.h"

#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Company.h"
#include "GameLogic/Log/PartyLog.h"
#include "Rules/Instances.h"
#include "Rules/Parties.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

constexpr int PartySize = 4;

const google::protobuf::FieldDescriptor *PlaceField(int place, const char *kind, const char *what)
{
	return DBSchema::DBParty::descriptor()->FindFieldByName(kind + std::to_string(place) + what);
}

/// Puts a character into a place of a party, or leaves the place empty.
void SetPlace(DBSchema::DBParty &party, int place, const Hero *hero)
{
	const auto &reflection = *party.GetReflection();
	reflection.SetString(&party, PlaceField(place, "user", "Id"), hero ? hero->State.Character().UserId() : "");
	reflection.SetUInt64(&party, PlaceField(place, "user", "JoinTimestamp"), hero ? TavroTime::UtcNowULong() : 0);
	reflection.SetString(&party, PlaceField(place, "character", "Id"), hero ? hero->Id() : "");
	reflection.SetUInt64(&party, PlaceField(place, "character", "Uid"), hero ? hero->State.Character().Uid() : 0);
}

int FindPlace(const DBSchema::DBParty &party, const std::string &characterId)
{
	for(int place = 0; place < PartySize; ++place)
		if(party.GetReflection()->GetString(party, PlaceField(place, "character", "Id")) == characterId)
			return place;
	return -1;
}

/// A member of the party; null when it doesn't exist.
Hero *FindMember(Ledger &ledger, const std::string &partyId)
{
	for(auto &[id, hero] : ledger.Heroes)
		if(hero.PartyId() == partyId)
			return &hero;
	return nullptr;
}

Hero &FindParty(Ledger &ledger, const std::string &partyId)
{
	if(Hero *member = FindMember(ledger, partyId))
		return *member;
	throw Refusal{ResponseInfo::ER_PARTY_NOT_EXISTS};
}

/// Notifies the party that a member joined or left.
void Tell(GameServer &server, const std::string &partyId, PartyLogType what, const Hero &hero)
{
	if(!server.Combat)
		return;
	server.Combat->Log(partyId, {what, hero.State.Character().Nickname()});
	server.Combat->UpdateParty(partyId);
}

void Dismiss(DBSchema::DBParty &party, const std::string &characterId)
{
	RemoveIf(*party.MutableManagerIds(), [&](const std::string &id) { return id == characterId; });
}

void SetCaptain(DBSchema::DBParty &party, const Hero &hero)
{
	party.SetCaptainCharacterId(hero.Id());
	party.SetCaptainCharacterNickname(hero.State.Character().Nickname());
	Dismiss(party, hero.Id());
}

} // namespace

void Leave(GameServer &server, Hero &hero, PartyLogType how)
{
	const std::vector<Hero *> members = server.Ledger.PartyOf(hero);
	if(members.size() < 2)
		return;
	DBSchema::DBParty party = hero.State.Party();
	SetPlace(party, FindPlace(party, hero.Id()), nullptr);
	Dismiss(party, hero.Id());
	Hero *other = members[members[0] == &hero];
	if(party.CaptainCharacterId() == hero.Id())
		SetCaptain(party, *other);
	*other->State.MutableParty() = party;
	server.ShareParty(*other);
	FoundParty(server, hero);
	// The new party keeps the adventure progress.
	hero.State.MutableParty()->SetChapterUid(party.ChapterUid());
	hero.State.MutableParty()->SetDungeonUid(party.DungeonUid());
	hero.State.MutableParty()->SetStageUid(party.StageUid());
	Tell(server, party.Dbid(), how, hero);
}

namespace {

/// Whether a character meets a party's condition for joining without approval. `member` is one of its members.
bool Suits(const Hero &hero, const Hero &member, GameData::PartyPublicAcceptAutoType condition)
{
	const int64_t points = hero.State.Character().CombatPoint(), theirs = member.State.Character().CombatPoint();
	if(condition == GameData::PPATA_SameChapter)
		return hero.State.Adventure().MaxChapterUid() == member.State.Party().ChapterUid();
	return condition != GameData::PPATA_CombatPower30 || std::abs(points - theirs) * 100 <= theirs * 30;
}

/// The requester's party; refuses unless the requester is its captain.
DBSchema::DBParty &Lead(Visit &visit)
{
	if(!IsCaptain(visit.State().Party(), visit.Hero->Id()))
		throw Refusal{ResponseInfo::ER_PARTY_NO_AUTH};
	return *visit.State().MutableParty();
}

/// Like `Lead`, but a manager is accepted too.
DBSchema::DBParty &Manage(Visit &visit)
{
	return IsManager(visit.State().Party(), visit.Hero->Id()) ? *visit.State().MutableParty() : Lead(visit);
}

Hero &FindCompanion(Visit &visit, const std::string &characterId)
{
	Hero *other = visit.Ledger.FindHero(characterId);
	if(!other || other == visit.Hero || other->PartyId() != visit.Hero->PartyId())
		throw Refusal{ResponseInfo::ER_PARTY_NOT_EXISTS};
	return *other;
}

CombatServerInfo GetRoom(Visit &visit)
{
	CombatServerInfo info;
	info.SetHost(visit.Server.CombatHost);
	info.SetPort(uint32_t(visit.Server.CombatPort));
	info.SetRoomId(visit.Hero->PartyId());
	return info;
}

void Suggest(Visit &visit, const Hero &hero, google::protobuf::RepeatedPtrField<PartySuggest> &suggests)
{
	PartySuggest &suggest = *suggests.Add();
	*suggest.MutableParty() = hero.State.Party();
	suggest.MutableParty()->clear_privatepassword();
	for(const Hero *member : visit.Ledger.PartyOf(hero)) {
		*suggest.AddMembers() = member->State.Character();
		suggest.SetActiveTimestamp(std::max(suggest.ActiveTimestamp(), member->State.Character().ActiveTimestamp()));
	}
}

/// Registers the handlers for join requests and invitations.
void AddInvitationRequests(GameServer &server)
{
	const auto forApplicants = [](Visit &visit, const auto &use) {
		for(auto &[id, other] : visit.Ledger.Heroes)
			for(const DBSchema::DBPartyRequest &application : std::vector(other.Applications))
				if(application.PartyId() == visit.Hero->PartyId())
					use(other, application);
	};
	server.On<ReqPartyRequestInvite>([=](Visit &visit, const auto &, ResPartyRequestInvite &answer) {
		answer.SetInviteCount(uint32_t(visit.Hero->Invites.size()));
		forApplicants(visit, [&](Hero &, const auto &) { answer.SetRequestCount(answer.RequestCount() + 1); });
	});
	server.On<ReqPartyJoinRequest>([](Visit &visit, const ReqPartyJoinRequest &request, ResPartyJoinRequest &answer) {
		*answer.MutablePartyRequest() = Apply(visit.Ledger, *visit.Hero, FindParty(visit.Ledger, request.PartyId()).PartyId());
	});
	server.On<ReqPartyJoinRequestList>([=](Visit &visit, const auto &, ResPartyJoinRequestList &answer) {
		forApplicants(visit, [&](Hero &other, const DBSchema::DBPartyRequest &application) {
			PartyVolunteerInfo &volunteer = *answer.AddPartyVolunteers();
			*volunteer.MutablePartyRequest() = application;
			*volunteer.MutableCharacter() = other.State.Character();
			*volunteer.MutableAdventure() = other.State.Adventure();
		});
	});
	server.On<ReqPartyJoinRequestAccept>([=](Visit &visit, const ReqPartyJoinRequestAccept &request, auto &) {
		const std::string partyId = Manage(visit).Dbid();
		bool isKnown = false;
		forApplicants(visit, [&](Hero &other, const DBSchema::DBPartyRequest &application) {
			if(application.Dbid() != request.PartyRequestId())
				return;
			isKnown = true;
			if(request.Accept())
				Admit(visit.Server, other, partyId);
			RemoveIf(other.Applications, [&](const auto &one) { return one.PartyId() == partyId; });
		});
		if(!isKnown)
			throw Refusal{ResponseInfo::ER_PARTY_ALREADY_HAVE_PARTY};
	});

	server.On<ReqPartyCharacterSuggest>(
	    [](Visit &visit, const ReqPartyCharacterSuggest &request, ResPartyCharacterSuggest &answer) {
		    for(const auto &[id, other] : visit.Ledger.Heroes) {
			    const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(other.State.Character().Uid());
			    if(!info || other.State.Character().UserId() == visit.Account->Id() || GetMemberCount(other.State.Party()) > 1 ||
			       !std::ranges::count(request.FilterRole(), info->RoleType()) ||
			       !Suits(other, *visit.Hero, request.FilterAuto()) || answer.CharacterSuggests().size() >= int(request.Limit()))
				    continue;
			    PartyCharacterSuggest &suggest = *answer.AddCharacterSuggests();
			    *suggest.MutableCharacter() = other.State.Character();
			    *suggest.MutableAdventure() = other.State.Adventure();
		    }
	    });
	server.On<ReqPartyJoinInvite>([](Visit &visit, const ReqPartyJoinInvite &request, ResPartyJoinInvite &answer) {
		const DBSchema::DBParty &party = Manage(visit);
		Hero *other = visit.Ledger.FindHero(request.InviteCharacterId());
		if(!other)
			throw Refusal{ResponseInfo::ER_USER_NOT_EXISTS};
		if(other == visit.Hero || GetMemberCount(other->State.Party()) > 1)
			throw Refusal{ResponseInfo::ER_PARTY_ALREADY_HAVE_PARTY};
		if(GetMemberCount(party) == PartySize)
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_FULL};
		*answer.MutablePartyInvite() = Invite(visit.Ledger, *other, party.Dbid());
	});
	server.On<ReqPartyJoinInviteList>([](Visit &visit, const auto &, ResPartyJoinInviteList &answer) {
		RemoveIf(visit.Hero->Invites, [&](const auto &invite) { return !FindMember(visit.Ledger, invite.PartyId()); });
		for(const DBSchema::DBPartyInvite &invite : visit.Hero->Invites) {
			const Hero &host = FindParty(visit.Ledger, invite.PartyId());
			PartyInviteInfo &info = *answer.AddPartyInvites();
			*info.MutablePartyInvite() = invite;
			*info.MutableParty() = host.State.Party();
			info.MutableParty()->clear_privatepassword();
			for(const Hero *member : visit.Ledger.PartyOf(host))
				*info.AddMemberInfo() = visit.Server.Describe(*member);
		}
	});
	server.On<ReqPartyJoinInviteAccept>(
	    [](Visit &visit, const ReqPartyJoinInviteAccept &request, ResPartyJoinInviteAccept &answer) {
		    const DBSchema::DBPartyInvite invite = Find(visit.Hero->Invites, request.PartyInviteId());
		    if(request.Accept())
			    Admit(visit.Server, *visit.Hero, invite.PartyId());
		    RemoveIf(visit.Hero->Invites, [&](const auto &one) { return one.Dbid() == invite.Dbid(); });
		    *answer.MutablePartyInvite() = invite;
		    *answer.MutableCombatServerInfo() = GetRoom(visit);
	    });
}

/// Registers the requests that only the captain may send.
void AddCaptainRequests(GameServer &server)
{
	server.On<ReqPartyExile>([](Visit &visit, const ReqPartyExile &request, auto &) {
		Lead(visit);
		Leave(visit.Server, FindCompanion(visit, request.ExileCharacterId()), PartyLogType::PartyExile);
	});
	// Empty fields of the request leave the party's unchanged.
	server.On<ReqPartyEdit>([](Visit &visit, const ReqPartyEdit &request, auto &) {
		DBSchema::DBParty &party = Lead(visit);
		if(!request.Name().empty())
			party.SetName(request.Name());
		if(!request.Desc().empty())
			party.SetDesc(request.Desc());
		if(request.exposetype() == GameData::PET_None)
			return;
		party.SetExposeType(GameData::PartyExposeType_Name(request.exposetype()));
		if(request.accepttype() != GameData::PPAT_None)
			party.SetAcceptType(GameData::PartyPublicAcceptType_Name(request.accepttype()));
		if(request.acceptautotype() != GameData::PPATA_None)
			party.SetAcceptAutoType(GameData::PartyPublicAcceptAutoType_Name(request.acceptautotype()));
		party.SetPrivatePassword(request.PrivatePassword());
	});
	server.On<ReqPartyDelegateCaptain>([](Visit &visit, const ReqPartyDelegateCaptain &request, auto &) {
		SetCaptain(Lead(visit), FindCompanion(visit, request.CaptainCharacterId()));
	});
	server.On<ReqPartyDelegateEmptyCaptain>([](Visit &visit, const auto &, auto &) {
		if(FindCompanion(visit, visit.State().Party().CaptainCharacterId()).State.Character().Active())
			throw Refusal{ResponseInfo::ER_PARTY_NO_AUTH};
		SetCaptain(*visit.State().MutableParty(), *visit.Hero);
	});
	server.On<ReqPartyAppointManager>([](Visit &visit, const ReqPartyAppointManager &request, auto &) {
		Dismiss(Lead(visit), request.ManagerCharacterId());
		Lead(visit).AddManagerIds(FindCompanion(visit, request.ManagerCharacterId()).Id());
	});
	server.On<ReqPartyDismissManager>(
	    [](Visit &visit, const ReqPartyDismissManager &request, auto &) { Dismiss(Lead(visit), request.ManagerCharacterId()); });
}

} // namespace

void Admit(GameServer &server, Hero &hero, const std::string &partyId)
{
	const ResCharacterSelect &host = FindParty(server.Ledger, partyId).State;
	DBSchema::DBParty party = host.Party();
	const int place = FindPlace(party, "");
	if(hero.PartyId() == partyId)
		throw Refusal{ResponseInfo::ER_PARTY_ALREADY_HAVE_PARTY};
	if(place < 0)
		throw Refusal{ResponseInfo::ER_PARTY_JOIN_FULL};
	const std::string formerId = hero.PartyId();
	Leave(server, hero, PartyLogType::PartyLeave);
	SetPlace(party, place, &hero);
	hero.Invites.clear();
	hero.Applications.clear();
	*hero.State.MutableParty() = party;
	*hero.State.MutableCharacterCoPartySetting() = host.CharacterCoPartySetting();
	*hero.State.MutablePartyInstance() = host.PartyInstance();
	*hero.State.MutablePartyProcess() = host.PartyProcess();
	*hero.State.MutableInstanceChapters() = host.InstanceChapters();
	*hero.State.MutableInstanceMines() = host.InstanceMines();
	// A newcomer sees the party's open rift, but can't enter it or open another.
	for(const DBSchema::DBInstanceRift &rift : host.InstanceRifts())
		if(GetState(rift, hero.Id()) == InstanceState::Unavailable) {
			hero.State.clear_instancerifts();
			*hero.State.AddInstanceRifts() = rift;
		}
	for(const auto type : {GameData::PProcessT_Challenge, GameData::PProcessT_AutoHunting})
		CountProcess(hero, type, 0);
	server.ShareParty(hero);
	Tell(server, party.Dbid(), PartyLogType::PartyJoin, hero);
	// A player who is admitted by another is notified over the combat connection.
	if(server.Combat)
		server.Combat->UpdateParty(formerId);
}

template <class T> static T &Ask(Ledger &ledger, std::vector<T> &asked, const std::string &partyId, ResponseInfo::ErrorCode twice)
{
	if(std::ranges::count(asked, partyId, &T::PartyId))
		throw Refusal{twice};
	T &record = asked.emplace_back();
	record.SetProc("load");
	record.SetDbid(ledger.NewId("V"));
	record.SetPartyId(partyId);
	record.SetTimestamp(TavroTime::UtcNowULong());
	return record;
}

const DBSchema::DBPartyInvite &Invite(Ledger &ledger, Hero &hero, const std::string &partyId)
{
	return Ask(ledger, hero.Invites, partyId, ResponseInfo::ER_PARTY_INVITE_DUPLICATED);
}

const DBSchema::DBPartyRequest &Apply(Ledger &ledger, Hero &hero, const std::string &partyId)
{
	DBSchema::DBPartyRequest &application = Ask(ledger, hero.Applications, partyId, ResponseInfo::ER_PARTY_REQUEST_DUPLICATED);
	application.SetCharacterId(hero.Id());
	return application;
}

void CountProcess(Hero &hero, GameData::PartyProcessType type, uint32_t count)
{
	auto &counters = *hero.State.MutablePartyProcess();
	for(const std::string &whose : {std::string(), hero.Id()}) {
		const auto found = std::ranges::find_if(
		    counters, [&](const PartyProcessInfo &one) { return one.PartyProcessType() == type && one.CharacterId() == whose; });
		PartyProcessInfo &counter = found == counters.end() ? *counters.Add() : *found;
		counter.SetPartyProcessType(type);
		counter.SetCharacterId(whose);
		counter.SetCount(counter.Count() + count);
	}
}

void FoundParty(GameServer &server, Hero &hero)
{
	DBSchema::DBParty party;
	party.SetProc("load");
	party.SetDbid(server.Ledger.NewId("P"));
	party.SetId(std::stoll(party.Dbid().substr(1)));
	party.SetVersionTimestamp(TavroTime::UtcNowULong());
	party.SetExposeType("PET_Public");
	party.SetAcceptType("PPAT_Auto");
	party.SetAcceptAutoType("PPATA_Anybody");
	party.SetLeagueId(hero.State.Character().LeagueId());
	party.SetCaptainCharacterId(hero.Id());
	party.SetCaptainCharacterNickname(hero.State.Character().Nickname());
	party.SetCoPartySettingId(hero.State.CharacterCoPartySetting().Dbid());
	party.SetChapterUid(hero.State.Adventure().MaxChapterUid());
	party.SetDungeonUid(hero.State.Adventure().MaxDungeonUid());
	party.SetStageUid(hero.State.Adventure().MaxStageUid());
	SetPlace(party, 0, &hero);
	*hero.State.MutableParty() = party;
	DBSchema::DBPartyInstance &instance = *hero.State.MutablePartyInstance();
	instance.Clear();
	instance.SetProc("load");
	instance.SetDbid(server.Ledger.NewId("N"));
	instance.SetPartyId(party.Dbid());
	instance.SetDangerGrade(1);
	hero.State.clear_partyprocess();
	for(const auto type : {GameData::PProcessT_Challenge, GameData::PProcessT_AutoHunting})
		CountProcess(hero, type, 0);
}

void AddPartyRequests(GameServer &server)
{
	AddInvitationRequests(server);
	AddCaptainRequests(server);
	server.On<ReqPartyMemberInfo>(
	    [](Visit &visit, const auto &, ResPartyMemberInfo &answer) { *answer.MutableCombatServerInfo() = GetRoom(visit); });
	server.On<ReqPartyInfo>([](Visit &visit, const ReqPartyInfo &request, ResPartyInfo &answer) {
		const Hero *any = request.PartyId().empty() ? visit.Hero : &FindParty(visit.Ledger, request.PartyId());
		*answer.MutableParty() = any->State.Party();
		for(const Hero *member : visit.Ledger.PartyOf(*any))
			*answer.AddMemberInfo() = visit.Server.Describe(*member);
	});
	const auto suggest = [](Visit &visit, auto &answer, uint32_t limit, const auto &isWanted) {
		std::set<std::string> seen;
		for(const auto &[id, hero] : visit.Ledger.Heroes)
			if(isWanted(hero.State.Party()) && seen.insert(hero.PartyId()).second && answer.PartySuggests().size() < int(limit))
				Suggest(visit, hero, *answer.MutablePartySuggests());
	};
	server.On<ReqPartySuggest>([=](Visit &visit, const ReqPartySuggest &request, ResPartySuggest &answer) {
		suggest(visit, answer, request.Limit() ? request.Limit() : 10, [&](const DBSchema::DBParty &party) {
			return party.Dbid() != visit.Hero->PartyId() && GetMemberCount(party) < PartySize &&
			       (!request.Filter() || party.AcceptType() == GameData::PartyPublicAcceptType_Name(request.Filter()));
		});
	});
	server.On<ReqPartySearch>([=](Visit &visit, const ReqPartySearch &request, ResPartySearch &answer) {
		suggest(visit, answer, 1, [&](const DBSchema::DBParty &party) { return party.Id() == int64_t(request.Query()); });
	});

	server.On<ReqPartyJoin>([](Visit &visit, const ReqPartyJoin &request, ResPartyJoin &answer) {
		const DBSchema::DBParty &party = FindParty(visit.Ledger, request.PartyId()).State.Party();
		if(GetEntry(party) == PartyEntry::Password && party.PrivatePassword() != request.Password())
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_PASSWORD_WRONG};
		if(GetEntry(party) == PartyEntry::Request)
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_ACCEPT_TYPE_MANUAL};
		Admit(visit.Server, *visit.Hero, request.PartyId());
		*answer.MutableCombatServerInfo() = GetRoom(visit);
	});
	server.On<ReqPartyLeave>([](Visit &visit, const auto &, ResPartyLeave &answer) {
		Leave(visit.Server, *visit.Hero, PartyLogType::PartyLeave);
		*answer.MutableCombatServerInfo() = GetRoom(visit);
	});
}

} // namespace Tavro::StandIn
