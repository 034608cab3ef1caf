#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class DropDown;
class Toggle;

/// Asks which pieces the refinery shall pick to be taken apart.
class EquipAutoSelectPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// The callback hears the place of the highest grade in the list, from 0, and whether raised pieces are left out.
	void Invalidate(Callback<uint32_t, bool> callback);
	void OnOk();
	static std::string GetGradeTextWithColor(uint32_t grade);

	Ref<DropDown> GradeOption;
	Ref<Toggle> ExcludeEnhancedEquip;

private:
	Callback<uint32_t, bool> _callback;
};

} // namespace Tavro
