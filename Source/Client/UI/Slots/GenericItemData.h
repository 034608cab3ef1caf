#pragma once

#include "Client/UI/Slots/CommonItem.h"

namespace Tavro {

/// One entry of a list in which all kinds of things stand side by side.
struct GenericItemData {
	GenericItemData(int index, SlotDataType type, std::string dbid, uint64_t uid, int64_t count = 1, uint32_t level = 1)
	    : Index(index), Dbid(std::move(dbid)), Uid(uid), DataType(type), Count(count), Level(level)
	{
	}
	GenericItemData(int index, SlotDataType type, int64_t count) : GenericItemData(index, type, "", 0, count) {}

	// The record that it names, of the player or of a member of the party. None when it is gone, or never was.
	Record<DBSkill> Skill() const;
	Record<DBRelic> Relic() const;
	Record<DBEquip> Equip() const;
	Record<DBItem> Item() const;
	Record<DBAntique> Antique() const;
	Record<DBRiftStone> RiftStone() const;
	Record<DBBindingStone> BindingStone() const;
	/// Marks the record as seen by the player.
	void Check() const;
	/// 0 for what the data doesn't know, 1 for what has no grades.
	uint32_t Grade() const;
	bool IsSkill() const { return bool(Skill()); }
	/// Whether there is enough to compose the skill; a scroll can stand in for a copy.
	bool CanComposeNow() const;
	bool IsTutorialSkill() const { return DataType == SlotDataType::Skill && Dbid.starts_with("tutorial"); }

	int Index;
	std::string Dbid;
	/// Of the thing; of a reward, the reward's own.
	uint64_t Uid;
	SlotDataType DataType;
	/// Of an empty place on the body: which one it is.
	int64_t Count;
	uint32_t Level;
	std::string ShortCutKey;
	int SortIndex = -1;
};

} // namespace Tavro
