#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class DropDown;
class Toggle;

/// Asks which pieces the refinery should select for decomposing.
class EquipAutoSelectPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// The callback receives the list index of the highest grade, and whether enhanced pieces are excluded.
	void Invalidate(Callback<uint32_t, bool> callback);
	void OnOk();
	static std::string GetGradeTextWithColor(uint32_t grade);

	Ref<DropDown> GradeOption;
	Ref<Toggle> ExcludeEnhancedEquip;

private:
	Callback<uint32_t, bool> _callback;
};

} // namespace Tavro
