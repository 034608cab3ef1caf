/*
 * Fills the tables of game records from serialized containers and answers look-ups into them by
 * uid. Bytes are parsed in the memory of the tables, AddLists takes the container apart, and
 * AddRecords translates a record before it enters its table. Translation needs the uid's key and
 * the current language, so the uid list and the text files have to be loaded before the
 * containers. Look-ups read the live pack, whose tables EmptyTables swaps for fresh ones. Other
 * revisions are held beside it in _revisionPack and don't affect those look-ups.
 */
#include "GameDataManager/Tables/GameDataManager.h"

#include "GameDataManager/Tables/GameDataLoad.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Utils/Find.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"

#include <messages.h>

namespace Tavro {

using namespace GameData;
using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

/// A text with one value filled in. A translation with a malformed placeholder is shown unchanged.
std::string Filled(const std::string &format, const FormatArg &value)
{
	if(auto text = TavroString::TryFormatAll(format, {&value, 1}))
		return std::move(*text);
	TavroLog::LogError("Cannot fill in '{0}'", format);
	return format;
}

/// The record types whose texts don't come from "lang.", their own key and ".name" or ".desc".
void SetText(AdventureStageInfoSpec &stage)
{
	stage.SetName(Filled(TextDataManager::GetText("lang.common.chapter.stage"), stage.StageIndex()));
}
void SetText(InstanceLabyrinthInfoSpec &level)
{
	level.SetName(Filled(TextDataManager::GetText("lang.lang.instance.labyrinth.level.name"), level.Index()));
}
void SetText(LeagueScheduleInfoSpec &league)
{
	league.SetDesc(Filled(TextDataManager::GetText("lang.league.schedule"), league.Index()));
}
void SetText(InstanceChapterInfoSpec &chapter)
{
	// Without a boss the chapter keeps its stored name and description, and it still enters the
	// table.
	if(chapter.BossUids().empty())
		return;
	// The boss's key comes from the live key map, even though the tables being filled are passed
	// around as a parameter. The boss record itself needn't be loaded yet, because its name is
	// read from the texts.
	const std::string boss = TextDataManager::GetText("lang." + GameDataManager::GetStrByUid(chapter.BossUids()[0]) + ".name");
	chapter.SetName(Filled(TextDataManager::GetText(chapter.NameUid()), boss));
	chapter.SetDesc(Filled(TextDataManager::GetText(chapter.DescUid()), boss));
}
template <class T> void SetTextOf(Message &record)
{
	// The cast holds because the constructor of Translator pairs this function with the descriptor
	// of the same T.
	SetText(static_cast<T &>(record));
}

/// Puts the texts of one record type into the current language.
class Translator {
public:
	// Looks the fields up once per list of records instead of once per record. A type without such
	// a field gets null here, and Translate skips it.
	Translator(const Descriptor &type, const Reflection &reflection)
	    : _reflection(reflection), _name(type.FindFieldByName("name")), _desc(type.FindFieldByName("desc")),
	      _shortDesc(type.FindFieldByName("shortDesc")),
	      _isTemplate(&type == SkillInfoSpec::descriptor() || &type == RelicInfoSpec::descriptor())
	{
		const std::pair<const Descriptor *, void (*)(Message &)> own[] = {
		    {AdventureStageInfoSpec::descriptor(), SetTextOf<AdventureStageInfoSpec>},
		    {InstanceLabyrinthInfoSpec::descriptor(), SetTextOf<InstanceLabyrinthInfoSpec>},
		    {InstanceChapterInfoSpec::descriptor(), SetTextOf<InstanceChapterInfoSpec>},
		    {LeagueScheduleInfoSpec::descriptor(), SetTextOf<LeagueScheduleInfoSpec>},
		};
		for(const auto &[owner, set] : own)
			if(owner == &type)
				_own = set;
	}

	/// False when the record's description is taken: then an earlier record of its uid stays.
	bool Translate(Message &record, uint64_t uid, const std::string &key, GameDataTables &tables) const
	{
		// These types build their texts from an index or a boss name, so the generic fields below
		// are not touched and the record is kept.
		if(_own) {
			_own(record);
			return true;
		}
		// Hashes the common start of the record's text keys once. For the key "skill.fire" this is
		// "lang.skill.fire.", to which the inner Translate adds "name", "desc" or "shortDesc".
		const KeyHash stem = KeyHash().Add("lang.").Add(key).Add('.');
		if(_name)
			Translate(record, _name, key, stem);
		if(_desc) {
			// The reference points into the record, so the description has to be converted before
			// SetString overwrites it below.
			const std::string &desc = Translate(record, _desc, key, stem);
			GameDataLang lang = _isTemplate ? GameDataLang::Convert(desc) : GameDataLang();
			if(!lang.Result1.empty()) {
				// Has to come before Add, which takes lang over by move and with it Result1.
				_reflection.SetString(&record, _desc, lang.Result1);
				if(!tables.Descriptions.Add(uid, std::move(lang)))
					return false;
			}
		}
		// An optional text: setting it on a record that has none would show a marked key where
		// nothing belongs. Name and desc have no such check.
		if(_shortDesc && _reflection.HasField(record, _shortDesc))
			Translate(record, _shortDesc, key, stem);
		return true;
	}

private:
	/// This runs for every text of the game: the key of one that is there is only hashed, never put together. For one that
	/// isn't, the stored text is the default.
	const std::string &Translate(Message &record, const FieldDescriptor *field, const std::string &key, KeyHash stem) const
	{
		// Read anew at each use, since SetString changes the string. The default is passed to
		// GetText before that happens, and GetText returns a string of its own.
		const auto stored = [&]() -> const std::string & { return _reflection.GetStringReference(record, field, nullptr); };
		const std::string *text = _texts ? _texts->Find(stem.Add(field->name()).Uid()) : nullptr;
		_reflection.SetString(&record, field,
		                      text ? *text : TextDataManager::GetText("lang." + key + '.' + field->name(), stored()));
		return stored();
	}

	// Fixed for the lifetime of the Translator, so one list is translated from one text map. Null
	// until the language data is ready; then each text goes through GetText, which falls back to
	// the built-in texts and the stored one.
	const TextMap *const _texts = TextDataManager::Instance().LangDataReady ? TextDataManager::Instance().CurrentText : nullptr;
	const Reflection &_reflection;
	const FieldDescriptor *_name, *_desc, *_shortDesc;
	/// The description names values that are filled in when it is shown.
	bool _isTemplate;
	void (*_own)(Message &) = nullptr;
};

/// The field of a reward kind: InstanceReward_Gold has "rewardGold" and "rewardGoldMod".
const FieldDescriptor *FindRewardField(const Descriptor &type, InstanceRewardType reward, const char *suffix)
{
	const std::string &member = InstanceRewardType_Name(reward);
	// For "InstanceReward_Gold" the underscore is at 14, so the name starts at 15 and "Gold" with
	// the suffix "Mod" gives "rewardGoldMod". Without an underscore, npos + 1 wraps to 0 and the
	// whole name is used.
	const size_t name = member.find('_') + 1;
	const FieldDescriptor *field = type.FindFieldByName("reward" + member.substr(name) + suffix);
	if(!field)
		TavroLog::LogError("Cannot find uid field in {0} for {1}", type.full_name(), reward);
	return field;
}

} // namespace

const GameDataLang *GameDataManager::GetGameDataLang(uint64_t uid)
{
	return Instance()._live.DataMap->Descriptions.Find(uid);
}

const std::string &GameDataManager::GetStrByUid(uint64_t uid)
{
	// Gives unknown uids something to refer to. A known key is returned by reference into the live
	// map: copy it if it must outlast LoadUids or Clear.
	static const std::string none;
	const std::string *key = Instance()._live.UidMap->Find(uid);
	return key ? *key : none;
}

// KeepRevision shares the key map with the kept pack, which raises its use count above 1. The
// first key added after that goes into a copy, and later ones go straight into that copy.
void GameDataManager::AddUid(uint64_t uid, std::string_view key)
{
	// A revision that is kept has the keys it was kept with.
	if(_live.UidMap.use_count() > 1)
		_live.UidMap = std::make_shared<GameDataPack::Keys>(*_live.UidMap);
	_live.UidMap->Set(uid, std::string(key));
}

const ConfigInfoSpec *GameDataManager::GetConfig(Key key)
{
	// A missing table is no error here: settings are read before the first load.
	const GameDataTable *table = key.Uid ? GetGameDataMap<ConfigInfoSpec>() : nullptr;
	// Find yields a pointer to the table's entry, which is itself a pointer to the record; hence
	// the second dereference below.
	const auto *record = table ? table->Find(key.Uid) : nullptr;
	return record ? static_cast<const ConfigInfoSpec *>(*record) : nullptr;
}

const ConfigValue *GameDataManager::GetConfigValue(Key key, ValueType type)
{
	const ConfigInfoSpec *config = GetConfig(key);
	// Nothing is converted: a setting stored as VT_INT and read by GetConfigFloat gives the
	// caller's default, not the number as a float.
	return config && config->Value().Type() == type ? &config->Value() : nullptr;
}

bool GameDataManager::GetConfigBool(Key key, bool defaultValue)
{
	const ConfigValue *value = GetConfigValue(key, VT_BOOL);
	return value ? value->BoolValue() : defaultValue;
}

int GameDataManager::GetConfigNumber(Key key, int defaultValue)
{
	const ConfigValue *value = GetConfigValue(key, VT_INT);
	return value ? value->IntValue() : defaultValue;
}

float GameDataManager::GetConfigFloat(Key key, float defaultValue)
{
	const ConfigValue *value = GetConfigValue(key, VT_FLOAT);
	return value ? value->FloatValue() : defaultValue;
}

std::string GameDataManager::GetConfigString(Key key, std::string_view defaultValue)
{
	const ConfigValue *value = GetConfigValue(key, VT_STRING);
	return value ? value->StringValue() : std::string(defaultValue);
}

uint64_t GameDataManager::GetConfigUid(Key key, uint64_t defaultValue)
{
	const ConfigValue *value = GetConfigValue(key, VT_UID);
	return value ? value->UidValue() : defaultValue;
}

std::string GameDataManager::GetConfigText(Key key)
{
	// Unlike GetConfigString this ignores the value's type. GetConfigEnum parses the result, and a
	// string that names no member ends up as 0 there.
	const ConfigInfoSpec *config = GetConfig(key);
	return config ? config->Value().StringValue() : std::string();
}

const PushMessageInfoSpec *GameDataManager::GetPushMessageSpec(std::string_view code)
{
	const std::string &language = TextDataManager::Instance().LangCode();
	// The record's key joins code and language with a dot, such as "raid.en". Until a language is
	// set there is no key to ask for.
	return language.empty() ? nullptr : GetData<PushMessageInfoSpec>(UidOf(code, ".", language));
}

uint32_t GameDataManager::GetInstanceLevelInfoValue(const InstanceLevelInfoSpec &spec, InstanceRewardType type)
{
	const FieldDescriptor *field = FindRewardField(*spec.GetDescriptor(), type, "");
	// Protobuf's reflection insists on the exact type, so a reward field of this record has to be
	// declared uint32; those read by GetInstanceGradeInfoValue have to be float.
	return field ? spec.GetReflection()->GetUInt32(spec, field) : 0;
}

float GameDataManager::GetInstanceGradeInfoValue(const InstanceGradeInfoSpec &spec, InstanceRewardType type)
{
	const FieldDescriptor *field = FindRewardField(*spec.GetDescriptor(), type, "Mod");
	return field ? spec.GetReflection()->GetFloat(spec, field) : 0;
}

uint64_t GameDataManager::RewardTypeToItemUid(InstanceRewardType type)
{
	// Searches in the order of loading, so the first record of a reward kind decides.
	for(const auto *spec : GetDataList<InstanceRewardTypeInfoSpec>())
		if(spec->RewardType() == type)
			return spec->ItemUid();
	return 0;
}

void GameDataManager::InitLoad()
{
	// Touches the progress and state flags alone: tables, keys and the two download flags stay as
	// they are.
	LoadProgress = ProgressMax = 0;
	LoadFailed = GameDataReady = false;
}

void GameDataManager::EmptyTables()
{
	// Empty tables are not moved to _former, or a second call in a row would free records that are
	// still borrowed. With tables A loaded, the first call keeps A in _former and the second
	// changes nothing. Once B has been loaded, the next call replaces A by B.
	if(!_live.DataMap->IsEmpty())
		_former = std::exchange(_live.DataMap, std::make_shared<GameDataTables>());
}

void GameDataManager::Clear()
{
	EmptyTables();
	// Keys get no such respite as the records: unless a kept revision shares the old map, it is
	// freed here.
	_live.UidMap = std::make_shared<GameDataPack::Keys>();
	GameDataReady = false;
}

namespace {

/// Moves the keys out of the list: there are too many to copy.
void AddKeys(GameDataPack::Keys &keys, MsgGameData &uidList)
{
	keys.Reserve(uidList.Uids().size());
	// Of two keys with one uid the later counts.
	for(MsgUid &entry : *uidList.MutableUids())
		keys.Set(entry.Uid(), std::move(*entry.mutable_str_uid()));
}

/// Parses a container in the memory of the tables that will hold its records; null when the bytes are invalid.
MsgGameData *Parse(std::string_view bytes, GameDataTables &tables)
{
	// The arena owns the container, so the records live exactly as long as the tables that point
	// to them. If parsing fails, the useless message also stays there until the tables go.
	auto *gameData = google::protobuf::Arena::CreateMessage<MsgGameData>(&tables.Memory());
	return gameData->ParseFromArray(bytes.data(), static_cast<int>(bytes.size())) ? gameData : nullptr;
}

std::string ParseFailure(std::string_view folder, std::string_view filename)
{
	return TavroString::Format("{0}/{1} does not parse as MsgGameData", folder, filename);
}

std::string RevisionFolder(uint32_t revision)
{
	return TavroFile::DataFolder + "/rev_" + std::to_string(revision);
}

} // namespace

void GameDataManager::LoadUids(MsgGameData &&uidList)
{
	// A new map instead of a cleared one, because a kept revision may share the old one.
	_live.UidMap = std::make_shared<GameDataPack::Keys>();
	AddKeys(*_live.UidMap, uidList);
}

bool GameDataManager::LoadUidFiles(std::string_view folder)
{
	const auto bytes = TavroFile::ReadEncryptedFile(folder, "uid.pb");
	if(!bytes) {
		TavroLog::LogError("Cannot find uid.pb file");
		return false;
	}
	// The list is of no use once its keys are moved out. An arena of its own frees it on return,
	// whereas that of the tables would hold it as long as the records.
	google::protobuf::Arena scratch;
	MsgGameData &uidList = *google::protobuf::Arena::CreateMessage<MsgGameData>(&scratch);
	if(!uidList.ParseFromString(*bytes)) {
		TavroLog::LogError("Fail to parse encrypted uid.pb file. Try again\n{0}", ParseFailure(folder, "uid.pb"));
		return false;
	}
	// Reached after a successful parse, so a missing or damaged file leaves the previous keys in
	// place.
	LoadUids(std::move(uidList));
	return true;
}

bool GameDataManager::LoadGameData(std::string_view bytes)
{
	// Parses straight into the live tables. Records whose uid has no key yet keep their stored
	// texts, and they are not translated later when the key arrives.
	MsgGameData *gameData = Parse(bytes, *_live.DataMap);
	if(gameData)
		AddLists(*_live.DataMap, _live.UidMap.get(), *gameData);
	return gameData;
}

void GameDataManager::LoadGameData(const MsgGameData &gameData)
{
	// The caller's message is const and may be short-lived, while AddLists writes texts into the
	// records and the tables keep pointers to them.
	auto *copy = google::protobuf::Arena::CreateMessage<MsgGameData>(&_live.DataMap->Memory());
	copy->CopyFrom(gameData);
	AddLists(*_live.DataMap, _live.UidMap.get(), *copy);
}

bool GameDataManager::LoadGameDataAsset(std::string_view path, std::string_view filename)
{
	try {
		const auto bytes = TavroFile::ReadEncryptedFile(path, filename);
		if(bytes && !LoadGameData(*bytes))
			throw std::runtime_error(ParseFailure(path, filename));
		// A missing file gives false without a message from here. Invalid bytes take the way
		// through the exception, which is logged below.
		return bytes.has_value();
	}
	catch(const std::exception &error) {
		TavroLog::LogError(error);
		return false;
	}
}

bool GameDataManager::LoadLocalGameDataFilesFromPath(std::string folder, uint32_t revision)
{
	GameDataLoad load;
	// Runs the steps of a load in one go: Begin, Next until it returns false, then Finish. The
	// result says whether Begin succeeded, not how the single files fared.
	if(!load.Begin(std::move(folder)))
		return false;
	while(load.Next()) {
	}
	load.Finish(revision);
	return true;
}

bool GameDataManager::LoadLocalGameDataFilesForRevision(uint32_t revision)
{
	return LoadLocalGameDataFilesFromPath(RevisionFolder(revision), revision);
}

void GameDataManager::AddLists(GameDataTables &tables, const GameDataPack::Keys *keys, MsgGameData &gameData)
{
	const Descriptor &container = *gameData.GetDescriptor();
	// The container declares its lists in the order of their numbers, in which the first record of a uid wins.
	for(int i = 0; i < container.field_count(); ++i) {
		const FieldDescriptor &field = *container.field(i);
		// The uid list holds keys, not records. LoadUids and LoadGameDataRevision take it from a
		// file of its own.
		if(field.number() == MsgGameData::kUidsFieldNumber)
			continue;
		// FieldSize and MutableRepeatedMessage demand a repeated message field, so every other
		// field of the container has to be one.
		std::vector<Message *> records(gameData.GetReflection()->FieldSize(gameData, &field));
		for(size_t j = 0; j < records.size(); ++j)
			records[j] = gameData.GetReflection()->MutableRepeatedMessage(&gameData, &field, static_cast<int>(j));
		AddRecords(tables, keys, *field.message_type(), records);
	}
}

void GameDataManager::AddRecords(GameDataTables &tables, const GameDataPack::Keys *keys, const Descriptor &type,
                                 std::span<Message *const> records)
{
	// Made even if there are no records, so a list that is empty in the container still gets a
	// table and GetData doesn't report it as missing.
	GameDataTable &table = tables.Make(GameDataTables::IndexOf(&type));
	table.Reserve(table.Count() + records.size());
	// Taken from the generated prototype because the list may have no record to ask.
	const Reflection &reflection = *google::protobuf::MessageFactory::generated_factory()->GetPrototype(&type)->GetReflection();
	const Translator translator(type, reflection);
	// Every record type has to declare its uid as field number 1, of type uint64.
	const FieldDescriptor *const uidField = type.FindFieldByNumber(1);
	for(Message *record : records) {
		const uint64_t uid = reflection.GetUInt64(*record, uidField);
		// A record without a key is added untranslated. Passing no key map at all turns
		// translation off for the whole load.
		const std::string *key = keys ? keys->Find(uid) : nullptr;
		if(!key || translator.Translate(*record, uid, *key, tables))
			table.Add(uid, record);
	}
}

void GameDataManager::PostProcessForLoad()
{
	// Each call passes over all live descriptions, including those handled before, so it belongs
	// after the last container of a load.
	if(_postProcessGameDataLang)
		for(auto &[uid, lang] : _live.DataMap->Descriptions)
			_postProcessGameDataLang(lang);
}

void GameDataManager::LoadGameDataRevision(uint32_t revision)
{
	// Erased first, so that after a failure GetPack finds nothing instead of an outdated pack.
	// Pointers that GetDataMap or GetUidMap gave out for this revision end here if nothing else
	// shares the pack's contents.
	_revisionPack.erase(revision);
	const std::string folder = RevisionFolder(revision);
	const auto files = GameDataListFile::LoadFromFile(folder, "file_list.json");
	if(!files) {
		TavroLog::LogError("Cannot find GameData/rev_{0}/file_list.json", revision);
		return;
	}
	const auto uidFile = TavroFile::ReadEncryptedFile(folder, "uid.pb");
	if(!uidFile) {
		TavroLog::LogError("Cannot find uid.pb file");
		return;
	}
	// Built aside and stored at the very end; the early returns therefore leave no half-read
	// revision behind.
	GameDataPack pack;
	MsgGameData uidList;
	if(!uidList.ParseFromString(*uidFile)) {
		TavroLog::LogError("Fail to load gamedata files\n{0}", ParseFailure(folder, "uid.pb"));
		return;
	}
	// This moves the strings out but leaves the entries in the list, so its size can still be
	// compared below.
	AddKeys(*pack.UidMap, uidList);
	// The live load takes the later of two keys; a developer who compares revisions should be told.
	if(pack.UidMap->Count() != static_cast<size_t>(uidList.Uids().size())) {
		TavroLog::LogError("Fail to load gamedata files\n{0}/uid.pb lists a uid twice", folder);
		return;
	}
	for(const std::string &name : files->FileList) {
		const auto bytes = TavroFile::ReadEncryptedFile(folder, name);
		// A data file that fails is logged and left out, and the rest of the revision is still
		// stored. Without keys no descriptions are parsed either.
		if(MsgGameData *gameData = bytes ? Parse(*bytes, *pack.DataMap) : nullptr)
			AddLists(*pack.DataMap, nullptr, *gameData);
		else
			TavroLog::LogError("Cannot load gamedata file {0}/{1}", folder, name);
	}
	_revisionPack[revision] = std::move(pack);
}

const GameDataPack *GameDataManager::GetPack(uint32_t revision)
{
	// A failed load stores nothing, so the next request for that revision goes to the disk again.
	if(!FindIn(_revisionPack, revision))
		LoadGameDataRevision(revision);
	return FindIn(_revisionPack, revision);
}

const GameDataTables *GameDataManager::GetDataMap(uint32_t revision)
{
	const GameDataPack *pack = GetPack(revision);
	return pack ? pack->DataMap.get() : nullptr;
}

const GameDataPack::Keys *GameDataManager::GetUidMap(uint32_t revision)
{
	const GameDataPack *pack = GetPack(revision);
	return pack ? pack->UidMap.get() : nullptr;
}

std::string GameDataManager::GetStrByUid(uint32_t revision, uint64_t uid)
{
	// May read the whole revision from its folder on first use.
	const GameDataPack::Keys *keys = GetUidMap(revision);
	const std::string *key = keys ? keys->Find(uid) : nullptr;
	return key ? *key : std::string();
}

void GameDataManager::ReportNoTable(const Descriptor &type, uint64_t uid)
{
	TavroLog::LogError("gamedata type does not match{0}  for uid <{1} | {2}>", type.full_name(), uid, GetStrByUid(uid));
}

} // namespace Tavro
