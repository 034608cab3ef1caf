#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class CurrencyButton;
class EquipDetailInfoSection;

/// Confirms the synthesis of a piece, and shows its price.
class EquipSynthesisPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// Also shows the resulting piece.
	void InvalidateSet(const Record<DBEquip> &fromEquip, const GameData::EquipGradeSpec *gradeSpec, Callback<> callback);
	void InvalidateNonSet(const Record<DBEquip> &fromEquip, const GameData::EquipGradeSpec *gradeSpec, Callback<> callback);
	void OnOk(bool ok);

	Ref<EquipDetailInfoSection> FromEquip, ToEquip;
	Ref<CurrencyButton> OkButton;

private:
	Callback<> _callback;
};

} // namespace Tavro
