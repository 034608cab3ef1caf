#pragma once

#include "Client/Game/User/Records.h"
#include "Utils/OrderedMap.h"

#include <map>

namespace Tavro::Managers {

/// What a party member owns for its fights: skills, their slots, relics and presets, and the ways in which screens look
/// them up. A skill may be owned several times; the best copy of each is what goes into a fight.
/// Not to be confused with `PartyInfo::PartyMemberInfo` (UI/Party/PartyMemberCard.h), a member's card on the screen.
class PartyMemberInfo {
public:
	explicit PartyMemberInfo(std::string characterId) : CharacterId(std::move(characterId)) {}
	explicit PartyMemberInfo(Record<DBCharacter> character) : CharacterId(character->Dbid()), Character(std::move(character)) {}

	const std::string CharacterId;
	Record<DBCharacter> Character;
	OrderedMap<std::string, Record<DBSkill>> Skills;
	OrderedMap<std::string, Record<DBSkillSlot>> SkillSlots;
	OrderedMap<std::string, Record<DBRelic>> Relics;
	/// Sorted by id.
	RecordList<DBCharacterPreset> Presets;

	/// False for another's character.
	bool UpdateCharacter(Record<DBCharacter> character);

	size_t SkillCount() const { return Skills.Count(); }
	Record<DBSkill> GetSkill(std::string_view skillId) const;
	/// Adds the record, or replaces the one with its id; likewise the other `Update` functions.
	void UpdateSkill(const DBSkill &skill);
	void RemoveSkill(const DBSkill &skill);
	/// The best copy of each skill, by base uid: the highest level, then the highest grade.
	const OrderedMap<uint64_t, Record<DBSkill>> &SkillMap();
	Record<DBSkill> GetSkillMapSkill(uint64_t baseUid);
	/// All copies. Null when there is none.
	const RecordList<DBSkill> *GetUidMapSkills(uint64_t uid) const;
	size_t GetUidMapSkillCount(uint64_t uid) const;
	const RecordList<DBSkill> *GetBaseUidMapSkills(uint64_t baseUid) const;
	/// Skills by attribute, grade and base uid. These look-ups create what is missing.
	using BaseUidMap = OrderedMap<uint64_t, RecordList<DBSkill>>;
	using GradeMap = std::map<uint32_t, BaseUidMap>;
	GradeMap &GetAttributeMap(int32_t attribute) { return _skillAttributeMap[attribute]; }
	BaseUidMap &GetAttributeGradeMap(int32_t attribute, uint32_t grade) { return GetAttributeMap(attribute)[grade]; }
	RecordList<DBSkill> &GetAttributeMapSkills(int32_t attribute, uint32_t grade, uint64_t baseUid)
	{
		return GetAttributeGradeMap(attribute, grade)[baseUid];
	}
	/// Marks all skills as seen, on this device only.
	void SetAllSkillsCheck();

	Record<DBSkillSlot> GetSkillSlot(std::string_view dbid) const;
	void UpdateSkillSlot(const DBSkillSlot &skillSlot);
	void RemoveSkillSlot(const DBSkillSlot &skillSlot) { SkillSlots.Remove(skillSlot.Dbid()); }

	size_t RelicCount() const { return Relics.Count(); }
	Record<DBRelic> GetRelic(std::string_view relicId) const;
	/// For a relic that is new. One that is held already is logged and replaced.
	void AddRelic(const DBRelic &relic);
	void UpdateRelic(const DBRelic &relic);
	void RemoveRelic(const DBRelic &relic);
	/// By base uid.
	const OrderedMap<uint64_t, Record<DBRelic>> &RelicMap();
	Record<DBRelic> GetRelicMapRelic(uint64_t baseUid);

	/// By its place in the list; none outside of it.
	Record<DBCharacterPreset> GetPreset(int32_t index) const;
	void UpdatePreset(const DBCharacterPreset &preset);
	void RemovePreset(const DBCharacterPreset &preset);

private:
	void Ungroup(const DBSkill &skill);

	OrderedMap<uint64_t, Record<DBSkill>> _skillMap;
	OrderedMap<uint64_t, Record<DBRelic>> _relicMap;
	std::map<int32_t, GradeMap> _skillAttributeMap;
	OrderedMap<uint64_t, RecordList<DBSkill>> _skillUidMap, _skillBaseUidMap;
	bool _isSkillDirty = true, _isRelicDirty = true;
};

} // namespace Tavro::Managers
