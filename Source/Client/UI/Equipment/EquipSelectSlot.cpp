#include "EquipSelectSlot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/RedDot/RedDotWidget.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Animation/Animator.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(EquipSelectSlot, Component, EquipSlot, SelectLeft, SelectRight, RedDot, EquipAnimator)

void EquipSelectSlot::InitDefaultSlot(EquipType type)
{
	EquipSlot.If([=](Tavro::EquipSlot &slot) { slot.InitDefaultSlot(type); });
	const bool isPlace = type >= ET_Weapon && type <= ET_Boots;
	RedDot.If([=](RedDotWidget &dot) {
		dot.MonitorTag(isPlace ? RedDotTag(int(RedDotTag::BetterWeapon) + type - ET_Weapon) : RedDotTag::None);
	});
}

void EquipSelectSlot::Invalidate(const std::string &equipId, bool rightArrow, const Tavro::EquipSlot::OnEquip &callback)
{
	_isRightArrow = rightArrow;
	EquipSlot.If([&](Tavro::EquipSlot &slot) {
		slot.Invalidate(equipId, true, callback);
		slot.ShowUpgradeStatus();
	});
	SetSelected(false);
	Animate("Reset");
}

void EquipSelectSlot::Invalidate(const Record<DBEquip> &equip, bool rightArrow)
{
	_isRightArrow = rightArrow;
	EquipSlot.If([&](Tavro::EquipSlot &slot) {
		slot.Invalidate(equip, true, {});
		slot.EnableDefaultTooltip = true;
	});
	// The dot announces better equipment in the player's inventory, which another character can't wear.
	SetActive(RedDot, false);
	SetSelected(false);
	Animate("Reset");
}

void EquipSelectSlot::SetSelected(bool selected)
{
	EquipSlot.If([=](Tavro::EquipSlot &slot) { slot.SetSelected(selected); });
	const bool points = selected && !EquipId().empty();
	Tavro::SetEnabled(SelectRight, points && _isRightArrow);
	Tavro::SetEnabled(SelectLeft, points && !_isRightArrow);
}

void EquipSelectSlot::Animate(const char *trigger)
{
	EquipAnimator.If([=](Animator &animator) { animator.SetTrigger(trigger); });
}

void EquipSelectSlot::Trigger()
{
	EquipSlot.If([](Tavro::EquipSlot &slot) { slot.Trigger(); });
}

/// The left column from the top, then the right one.
static constexpr EquipType PLACES[] = {ET_Helmet, ET_Weapon, ET_Gauntlet, ET_Armor, ET_Cloak, ET_Boots};

void Outfit::Rebuild(const Frame &frame, const std::function<void(EquipSelectSlot &, EquipType, bool)> &fill)
{
	_slots.Clear(frame.Prefab);
	for(const EquipType type : PLACES) {
		const bool isLeft = _slots.size() < std::size(PLACES) / 2;
		_slots.Add(frame.Prefab, isLeft ? frame.Left : frame.Right).If([&](EquipSelectSlot &slot) {
			slot.Owner().Name = EquipType_Name(type);
			slot.InitDefaultSlot(type);
			fill(slot, type, isLeft);
		});
	}
}

void Outfit::Show(const Frame &frame, const EquipSlot::OnEquip &onClick)
{
	Rebuild(frame, [&](EquipSelectSlot &slot, EquipType type, bool isLeft) {
		slot.Invalidate(UserManager::Instance()->GetCurrentEquipIdForSlot(type), isLeft, onClick);
	});
	Select(_selectedSlot);
}

void Outfit::Show(const Frame &frame, const std::function<Record<DBEquip>(EquipType)> &wornAt)
{
	_selectedSlot = ET_None;
	Rebuild(frame, [&](EquipSelectSlot &slot, EquipType type, bool isLeft) { slot.Invalidate(wornAt(type), isLeft); });
}

void Outfit::Select(EquipType type)
{
	SlotOf(std::exchange(_selectedSlot, type)).If([](EquipSelectSlot &slot) { slot.SetSelected(false); });
	SlotOf(type).If([](EquipSelectSlot &slot) { slot.SetSelected(true); });
}

void Outfit::Celebrate()
{
	SlotOf(_selectedSlot).If([](EquipSelectSlot &slot) { slot.DoEquipAnimation(); });
}

Ref<EquipSelectSlot> Outfit::SlotOf(EquipType type) const
{
	return _slots[size_t(std::ranges::find(PLACES, type) - PLACES)];
}

} // namespace Tavro
