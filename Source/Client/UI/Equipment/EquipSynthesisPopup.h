#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class CurrencyButton;
class EquipDetailInfoSection;

/// Asks whether a piece shall rise a grade, for what that costs.
class EquipSynthesisPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// With what it will become.
	void InvalidateSet(const Record<DBEquip> &fromEquip, const GameData::EquipGradeSpec *gradeSpec, Callback<> callback);
	void InvalidateNonSet(const Record<DBEquip> &fromEquip, const GameData::EquipGradeSpec *gradeSpec, Callback<> callback);
	void OnOk(bool ok);

	Ref<EquipDetailInfoSection> FromEquip, ToEquip;
	Ref<CurrencyButton> OkButton;

private:
	Callback<> _callback;
};

} // namespace Tavro
