#include "DevServer/GameServer.h"

#include "DevServer/Changes.h"
#include "DevServer/CombatServer.h"
#include "DevServer/Deeds.h"
#include "DevServer/Requests/Requests.h"
#include "HttpConnection/HttpConnectionHandler.h"
#include "HttpConnection/WebText.h"
#include "Rules/CombatPoints.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using google::protobuf::FieldDescriptor, google::protobuf::Message;
using Protocol::ResponseInfo;

/// Whether a request has changed what the members see of each other. Joining and leaving are announced on their own.
static bool ConcernsParty(const Protocol::ResCharacterSelect &before, const Protocol::ResCharacterSelect &after)
{
	const DBSchema::DBParty &was = before.Party(), &is = after.Party();
	// The loadouts for bosses may have skills that the others' clients don't know yet, and would save as empty places.
	const auto loadouts = [](const auto &state) { return state.CharacterCoPartySetting().SerializeAsString(); };
	return was.Dbid() == is.Dbid() &&
	       (was.CaptainCharacterId() != is.CaptainCharacterId() || !std::ranges::equal(was.ManagerIds(), is.ManagerIds()) ||
	        was.Name() != is.Name() || before.Character().Level() != after.Character().Level() ||
	        loadouts(before) != loadouts(after));
}

GameServer::GameServer()
{
	AddAccountRequests(*this);
	AddCharacterRequests(*this);
	AddGrowthRequests(*this);
	AddAdventureRequests(*this);
	AddPartyRequests(*this);
	AddInstanceRequests(*this);
	AddEquipmentRequests(*this);
	AddSkillRequests(*this);
	AddRelicRequests(*this);
	AddBindingStoneRequests(*this);
	AddItemRequests(*this);
	AddTownRequests(*this);
	AddSocialRequests(*this);
	AddContestRequests(*this);
	AddRankingRequests(*this);
	AddArcheologyRequests(*this);
	AddPurchaseRequests(*this);
}

void GameServer::Add(const Message &request, const Message &answer, Asker asker, Handler handler)
{
	_entries.emplace(HttpConnectionHandler::ApiFromPacketName(request.GetDescriptor()->name()),
	                 Entry{request, answer, asker, std::move(handler)});
}

std::string GameServer::Answer(std::string_view path, std::string_view text)
{
	static constexpr size_t MostKept = 100;
	const auto bytes = FromWebText(text);
	// All requests begin with the same header, and this one has nothing else.
	Protocol::ReqRevisionInfo any;
	const bool isReadable = bytes && any.ParseFromString(*bytes);
	const std::string &transaction = any.ReqInfo().TransactionId();
	if(!isReadable || transaction.empty())
		return Work(path, bytes);
	if(const auto old = std::ranges::find(_answered, transaction, &Answered::Transaction); old != _answered.end())
		return old->Answer;
	_answered.push_back({transaction, Work(path, bytes)});
	if(_answered.size() > MostKept)
		_answered.pop_front();
	return _answered.back().Answer;
}

std::string GameServer::Work(std::string_view path, const std::optional<std::string> &bytes)
{
	Protocol::ResMultiItems envelope;
	ResponseInfo &info = *envelope.MutableResInfo();
	info.SetApi(path);
	const auto entry = _entries.find(path);
	try {
		if(!bytes)
			throw Refusal{ResponseInfo::ER_UNKNOWN_METHOD_ERROR};
		if(entry != _entries.end())
			Handle(entry->second, *bytes, envelope);
	}
	catch(const Refusal &refusal) {
		info.set_errorcode(refusal.Code);
	}
	catch(const std::exception &error) {
		TavroLog::LogError("{0}: {1}", path, error.what());
		info.set_errorcode(ResponseInfo::ER_EXCEPTION);
	}
	if(info.errorcode())
		envelope.clear_responses();
	info.SetResTimestamp(TavroTime::UtcNowULong());
	return ToWebText(envelope.SerializeAsString());
}

void GameServer::Handle(const Entry &entry, const std::string &bytes, Protocol::ResMultiItems &envelope)
{
	const std::unique_ptr<Message> request(entry.Request.New()), answer(entry.Answer.New());
	if(!request->ParseFromString(bytes))
		throw Refusal{ResponseInfo::ER_UNKNOWN_METHOD_ERROR};
	const auto field = [&](const char *name) { return request->GetDescriptor()->FindFieldByName(name); };
	const auto &header =
	    static_cast<const Protocol::RequestInfo &>(request->GetReflection()->GetMessage(*request, field("reqInfo")));
	Context context{*this, Ledger};
	for(auto &[id, account] : Ledger.Accounts)
		if(!header.Token().empty() && account.State.Token() == header.Token())
			context.Account = &account;
	if(!context.Account && entry.WhoAsks != Asker::Anybody)
		throw Refusal{ResponseInfo::ER_NO_AUTH};
	if(entry.WhoAsks == Asker::Character) {
		const FieldDescriptor *id = field("characterId");
		context.Hero = Ledger.FindHero(id ? request->GetReflection()->GetString(*request, id)
		                                  : context.Account->State.User().CurrentCharacterId());
		if(!context.Hero || context.Character().UserId() != context.Account->Id())
			throw Refusal{ResponseInfo::ER_AUTH_NOT_MATCH};
	}

	// A player may stay signed in for days.
	if(context.Hero) {
		OpenDay(context);
		CountPartyHunts(Ledger, *context.Hero);
	}
	StandIn::Hero former = context.Hero ? *context.Hero : StandIn::Hero();
	try {
		entry.Handle(context, *request, *answer);
	}
	catch(...) {
		if(context.Hero)
			*context.Hero = former;
		throw;
	}
	Protocol::ResCharacterSelect &before = former.State;
	if(context.Hero) {
		Protocol::ResCharacterSelect &state = context.State();
		// Into both, since the gains alone are no change of the adventure.
		for(Protocol::ResCharacterSelect *record : {&state, &before})
			if(record->HasAdventure())
				NoteGains(*record->MutableAdventure(), before.Character(), state.Character());
		CountDeeds(request->GetDescriptor()->name(), before, state);
		if(Combat) {
			Combat->LogFinds(*context.Hero, before);
			if(ConcernsParty(before, state))
				Combat->UpdateParty(context.Hero->PartyId());
		}
		*state.MutableUser() = context.Account->State.User();
		Weigh(*context.Hero);
		MatchFormations(Ledger, *context.Hero);
		CountPartyHunts(Ledger, *context.Hero);
		ShareParty(*context.Hero);
		for(const Hero *member : Ledger.PartyOf(*context.Hero))
			*state.AddMemberInfo() = Describe(*member);
		FillAnswer(*answer, before, state);
		if(entry.Request.GetDescriptor() != Protocol::ReqCharacterSelect::descriptor())
			AddNews(envelope, *answer->GetDescriptor(), context.Hero->Told, state);
	}
	HasChanged = true;

	Protocol::Response &response = *envelope.AddResponses();
	for(int i = 0; i < response.GetDescriptor()->field_count(); ++i)
		if(const FieldDescriptor *place = response.GetDescriptor()->field(i); place->message_type() == answer->GetDescriptor())
			response.GetReflection()->MutableMessage(&response, place)->CopyFrom(*answer);
	if(context.Hero) {
		context.State().clear_memberinfo();
		NoteTold(context.Hero->Told, envelope, before, context.State());
		MarkAsTold(context.State());
		MarkAsTold(context.Hero->Told);
	}
}

void GameServer::ShareParty(Hero &hero)
{
	for(Hero *member : Ledger.PartyOf(hero)) {
		if(member == &hero)
			continue;
		*member->State.MutableParty() = hero.State.Party();
		*member->State.MutableCharacterCoPartySetting() = hero.State.CharacterCoPartySetting();
		*member->State.MutablePartyInstance() = hero.State.PartyInstance();
		*member->State.MutablePartyProcess() = hero.State.PartyProcess();
		*member->State.MutableInstanceChapters() = hero.State.InstanceChapters();
		*member->State.MutableInstanceMines() = hero.State.InstanceMines();
	}
}

void GameServer::Weigh(Hero &hero)
{
	const Protocol::MemberInfo info = Describe(hero);
	const uint32_t points =
	    GetCombatPoint(info.Character(), GetChosenSkills(info.CharacterSetting(), info.Skills()),
	                   GetChosenRelics(info.CharacterSetting(), info.Relics()), info.Equips(), hero.State.AlmanacCollections());
	hero.State.MutableCharacter()->SetCombatPoint(int32_t(points));
}

Protocol::MemberInfo GameServer::Describe(const Hero &hero)
{
	Protocol::MemberInfo info;
	const Protocol::ResCharacterSelect &state = hero.State;
	const DBSchema::DBCharacter &character = state.Character();
	*info.MutableUser() = state.User();
	*info.MutableCharacter() = character;
	*info.MutableAlmanacStat() = state.AlmanacStat();
	*info.MutableCharacterSetting() = state.CharacterSetting();
	*info.MutableSkills() = state.Skills();
	*info.MutableRelics() = state.Relics();
	*info.MutableSkillSlots() = state.SkillSlots();
	for(const DBSchema::DBEquip &equip : state.Equips())
		for(const std::string &worn : {character.WeaponId(), character.ArmorId(), character.CloakId(), character.HelmetId(),
		                               character.GauntletId(), character.BootsId()})
			if(worn == equip.Dbid())
				*info.AddEquips() = equip;
	return info;
}

} // namespace Tavro::StandIn
