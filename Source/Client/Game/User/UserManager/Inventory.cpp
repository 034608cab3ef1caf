#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "GameLogic/Units/Equip.h"
#include "Rules/Characters.h"
#include "Rules/Possessions.h"
#include "Utils/Find.h"

// What the selected character owns.

using namespace Tavro::GameData;

namespace Tavro {

namespace {

template <class T> Record<T> FindById(const RecordList<T> &records, std::string_view id)
{
	for(const auto &record : records)
		if(!id.empty() && record->Dbid() == id)
			return record;
	return nullptr;
}

template <class M> auto FindOrNone(const M &map, const auto &key) -> std::decay_t<decltype(map.begin()->second)>
{
	const auto found = map.find(key);
	return found == map.end() ? nullptr : found->second;
}

} // namespace

void UserManager::InvalidateEquipInventory()
{
	std::stable_sort(Equips.begin(), Equips.end(), [](const auto &x, const auto &y) { return SortInventory(*x, *y); });
	EquipInventory.clear();
	_equipById.clear();
	_equipsOfKind.clear();
	_combinable.clear();
	for(const auto &equip : Equips) {
		_equipById[equip->Dbid()] = equip;
		const EquipSpec *spec = GetSpec(*equip);
		if(!spec)
			continue;
		EquipInventory[spec->Type()].push_back(equip);
		_equipsOfKind[spec->BaseUid()].push_back(equip);
		if(auto &peers = _combinable[{spec->Type(), equip->Grade()}]; peers.size() < 2 && IsAtMaxLevel(*equip))
			peers.push_back(equip);
	}
}

void UserManager::InvalidateItemInventory()
{
	ItemInventory.clear();
	_itemByUid.clear();
	for(const auto &[id, item] : Items) {
		_itemByUid.try_emplace(item->Uid(), item);
		if(GameDataManager::GetData<ItemSpec>(item->Uid()))
			ItemInventory[item->Uid()].push_back(item);
	}
}

Record<DBEquip> UserManager::GetEquip(std::string_view equipId) const
{
	return equipId.empty() ? nullptr : FindOrNone(_equipById, equipId);
}

Record<DBItem> UserManager::GetItem(std::string_view itemId) const
{
	const auto *item = itemId.empty() ? nullptr : Items.Find(itemId);
	return item ? *item : nullptr;
}

Record<DBItem> UserManager::GetItem(uint64_t itemUid) const
{
	return FindOrNone(_itemByUid, itemUid);
}

Record<DBAntique> UserManager::GetAntique(std::string_view itemId) const
{
	return FindById(Antiques, itemId);
}

Record<DBRiftStone> UserManager::GetRiftStone(std::string_view dbId) const
{
	return FindById(RiftStones, dbId);
}

Record<DBBindingStone> UserManager::GetBindingStone(std::string_view dbId) const
{
	return FindById(BindingStones, dbId);
}

Record<DBAlmanacCollection> UserManager::GetAlmanacCollection(uint64_t uid) const
{
	const auto *collection = AlmanacCollectionDict.Find(uid);
	return collection ? *collection : nullptr;
}

RecordList<DBAlmanacCollection> UserManager::GetAlmanacCollections(std::string_view collectionType) const
{
	RecordList<DBAlmanacCollection> collections;
	for(const auto &[uid, collection] : AlmanacCollectionDict)
		if(collection->Type() == collectionType)
			collections.push_back(collection);
	return collections;
}

bool UserManager::HasAlmanacCollectionReward(std::string_view collectionType) const
{
	return HasReward(AlmanacCollectionDict, collectionType);
}

uint64_t UserManager::GetItemCount(uint64_t itemUid) const
{
	const auto *stacks = FindIn(ItemInventory, itemUid);
	return stacks ? GetHolding(*stacks, itemUid).Count : 0;
}

uint64_t UserManager::GetItemCountDelta(uint64_t itemUid) const
{
	const auto *stacks = FindIn(ItemInventory, itemUid);
	return stacks ? GetHolding(*stacks, itemUid).Delta : 0;
}

uint64_t UserManager::GetUncheckedEquipCount() const
{
	return std::count_if(Equips.begin(), Equips.end(), [](const auto &equip) { return !equip->Check(); });
}

bool UserManager::MaxEquipReached() const
{
	return static_cast<int64_t>(Equips.size()) >= GameDataManager::GetConfigNumber("config.skillequip.limit.max", 1000);
}

std::string UserManager::GetCurrentEquipIdForSlot(EquipType slotType) const
{
	const auto character = CurrentCharacter();
	return character ? GetWornId(*character, slotType) : "";
}

Record<DBEquip> UserManager::GetCurrentEquipForSlot(EquipType slotType) const
{
	return GetEquip(GetCurrentEquipIdForSlot(slotType));
}

bool UserManager::IsEquipped(std::string_view equipId) const
{
	const auto character = CurrentCharacter();
	return character && IsWorn(*character, equipId);
}

bool UserManager::IsMaxLevel(std::string_view equipId) const
{
	const auto equip = GetEquip(equipId);
	return equip && IsMaxLevel(*equip);
}

bool UserManager::IsMaxLevel(uint32_t grade, uint32_t level)
{
	const auto *spec = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", grade));
	return spec && level >= spec->MaxLevel();
}

bool UserManager::IsMaxGrade(std::string_view equipId) const
{
	const auto equip = GetEquip(equipId);
	return equip && equip->Grade() == static_cast<uint32_t>(MaxEquipGrade());
}

bool UserManager::IsNew(const DBEquip &equip) const
{
	// Only the player's own pieces: those of others are shown as well.
	const EquipSpec *spec = GetEquip(equip.Dbid()) ? GetSpec(equip) : nullptr;
	const auto *kind = spec ? FindIn(_equipsOfKind, spec->BaseUid()) : nullptr;
	return spec && Tavro::IsNew(equip, kind ? Records<DBEquip>(*kind) : Records<DBEquip>());
}

UserManager::EquipStatus UserManager::CheckEquipStatus(const DBEquip &equip) const
{
	const EquipSpec *spec = GetSpec(equip);
	if(!spec)
		return EquipStatus::None;
	const std::string wornId = GetCurrentEquipIdForSlot(spec->Type());
	if(wornId.empty())
		return EquipStatus::BetterEquip;
	const auto worn = GetEquip(wornId);
	const auto *peers = FindIn(_combinable, std::pair(spec->Type(), equip.Grade()));
	const bool isBetter = !worn || Equip::IsBetterEquip(worn.get(), &equip), isUpgradable = peers && CanCombine(equip, *peers);
	return static_cast<EquipStatus>(isUpgradable + 2 * isBetter);
}

uint32_t UserManager::GetEquipSetCount(uint64_t setUid) const
{
	const uint32_t *count = FindIn(EquipSetCount, setUid);
	return count ? *count : 0;
}

bool UserManager::CanEnhanceEquippedSkills() const
{
	const auto loadout = CombatSettingManager::Instance().GetMyCombatSetting();
	for(int i = 0; loadout && i < CombatSetting::SkillCount; ++i)
		if(const auto skill = loadout->GetSkill(i);
		   skill && int64_t{skill->Level()} < CurrentCharacterLevel() && !IsAtMaxLevel(*skill))
			return true;
	return false;
}

int32_t UserManager::MythrilMiningBonus() const
{
	int32_t count = 0;
	for(int slot = ET_Weapon; slot <= ET_Boots; ++slot)
		if(const auto equip = GetCurrentEquipForSlot(static_cast<EquipType>(slot)))
			if(const EquipSpec *spec = GetSpec(*equip))
				count += spec->EquipSoulType() == EquipSoulType_Soul;
	return count * GameDataManager::GetConfigNumber("config.mithril.mining.bonus.percent", 20);
}

} // namespace Tavro
