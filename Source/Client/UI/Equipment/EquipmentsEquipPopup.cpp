#include "EquipmentsEquipPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/CanvasGroup.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(EquipmentsEquipPopup, TavroPopup, CurrentEquip, SelectedEquip, CurrentNone, SelectNone, NoEquip, GridTransform, Tabs,
         GridView, ShrinkDuration, ExpandDuration, OnTab, OnBack)

void EquipmentsEquipPopup::OnCreate()
{
	TavroPopup::OnCreate();
	Modal().If([this](ModalPopup &modal) { modal.OnPopToTop = {this, [this] { Invalidate(false, true); }}; });
}

void EquipmentsEquipPopup::Invalidate(EquipType slotType, Callback<bool> callback)
{
	_equipSlot = slotType >= ET_Weapon && slotType <= ET_Boots ? slotType : ET_Weapon;
	_callback = std::move(callback);
	_selectedEquipId.clear();
	Tabs.If([this](TavroToggleGroup &tabs) { tabs.SetSelectedIndex(_equipSlot - ET_Weapon); });
	Invalidate(false, false);
}

void EquipmentsEquipPopup::OnTab(int index)
{
	const auto type = EquipType(ET_Weapon + index);
	if(std::exchange(_equipSlot, type) == type)
		return;
	_selectedEquipId.clear();
	Invalidate(false, true);
}

void EquipmentsEquipPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	_callback(_dirty);
	TavroPopup::OnHide(callback);
}

void EquipmentsEquipPopup::Invalidate(bool changed, bool inflateImmediate)
{
	const UserManager &user = *UserManager::Instance();
	const std::string wornId = user.GetCurrentEquipIdForSlot(_equipSlot);
	if(!wornId.empty() && !user.GetEquip(wornId))
		TavroLog::LogError("Invalid EquipId {0} for slot {1}", wornId, EquipType_Name(_equipSlot));
	if(!user.GetEquip(_selectedEquipId) || _selectedEquipId == wornId)
		_selectedEquipId.clear();
	ShowPanel(CurrentEquip, CurrentNone, wornId, changed);
	ShowPanel(SelectedEquip, SelectNone, _selectedEquipId, false);

	StopRoutines();
	if(_selectedEquipId.empty() && !inflateImmediate && IsActiveAndEnabled()) {
		StartRoutine(ExpandGrid());
		return;
	}
	SetGridHeight(GridHeight(_selectedEquipId.empty()));
	InflateGrid();
}

void EquipmentsEquipPopup::ShowPanel(const Ref<EquipDiffSection> &panel, const Ref<Object> &none, const std::string &equipId,
                                     bool changed)
{
	const Record<DBEquip> equip = UserManager::Instance()->GetEquip(equipId);
	SetActive(none, !equip);
	SetActive(panel, bool(equip));
	if(equip && panel)
		panel->Invalidate(equip, {this, [this](EquipDiffEvent event, const std::string &id) { OnEquipDiff(event, id); }},
		                  changed);
}

void EquipmentsEquipPopup::InflateGrid()
{
	SetActive(NoEquip,
	          !_wardrobe.ShowSpares(GridView, _equipSlot, {this, [this](const std::string &id, bool) { EquipSelected(id); }}));
	_wardrobe.Mark(_selectedEquipId);
}

void EquipmentsEquipPopup::EquipSelected(const std::string &equipId)
{
	if(!Wardrobe::Pick(equipId))
		return;
	const std::string former = std::exchange(_selectedEquipId, equipId == _selectedEquipId ? "" : equipId);
	_wardrobe.Mark(_selectedEquipId);
	if(_selectedEquipId.empty())
		return Invalidate(false, false);
	if(!former.empty())
		return ShowPanel(SelectedEquip, SelectNone, _selectedEquipId, true);
	StopRoutines();
	StartRoutine(ShrinkGrid(_wardrobe.IndexOf(_selectedEquipId)));
}

void EquipmentsEquipPopup::OnEquipDiff(EquipDiffEvent event, const std::string &equipId)
{
	switch(event) {
	case EquipDiffEvent::Equip:
		return _wardrobe.Equip(_equipSlot, equipId, [this] {
			_dirty = true;
			Invalidate(true, false);
		});
	case EquipDiffEvent::UnEquip:
		return _wardrobe.Unequip(_equipSlot, [this] {
			_dirty = true;
			Invalidate(false, true);
		});
	default:
		const Callback<bool> onRefineryResult(this, [this](bool hasChanged) {
			_dirty |= hasChanged;
			Invalidate(hasChanged, true);
		});
		Wardrobe::Refine(equipId, onRefineryResult);
	}
}

// ---- The height of the grid

float EquipmentsEquipPopup::GridHeight(bool isLarge) const
{
	// The height that the rest of the screen takes.
	constexpr float BESIDE_LARGE = 1004, BESIDE_SMALL = 1307;
	return Layout::Screen.h - (isLarge ? BESIDE_LARGE : BESIDE_SMALL);
}

void EquipmentsEquipPopup::SetGridHeight(float height)
{
	GridTransform.If([=](Object &grid) {
		if(std::exchange(grid.Height, height) == height)
			return;
		// The tabs and the buttons above the grid move along, and come under the finger. The wait counts from the first step.
		grid.Parent().If([](Object &page) {
			if(page.Require<CanvasGroup>().IsSeen())
				CanvasGroup::AwaitSight(page);
		});
	});
}

Routine EquipmentsEquipPopup::ResizeGrid(bool toLarge, float duration)
{
	const float from = GridHeight(!toLarge), to = GridHeight(toLarge);
	for(float passed = 0; passed < duration; passed += GameTime::FixedStep) {
		SetGridHeight(std::lerp(from, to, passed / duration));
		co_await NextFixedStep();
	}
	SetGridHeight(to);
}

Routine EquipmentsEquipPopup::ExpandGrid()
{
	co_await ResizeGrid(true, ExpandDuration);
	InflateGrid();
}

Routine EquipmentsEquipPopup::ShrinkGrid(int index)
{
	co_await ResizeGrid(false, ShrinkDuration);
	if(GridView)
		GridView->ScrollTo(index);
	ShowPanel(SelectedEquip, SelectNone, _selectedEquipId, false);
}

} // namespace Tavro
