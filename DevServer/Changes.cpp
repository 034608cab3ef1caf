#include "DevServer/Changes.h"

#include <unordered_map>

namespace Tavro::StandIn {

using google::protobuf::Descriptor, google::protobuf::FieldDescriptor, google::protobuf::Message;

namespace {

constexpr const char *Currencies[] = {"gold", "redGem", "blueGem", "ancientCoin", "mithril", "soulStone"};

const FieldDescriptor *Field(const Message &message, const std::string &name)
{
	return message.GetDescriptor()->FindFieldByName(name);
}
std::string GetText(const Message &record, const char *name)
{
	const FieldDescriptor *field = Field(record, name);
	return field ? record.GetReflection()->GetString(record, field) : "";
}
void SetText(Message &record, const char *name, const std::string &text)
{
	if(const FieldDescriptor *field = Field(record, name))
		record.GetReflection()->SetString(&record, field, text);
}
int64_t GetAmount(const Message &record, const std::string &name)
{
	return record.GetReflection()->GetInt64(record, Field(record, name));
}

/// The field of a character's state that holds records of this type, singly or as a list.
const FieldDescriptor *FindSource(const Descriptor &type)
{
	const Descriptor &state = *Protocol::ResCharacterSelect::descriptor();
	for(int i = 0; i < state.field_count(); ++i)
		if(state.field(i)->message_type() == &type)
			return state.field(i);
	return nullptr;
}

void AddChanges(Message &answer, const FieldDescriptor &field, const Message &before, const Message &after,
                const FieldDescriptor &source)
{
	// A field that isn't a list gets the record that changed.
	const auto add = [&](const Message &record, const char *proc, const Message *former = nullptr) {
		Message &added = *(field.is_repeated() ? answer.GetReflection()->AddMessage(&answer, &field)
		                                       : answer.GetReflection()->MutableMessage(&answer, &field));
		added.CopyFrom(record);
		SetText(added, "proc", proc);
		// Calculated over the whole request, since a handler may add to a stack several times.
		if(const FieldDescriptor *delta = Field(added, "countDelta"); delta && former != &record)
			added.GetReflection()->SetInt64(&added, delta,
			                                GetAmount(record, "count") - (former ? GetAmount(*former, "count") : 0));
		// A better copy that was found also raises the grade, but it is no promotion.
		if(auto *relic = dynamic_cast<DBSchema::DBRelic *>(&added); relic && former && relic->CountDelta() <= 0)
			relic->SetGradeDelta(relic->Grade() - static_cast<const DBSchema::DBRelic *>(former)->Grade());
	};
	const auto &reflection = *after.GetReflection();
	const bool hasIds = Field(*reflection.GetMessageFactory()->GetPrototype(field.message_type()), "dbid");
	std::unordered_map<std::string, const Message *> former;
	for(int i = 0; hasIds && i < reflection.FieldSize(before, &source); ++i) {
		const Message &record = reflection.GetRepeatedMessage(before, &source, i);
		former[GetText(record, "dbid")] = &record;
	}
	for(int i = 0; i < reflection.FieldSize(after, &source); ++i) {
		const Message &record = reflection.GetRepeatedMessage(after, &source, i);
		if(!hasIds) {
			// The client replaces a list of such records as a whole.
			if(field.is_repeated())
				answer.GetReflection()->AddMessage(&answer, &field)->CopyFrom(record);
			continue;
		}
		const auto found = former.find(GetText(record, "dbid"));
		if(found == former.end())
			add(record, "add");
		else {
			if(found->second->SerializeAsString() != record.SerializeAsString())
				add(record, "update", found->second);
			former.erase(found);
		}
	}
	// A single field has room for the new record, not for the one that it replaces.
	for(const auto &[id, record] : former)
		if(field.is_repeated() || !answer.GetReflection()->HasField(answer, &field))
			add(*record, "delete", record);
}

void CopyRecord(Message &answer, const FieldDescriptor &field, const Message &state, const FieldDescriptor &source)
{
	Message &record = *answer.GetReflection()->MutableMessage(&answer, &field);
	record.CopyFrom(state.GetReflection()->GetMessage(state, &source));
	SetText(record, "proc", "update");
}

Protocol::ResourceChanges Compare(const DBSchema::DBCharacter &before, const DBSchema::DBCharacter &after)
{
	Protocol::ResourceChanges changes;
	for(const std::string name : Currencies)
		if(const int64_t now = GetAmount(after, name), delta = now - GetAmount(before, name); delta) {
			auto &change =
			    static_cast<Protocol::ValueChange &>(*changes.GetReflection()->MutableMessage(&changes, Field(changes, name)));
			change.SetCurrent(now);
			change.SetDelta(delta);
		}
	if(after.Exp() != before.Exp() || after.Level() != before.Level()) {
		changes.MutableCharacter()->SetCurrent(int32_t(after.Exp()));
		changes.MutableCharacter()->SetDelta(int32_t(after.Exp() - before.Exp()));
		changes.MutableCharacter()->SetLevelUp(after.Level() - before.Level());
	}
	return changes;
}

} // namespace

void FillAnswer(Message &answer, const Protocol::ResCharacterSelect &before, const Protocol::ResCharacterSelect &after)
{
	const Descriptor &fields = *answer.GetDescriptor();
	const auto &reflection = *answer.GetReflection();
	// A character that is selected comes whole.
	if(&fields == Protocol::ResCharacterSelect::descriptor()) {
		Protocol::ResCharacterSelect whole = after;
		whole.MergeFrom(static_cast<const Protocol::ResCharacterSelect &>(answer));
		answer.CopyFrom(whole);
	}
	for(int i = 0; i < fields.field_count(); ++i) {
		const FieldDescriptor &field = *fields.field(i);
		const Descriptor *type = field.message_type();
		if(!type || (field.is_repeated() ? reflection.FieldSize(answer, &field) > 0 : reflection.HasField(answer, &field)))
			continue;
		if(type == Protocol::ResourceChanges::descriptor())
			reflection.MutableMessage(&answer, &field)->CopyFrom(Compare(before.Character(), after.Character()));
		else if(type == Protocol::CharacterCombatPointChange::descriptor()) {
			const int32_t now = after.Character().CombatPoint(), delta = now - before.Character().CombatPoint();
			if(delta) {
				auto &change = static_cast<Protocol::CharacterCombatPointChange &>(*reflection.MutableMessage(&answer, &field));
				change.SetCurrent(now);
				change.SetDelta(delta);
			}
		}
		else if(const FieldDescriptor *source = FindSource(*type)) {
			// The client forgets the presets of a member who leaves the party, who may come back.
			if(type == DBSchema::DBCharacterPreset::descriptor() && Field(answer, "memberInfo"))
				AddChanges(answer, field, Protocol::ResCharacterSelect::default_instance(), after, *source);
			else if(source->is_repeated())
				AddChanges(answer, field, before, after, *source);
			else if(!field.is_repeated() && after.GetReflection()->HasField(after, source))
				CopyRecord(answer, field, after, *source);
		}
	}
}

static std::string Serialize(const Protocol::ResCharacterSelect &state, const FieldDescriptor &kind)
{
	const auto &reflection = *state.GetReflection();
	std::string bytes;
	if(!kind.is_repeated())
		return reflection.GetMessage(state, &kind).SerializeAsString();
	for(int i = 0; i < reflection.FieldSize(state, &kind); ++i)
		bytes += reflection.GetRepeatedMessage(state, &kind, i).SerializeAsString() + "\n";
	return bytes;
}

void AddNews(Protocol::ResMultiItems &envelope, const Descriptor &answer, const Protocol::ResCharacterSelect &before,
             const Protocol::ResCharacterSelect &after)
{
	static const std::pair<const char *, std::vector<const char *>> carriers[] = {
	    {"missionList", {"missionReward"}},
	    {"accomplish", {"achievements", "missions"}},
	    {"almanacInfo", {"almanacCollections"}},
	    {"attendanceInfo", {"attendance"}},
	    {"packageBuy", {"packageInfo", "packageGemInfo", "packageSubscriptionInfo"}},
	    {"mysteryCheck", {"mysteryBoxInfo", "mysteryBoxes"}},
	    {"instanceCheck",
	     {"instanceProcess", "instanceBastions", "instanceLabyrinths", "instanceChapters", "instanceMines", "instanceWorldBosses",
	      "instanceRifts"}},
	    {"instanceCloseAndOpen", {"partyInstance"}},
	    {"instanceFinish", {"character", "items"}},
	    {"partyEdit", {"party"}},
	    {"adventureAutoHuntingStart", {"adventure", "partyProcess"}},
	    {"rankRewardLeague", {"leagueReward"}},
	    {"friendDeny", {"friends"}},
	    {"characterGetSetting",
	     {"characterSetting", "characterSoloPartySetting", "characterSoloDefenceSetting", "characterSoloOffenceSetting",
	      "characterCoPartySetting", "skillSlots"}}};
	const auto isKnown = [&](const FieldDescriptor &source) {
		// The client gets this one after each stage that it shows. While it shows another fight, it only misses new chapters.
		if(source.message_type() == DBSchema::DBAdventure::descriptor())
			return after.Adventure().ChapterDelta() <= before.Adventure().ChapterDelta();
		// What a request pays or costs comes with its answer, if that has a place for it.
		if((source.name() == "character" || source.name() == "items") && answer.FindFieldByName(source.name()))
			return true;
		if(source.name() == "character")
			return !Compare(before.Character(), after.Character()).ByteSizeLong();
		return Serialize(before, source) == Serialize(after, source);
	};
	for(const auto &[carrier, fields] : carriers) {
		Protocol::Response response;
		Message &news = *response.GetReflection()->MutableMessage(&response, Field(response, carrier));
		// The client would take it for the answer to its request.
		if(news.GetDescriptor() == &answer)
			continue;
		for(const char *name : fields) {
			const FieldDescriptor &field = *Field(news, name), &source = *FindSource(*field.message_type());
			if(isKnown(source))
				continue;
			if(source.is_repeated())
				AddChanges(news, field, before, after, source);
			else
				CopyRecord(news, field, after, source);
		}
		if(!news.ByteSizeLong())
			continue;
		// The client drops its oldest rift when a list doesn't have it.
		if(auto *check = dynamic_cast<Protocol::ResInstanceCheck *>(&news); check && check->InstanceRifts().empty())
			*check->MutableInstanceRifts() = after.InstanceRifts();
		// It forgets the party's counters that an answer with the adventure leaves out.
		if(auto *hunting = dynamic_cast<Protocol::ResAdventureAutoHuntingStart *>(&news))
			*hunting->MutablePartyProcess() = after.PartyProcess();
		envelope.AddResponses()->Swap(&response);
	}
}

/// Whether the answers carry records of a type: the only one, or a list with all changes.
static bool Carries(const Protocol::ResMultiItems &envelope, const FieldDescriptor &kind)
{
	const auto fieldsOf = [](const Message &message) {
		std::vector<const FieldDescriptor *> fields;
		message.GetReflection()->ListFields(message, &fields);
		return fields;
	};
	const auto isOfKind = [&kind](const FieldDescriptor *field) {
		const Descriptor *type = field->message_type();
		// A friend comes with the other character, and the rewards of a league one by one.
		return (type == Protocol::FriendInfo::descriptor() ? DBSchema::DBFriend::descriptor() : type) == kind.message_type() &&
		       (field->is_repeated() || !kind.is_repeated() || type == DBSchema::DBLeagueReward::descriptor());
	};
	for(const Protocol::Response &response : envelope.Responses())
		for(const FieldDescriptor *answer : fieldsOf(response))
			if(std::ranges::any_of(fieldsOf(response.GetReflection()->GetMessage(response, answer)), isOfKind))
				return true;
	return false;
}

void NoteTold(Protocol::ResCharacterSelect &told, const Protocol::ResMultiItems &envelope,
              const Protocol::ResCharacterSelect &before, const Protocol::ResCharacterSelect &after)
{
	const Descriptor &kinds = *after.GetDescriptor();
	std::vector<const FieldDescriptor *> news;
	for(int i = 0; i < kinds.field_count(); ++i)
		if(const FieldDescriptor &kind = *kinds.field(i);
		   !kind.message_type() || Carries(envelope, kind) || Serialize(before, kind) != Serialize(after, kind))
			news.push_back(&kind);
	Protocol::ResCharacterSelect now = after;
	told.GetReflection()->SwapFields(&told, &now, news);
}

void MarkAsTold(Protocol::ResCharacterSelect &state)
{
	const auto mark = [](auto &records) {
		for(auto &record : records) {
			record.SetCheck(true);
			if constexpr(requires { record.SetCountDelta(0); })
				record.SetCountDelta(0);
		}
	};
	mark(*state.MutableEquips());
	mark(*state.MutableSkills());
	mark(*state.MutableItems());
	mark(*state.MutableRelics());
	mark(*state.MutableAntiques());
	mark(*state.MutableRiftStones());
	mark(*state.MutableBindingStones());
}

void NoteGains(Message &record, const DBSchema::DBCharacter &before, const DBSchema::DBCharacter &after)
{
	const auto note = [&](const std::string &name, int64_t delta) {
		record.GetReflection()->SetInt32(&record, Field(record, name + "Delta"), int32_t(delta));
	};
	for(const std::string name : Currencies)
		note(name, GetAmount(after, name) - GetAmount(before, name));
	note("exp", after.Exp() - before.Exp());
	note("level", after.Level() - before.Level());
}

} // namespace Tavro::StandIn
