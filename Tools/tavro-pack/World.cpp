#include "World.h"

#include "Descriptions.h"
#include "GameDataManager/Tables/NumberParams.h"
#include "GameDataManager/Tables/StaticLang.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroSecurity.h"
#include "Utils/Uid.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/util/time_util.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <regex>
#include <set>
#include <stdexcept>

namespace Tavro {

/// The pieces between ", "; none for an empty text.
static std::vector<std::string_view> SplitAtCommas(std::string_view text)
{
	std::vector<std::string_view> parts;
	for(size_t start = 0; !text.empty() && start <= text.size(); start += parts.back().size() + 2)
		parts.push_back(text.substr(start, text.find(", ", start) - start));
	return parts;
}

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::EnumValueDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

double ToNumber(std::string_view text)
{
	const std::string copy(text);
	size_t used = 0;
	double value = 0;
	try {
		value = std::stod(copy, &used);
	}
	catch(const std::exception &) {
	}
	if(copy.empty() || used != copy.size())
		throw std::runtime_error("\"" + copy + "\" is no number");
	return value;
}

bool IsNumber(std::string_view text)
{
	return !text.empty() && text.find_first_not_of("-.0123456789") == std::string_view::npos && text != "-" && text != ".";
}

bool IsSame(std::string_view a, std::string_view b)
{
	return std::equal(a.begin(), a.end(), b.begin(), b.end(),
	                  [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

/// A member may be written without what it has in common with its siblings: "gold" for "Currency_Gold".
int ToEnum(const EnumDescriptor &type, std::string_view text)
{
	if(IsNumber(text))
		return static_cast<int>(ToNumber(text));
	const EnumValueDescriptor *found = nullptr;
	for(int i = 0; i < type.value_count(); ++i) {
		const std::string_view name = type.value(i)->name();
		if(name == text)
			return type.value(i)->number();
		if(name.size() > text.size() && name[name.size() - text.size() - 1] == '_' &&
		   IsSame(name.substr(name.size() - text.size()), text))
			found = type.value(i);
	}
	if(!found)
		throw std::runtime_error(type.name() + " has no \"" + std::string(text) + "\"");
	return found->number();
}

bool IsText(const FieldDescriptor &field)
{
	return field.name() == "name" || field.name() == "desc" || field.name() == "shortDesc";
}

/// The record types that a field may refer to, separated by blanks; empty for any.
std::string_view TablesFor(const FieldDescriptor &field)
{
	static const std::map<std::string_view, std::string_view> tables{
	    {"achievementConditions", "AchievementInfoSpec"},
	    {"activeUids", "SkillActiveInfoSpec"},
	    {"adventureDungeonUid", "AdventureDungeonInfoSpec"},
	    {"affixUids", "SkillInfoSpec"},
	    {"animationUid", "ArtAnimationInfoSpec"},
	    {"areaUid", "ArtAreaInfoSpec"},
	    {"attackUid", "SkillInfoSpec"},
	    {"bossUids", "MonsterInfoSpec"},
	    {"chapterOpenInfoUids", "ChapterOpenInfoSpec"},
	    {"conditionCompUid", "SkillConditionInfoSpec SkillConditionGroupInfoSpec"},
	    {"conditionUid", "SkillConditionInfoSpec SkillConditionGroupInfoSpec"},
	    {"conditionUids", "SkillConditionInfoSpec"},
	    {"continuousUids", "SkillContinuousInfoSpec"},
	    {"equipBaseUids", "EquipSpec"},
	    {"featureCompUid", "SkillFeatureInfoSpec"},
	    {"growthPackageUid", "ShopGrowthPackageInfoSpec"},
	    {"guideUid", "GuideInfoSpec"},
	    {"initialSkillUids", "SkillItemSpec"},
	    {"instanceChapterUid", "InstanceDungeonInfoSpec"},
	    {"itemUid", "ItemSpec"},
	    {"minionUids", "MonsterInfoSpec"},
	    {"modelUid", "ArtModelInfoSpec"},
	    {"monsterUids", "MonsterInfoSpec"},
	    {"nextGuideUid", "GuideInfoSpec"},
	    {"onPassive", "SkillPassiveInfoSpec"},
	    {"relics", "RelicInfoSpec"},
	    {"rewardGradeItems", "RewardItemInfoSpec"},
	    {"setUid", "EquipSetSpec"},
	    {"skillCompUid", "SkillActiveInfoSpec SkillContinuousInfoSpec SkillArrayCompInfoSpec"},
	    {"skillGroupUid", "SkillItemGroupSpec"},
	    {"skillItemBaseUids", "SkillItemSpec"},
	    {"skillUids", "SkillInfoSpec"},
	    {"skills", "SkillInfoSpec"},
	    {"soulUid", "EquipMonsterSoulSpec EquipDragonSoulSpec"},
	    {"stageUid", "InstanceRiftInfoSpec"},
	};
	if(const auto found = tables.find(field.name()); found != tables.end())
		return found->second;
	const std::string_view name = field.name();
	if(name == "baseUid" || name == "nextUid")
		return field.containing_type()->name();
	if(name.ends_with("aterialUids") || name.starts_with("rewardTicket"))
		return "ItemSpec";
	if(name.ends_with("ewardItemUid") || name.ends_with("ewardItemUids"))
		return "RewardItemInfoSpec";
	return name.ends_with("killUid") || name.ends_with("kill2Uid") ? "SkillInfoSpec" : "";
}

} // namespace

bool World::Read(const std::filesystem::path &content)
{
	SourceReader reader(_mistakes);
	for(const SourceLine &file : reader.Read(content / "GameData", content)) {
		// The game puts the name into a web address as it is.
		if(file.Text.find_first_of("#?%") != std::string::npos)
			_mistakes.Add(file, "the name of a file can't have \"#\", \"?\" or \"%\"");
		_files.push_back({file.Text, {}, 0});
		for(const SourceLine &table : file.Children)
			ReadTable(table, "");
	}
	for(const SourceLine &file : reader.Read(content / "Lang", content))
		for(const SourceLine &line : file.Children) {
			if(file.File->starts_with("Lang/Translations/")) {
				_translations.Add(line, _mistakes);
				continue;
			}
			std::string_view text = line.Text;
			const std::string key = SourceLine::TakeWord(text);
			AddText(line, key, text);
		}
	Check();
	for(auto &[key, text] : _texts)
		_translations.Complete(text.Languages);
	// The game looks up its built-in texts in the files, too, once those are loaded.
	for(const StaticLang &text : StaticLangList) {
		const auto [at, isNew] = _texts.emplace(text.UidString, Text());
		for(size_t i = 0; isNew && i < Languages.size(); ++i)
			at->second.Languages[std::string(Languages[i])] = text.Lang[i];
	}
	return _mistakes.Count() == 0;
}

void World::ReadTable(const SourceLine &line, const std::string &around)
{
	std::string_view rest = line.Text;
	const std::string name = SourceLine::TakeWord(rest);
	const FieldDescriptor *list = GameData::MsgGameData::descriptor()->FindFieldByName(name);
	if(!list) {
		_mistakes.Add(line, "there is no table \"" + name + "\"");
		return;
	}
	if(rest.empty())
		for(const SourceLine &record : line.Children)
			ReadRecord(record, *list, around);
	else {
		// One record, with its key behind the table's name.
		SourceLine record = line;
		record.Text = rest;
		ReadRecord(record, *list, around);
	}
}

void World::ReadRecord(const SourceLine &line, const FieldDescriptor &list, const std::string &around)
{
	std::string_view rest = line.Text;
	std::string key = SourceLine::TakeWord(rest);
	if(key.starts_with('.'))
		key = around + key;
	const Descriptor &type = *list.message_type();
	const std::string place = *line.File + ":" + std::to_string(line.Number);
	if(const auto [old, isNew] = _places.emplace(type.name() + " " + key, place); !isNew)
		_mistakes.Add(line, key + " stands already at " + old->second);
	if(const auto [old, isNew] = _uids.emplace(UidOf(key), key); !isNew && old->second != key)
		_mistakes.Add(line, key + " has the same uid as " + old->second + ": rename one");
	_keys.insert(key);

	File &file = _files.back();
	++file.Records;
	Message &record = *file.Data.GetReflection()->AddMessage(&file.Data, &list);
	const FieldDescriptor *uid = type.FindFieldByNumber(1);
	record.GetReflection()->SetUInt64(&record, uid, UidOf(key));
	try {
		if(type.name() == "MsgUid")
			return;
		if(type.name() == "ConfigInfoSpec")
			FillConfig(line, static_cast<GameData::ConfigInfoSpec &>(record), rest);
		else if(!rest.empty())
			ReadField({"name " + std::string(rest), {}, line.File, line.Number}, record, key);
	}
	catch(const std::exception &error) {
		_mistakes.Add(line, error.what());
	}
	// A nested record without a name of its own takes that of the outer one: a strike is called like its skill.
	if(const auto whole = _texts.find("lang." + around + ".name"); whole != _texts.end() && type.FindFieldByName("name"))
		_texts.emplace("lang." + key + ".name", whole->second);
	for(const SourceLine &field : line.Children) {
		try {
			ReadField(field, record, key);
		}
		catch(const std::exception &error) {
			_mistakes.Add(field, error.what());
		}
	}
}

void World::ReadField(const SourceLine &line, Message &record, const std::string &key)
{
	std::string_view rest = line.Text;
	const std::string name = SourceLine::TakeWord(rest);
	const FieldDescriptor *field = record.GetDescriptor()->FindFieldByName(name);
	if(!field || field->number() == 1) {
		if(!GameData::MsgGameData::descriptor()->FindFieldByName(name))
			throw std::runtime_error(record.GetDescriptor()->name() + " has no field \"" + name + "\"");
		// Reading adds to the list that this record stands in; a list keeps its messages where they are.
		ReadTable(line, key);
		return;
	}
	if(rest.empty())
		return;
	if(IsText(*field)) {
		AddText(line, "lang." + key + "." + name, rest);
		const std::string english(rest.substr(0, rest.find(" | ")));
		record.GetReflection()->SetString(&record, field, english);
	}
	else if(field->cpp_type() == FieldDescriptor::CPPTYPE_STRING && !field->is_repeated()) {
		std::string text(rest);
		if(name == "params" || name == "useParameter" || name == "passiveConditions" || name.ends_with("Positions"))
			text = ToJson(line, rest, key);
		else if(name.ends_with("Prefix")) {
			if(text.starts_with('.'))
				text = key + text;
			_references.push_back({line, text, {}, true});
		}
		record.GetReflection()->SetString(&record, field, text);
	}
	else if(field->message_type())
		AddValue(line, record, *field, rest, key);
	else
		for(const std::string &word : SourceLine::Words(rest))
			AddValue(line, record, *field, word, key);
}

void World::AddValue(const SourceLine &line, Message &message, const FieldDescriptor &field, std::string_view text,
                     const std::string &key)
{
	const Reflection &reflection = *message.GetReflection();
	const auto put = [&](auto set, auto add, auto value) {
		if(field.is_repeated())
			(reflection.*add)(&message, &field, value);
		else
			(reflection.*set)(&message, &field, value);
	};
	const auto whole = [&](double lowest, double highest) {
		const double value = ToNumber(text);
		// A value that a rule calculates may have a fraction.
		if(value < lowest || value > highest)
			throw std::runtime_error(field.name() + " can't be " + std::string(text));
		return std::round(value);
	};
	switch(field.cpp_type()) {
	case FieldDescriptor::CPPTYPE_MESSAGE:
		FillMessage(line,
		            field.is_repeated() ? *reflection.AddMessage(&message, &field) : *reflection.MutableMessage(&message, &field),
		            text, key);
		break;
	case FieldDescriptor::CPPTYPE_ENUM:
		put(&Reflection::SetEnumValue, &Reflection::AddEnumValue, ToEnum(*field.enum_type(), text));
		break;
	case FieldDescriptor::CPPTYPE_STRING:
		put(static_cast<void (Reflection::*)(Message *, const FieldDescriptor *, std::string) const>(&Reflection::SetString),
		    static_cast<void (Reflection::*)(Message *, const FieldDescriptor *, std::string) const>(&Reflection::AddString),
		    std::string(text));
		break;
	case FieldDescriptor::CPPTYPE_BOOL:
		if(text != "true" && text != "false" && text != "1" && text != "0")
			throw std::runtime_error(field.name() + " is true or false, not " + std::string(text));
		put(&Reflection::SetBool, &Reflection::AddBool, text == "true" || text == "1");
		break;
	case FieldDescriptor::CPPTYPE_FLOAT:
		put(&Reflection::SetFloat, &Reflection::AddFloat, static_cast<float>(ToNumber(text)));
		break;
	case FieldDescriptor::CPPTYPE_INT32:
		put(&Reflection::SetInt32, &Reflection::AddInt32, static_cast<int32_t>(whole(INT32_MIN, INT32_MAX)));
		break;
	case FieldDescriptor::CPPTYPE_UINT32:
		put(&Reflection::SetUInt32, &Reflection::AddUInt32, static_cast<uint32_t>(whole(0, UINT32_MAX)));
		break;
	case FieldDescriptor::CPPTYPE_INT64:
		put(&Reflection::SetInt64, &Reflection::AddInt64, static_cast<int64_t>(whole(-9e18, 9e18)));
		break;
	case FieldDescriptor::CPPTYPE_UINT64:
		put(&Reflection::SetUInt64, &Reflection::AddUInt64,
		    field.type() == FieldDescriptor::TYPE_FIXED64 ? Refer(line, text, key, TablesFor(field))
		                                                  : static_cast<uint64_t>(whole(0, 9e18)));
		break;
	default:
		throw std::runtime_error(field.name() + " can't be written here");
	}
}

void World::FillMessage(const SourceLine &line, Message &message, std::string_view text, const std::string &key)
{
	const Descriptor &type = *message.GetDescriptor();
	if(type.name() == "ConsumeValue") {
		// Several amounts make one price: "Gold 500, item.scroll 3".
		for(const std::string_view part : SplitAtCommas(text))
			FillMessage(line, *static_cast<GameData::ConsumeValue &>(message).add_currencies(), part, key);
		return;
	}
	std::vector<std::string> words = SourceLine::Words(text);
	if(type.name() == "Currency" && words.size() == 2) {
		const bool isThing = words[0].find('.') != std::string::npos;
		words = {isThing ? "Uid" : words[0], isThing ? words[0] : "0", words[1]};
	}
	if(words.size() > static_cast<size_t>(type.field_count()))
		throw std::runtime_error(type.name() + " has only " + std::to_string(type.field_count()) + " fields");
	for(size_t i = 0; i < words.size(); ++i)
		AddValue(line, message, *type.field(static_cast<int>(i)), words[i], key);
}

void World::FillConfig(const SourceLine &line, GameData::ConfigInfoSpec &record, std::string_view text)
{
	const std::vector<std::string> words = SourceLine::Words(text);
	GameData::ConfigValue &value = *record.mutable_value();
	static const std::regex date("(\\d{4}-\\d\\d-\\d\\d)");
	if(words.empty())
		throw std::runtime_error("the setting has no value");
	if(text.starts_with('"')) {
		value.set_type(GameData::VT_STRING);
		value.set_string_value(words[0]);
		if(words.size() > 1)
			for(const std::string &word : words) {
				GameData::ConfigValue &entry = *record.add_array_value();
				entry.set_type(GameData::VT_STRING);
				entry.set_string_value(word);
			}
	}
	else if(words.size() > 1) {
		value.set_type(GameData::VT_CONSUME);
		for(const std::string_view part : SplitAtCommas(text))
			FillMessage(line, *value.add_consume_value(), part, "");
	}
	else if(words[0] == "true" || words[0] == "false") {
		value.set_type(GameData::VT_BOOL);
		value.set_bool_value(words[0] == "true");
	}
	else if(std::regex_match(words[0], date)) {
		google::protobuf::Timestamp time;
		google::protobuf::util::TimeUtil::FromString(words[0] + "T00:00:00Z", &time);
		value.set_type(GameData::VT_TIME);
		value.set_time_value(google::protobuf::util::TimeUtil::TimestampToMilliseconds(time));
	}
	else if(!IsNumber(words[0])) {
		value.set_type(GameData::VT_UID);
		value.set_uid_value(Refer(line, words[0], ""));
	}
	else if(words[0].find('.') != std::string::npos) {
		value.set_type(GameData::VT_FLOAT);
		value.set_float_value(static_cast<float>(ToNumber(words[0])));
	}
	else {
		value.set_type(GameData::VT_INT);
		value.set_int_value(static_cast<int32_t>(ToNumber(words[0])));
	}
}

uint64_t World::Refer(const SourceLine &line, std::string_view text, const std::string &around, std::string_view tables)
{
	if(text == "0")
		return 0;
	std::string key(text);
	if(key.starts_with('.'))
		key = around + key;
	const uint64_t uid = UidOf(key);
	_references.push_back({line, std::move(key), tables});
	return uid;
}

static nlohmann::json ReadNumber(const NumberParam &param, std::string_view text)
{
	const double number = ToNumber(text);
	if(!param.IsWhole)
		return number;
	if(number != std::round(number) || std::abs(number) > INT32_MAX)
		throw std::runtime_error(std::string(param.Name) + " is a whole number, not " + std::string(text));
	return static_cast<int32_t>(number);
}

/// "factor: 0.3, target: Self" becomes an object, words without colons a list.
std::string World::ToJson(const SourceLine &line, std::string_view text, const std::string &key)
{
	const auto complete = [&](std::string word) {
		if(word.find('.') == std::string::npos)
			return word;
		if(word.starts_with('.'))
			word = key + word;
		_references.push_back({line, word, {}});
		return word;
	};
	if(line.Text.find("Positions ") != std::string::npos) {
		// "-1 -5, 1 -5"
		nlohmann::json list = nlohmann::json::array();
		for(const std::string_view part : SplitAtCommas(text)) {
			const std::vector<std::string> words = SourceLine::Words(part);
			if(words.size() != 2)
				throw std::runtime_error("a position has two numbers");
			list.push_back({ToNumber(words[0]), ToNumber(words[1])});
		}
		return list.dump();
	}
	if(text.find(": ") == std::string_view::npos) {
		nlohmann::json list = nlohmann::json::array();
		for(const std::string &word : SourceLine::Words(text))
			list.push_back(complete(word));
		return list.dump();
	}
	nlohmann::json object = nlohmann::json::object();
	for(const std::string_view part : SplitAtCommas(text)) {
		std::string_view value = part;
		std::string name = SourceLine::TakeWord(value);
		if(!name.ends_with(':') || value.empty())
			throw std::runtime_error("\"name: value\" is expected, with commas in between");
		name.pop_back();
		if(const auto param = FindNumberParam(name))
			object[name] = ReadNumber(*param, value);
		else if(!IsNumber(value))
			object[name] = complete(std::string(value));
		else
			throw std::runtime_error("NumberParams.h lists no number called " + name);
	}
	return object.dump();
}

void World::AddText(const SourceLine &line, const std::string &key, std::string_view text)
{
	const auto [at, isNew] = _texts.emplace(key, Text{line, {}});
	if(!isNew) {
		_mistakes.Add(line, key + " stands already at " + *at->second.At.File + ":" + std::to_string(at->second.At.Number));
		return;
	}
	auto &languages = at->second.Languages;
	const size_t bar = text.find(" | ");
	languages["en"] = text.substr(0, bar);
	if(bar != std::string_view::npos)
		languages["ko"] = text.substr(bar + 3);
	else
		_mistakes.Add(line, "\"" + languages["en"] + "\" has no Korean: \"English | 한국어\"");
	for(const SourceLine &child : line.Children) {
		std::string_view words = child.Text;
		const std::string language = SourceLine::TakeWord(words);
		if(std::find(Languages.begin(), Languages.end(), language) == Languages.end())
			_mistakes.Add(child, "there is no language \"" + language + "\"");
		languages[language] = words;
	}
}

void World::Check()
{
	for(const Reference &reference : _references) {
		if(reference.IsPrefix) {
			const auto next = _keys.lower_bound(reference.Key + ".");
			if(next == _keys.end() || !next->starts_with(reference.Key + "."))
				_mistakes.Add(reference.At, "no key begins with " + reference.Key + ".");
		}
		else if(!_keys.contains(reference.Key) && !_texts.contains(reference.Key))
			_mistakes.Add(reference.At, "there is no " + reference.Key);
		else if(!reference.Tables.empty()) {
			const std::vector<std::string> tables = SourceLine::Words(reference.Tables);
			if(std::none_of(tables.begin(), tables.end(),
			                [&](const std::string &type) { return _places.contains(type + " " + reference.Key); }))
				_mistakes.Add(reference.At, reference.Key + " is no " + tables[0]);
		}
	}
	Descriptions descriptions;
	for(const File &file : _files)
		descriptions.Add(file.Data);
	for(const auto &[key, text] : _texts) {
		try {
			const std::set<std::string> places = Places(text.Languages.at("en"));
			if(key.ends_with(".desc"))
				for(const std::string &place : places)
					if(const std::string complaint = descriptions.Complaint(UidOf(key.substr(5, key.size() - 10)), place);
					   !complaint.empty())
						throw std::runtime_error(complaint);
			for(const auto &[language, words] : text.Languages)
				if(Places(words) != places)
					throw std::runtime_error("the places for values in \"" + language + "\" are not those of the English text");
		}
		catch(const std::exception &error) {
			_mistakes.Add(text.At, error.what());
		}
	}
}

namespace {

/// A folder of files with their list, as the game downloads them. Its revision is a hash of the files, so the same revision
/// always means the same files.
class Shelf {
public:
	void Add(std::string name, std::string bytes) { _files.emplace_back(std::move(name), std::move(bytes)); }

	uint32_t Revision() const
	{
		std::string all;
		for(const auto &[name, bytes] : _files)
			all += name + TavroSecurity::HashSha1(bytes);
		return static_cast<uint32_t>(std::stoul(TavroSecurity::HashSha1(all).substr(0, 7), nullptr, 16));
	}

	void Write(const std::filesystem::path &folder, const std::string &listName, uint32_t revision, bool isEnciphered) const
	{
		std::filesystem::create_directories(folder);
		if(const auto old = TavroFile::ReadFile(folder.string(), listName))
			if(const auto list = nlohmann::json::parse(*old, nullptr, false);
			   list.is_object() && list.value("revision", 0u) == revision)
				return;
		nlohmann::ordered_json list;
		list["revision"] = revision;
		for(const auto &[name, bytes] : _files) {
			const std::string stored = isEnciphered ? TavroSecurity::EncryptData(bytes).value() : bytes;
			TavroFile::WriteFile(folder.string(), name, stored);
			list["file_list"].push_back(name);
			list["file_size"].push_back(std::to_string(stored.size()));
			list["checksum"].push_back(TavroSecurity::HashSha1(stored));
		}
		TavroFile::WriteFile(folder.string(), listName, list.dump(1, '\t'));
	}

private:
	std::vector<std::pair<std::string, std::string>> _files;
};

std::string Bytes(const Message &message)
{
	// The entries of a map have no fixed order by default, but the same texts must give the same bytes.
	std::string bytes;
	google::protobuf::io::StringOutputStream stream(&bytes);
	google::protobuf::io::CodedOutputStream out(&stream);
	out.SetSerializationDeterministic(true);
	message.SerializeToCodedStream(&out);
	out.Trim();
	return bytes;
}

} // namespace

void World::Write(const std::filesystem::path &out)
{
	Shelf tables;
	GameData::MsgGameData uids;
	const auto addKey = [&uids](const std::string &key) {
		GameData::MsgUid &entry = *uids.add_uids();
		entry.set_uid(UidOf(key));
		entry.set_str_uid(key);
	};
	for(const std::string &key : _keys)
		addKey(key);
	for(const auto &[key, text] : _texts)
		addKey(key);
	tables.Add("uid.pb", Bytes(uids));
	std::set<std::string> types;
	int records = 0;
	for(File &file : _files) {
		file.Data.clear_uids();
		std::vector<const FieldDescriptor *> lists;
		file.Data.GetReflection()->ListFields(file.Data, &lists);
		for(const FieldDescriptor *list : lists)
			types.insert(list->message_type()->name());
		records += file.Records;
		// Without the suffix, a file whose name ends in "uid" would be read as the list of uids.
		tables.Add(file.Name + "_table.pb", Bytes(file.Data));
	}
	const uint32_t revision = tables.Revision();
	tables.Write(out / "GameData", "file_list.json", revision, true);

	std::vector<Shelf> shelves;
	std::string all;
	for(const std::string_view language : Languages) {
		GameData::MsgText package;
		GameData::LangData &data = (*package.mutable_lang())[std::string(language)];
		data.set_language(std::string(language));
		for(const auto &[key, text] : _texts) {
			GameData::LangText &entry = *data.add_array();
			entry.set_uid(UidOf(key));
			entry.set_uid_string(key);
			const auto own = text.Languages.find(language);
			entry.set_text(own != text.Languages.end() ? own->second : text.Languages.at("en"));
		}
		shelves.emplace_back().Add("text_" + std::string(language) + ".pb", Bytes(package));
		all += std::to_string(shelves.back().Revision());
	}
	// The server has one revision for the texts of all languages.
	const auto textRevision = static_cast<uint32_t>(std::stoul(TavroSecurity::HashSha1(all).substr(0, 7), nullptr, 16));
	for(size_t i = 0; i < Languages.size(); ++i)
		shelves[i].Write(out / "Lang", "text_file_list_" + std::string(Languages[i]) + ".json", textRevision, false);

	std::printf("%d records in %zu tables, revision %u; %zu texts, revision %u\n", records, types.size(), revision, _texts.size(),
	            textRevision);
	if(_translations.Unused() > 0)
		std::printf("translations that no text uses: %zu\n", _translations.Unused());
}

void World::ListUntranslated() const
{
	std::set<std::string_view> listed;
	for(const auto &[key, text] : _texts) {
		std::string missing;
		for(const std::string_view language : Languages)
			if(!text.Languages.contains(language))
				missing += (missing.empty() ? "" : " ") + std::string(language);
		if(const std::string &english = text.Languages.at("en"); !missing.empty() && listed.insert(english).second)
			std::printf("%s:%d\t%s\t%s\t%s\n", text.At.File->c_str(), text.At.Number, key.c_str(), missing.c_str(),
			            english.c_str());
	}
}

} // namespace Tavro
