#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Slots/SlotDataType.h"

namespace Tavro {

/// One thing and how many of it: what a slot shows, and a popup tells more about.
struct CommonItem {
	CommonItem() = default;
	CommonItem(SlotDataType type, uint64_t uid, int64_t count) : DataType(type), Uid(uid), Count(count) {}
	/// A record of the player, with as many as the last answer brought. Those of an answer are copied.
	template <class T> CommonItem(const Record<T> &record);
	template <class T>
	requires std::is_base_of_v<google::protobuf::Message, T>
	explicit CommonItem(const T &record) : CommonItem(std::make_shared<T>(record)) {}

	explicit operator bool() const { return DataType != SlotDataType::None; }
	/// The player's own record, where it is one of this kind.
	template <class T> std::shared_ptr<const T> As() const { return std::dynamic_pointer_cast<const T>(Stored); }

	SlotDataType DataType = SlotDataType::None;
	uint64_t Uid = 0;
	int64_t Count = 0;
	std::shared_ptr<const google::protobuf::Message> Stored;
};

/// The kind under which slots show these records.
template <class T> constexpr SlotDataType DataTypeOf = SlotDataType::None;
template <> inline constexpr SlotDataType DataTypeOf<DBSkill> = SlotDataType::Skill;
template <> inline constexpr SlotDataType DataTypeOf<DBEquip> = SlotDataType::Equip;
template <> inline constexpr SlotDataType DataTypeOf<DBRelic> = SlotDataType::Relic;
template <> inline constexpr SlotDataType DataTypeOf<DBAntique> = SlotDataType::Antique;
template <> inline constexpr SlotDataType DataTypeOf<DBItem> = SlotDataType::Item;
template <> inline constexpr SlotDataType DataTypeOf<DBRiftStone> = SlotDataType::RiftStone;
template <> inline constexpr SlotDataType DataTypeOf<DBBindingStone> = SlotDataType::BindingStone;

template <class T> CommonItem::CommonItem(const Record<T> &record)
{
	if(!record)
		return;
	DataType = DataTypeOf<T>;
	Uid = record->Uid();
	Stored = record;
	if constexpr(requires { record->CountDelta(); })
		Count = record->CountDelta();
	else
		Count = 1;
}

} // namespace Tavro
