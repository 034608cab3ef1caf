#pragma once

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/Game/User/Loadouts/PartyMemberInfo.h"
#include "Utils/Singleton.h"

#include <optional>
#include <unordered_map>

namespace Tavro {

/// The loadouts of the player's party, one kind for each kind of fight, and what its members own for them. The game
/// server names a loadout's skills by base uid; here they become the owned records.
///
/// A loadout is cached once it is requested, so that a screen may edit it; screens drop the cache of their kind when they open,
/// close and have saved.
class CombatSettingManager : public Singleton<CombatSettingManager> {
public:
	using PartyMemberInfo = Managers::PartyMemberInfo;

	/// In order of arrival.
	std::vector<std::shared_ptr<PartyMemberInfo>> PartyInfos;
	std::string MyCharacterId;
	/// The server's record of each kind of loadout; a kind that it never sent is absent.
	std::map<CombatSettingType, std::unique_ptr<google::protobuf::Message>> Settings;

	std::shared_ptr<PartyMemberInfo> GetPartyInfo(std::string_view characterId) const;
	std::shared_ptr<PartyMemberInfo> GetPartyInfo(int index) const;
	/// None without an id.
	std::shared_ptr<PartyMemberInfo> GetOrCreatePartyInfo(std::string_view characterId);
	std::shared_ptr<PartyMemberInfo> MyPartyMemberInfo() const { return GetPartyInfo(MyCharacterId); }

	// Null for an unknown character, and for one that the loadout's record doesn't name. A caller's changes stay in the cached
	// loadout until its cache is dropped, or until it is requested with `refresh`.
	std::shared_ptr<CombatSetting> GetCombatSetting(CombatSettingType type, std::string_view characterId, bool refresh = false);
	std::shared_ptr<CombatSetting> GetMyCombatSetting(bool refresh = false)
	{
		return GetCombatSetting(CombatSettingType::MyOwn, MyCharacterId, refresh);
	}
	std::shared_ptr<CombatSetting> GetCoPartySetting(std::string_view characterId, bool refresh = false)
	{
		return GetCombatSetting(CombatSettingType::CoParty, characterId, refresh);
	}
	std::shared_ptr<CombatSetting> GetSoloPartySetting(std::string_view characterId, bool refresh = false)
	{
		return GetCombatSetting(CombatSettingType::SoloParty, characterId, refresh);
	}
	std::shared_ptr<CombatSetting> GetSoloArenaDefenceSetting(std::string_view characterId, bool refresh = false)
	{
		return GetCombatSetting(CombatSettingType::SoloArenaDefence, characterId, refresh);
	}
	std::shared_ptr<CombatSetting> GetSoloArenaAttackSetting(std::string_view characterId, bool refresh = false)
	{
		return GetCombatSetting(CombatSettingType::SoloArenaAttack, characterId, refresh);
	}
	bool IsEquippedSkill(std::string_view skillId, CombatSettingType type, std::string_view characterId);
	bool IsMyOwnEquippedSkill(std::string_view skillId)
	{
		return IsEquippedSkill(skillId, CombatSettingType::MyOwn, MyCharacterId);
	}
	bool IsEquippedRelic(std::string_view relicId, CombatSettingType type, std::string_view characterId);
	void ClearTempCombatSetting(CombatSettingType type);
	/// All but the arena's.
	void ClearAllTempCombatSettings();

	// Of all members of the party.
	Record<DBSkill> GetSkill(std::string_view skillId) const;
	Record<DBRelic> GetRelic(std::string_view relicId) const;
	RecordList<DBSkill> GetAllPartySkills() const;
	RecordList<DBRelic> GetAllPartyRelics() const;
	RecordList<DBSkillSlot> GetAllPartySkillSlots() const;
	RecordList<DBCharacterPreset> GetAllPartyPresets() const;
	/// 0 when nobody owns it.
	uint64_t BaseUidForSkill(std::string_view skillId) const;
	uint64_t BaseUidForRelic(std::string_view relicId) const;

	// The player's state feeds these.
	void SetCombatSettings(const DBCharacterSetting &record) { SetCombatSettings(CombatSettingType::MyOwn, record); }
	void SetCombatSettings(const DBCharacterSoloPartySetting &record) { SetCombatSettings(CombatSettingType::SoloParty, record); }
	void SetCombatSettings(const DBCharacterCoPartySetting &record) { SetCombatSettings(CombatSettingType::CoParty, record); }
	void SetCombatSettings(const DBCharacterSoloDefenceSetting &record)
	{
		SetCombatSettings(CombatSettingType::SoloArenaDefence, record);
	}
	void SetCombatSettings(const DBCharacterSoloOffenceSetting &record)
	{
		SetCombatSettings(CombatSettingType::SoloArenaAttack, record);
	}
	void SetMyCharacter(const Record<DBCharacter> &character);
	/// Forgets the characters that are not in the list.
	void SetPartyMembers(const google::protobuf::RepeatedPtrField<Protocol::MemberInfo> &memberInfos);
	void UpdateSkill(const DBSkill &skill);
	void RemoveSkill(const DBSkill &skill);
	void UpdateRelic(const DBRelic &relic);
	void RemoveRelic(const DBRelic &relic);
	void UpdateSkillSlot(const DBSkillSlot &skillSlot);
	void RemoveSkillSlot(const DBSkillSlot &skillSlot);
	void UpdatePreset(const DBCharacterPreset &preset);
	void RemovePreset(const DBCharacterPreset &preset);

	void Reset();

private:
	void SetCombatSettings(CombatSettingType type, const google::protobuf::Message &record);
	std::shared_ptr<PartyMemberInfo> SetCharacter(const Record<DBCharacter> &character);
	template <class T> RecordList<T> Collect(OrderedMap<std::string, Record<T>> PartyMemberInfo::*owned) const;

	/// The cache of requested loadouts, by kind and character.
	std::map<CombatSettingType, std::map<std::string, std::shared_ptr<CombatSetting>, std::less<>>> _tempCombatSettings;
};

} // namespace Tavro
