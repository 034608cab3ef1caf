#pragma once

#include "Client/Game/User/Loadouts/PartyMemberInfo.h"
#include "Rules/Loadouts.h"
#include "Utils/EnumNames.h"

#include <array>

namespace Tavro {

NAMED_ENUM(CombatSettingType, MyOwn = 0, CoParty = 1, SoloParty = 2, UserCharacterInfo = 3, SoloArenaAttack = 4,
           SoloArenaDefence = 5)

/// What one character takes into one kind of fight: four skills, each in a slot of its own, and four relics. The entries
/// are the records that the character owns; any may be none.
class CombatSetting {
public:
	static constexpr int SkillCount = 4, RelicCount = 4, SkillSlotCount = 4;

	CombatSetting(Tavro::CombatSettingType type, std::string characterId)
	    : CharacterId(std::move(characterId)), CombatSettingType(type)
	{
	}

	std::string CharacterId;
	Tavro::CombatSettingType CombatSettingType;

	// Places count from 0; one that doesn't exist is empty and can't be filled.
	Record<DBSkill> GetSkill(int index) const { return Get(_dbSkills, index); }
	Record<DBRelic> GetRelic(int index) const { return Get(_dbRelics, index); }
	Record<DBSkillSlot> GetSkillSlot(int index) const { return Get(_dbSkillSlots, index); }
	bool SetSkill(int index, Record<DBSkill> skill) { return Set(_dbSkills, index, std::move(skill)); }
	bool SetRelic(int index, Record<DBRelic> relic) { return Set(_dbRelics, index, std::move(relic)); }
	bool SetSkillSlot(int index, Record<DBSkillSlot> skillSlot) { return Set(_dbSkillSlots, index, std::move(skillSlot)); }
	/// -1 when it isn't in the loadout.
	int GetSkillIndex(std::string_view skillId) const { return Find(_dbSkills, skillId); }
	int GetRelicIndex(std::string_view relicId) const { return Find(_dbRelics, relicId); }
	int GetSkillSlotIndex(std::string_view skillSlotId) const { return Find(_dbSkillSlots, skillSlotId); }
	bool IsEquippedSkill(std::string_view skillId) const { return !skillId.empty() && GetSkillIndex(skillId) >= 0; }
	bool IsEquippedRelic(std::string_view relicId) const { return !relicId.empty() && GetRelicIndex(relicId) >= 0; }

	void SwapSkill(int from, int to) { Swap(_dbSkills, from, to); }
	void SwapRelic(int from, int to) { Swap(_dbRelics, from, to); }
	void SwapSkillSlot(int from, int to) { Swap(_dbSkillSlots, from, to); }
	/// Puts a skill, with its slot, between the others.
	void SkillDropped(int from, int to);
	void RelicDropped(int from, int to);

	/// Fills in the skills and relics that these names stand for, as the member owns them. The skill slots stay.
	void Fill(const LoadoutNames &names, Managers::PartyMemberInfo &member);
	void FillSlots(const LoadoutNames &names, const Managers::PartyMemberInfo &member);
	/// Logs an error and does nothing for another character's preset.
	void ApplyPreset(const DBCharacterPreset &preset);
	/// As the game server wants it.
	Protocol::CharacterSkillRelicSet ToSkillRelicSet() const;
	static Protocol::CharacterSkillRelicSet ToSkillRelicSetFromPreset(const DBCharacterPreset &preset);

private:
	template <class T> using Places = std::array<Record<T>, 4>;
	static bool IsPlace(int index) { return index >= 0 && index < 4; }
	template <class T> static Record<T> Get(const Places<T> &places, int index)
	{
		return IsPlace(index) ? places[index] : nullptr;
	}
	template <class T> static bool Set(Places<T> &places, int index, Record<T> record)
	{
		if(IsPlace(index))
			places[index] = std::move(record);
		return IsPlace(index);
	}
	template <class T> static int Find(const Places<T> &places, std::string_view id)
	{
		for(int i = 0; i < 4; ++i)
			if(places[i] && places[i]->Dbid() == id)
				return i;
		return -1;
	}
	template <class T> static void Swap(Places<T> &places, int from, int to)
	{
		auto moved = Get(places, from);
		Set(places, from, Get(places, to));
		Set(places, to, std::move(moved));
	}

	Places<DBSkill> _dbSkills;
	Places<DBRelic> _dbRelics;
	Places<DBSkillSlot> _dbSkillSlots;
};

} // namespace Tavro
