#pragma once

#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Slots/EquipSlot.h"

namespace Tavro {

class Animator;
class RedDotWidget;

/// One of a hero's six equipment slots, with the worn piece.
class EquipSelectSlot : public Component, public IShortCutTrigger {
public:
	void Describe(Description &d) override;

	void InitDefaultSlot(GameData::EquipType type);
	/// What the player wears. `rightArrow`: to which side it points while it is chosen.
	void Invalidate(const std::string &equipId, bool rightArrow, const Tavro::EquipSlot::OnEquip &callback);
	/// What another wears; a touch explains it.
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

/// All six equipment slots, three on either side, with at most one selected. Make it a member of the screen that shows the hero.
class Outfit {
public:
	/// Where they are made.
	struct Frame {
		Ref<EquipSelectSlot> Prefab;
		Ref<Object> Left, Right;
	};
	/// Of the player's hero. The chosen place stays chosen.
	void Show(const Frame &frame, const EquipSlot::OnEquip &onClick);
	/// Of somebody else.
	void Show(const Frame &frame, const std::function<Record<DBEquip>(GameData::EquipType)> &wornAt);
	/// In place of the former one; none is `ET_None`.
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
