#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class CurrencyButton;
class EquipSlot;
class GradeTag;
class TavroText;

/// The weekly crafting of one grade: the progress, and a button with the price of the next craft. The host sends the request.
class ForgeButton : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(GameData::EquipGradeType grade, Callback<const GameData::EquipCraftingSpec &> callback);
	void OnClickDisabled();

	Ref<TavroText> ForgeCount;
	/// Covers the button once the weekly limit is reached.
	Ref<Object> DisableCover;
	Ref<EquipSlot> Equip;
	Ref<GradeTag> Grade;
	Ref<CurrencyButton> Forge;
};

/// Confirms a craft, and names its price.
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
