#pragma once

#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/Slots/GenericItemData.h"
#include "Client/UI/Slots/ItemSlot.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

class BindingStoneSlot;
class RiftStoneSlot;

/// Shows things of any kind: it holds an inner slot for each kind, and activates the right one.
class GenericItemSlot : public BaseSlot {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Clear() override;
	void HideLevel() override;
	void SetIconColor(Color color) override;
	CommonItem Shown() const override { return _activatedSlot ? _activatedSlot->Shown() : CommonItem(); }
	void ShowTooltip() override;

	enum class GenericSlotType { None = 0, Skill = 1, Equip = 2, Item = 3, RiftStone = 4, BindingStone = 5 };
	/// Which of its slots is in front.
	GenericSlotType SlotType() const;
	void SetGenericSlotType(GenericSlotType slotType);

	/// A null entry empties the slot; one that cannot be shown hides it.
	void SetItem(const std::shared_ptr<GenericItemData> &datum);
	const std::shared_ptr<GenericItemData> &Datum() const { return _datum; }
	std::string Dbid() const { return _datum ? _datum->Dbid : ""; }
	void ShowUpgradeStatus(bool canUpgrade);
	void ShowManaGroup(bool visible);
	void SetEquipped(bool equipped);

	Ref<UI::SkillSlot> SkillSlot;
	Ref<Tavro::EquipSlot> EquipSlot;
	Ref<Tavro::ItemSlot> ItemSlot;
	/// Without these two, stones are shown like items.
	Ref<RiftStoneSlot> RiftSlot;
	Ref<Tavro::BindingStoneSlot> BindingStoneSlot;
	/// Optional: the name of what is shown.
	Ref<TavroText> ThingName;

private:
	/// In the order of their types.
	std::array<Ref<BaseSlot>, 6> InnerSlots() const;
	template <class T> T *Activate(const Ref<T> &slot);
	void FillInnerSlot(const std::shared_ptr<GenericItemData> &datum);
	void SetRewardItem();

	Ref<BaseSlot> _activatedSlot;
	std::shared_ptr<GenericItemData> _datum;
};

} // namespace Tavro
