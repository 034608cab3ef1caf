#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class CurrencyButton;
class EquipSlot;
class GradeTag;
class TavroText;

/// The next piece of one grade that the soul forge makes this week, and its price. Its host has it made.
class ForgeButton : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(GameData::EquipGradeType grade, Callback<const GameData::EquipCraftingSpec &> callback);
	void OnClickDisabled();

	Ref<TavroText> ForgeCount;
	/// Over the button, when the week's pieces are all made.
	Ref<Object> DisableCover;
	Ref<EquipSlot> Equip;
	Ref<GradeTag> Grade;
	Ref<CurrencyButton> Forge;
};

/// Confirms the crafting.
class ForgeConfirmPopup : public Component {
public:
	void Describe(Description &d) override;

	/// Closes without a record.
	void Invalidate(const GameData::EquipCraftingSpec *spec, Callback<const GameData::EquipCraftingSpec &> callback);
	void OnOk();

	Ref<TavroText> Title, Desc;
	Ref<EquipSlot> Equip;

private:
	const GameData::EquipCraftingSpec *_spec = nullptr;
	Callback<const GameData::EquipCraftingSpec &> _callback;
};

} // namespace Tavro
