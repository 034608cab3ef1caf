/*
 * Turns a list entry's Dbid into live records and answers questions about them. Each accessor asks
 * its manager afresh on every call and stores nothing, so a record that has gone shows up as null
 * the next time. Check and CanComposeNow build on those accessors, while Grade goes by DataType
 * and Uid.
 */
#include "GenericItemData.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Slots/ThingInfo.h"

namespace Tavro {

Record<DBSkill> GenericItemData::Skill() const
{
	return CombatSettingManager::Instance().GetSkill(Dbid);
}
Record<DBRelic> GenericItemData::Relic() const
{
	return CombatSettingManager::Instance().GetRelic(Dbid);
}
Record<DBEquip> GenericItemData::Equip() const
{
	return UserManager::Instance()->GetEquip(Dbid);
}
Record<DBItem> GenericItemData::Item() const
{
	return UserManager::Instance()->GetItem(Dbid);
}
Record<DBAntique> GenericItemData::Antique() const
{
	return UserManager::Instance()->GetAntique(Dbid);
}
Record<DBRiftStone> GenericItemData::RiftStone() const
{
	return UserManager::Instance()->GetRiftStone(Dbid);
}
Record<DBBindingStone> GenericItemData::BindingStone() const
{
	return UserManager::Instance()->GetBindingStone(Dbid);
}

void GenericItemData::Check() const
{
	// Generic because each kind has its own record type; a missing record is skipped.
	const auto check = [](const auto &record) {
		if(record)
			record->SetCheck(true);
	};
	switch(DataType) {
	case SlotDataType::Skill:
		return check(Skill());
	case SlotDataType::Relic:
		return check(Relic());
	case SlotDataType::Equip:
		return check(Equip());
	case SlotDataType::Item:
		return check(Item());
	case SlotDataType::Antique:
		return check(Antique());
	case SlotDataType::RiftStone:
		return check(RiftStone());
	case SlotDataType::BindingStone:
		return check(BindingStone());
	default:
		return;
	}
}

bool GenericItemData::CanComposeNow() const
{
	// IsSkill looks the record up by Dbid and does not ask DataType, so it also keeps a null skill
	// from reaching the helper.
	return IsSkill() && TavroSkillHelper::CanComposeNow(Skill().get(), true);
}

uint32_t GenericItemData::Grade() const
{
	using enum SlotDataType;
	// Kinds outside this list get 1 without a lookup. The others are found by Uid, so things the
	// player doesn't own have a grade too.
	if(!std::ranges::count(std::array{Equip, Skill, Relic, Antique, RiftStone, BindingStone}, DataType))
		return 1;
	const auto thing = ThingInfo::Find(DataType, Uid);
	return thing ? thing->Grade : 0;
}

} // namespace Tavro
