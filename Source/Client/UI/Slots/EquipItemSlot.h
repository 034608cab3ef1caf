#pragma once

#include "Client/UI/Slots/EquipSlot.h"

namespace Tavro {

/// A piece of equipment in a list from which the player picks.
class EquipItemSlot : public Component, public IShortCutTrigger {
public:
	void Describe(Description &d) override;

	/// Receives the clicked piece's id, and whether it is at its highest level.
	using OnPick = Callback<const std::string &, bool>;
	void Invalidate(const Record<DBEquip> &equip, const OnPick &callback);
	/// One that nobody owns, under a name for the list.
	void Invalidate(uint64_t uid, uint32_t level, uint32_t grade, const std::string &fakeDbid, const OnPick &callback);
	void ClearSlot(GameData::EquipType type);

	bool IsChecked() const { return _isChecked; }
	void SetChecked(bool checked);
	bool IsDisabled() const { return DisableCover && DisableCover->IsEnabled(); }
	void SetDisabled(bool disabled);
	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override { _interactable = interactable; }
	/// As a click would.
	void Trigger() override;

	Ref<EquipSlot> Equip;
	Ref<Object> Check, Equipped;
	Ref<Image> DisableCover;
	uint64_t Uid = 0;

private:
	void Show(uint64_t uid, bool isEquipped, uint32_t grade, uint32_t level, const std::string &id, const OnPick &callback);

	bool _isChecked = false, _interactable = true;
};

} // namespace Tavro
