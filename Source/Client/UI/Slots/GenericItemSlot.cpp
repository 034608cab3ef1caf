/*
 * Shows one list entry by handing it to the inner slot that fits its kind. SetItem clears
 * everything, stores the entry, lets FillInnerSlot pick and fill an inner slot through Activate,
 * and then writes the name. A reward is first resolved to its contents, which go through SetItem
 * again as an entry of their own. Later calls such as ShowTooltip or SetIconColor are passed on to
 * _activatedSlot, and do nothing while that is null.
 */
#include "GenericItemSlot.h"

#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/BindingStoneSlot.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(GenericItemSlot, BaseSlot, SkillSlot, EquipSlot, ItemSlot, RiftSlot, BindingStoneSlot, ThingName)

std::array<Ref<BaseSlot>, 6> GenericItemSlot::InnerSlots() const
{
	// The position in this array is the value of GenericSlotType, with null standing for None at
	// 0. SlotType and SetGenericSlotType both rely on it, so a new slot needs the same place here
	// and in the enum.
	return {nullptr, SkillSlot, EquipSlot, ItemSlot, RiftSlot, BindingStoneSlot};
}

GenericItemSlot::GenericSlotType GenericItemSlot::SlotType() const
{
	const auto slots = InnerSlots();
	return GenericSlotType(_activatedSlot ? std::ranges::find(slots, _activatedSlot) - slots.begin() : 0);
}

void GenericItemSlot::SetGenericSlotType(GenericSlotType slotType)
{
	Activate(InnerSlots().at(size_t(slotType)));
}

void GenericItemSlot::Clear()
{
	_datum = nullptr;
	BaseSlot::Clear();
	// Inner slots are hidden here because Activate only shows the new one and leaves the one
	// before it visible.
	for(const Ref<BaseSlot> &slot : InnerSlots())
		slot.If([](BaseSlot &slot) {
			slot.SetInteractable(false);
			slot.Clear();
			slot.Hide();
		});
	_activatedSlot = nullptr;
	SetText(ThingName, "");
}

template <class T> T *GenericItemSlot::Activate(const Ref<T> &slot)
{
	_activatedSlot = slot;
	slot.If([](BaseSlot &slot) { slot.Show(); });
	return slot.Get();
}

void GenericItemSlot::SetItem(const std::shared_ptr<GenericItemData> &datum)
{
	Clear();
	if(!datum)
		return;
	_datum = datum;
	// FillInnerSlot switches on DataType, so it has to be set before that call.
	DataType = datum->DataType;
	FillInnerSlot(datum);
	if(!ThingName)
		return;
	// Asks the inner slot instead of the entry, because a reward entry has been replaced by its
	// contents by now, and its own type and uid would name the wrong thing.
	const CommonItem shown = Shown();
	if(const auto thing = ThingInfo::Find(shown.DataType, shown.Uid))
		ThingName->SetText(thing->Name);
}

void GenericItemSlot::FillInnerSlot(const std::shared_ptr<GenericItemData> &datum)
{
	switch(DataType) {
	case SlotDataType::None:
		return Hide();
	case SlotDataType::EquipSet:
	case SlotDataType::Jewell:
		return;
	case SlotDataType::Reward:
		return SetRewardItem();

	case SlotDataType::Equip:
		if(auto *slot = Activate(EquipSlot)) {
			// The player's record comes first. Without one, the uid and level describe the thing
			// as the game data knows it; with neither, the slot is shown but stays empty.
			if(const auto equip = datum->Equip())
				slot->SetEquip(equip, false);
			else if(datum->Uid)
				slot->Invalidate(datum->Uid, datum->Level);
		}
		return;
	case SlotDataType::EquipSilhouette:
		// A silhouette has no uid; its Count carries the equip type of the empty place.
		if(auto *slot = Activate(EquipSlot))
			slot->InitSilhouetteSlot(GameData::EquipType(datum->Count));
		return;

	case SlotDataType::Skill:
		if(auto *slot = Activate(SkillSlot)) {
			if(const auto skill = datum->Skill())
				slot->SetDbSkill(skill, false);
			else if(datum->Uid)
				slot->SetSkill(datum->Uid, datum->Level);
		}
		return;
	case SlotDataType::Relic:
		if(auto *slot = Activate(SkillSlot)) {
			if(const auto relic = datum->Relic())
				slot->SetDbRelic(relic, false);
			else
				slot->SetRelic(datum->Uid);
			// Has to follow the relic calls, since both clear the slot and the count with it. A
			// count of 1 is not written.
			slot->SetCount(datum->Count);
		}
		return;

	default:
		// A stone whose own slot isn't set falls through to the item slot below, where SetThing
		// draws it by type and uid.
		if(DataType == SlotDataType::RiftStone && RiftSlot)
			Activate(RiftSlot)->Invalidate(datum->Uid, datum->Count);
		else if(DataType == SlotDataType::BindingStone && BindingStoneSlot) {
			if(const auto stone = datum->BindingStone())
				Activate(BindingStoneSlot)->Invalidate(stone);
			else
				Activate(BindingStoneSlot)->Invalidate(datum->Uid, datum->Count);
		}
		else if(auto *slot = Activate(ItemSlot)) {
			// Only an antique is looked up by record; for other kinds this is null, and they go
			// straight to SetThing.
			if(const auto antique = DataType == SlotDataType::Antique ? datum->Antique() : nullptr)
				slot->SetDbAntique(antique);
			else
				slot->SetThing(DataType, datum->Uid, datum->Count);
		}
	}
}

void GenericItemSlot::SetRewardItem()
{
	const auto *reward = GameDataManager::GetData<GameData::RewardItemInfoSpec>(_datum->Uid);
	if(!reward)
		return TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", _datum->Uid);
	const CommonItem item = RewardSlot::GetRewardItem(*reward);
	// For these two kinds nothing is activated, and _datum remains the reward entry.
	if(item.DataType == SlotDataType::EquipSet || item.DataType == SlotDataType::Jewell)
		return TavroLog::LogError("Can't process {0} items on the reward slot.",
		                          item.DataType == SlotDataType::EquipSet ? "equipSet" : "RewardJewell");
	// Calls SetItem a second time, so _datum and DataType now describe the contents and Datum() no
	// longer returns the reward. The empty Dbid makes it an entry without a record.
	SetItem(std::make_shared<GenericItemData>(0, item.DataType, "", item.Uid, item.Count));
}

void GenericItemSlot::OnEnable()
{
	// The entry must be set before the object is enabled, or no trigger is fired.
	if(DataType != SlotDataType::Equip || !_datum)
		return;
	Owner().Get<Animator>().If([this](Animator &animator) {
		const auto equip = _datum->Equip();
		// The record's grade wins over that of the game data. Grade 4 still plays Normal, 5 is the
		// first to play Epic.
		const uint32_t grade = equip ? equip->Grade() : _datum->Grade();
		if(equip || _datum->Uid)
			animator.SetTrigger(grade > 4 ? "Epic" : "Normal");
	});
}

void GenericItemSlot::ShowTooltip()
{
	_activatedSlot.If([this](BaseSlot &slot) {
		// The inner slot opens the tooltip on its own Layer, so it takes over this slot's first.
		slot.Layer = Layer;
		slot.ShowTooltip();
	});
}

void GenericItemSlot::HideLevel()
{
	_activatedSlot.If([](BaseSlot &slot) { slot.HideLevel(); });
}

void GenericItemSlot::SetIconColor(Color color)
{
	_activatedSlot.If([=](BaseSlot &slot) { slot.SetIconColor(color); });
}

void GenericItemSlot::ShowUpgradeStatus(bool canUpgrade)
{
	// The skill slot also shows relics. Equipment gets no canUpgrade, as its slot's method takes
	// no argument.
	if(DataType == SlotDataType::Skill || DataType == SlotDataType::Relic)
		SkillSlot.If([=](UI::SkillSlot &slot) { slot.ShowUpgradeStatus(canUpgrade); });
	else if(DataType == SlotDataType::Equip)
		EquipSlot.If([](Tavro::EquipSlot &slot) { slot.ShowUpgradeStatus(); });
}

void GenericItemSlot::ShowManaGroup(bool visible)
{
	SkillSlot.If([=](UI::SkillSlot &slot) { slot.ShowManaGroup(visible); });
}

void GenericItemSlot::SetEquipped(bool equipped)
{
	// The first test matters when no SkillSlot is set and nothing is active: two null references
	// could compare equal, and the next line would use a null slot.
	if(_activatedSlot && _activatedSlot == SkillSlot)
		SkillSlot->SetEquipped(equipped);
}

} // namespace Tavro
