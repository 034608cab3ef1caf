#pragma once

#include "Client/UI/Currency/HoldQueue.h"
#include "Client/UI/Forge/Anvil.h"

namespace Tavro {

class EquipSlot;
class ItemMaterial;

/// Raises one piece of equipment: a level for a tap, or as many as the button is held for.
class EnhanceAnvil : public Anvil {
public:
	static constexpr float ToastPopupPosY = -150;

	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFixedStep() override;

	/// The callback receives the updated piece; null when it no longer exists.
	void Invalidate(Ref<Animator> animator, Callback<const Record<DBEquip> &> callback);
	void ClearWorkbench() override;
	/// One that can't be raised empties the workbench, as none does.
	void SelectTarget(Record<DBEquip> target);
	/// True for the first, guided enhancement, which is free.
	static bool IsTutorialFirstAction();

	void DoEnhanceRequest(bool use);
	void OnRepeatButton();
	void OnRepeatEnd() { _hold.Release(); }
	void OnRepeatCanceled() { _hold.Cancel(); }

	Ref<EquipSlot> TargetItem;
	Ref<Object> MaterialSection;
	/// The item, and mithril.
	Ref<ItemMaterial> Material, Material2;

private:
	bool UpdateVirtualTarget();
	/// Against what the levels of a hold have left.
	void ShowMaterials(const GameData::EquipEnhanceSpec &step);
	void Strike();
	/// Without a level, for the next one.
	void Request(uint32_t targetLevel);
	void SelectAgain();
	void ForgetTap() { _wasTapped = false; }

	Callback<const Record<DBEquip> &> _completeCallback;
	Record<DBEquip> _targetEquip;
	HoldQueue _hold;
	/// True shortly after a tap: a second tap shows the hint that the button can be held.
	bool _wasTapped = false;
	/// The button shows the lesson's "Free" in place of a price.
	bool _showsFree = false;
};

} // namespace Tavro
