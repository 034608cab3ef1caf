#pragma once

#include "GameLogic/Log/Snapshots.h"

#include <array>

namespace Tavro {

// The records of a party's members: the player, the character's build, its possessions and its loadouts. A fight can be set up
// from these records alone.

/// The number of skills, and of relics, that a character has in a loadout.
constexpr int DeckSlots = 4;

/// A character's build: its level, talents, and the ids of its equipment and skills.
struct SharedCharInfo : TavroSharedObject {
	std::string nickname;
	int32_t grade = 0;
	std::string skinUid;
	uint64_t exp = 0;
	int32_t level = 0;
	/// Talent points in each stat, ST_MaxHP to ST_CritDmg.
	std::array<int32_t, 9> StatPoints{};
	std::string defaultSettingId;
	TavroUlongList expertTalents;
	std::string weaponId, armorId, cloakId, helmetId, gauntletId, bootsId, trinket1Id, trinket2Id;
	std::array<std::string, DeckSlots> skillIds;

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(nickname);
		FIELD(grade);
		FIELD(skinUid);
		FIELD(exp);
		FIELD(level);
		for(size_t i = 0; i < StatPoints.size(); ++i)
			a(StatPoints[i], StatNames[i]);
		FIELD(defaultSettingId);
		FIELD(expertTalents);
		FIELD(weaponId);
		FIELD(armorId);
		FIELD(cloakId);
		FIELD(helmetId);
		FIELD(gauntletId);
		FIELD(bootsId);
		FIELD(trinket1Id);
		FIELD(trinket2Id);
		for(size_t i = 0; i < skillIds.size(); ++i)
			a(skillIds[i], std::array{"skill0Id", "skill1Id", "skill2Id", "skill3Id"}[i]);
	}
	static constexpr std::array StatNames = {"ST_MaxHP",   "ST_AttackSpeed", "ST_AttackPower", "ST_Defence", "ST_Hit",
	                                         "ST_Evasion", "ST_Crit",        "ST_Resilience",  "ST_CritDmg"};
};

/// Stat bonuses of the collection book, ST_MaxHP to ST_CritDmg.
struct SharedAlmanacStat : TavroSharedObject {
	std::array<uint64_t, 9> Stats{};

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		for(size_t i = 0; i < Stats.size(); ++i)
			a.Local(Stats[i], SharedCharInfo::StatNames[i]);
	}
};

/// One character's place in a loadout.
struct DeckPlace {
	std::string characterId;
	/// The base uids of the skills and relics, and the ids of the slots that the skills are in; 0 or empty for none.
	std::array<uint64_t, DeckSlots> skillUids{};
	std::array<std::string, DeckSlots> slotIds;
	std::array<uint64_t, DeckSlots> relicUids{};
};

/// A character's own loadout.
struct SharedPersonalSettingInfo : TavroSharedObject {
	DeckPlace Place;

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		for(int i = 0; i < DeckSlots; ++i)
			a(Place.skillUids[i], std::array{"skill0Uid", "skill1Uid", "skill2Uid", "skill3Uid"}[i]);
		for(int i = 0; i < DeckSlots; ++i)
			a(Place.slotIds[i], std::array{"skill0Slot", "skill1Slot", "skill2Slot", "skill3Slot"}[i]);
		for(int i = 0; i < DeckSlots; ++i)
			a(Place.relicUids[i], std::array{"relic0Uid", "relic1Uid", "relic2Uid", "relic3Uid"}[i]);
	}
};

/// A loadout of up to four characters.
struct SharedPartySettingInfo : TavroSharedObject {
	std::array<DeckPlace, 4> Places;

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		for(size_t i = 0; i < Places.size(); ++i) {
			DeckPlace &place = Places[i];
			const std::string prefix = "character" + std::to_string(i);
			const auto each = [&](auto &list, const char *kind, const char *ending) {
				for(int n = 0; n < DeckSlots; ++n)
					a(list[n], (prefix + kind + std::to_string(n) + ending).c_str());
			};
			// The character's id stands before each of its three groups.
			a(place.characterId, (prefix + "Id").c_str());
			each(place.skillUids, "Skill", "Uid");
			a.Again(place.characterId);
			each(place.slotIds, "Slot", "Id");
			a.Again(place.characterId);
			each(place.relicUids, "Relic", "Uid");
		}
	}
};

struct SharedSkillInfo : TavroSharedObject {
	std::string characterId;
	uint64_t baseUid = 0;
	uint32_t level = 0, grade = 0;
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(characterId);
		FIELD(baseUid);
		FIELD(level);
		FIELD(grade);
	}
};

struct SharedSkillSlot : TavroSharedObject {
	/// The slot's id, by which loadouts refer to it. The base has another `dbId`.
	std::string slotDbId;
	uint32_t mastery = 0;
	void Fields(auto &a)
	{
		// In JSON "dbId" is the slot's id.
		FIELD(objectId);
		a.Again(dbId);
		FIELD(uid);
		a(slotDbId, "dbId");
		FIELD(mastery);
	}
};

struct SharedRelicInfo : TavroSharedObject {
	std::string characterId;
	uint64_t baseUid = 0;
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(characterId);
		FIELD(baseUid);
	}
};

struct SharedBindingStone : TavroSharedObject {
	uint32_t level = 0;
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(level);
	}
};

struct SharedEquipInfo : TavroSharedObject {
	struct StatLine {
		/// The stat's name; empty for none.
		std::string Stat;
		int64_t Value = 0, PerLevel = 0;
	};
	/// The main soul and the four sub souls.
	std::array<uint64_t, 5> soulUids{};
	uint32_t level = 0, grade = 0;
	/// Two lines of the main soul, then one for each sub soul.
	std::array<StatLine, 6> Stats;

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		for(size_t i = 0; i < soulUids.size(); ++i)
			a(soulUids[i], std::array{"soulUidMain", "soulUid1", "soulUid2", "soulUid3", "soulUid4"}[i]);
		FIELD(level);
		FIELD(grade);
		for(size_t i = 0; i < Stats.size(); ++i) {
			const std::string name = std::array{"mainStat1", "mainStat2", "subStat1", "subStat2", "subStat3", "subStat4"}[i];
			a(Stats[i].Stat, name.c_str());
			a(Stats[i].Value, (name + "Value").c_str());
			a(Stats[i].PerLevel, (name + "PerLevel").c_str());
		}
	}
};

/// Everything about one member of a party.
struct SharedMemberInfo : TavroSharedObject {
	/// The player behind the character.
	struct UserInfo : TavroSerializable {
		std::string dbId, vid, nickname, region, lang;
		void Fields(auto &a)
		{
			FIELD(dbId);
			FIELD(vid);
			FIELD(nickname);
			FIELD(region);
			FIELD(lang);
		}
	};

	UserInfo user;
	/// Epoch milliseconds.
	uint64_t joinTimestamp = 0;
	std::string leagueId;
	int32_t leagueSerial = 0;
	/// Its database id is the member's key in the party.
	std::shared_ptr<SharedCharInfo> character;
	std::shared_ptr<SharedAlmanacStat> almanacStat;
	SharedPersonalSettingInfo characterSetting;
	SharedPartySettingInfo characterSoloPartySetting, characterSoloOffenceSetting, characterSoloDefenceSetting;
	TavroList<SharedSkillInfo> skills;
	TavroList<SharedSkillSlot> skillSlots;
	TavroList<SharedEquipInfo> equips;
	TavroList<SharedRelicInfo> relics;
	TavroList<SharedBindingStone> bindingStones;

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(user);
		FIELD(joinTimestamp);
		a.Local(leagueId, "leagueId");
		a.Local(leagueSerial, "leagueSerial");
		a.Local(character, "character");
		a.Local(almanacStat, "almanacStat");
		FIELD(characterSetting);
		FIELD(characterSoloPartySetting);
		FIELD(characterSoloOffenceSetting);
		FIELD(characterSoloDefenceSetting);
		FIELD(skills);
		FIELD(skillSlots);
		FIELD(equips);
		FIELD(relics);
		FIELD(bindingStones);
	}
};

/// The loadout that a party shares, and the skills and relics that it names.
struct SharedPartyInfo : TavroSharedObject {
	SharedPartySettingInfo characterCoPartySetting;
	TavroList<SharedSkillInfo> skills;
	TavroList<SharedRelicInfo> relics;
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(characterCoPartySetting);
		FIELD(skills);
		FIELD(relics);
	}
};

} // namespace Tavro
