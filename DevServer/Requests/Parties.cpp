#include "DevServer/Requests/Requests.h"

#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Company.h"
#include "GameLogic/Log/PartyLog.h"
#include "Rules/Instances.h"
#include "Rules/Parties.h"
#include "Utils/Find.h"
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

/// Removes the places that nobody of the hero's party can enter. They would keep its own places closed.
void ForgetPlacesOfOthers(Ledger &ledger, Hero &hero)
{
	const std::vector<Hero *> party = ledger.PartyOf(hero);
	const auto isTheirs = [&party](const auto &opened) {
		return std::ranges::none_of(party, [&](const Hero *member) { return Contains(opened.JoinMembers(), member->Id()); });
	};
	RemoveIf(*hero.State.MutableInstanceChapters(), isTheirs);
	RemoveIf(*hero.State.MutableInstanceMines(), isTheirs);
	RemoveIf(*hero.State.MutableInstanceRifts(), [&party](const DBSchema::DBInstanceRift &rift) {
		return std::ranges::none_of(party, [&](const Hero *member) { return GetTryCount(rift, member->Id()).has_value(); });
	});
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
	// Whoever comes back brings the loadout that he has then.
	MatchFormations(server.Ledger, *other);
	server.ShareParty(*other);
	FoundParty(server, hero);
	for(Hero *member : members)
		ForgetPlacesOfOthers(server.Ledger, *member);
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

/// Whether the requester joins the party only with its approval.
bool MustAsk(Context &context, const DBSchema::DBParty &party)
{
	if(GetEntry(party) != PartyEntry::Free)
		return GetEntry(party) == PartyEntry::Request;
	const Hero *captain = context.Ledger.FindHero(party.CaptainCharacterId());
	return captain && !Suits(*context.Hero, *captain, ReadMember<GameData::PartyPublicAcceptAutoType>(party.AcceptAutoType()));
}

/// The requester's party; refuses unless the requester is its captain.
DBSchema::DBParty &Lead(Context &context)
{
	if(!IsCaptain(context.State().Party(), context.Hero->Id()))
		throw Refusal{ResponseInfo::ER_PARTY_NO_AUTH};
	return *context.State().MutableParty();
}

/// Like `Lead`, but a manager is accepted too.
DBSchema::DBParty &Manage(Context &context)
{
	return IsManager(context.State().Party(), context.Hero->Id()) ? *context.State().MutableParty() : Lead(context);
}

Hero &FindCompanion(Context &context, const std::string &characterId)
{
	Hero *other = context.Ledger.FindHero(characterId);
	if(!other || other == context.Hero || other->PartyId() != context.Hero->PartyId())
		throw Refusal{ResponseInfo::ER_PARTY_NOT_EXISTS};
	return *other;
}

CombatServerInfo GetRoom(Context &context)
{
	CombatServerInfo info;
	info.SetHost(context.Server.CombatHost);
	info.SetPort(uint32_t(context.Server.CombatPort));
	info.SetRoomId(context.Hero->PartyId());
	return info;
}

void Suggest(Context &context, const Hero &hero, google::protobuf::RepeatedPtrField<PartySuggest> &suggests)
{
	PartySuggest &suggest = *suggests.Add();
	*suggest.MutableParty() = Introduce(context, hero.State.Party());
	for(const Hero *member : context.Ledger.PartyOf(hero)) {
		*suggest.AddMembers() = member->State.Character();
		suggest.SetActiveTimestamp(std::max(suggest.ActiveTimestamp(), member->State.Character().ActiveTimestamp()));
	}
}

/// Registers the handlers for join requests and invitations.
void AddInvitationRequests(GameServer &server)
{
	const auto forApplicants = [](Context &context, const auto &use) {
		for(auto &[id, other] : context.Ledger.Heroes)
			for(const DBSchema::DBPartyRequest &application : std::vector(other.Applications))
				if(application.PartyId() == context.Hero->PartyId())
					use(other, application);
	};
	const auto dropStaleInvites = [](Context &context) {
		RemoveIf(context.Hero->Invites, [&](const auto &invite) { return !FindMember(context.Ledger, invite.PartyId()); });
	};
	// Only what the player can open is counted: invitations while he has no companions, applicants while there is a free place.
	server.On<ReqPartyRequestInvite>([=](Context &context, const auto &, ResPartyRequestInvite &answer) {
		dropStaleInvites(context);
		if(GetMemberCount(context.State().Party()) == 1)
			answer.SetInviteCount(uint32_t(context.Hero->Invites.size()));
		if(GetMemberCount(context.State().Party()) < PartySize)
			forApplicants(context, [&](Hero &, const auto &) { answer.SetRequestCount(answer.RequestCount() + 1); });
	});
	server.On<ReqPartyJoinRequest>([](Context &context, const ReqPartyJoinRequest &request, ResPartyJoinRequest &answer) {
		*answer.MutablePartyRequest() =
		    Apply(context.Ledger, *context.Hero, FindParty(context.Ledger, request.PartyId()).PartyId());
	});
	server.On<ReqPartyJoinRequestList>([=](Context &context, const auto &, ResPartyJoinRequestList &answer) {
		forApplicants(context, [&](Hero &other, const DBSchema::DBPartyRequest &application) {
			PartyVolunteerInfo &volunteer = *answer.AddPartyVolunteers();
			*volunteer.MutablePartyRequest() = application;
			*volunteer.MutableCharacter() = other.State.Character();
			*volunteer.MutableAdventure() = other.State.Adventure();
		});
	});
	server.On<ReqPartyJoinRequestAccept>([=](Context &context, const ReqPartyJoinRequestAccept &request, auto &) {
		const std::string partyId = Manage(context).Dbid();
		bool isKnown = false;
		forApplicants(context, [&](Hero &other, const DBSchema::DBPartyRequest &application) {
			if(application.Dbid() != request.PartyRequestId())
				return;
			isKnown = true;
			if(request.Accept())
				Admit(context.Server, other, partyId);
			RemoveIf(other.Applications, [&](const auto &one) { return one.PartyId() == partyId; });
		});
		if(!isKnown)
			throw Refusal{ResponseInfo::ER_PARTY_ALREADY_HAVE_PARTY};
	});

	server.On<ReqPartyCharacterSuggest>([](Context &context, const ReqPartyCharacterSuggest &request,
	                                       ResPartyCharacterSuggest &answer) {
		for(const auto &[id, other] : context.Ledger.Heroes) {
			const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(other.State.Character().Uid());
			if(!info || other.State.Character().UserId() == context.Account->Id() || GetMemberCount(other.State.Party()) > 1 ||
			   !std::ranges::count(request.FilterRole(), info->RoleType()) ||
			   !Suits(other, *context.Hero, request.FilterAuto()) || answer.CharacterSuggests().size() >= int(request.Limit()))
				continue;
			PartyCharacterSuggest &suggest = *answer.AddCharacterSuggests();
			*suggest.MutableCharacter() = other.State.Character();
			*suggest.MutableAdventure() = other.State.Adventure();
		}
	});
	server.On<ReqPartyJoinInvite>([](Context &context, const ReqPartyJoinInvite &request, ResPartyJoinInvite &answer) {
		const DBSchema::DBParty &party = Manage(context);
		Hero *other = context.Ledger.FindHero(request.InviteCharacterId());
		if(!other)
			throw Refusal{ResponseInfo::ER_USER_NOT_EXISTS};
		if(other == context.Hero || GetMemberCount(other->State.Party()) > 1)
			throw Refusal{ResponseInfo::ER_PARTY_ALREADY_HAVE_PARTY};
		if(GetMemberCount(party) == PartySize)
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_FULL};
		*answer.MutablePartyInvite() = Invite(context.Ledger, *other, party.Dbid());
	});
	server.On<ReqPartyJoinInviteList>([=](Context &context, const auto &, ResPartyJoinInviteList &answer) {
		dropStaleInvites(context);
		for(const DBSchema::DBPartyInvite &invite : context.Hero->Invites) {
			const Hero &host = FindParty(context.Ledger, invite.PartyId());
			PartyInviteInfo &info = *answer.AddPartyInvites();
			*info.MutablePartyInvite() = invite;
			*info.MutableParty() = Introduce(context, host.State.Party());
			for(const Hero *member : context.Ledger.PartyOf(host))
				*info.AddMemberInfo() = context.Server.Describe(*member);
		}
	});
	server.On<ReqPartyJoinInviteAccept>(
	    [](Context &context, const ReqPartyJoinInviteAccept &request, ResPartyJoinInviteAccept &answer) {
		    const DBSchema::DBPartyInvite invite = Find(context.Hero->Invites, request.PartyInviteId());
		    if(request.Accept())
			    Admit(context.Server, *context.Hero, invite.PartyId());
		    RemoveIf(context.Hero->Invites, [&](const auto &one) { return one.Dbid() == invite.Dbid(); });
		    *answer.MutablePartyInvite() = invite;
		    *answer.MutableCombatServerInfo() = GetRoom(context);
	    });
}

/// Registers the requests that only the captain may send.
void AddCaptainRequests(GameServer &server)
{
	server.On<ReqPartyExile>([](Context &context, const ReqPartyExile &request, auto &) {
		Lead(context);
		Leave(context.Server, FindCompanion(context, request.ExileCharacterId()), PartyLogType::PartyExile);
	});
	// Empty fields of the request leave the party's unchanged.
	server.On<ReqPartyEdit>([](Context &context, const ReqPartyEdit &request, auto &) {
		DBSchema::DBParty &party = Lead(context);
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
	server.On<ReqPartyDelegateCaptain>([](Context &context, const ReqPartyDelegateCaptain &request, auto &) {
		SetCaptain(Lead(context), FindCompanion(context, request.CaptainCharacterId()));
	});
	server.On<ReqPartyDelegateEmptyCaptain>([](Context &context, const auto &, auto &) {
		if(FindCompanion(context, context.State().Party().CaptainCharacterId()).State.Character().Active())
			throw Refusal{ResponseInfo::ER_PARTY_NO_AUTH};
		SetCaptain(*context.State().MutableParty(), *context.Hero);
	});
	server.On<ReqPartyAppointManager>([](Context &context, const ReqPartyAppointManager &request, auto &) {
		Dismiss(Lead(context), request.ManagerCharacterId());
		Lead(context).AddManagerIds(FindCompanion(context, request.ManagerCharacterId()).Id());
	});
	server.On<ReqPartyDismissManager>([](Context &context, const ReqPartyDismissManager &request, auto &) {
		Dismiss(Lead(context), request.ManagerCharacterId());
	});
}

} // namespace

DBSchema::DBParty Introduce(Context &context, DBSchema::DBParty party)
{
	if(party.Dbid() == context.Hero->PartyId())
		return party;
	party.clear_privatepassword();
	if(MustAsk(context, party))
		party.SetAcceptType(GameData::PartyPublicAcceptType_Name(GameData::PPAT_Manual));
	return party;
}

void Admit(GameServer &server, Hero &hero, const std::string &partyId)
{
	Hero &companion = FindParty(server.Ledger, partyId);
	const ResCharacterSelect &host = companion.State;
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
	*hero.State.MutableParty() = *companion.State.MutableParty() = party;
	// Before the party's formation replaces his own, which has his loadout for bosses.
	MatchFormations(server.Ledger, companion);
	*hero.State.MutableCharacterCoPartySetting() = host.CharacterCoPartySetting();
	// A newcomer shows the others the way to the floors of the mines that he has reached.
	DBSchema::DBPartyInstance instance = host.PartyInstance();
	for(const uint64_t floorUid : hero.State.PartyInstance().ClearMineStageUids())
		if(!Contains(instance.ClearMineStageUids(), floorUid))
			instance.AddClearMineStageUids(floorUid);
	*hero.State.MutablePartyInstance() = instance;
	*hero.State.MutablePartyProcess() = host.PartyProcess();
	*hero.State.MutableInstanceChapters() = host.InstanceChapters();
	*hero.State.MutableInstanceMines() = host.InstanceMines();
	// A newcomer sees the party's open rift, but can't enter it or open another. He keeps one that he can enter.
	for(const DBSchema::DBInstanceRift &rift : host.InstanceRifts())
		if(GetState(rift, hero.Id()) == InstanceState::Unavailable && !HasOpenRift(hero)) {
			hero.State.clear_instancerifts();
			*hero.State.AddInstanceRifts() = rift;
		}
	for(const auto type : {GameData::PProcessT_Challenge, GameData::PProcessT_AutoHunting})
		CountProcess(hero, type, 0);
	MatchFormations(server.Ledger, hero);
	server.ShareParty(hero);
	// Accepted now, an application to another party would take the applicant out of this one.
	for(Hero *member : server.Ledger.PartyOf(hero))
		member->Applications.clear();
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
	if(GetMemberCount(hero.State.Party()) > 1)
		throw Refusal{ResponseInfo::ER_PARTY_ALREADY_HAVE_PARTY};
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
	SetOutAlone(hero, party);
	SetPlace(party, 0, &hero);
	*hero.State.MutableParty() = party;
	DBSchema::DBPartyInstance &instance = *hero.State.MutablePartyInstance();
	// Whoever leaves a party still knows how deep he has been in the mines.
	instance.SetDangerPoint(0);
	instance.SetOpenTotalCount(0);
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
	    [](Context &context, const auto &, ResPartyMemberInfo &answer) { *answer.MutableCombatServerInfo() = GetRoom(context); });
	server.On<ReqPartyInfo>([](Context &context, const ReqPartyInfo &request, ResPartyInfo &answer) {
		const Hero *any = request.PartyId().empty() ? context.Hero : &FindParty(context.Ledger, request.PartyId());
		*answer.MutableParty() = Introduce(context, any->State.Party());
		for(const Hero *member : context.Ledger.PartyOf(*any))
			*answer.AddMemberInfo() = context.Server.Describe(*member);
	});
	const auto suggest = [](Context &context, auto &answer, uint32_t limit, const auto &isWanted) {
		std::set<std::string> seen;
		for(const auto &[id, hero] : context.Ledger.Heroes)
			if(isWanted(hero.State.Party()) && seen.insert(hero.PartyId()).second && answer.PartySuggests().size() < int(limit))
				Suggest(context, hero, *answer.MutablePartySuggests());
	};
	server.On<ReqPartySuggest>([=](Context &context, const ReqPartySuggest &request, ResPartySuggest &answer) {
		suggest(context, answer, request.Limit() ? request.Limit() : 10, [&](const DBSchema::DBParty &party) {
			return party.Dbid() != context.Hero->PartyId() && GetMemberCount(party) < PartySize &&
			       (!request.Filter() ||
			        Introduce(context, party).AcceptType() == GameData::PartyPublicAcceptType_Name(request.Filter()));
		});
	});
	server.On<ReqPartySearch>([=](Context &context, const ReqPartySearch &request, ResPartySearch &answer) {
		suggest(context, answer, 1, [&](const DBSchema::DBParty &party) { return party.Id() == int64_t(request.Query()); });
	});

	server.On<ReqPartyJoin>([](Context &context, const ReqPartyJoin &request, ResPartyJoin &answer) {
		const DBSchema::DBParty &party = FindParty(context.Ledger, request.PartyId()).State.Party();
		if(GetEntry(party) == PartyEntry::Password && party.PrivatePassword() != request.Password())
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_PASSWORD_WRONG};
		if(MustAsk(context, party))
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_ACCEPT_TYPE_MANUAL};
		Admit(context.Server, *context.Hero, request.PartyId());
		*answer.MutableCombatServerInfo() = GetRoom(context);
	});
	server.On<ReqPartyLeave>([](Context &context, const auto &, ResPartyLeave &answer) {
		Leave(context.Server, *context.Hero, PartyLogType::PartyLeave);
		*answer.MutableCombatServerInfo() = GetRoom(context);
	});
}

} // namespace Tavro::StandIn
