/*
 * Brings loadouts from differently built records into one form, LoadoutNames, and resolves that to
 * the character's own records. The names are read through protobuf reflection by field number, so
 * one reader serves formations, settings and presets, but it depends on how their fields are
 * numbered. FindLoadout then searches the lists it is given; its result points to their records
 * and is valid only as long as they are. Names for new presets and the effect of a slot's mastery
 * are also worked out here.
 */
#include "Rules/Loadouts.h"

#include "GameDataManager/Tables/TextDataManager.h"

#include <cmath>

namespace Tavro {

using namespace DBSchema;
using google::protobuf::Message;

bool Outranks(const DBSkill &a, const DBSkill &b)
{
	return std::pair(a.Level(), a.Grade()) > std::pair(b.Level(), b.Grade());
}

const DBSkill *GetTopSkill(const Records<DBSkill> &skills, uint64_t baseUid)
{
	const DBSkill *top = nullptr;
	// Of equal copies the first stays, since neither outranks the other.
	for(const DBSkill *skill : skills)
		if(skill->BaseUid() == baseUid && (!top || Outranks(*skill, *top)))
			top = skill;
	return top;
}

namespace {

const std::string &GetText(const Message &record, int number)
{
	// Protobuf may put the text here when the field doesn't hold a std::string. It is static so
	// that the returned reference outlives the call, but the next call may overwrite it: copy or
	// compare the text at once.
	static std::string scratch;
	return record.GetReflection()->GetStringReference(record, record.GetDescriptor()->FindFieldByNumber(number), &scratch);
}

/// Each record type has its groups of four fields at different field numbers, and some have no slots.
LoadoutNames ReadNames(const Message &record, int skill, int relic, int slot)
{
	const auto uid = [&record](int number) {
		return record.GetReflection()->GetUInt64(record, record.GetDescriptor()->FindFieldByNumber(number));
	};
	LoadoutNames names;
	// The four fields of a group must have consecutive numbers.
	for(int i = 0; i < 4; ++i) {
		names.SkillUids[i] = uid(skill + i);
		names.RelicUids[i] = uid(relic + i);
		// Field numbers begin at 1, so 0 can stand for a record without slots.
		if(slot)
			names.SlotIds[i] = GetText(record, slot + i);
	}
	return names;
}

template <class T, class F> const T *FindFirst(const Records<T> &records, F isMeant)
{
	const auto found = std::find_if(records.begin(), records.end(), [&isMeant](const T *record) { return isMeant(*record); });
	return found == records.end() ? nullptr : *found;
}

} // namespace

std::optional<LoadoutNames> GetNames(const Message &formation, std::string_view characterId)
{
	// The distance between the first two character ids is the length of one place. All four places
	// must be equally long and laid out alike: the id, four skills from +1, four slots from +5 and
	// four relics from +9.
	constexpr int first = DBCharacterCoPartySetting::kCharacter0IdFieldNumber,
	              length = DBCharacterCoPartySetting::kCharacter1IdFieldNumber - first;
	// An empty id is refused, as it would match a free place.
	for(int id = first; id < first + 4 * length && !characterId.empty(); id += length)
		if(GetText(formation, id) == characterId)
			return ReadNames(formation, id + 1, id + 9, id + 5);
	return std::nullopt;
}

LoadoutNames GetNames(const DBCharacterSetting &own)
{
	return ReadNames(own, own.kSkill0UidFieldNumber, own.kRelic0UidFieldNumber, own.kSkill0SlotFieldNumber);
}

LoadoutNames GetNames(const DBCharacterPreset &preset)
{
	return ReadNames(preset, preset.kSkill0UidFieldNumber, preset.kRelic0UidFieldNumber, 0);
}

Loadout FindLoadout(const LoadoutNames &names, const Records<DBSkill> &skills, const Records<DBSkillSlot> &slots,
                    const Records<DBRelic> &relics)
{
	Loadout loadout;
	// Empty names are skipped and leave null. A skill resolves to its best copy, a relic to the
	// first with that base uid.
	for(size_t i = 0; i < 4; ++i) {
		if(const uint64_t uid = names.SkillUids[i])
			loadout.Skills[i] = GetTopSkill(skills, uid);
		if(const uint64_t uid = names.RelicUids[i])
			loadout.Relics[i] = FindFirst(relics, [uid](const DBRelic &relic) { return relic.BaseUid() == uid; });
		if(const std::string &id = names.SlotIds[i]; !id.empty())
			loadout.Slots[i] = FindFirst(slots, [&id](const DBSkillSlot &slot) { return slot.Dbid() == id; });
	}
	return loadout;
}

std::string DefaultPresetName(const Records<DBCharacterPreset> &presets, int button)
{
	const std::string plain = TextDataManager::GetText("lang.skill.preset") + ' ' + std::to_string(button);
	std::string name = plain;
	// Each try starts from the plain name, so suffixes don't pile up: with "Preset 3" and "Preset
	// 3 (2)" taken, the result is "Preset 3 (3)".
	for(int n = 2; FindFirst(presets, [&name](const DBCharacterPreset &preset) { return preset.PresetName() == name; }); ++n)
		name = TavroString::Format("{0} ({1})", plain, n);
	return name;
}

Mastery GetMastery(const DBSkillSlot &slot, uint32_t skillLevel)
{
	// A negative setting becomes 0 before the cast, which would turn it into a huge number.
	const auto perLevel = uint32_t(std::max(GameDataManager::GetConfigNumber("config.skill_slot.mastery.level", 1), 0));
	const float perPoint = GameDataManager::GetConfigFloat("config.skill_slot.mastery.increase_percent", .01f);
	const auto percent = [perPoint](uint64_t points) {
		return float(std::nearbyint(double{perPoint * float(points)} * 100) / 100);
	};
	// With 0 points per level there is nothing to divide by, and no level is missing.
	const uint32_t neededLevel = perLevel ? slot.Mastery() / perLevel : 0;
	// With the defaults, 30 points and a skill of level 20 give 0.3 in full, 0.2 in effect and 10
	// missing levels. The product is taken in 64 bits so that it can't overflow.
	return {.Percent = percent(slot.Mastery()),
	        .RealPercent = percent(std::min<uint64_t>(slot.Mastery(), uint64_t{perLevel} * skillLevel)),
	        .MissingLevels = neededLevel > skillLevel ? neededLevel - skillLevel : 0};
}

} // namespace Tavro
