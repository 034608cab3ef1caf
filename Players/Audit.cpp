#include "Players/Audit.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "DevServer/Ledger.h"

#include <google/protobuf/text_format.h>

#include <set>

namespace Tavro {

using google::protobuf::Descriptor, google::protobuf::FieldDescriptor, google::protobuf::Message;
using namespace Protocol;
using GameData::RankType;

namespace {

/// What may differ, by field or by kind.
const std::map<std::string, const char *> Exceptions = {
    {"proc", "how the record came, not what it says"},
    {"check", "the first answer with a record calls it new"},
    {"idleStartTimestamp", "the sign-in tells since when the player was away"},
    {"activeTimestamp", "goes on while the player does; only others are shown it"},
    {"settingItems", "the client keeps its settings, even if the server refuses to save them"},
    {"friends", "as they were when the player last looked"},
    {"memberInfo", "as it was when the player last looked"},
    {"partyMembers", "the members' infos have them"},
    {"resourceChange", "news, not a record"},
    {"openInstances", "news, not a record"},
    {"leagueRankParties", "shown once after the sign-in"}};

/// The client's records, in the form in which the server stores a character.
struct Holdings {
	ResCharacterSelect State;
	std::set<const FieldDescriptor *> Kinds;

	void Add(const Message &record)
	{
		if(const FieldDescriptor *kind = KindOf(*record.GetDescriptor()))
			(kind->is_repeated() ? State.GetReflection()->AddMessage(&State, kind)
			                     : State.GetReflection()->MutableMessage(&State, kind))
			    ->CopyFrom(record);
	}
	template <class T> void Add(const Record<T> &record)
	{
		KindOf(*T::descriptor());
		if(record)
			Add(*record);
	}
	template <class T> void Add(const RecordList<T> &records)
	{
		KindOf(*T::descriptor());
		for(const Record<T> &record : records)
			Add(record);
	}
	template <class K, class T> void Add(const OrderedMap<K, Record<T>> &records)
	{
		KindOf(*T::descriptor());
		for(const auto &[key, record] : records)
			Add(record);
	}

private:
	const FieldDescriptor *KindOf(const Descriptor &type)
	{
		const Descriptor &kinds = *ResCharacterSelect::descriptor();
		for(int i = 0; i < kinds.field_count(); ++i)
			if(kinds.field(i)->message_type() == &type)
				return *Kinds.insert(kinds.field(i)).first;
		return nullptr;
	}
};

Holdings Gather(const ResCharacterSelect &told)
{
	const UserManager &user = *UserManager::Instance();
	const CombatSettingManager &loadouts = CombatSettingManager::Instance();
	Holdings held;
	const auto add = [&held](const auto &...records) { (held.Add(records), ...); };
	add(user.User, user.CurrentCharacter(), user.CurrentAdventure, user.Archeology, user.Explorations, user.Party);
	add(user.Equips, user.Items, user.Antiques, user.RiftStones, user.BindingStones, user.AlmanacStat,
	    user.AlmanacCollectionDict);
	for(const auto &[kind, record] : loadouts.Settings)
		held.Add(*record);
	if(const auto own = loadouts.MyPartyMemberInfo())
		add(own->Skills, own->SkillSlots, own->Relics);
	add(loadouts.GetAllPartyPresets());
	add(user.Missions, user.MissionReward, user.SpecialMissionInfo, user.PackageLevelGrowthInfo, user.Attendance);
	add(user.PackageInfo, user.PackageGemInfo, user.SubscriptionInfo, user.CurrentLeague, user.LeagueRewards, user.BlockDict);
	add(user.InstanceProcesses, user.PartyInstance, user.InstanceBastions, user.InstanceLabyrinths, user.InstanceChapters,
	    user.InstanceMines, user.InstanceWorldBossList, user.InstanceRiftList, user.MysteryBoxInfo, user.MysteryBoxes);
	RecordList<DBAchievement> achievements;
	for(const auto &info : user.Achievements)
		achievements.push_back(info->Achievement);
	RecordList<DBFriend> friends;
	for(const auto &[id, info] : user.FriendDict)
		friends.push_back(std::make_shared<DBFriend>(info->Friend()));
	add(achievements, friends);

	// These can only be asked for.
	const auto select = [&held](const auto &records, const auto &find) {
		held.Add(decltype(find(records[0]))());
		for(const auto &record : records)
			held.Add(find(record));
	};
	select(told.RankRewards(), [&](const DBRankReward &record) {
		RankType type{};
		RankType_Parse(record.RankType(), &type);
		const RankRewardInfo *info = user.GetRankReward(type);
		return info ? info->Reward : nullptr;
	});
	select(told.SettingItems(), [&](const SettingItem &item) { return user.GetSettingItem(item.Key()); });
	select(told.PartyProcess(), [&](const PartyProcessInfo &counter) {
		const std::string &owner = counter.CharacterId().empty() ? "party" : counter.CharacterId();
		const auto *counts = user.GetPartyProcess(owner);
		Record<PartyProcessInfo> own;
		if(counts && counts->contains(counter.PartyProcessType())) {
			own = std::make_shared<PartyProcessInfo>(counter);
			own->SetCount(counts->at(counter.PartyProcessType()));
		}
		return own;
	});
	select(told.TutorialProcesses(), [](const TutorialProcess &process) {
		const auto own = std::make_shared<TutorialProcess>(process);
		own->SetDone(GuideManager::Instance().IsGuideDone(process.Uid()));
		return own;
	});
	return held;
}

std::string ValueOf(const Message &record, const FieldDescriptor &field)
{
	std::string text;
	google::protobuf::TextFormat::Printer printer;
	printer.SetSingleLineMode(true);
	if(!field.is_repeated())
		printer.PrintFieldValueToString(record, &field, -1, &text);
	for(int i = 0; field.is_repeated() && i < record.GetReflection()->FieldSize(record, &field); ++i) {
		std::string one;
		printer.PrintFieldValueToString(record, &field, i, &one);
		text += (i ? ", " : "") + one;
	}
	return text;
}

std::string IdOf(const Message &record)
{
	for(const char *name : {"dbid", "key", "uid"})
		if(const FieldDescriptor *field = record.GetDescriptor()->FindFieldByName(name))
			return ValueOf(record, *field);
	if(const auto *counter = dynamic_cast<const PartyProcessInfo *>(&record))
		return counter->CharacterId() + "/" + std::to_string(counter->PartyProcessType());
	return "";
}

using RecordsById = std::map<std::string, const Message *>;

RecordsById RecordsOf(const ResCharacterSelect &state, const FieldDescriptor &kind)
{
	const auto &reflection = *state.GetReflection();
	RecordsById records;
	for(int i = 0; kind.is_repeated() && i < reflection.FieldSize(state, &kind); ++i) {
		const Message &record = reflection.GetRepeatedMessage(state, &kind, i);
		records[IdOf(record)] = &record;
	}
	if(!kind.is_repeated() && reflection.HasField(state, &kind))
		records[""] = &reflection.GetMessage(state, &kind);
	return records;
}

struct Comparison {
	std::vector<Difference> Differences;

	void Compare(const Message &client, const Message &server)
	{
		const Descriptor &type = *server.GetDescriptor();
		for(int i = 0; i < type.field_count(); ++i) {
			const FieldDescriptor &field = *type.field(i);
			// What the last answer has changed is told once.
			if(Exceptions.contains(field.name()) || field.name().ends_with("Delta"))
				continue;
			if(const std::string ours = ValueOf(client, field), theirs = ValueOf(server, field); ours != theirs)
				Differences.push_back({type.name() + "." + field.name(), type.name() + " " + IdOf(server) + ": " + field.name() +
				                                                             " is " + ours + " on the client, " + theirs +
				                                                             " on the server"});
		}
	}
	void Compare(const RecordsById &ours, const RecordsById &theirs)
	{
		for(const auto &[id, record] : ours)
			if(!theirs.contains(id))
				Note(*record, "kept", "client");
		for(const auto &[id, record] : theirs)
			if(const auto own = ours.find(id); own != ours.end())
				Compare(*own->second, *record);
			else if(record->ByteSizeLong())
				Note(*record, "missed", "server");
	}
	void Note(const Message &record, const char *what, const char *owner)
	{
		const std::string type = record.GetDescriptor()->name();
		Differences.push_back(
		    {type + " " + what, type + " " + IdOf(record) + ": only the " + owner + " has " + record.ShortDebugString()});
	}
};

/// The records in the answer to selecting the character.
void CompareState(Comparison &comparison, const ResCharacterSelect &told)
{
	const Holdings held = Gather(told);
	const Descriptor &kinds = *ResCharacterSelect::descriptor();
	for(int i = 0; i < kinds.field_count(); ++i) {
		const FieldDescriptor &kind = *kinds.field(i);
		if(!kind.message_type() || Exceptions.contains(kind.name()))
			continue;
		if(held.Kinds.contains(&kind))
			comparison.Compare(RecordsOf(held.State, kind), RecordsOf(told, kind));
		else
			comparison.Differences.push_back({kind.message_type()->name(), "the client has no place for " + kind.name()});
	}
}

} // namespace

std::vector<Difference> CompareRecords(const StandIn::Hero &hero, const StandIn::Account &account)
{
	const UserManager &user = *UserManager::Instance();
	Comparison comparison;
	ResCharacterSelect told = hero.Told;
	// Some requests are about the account alone.
	*told.MutableUser() = account.State.User();
	// The client forgets those of former members.
	auto &presets = *told.MutableCharacterPresets();
	presets.erase(std::remove_if(presets.begin(), presets.end(),
	                             [&](const auto &preset) { return !user.IsMyPartyMember(preset.PresetCharacterId()); }),
	              presets.end());
	CompareState(comparison, told);

	for(const SettingItem &item : account.State.UserSettingItems()) {
		SettingItem own = item;
		own.SetValue(user.GetUserInfoLong(item.Key()));
		own.SetStrValue(user.GetUserInfo(item.Key()));
		comparison.Compare(own, item);
	}

	// The player sees new notes when he opens the mailbox.
	RecordsById ours, theirs;
	for(const auto &note : user.Notes)
		ours[note->Dbid()] = note.get();
	for(const DBSchema::DBNote &note : hero.Mail.Notes())
		if(ours.contains(note.Dbid()))
			theirs[note.Dbid()] = &note;
	comparison.Compare(ours, theirs);
	return comparison.Differences;
}

} // namespace Tavro
