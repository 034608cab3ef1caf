/*
 * Wraps an EquipSlot as a list cell with marks for checked, worn and disabled. Both Invalidate
 * overloads fill the inner slot first and then share Show, which resets the marks of a recycled
 * cell and sets the click listener that reports the id to the list.
 */
#include "EquipItemSlot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(EquipItemSlot, Component, Equip, Check, Equipped, DisableCover)

void EquipItemSlot::Invalidate(const Record<DBEquip> &equip, const OnPick &callback)
{
	if(!equip)
		return;
	Equip.If([&](EquipSlot &slot) { slot.SetEquip(equip, false); });
	Show(equip->Uid(), UserManager::Instance()->IsEquipped(equip->Dbid()), equip->Grade(), equip->Level(), equip->Dbid(),
	     callback);
}

void EquipItemSlot::Invalidate(uint64_t uid, uint32_t level, uint32_t grade, const std::string &fakeDbid, const OnPick &callback)
{
	Equip.If([=](EquipSlot &slot) { slot.Invalidate(uid, level); });
	Show(uid, false, grade, level, fakeDbid, callback);
}

void EquipItemSlot::Show(uint64_t uid, bool isEquipped, uint32_t grade, uint32_t level, const std::string &id,
                         const OnPick &callback)
{
	Uid = uid;
	SetChecked(false);
	SetDisabled(false);
	SetActive(Equipped, isEquipped);
	if(!GameDataManager::GetData<GameData::EquipGradeSpec>(UidOf("equip_grade.", grade))) {
		// A recycled cell must not report the piece that it showed before.
		Equip.If([](EquipSlot &slot) { slot.SetClickListener({}); });
		return TavroLog::LogError("Fail to retrieve grade spec for grade {0}", grade);
	}
	// Worked out at fill time and copied into the listener, so a piece whose level changes needs a
	// new fill to report it.
	const bool isMaxLevel = UserManager::IsMaxLevel(grade, level);
	if(callback && Equip)
		Equip->SetClickListener({this, [=](BaseSlot &) { callback(id, isMaxLevel); }});
}

void EquipItemSlot::ClearSlot(GameData::EquipType type)
{
	SetChecked(false);
	SetDisabled(false);
	SetActive(Equipped, false);
	Equip.If([=](EquipSlot &slot) { slot.InitDefaultSlot(type); });
}

void EquipItemSlot::SetChecked(bool checked)
{
	_isChecked = checked;
	SetActive(Check, checked);
}

void EquipItemSlot::SetDisabled(bool disabled)
{
	// The cover image itself holds this state; IsDisabled reads it back and is false without an
	// image.
	DisableCover.If([=](Image &cover) { cover.SetEnabled(disabled); });
}

void EquipItemSlot::Trigger()
{
	// OnClick rather than the slot's own Trigger, so that a covered slot still refuses.
	Equip.If([](EquipSlot &slot) { slot.OnClick(); });
}

} // namespace Tavro
