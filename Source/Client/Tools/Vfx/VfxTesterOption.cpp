/*
 * Keeps the choices made in the tester as one JSON record in the tool preferences, under a key
 * picked by the setting type. Init chooses the key, tries Load and falls back to InitValues when
 * that fails. SaveUid and SaveCharacterSkills change a value and store the whole record at once,
 * while a direct change to a public field lasts only if Save follows.
 */
#include "VfxTesterOption.h"

#include "Client/Tools/ToolPreferences.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

namespace Tavro {

using Json = nlohmann::ordered_json;

void VfxTesterOption::Init(int settingType)
{
	_settingType = settingType;
	// Every type other than 1 and 2 shares the key of type 0.
	_optionKey = settingType == 1   ? "BodrinSkillRecording"
	             : settingType == 2 ? "WorldBossVfxTesterOptionKey"
	                                : "VfxTesterOptionKey";
	if(!Load())
		InitValues();
}

void VfxTesterOption::InitValues()
{
	static const std::vector<std::string> monsters[] = {
	    {"monster.adv.troll.earth.1", "monster.adv.goblin.1", "monster.adv.nymph.1"},
	    {"monster.adv.goblin.1", "monster.adv.goblin.1", "monster.adv.goblin.1"},
	    {"monster.worldboss.1"}};
	// The cast turns a negative type into a huge number, so this one test rejects both ends of the
	// range. The uid lists then stay as they are.
	if(size_t(_settingType) >= std::size(monsters))
		return;
	CharacterUids = {"character.pc.1", "character.pc.2", "character.pc.3", "character.pc.4"};
	MonsterUids = monsters[_settingType];
}

bool VfxTesterOption::Load()
{
	const std::string text = LoadToolPreference(_optionKey);
	if(text.empty())
		return false;
	// Json::exception covers broken syntax as well as values of the wrong type, and either makes
	// Init use the defaults.
	try {
		DeSerialize(text);
		return true;
	}
	catch(const Json::exception &error) {
		TavroLog::LogError("{0}\n{1}", error.what(), text);
		return false;
	}
}

void VfxTesterOption::Save() const
{
	SaveToolPreference(_optionKey, Serialize());
}

// Touches only the stored text. The values in memory stay in use, and a later Save stores them
// again.
void VfxTesterOption::Reset() const
{
	SaveToolPreference(_optionKey, "");
}

void VfxTesterOption::SaveUid(std::vector<std::string> &keys, int index, const std::string &key)
{
	// A negative index also fails this test after the cast, so a bad index changes no key.
	if(size_t(index) < keys.size())
		keys[size_t(index)] = key;
	Save();
}

const std::vector<uint64_t> *VfxTesterOption::GetCharacterSkills(const std::string &key) const
{
	// The pointer leads into the map itself. Saving skills for the same key changes what it points
	// to, and DeSerialize replaces the map, so don't keep it across a load.
	const auto found = CharacterSkills.find(key);
	return found == CharacterSkills.end() ? nullptr : &found->second;
}

void VfxTesterOption::SaveCharacterSkills(const std::string &key, std::vector<uint64_t> uids)
{
	CharacterSkills[key] = std::move(uids);
	Save();
}

// The type names in the file are for its readers only: loading ignores them.

std::string VfxTesterOption::Serialize() const
{
	// Wraps a list with its type name: 1 and 2 become {"$type":"List","$values":[1,2]}.
	const auto list = [](const auto &values) { return Json{{"$type", "List"}, {"$values", values}}; };
	Json skills = {{"$type", "Dictionary"}};
	for(const auto &[key, uids] : CharacterSkills)
		skills[key] = list(uids);
	const Json record = {{"$type", "VfxTesterOption"}, {"CharacterCount", CharacterCount},     {"AttackType", AttackType},
	                     {"TargetType", TargetType},   {"CharacterUids", list(CharacterUids)}, {"MonsterUids", list(MonsterUids)},
	                     {"CharacterSkills", skills}};
	return record.dump();
}

void VfxTesterOption::DeSerialize(const std::string &text)
{
	// Accepts a wrapped list as well as a bare value. A name that is missing or null leaves the
	// field as it was.
	const auto take = [](Json &from, const std::string &name, auto &field) {
		if(Json &value = from[name]; !value.is_null())
			(value.contains("$values") ? value["$values"] : value).get_to(field);
	};
	Json record = Json::parse(text);
	// A wrong type can throw after some fields have been read, so everything goes into a copy that
	// replaces this object at the end. The copy also carries over the key and the setting type,
	// which the text doesn't hold.
	VfxTesterOption read = *this;
	take(record, "CharacterCount", read.CharacterCount);
	take(record, "AttackType", read.AttackType);
	take(record, "TargetType", read.TargetType);
	take(record, "CharacterUids", read.CharacterUids);
	take(record, "MonsterUids", read.MonsterUids);
	// The loop below only adds or overwrites entries, so without this, heroes absent from the text
	// would keep their old skills.
	read.CharacterSkills.clear();
	if(Json &skills = record["CharacterSkills"]; skills.is_object())
		for(const auto &entry : skills.items())
			if(entry.key() != "$type")
				take(skills, entry.key(), read.CharacterSkills[entry.key()]);
	*this = std::move(read);
}

} // namespace Tavro
