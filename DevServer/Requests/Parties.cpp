#include "DevServer/Requests/Requests.h"

#include "DevServer/CombatServer.h"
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

Hero *FindParty(Visit &visit, const std::string &partyId)
{
	for(auto &[id, hero] : visit.Ledger.Heroes)
		if(hero.PartyId() == partyId)
			return &hero;
	throw Refusal{ResponseInfo::ER_PARTY_NOT_EXISTS};
}

void Tell(Visit &visit, const std::string &partyId)
{
	if(visit.Server.Combat)
		visit.Server.Combat->UpdateParty(partyId);
}

/// Out of the party, into one of its own. The others go on without.
void Leave(Visit &visit, Hero &hero)
{
	const std::vector<Hero *> members = visit.Ledger.PartyOf(hero);
	if(members.size() < 2)
		return;
	const std::string partyId = hero.PartyId();
	DBSchema::DBParty party = hero.State.Party();
	SetPlace(party, FindPlace(party, hero.Id()), nullptr);
	Hero *other = members[members[0] == &hero];
	if(party.CaptainCharacterId() == hero.Id()) {
		party.SetCaptainCharacterId(other->Id());
		party.SetCaptainCharacterNickname(other->State.Character().Nickname());
	}
	*other->State.MutableParty() = party;
	visit.Server.ShareParty(*other);
	const DBSchema::DBParty left = hero.State.Party();
	FoundParty(visit.Server, hero);
	// The road goes on where it was.
	hero.State.MutableParty()->SetChapterUid(left.ChapterUid());
	hero.State.MutableParty()->SetDungeonUid(left.DungeonUid());
	hero.State.MutableParty()->SetStageUid(left.StageUid());
	Tell(visit, partyId);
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
	for(const Hero *member : visit.Ledger.PartyOf(hero)) {
		*suggest.AddMembers() = member->State.Character();
		suggest.SetActiveTimestamp(std::max(suggest.ActiveTimestamp(), member->State.Character().ActiveTimestamp()));
	}
}

} // namespace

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
}

void AddPartyRequests(GameServer &server)
{
	server.Show<ReqPartyMemberInfo, ReqPartyRequestInvite>();
	server.On<ReqPartyInfo>([](Visit &visit, const ReqPartyInfo &request, ResPartyInfo &answer) {
		const Hero *any = request.PartyId().empty() ? visit.Hero : FindParty(visit, request.PartyId());
		*answer.MutableParty() = any->State.Party();
		for(const Hero *member : visit.Ledger.PartyOf(*any))
			*answer.AddMemberInfo() = visit.Server.Describe(*member);
	});
	const auto suggest = [](Visit &visit, auto &answer, uint32_t limit, const auto &isWanted) {
		std::set<std::string> seen{visit.Hero->PartyId()};
		for(const auto &[id, hero] : visit.Ledger.Heroes)
			if(isWanted(hero.State.Party()) && seen.insert(hero.PartyId()).second && answer.PartySuggests().size() < int(limit))
				Suggest(visit, hero, *answer.MutablePartySuggests());
	};
	server.On<ReqPartySuggest>([=](Visit &visit, const ReqPartySuggest &request, ResPartySuggest &answer) {
		suggest(visit, answer, request.Limit() ? request.Limit() : 10, [](const DBSchema::DBParty &party) {
			return party.ExposeType() == "PET_Public" && GetMemberCount(party) < PartySize;
		});
	});
	server.On<ReqPartySearch>([=](Visit &visit, const ReqPartySearch &request, ResPartySearch &answer) {
		suggest(visit, answer, 1, [&](const DBSchema::DBParty &party) { return party.Id() == int64_t(request.Query()); });
	});

	server.On<ReqPartyJoin>([](Visit &visit, const ReqPartyJoin &request, ResPartyJoin &answer) {
		const Hero *host = FindParty(visit, request.PartyId());
		DBSchema::DBParty party = host->State.Party();
		if(FindPlace(party, visit.Hero->Id()) >= 0)
			throw Refusal{ResponseInfo::ER_PARTY_ALREADY_HAVE_PARTY};
		if(GetEntry(party) == PartyEntry::Password && party.PrivatePassword() != request.Password())
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_PASSWORD_WRONG};
		if(GetEntry(party) == PartyEntry::Request)
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_ACCEPT_TYPE_MANUAL};
		const int place = FindPlace(party, "");
		if(place < 0)
			throw Refusal{ResponseInfo::ER_PARTY_JOIN_FULL};
		Leave(visit, *visit.Hero);
		SetPlace(party, place, visit.Hero);
		ResCharacterSelect &state = visit.State();
		*state.MutableParty() = party;
		*state.MutableCharacterCoPartySetting() = host->State.CharacterCoPartySetting();
		*state.MutablePartyInstance() = host->State.PartyInstance();
		*state.MutablePartyProcess() = host->State.PartyProcess();
		*answer.MutableCombatServerInfo() = GetRoom(visit);
		visit.Server.ShareParty(*visit.Hero);
		Tell(visit, party.Dbid());
	});
	server.On<ReqPartyLeave>([](Visit &visit, const auto &, ResPartyLeave &answer) {
		Leave(visit, *visit.Hero);
		*answer.MutableCombatServerInfo() = GetRoom(visit);
	});
	const auto lead = [](Visit &visit) -> DBSchema::DBParty & {
		DBSchema::DBParty &party = *visit.State().MutableParty();
		if(!IsCaptain(party, visit.Hero->Id()))
			throw Refusal{ResponseInfo::ER_PARTY_NO_AUTH};
		return party;
	};
	server.On<ReqPartyExile>([=](Visit &visit, const ReqPartyExile &request, auto &) {
		if(FindPlace(lead(visit), request.ExileCharacterId()) < 0 || request.ExileCharacterId().empty())
			throw Refusal{ResponseInfo::ER_PARTY_NOT_EXISTS};
		Leave(visit, *visit.Ledger.FindHero(request.ExileCharacterId()));
	});
	server.On<ReqPartyEdit>([=](Visit &visit, const ReqPartyEdit &request, auto &) {
		DBSchema::DBParty &party = lead(visit);
		party.SetName(request.Name());
		party.SetDesc(request.Desc());
		party.SetExposeType(GameData::PartyExposeType_Name(request.exposetype()));
		party.SetAcceptType(GameData::PartyPublicAcceptType_Name(request.accepttype()));
		party.SetAcceptAutoType(GameData::PartyPublicAcceptAutoType_Name(request.acceptautotype()));
		party.SetPrivatePassword(request.PrivatePassword());
	});
	server.On<ReqPartyDelegateCaptain>([=](Visit &visit, const ReqPartyDelegateCaptain &request, auto &) {
		DBSchema::DBParty &party = lead(visit);
		const Hero *next = visit.Ledger.FindHero(request.CaptainCharacterId());
		if(!next || next->PartyId() != party.Dbid())
			throw Refusal{ResponseInfo::ER_PARTY_NOT_EXISTS};
		party.SetCaptainCharacterId(next->Id());
		party.SetCaptainCharacterNickname(next->State.Character().Nickname());
	});
}

} // namespace Tavro::StandIn
