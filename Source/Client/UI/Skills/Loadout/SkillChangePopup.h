#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Skills/SkillScrollItem.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

/// Changes one skill of the player's adventure loadout, and saves it immediately.
class SkillChangePopup : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(int slot, Callback<> callback);
	void OnSkillSelected(const std::string &id, bool selected);
	void OnClickOk();

	Ref<TavroText> NoSkillMessage;
	Ref<SkillScrollItem> InventoryElem;
	Ref<TavroButton> OkButton;

private:
	void DelayedClose();

	Rows<SkillScrollItem> _rows;
	std::map<std::string, Ref<SkillScrollItem>> _slots;
	Callback<> _callback;
	int _slot = 0;
	std::string _selectedSkill;
	Errand _change;
};

} // namespace Tavro
