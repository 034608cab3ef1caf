#pragma once

#include "Client/UI/Currency/HoldQueue.h"
#include "Client/UI/Forge/Anvil.h"

namespace Tavro {

class EquipSlot;
class ItemMaterial;

/// The enhancement workbench: a tap adds one level; holding the button adds several, in one request.
class EnhanceAnvil : public Anvil {
public:
	/// Below the way out, which a toast must not cover.
	static constexpr float ToastPopupPosY = -250;

	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnFixedStep() override;

	/// The callback receives the updated piece; null when it no longer exists.
	void Invalidate(Ref<Animator> animator, Callback<const Record<DBEquip> &> callback);
	void ClearWorkbench() override;
	/// Null, or a piece that can't be enhanced, clears the workbench.
	void SelectTarget(Record<DBEquip> target);
	/// True for the first, guided enhancement, which is free.
	static bool IsTutorialFirstAction();

	void DoEnhanceRequest(bool use);
	void OnRepeatButton();
	void OnRepeatEnd() { _hold.Release(); }
	void OnRepeatCanceled() { _hold.Cancel(); }

	Ref<EquipSlot> TargetItem;
	Ref<Object> MaterialSection;
	/// The required item, and mithril.
	Ref<ItemMaterial> Material, Material2;

private:
	bool UpdateVirtualTarget();
	/// Compares the costs with what the queued levels leave.
	void ShowMaterials(const GameData::EquipEnhanceSpec &step);
	void Strike();
	/// 0 requests the next level.
	void Request(uint32_t targetLevel);
	void SelectAgain();
	void ForgetTap() { _wasTapped = false; }

	Callback<const Record<DBEquip> &> _completeCallback;
	Record<DBEquip> _targetEquip;
	HoldQueue _hold;
	/// True shortly after a tap: a second tap shows the hint that the button can be held.
	bool _wasTapped = false;
	/// The button shows "Free" for the tutorial.
	bool _showsFree = false;
};

} // namespace Tavro
