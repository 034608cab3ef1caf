#pragma once

#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Slots/EquipSlot.h"

namespace Tavro {

class Animator;
class RedDotWidget;

/// One of a character's six equipment slots, with the worn piece.
class EquipSelectSlot : public Component, public IShortCutTrigger {
public:
	void Describe(Description &d) override;

	void InitDefaultSlot(GameData::EquipType type);
	/// Shows a piece of the player's. `rightArrow`: the arrow of the selected slot stands on its right side.
	void Invalidate(const std::string &equipId, bool rightArrow, const Tavro::EquipSlot::OnEquip &callback);
	/// Shows another player's piece; a tap opens its tooltip.
	void Invalidate(const Record<DBEquip> &equip, bool rightArrow);
	void SetSelected(bool selected);

	std::string EquipId() const { return EquipSlot ? EquipSlot->EquipId : ""; }
	void DoEquipAnimation() { Animate("Equipped"); }

	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override { _interactable = interactable; }
	void Trigger() override;

	Ref<Tavro::EquipSlot> EquipSlot;
	Ref<Image> SelectLeft, SelectRight;
	Ref<RedDotWidget> RedDot;
	Ref<Animator> EquipAnimator;

private:
	void Animate(const char *trigger);

	bool _isRightArrow = false, _interactable = true;
};

/// The six equipment slots around a character, with at most one selected. Make it a member of the screen.
class Outfit {
public:
	/// The template of the slots, and the parents of the two columns.
	struct Frame {
		Ref<EquipSelectSlot> Prefab;
		Ref<Object> Left, Right;
	};
	/// Shows the equipment of the player's character, and keeps the selection.
	void Show(const Frame &frame, const EquipSlot::OnEquip &onClick);
	/// Shows another player's equipment.
	void Show(const Frame &frame, const std::function<Record<DBEquip>(GameData::EquipType)> &wornAt);
	/// Replaces the selection; `ET_None` clears it.
	void Select(GameData::EquipType type);
	/// Plays the equip effect on the selected slot.
	void Celebrate();
	Ref<EquipSelectSlot> SlotOf(GameData::EquipType type) const;

private:
	void Rebuild(const Frame &frame, const std::function<void(EquipSelectSlot &, GameData::EquipType, bool)> &fill);

	Rows<EquipSelectSlot> _slots;
	GameData::EquipType _selectedSlot{};
};

} // namespace Tavro
